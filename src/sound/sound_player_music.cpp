/*
 * Plays, fades, pauses and stops a channel's music, which is either one piece on the main source
 * or an intro and a loop on a pair of sources made when first needed. Each change of music runs
 * through StartFade: its routine lowers the volume, stops the sources and only then calls the
 * function that starts the next piece. There is one such routine at a time, held in _fade. The
 * flag _isPlayIntroLoop decides through CurrentSources which sources the other methods act on, so
 * it must change only after the old sources have stopped.
 */
#include "sound/sound_player.h"

#include "engine/async/wait.h"
#include "engine/loop/time.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr double FadeOutTime = 0.5;
constexpr double MillisecondsPerSecond = 1000;

} // namespace

void SoundPlayer::PlayBGM(int index, bool isFadeOut) {
    PlayBGM(NameAt(index), isFadeOut);
}

void SoundPlayer::PlayBGM(std::string_view name, float bgmTime, bool isFadeOut) {
    const Shared<AudioClip> clip = FindClip(name);
    if (!clip) {
        return;
    }
    if (_audioSource->Clip() == clip && _audioSource->IsPlaying()) {
        // It may be on its way out, and is now wanted after all.
        _fade.Stop();
        SetVolume(_volume);
        return;
    }
    // The clip is captured by a shared pointer because the fade outlasts this call, and with it
    // perhaps the name.
    SwitchMusic(isFadeOut, [this, clip, bgmTime] {
        _audioSource->SetClip(clip);
        _audioSource->Seek(bgmTime);
        _audioSource->Play();
    });
}

void SoundPlayer::PlayIntroLoop(std::string_view introBgmName, std::string_view loopBgmName, bool isFadeOut) {
    const Shared<AudioClip> intro = FindClip(introBgmName);
    const Shared<AudioClip> loop = FindClip(loopBgmName);
    // When either one is missing, the music that is playing goes on untouched.
    if (intro && loop) {
        SwitchMusic(isFadeOut, [this, intro, loop] { StartIntroLoop(intro, loop); });
    }
}

void SoundPlayer::SwitchMusic(bool isFadeOut, std::function<void()> start) {
    // With 0 seconds the loop in FadeOut is never entered, so the old piece stops without a fade
    // and nothing is divided by zero.
    StartFade(isFadeOut ? FadeOutTime : 0, FadeClock::Unscaled, std::move(start));
}

void SoundPlayer::StartIntroLoop(Shared<AudioClip> intro, Shared<AudioClip> loop) {
    if (!_introSource) {
        _introSource = GetNode()->AddComponent<AudioSource>();
        _loopSource = GetNode()->AddComponent<AudioSource>();
        _loopSource->SetLoop(true);
    }
    // Set before CurrentSources is called, or the settings below would go to the main source
    // instead of the pair.
    _isPlayIntroLoop = true;
    _introSource->SetClip(std::move(intro));
    _loopSource->SetClip(std::move(loop));
    for (const Ref<AudioSource>& source : CurrentSources()) {
        source->SetVolume(_volume);
        source->SetMute(_audioSource->IsMuted());
        source->SetGroup(_audioSource->Group());
    }

    // Held until the function ends, so that it covers both the intro's start and the clock reading
    // from which the loop's start is worked out.
    const Audio::ClockHold hold;
    _introSource->Play();
    ScheduleLoopAfterIntro();
}

void SoundPlayer::ScheduleLoopAfterIntro() {
    // The intro's beginning on the audio clock plus its length. With the clock at 100 and the
    // intro at 2 of 10 seconds, the loop is due at 108.
    _loopSource->PlayScheduled(Audio::Clock() - _introSource->Position() + _introSource->Clip()->Seconds());
}

void SoundPlayer::DeleteIntroLoop() {
    // The members are emptied first, so the next StartIntroLoop makes a new pair. The references
    // are empty if no pair was ever made.
    for (const Ref<AudioSource>& source : {std::exchange(_introSource, {}), std::exchange(_loopSource, {})}) {
        if (source) {
            source->Stop();
            source->DestroyComponent();
        }
    }
    _isPlayIntroLoop = false;
    _isPauseIntroLoop = false;
}

void SoundPlayer::Stop() {
    // This also cancels a piece that was waiting for the fade to end.
    _fade.Stop();
    StopSources();
}

void SoundPlayer::StopFadeOut() {
    StartFade(FadeOutTime, FadeClock::Unscaled, {});
}

void SoundPlayer::StopFadeOut(int milliseconds) {
    // The divisor is a double, so 250 milliseconds become 0.25 seconds and not 0.
    StartFade(milliseconds / MillisecondsPerSecond, FadeClock::Scaled, {});
}

void SoundPlayer::StartFade(double seconds, FadeClock clock, std::function<void()> onComplete) {
    // Left running, the older fade would go on to stop whatever this one starts.
    _fade.Stop();
    _fade = StartRoutine(FadeOut(seconds, clock, std::move(onComplete)));
}

Routine SoundPlayer::FadeOut(double seconds, FadeClock clock, std::function<void()> onComplete) {
    const auto now = clock == FadeClock::Scaled ? Time::Now : Time::UnscaledNow;
    const double end = now() + seconds;
    // Read from the source and not from _volume, so that a fade which replaces another goes on
    // from the level reached. SetVolume keeps the main source in step with the pair, so this holds
    // for both kinds of music.
    const float startVolume = _audioSource->Volume();
    // When nothing is playing the wait is skipped, and the next piece need not sit through a
    // silent fade.
    while (IsPlaying() && now() < end) {
        // From 0.5 over half a second, with 0.1 seconds left, this gives 0.5 * 0.2 = 0.1.
        SetVolume(startVolume * static_cast<float>((end - now()) / seconds));
        co_await NextFrame();
    }
    // Comes before onComplete: it restores the volume and clears the flags that the next piece may
    // set again.
    StopSources();
    if (onComplete) {
        onComplete();
    }
}

void SoundPlayer::StopSources() {
    for (const Ref<AudioSource>& source : CurrentSources()) {
        source->Stop();
    }
    // Cleared only after the loop above, which needs the flag to find the pair.
    _isPlayIntroLoop = false;
    _isPauseIntroLoop = false;
    SetVolume(_volume);
}

void SoundPlayer::Pause() {
    const Audio::ClockHold hold;
    // Noted before the sources are paused. The IsPlaying check keeps a second Pause that finds
    // nothing playing from overwriting the note.
    if (_isPlayIntroLoop && IsPlaying()) {
        _isPauseIntroLoop = _introSource->IsPlaying();
    }
    for (const Ref<AudioSource>& source : CurrentSources()) {
        source->Pause();
    }
}

void SoundPlayer::Resume() {
    const Audio::ClockHold hold;
    for (const Ref<AudioSource>& source : CurrentSources()) {
        source->Resume();
    }
    // The loop's start was fixed on the audio clock before the pause and no longer fits, so it is
    // worked out again from where the intro stands.
    if (std::exchange(_isPauseIntroLoop, false)) {
        ScheduleLoopAfterIntro();
    }
}

bool SoundPlayer::IsPlaying() const {
    return std::ranges::any_of(CurrentSources(), [](const Ref<AudioSource>& source) { return source->IsPlaying(); });
}

float SoundPlayer::GetCurrentBGMTime() const {
    if (!_isPlayIntroLoop) {
        return static_cast<float>(_audioSource->Position());
    }
    const double inLoop = _loopSource->Position();
    // The loop's position stays 0 until it has begun; until then the intro's counts.
    return static_cast<float>(inLoop != 0 ? inLoop : _introSource->Position());
}

void SoundPlayer::ChangeVolume(float volume) {
    // Only this method changes the stored volume. Fades go through SetVolume alone, so StopSources
    // can return to it.
    _volume = volume;
    SetVolume(volume);
}

void SoundPlayer::SetVolume(float volume) {
    // The main source follows even while the pair plays, so that the next piece starts at the right volume.
    _audioSource->SetVolume(volume);
    if (_isPlayIntroLoop) {
        _introSource->SetVolume(volume);
        _loopSource->SetVolume(volume);
    }
}

void SoundPlayer::SetIntroLoopAudioSourceMute(bool isMute) {
    // Lasts until the next StartIntroLoop, which copies the main source's mute to the pair.
    if (_isPlayIntroLoop) {
        _introSource->SetMute(isMute);
        _loopSource->SetMute(isMute);
    }
}

std::vector<Ref<AudioSource>> SoundPlayer::CurrentSources() const {
    if (_isPlayIntroLoop) {
        return {_introSource, _loopSource};
    }
    return {_audioSource};
}

} // namespace Quor
