/*
 * Joins the footer's buttons to the model and draws their banners and frames. A click goes from
 * the tab to the presenter and on to the model, which switches the button nodes; a tab with a
 * banner watches its own chosen node and resizes the banner to match. Binding waits until the game
 * is loaded, as the view's set-up reads master data.
 */
#include "outgame/shell/footer/footer_presenter.h"

#include "app/game_manager.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/rates.h"
#include "outgame/events/event_presenter.h"
#include "outgame/shell/footer/footer_model.h"

namespace Quor {

using ObjectType = BaseHomeModel::ObjectType;

REGISTER_COMPONENT(FooterTab);
REGISTER_COMPONENT(FooterView);
REGISTER_COMPONENT(FooterPresenter);

FooterTab::FooterTab() = default;

void FooterTab::Start() {
    if (_banner) {
        // Watching the node spares the model from knowing about banners. Changes made while the
        // banner is hidden are filtered out, and SetBanner catches up on them.
        Streams::ValueChanges([this] {
            return OnButtonObject->IsActiveSelf();
        }).Filter([this] {
              return _banner->GetNode()->IsActiveSelf();
          }).Subscribe(this, [this](bool isChosen) { SetExpansion(isChosen); });
    }
}

void FooterTab::SetExpansion(bool isExpanded) {
    // Size and position change relative to their present values, so a repeated state has to be
    // ignored. With the default factor 1.5, a width of 100 grows to 150 and returns to 100;
    // growing twice would give 225.
    if (std::exchange(_isExpansion, isExpanded) == isExpanded) {
        return;
    }
    const auto banner = _banner->GetRect();
    banner->SetSize(banner->Size() * (isExpanded ? _magnification : 1 / _magnification));
    banner->SetAnchoredPosition(banner->AnchoredPosition() + (isExpanded ? _bannerMovement : -_bannerMovement));
}

void FooterTab::SetBanner(Shared<Sprite> picture) {
    // The test for null has to come before the next line, which moves the picture away.
    _banner->GetNode()->SetActive(picture != nullptr);
    _banner->SetSprite(std::move(picture));
    SetExpansion(OnButtonObject->IsActiveSelf());
}

void FooterTab::SetFrame(bool active) {
    for (const Ref<Node>& frame : _frames) {
        frame->SetActive(active);
    }
}

void FooterView::Initialize() {
    const float inset = MasterUtility::GetConstFloat("footer_button_raycastPadding");
    for (const Ref<FooterTab>& tab : _tabs) {
        tab->TabButton->GetComponent<Graphic>()->HitPadding.Top = -inset;
    }
}

void FooterView::SetTapBlock(bool isBlock) {
    for (const Ref<FooterTab>& tab : _tabs) {
        tab->TabButton->Interactable = !isBlock;
    }
}

void FooterView::SetCacheBanner() {
    Tab(ObjectType::Event)->SetBanner(CacheObjectManager::Instance()->EventBanner);
    Tab(ObjectType::Shop)->SetBanner(CacheObjectManager::Instance()->ShopBanner);
}

void FooterView::SetEventFrame(bool active) {
    for (const Ref<FooterTab>& tab : _tabs) {
        tab->SetFrame(active);
    }
}

FooterPresenter::FooterPresenter() = default;

void FooterPresenter::Initialize() {
    _initializing.Begin();
    GameManager::IsLoaded().Subscribe(this, [this] { Bind(); });
}

void FooterPresenter::Bind() {
    _model->Initialize();
    _view->Initialize();
    for (const ObjectType type : EnumValues<ObjectType>()) {
        // Tab uses the enum's value as a position in the list, so the view's tabs must stand in
        // enum order; at() throws if one is lacking.
        const Ref<FooterTab> tab = _view->Tab(type);
        tab->TabButton->OnClick().Subscribe(this, [this, type] { ChangeFooter(type); });
        _model->SetFooterButton(type, {tab->OffButtonObject, tab->OnButtonObject, tab->BadgeObject});
    }
    // The event presenter may be absent. If present, it has its selection reset after every footer
    // change, including a change to its own tab.
    if (const auto events = FindComponent<EventPresenter>()) {
        _model->EventAction.Subscribe(events, [events] { events->ResetEventSelect(); });
    }
    IsInitialized = true;
}

void FooterPresenter::SetBaseHomePresenter(Ref<BaseHomePresenter> presenter) {
    _model->SetBaseHomePresenter(presenter);
}

void FooterPresenter::ChangeFooter(ObjectType type) {
    _model->ChangeFooter(type, true);
}

} // namespace Quor
