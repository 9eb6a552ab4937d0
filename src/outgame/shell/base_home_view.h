#pragma once

#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "framework/core/view_base.h"

namespace Quor {

class AbilityPresenter;
class Canvas;
class CanvasGroup;
class EquipPresenter;
class EventPresenter;
class FooterPresenter;
class HeaderPresenter;
class HomePresenter;
class RectTransform;
class ShopPresenter;
class SnapScrollRect;

/// The five tabs as the pages of one pager, between header and footer.
class BaseHomeView final : public Kestrel::ViewBase<> {
public:
    static constexpr int TotalUI = 5;

    void Initialize();

    /// An animated move is ignored while the player drags.
    void MoveScroll(int index, bool isFlash = false);
    /// Centres the current page after the pages changed size. That is no jump, so dialogs stay open.
    void Realign();
    int CurrentIndex() const;

    void SetTapBlock(bool isBlock);
    /// Hides the whole shell, for presentations that take the screen.
    void SetActiveForMainCanvas(bool active);
    void SetBlockRaycastsForMainCanvas(bool raycast);

    /// Each call of `MoveScroll`.
    Subject<> OnScroll;
    Subject<int> OnChangeScrollIndex;
    Subject<int> OnStartMoveScroll;
    /// With the page nearest the centre.
    Subject<int> OnUpdateMoveScroll;
    Subject<int> OnFinishMoveScroll;

    bool IsInitialized = false;

    Ref<Quor::Canvas> Canvas;
    /// Every page is as large as this.
    Ref<RectTransform> RT;
    Ref<ShopPresenter> ShopUIPresenter;
    Ref<EquipPresenter> EquipUIPresenter;
    Ref<HomePresenter> HomeUIPresenter;
    Ref<AbilityPresenter> AbilityUIPresenter;
    Ref<EventPresenter> EventUIPresenter;

private:
    OptionalRef<CanvasGroup> _canvasGroup;
    Ref<SnapScrollRect> _snapScrollRect;
    Ref<HeaderPresenter> _headerUIPresenter;
    Ref<FooterPresenter> _footerUIPresenter;
    FIELDS(Canvas, RT, ShopUIPresenter, EquipUIPresenter, HomeUIPresenter, AbilityUIPresenter, EventUIPresenter,
           _canvasGroup, _snapScrollRect, _headerUIPresenter, _footerUIPresenter)

    InitializationGuard _initializing;
};

} // namespace Quor
