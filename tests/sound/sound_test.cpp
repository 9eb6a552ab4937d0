/*
 * Tests music, effects, voices and the players of single scenes by listening to the mixer's
 * output. The fixture replaces some clips with waves of a constant level, so one sample tells
 * which clip sounds and at what volume, and several at once show as a sum. `Loop` moves the time
 * forward and `Listen` draws samples, which makes most expectations exact numbers. Other tests
 * look at which clips are loaded after a release, from the server or from a catalog, and at which
 * settings are saved.
 */
#include "base/crypto.h"
#include "base/files.h"
#include "engine/assets/templates.h"
#include "engine/audio/audio.h"
#include "engine/reactive/stream.h"
#include "engine/ui/controls/button.h"
#include "framework/assets/remote_asset_utility.h"
#include "network/api.h"
#include "protocol/schema/resource_ses.h"
#include "server/local_server.h"
#include "sound/scene_players.h"
#include "sound/selectable_click_sound.h"
#include "sound/sound_manager.h"
#include "sound/sound_player.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"
#include "tests/support/test_sounds.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>
#include <functional>
#include <thread>

namespace Quor {
namespace {

using SoundDefine::BGMType;
using SoundDefine::SEType;

// All levels are multiples of 1/32, which a float holds exactly. Sums and halves of them stay
// exact too, so the tests can mostly compare with `EXPECT_EQ`. A new level should keep to this and
// differ from the others.
constexpr float TitleLevel = 0.125f;
constexpr float HomeLevel = 0.25f;
constexpr float IntroLevel = 0.375f;
constexpr float LoopLevel = 0.5f;
constexpr float ClickLevel = 0.03125f;
constexpr SoundVolumeScaleData FullVolume{1, 1, 1};

/// Puts steady levels in place of some clips, so that the output tells what is playing and how loud.
class SoundTest : public EngineTest {
protected:
    SoundTest() {
        // The folder comes first, so that what the test saves lands in a temporary place. Clips
        // and volumes have to be there before the manager starts and loads them.
        SetDataFolder(_folder.Path());
        Provide("sounds/music/03_brisel_4416.wav", SteadyWave(TitleLevel, 500));
        Provide("sounds/music/12_quintar_4416.wav", SteadyWave(HomeLevel, 500));
        // One sample longer than a second, so that a test can find the exact place where the loop
        // takes over.
        Provide("sounds/music/victory_intro.wav", SteadyWave(IntroLevel, Mixer::SampleRate + 1));
        Provide("sounds/music/victory.wav", SteadyWave(LoopLevel, 500));
        // Lasts one second, long enough for several clicks to overlap.
        Provide("sounds/system/quor_se_sys_ok-button.wav", SteadyWave(ClickLevel, Mixer::SampleRate));
        SoundManager::SaveVolumeScale(FullVolume);
        Sound = SoundManager::Instance();
        Sound->Initialize().Result();
        Sound->LoadAudio(false, "Battle").Result();
    }

    /// The level after that long, once any change of volume has slid into place.
    static float LevelAfter(double seconds = 0) {
        Loop::RunSeconds(seconds);
        // The first sample is drawn and dropped, and the next one is the reading.
        Listen(1);
        return Listen(1).front();
    }

    Ref<SoundManager> Sound;

private:
    TemporaryFolder _folder;
};

TEST_F(SoundTest, EveryCueHasAClipAgainAfterARelease) {
    for (const auto release : {&SoundManager::ReleaseRemoteHandle, &SoundManager::ReleaseAllHandle}) {
        std::invoke(release, *Sound);
        Sound->Initialize().Result();
        // `Initialize` alone must not bring this clip back. It belongs to those that `LoadAudio`
        // loads.
        EXPECT_FALSE(Sound->SE()->Player()->HasClip("character_hit"));
        Sound->LoadAudio(false, "Home").Result();
        for (const auto& [cue, clip] : SoundDefine::SeTables()) {
            // Works in both directions: each cue needs its clip, and the entry for `None` must
            // have none.
            EXPECT_EQ(Sound->SE()->Player()->HasClip(clip), cue != SEType::None) << clip;
        }
    }
}

TEST_F(SoundTest, BattleMusicComesFromTheServer) {
    using Kestrel::RemoteAssetUtility;
    // The fixture has already loaded the battle's sounds, so this shows that the boss music is not
    // among the game's own files.
    EXPECT_FALSE(Sound->BGM()->Player()->HasClip("boss"));
    // Has to live until the end of the test, as the catalog and the clips are fetched from it.
    const LocalServer::Host server({.DataFolder = DataFolder() + "/server"});
    Kestrel::Network::Api::ServerAssetBundleVersionHash =
        Files::ReadText(ExecutableFolder() + "/../content/server/assets/catalog.hash");
    RemoteAssetUtility::RuntimeUrl = server.Address();
    RemoteAssetUtility::Reinitialize();
    Loop::RunFrames(5);
    RemoteAssetUtility::LoadCatalogAsync().Result();

    // Released and loaded again, because the first load took place before the catalog was known.
    Sound->ReleaseAllHandle();
    Sound->LoadAudio(false, "Battle");
    Loop::RunFrames(5);
    for (const char* clip : {"08_ovadu_4416", "06_ovadu_4416", "boss_intro", "boss"}) {
        EXPECT_TRUE(Sound->BGM()->Player()->HasClip(clip)) << clip;
    }
}

TEST_F(SoundTest, ABundlesClipReplacesNoneOfTheGame) {
    const std::string foreign = SteadyWave(LoopLevel, 500);
    const std::string hash = Crypto::Sha256Hex(foreign);
    // Written where a downloaded bundle would lie, with its hash in the name, so that no server is
    // needed. The catalog below must give the same hash and size.
    Files::Write(fmt::format("{}/bundles/late/late_{}.bundle", DataFolder(), hash), foreign);
    Kestrel::RemoteAssetUtility::LoadContentCatalog(fmt::format(
        R"({{"bundles": [{{"name": "late", "hash": "{}", "size": {}, "assets": [
            {{"path": "late/character_hit.wav", "labels": ["LocalSE"], "size": {}}}]}}]}})",
        hash, foreign.size(), foreign.size()));
    Sound->ReleaseAllHandle();
    Sound->Initialize();
    Loop::RunFrames(5);
    // The clip from the bundle carries the name of one of the game's own effects. The name is
    // known now, but after `LoadAudio` it must play the game's clip, so the level may not be that
    // of the foreign wave.
    EXPECT_TRUE(Sound->SE()->Player()->HasClip("character_hit"));
    Sound->LoadAudio(false, "Battle");
    Loop::RunFrames(5);
    Sound->SE()->Play("character_hit");
    EXPECT_NE(LevelAfter(), LoopLevel);
}

TEST_F(SoundTest, MusicThatTheServerLacksSilencesNothingElse) {
    Kestrel::RemoteAssetUtility::LoadContentCatalog(fmt::format(
        R"({{"bundles": [{{"name": "lost", "hash": "{}", "size": 1, "assets": [
            {{"path": "lost/song.wav", "labels": ["BGM"], "size": 1}}]}}]}})",
        Crypto::Sha256Hex("")));
    Sound->ReleaseRemoteHandle();
    // The task is kept, so that `Result` can show that the missing song does not make the whole
    // load fail. The loss must still be logged, which the last line checks.
    const Task<> loading = Sound->LoadAudio(false, "Home");
    Loop::RunFrames(5);
    loading.Result();
    EXPECT_TRUE(Sound->SE()->Player()->HasClip("character_hit"));
    EXPECT_FALSE(TakeErrors().empty());
}

TEST_F(SoundTest, ABurstIsSpreadOverFramesAndCutAtTen) {
    Sound->SetSEVolume(0.5f);
    // Eleven requests come in one frame. One starts at once and another every second frame, so
    // frame 0 has 1 sounding, frame 7 has 4 and frame 18 has 10. The eleventh is dropped, and the
    // level stays the same to frame 23.
    for (int request = 0; request < 11; ++request) {
        Sound->SE()->Play(SEType::Ok, 0.5f);
    }
    for (int frame = 0; frame < 24; ++frame) {
        const int sounding = std::min(1 + frame / 2, 10);
        // The channel's volume of 0.5 times the request's own 0.5 gives the 0.25.
        EXPECT_EQ(LevelAfter(), sounding * 0.25f * ClickLevel) << frame;
        Loop::RunFrames();
    }
}

TEST_F(SoundTest, MusicFadesBeforeTheNextPieceAndTheLastRequestWins) {
    Sound->BGM()->Play(BGMType::InternalTitle);
    EXPECT_EQ(LevelAfter(), TitleLevel);
    Sound->BGM()->Play(BGMType::Home);
    // The old piece takes half a second to fade, so after a quarter it is at half its level and
    // the new one is not heard yet.
    EXPECT_NEAR(LevelAfter(0.25), TitleLevel / 2, 0.01);

    // Asked for while the title is still fading to make way for the home music. The later request
    // has to win, and the title comes back at full level.
    Sound->BGM()->Play(BGMType::InternalTitle);
    EXPECT_EQ(LevelAfter(1), TitleLevel);

    Sound->BGM()->Stop();
    Loop::RunSeconds(0.25);
    // The same in the middle of a stop: the new piece must not be swallowed by the fade that is
    // still running.
    Sound->BGM()->Play(BGMType::Home);
    EXPECT_EQ(LevelAfter(1), HomeLevel);

    // In milliseconds. Half a second in, the level is halved, and after 1.1 seconds in all there
    // is silence.
    Sound->BGM()->FadeOutBGM(1000);
    EXPECT_NEAR(LevelAfter(0.5), HomeLevel / 2, 0.01);
    EXPECT_EQ(LevelAfter(0.6), 0);
}

TEST_F(SoundTest, AnEffectPlaysByIdToItsEndOrFades) {
    TestTables::Use<MasterData::ResourceSes>({{{"AssetName", "quor_se_sys_ok-button"}}});
    // The clip lasts one second. At 0.9 the routine still runs, and at 1.1 it must have ended by
    // itself.
    const RoutineHandle effect = Sound->StartRoutine(Sound->SE()->PlaySETimedRoutine(1));
    EXPECT_EQ(LevelAfter(0.9), ClickLevel);
    EXPECT_TRUE(effect.IsRunning());
    Loop::RunSeconds(0.2);
    EXPECT_FALSE(effect.IsRunning());

    Sound->SE()->PlayToMasterId(1);
    Sound->SE()->FadeOutSE(1000);
    EXPECT_NEAR(LevelAfter(0.5), ClickLevel / 2, 0.001);
}

TEST_F(SoundTest, AClipPlaysByItsPlaceInTheList) {
    const auto clips = Sound->BGM()->Player()->GetAudioClipList();
    for (int index = 0; index < std::ssize(clips); ++index) {
        if (clips[index]->Name() == "12_quintar_4416") {
            Sound->BGM()->Play(index);
        }
    }
    // One past the end of the list. Such a request must leave the current music alone.
    Sound->BGM()->Play(static_cast<int>(clips.size()));
    EXPECT_EQ(LevelAfter(), HomeLevel);
}

TEST_F(SoundTest, AVoicePlaysByItsNameOrPlaceUntilItIsStopped) {
    // Voices are the game's own recordings and not steady waves, so a single sample could be zero
    // by chance. A tenth of a second is searched for any sound instead.
    const auto isHeard = [] {
        Loop::RunFrames(3);
        return std::ranges::any_of(Listen(Mixer::SampleRate / 10), [](float level) { return level != 0; });
    };
    // The last of the three flags mutes the voice. Here another channel is muted, which must not
    // silence it.
    Sound->SetVolume({1, 1, 1, false, true, false});
    const std::string name(Sound->Voice()->Player()->GetAudioClipList().at(0)->Name());
    const std::function<void()> requests[] = {[&] { Sound->Voice()->Play(name); }, [&] { Sound->Voice()->Play(0); }};
    for (const auto& request : requests) {
        request();
        EXPECT_TRUE(isHeard());
        Sound->Voice()->Stop();
        EXPECT_FALSE(isHeard());
    }
}

TEST_F(SoundTest, AnIntroJoinsItsLoopExactlyEvenAcrossAPause) {
    Sound->BGM()->PlayIntroLoop("victory_intro", "victory");
    // Leaves three of the intro's samples to play. After the pause exactly those three must come,
    // followed at once by the loop, so the pause has neither lost nor repeated a sample.
    Listen(Mixer::SampleRate - 2);
    Sound->BGM()->Pause();
    EXPECT_EQ(LevelAfter(2), 0);
    Sound->BGM()->Resume();
    EXPECT_EQ(Listen(5), (std::vector{IntroLevel, IntroLevel, IntroLevel, LoopLevel, LoopLevel}));
}

TEST_F(SoundTest, OnePieceWithAnIntroGivesWayToAnother) {
    Sound->BGM()->PlayIntroLoop("03_brisel_4416", "12_quintar_4416");
    // The intro here has only 500 samples, so after a second the loop is long playing. The next
    // intro lasts just over a second, and is therefore heard at the first reading and over by the
    // second.
    EXPECT_EQ(LevelAfter(1), HomeLevel);
    Sound->BGM()->PlayIntroLoop("victory_intro", "victory");
    EXPECT_EQ(LevelAfter(1), IntroLevel);
    EXPECT_EQ(LevelAfter(1), LoopLevel);
    Sound->BGM()->Player()->DeleteIntroLoop();
    EXPECT_EQ(LevelAfter(), 0);

    Sound->SetBGMVolume(0.5f);
    Sound->BGM()->Play(BGMType::Home);
    EXPECT_EQ(LevelAfter(1), HomeLevel / 2);
}

TEST_F(SoundTest, MusicOutlivesItsDeviceButDoesNotComeBackOnceStopped) {
    // Opens a device that writes to a file which refuses the sound data, so that it fails while
    // playing. By then the driver's name has been changed to "dummy", which is what a new device
    // will use.
    const auto loseDevice = [&] {
        bool isLost = false;
        const auto watch = Audio::OnConfigurationChanged().Subscribe(Sound, [&] { isLost = true; });
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", "/proc/self/oom_score_adj", 1); // A file that takes nothing but a small number.
        ASSERT_TRUE(Audio::OpenDevice());
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        // The failure comes from the audio thread in real time, so the test truly has to sleep. It
        // gives up after about ten seconds.
        for (int attempt = 0; attempt < 1000 && !isLost; ++attempt) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            Loop::RunFrames();
        }
        // The handler writes to a local variable, so it must be gone before this function ends.
        watch.Dispose();
        Audio::CloseDevice(); // Back to the test's own clock.
        ASSERT_TRUE(isLost);
    };
    Sound->BGM()->PlayIntroLoop("victory_intro", "victory");
    loseDevice();
    // The music goes on without a new request. After the stop further down, losing the device
    // again must not bring it back.
    EXPECT_EQ(LevelAfter(0.6), LoopLevel);

    Sound->BGM()->Stop();
    EXPECT_EQ(LevelAfter(1), 0);
    loseDevice();
    EXPECT_EQ(LevelAfter(1), 0);
}

TEST_F(SoundTest, SettingsOutliveTheManagerAndEachMuteIsItsOwn) {
    const SoundVolumeScaleData chosen{
        .VolumeScaleBGM = 0.5f, .VolumeScaleSE = 1, .VolumeScaleVoice = 0.75f, .IsMuteSE = true};
    Sound->SetVolume(chosen);
    // Because of the second argument this mute is not saved, so the stored settings still equal
    // `chosen` and the music is heard after the restart.
    Sound->SetBGMMute(true, false);
    Loop::Reset();

    Sound = SoundManager::Instance();
    Sound->Initialize().Result();
    EXPECT_EQ(SoundManager::LoadVolumeScale(), chosen);
    EXPECT_EQ(Sound->SeVolume, 0);
    EXPECT_EQ(Sound->VoiceVolume, 0.75f);
    EXPECT_EQ(SoundManager::GetVoiceVolume(), 0.75f);
    Sound->BGM()->Play(BGMType::Home);
    Sound->SE()->Play(SEType::Ok);
    Sound->SE()->Play(SEType::Ok, 0.4f);
    // Only the music sounds, at its volume of 0.5. Both clicks stay silent, also the one with a
    // volume of its own, since the saved mute covers every effect.
    EXPECT_EQ(LevelAfter(0.1), HomeLevel / 2);
}

TEST_F(SoundTest, AMuteIsSavedForItsChannelAlone) {
    Sound->SetSEMute(true);
    Sound->SetVoiceMute(true);
    Sound->SetSEMute(false);
    // Lifting the mute of the effects must leave that of the voice in place, and the volumes stay
    // at 1 throughout.
    EXPECT_EQ(SoundManager::LoadVolumeScale(), (SoundVolumeScaleData{1, 1, 1, false, false, true}));
    EXPECT_EQ(SoundManager::GetSeVolume(), 1);
}

TEST_F(SoundTest, AButtonThatLocksItselfClicksOnce) {
    const Ref<Node> node = Node::Create();
    const auto button = node->AddComponent<Button>();
    node->AddComponent<SelectableClickSound>();
    // The button locks itself in its own click, yet this first tap has to be heard. The second tap
    // falls within the second that the clip lasts, so another click would double the level to
    // 0.0625.
    button->OnClick().Subscribe(button, [button] { button->Interactable = false; });
    for (int tap = 0; tap < 2; ++tap) {
        PointerEvent event;
        Pointer::Send(node, PointerMessage::Up, event);
        Pointer::Send(node, PointerMessage::Click, event);
        EXPECT_EQ(LevelAfter(0.1), ClickLevel);
    }
}

TEST_F(SoundTest, AScenePlayerReusesItsFirstChannelAndFadesOut) {
    const auto player = Node::Create()->AddComponent<BgmPlayer>();
    player->Initialize();
    player->SetVolume(0.5f);
    // Two channels serve three sounds, so "c" takes the channel of "a", while "b" goes on. Each
    // has 0.5 for its wave, its data and the player, which makes 0.125, and the two together give
    // 0.25.
    for (const char* key : {"a", "b", "c"}) {
        player->AddCategoryData(key, AudioClip::Decode(SteadyWave(0.5f, 100), key), 0.5f);
        player->Play(key, true);
    }
    EXPECT_FALSE(player->IsPlaying("a"));
    EXPECT_EQ(LevelAfter(), 0.25f);

    player->FadeOut(0.2f);
    Loop::RunSeconds(0.3);
    EXPECT_FALSE(player->IsPlaying());
}

template <class Player>
std::size_t ChannelsOf() {
    const auto player = Node::Create()->AddComponent<Player>();
    player->Initialize();
    // The player makes a child node for each channel when it is initialised, so counting the
    // children counts the channels.
    return player->GetNode()->ChildCount();
}

TEST_F(SoundTest, EachKindOfScenePlayerHasItsChannels) {
    EXPECT_EQ(ChannelsOf<BgmPlayer>(), 2U);
    EXPECT_EQ(ChannelsOf<SePlayer>(), 4U);
    EXPECT_EQ(ChannelsOf<JinglePlayer>(), 1U);
    EXPECT_EQ(ChannelsOf<AmbientPlayer>(), 1U);
}

TEST_F(SoundTest, AScenePlayerFadesAndStopsOneSoundOfSeveral) {
    const auto player = Node::Create()->AddComponent<SePlayer>();
    player->Initialize();
    player->AddCategoryData("loud", AudioClip::Decode(SteadyWave(0.5f, 100), "loud"), 1);
    player->AddCategoryData("soft", AudioClip::Decode(SteadyWave(0.25f, 100), "soft"), 1);
    player->Play("loud", true);
    player->Play("soft", true);
    player->FadeIn("loud", 0.2f);
    // The fade starts from silence, so only the soft sound's 0.25 is heard. When it is complete,
    // both add up to 0.75.
    EXPECT_EQ(LevelAfter(), 0.25f);
    EXPECT_EQ(LevelAfter(0.3), 0.75f);
    player->FadeOut("loud", 0.2f);
    EXPECT_EQ(LevelAfter(0.3), 0.25f);
    player->Stop("soft");
    EXPECT_EQ(LevelAfter(), 0);
    player->PlayOneShot("soft");
    EXPECT_EQ(LevelAfter(), 0.25f);
    player->Play("loud", true);
    // Without a name it stops all sounds of this player.
    player->Stop();
    EXPECT_EQ(LevelAfter(), 0);
}

TEST_F(SoundTest, ASpeakerPlaysItsClipsByName) {
    Provide("sounds/bell.wav", SteadyWave(0.25f, Mixer::SampleRate));
    Provide("speaker.xml", R"(
        <AudioSource name="audioSource" component="Speaker"><soundData soundName="bell" soundSource="sounds/bell.wav"/></AudioSource>)");
    Templates::Spawn("speaker");
    Loop::RunFrames();
    // No speaker has a clip of this name. The request must pass without a sound and without
    // disturbing the next one, which plays at 0.25 times 0.5.
    Speaker::PlayOneShot("horn", 1);
    EXPECT_EQ(LevelAfter(), 0);
    Speaker::PlayOneShot("bell", 0.5f);
    EXPECT_EQ(LevelAfter(), 0.125f);
}

} // namespace
} // namespace Quor
