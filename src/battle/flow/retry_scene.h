#pragma once

#include "app/scenes/quor_scene_base.h"
#include "framework/core/presenter_base.h"

namespace Quor {

/// Gives the retry scene something to wait for.
class RetryPresenter final : public Kestrel::PresenterBase {
public:
    void Initialize() override { IsInitialized = true; }
};

/// The relay between two battles, for the player who plays an event chapter again at once.
class RetryScene final : public QuorSceneBase {
private:
    Routine OnStart() override;
    static void StartBattle(int chapterId);

    Ref<RetryPresenter> _presenter;
    FIELDS(_presenter)
};

} // namespace Quor
