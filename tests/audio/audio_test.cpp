/*
 * Pulls samples from the mixer and compares them with known levels, which works because the test
 * clips hold one steady value. Time moves in three ways here: by listening, which takes a given
 * number of samples, by running the loop without a device, and by opening a device that moves the
 * clock on its own. A change of volume slides into place, so a level is read after it has settled.
 */
#include "engine/audio/audio_source.h"
#include "tests/support/engine_test.h"
#include "tests/support/test_sounds.h"

#include <chrono>
#include <gmock/gmock.h>
#include <thread>

namespace Quor {
namespace {

using testing::Each;

class AudioTest : public EngineTest {
protected:
    // Clips are decoded from bytes, so the tests take the same way in as a sound that is loaded.
    static Shared<AudioClip> Clip(float level, int frames, int sampleRate = Mixer::SampleRate) {
        return AudioClip::Decode(SteadyWave(level, frames, sampleRate), "steady");
    }

    static Ref<AudioSource> Source(Shared<AudioClip> clip) {
        const Ref<AudioSource> source = Node::Create()->AddComponent<AudioSource>();
        source->SetClip(std::move(clip));
        return source;
    }

    /// The level once a change of volume has slid into place.
    static float SettledLevel() {
        Listen(1);
        return Listen(1).front();
    }
};

TEST_F(AudioTest, AScheduledLoopJoinsItsIntroOnTheSample) {
    // Moves the clock to an uneven position first, so that the join cannot succeed merely by
    // falling on a round number.
    Listen(777);
    const auto intro = Source(Clip(0.25f, 1001));
    const auto loop = Source(Clip(0.5f, 300));
    loop->SetLoop(true);
    intro->Play();
    // The loop starts at the present time plus the intro's length, which must come out as exactly
    // 1001 samples later.
    loop->PlayScheduled(Audio::Clock() + intro->Clip()->Seconds());

    std::vector<float> expected(1001, 0.25f);
    // The remaining 999 samples take the loop of 300 round more than three times without a gap.
    expected.resize(2000, 0.5f);
    EXPECT_EQ(Listen(2000), expected);
    EXPECT_FALSE(intro->IsPlaying());
    EXPECT_TRUE(loop->IsPlaying());
}

TEST_F(AudioTest, VolumesMultiplyAndOneShotsOverlap) {
    const auto source = Source(nullptr);
    source->PlayOneShot(Clip(0.25f, 100));
    source->PlayOneShot(Clip(0.25f, 100), 0.5f);
    // A volume of 10 counts as 1, so the two shots give 0.25 plus 0.25 times 0.5, which is 0.375.
    source->SetVolume(10);
    EXPECT_EQ(SettledLevel(), 0.375f);

    source->SetVolume(0.5f);
    Audio::SetGroupVolume(AudioGroup::SE, 0.5f);
    // Silencing the other group changes nothing: the source's half and its group's half leave a
    // quarter.
    Audio::SetGroupVolume(AudioGroup::BGM, 0);
    EXPECT_EQ(SettledLevel(), 0.375f / 4);

    source->SetMute(true);
    EXPECT_EQ(SettledLevel(), 0);
    EXPECT_TRUE(source->IsPlaying());
}

TEST_F(AudioTest, WithoutADeviceClipsEndOnTime) {
    // 8000 frames at 8000 a second last one second. Starting at 0.25 and playing for 0.25 gives
    // 0.5, and the two seconds of pause add nothing.
    const auto source = Source(Clip(0.5f, 8000, 8000));
    source->Seek(0.25);
    source->Play();
    Loop::RunSeconds(0.25);
    source->Pause();
    Loop::RunSeconds(2);
    EXPECT_NEAR(source->Position(), 0.5, 0.001);

    source->Resume();
    // This stops 0.02 seconds short of the end, and the next 0.04 pass it.
    Loop::RunSeconds(0.48);
    EXPECT_TRUE(source->IsPlaying());
    Loop::RunSeconds(0.04);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, ASourceFallsSilentWithItsNode) {
    const auto hidden = Source(Clip(0.25f, 44100));
    const auto destroyed = Source(Clip(0.25f, 44100));
    hidden->Play();
    destroyed->Play();
    hidden->GetNode()->SetActive(false);
    destroyed->GetNode()->Destroy();
    // The frame lets the hiding and the destruction take effect before the mixer is heard.
    Loop::RunFrames();
    EXPECT_THAT(Listen(10), Each(0));
}

TEST_F(AudioTest, ADeviceDrivesTheClock) {
    // SDL takes its driver from this variable, so it has to be set before the device is opened.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const auto source = Source(Clip(0.5f, 2000));
    source->Play();
    ASSERT_TRUE(Audio::OpenDevice());
    // Waits in real time for up to ten seconds, and stops as soon as the clip ends.
    for (int attempt = 0; attempt < 1000 && source->IsPlaying(); ++attempt) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, ADeviceThatIsPluggedInLaterIsFound) {
    setenv("SDL_AUDIODRIVER", "missing", 1);
    ASSERT_FALSE(Audio::OpenDevice());
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Loop::RunSeconds(10);
    // No frames run from here on, so if the clock moves, the device is moving it.
    const double lastFrame = Audio::Clock();
    for (int attempt = 0; attempt < 1000 && Audio::Clock() == lastFrame; ++attempt) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_GT(Audio::Clock(), lastFrame);
}

TEST_F(AudioTest, ADamagedSoundIsALoggedErrorAndATaggedOneIsRead) {
    const std::string sound = SteadyWave(0.5f, 10);
    const auto withChunk = [&](std::string_view chunk) { return std::string(sound).insert(sound.find("data"), chunk); };
    // In turn: no bytes, other content, a sound cut short, no frames, a sample rate of zero, and
    // chunks whose stated lengths reach far past the end.
    for (const std::string& bytes : {std::string(), std::string("not a sound"), sound.substr(0, 30), SteadyWave(0, 0),
                                     SteadyWave(0.5f, 10, 0), withChunk("LIST\xFF\xFF\xFF\xFFLIST\xF8\xFF\xFF\xFF")}) {
        EXPECT_FALSE(AudioClip::Decode(bytes, "damaged"));
        EXPECT_EQ(TakeErrors().size(), 1U);
    }
    // A chunk of odd length is followed by a padding byte, which the reader has to skip to find
    // the data. The length of 12 is given because the text contains zero bytes.
    const auto tagged = AudioClip::Decode(withChunk({"LIST\3\0\0\0odd\0", 12}), "tagged");
    ASSERT_TRUE(tagged);
    EXPECT_EQ(tagged->FrameCount(), 10);
    EXPECT_EQ(tagged->Sample(9, 0), 0.5f);
}

} // namespace
} // namespace Quor
