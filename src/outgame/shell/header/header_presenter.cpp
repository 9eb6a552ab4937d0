/*
 * Fills the header bar with the player's level, experience, action points and currencies, and
 * passes taps on its buttons to the model. The presenter initializes the model and then the view,
 * and makes its subscriptions once the model reports that it is ready. From then on data runs one
 * way, from the model's streams into the view's setters, and taps run the other way. The view
 * stores no game values, so a setter writes what it gets straight into the widgets.
 */
#include "outgame/shell/header/header_presenter.h"

#include "base/format.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "outgame/shell/header/header_model.h"
#include "rules/agents/character_utility.h"

namespace Quor {
REGISTER_COMPONENT(HeaderView);
REGISTER_COMPONENT(HeaderPresenter);

void HeaderView::Initialize() {
    _initializing.Begin();
    // Blanks the texts so that nothing from the layout passes for player data before the first
    // values arrive.
    for (const auto& text :
         {_pLvText, _actionPointText, _actionPointRecoveryTimeText, _allCrystalText, _userGoldText}) {
        text->SetText("");
    }
    _pLvGauge->SetFillAmount(0);
}

void HeaderView::SetTapBlock(bool isBlock) {
    for (const auto& button : {_actionPointButton, _goldButton, _crystalButton}) {
        button->Interactable = !isBlock;
    }
}

void HeaderView::SetPLv(int level) {
    _pLvText->SetText(std::to_string(level));
    _pLvMaxObject->SetActive(CharacterUtility::IsPlayerLevelLimit(level));
}

void HeaderView::SetPLvExp(int exp, int nextLevelExp, int nowLevelExp, int level) {
    // GetExpRate takes the start of the level before its end, the reverse of this method's own
    // order. All of them are ints, so the compiler would not notice a mix-up.
    _pLvGauge->SetFillAmount(CharacterUtility::GetExpRate(exp, nowLevelExp, nextLevelExp, level));
}

void HeaderView::SetActionPoint(int actionPoint, int maxActionPoint) {
    _actionPointText->SetText(Format("{0}/{1}", actionPoint, maxActionPoint));
    // At 7/10 the count-down shows. At 10/10 it is hidden, and also at 12/10, when the points
    // exceed the maximum.
    _actionPointRecoveryTimeText->GetNode()->SetActive(actionPoint < maxActionPoint);
}

void HeaderView::SetActionPointRecoveryTime(int minute, int second) {
    // Only the seconds are padded: 4 minutes and 5 seconds give 4:05.
    _actionPointRecoveryTimeText->SetText(Format("{0}:{1:D2}", minute, second));
}

void HeaderView::SetAllCrystal(int allCrystal) {
    _allCrystalText->SetText(std::to_string(allCrystal));
}

void HeaderView::SetUserGold(int gold) {
    _userGoldText->SetText(std::to_string(gold));
}

Stream<> HeaderView::OnClickActionPointButton() const {
    return _actionPointButton->OnClick();
}

Stream<> HeaderView::OnClickGoldButton() const {
    return _goldButton->OnClick();
}

Stream<> HeaderView::OnClickCrystalButton() const {
    return _crystalButton->OnClick();
}

HeaderPresenter::HeaderPresenter() = default;

void HeaderPresenter::Initialize() {
    _initializing.Begin();
    _model->Initialize();
    _view->Initialize();
    // Not awaited, so Initialize can return before the subscriptions exist. IsInitialized tells
    // when they do.
    BindWhenReady();
}

Task<> HeaderPresenter::BindWhenReady() {
    co_await WaitUntil([this] { return _model->IsInitialized; });
    _view->OnClickActionPointButton().Subscribe(this, [this] { _model->ShowRecoveryActionPointDialog(false); });
    _view->OnClickGoldButton().Subscribe(this, HeaderModel::ShowGoldShop);
    _view->OnClickCrystalButton().Subscribe(this, HeaderModel::ShowCrystalShop);

    _model->PlayerLevel().Subscribe(this, [this](int level) { _view->SetPLv(level); });
    // Old is the lower bound of the gauge and Next the upper one; they land in nowLevelExp and
    // nextLevelExp.
    _model->UserExp().Subscribe(
        this, [this](HeaderModel::ExpData exp) { _view->SetPLvExp(exp.Now, exp.Next, exp.Old, exp.Level); });
    _model->ActionPoint().Subscribe(this, [this](HeaderModel::ActionPointData points) {
        _view->SetActionPoint(points.Now, points.Max);
        HeaderModel::CharengeButtonUpdate();
    });
    _model->ActionPointRecoveryTime().Subscribe(this, [this](HeaderModel::RecoveryActionPointTimeData left) {
        _view->SetActionPointRecoveryTime(left.Minute, left.Second);
    });
    _model->UserCrystal().Subscribe(this, [this](int crystals) { _view->SetAllCrystal(crystals); });
    _model->UserGold().Subscribe(this, [this](int gold) { _view->SetUserGold(gold); });
    // Set last, so that whoever waits for it finds all the subscriptions in place.
    IsInitialized = true;
}

} // namespace Quor
