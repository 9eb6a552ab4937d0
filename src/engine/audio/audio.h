#pragma once

namespace Quor {

struct Unit;
template <class T>
class Stream;

/// Every source plays into one of these.
enum class AudioGroup { SE, BGM, Voice };

/// The sound output as a whole.
namespace Audio {

/// Starts playing through the default sound device. Without one the game is silent, the clock follows the frames, and a
/// device is looked for every few seconds.
bool OpenDevice();
void CloseDevice();

/// The device was lost, and another one, or silence, has taken over.
Stream<Unit> OnConfigurationChanged();

/// Seconds of sound produced so far. Starts are scheduled on this clock.
double Clock();

/// Clamped to 0..1.
void SetGroupVolume(AudioGroup group, float volume);

/// Keeps the clock from moving for as long as it lives, so that several sources change on the same sample.
class [[nodiscard]] ClockHold {
public:
    ClockHold();
    ~ClockHold();
    ClockHold(const ClockHold&) = delete;
    ClockHold& operator=(const ClockHold&) = delete;
};

} // namespace Audio
} // namespace Quor
