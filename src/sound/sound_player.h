#pragma once

#include "engine/audio/audio_source.h"
#include "framework/assets/asset_handle.h"

#include <deque>
#include <functional>
#include <map>

namespace Quor {

/// What a channel plays with: its loaded clips, three fixed sources, and a pair more for music with an intro.
/// A name that is not loaded plays nothing.
class SoundPlayer final : public Component {
public:
    /// Loads the clips of a label, once. Throws when that fails, and tries again next time.
    Task<> Load(std::string soundDataPath, AudioGroup group, bool isLoop);
    void ReleaseHandle(const std::string& soundDataPath);
    void ReleaseAllHandle();

    bool HasClip(std::string_view name) const { return static_cast<bool>(FindClip(name)); }
    std::vector<Shared<AudioClip>> GetAudioClipList() const;

    /// A one-shot at `volume` times the channel's. A burst is spread over frames, and its excess dropped.
    void Play(std::string_view name, float volume);
    void Play(int index, float volume);
    /// Those of a burst that are still to sound.
    int WaitingCount() const;

    /// Does not restart the piece that is playing. With `isFadeOut`, the old piece fades out first.
    void PlayBGM(std::string_view name, bool isFadeOut) { PlayBGM(name, 0, isFadeOut); }
    void PlayBGM(std::string_view name, float bgmTime, bool isFadeOut);
    void PlayBGM(int index, bool isFadeOut);
    void PlayIntroLoop(std::string_view introBgmName, std::string_view loopBgmName, bool isFadeOut);
    void DeleteIntroLoop();

    void Stop();
    /// The standard fade, which goes on while the game is paused.
    void StopFadeOut();
    /// A fade in game time.
    void StopFadeOut(int milliseconds);
    void Pause();
    void Resume();

    bool IsPlaying() const;
    float GetCurrentBGMTime() const;

    float Volume() const { return _volume; }
    void ChangeVolume(float volume);
    void SetIntroLoopAudioSourceMute(bool isMute);

    bool IsInitialized = false;

private:
    /// One request for a one-shot.
    struct AudioInfo {
        Shared<AudioClip> Clip;
        float Volume = 1;
        int FrameCount = 0;
        bool IsDone = false;
    };

    struct LoadedClip {
        Shared<AudioClip> Clip;
        Kestrel::AssetHandleBase Handle;
    };

    enum class FadeClock { Scaled, Unscaled };

    void Update() override;

    Task<> AudioLoad(std::string soundDataPath);
    Shared<AudioClip> FindClip(std::string_view name) const;
    std::string_view NameAt(int index) const;
    void PlayNow(const AudioInfo& info);

    void SwitchMusic(bool isFadeOut, std::function<void()> start);
    void StartIntroLoop(Shared<AudioClip> intro, Shared<AudioClip> loop);
    void ScheduleLoopAfterIntro();
    void StartFade(double seconds, FadeClock clock, std::function<void()> onComplete);
    Routine FadeOut(double seconds, FadeClock clock, std::function<void()> onComplete);
    void StopSources();
    void SetVolume(float volume);
    std::vector<Ref<AudioSource>> CurrentSources() const;

    Ref<AudioSource> _audioSource;
    Ref<AudioSource> _audioSourceChangeVolume;
    Ref<AudioSource> _audioSourceChangeVolumeMax;
    float _volume = 0.5f;
    FIELDS(_audioSource, _audioSourceChangeVolume, _audioSourceChangeVolumeMax, _volume)

    std::vector<LoadedClip> _clips;
    std::map<std::string, Kestrel::AssetHandleBase> _loadHandle;
    std::deque<AudioInfo> _queue;
    RoutineHandle _fade;
    Ref<AudioSource> _introSource;
    Ref<AudioSource> _loopSource;
    bool _isPlayIntroLoop = false;
    bool _isPauseIntroLoop = false;
};

} // namespace Quor
