#pragma once

#include "engine/audio/audio.h"
#include "engine/audio/audio_clip.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <span>
#include <vector>

namespace Quor {

/// One clip being played.
struct MixerVoice {
    Shared<AudioClip> Clip;
    double Position = 0;         ///< In frames of the clip.
    std::int64_t StartFrame = 0; ///< On the mixer's clock.
    float Gain = 1;
    bool Loops = false;
};

/// What the mixer knows of one audio source.
struct MixerStrip {
    AudioGroup Group = AudioGroup::SE;
    float Volume = 1;
    bool Muted = false;
    bool Paused = false;
    std::optional<MixerVoice> Main;
    std::vector<MixerVoice> OneShots;
    std::optional<float> LastGain; ///< Where the next block's gain ramp starts; none while the strip is silent.
};

/// Sums the strips into stereo. The sound device's thread calls `Render`, so all other use is under `Lock`.
class Mixer {
public:
    static constexpr int SampleRate = 44100;
    static constexpr int Channels = 2;

    static Mixer& Instance();

    /// Into 0..1. What is not a number becomes silence.
    static float ClampVolume(float volume) { return volume > 0 ? std::min(volume, 1.0f) : 0; }

    std::recursive_mutex Lock;
    std::vector<MixerStrip*> Strips;
    std::array<float, 3> GroupVolumes = {1, 1, 1};

    /// Frames mixed or skipped so far.
    std::int64_t Clock() const { return _clock; }

    /// Fills `output` with the next frames, interleaved.
    void Render(std::span<float> output);

    /// Moves on as `Render` would, without the cost of mixing.
    void Skip(std::int64_t frames);

    /// Where there is no device, it is given the frames that `Skip` would pass over, to render them.
    std::function<void(std::int64_t frames)> Listener;

private:
    void Advance(std::int64_t frames, std::span<float> output);
    void AdvanceStrip(MixerStrip& strip, std::int64_t frames, std::span<float> output);

    std::int64_t _clock = 0;
};

} // namespace Quor
