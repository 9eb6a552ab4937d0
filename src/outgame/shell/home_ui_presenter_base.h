#pragma once

#include "engine/engine.h"
#include "framework/core/presenter_base.h"

namespace Quor {

class LoadScene;
class RectTransform;

/// The presenter of one of the five tabs. It sits on the tab's page, which is always active.
class HomeUIPresenterBase : public Kestrel::PresenterBase {
public:
    /// Rebuilds what the tab shows.
    virtual void UpdateUI() = 0;

    /// Every tab hears of every movement of the pager, whichever page is shown.
    virtual void StartMoveScroll() {}
    virtual void UpdateMoveScroll() {}
    virtual void FinishMoveScroll() {}

    /// Runs `UpdateUI` if the tab is stale.
    void CheckUpdateUI();
    void SetContentActive(bool isActive);
    void SetSize(Ref<RectTransform> baseRT);
    void AddScenes();
    void ScrollToTop();

    Ref<Node> UIObject() const { return GetNode(); }
    Ref<RectTransform> RT() const { return _rt; }
    Ref<Node> ContentObject() const { return _contentObject; }

    /// The start data is in the stores. A tab begins its own set-up only then.
    bool IsReady = false;
    bool ShouldUpdateUI = false;

    /// A tab sends it to mark all five as stale.
    Subject<> OnShouldUpdateUI;

protected:
    HomeUIPresenterBase();
    void OnEnable() override { CheckUpdateUI(); }

private:
    Ref<RectTransform> _rt;
    Ref<Node> _contentObject;
    OptionalRef<LoadScene> _loadScene;
    FIELDS(_rt, _contentObject, _loadScene)
};

} // namespace Quor
