/*
 * Connects the mixer to SDL's default sound device and keeps the mixer's clock moving without one.
 * With a device open, SDL's thread pulls sound through FillBuffer; without one, Step passes the
 * elapsed time to the mixer each frame. The device id and the time of the next attempt are the
 * shared state: closing clears both, and a failed attempt to open sets the time again.
 */
#include "engine/audio/audio.h"

#include "base/log.h"
#include "engine/audio/mixer.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/reactive/stream.h"

#include <SDL.h>
#include <cmath>
#include <optional>

namespace Quor::Audio {
namespace {

/// About 23 ms: short enough for a click to feel prompt, long enough to ride out a busy machine.
constexpr Uint16 BufferFrames = 1024;

/// A sound device may be plugged in, or let go by another program, at any time.
constexpr double RetrySeconds = 4;

SDL_AudioDeviceID device = 0;
/// When to look for a device again. Empty while there is one, or none is wanted.
std::optional<double> nextAttempt;
std::int64_t lastGameFrame = 0;

Subject<>& ConfigurationChanged() {
    static auto& subject = *new Subject<>;
    return subject;
}

void FillBuffer(void*, Uint8* buffer, int size) {
    // Runs on SDL's thread. The size is in bytes: 1024 frames of 2 floats are 8192 bytes, so 2048
    // samples.
    Mixer::Instance().Render({reinterpret_cast<float*>(buffer), size / sizeof(float)});
}

void IgnoreComplaint(const char*, int, const char*, int, const char*, ...) {}

/// Where there is no device, ALSA would fill the terminal with complaints.
void SilenceAlsa() {
    if (void* library = SDL_LoadObject("libasound.so.2")) {
        using SetHandler = int (*)(decltype(&IgnoreComplaint));
        if (void* setHandler = SDL_LoadFunction(library, "snd_lib_error_set_handler")) {
            reinterpret_cast<SetHandler>(setHandler)(IgnoreComplaint);
        }
        SDL_UnloadObject(library);
    }
}

bool TryToOpenDevice() {
    const SDL_AudioSpec format{.freq = Mixer::SampleRate,
                               .format = AUDIO_F32SYS,
                               .channels = Mixer::Channels,
                               .samples = BufferFrames,
                               .callback = FillBuffer};
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        return false;
    }
    SilenceAlsa();
    // No changes of format are allowed, so SDL converts for the hardware and FillBuffer can count
    // on stereo floats.
    device = SDL_OpenAudioDevice(nullptr, SDL_FALSE, &format, nullptr, 0);
    if (device == 0) {
        // SDL counts its initialisations, so each success needs one quit, here or in CloseDevice.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    SDL_PauseAudioDevice(device, SDL_FALSE);
    return true;
}

void KeepLookingForDevice() {
    if (nextAttempt && Time::Realtime() >= *nextAttempt) {
        const bool isFound = TryToOpenDevice();
        nextAttempt = isFound ? std::nullopt : std::optional(Time::Realtime() + RetrySeconds);
    }
}

void Step() {
    // Rounds the absolute time, not each frame's length, so errors do not add up: from 10 s to
    // 10.02 s is 441882 - 441000 = 882 frames.
    const std::int64_t gameFrame = std::llround(Time::Realtime() * Mixer::SampleRate);
    const std::int64_t elapsed = gameFrame - std::exchange(lastGameFrame, gameFrame);
    if (device == 0) {
        Mixer::Instance().Skip(elapsed);
        KeepLookingForDevice();
    } else if (SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED) {
        OpenDevice();
        ConfigurationChanged().Send();
    }
}

void Reset() {
    CloseDevice();
    lastGameFrame = 0;
    // No callback runs once the device is closed, so this needs no lock.
    Mixer::Instance().GroupVolumes.fill(1);
}

const Loop::System system(Loop::Phase::Audio, Step, Reset);

} // namespace

bool OpenDevice() {
    CloseDevice();
    if (!TryToOpenDevice()) {
        Log::Warning(std::string("Playing without sound: ") + SDL_GetError());
        nextAttempt = Time::Realtime() + RetrySeconds;
    }
    return device != 0;
}

void CloseDevice() {
    // Without this, Step would soon reopen a device that was closed on purpose.
    nextAttempt.reset();
    if (device != 0) {
        // Closing waits for a running callback, which may want the mixer's lock, so the caller
        // must not hold a ClockHold.
        SDL_CloseAudioDevice(std::exchange(device, 0));
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
}

Stream<> OnConfigurationChanged() {
    return ConfigurationChanged();
}

double Clock() {
    const ClockHold hold;
    return static_cast<double>(Mixer::Instance().Clock()) / Mixer::SampleRate;
}

void SetGroupVolume(AudioGroup group, float volume) {
    const ClockHold hold;
    Mixer::Instance().GroupVolumes.at(static_cast<std::size_t>(group)) = Mixer::ClampVolume(volume);
}

ClockHold::ClockHold() {
    // The lock is recursive, so holds may nest on one thread. The sound thread waits meanwhile, so
    // keep them short.
    Mixer::Instance().Lock.lock();
}

ClockHold::~ClockHold() {
    Mixer::Instance().Lock.unlock();
}

} // namespace Quor::Audio
