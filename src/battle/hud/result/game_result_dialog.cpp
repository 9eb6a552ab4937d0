// What the result shows. How it appears is in game_result_dialog_presentation.cpp.

#include "battle/hud/result/game_result_dialog.h"

#include "battle/flow/battle_manager.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit_info.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/battle_rewards.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/player_levels.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/terms.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(GameResultDialogView);

namespace {

using LocalAppConst::ChapterBuffType;
using LocalAppConst::ItemId;
using Server::Models::ItemObject;
using ItemList = SharedList<Shared<ItemObject>>;

constexpr std::string_view DropBonusTextFormat = "{0}倍";

// Gathers the ids of the whole party and lets FindDropBonus choose among the chapter buffs. A buff
// passes the filter only if its event is meant for this country and was held at the battle's
// GetEnterStage() value, so the moment at which the result opens plays no part.
BattleRewards::DropBonus DropBonusOf(const BattleManager& battle) {
    std::vector<int> party;
    for (const Owned<PlayerUnitInfo>& agent : battle.PlayerInstance->VeyraInfoList) {
        party.push_back(agent->VeyraId);
    }
    const auto wasOpen = [&](const MasterData::ChapterBuff& buff) {
        const int eventId = buff.EventManagementId();
        return MasterUtility::IsTargetCountry(eventId) &&
               MasterUtility::IsHoldEvent(eventId, buff.StartAt(), buff.EndAt(), battle.GetEnterStage());
    };
    return BattleRewards::FindDropBonus(MasterUtility::GetTable<MasterData::ChapterBuffs>(), battle.ChapterId, party,
                                        wasOpen);
}

std::string DropBonusCaption(ChapterBuffType type) {
    switch (type) {
    case ChapterBuffType::Rate:
        return TextManager::Get("chapter_buffs_drop_up");
    case ChapterBuffType::Amount:
        return TextManager::Get("chapter_buffs_amount_up");
    }
    // Any other type has no caption. The line that would show it is hidden when the bonus is 0.
    return {};
}

bool IsGold(const ItemObject& entry) {
    return entry.ItemId == ItemId::Gold || entry.ItemId == ItemId::FreeGold;
}

// Returns the first entry that bears one of the ids, or null when none does. The entry is shared
// and not copied, so a caller can change its count in place, as AddFieldWinnings does with coins.
Shared<ItemObject> FindEntry(const ItemList& items, std::initializer_list<ItemId> ids) {
    for (const Shared<ItemObject>& entry : items) {
        if (std::ranges::count(ids, entry->ItemId) > 0) {
            return entry;
        }
    }
    return nullptr;
}

void AddEntry(ItemList& items, ItemId id, int count) {
    items.push_back(Share(ItemObject{.ItemId = id, .ItemCount = count}));
}

/// What field characters gave has been paid already, so the server's list may lack it.
void AddFieldWinnings(BattleManager& battle) {
    // A reference to the battle manager's own list, so what is added here outlasts the dialog. A
    // second call would add the coins again.
    ItemList& items = battle.ReceiveItems;
    if (battle.IsGetCrystal() && !FindEntry(items, {ItemId::Crystal, ItemId::FreeCrystal})) {
        AddEntry(items, ItemId::FreeCrystal, battle.GetAcquiredCrystalValue());
    }
    // Gold is entered even when the amount is 0, since CreateDropItemIcon makes no icon for an
    // empty count.
    if (!FindEntry(items, {ItemId::Gold, ItemId::FreeGold})) {
        AddEntry(items, ItemId::FreeGold, battle.GetAcquiredGoldValue());
    }
    if (!battle.IsGetRouletteCoin()) {
        return;
    }
    // Coins are summed, unlike crystals and gold: 3 from the server and 2 from the field show as
    // 5.
    if (const Shared<ItemObject> coins = FindEntry(items, {ItemId::RouletteItemId})) {
        coins->ItemCount += battle.GetAcquiredRouletteCoinValue();
    } else {
        AddEntry(items, ItemId::RouletteItemId, battle.GetAcquiredRouletteCoinValue());
    }
}

} // namespace

Stream<> GameResultDialogView::GameResultFinish() const {
    // The scroll area has a button of its own, so a tap on either one counts.
    return _windowButton->OnClick().Merge(_windowItemScrollButton->OnClick());
}

void GameResultDialogView::Initialize() {
    _clearRankSwitchButton->OnClick().Subscribe(this, [this] { OnClickSwitchRank(); });
}

// The order matters. The record and both flags come first because the icon list and ShowThisBattle
// read them, and the icons must exist before the presentation starts to show them.
void GameResultDialogView::SetParameters(Shared<GameResultDialogParameter> param) {
    const Ref<BattleManager> battle = BattleManager::Instance();
    const std::optional<ClearRecord> best = ClearRecord::BestOf(battle->ChapterId);
    _bestRecord = best.value_or(ClearRecord());
    // A rank needs a stored entry for the chapter, a chapter that has rank conditions, and a win.
    // Without all three the block stays hidden and no rank bonus is listed.
    _useClearRank = best && battle->ChapterMaster.ClearRankInfoId() != 0 && battle->BattleState == APIBattleState::Win;
    _isGameClear = battle->IsGameClear();

    InitializeParameterText();
    InitializeExpGauge();
    InitializeDropBonusCountText();
    CreateDropItemIconList();
    _clearRankBlock->SetActive(_useClearRank);
    if (_useClearRank) {
        ShowThisBattle();
    }
    InitTweenObject();
    // Not awaited, so the dialog can go on opening while the presentation runs.
    StartAnimation();
}

Task<> GameResultDialogView::OnOpen() {
    // Relies on _isGameClear, so SetParameters must have run before this.
    const int music = MasterUtility::GetConstInt(_isGameClear ? "bgm_battleresult" : "bgm_battleresult_defeat");
    SoundManager::Instance()->BGM()->PlayToMasterId(music);
    return QuorDialogViewBase::OnOpen();
}

void GameResultDialogView::InitializeParameterText() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    _resultStageClearTitleObject->SetActive(_isGameClear);
    _resultGameOverTitleObject->SetActive(!_isGameClear);
    _resultDetailStageNameText->SetText(ChapterExtensions::GetChapterName(battle->ChapterMaster));
    _resultStageCountText->SetText(std::to_string(battle->CurrentStage));
    // A rate of 0 hides the whole area, so "0%" is not seen.
    _resultClearPlayerPercentAreaObject->SetActive(battle->ResultStageClearRate != 0);
    _resultClearPlayerPercentCountText->SetText(Format("{0}%", battle->ResultStageClearRate));
}

void GameResultDialogView::InitializeExpGauge() {
    const auto user = GetDataStore<UserDataStore>();
    const auto levels = MasterUtility::GetTable<MasterData::PlayerLevels>();
    // Level and experience are those from before the battle, so that the gauge starts where the
    // player stood and the gain can be animated from there.
    const int level = user->BeforeLevel.Value();
    const int nowLevelExp = levels.Find(level).Exp();
    const int nextLevelExp = levels.Find(level + 1).Exp();
    _expGaugeBodyImage->SetFillAmount(
        CharacterUtility::GetExpRate(user->BeforeExp.Value(), nowLevelExp, nextLevelExp, level));
    _gaugeLevelMaxObject->SetActive(CharacterUtility::IsPlayerLevelLimit(level));
    _resultLvCountText->SetText(std::to_string(level));
}

void GameResultDialogView::InitializeDropBonusCountText() {
    const BattleRewards::DropBonus bonus = DropBonusOf(*BattleManager::Instance());
    _dropBonusLine->SetActive(bonus.PerMille > 0);
    _resultDropBonusText->SetText(DropBonusCaption(bonus.BuffType));
    // The bonus is in thousandths on top of the normal amount: 500 is shown as 1.5.
    _resultDropBonusCountText->SetText(
        TextManager::FormatFixed(DropBonusTextFormat, 1 + ThousandthRateToFloat(bonus.PerMille)));
}

void GameResultDialogView::CreateDropItemIconList() {
    _itemIconViewList.clear();
    _rankItemIconViewList.clear();
    const Ref<BattleManager> battle = BattleManager::Instance();
    // With no list there are no icons at all, not even for field winnings.
    if (!battle->ReceiveItems) {
        return;
    }
    AddFieldWinnings(*battle);
    for (const Shared<ItemObject>& entry : battle->ReceiveItems) {
        CreateDropItemIcon(*entry);
    }
    // The bonus items belong to rank S alone. They use their own template and list, so they can be
    // shown apart from the drops.
    if (_useClearRank && _param->ClearRank == ClearRank::RankS) {
        for (const Shared<ItemObject>& entry : battle->ReceiveClearRankBonusItems) {
            _rankItemIconViewList.push_back(CreateItemIcon(_rankItemIcon, *entry, entry->ItemCount));
        }
    }
    // A list that may need scrolling takes no taps.
    const auto iconCount = std::ssize(_itemIconViewList) + std::ssize(_rankItemIconViewList);
    // Both lists count towards the limit. With a limit of 10, 7 drops and 3 bonus items leave the
    // button on, and one more turns it off.
    _windowItemScrollButton->GetNode()->SetActive(iconCount <= _visibleScrollItemCount);
}

void GameResultDialogView::CreateDropItemIcon(const ItemObject& entry) {
    const MasterData::Item item = MasterUtility::GetItem(entry.ItemId);
    if (item.Category() == LocalAppConst::ItemCategory::ComicId) {
        // A comic that the player already has gets no icon and is not reported. A new one is put
        // in the parameter for the caller and also gets an icon below.
        if (DropManager::IsHaveComic(item)) {
            return;
        }
        _param->GetComicList.push_back(MasterUtility::GetComic(item.Value1()));
    }
    // The entry's own gold count is ignored in favour of the battle's total, so the amount shown
    // is the same whether the server or AddFieldWinnings supplied the entry.
    const int count = IsGold(entry) ? BattleManager::Instance()->GetAcquiredGoldValue() : entry.ItemCount;
    if (count > 0) {
        _itemIconViewList.push_back(CreateItemIcon(_itemIcon, entry, count));
    }
}

Ref<ItemIconView> GameResultDialogView::CreateItemIcon(Ref<ItemIconView> origin, const ItemObject& entry, int count) {
    // The copy goes under the template's parent, so it is laid out in the same area as the other
    // icons of its kind.
    const Ref<ItemIconView> icon = CloneWhileOpen(origin, origin->GetNode()->Parent());
    const auto attribute = static_cast<LocalAppConst::AttributeType>(entry.ItemAttribute);
    icon->RefreshIcon(entry.ItemId, count, 0, {}, true, false, attribute);
    icon->InteractableIconButton(false);
    // Its place is taken from the start, so that no later one moves it.
    icon->GetNode()->SetLocalScale({});
    // Activated only after the scale is set to zero, or the icon could flash at full size before
    // its turn.
    icon->GetNode()->SetActive(true);
    return icon;
}

ClearRecord GameResultDialogView::ThisBattle() const {
    return {_param->ClearRank, BattleManager::Instance()->GetClearTimeMilliSecond(), _param->ClearRankHitCount};
}

void GameResultDialogView::OnClickSwitchRank() {
    // The label's visibility is the only state of this switch, and ShowRecord sets it on each
    // change.
    if (_clearRankBestTextObject->IsActiveSelf()) {
        ShowThisBattle();
    } else {
        ShowBestRecord();
    }
}

void GameResultDialogView::ShowThisBattle() {
    const ClearRecord battle = ThisBattle();
    ShowRecord(battle, _param->ClearRankTime, false);
    _newTimeMark->SetActive(battle.IsNewTime(_bestRecord));
    _newHitCountMark->SetActive(battle.IsNewHitCount(_bestRecord));
    _newRankMark->SetActive(battle.IsNewRank(_bestRecord));
}

void GameResultDialogView::ShowBestRecord() {
    const ClearRecord battle = ThisBattle();
    // The same test decides the time inside MergedInto, so the text and the merged record agree.
    // This battle's time already exists as text, while the stored one is in milliseconds and must
    // be formatted.
    const bool isThisTime = battle.IsNewTime(_bestRecord);
    ShowRecord(battle.MergedInto(_bestRecord),
               isThisTime ? _param->ClearRankTime : FormatClearTime(_bestRecord.Milliseconds), true);
    // The marks compare this battle with the record, so they have no meaning beside the merged
    // best.
    for (const Ref<Node>& mark : {_newTimeMark, _newHitCountMark, _newRankMark}) {
        mark->SetActive(false);
    }
}

void GameResultDialogView::ShowRecord(const ClearRecord& record, std::string time, bool isBest) {
    _clearRankBestTextObject->SetActive(isBest);
    _resultTitleText->GetNode()->SetActive(!isBest);
    // PictureIndex turns the rank into a place in the sprite list, and at() throws if the list is
    // too short for it.
    _clearRankImage->SetSprite(_clearRankSpriteList.at(ClearRank::PictureIndex(record.Rank)));
    _clearRankSEffect->SetActive(record.Rank == ClearRank::RankS);
    _clearRankTimeText->SetText(std::move(time));
    // Only the displayed number is capped. The comparisons in ClearRecord use the full count.
    const int hitCount = std::min(record.HitCount, LocalAppConst::LimitClearHitCount);
    _clearRankHitCountText->SetText(ToText(hitCount, LocalAppConst::HitCountLen));
}

} // namespace Quor
