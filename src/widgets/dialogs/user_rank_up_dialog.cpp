/*
 * Shows the level-up dialog and the level-limit dialog. On opening, the rank-up view hides its
 * parts, builds one icon per rewarded item and starts an animation that reveals the parts in turn.
 * The running animation is kept in _production, and WaitForDismissal awaits it before it waits for
 * a tap.
 */
#include "widgets/dialogs/user_rank_up_dialog.h"

#include "app/controls/item_rows.h"
#include "app/dialogs/custom_dialog.h"
#include "base/ordered_map.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/player_levels.h"
#include "rules/agents/character_utility.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(UserRankUpDialogView);
REGISTER_COMPONENT(UserLevelLimitDialogView);

void UserRankUpDialogView::SetParameters(Shared<Parameter> param) {
    // The order matters: everything is hidden first, and the reward list must be complete before
    // PlayProduction copies it.
    InitActive();
    CreateRewardItem();
    _production = PlayProduction();
}

Task<> UserRankUpDialogView::WaitForDismissal() {
    co_await _production;
    co_await _screenButton->OnClick();
}

void UserRankUpDialogView::InitActive() {
    for (const Ref<Node>& part : {_titleText->GetNode(), _userRankObjectRoot, _getRewardItemTitleRoot,
                                  _rewardItemObject->GetNode(), _effectRoot, _tapText}) {
        part->SetActive(false);
    }
}

void UserRankUpDialogView::CreateRewardItem() {
    _rewardItemList.clear();
    const auto gainedLevels = CharacterUtility::GetPlayerLevel();
    // Without gained levels the rank and title texts keep what they had and no icon is made, yet
    // PlayProduction still reveals the title parts.
    if (gainedLevels.empty()) {
        return;
    }
    _userRankText->SetText(std::to_string(gainedLevels.back().Level()));
    _titleText->SetText(TextManager::Format("user_rankup_title", gainedLevels.back().Level()));

    // Several levels can be gained at once, so quantities are summed per item: two levels giving 5
    // and 10 of the same item make one icon with 15.
    OrderedMap<int, int> quantities;
    for (const MasterData::PlayerLevel& level : gainedLevels) {
        quantities[level.RewardItemId()] += level.RewardItemQuantity();
    }
    for (const auto& [itemId, quantity] : quantities) {
        const Ref<RewardItemView> reward = CloneWhileOpen(_rewardItemObject, _rewardItemObjectRoot);
        reward->RefreshData(itemId, quantity);
        // Its place is taken from the start, so that no later one moves it.
        reward->GetNode()->SetLocalScale({});
        reward->GetNode()->SetActive(true);
        _rewardItemList.push_back(reward->GetNode());
    }
}

Task<> UserRankUpDialogView::PlayProduction() {
    _effectRoot->SetActive(true);
    std::vector<Ref<Node>> parts{_titleText->GetNode(), _userRankObjectRoot, _getRewardItemTitleRoot};
    parts.insert(parts.end(), _rewardItemList.begin(), _rewardItemList.end());
    // Each part waits for the one before. With the default 0.3 seconds, three fixed parts and two
    // rewards take about 1.5 seconds before the tap text appears.
    for (const Ref<Node>& part : parts) {
        co_await RankUpObjectProduction(part);
    }
    _tapText->SetActive(true);
}

Task<> UserRankUpDialogView::RankUpObjectProduction(Ref<Node> obj) {
    // The enlarged scale is set before the part is shown, so it never appears at another size. It
    // also replaces the zero scale given to the reward icons, and the tween then shrinks the part
    // to 1.
    obj->SetLocalScale(Vector3::One * _scaleFactor);
    obj->SetActive(true);
    return Tweens::Scale(this, obj, 1, _productionTime).SetUnscaled();
}

Task<> UserRankUpDialog::ShowUserRankUpDialog() {
    if (GetDataStore<UserDataStore>()->IsLevelUp()) {
        co_await CustomDialog<UserRankUpDialogView>::Show(MakeShared<DialogParameterBase>(),
                                                          &UserRankUpDialogView::WaitForDismissal);
    }
}

Task<> UserLevelLimitDialog::ShowUserLevelLimitDialog(bool isLevelLimit) {
    // Both conditions must hold: the caller's flag alone opens nothing when no level was gained.
    if (isLevelLimit && GetDataStore<UserDataStore>()->IsLevelUp()) {
        co_await CustomDialog<UserLevelLimitDialogView>::Show();
    }
}

} // namespace Quor
