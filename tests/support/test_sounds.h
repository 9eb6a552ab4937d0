#pragma once

#include "engine/audio/mixer.h"

#include <string>
#include <vector>

namespace Quor {

/// The bytes of a mono WAV file that holds one level throughout.
inline std::string SteadyWave(float level, int frames, int sampleRate = Mixer::SampleRate) {
    std::string bytes;
    const auto put = [&](int value, int size) { bytes.append(reinterpret_cast<const char*>(&value), size); };
    bytes += "RIFF";
    put(36 + 2 * frames, 4);
    bytes += "WAVEfmt ";
    put(16, 4);
    put(1, 2); // Integer samples.
    put(1, 2); // Channels.
    put(sampleRate, 4);
    put(2 * sampleRate, 4);
    put(2, 2);
    put(16, 2);
    bytes += "data";
    put(2 * frames, 4);
    for (int i = 0; i < frames; ++i) {
        put(static_cast<int>(level * 32768), 2);
    }
    return bytes;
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
