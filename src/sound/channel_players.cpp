/*
 * Gives music, effects and voices a common front over one SoundPlayer each. The base handles
 * labels, volume, mute and pause; the derived classes choose what to load and turn cues and master
 * ids into clip names. Requests by name pass a readiness check, and those by index go straight to
 * the player. Only music remembers what was asked for, in CurrentBGMName.
 */
#include "sound/channel_players.h"

#include "engine/async/wait.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/resource_bgms.h"
#include "protocol/schema/resource_ses.h"
#include "protocol/schema/resource_voices.h"
#include "sound/sound_manager.h"
#include "sound/sound_player.h"

namespace Quor {
namespace {

constexpr const char* LocalDataPath = "Local";

// Checked at each request: one that comes too early is dropped, not queued for later.
bool IsSoundReady() {
    return SoundManager::Instance()->IsInitialized();
}

} // namespace

REGISTER_COMPONENT(BGMPlayer);
REGISTER_COMPONENT(SEPlayer);
REGISTER_COMPONENT(VoicePlayer);

AudioPlayerBase::AudioPlayerBase(std::string soundDataPath) : _soundDataPath(std::move(soundDataPath)) {}

// For the music channel this gives LocalBGM for the title screen's clips and BGM for the rest.
// Loading and releasing have to use the same labels.
std::string AudioPlayerBase::Label(bool isLocalData) const {
    return isLocalData ? LocalDataPath + _soundDataPath : _soundDataPath;
}

void AudioPlayerBase::ReleaseRemoteHandle() {
    _player->ReleaseHandle(_soundDataPath);
}

void AudioPlayerBase::ReleaseAllHandle() {
    _player->ReleaseAllHandle();
}

float AudioPlayerBase::Volume() const {
    return _player->Volume();
}

void AudioPlayerBase::ChangeVolume(float volume) {
    _player->ChangeVolume(volume);
}

void AudioPlayerBase::ChangeMute(bool isMute) {
    for (const Ref<AudioSource>& source : _childAudioSource) {
        source->SetMute(isMute);
    }
    // The sources for intro and loop belong to the player and are not in the child list, so they
    // are muted separately.
    _player->SetIntroLoopAudioSourceMute(isMute);
}

void AudioPlayerBase::Pause() {
    _player->Pause();
}

void AudioPlayerBase::Resume() {
    _player->Resume();
}

Task<> BGMPlayer::Load(bool isLocalData, const std::string&) {
    return Player()->Load(Label(isLocalData), AudioGroup::BGM, true);
}

void BGMPlayer::Play(std::string_view bgmName) {
    if (IsSoundReady()) {
        // Copied into the member before playing, so the caller's view need not outlive the call. A
        // dropped request leaves the old name in place.
        CurrentBGMName = bgmName;
        Player()->PlayBGM(CurrentBGMName, true);
    }
}

void BGMPlayer::Play(SoundDefine::BGMType bgmType) {
    // A type without a label is ignored, and the current music goes on.
    if (const std::string_view name = SoundDefine::GetLabel(bgmType); !name.empty()) {
        Play(name);
    }
}

void BGMPlayer::Play(int index) {
    Player()->PlayBGM(index, true);
}

void BGMPlayer::PlayToMasterId(int id) {
    const MasterData::ResourceBgm row = MasterUtility::GetResourceBgm(id);
    // An unknown id returns before anything is stopped, so the current music goes on.
    if (!row.IsValid()) {
        return;
    }
    // The intro is optional. A row with intro a_in and loop a plays a_in, then a, and
    // CurrentBGMName becomes a.
    if (row.AssetNameIntro().empty()) {
        Play(row.AssetName());
    } else {
        PlayIntroLoop(row.AssetNameIntro(), row.AssetName());
    }
}

void BGMPlayer::PlayIntroLoop(std::string_view introBgmResourceName, std::string_view loopBgmResourceName) {
    if (IsSoundReady()) {
        // Has to come before the new piece starts, or the fade would fall on that piece.
        Stop();
        CurrentBGMName = loopBgmResourceName;
        Player()->PlayIntroLoop(introBgmResourceName, CurrentBGMName, true);
    }
}

void BGMPlayer::FadeOutBGM(int milliseconds) {
    Player()->StopFadeOut(milliseconds);
}

void BGMPlayer::Stop() {
    Player()->StopFadeOut();
}

Task<> SEPlayer::Load(bool isLocalData, const std::string&) {
    return Player()->Load(Label(isLocalData), AudioGroup::SE, false);
}

void SEPlayer::Play(std::string_view seName, float volume) {
    if (IsSoundReady()) {
        Player()->Play(seName, volume);
    }
}

void SEPlayer::Play(SoundDefine::SEType seType, float volume) {
    // Tested first because at() throws for a cue that is not in the table.
    if (SoundDefine::IsDefined(seType)) {
        Play(SoundDefine::SeTables().at(seType), volume);
    }
}

void SEPlayer::Play(int index, float volume) {
    Player()->Play(index, volume);
}

void SEPlayer::PlayToMasterId(int id, float volume) {
    Player()->Play(MasterUtility::GetResourceSe(id).AssetName(), volume);
}

// Waits for the whole channel, not just this clip. If a three-second effect starts half a second
// into a one-second clip, the routine ends after 3.5 seconds. If the request is dropped and
// nothing else is playing, it ends at once.
Routine SEPlayer::PlaySETimedRoutine(int id, float volume) {
    Play(MasterUtility::GetResourceSe(id).AssetName(), volume);
    co_await WaitWhile([this] { return Player()->IsPlaying(); });
}

void SEPlayer::FadeOutSE(int milliseconds) {
    Player()->StopFadeOut(milliseconds);
}

void SEPlayer::Stop() {
    // Stops without a fade, unlike the music channel's Stop; FadeOutSE is the gradual way.
    Player()->Stop();
}

Task<> VoicePlayer::Load(bool isLocalData, const std::string& tag) {
    // The tag goes in front of the whole label: tag home gives homeVoice, or homeLocalVoice for
    // local data. The other two channels ignore the tag.
    return Player()->Load(tag + Label(isLocalData), AudioGroup::Voice, false);
}

void VoicePlayer::Play(std::string_view voiceName, float volume) {
    if (IsSoundReady()) {
        Player()->Play(voiceName, volume);
    }
}

void VoicePlayer::Play(int index, float volume) {
    Player()->Play(index, volume);
}

void VoicePlayer::PlayToMasterId(int id, float volume) {
    // Looks up the clip name and goes straight to the player, without the readiness check that
    // Play by name makes.
    Player()->Play(MasterUtility::GetResourceVoice(id).AssetName(), volume);
}

void VoicePlayer::Stop() {
    Player()->Stop();
}

} // namespace Quor
