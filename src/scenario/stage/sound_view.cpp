/*
 * Passes a script's sound requests to the shared sound manager's players for effects, voices and
 * music, and returns a task that tells the script how long to wait.
 */
#include "scenario/stage/sound_view.h"

#include "engine/async/wait.h"
#include "sound/sound_manager.h"

namespace Quor::SoundView {

namespace {

constexpr float MilliSec = 1000;

Task<> Hold(bool isSync) {
    return isSync ? Task<>(NextFrame()) : Task<>();
}

} // namespace

Task<> PlaySe(int id, bool isLoop, bool isSync) {
    SoundManager::Instance()->SE()->PlayToMasterId(id);
    // A looping effect never holds the script, even when asked to be synchronous.
    return Hold(isSync && !isLoop);
}

void StopSe() {
    SoundManager::Instance()->SE()->Stop();
}

Task<> PlayVoice(int id, bool isSync) {
    SoundManager::Instance()->Voice()->PlayToMasterId(id);
    return Hold(isSync);
}

void PlayBgm(int id) {
    SoundManager::Instance()->BGM()->PlayToMasterId(id);
}

void StopBgm(float fade) {
    const Ref<BGMPlayer> music = SoundManager::Instance()->BGM();
    // The player takes whole milliseconds, so 1.5 becomes 1500. Zero or less stops the music at
    // once.
    fade > 0 ? music->FadeOutBGM(static_cast<int>(MilliSec * fade)) : music->Stop();
}

} // namespace Quor::SoundView
