// For measuring what is heard, on machines without a loudspeaker.

#include "base/files.h"
#include "programs/driver/driver.h"
#include "tests/support/test_sounds.h"

namespace Quor {
namespace {

// Collects the sound block by block, along with a note of each clip that begins.
class Recording {
public:
    // Beginnings are noted before rendering, while a new voice still stands at position 0 and the
    // size of Samples still marks the block's start. The span is taken after the resize, which may
    // move the buffer.
    void Take(std::int64_t frames) {
        for (const MixerStrip* strip : Mixer::Instance().Strips) {
            if (strip->Main) {
                NoteBeginning(*strip, *strip->Main, frames);
            }
            for (const MixerVoice& voice : strip->OneShots) {
                NoteBeginning(*strip, voice, frames);
            }
        }
        const std::size_t start = Samples.size();
        Samples.resize(start + frames * Mixer::Channels);
        Mixer::Instance().Render(std::span(Samples).subspan(start));
    }

    std::vector<float> Samples;
    std::vector<Driver::Reply> Clips;

private:
    void NoteBeginning(const MixerStrip& strip, const MixerVoice& voice, std::int64_t frames) {
        // A voice scheduled for later waits for the block that holds its start: with the clock at
        // 48000 and 800 frames, 48799 is noted now and 48800 in the next block.
        if (voice.Position == 0 && voice.StartFrame < Mixer::Instance().Clock() + frames && !strip.Paused) {
            // This is the start of the block, so a clip that begins within it is dated slightly
            // early.
            const double seconds = static_cast<double>(Samples.size()) / Mixer::Channels / Mixer::SampleRate;
            Clips.emplace_back()
                .Add("clip", voice.Clip->Name())
                .Add("second", seconds)
                .Add("volume", strip.Muted ? 0 : strip.Volume * voice.Gain);
        }
    }
};

// Outlives the command that starts it, as the listener keeps writing here between the two calls.
Recording recording;

/// "record" begins, and "record FILE.wav" ends it: the mixer's output, and the clips that began meanwhile.
const Driver::Command Record("record", [](const std::string& file, Driver::Reply& reply) {
    if (file.empty()) {
        recording = {};
        Mixer::Instance().Listener = [](std::int64_t frames) { recording.Take(frames); };
        return;
    }
    // Detached first, so no further block is added while the samples are written out.
    Mixer::Instance().Listener = nullptr;
    Files::Write(file, WaveFile(recording.Samples, Mixer::Channels, Mixer::SampleRate));
    reply.Add("clips", recording.Clips);
});

} // namespace
} // namespace Quor
