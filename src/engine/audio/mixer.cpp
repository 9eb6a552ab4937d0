/*
 * Produces the game's sound block by block. Render clears the output, lets Advance add the strips
 * under the lock, and then limits the sum. Skip takes the same path with an empty output, unless a
 * listener is set, so voices move and end without being mixed. Positions count frames of the clip,
 * while start times count frames of the mixer's clock.
 */
#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>

namespace Quor {

namespace {

/// One stretch of output. The gain slides across it, because a step in volume is heard as a click.
struct Block {
    std::int64_t FirstFrame;
    std::int64_t Frames;
    float StartGain;
    float EndGain;
    std::span<float> Output; ///< Empty when nobody listens.
};

float Interpolate(const MixerVoice& voice, double position, int channel) {
    const AudioClip& clip = *voice.Clip;
    const auto frame = static_cast<std::int64_t>(position);
    // After its last frame a loop blends into its first, while another voice holds the last. Of
    // 100 frames, position 99.5 lies between 99 and 0 in a loop.
    const auto afterLast = voice.Loops ? 0 : frame;
    const auto next = frame + 1 < clip.FrameCount() ? frame + 1 : afterLast;
    const auto fraction = static_cast<float>(position - static_cast<double>(frame));
    return std::lerp(clip.Sample(frame, channel), clip.Sample(next, channel), fraction);
}

void Mix(const MixerVoice& voice, const Block& block, std::int64_t delay, double step) {
    const auto length = static_cast<double>(voice.Clip->FrameCount());
    // Sliding from gain 1 to 0.5 over 1024 frames, frame 512 gets 0.75.
    const float slope = (block.EndGain - block.StartGain) / static_cast<float>(block.Frames);
    double position = voice.Position;
    for (auto frame = delay; frame < block.Frames; ++frame, position += step) {
        if (position >= length) {
            if (!voice.Loops) {
                return;
            }
            // Keeps the overshoot, so that the loop stays in time: with length 100, position 100.4
            // goes on at 0.4.
            position = std::fmod(position, length);
        }
        const float gain = voice.Gain * (block.StartGain + slope * static_cast<float>(frame));
        for (int channel = 0; channel < Mixer::Channels; ++channel) {
            block.Output[frame * Mixer::Channels + channel] += gain * Interpolate(voice, position, channel);
        }
    }
}

/// Returns whether the voice has ended.
bool AdvanceVoice(MixerVoice& voice, const Block& block) {
    // In a block of 1024 frames from 5000, a start at 5300 gives a delay of 300. A start after the
    // block gives 1024, and the voice stays where it is.
    const auto delay = std::clamp<std::int64_t>(voice.StartFrame - block.FirstFrame, 0, block.Frames);
    const double step = static_cast<double>(voice.Clip->SampleRate()) / Mixer::SampleRate;
    if (!block.Output.empty()) {
        Mix(voice, block, delay, step);
    }
    const auto length = static_cast<double>(voice.Clip->FrameCount());
    // Worked out apart from Mix, so that skipped and rendered voices end alike. A clip of 22050 Hz
    // that plays for 724 frames moves by 362.
    voice.Position += step * static_cast<double>(block.Frames - delay);
    if (voice.Loops) {
        voice.Position = std::fmod(voice.Position, length);
    }
    return voice.Position >= length;
}

/// Rounds off the peaks of a crowded mix, which cut flat would crackle.
float Limit(float sample) {
    constexpr float Knee = 0.8f;
    constexpr float Headroom = 1 - Knee;
    const float excess = std::abs(sample) - Knee;
    // A sample of 1.0 becomes 0.8 + 0.2 * tanh(1), about 0.95. However loud the mix, the result
    // does not pass 1.
    return excess <= 0 ? sample : std::copysign(Knee + Headroom * std::tanh(excess / Headroom), sample);
}

} // namespace

Mixer& Mixer::Instance() {
    // Never destroyed: sources in other statics may outlive it otherwise.
    static auto& mixer = *new Mixer;
    return mixer;
}

void Mixer::Render(std::span<float> output) {
    // Mix adds to what is there, so the buffer must start at zero.
    std::ranges::fill(output, 0.0f);
    Advance(std::ssize(output) / Channels, output);
    for (float& sample : output) {
        sample = Limit(sample);
    }
}

void Mixer::Skip(std::int64_t frames) {
    if (Listener) {
        Listener(frames);
    } else {
        Advance(frames, {});
    }
}

void Mixer::Advance(std::int64_t frames, std::span<float> output) {
    const std::lock_guard lock(Lock);
    for (MixerStrip* strip : Strips) {
        if (!strip->Paused) {
            AdvanceStrip(*strip, frames, output);
        }
    }
    // Moves last, so that the strips all measure their delays from the same first frame. Paused
    // strips do not hold it back.
    _clock += frames;
}

void Mixer::AdvanceStrip(MixerStrip& strip, std::int64_t frames, std::span<float> output) {
    const float gain = strip.Muted ? 0 : strip.Volume * GroupVolumes.at(static_cast<std::size_t>(strip.Group));
    // A strip that was silent has no last gain, so its ramp is flat and the start of a sound is
    // not faded in.
    const Block block{_clock, frames, strip.LastGain.value_or(gain), gain, output};
    if (strip.Main && AdvanceVoice(*strip.Main, block)) {
        strip.Main.reset();
    }
    for (auto voice = strip.OneShots.begin(); voice != strip.OneShots.end();) {
        voice = AdvanceVoice(*voice, block) ? strip.OneShots.erase(voice) : voice + 1;
    }
    const bool sounding = strip.Main || !strip.OneShots.empty();
    strip.LastGain = sounding ? std::optional(gain) : std::nullopt;
}

} // namespace Quor
