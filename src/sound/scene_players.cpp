/*
 * Plays a scene's keyed clips on a small set of audio channels, each a child node with its own
 * source. `Initialize` must run before a play call has effect, and clips must be registered first.
 * `Play` then takes a channel and marks it with the key, by which `Stop`, `FadeIn` and `FadeOut`
 * find it again. A channel's loudness is the player's base volume times the clip's default.
 * `Speaker` works apart from this, through one static current instance.
 */
#include "sound/scene_players.h"

#include <algorithm>
#include <fmt/format.h>

namespace Quor {

REGISTER_COMPONENT(BgmPlayer);
REGISTER_COMPONENT(SePlayer);
REGISTER_COMPONENT(JinglePlayer);
REGISTER_COMPONENT(AmbientPlayer);
REGISTER_COMPONENT(Speaker);

// Counting starts at the channels already made, so a second call adds none. With two channels
// named "bgmObject", the nodes are "bgmObject00" and "bgmObject01".
void SoundPlayerBase::Initialize() {
    for (auto i = std::ssize(_audioChannels); i < _layout.ChannelCount; ++i) {
        const Ref<Node> node = Node::Create(fmt::format("{}{:02}", _layout.ChannelName, i), GetNode());
        const Ref<AudioSource> source = node->AddComponent<AudioSource>();
        source->SetLoop(_layout.Loops);
        _audioChannels.push_back({.Source = source});
    }
}

// A key registered again takes the new clip and volume. A default of 0.3 is kept, while 0 or -1 is
// stored as 1.
void SoundPlayerBase::AddCategoryData(const std::string& key, Shared<AudioClip> clip, float defaultVolume) {
    _soundClips.insert_or_assign(key, SoundClip{std::move(clip), defaultVolume > 0 ? defaultVolume : 1});
}

void SoundPlayerBase::SetVolume(float volume) {
    _baseVolume = volume;
    for (const AudioChannel& channel : _audioChannels) {
        // With a base of 0.5 and a clip default of 0.3, the source gets 0.15.
        channel.Source->SetVolume(_baseVolume * channel.DefaultVolume);
    }
}

void SoundPlayerBase::Play(const std::string& key, bool loop) {
    if (!IsInitialized() || !ContainsCategory(key)) {
        return;
    }
    const SoundClip& sound = _soundClips.at(key);
    AudioChannel& channel = GetAvailableChannel();
    // A fade still running from the channel's last sound would go on writing its volume over the
    // one set below.
    channel.Fading.Kill();
    channel.Key = key;
    channel.DefaultVolume = sound.DefaultVolume;
    channel.Source->SetClip(sound.Clip);
    channel.Source->SetLoop(loop);
    channel.Source->SetVolume(_baseVolume * sound.DefaultVolume);
    channel.Source->Play();
}

void SoundPlayerBase::PlayOneShot(const std::string& key) {
    if (IsInitialized() && ContainsCategory(key)) {
        const SoundClip& sound = _soundClips.at(key);
        const Ref<AudioSource> source = GetAvailableChannel().Source;
        source->SetVolume(_baseVolume * sound.DefaultVolume); // An earlier sound may have faded to nothing.
        source->PlayOneShot(sound.Clip);
    }
}

void SoundPlayerBase::Stop(const std::string& key) {
    if (AudioChannel* channel = FindChannel(key)) {
        channel->Stop();
    }
}

void SoundPlayerBase::Stop() {
    std::ranges::for_each(_audioChannels, &AudioChannel::Stop);
}

void SoundPlayerBase::AudioChannel::Stop() {
    Fading.Kill();
    Source->Stop();
    Key.clear();
}

void SoundPlayerBase::FadeIn(const std::string& key, float fadeTime) {
    if (AudioChannel* channel = FindChannel(key); channel && channel->Source->IsPlaying()) {
        // The present volume is read as the target before `Fade` drops the source to 0.
        Fade(*channel, 0, channel->Source->Volume(), fadeTime);
    }
}

void SoundPlayerBase::FadeOut(const std::string& key, float fadeTime) {
    if (AudioChannel* channel = FindChannel(key)) {
        FadeOut(*channel, fadeTime);
    }
}

void SoundPlayerBase::FadeOut(float fadeTime) {
    for (AudioChannel& channel : _audioChannels) {
        FadeOut(channel, fadeTime);
    }
}

void SoundPlayerBase::FadeOut(AudioChannel& channel, float fadeTime) {
    if (channel.Source->IsPlaying()) {
        // The callback keeps the channel's place in the vector, not its address, so it does not
        // depend on where the elements lie when the fade ends.
        const auto index = &channel - _audioChannels.data();
        Fade(channel, channel.Source->Volume(), 0, fadeTime).OnComplete([this, index] {
            _audioChannels[index].Stop();
        });
    }
}

// One fade per channel: the old tween is killed before the new one takes its place. The returned
// tween lets the caller attach a completion step.
Tween SoundPlayerBase::Fade(AudioChannel& channel, float from, float to, float fadeTime) {
    const Ref<AudioSource> source = channel.Source;
    source->SetVolume(from);
    channel.Fading.Kill();
    channel.Fading = Tweens::To(this, from, to, fadeTime, [source](float volume) { source->SetVolume(volume); });
    return channel.Fading;
}

bool SoundPlayerBase::IsPlaying() const {
    return std::ranges::any_of(_audioChannels, [](const AudioChannel& channel) { return channel.Source->IsPlaying(); });
}

bool SoundPlayerBase::IsPlaying(const std::string& key) const {
    return std::ranges::any_of(
        _audioChannels, [&](const AudioChannel& channel) { return channel.Key == key && channel.Source->IsPlaying(); });
}

// Needs at least one channel, as `front` on an empty vector is undefined; both callers check
// `IsInitialized` first.
SoundPlayerBase::AudioChannel& SoundPlayerBase::GetAvailableChannel() {
    const auto isFree = [](const AudioChannel& channel) { return !channel.Source->IsPlaying(); };
    const auto free = std::ranges::find_if(_audioChannels, isFree);
    return free != _audioChannels.end() ? *free : _audioChannels.front();
}

// Gives the first channel with the key, playing or not, or null. The key stays after a sound ends
// by itself, until `Stop` or another `Play`.
SoundPlayerBase::AudioChannel* SoundPlayerBase::FindChannel(const std::string& key) {
    const auto found = std::ranges::find(_audioChannels, key, &AudioChannel::Key);
    return found != _audioChannels.end() ? &*found : nullptr;
}

// Does nothing before a speaker has started, or for a name that is not in its table.
void Speaker::PlayOneShot(std::string_view soundName, float volume) {
    if (!_current) {
        return;
    }
    const auto sound = std::ranges::find(_current->_soundData, soundName, &SoundData::SoundName);
    if (sound != _current->_soundData.end()) {
        _current->_audioSource->SetVolume(volume);
        _current->_audioSource->PlayOneShot(sound->SoundSource);
    }
}

} // namespace Quor
