#pragma once

#include "engine/audio/audio.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"

namespace Quor {

struct MixerStrip;

/// Plays one clip, and any number of one-shots over it. It falls silent when it is disabled.
class AudioSource final : public Component {
public:
    AudioSource();
    ~AudioSource() override;

    /// Another clip stops the one that is playing.
    void SetClip(Shared<AudioClip> clip);
    const Shared<AudioClip>& Clip() const { return _clip; }

    /// Clamped to 0..1. Volume, mute and group apply to the one-shots too.
    void SetVolume(float volume);
    void SetMute(bool isMuted);
    void SetLoop(bool loops);
    void SetGroup(AudioGroup group);
    float Volume() const { return _volume; }
    bool IsMuted() const { return _mute; }
    AudioGroup Group() const { return _group; }

    /// Starts the clip anew, at the position given to `Seek` since it last stopped.
    void Play();

    /// The same, exactly at that time of `Audio::Clock`. The source counts as playing meanwhile.
    void PlayScheduled(double clockTime);

    void PlayOneShot(Shared<AudioClip> clip, float volumeScale = 1);

    /// These three act on the one-shots too.
    void Stop();
    void Pause();
    void Resume();

    bool IsPlaying() const;

    /// Seconds into the clip; zero while it is stopped.
    double Position() const;
    void Seek(double seconds);

private:
    void OnEnable() override;
    void OnDisable() override;
    void UpdateStrip();

    Shared<AudioClip> _clip;
    float _volume = 1;
    bool _mute = false;
    bool _loop = false;
    bool _playOnEnable = false;
    AudioGroup _group = AudioGroup::SE;
    FIELDS(_clip, _volume, _mute, _loop, _playOnEnable, _group)

    double _startPosition = 0;
    std::unique_ptr<MixerStrip> _strip;
};

} // namespace Quor
