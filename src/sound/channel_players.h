#pragma once

#include "engine/audio/audio.h"
#include "engine/scene/component.h"
#include "sound/sound_define.h"

namespace Quor {

class AudioSource;
class SoundPlayer;

/// One of the sound manager's three channels. Requests by name or cue are ignored until the manager is initialised;
/// an id without a master row, or a clip that is not loaded, plays nothing.
class AudioPlayerBase : public Component {
public:
    /// Loads this channel's clips: those of the title screen when `isLocalData`, and otherwise the rest.
    virtual Task<> Load(bool isLocalData, const std::string& tag) = 0;
    virtual void Stop() = 0;

    void ReleaseRemoteHandle();
    void ReleaseAllHandle();

    Ref<SoundPlayer> Player() const { return _player; }
    float Volume() const;
    void ChangeVolume(float volume);
    void ChangeMute(bool isMute);
    void Pause();
    void Resume();

protected:
    explicit AudioPlayerBase(std::string soundDataPath);

    std::string Label(bool isLocalData) const;

private:
    std::string _soundDataPath;
    Ref<SoundPlayer> _player;
    std::vector<Ref<AudioSource>> _childAudioSource;
    FIELDS(_player, _childAudioSource)
};

/// Music. The piece that is playing fades out before the next begins.
class BGMPlayer final : public AudioPlayerBase {
public:
    BGMPlayer() : AudioPlayerBase("BGM") {}

    Task<> Load(bool isLocalData, const std::string& tag) override;

    void Play(std::string_view bgmName);
    void Play(SoundDefine::BGMType bgmType);
    void Play(int index);
    void PlayToMasterId(int id);
    void PlayIntroLoop(std::string_view introBgmResourceName, std::string_view loopBgmResourceName);

    void FadeOutBGM(int milliseconds);
    /// With a short fade.
    void Stop() override;

    /// The piece last asked for; of one with an intro, its loop.
    std::string CurrentBGMName;
};

/// Sound effects. `volume` is a factor on the channel's volume.
class SEPlayer final : public AudioPlayerBase {
public:
    SEPlayer() : AudioPlayerBase("SE") {}

    Task<> Load(bool isLocalData, const std::string& tag) override;

    void Play(std::string_view seName, float volume = 1);
    void Play(SoundDefine::SEType seType, float volume = 1);
    void Play(int index, float volume = 1);
    void PlayToMasterId(int id, float volume = 1);

    /// Plays by master id and lasts until the channel is silent.
    Routine PlaySETimedRoutine(int id, float volume = 1);

    void FadeOutSE(int milliseconds);
    void Stop() override;
};

/// Voices. Each screen loads its own, by its tag.
class VoicePlayer final : public AudioPlayerBase {
public:
    VoicePlayer() : AudioPlayerBase("Voice") {}

    Task<> Load(bool isLocalData, const std::string& tag) override;

    void Play(std::string_view voiceName, float volume = 1);
    void Play(int index, float volume = 1);
    void PlayToMasterId(int id, float volume = 1);
    void Stop() override;
};

} // namespace Quor
