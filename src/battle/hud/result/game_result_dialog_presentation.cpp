// Time stands still after a defeat, so everything here runs on the unscaled clock.

#include "battle/flow/battle_manager.h"
#include "battle/hud/result/game_result_dialog.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "engine/ui/ui_tweens.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/player_levels.h"
#include "rules/agents/character_utility.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

// InitTweenObject shrinks this node and StartAnimation grows it. Both ask here, so the title that
// was hidden is the one that appears.
Ref<Node> GameResultDialogView::Heading() const {
    return _isGameClear ? _resultStageClearTitleObject : _resultGameOverTitleObject;
}

// Lays out the starting pose that StartAnimation plays from, so it has to run first. PopIn scales
// towards 1, and a node that already stood at 1 would show no growth.
void GameResultDialogView::InitTweenObject() {
    for (const Ref<Node>& node :
         {Heading(), _resultTitleText->GetNode(), _resultDetailStageNameText->GetNode(), _resultStageCountAreaObject,
          _resultClearPlayerPercentAreaObject, _resultLvAreaObject, _dropBonusLine, _clearRankTimeArea,
          _clearRankHitArea, _clearRankArea, _clearRankImage->GetNode()}) {
        node->SetLocalScale({});
    }
    // Only the width is collapsed. The panel keeps its full height and unfolds sideways when PopIn
    // brings it to 1.
    _resultDetailAreaObject->SetLocalScale({0, 1, 1});
    // The item title starts at _getItemScale instead of zero, so its pop is a settling to normal
    // size and not a growth from nothing.
    _resultGetItemTitleObject->SetLocalScale(Vector3::One * _getItemScale);
    _clearRankSEffect->SetActive(false);
    _itemArea->SetActive(false);
    _rankBonusArea->SetActive(false);
    // The overlay waits at _centerY. SetItemIconTween slides it to 0 to make way for the items,
    // and without items it stays here.
    _overlayDialogArea->SetAnchoredPosition({0, _centerY});
}

// Each step is awaited, so the order of these lines is the order on screen. Taps stay off until
// the last step is done, which keeps the player from closing or scrolling a half-built dialog.
Task<> GameResultDialogView::StartAnimation() {
    SetTappable(false);
    co_await PopIn(Heading());
    co_await SetResultDialogAreaTween();
    co_await SetLevelUpGaugeTween();
    co_await PopIn(_dropBonusLine);
    co_await SetItemIconTween();
    co_await SetClearRankBonusTween();
    BattleManager::Instance()->DeleteResumeData(); // Had the game been killed before, home would have told the outcome.
    SetTappable(true);
}

void GameResultDialogView::SetTappable(bool isTappable) {
    _windowButton->Interactable = isTappable;
    _windowItemScrollButton->Interactable = isTappable;
    _tapHint->SetActive(isTappable);
    // Allowing taps is not enough for this button: a result without clear ranks has nothing to
    // switch to, so it stays hidden.
    _clearRankSwitchButton->GetNode()->SetActive(isTappable && _useClearRank);
}

/// What is not shown takes no time.
Task<> GameResultDialogView::PopIn(Ref<Node> node) {
    if (node->IsActiveSelf()) {
        co_await Tweens::Scale(this, node, 1.0F, _effectTime).SetUnscaled();
    }
}

Task<> GameResultDialogView::SetResultDialogAreaTween() {
    co_await PopIn(_resultDetailAreaObject);
    co_await PopIn(_resultTitleText->GetNode());
    co_await PopIn(_resultDetailStageNameText->GetNode());
    co_await PopIn(_resultStageCountAreaObject);
    co_await PopIn(_resultClearPlayerPercentAreaObject);
    if (_useClearRank) {
        co_await SetClearRankTween();
    }
    co_await PopIn(_resultLvAreaObject);
}

Task<> GameResultDialogView::SetClearRankTween() {
    co_await PopIn(_clearRankTimeArea);
    co_await PopIn(_clearRankHitArea);
    co_await PopIn(_clearRankArea);
    _clearRankSEffect->SetActive(_param->ClearRank == ClearRank::RankS);
    // The rate is in thousandths, so a value of 500 waits half a second between the S effect and
    // the rank image.
    co_await DelayUnscaled(ThousandthRateToFloat(_delayRankEffect));
    // Not awaited, so the level area that follows does not wait for the rank image to finish.
    PopIn(_clearRankImage->GetNode());
}

Task<> GameResultDialogView::SetLevelUpGaugeTween() {
    const auto user = GetDataStore<UserDataStore>();
    const int level = user->Level.Value();
    const auto exists = [levels = MasterUtility::GetTable<MasterData::PlayerLevels>()](int each) {
        return levels.Find(each).IsValid();
    };
    // One full sweep of the gauge for each level gained. Going from level 3 to 5 runs for 4 and 5,
    // and each time the bar fills, drops to empty and the number changes. Without a gain the loop
    // does not run, and a level with no row in the table ends it early.
    for (int reached = user->BeforeLevel.Value() + 1; reached <= level && exists(reached); ++reached) {
        co_await FillExpGauge(1);
        _expGaugeBodyImage->SetFillAmount(0);
        _resultLvCountText->SetText(std::to_string(reached));
    }

    const bool isLimitLevel = CharacterUtility::IsPlayerLevelLimit(level);
    // At the level limit there is no next level to measure against, so the bar is simply set full.
    // Otherwise it fills from where the loop left it to the share of experience gained within the
    // current level.
    if (isLimitLevel) {
        _expGaugeBodyImage->SetFillAmount(1);
    } else {
        co_await FillExpGauge(CharacterUtility::GetExpRate(user->Exp.Value(), user->NowLevelExp.Value(),
                                                           user->NextLevelExp.Value(), level));
    }
    _gaugeLevelMaxObject->SetActive(isLimitLevel);
    if (user->IsLevelUp()) {
        // Awaited before this task ends, so the drop bonus line and the items come after the level
        // dialog's task.
        co_await QuorDialogUtility::ShowUserLevelDialog();
    }
}

Task<> GameResultDialogView::FillExpGauge(float fill) {
    return Tweens::Fill(this, _expGaugeBodyImage, fill, _effectTime).SetUnscaled();
}

Task<> GameResultDialogView::SetItemIconTween() {
    // Leaving before the slide keeps the overlay centred and the item area hidden when nothing was
    // won.
    if (_itemIconViewList.empty()) {
        co_return;
    }
    co_await Tweens::MoveAnchoredY(this, _overlayDialogArea, 0, _effectTime).SetUnscaled();
    _itemArea->SetActive(true);
    co_await PopIn(_resultGetItemTitleObject);
    co_await PopInIcons(_itemIconViewList);
}

Task<> GameResultDialogView::SetClearRankBonusTween() {
    if (_rankItemIconViewList.empty()) {
        co_return;
    }
    _rankBonusArea->SetActive(true);
    co_await Tweens::Scale(this, _resultGetRankItemTitleObject, _getItemScale, _effectTime).SetUnscaled();
    // Not awaited: the title settles from _getItemScale to 1 while the first icon is already
    // popping in.
    PopIn(_resultGetRankItemTitleObject);
    co_await PopInIcons(_rankItemIconViewList);
}

// Icons appear one after another, so a row of four visible ones takes four times _effectTime. The
// list is taken by value because the coroutine is suspended between icons, and its own copy cannot
// change under the loop.
Task<> GameResultDialogView::PopInIcons(std::vector<Ref<ItemIconView>> icons) {
    for (const Ref<ItemIconView>& icon : icons) {
        icon->GetNode()->SetLocalScale(Vector3::One * _getItemScale);
        co_await PopIn(icon->GetNode());
    }
}

} // namespace Quor
