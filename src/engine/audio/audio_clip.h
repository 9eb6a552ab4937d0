#pragma once

#include "base/shared.h"
#include "base/shared_bytes.h"

#include <cstdint>
#include <cstring>
#include <string>

namespace Quor {

/// A decoded sound, mono or stereo. It never changes, so any thread may read it.
class AudioClip {
public:
    /// From a content path such as "sounds/system/click.wav". A missing or damaged file is a logged error and gives an
    /// empty pointer.
    static Shared<AudioClip> Load(const std::string& path);

    /// The same for the bytes of a sound file.
    static Shared<AudioClip> Decode(std::string bytes, std::string name);

    /// The file's name without folder and ending.
    const std::string& Name() const { return _name; }

    /// Whether it came with the game.
    bool IsShipped() const { return _isShipped; }

    int SampleRate() const { return _sampleRate; }
    std::int64_t FrameCount() const { return _frameCount; }
    double Seconds() const { return static_cast<double>(_frameCount) / _sampleRate; }

    /// From -1 to 1. A mono clip gives the same for both channels.
    float Sample(std::int64_t frame, int channel) const {
        std::int16_t sample = 0;
        std::memcpy(&sample, &_samples.View()[sizeof sample * (_isStereo ? 2 * frame + channel : frame)],
                    sizeof sample);
        return sample / FullScale;
    }

private:
    static Shared<AudioClip> Decode(const SharedBytes& bytes, std::string name);

    static constexpr float FullScale = 32768;

    std::string _name;
    bool _isShipped = false;
    int _sampleRate = 0;
    std::int64_t _frameCount = 0;
    bool _isStereo = false;
    /// 16 bits each. Bytes, so that a plain file's own can serve.
    SharedBytes _samples;
};

} // namespace Quor
