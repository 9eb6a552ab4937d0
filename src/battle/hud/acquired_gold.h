#pragma once

#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "framework/core/presenter_base.h"
#include "framework/core/view_base.h"

namespace Quor {

class Text;

/// The gold gathered in a battle.
class AcquiredGoldView final : public Kestrel::ViewBase<> {
public:
    /// Counts to the total, after any totals that came before it.
    Task<> UpdateGoldValue(int value);
    /// A negative value is ignored.
    void SetGoldValue(int value);
    /// The latest total, which the number on the screen may still be counting towards.
    int GetGoldValue() const { return _total; }

private:
    void Show(int gold);

    Ref<Text> _acquiredGoldText;
    FIELDS(_acquiredGoldText)

    Tween _acquiredGoldValueTween;
    int _shownGold = 0;
    int _total = 0;
};

/// The display's side of the gold counter.
class AcquiredGoldPresenter final : public Kestrel::PresenterBase {
public:
    void Initialize() override { IsInitialized = true; }
    void StartGoldValueUpdate(int value) { _view->UpdateGoldValue(value); }
    void SetGoldValue(int value) { _view->SetGoldValue(value); }
    int GetGoldValue() const { return _view->GetGoldValue(); }

private:
    Ref<AcquiredGoldView> _view;
    FIELDS(_view)
};

} // namespace Quor
