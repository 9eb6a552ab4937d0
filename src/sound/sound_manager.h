#pragma once

#include "engine/reactive/subscription.h"
#include "framework/core/singleton.h"
#include "sound/channel_players.h"

namespace Quor {

namespace SystemVoiceConstants {
enum class SystemVoiceType;
}

/// The player's volumes, from 0 to 1, as they are saved.
struct SoundVolumeScaleData {
    float VolumeScaleBGM = 0;
    float VolumeScaleSE = 0;
    float VolumeScaleVoice = 0;
    bool IsMuteBGM = false;
    bool IsMuteSE = false;
    bool IsMuteVoice = false;
    RECORD(VolumeScaleBGM, VolumeScaleSE, VolumeScaleVoice, IsMuteBGM, IsMuteSE, IsMuteVoice)

    bool operator==(const SoundVolumeScaleData&) const = default;
};

/// The one way to music, effects and voices: `SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Ok)`.
class SoundManager final : public Singleton<SoundManager> {
public:
    static constexpr std::string_view PrefabPath = "singletons/sound_manager";
    using AudioType = AudioGroup;

    Ref<BGMPlayer> BGM() const { return _bgmPlayer; }
    Ref<SEPlayer> SE() const { return _sePlayer; }
    Ref<VoicePlayer> Voice() const { return _voicePlayer; }

    /// Applies the saved volumes, the first time, and loads the clips of the title screen.
    Task<> Initialize();
    /// After local data was cleared: reads the saved volumes again.
    Task<> ReInitialize();
    bool IsInitialized() const { return _isInit; }

    /// `tag` names the screen, and so its voices: "TitleCall", "Home", "Battle" or "Adv".
    Task<> LoadAudio(bool isLocalData, std::string tag);
    Task<> LoadVoice(bool isLocalData, std::string tag);
    void ReleaseRemoteHandle();
    void ReleaseAllHandle();

    /// The saved record, or else the defaults.
    static SoundVolumeScaleData LoadVolumeScale();
    static void SaveVolumeScale(const SoundVolumeScaleData& record);

    /// The saved volume, or 0 when muted.
    static float GetSeVolume();
    static float GetVoiceVolume();

    /// These apply and save.
    void SetVolume(const SoundVolumeScaleData& record);
    void SetBGMMute(bool isMute, bool saveFlg);
    void SetSEMute(bool isMute);
    void SetVoiceMute(bool isMute);

    /// These save nothing.
    void SetBGMVolume(float volume);
    void SetSEVolume(float volume);
    void SetVoiceVolume(float volume);
    void SetMute(bool isMute);

    /// Gives every audio source under `root` the volume and mute of the effects.
    void ChangeSEVolume(Ref<Node> root) const;

    /// For what sounds outside the channels, such as timelines. Zero when muted.
    float SeVolume = 0;
    float VoiceVolume = 0;
    /// Refreshes one of those two from the record's volume and mute flag of that kind.
    void SetCashVolume(AudioType type, const SoundVolumeScaleData& record);

    /// Where menus would speak. No agent is assigned to the menus, so nothing plays.
    void PlaySystemVoice(SystemVoiceConstants::SystemVoiceType) {}
    void PlaySystemVoiceByVeyraId(int veyraId, SystemVoiceConstants::SystemVoiceType type);

private:
    void FollowMusic();
    void OnAudioConfigurationChanged();

    Ref<BGMPlayer> _bgmPlayer;
    Ref<SEPlayer> _sePlayer;
    Ref<VoicePlayer> _voicePlayer;
    FIELDS(_bgmPlayer, _sePlayer, _voicePlayer)

    bool _isInit = false;
    SubscriptionGroup _musicFollowers;
    float _currentBGMTime = 0;
};

} // namespace Quor
