#pragma once

#include "engine/reactive/stream.h"
#include "framework/core/presenter_base.h"
#include "protocol/schema/stages.h"

namespace Quor {

/// Plays story scenes. It lives in the scene "AdvDialog".
// TODO(scenario): the scene and the player.
class AdvDialogPresenter final : public Kestrel::PresenterBase {
public:
    void Initialize() override { IsInitialized = true; }

    /// True when a story's screen has opened, and false when it has closed.
    Stream<bool> AdvAsObservable() const { return _advSubject; }
    /// These finish when the stage's story has ended.
    Task<> PlayBattleAdvPre(MasterData::Stage stage) { return {}; }
    Task<> PlayBattleAdvAfter(MasterData::Stage stage) { return {}; }

private:
    Subject<bool> _advSubject;
};

} // namespace Quor
