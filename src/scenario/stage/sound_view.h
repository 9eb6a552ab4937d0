#pragma once

#include "engine/async/task.h"

/// What scripts play, by master id. An unknown id is silent. A synchronous sound lasts one frame, however long its
/// clip is, and any other finishes at once.
namespace Quor::SoundView {

Task<> PlaySe(int id, bool isLoop, bool isSync);
/// Stops them all.
void StopSe();
Task<> PlayVoice(int id, bool isSync);
void PlayBgm(int id);
/// Over `fade` seconds.
void StopBgm(float fade);

} // namespace Quor::SoundView
