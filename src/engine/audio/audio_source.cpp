/*
 * Lets a component play sound through a strip that the mixer reads. The source owns the strip, and
 * the mixer holds a bare pointer to it from OnEnable to OnDisable. Volume, mute, loop and group
 * are stored in fields and copied over by UpdateStrip; playing puts voices into the strip, and the
 * mixer removes them when they end. The sound thread reads the strip too, so it is changed under a
 * ClockHold.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/mixer.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(AudioSource);

AudioSource::AudioSource() : _strip(std::make_unique<MixerStrip>()) {}

AudioSource::~AudioSource() {
    // Takes the strip out of the mixer before it is freed. For a source that is already disabled
    // this changes nothing.
    OnDisable();
}

void AudioSource::OnEnable() {
    const Audio::ClockHold hold;
    UpdateStrip();
    Mixer::Instance().Strips.push_back(_strip.get());
    if (_playOnEnable) {
        Play();
    }
}

void AudioSource::OnDisable() {
    const Audio::ClockHold hold;
    Stop();
    std::erase(Mixer::Instance().Strips, _strip.get());
}

void AudioSource::UpdateStrip() {
    const Audio::ClockHold hold;
    _strip->Volume = Mixer::ClampVolume(_volume);
    _strip->Muted = _mute;
    _strip->Group = _group;
    if (_strip->Main) {
        _strip->Main->Loops = _loop;
    }
}

void AudioSource::SetClip(Shared<AudioClip> clip) {
    if (clip == _clip) {
        return;
    }
    const Audio::ClockHold hold;
    // Position converts with the rate of _clip, so a voice of the old clip must not stay.
    _strip->Main.reset();
    _startPosition = 0;
    _clip = std::move(clip);
}

void AudioSource::SetVolume(float volume) {
    _volume = Mixer::ClampVolume(volume);
    UpdateStrip();
}

void AudioSource::SetMute(bool isMuted) {
    _mute = isMuted;
    UpdateStrip();
}

void AudioSource::SetLoop(bool loops) {
    _loop = loops;
    UpdateStrip();
}

void AudioSource::SetGroup(AudioGroup group) {
    _group = group;
    UpdateStrip();
}

void AudioSource::Play() {
    // Time 0 is never ahead of the clock, so the voice starts with the next block.
    PlayScheduled(0);
}

void AudioSource::PlayScheduled(double clockTime) {
    if (!_clip || !IsActiveAndEnabled()) {
        return;
    }
    const Audio::ClockHold hold;
    _strip->Paused = false;
    // Without a last gain, the mixer starts at the current gain instead of sliding from the
    // earlier one.
    _strip->LastGain.reset();
    _strip->Main = MixerVoice{.Clip = _clip,
                              .Position = std::exchange(_startPosition, 0),
                              .StartFrame = std::llround(clockTime * Mixer::SampleRate),
                              .Loops = _loop};
}

void AudioSource::PlayOneShot(Shared<AudioClip> clip, float volumeScale) {
    if (!clip || !IsActiveAndEnabled()) {
        return;
    }
    const Audio::ClockHold hold;
    _strip->OneShots.push_back({.Clip = std::move(clip), .Gain = Mixer::ClampVolume(volumeScale)});
}

void AudioSource::Stop() {
    const Audio::ClockHold hold;
    _strip->Main.reset();
    _strip->OneShots.clear();
    _strip->Paused = false;
    _strip->LastGain.reset();
    _startPosition = 0;
}

void AudioSource::Pause() {
    const Audio::ClockHold hold;
    // The clock runs on during a pause, so a scheduled start that falls into it happens on
    // resuming.
    _strip->Paused = true;
}

void AudioSource::Resume() {
    const Audio::ClockHold hold;
    _strip->Paused = false;
}

bool AudioSource::IsPlaying() const {
    const Audio::ClockHold hold;
    return !_strip->Paused && (_strip->Main || !_strip->OneShots.empty());
}

double AudioSource::Position() const {
    const Audio::ClockHold hold;
    return _strip->Main ? _strip->Main->Position / _clip->SampleRate() : 0;
}

void AudioSource::Seek(double seconds) {
    if (!_clip) {
        return;
    }
    const Audio::ClockHold hold;
    // Both are in frames of the clip, not of the mixer: 1.5 s at 22050 Hz is 33075. NaN and
    // negative times go to the start.
    double& position = _strip->Main ? _strip->Main->Position : _startPosition;
    position = seconds > 0 ? std::round(std::min(seconds, _clip->Seconds()) * _clip->SampleRate()) : 0;
}

} // namespace Quor
