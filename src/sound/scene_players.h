#pragma once

#include "engine/audio/audio_source.h"
#include "engine/tween/tween.h"

#include <map>

namespace Quor {

namespace SoundConst {

enum class Category { BGM, SE, Jingle, Ambient };

constexpr int BgmChannelMax = 2;
constexpr int SeChannelMax = 4;
constexpr int JingleChannelMax = 1;
constexpr int AmbientChannelMax = 1;

namespace Ui {
constexpr const char* Ok1 = "ok_1";
constexpr const char* Ok2 = "ok_2";
constexpr const char* Cancel = "cancel_1";
constexpr const char* TheaterOpen = "theater_open";
constexpr const char* GuideOpen = "guide_open";
constexpr const char* GuideClose = "guide_close";
constexpr const char* MenuOpen = "menu_open";
constexpr const char* MenuClose = "menu_close";
constexpr const char* CarouselMove = "carousel_move";
constexpr const char* ChatReceivedOpen = "chat_received_open";
constexpr const char* ChatReceivedClose = "chat_received_close";
} // namespace Ui

namespace Bgm {
constexpr const char* Title = "title";
constexpr const char* SelectAvatar = "avatar_create";
constexpr const char* Lobby = "lobby";
} // namespace Bgm

/// What a scene may register under a key.
struct LocalClip {
    const char* Key;
    const char* ClipName;
    float DefaultVolume;
};

constexpr LocalClip LocalSes[] = {
    {Ui::Ok1, "002_Kettei_01", 0.3f},
    {Ui::Ok2, "003_DaiKettei_01", 0.3f},
    {Ui::Cancel, "004_Kyanseru_01", 0.3f},
};
constexpr LocalClip LocalBgms[] = {{Bgm::Title, "00_title_0215_loop", 0.5f}};

} // namespace SoundConst

/// A player for a scene's own objects, apart from the sound manager: clips under keys, played on a few channels.
/// A key that is not registered plays nothing.
class SoundPlayerBase : public Component {
public:
    /// Makes the channels.
    void Initialize();
    bool IsInitialized() const { return !_audioChannels.empty(); }
    SoundConst::Category Category() const { return _layout.Category; }

    /// A default volume of 0 or less counts as 1.
    void AddCategoryData(const std::string& key, Shared<AudioClip> clip, float defaultVolume);
    bool ContainsCategory(const std::string& key) const { return _soundClips.contains(key); }
    void UnloadCategoryData() { _soundClips.clear(); }

    void SetVolume(float volume);

    /// On the first free channel, or else in place of the first one's sound.
    void Play(const std::string& key, bool loop);
    void PlayOneShot(const std::string& key);
    void Stop(const std::string& key);
    void Stop();

    void FadeIn(const std::string& key, float fadeTime);
    void FadeOut(const std::string& key, float fadeTime);
    void FadeOut(float fadeTime);

    bool IsPlaying() const;
    bool IsPlaying(const std::string& key) const;

protected:
    /// What tells the categories apart.
    struct Layout {
        SoundConst::Category Category;
        int ChannelCount;
        std::string_view ChannelName;
        bool Loops;
    };

    explicit SoundPlayerBase(Layout layout) : _layout(layout) {}

private:
    struct SoundClip {
        Shared<AudioClip> Clip;
        float DefaultVolume;
    };

    struct AudioChannel {
        Ref<AudioSource> Source;
        std::string Key;
        float DefaultVolume = 1;
        Tween Fading;

        void Stop();
    };

    AudioChannel& GetAvailableChannel();
    AudioChannel* FindChannel(const std::string& key);
    Tween Fade(AudioChannel& channel, float from, float to, float fadeTime);
    void FadeOut(AudioChannel& channel, float fadeTime);

    Layout _layout;
    std::map<std::string, SoundClip> _soundClips;
    std::vector<AudioChannel> _audioChannels;
    float _baseVolume = 1;
};

/// Two looping channels, enough to cross from one piece to another.
class BgmPlayer final : public SoundPlayerBase {
public:
    BgmPlayer() : SoundPlayerBase({SoundConst::Category::BGM, SoundConst::BgmChannelMax, "bgmObject", true}) {}
};

/// Four channels for effects.
class SePlayer final : public SoundPlayerBase {
public:
    SePlayer() : SoundPlayerBase({SoundConst::Category::SE, SoundConst::SeChannelMax, "seObject", false}) {}
};

/// One channel for a short tune.
class JinglePlayer final : public SoundPlayerBase {
public:
    JinglePlayer()
        : SoundPlayerBase({SoundConst::Category::Jingle, SoundConst::JingleChannelMax, "jingleObject", false}) {}
};

/// One looping channel for the sound of a place.
class AmbientPlayer final : public SoundPlayerBase {
public:
    AmbientPlayer()
        : SoundPlayerBase({SoundConst::Category::Ambient, SoundConst::AmbientChannelMax, "ambientObject", true}) {}
};

/// A table of named clips that anyone can play. The speaker that started last is the one that answers.
class Speaker final : public Component {
public:
    struct SoundData {
        std::string SoundName;
        Shared<AudioClip> SoundSource;
        RECORD(SoundName, SoundSource)
    };

    static void PlayOneShot(std::string_view soundName, float volume);

private:
    void Start() override { _current = this; }

    static inline Ref<Speaker> _current;

    std::vector<SoundData> _soundData;
    Ref<AudioSource> _audioSource;
    FIELDS(_soundData, _audioSource)
};

} // namespace Quor
