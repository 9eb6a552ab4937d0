/*
 * Owns the game-wide volume settings and directs the music, effect and voice players. `Initialize`
 * applies the saved record and starts following the music before it loads local clips. Volume and
 * mute calls go to the players, and some also write the record. While music plays, its position is
 * remembered so that it can resume after an audio configuration change.
 */
#include "sound/sound_manager.h"

#include "base/log.h"
#include "base/text.h"
#include "engine/assets/content.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/resources.h"
#include "masterdata/system_voice.h"
#include "persistence/quor_save_utility.h"
#include "sound/sound_player.h"

#include <array>

namespace Quor {
namespace {

constexpr float DefaultVolume = 0.25f;

float GetLocalThousandthRateOrDefault(std::string_view key, float defaultValue) {
    // The test asks whether a number was read, so a configured 0 is used and does not fall back to
    // the default.
    const std::optional<int> rate = TryParseInt(MasterUtility::GetLocalConstString(key));
    return rate ? ThousandthRateToFloat(*rate) : defaultValue;
}

float EffectVolumeOf(const SoundVolumeScaleData& record) {
    return record.IsMuteSE ? 0 : record.VolumeScaleSE;
}

float VoiceVolumeOf(const SoundVolumeScaleData& record) {
    return record.IsMuteVoice ? 0 : record.VolumeScaleVoice;
}

// Reads the whole record, changes the one flag that the member pointer selects and writes it back,
// so the volumes and other flags survive. If nothing was saved yet, the defaults are saved along
// with the flag.
void SaveMute(bool SoundVolumeScaleData::* flag, bool isMute) {
    SoundVolumeScaleData record = SoundManager::LoadVolumeScale();
    record.*flag = isMute;
    SoundManager::SaveVolumeScale(record);
}

} // namespace

REGISTER_COMPONENT(SoundManager);

Task<> SoundManager::Initialize() {
    if (!_isInit) {
        SetVolume(LoadVolumeScale());
        FollowMusic();
    }
    co_await LoadAudio(true, "");
    // Set only after loading succeeds. If `LoadAudio` throws, the next call applies the volumes
    // and subscribes again.
    _isInit = true;
}

Task<> SoundManager::ReInitialize() {
    _isInit = false;
    return Initialize();
}

void SoundManager::FollowMusic() {
    // Drops the earlier subscriptions, since `ReInitialize` leads here again.
    _musicFollowers.Clear();
    _musicFollowers += Streams::EveryFrame().Subscribe(this, [this] {
        // A reading of 0 is skipped, so the last real position is still there when the
        // configuration changes.
        if (const float time = _bgmPlayer->Player()->GetCurrentBGMTime(); time != 0) {
            _currentBGMTime = time;
        }
    });
    _musicFollowers += Audio::OnConfigurationChanged().Subscribe(this, [this] { OnAudioConfigurationChanged(); });
}

void SoundManager::OnAudioConfigurationChanged() {
    if (_bgmPlayer->Player()->IsPlaying()) { // A scene may have stopped it on purpose.
        _bgmPlayer->Player()->PlayBGM(_bgmPlayer->CurrentBGMName, _currentBGMTime, true);
    }
}

// Loads one player after another. A local failure ends the sequence and reaches the caller; a
// remote `ContentError` is logged and the next player still loads. Other exceptions pass through
// in both cases.
Task<> SoundManager::LoadAudio(bool isLocalData, std::string tag) {
    const std::array<Ref<AudioPlayerBase>, 3> channels{_bgmPlayer, _sePlayer, _voicePlayer};
    for (const auto& channel : channels) {
        try {
            co_await channel->Load(isLocalData, tag);
        } catch (const ContentError& error) {
            if (isLocalData) {
                throw;
            }
            Log::Error(error.what()); // The game can do without what the server lacks.
        }
    }
}

// Unlike `LoadAudio`, this catches nothing, so a remote failure also reaches whoever awaits the
// task.
Task<> SoundManager::LoadVoice(bool isLocalData, std::string tag) {
    return _voicePlayer->Load(isLocalData, tag);
}

void SoundManager::ReleaseRemoteHandle() {
    _bgmPlayer->ReleaseRemoteHandle();
    _sePlayer->ReleaseRemoteHandle();
    _voicePlayer->ReleaseRemoteHandle();
}

void SoundManager::ReleaseAllHandle() {
    _bgmPlayer->ReleaseAllHandle();
    _sePlayer->ReleaseAllHandle();
    _voicePlayer->ReleaseAllHandle();
}

SoundVolumeScaleData SoundManager::LoadVolumeScale() {
    if (const auto saved = QuorSaveUtility::TryLoad<SoundVolumeScaleData>(SaveKeys::SoundVolumeScale)) {
        return *saved;
    }
    // The mute flags are not named, so they keep their default of false.
    return {.VolumeScaleBGM = GetLocalThousandthRateOrDefault("default_bgm_volume", DefaultVolume),
            .VolumeScaleSE = GetLocalThousandthRateOrDefault("default_se_volume", DefaultVolume),
            .VolumeScaleVoice = GetLocalThousandthRateOrDefault("default_voice_volume", DefaultVolume)};
}

void SoundManager::SaveVolumeScale(const SoundVolumeScaleData& record) {
    QuorSaveUtility::Save(SaveKeys::SoundVolumeScale, record);
}

float SoundManager::GetSeVolume() {
    return EffectVolumeOf(LoadVolumeScale());
}

float SoundManager::GetVoiceVolume() {
    return VoiceVolumeOf(LoadVolumeScale());
}

// Brings players, cached volumes and saved record into step. On a first start this also writes the
// defaults to the save.
void SoundManager::SetVolume(const SoundVolumeScaleData& record) {
    SetBGMVolume(record.VolumeScaleBGM);
    SetSEVolume(record.VolumeScaleSE);
    SetVoiceVolume(record.VolumeScaleVoice);
    _bgmPlayer->ChangeMute(record.IsMuteBGM);
    _sePlayer->ChangeMute(record.IsMuteSE);
    _voicePlayer->ChangeMute(record.IsMuteVoice);
    SetCashVolume(AudioType::SE, record);
    SetCashVolume(AudioType::Voice, record);
    SaveVolumeScale(record);
}

// Without `saveFlg` the mute lasts only until the saved record is next applied.
void SoundManager::SetBGMMute(bool isMute, bool saveFlg) {
    if (saveFlg) {
        SaveMute(&SoundVolumeScaleData::IsMuteBGM, isMute);
    }
    _bgmPlayer->ChangeMute(isMute);
}

void SoundManager::SetSEMute(bool isMute) {
    SaveMute(&SoundVolumeScaleData::IsMuteSE, isMute);
    _sePlayer->ChangeMute(isMute);
}

void SoundManager::SetVoiceMute(bool isMute) {
    SaveMute(&SoundVolumeScaleData::IsMuteVoice, isMute);
    _voicePlayer->ChangeMute(isMute);
}

void SoundManager::SetBGMVolume(float volume) {
    _bgmPlayer->ChangeVolume(volume);
}

void SoundManager::SetSEVolume(float volume) {
    _sePlayer->ChangeVolume(volume);
}

void SoundManager::SetVoiceVolume(float volume) {
    _voicePlayer->ChangeVolume(volume);
}

// Leaves the three saved flags alone, so applying the saved record restores each player's own
// mute.
void SoundManager::SetMute(bool isMute) {
    _bgmPlayer->ChangeMute(isMute);
    _voicePlayer->ChangeMute(isMute);
    _sePlayer->ChangeMute(isMute);
}

void SoundManager::ChangeSEVolume(Ref<Node> root) const {
    if (!root) {
        return;
    }
    const bool isMute = LoadVolumeScale().IsMuteSE;
    // Inactive nodes are included, so that they have the right volume when they are switched on
    // later.
    for (const Ref<AudioSource>& source : root->GetComponentsInChildren<AudioSource>(Inactive::Include)) {
        source->SetVolume(_sePlayer->Volume());
        source->SetMute(isMute);
    }
}

void SoundManager::SetCashVolume(AudioType type, const SoundVolumeScaleData& record) {
    if (type == AudioType::SE) {
        SeVolume = EffectVolumeOf(record);
    } else if (type == AudioType::Voice) {
        VoiceVolume = VoiceVolumeOf(record);
    }
}

void SoundManager::PlaySystemVoiceByVeyraId(int veyraId, SystemVoiceConstants::SystemVoiceType type) {
    const auto voices = MasterUtility::GetSystemVoiceByVeyraId(veyraId);
    // An id of 0 means there is no voice to play. The current voice is stopped only once a new one
    // is found, so otherwise it plays on.
    if (const int id = voices ? voices->GetRandomVoice(type) : 0; id != 0) {
        _voicePlayer->Stop();
        _voicePlayer->PlayToMasterId(id);
    }
}

} // namespace Quor
