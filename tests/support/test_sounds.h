#pragma once

#include "engine/audio/mixer.h"

#include <algorithm>
#include <span>
#include <string>
#include <vector>

namespace Quor {

/// The bytes of a WAV file. The channels are interleaved.
inline std::string WaveFile(std::span<const float> samples, int channels, int sampleRate) {
    constexpr int SampleSize = 2;
    const int size = SampleSize * static_cast<int>(samples.size());
    std::string bytes;
    const auto put = [&](int value, int width) { bytes.append(reinterpret_cast<const char*>(&value), width); };
    bytes += "RIFF";
    put(36 + size, 4);
    bytes += "WAVEfmt ";
    put(16, 4);
    put(1, 2); // Integer samples.
    put(channels, 2);
    put(sampleRate, 4);
    put(SampleSize * channels * sampleRate, 4);
    put(SampleSize * channels, 2);
    put(8 * SampleSize, 2);
    bytes += "data";
    put(size, 4);
    for (const float sample : samples) {
        put(std::clamp(static_cast<int>(sample * 32768), -32768, 32767), SampleSize);
    }
    return bytes;
}

/// A mono one that holds one level throughout.
inline std::string SteadyWave(float level, int frames, int sampleRate = Mixer::SampleRate) {
    return WaveFile(std::vector(frames, level), 1, sampleRate);
}

/// The left channel of the next frames of output.
inline std::vector<float> Listen(int frames) {
    std::vector<float> output(static_cast<std::size_t>(frames) * Mixer::Channels);
    Mixer::Instance().Render(output);
    std::vector<float> left;
    for (std::size_t i = 0; i < output.size(); i += Mixer::Channels) {
        left.push_back(output[i]);
    }
    return left;
}

} // namespace Quor
