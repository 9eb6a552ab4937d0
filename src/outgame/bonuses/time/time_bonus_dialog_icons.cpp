/*
 * Fills the time bonus dialog with its rate, item and agent icons, and answers the clicks on them.
 * ShowRates takes a snapshot into _rates, from which the quest, season and ability tips are
 * written, so it needs the quest clear counts first and has to run before those tips mean
 * anything. The tips and item descriptions share one balloon, _balloonTip. A click on the season
 * icon without the battle pass, or on an agent that isn't owned, opens a dialog in place of the
 * balloon.
 */
#include "outgame/bonuses/time/time_bonus_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "outgame/bonuses/time/time_bounus_icon_view.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/shell/base_home_model.h"
#include "outgame/shell/base_home_view.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/character.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/terms.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {
using RewardBalloon::TailPosition;

void TimeBonusDialogView::BindRateIcons() {
    const auto bind = [this](RateIcon place, std::string_view iconKey, std::function<void()> onClick) {
        const Ref<TimeBounusIconView> icon = _abilityLvBonusIconList.at(place);
        icon->SetTimeBonusIcon(MasterUtility::GetConstString(iconKey));
        icon->SetButtonEnable(true);
        icon->OnClickSkillIconButton().Subscribe(this, std::move(onClick));
    };
    bind(PlayerIcon, "time_bounus_player_icon", [this] { ShowPlayerTip(); });
    bind(QuestIcon, "time_bounus_quest_icon", [this] { ShowQuestTip(); });
    bind(SeasonIcon, "time_bounus_season_icon", [this] { OnClickSeasonIcon(); });
    // The lambda captures the dialog and not the rates, so its text follows the latest ShowRates,
    // even though it is bound only once.
    bind(AbilityIcon, "time_bounus_ability_icon", [this] {
        ShowRateTip(TextManager::Format("time_bonus_ability_text_format", _rates.AbilityLv,
                                        AsPercent(_rates.AbilityLvBonusRate)),
                    _abilityLvBonusIconList.at(AbilityIcon));
    });
    // The player's level is tied to the store's property and not to ShowRates, because the rate
    // that belongs to it is also read live and has no field in _rates.
    GetDataStore<UserDataStore>()->Level.Subscribe(
        this, [this](int level) { _abilityLvBonusIconList.at(PlayerIcon)->SetLvText(level); });
}

// Replaces the whole snapshot, then repaints three icons from it. The player icon is left out,
// since its level arrives by the subscription in BindRateIcons.
void TimeBonusDialogView::ShowRates() {
    _rates = TimeBonusRates(_normalQuestClearLv, _hardQuestClearLv);
    const auto& icons = _abilityLvBonusIconList;
    icons.at(QuestIcon)->SetLvText(_rates.QuestClearLv);
    icons.at(SeasonIcon)->SetAvailable(_rates.IsBattlePass);
    icons.at(AbilityIcon)->SetAvailable(_rates.AbilityLv > 0);
    // At level 0 the label isn't touched: the icon turns grey without being given "Lv.0".
    if (_rates.AbilityLv > 0) {
        icons.at(AbilityIcon)->SetLvText(_rates.AbilityLv);
    }
}

void TimeBonusDialogView::ShowRateTip(std::string text, Ref<Component> icon) {
    // The pointer's half of the safe area picks the tail. With the center at x = 540, a click at
    // 200 gives Left and one at 800 gives Right; 540 itself counts as right.
    const bool isLeft = Input::PointerPosition().x < Screen::SafeArea().Center().x;
    RewardBalloon::ShowText(*_balloonTip, std::move(text), icon->GetNode()->Position(),
                            isLeft ? TailPosition::Left : TailPosition::Right, /*isBottom=*/true);
}

void TimeBonusDialogView::ShowPlayerTip() {
    using Rates = TimeBonusRates;
    // Each item has its own growth, so the rate is asked for once per item. It depends on the
    // present level and bypasses _rates.
    const auto percent = [](int itemId) { return ToText(AsPercent(Rates::GetPlayerLvBounusRate(itemId)), "F2"); };
    ShowRateTip(TextManager::Format("time_bonus_player_text_format", GetDataStore<UserDataStore>()->Level.Value(),
                                    percent(Rates::ExpItemId), percent(Rates::CoinItemId),
                                    percent(Rates::CharacterPowerUpItemId), percent(Rates::WeaponPowerUpItemId)),
                _abilityLvBonusIconList.at(PlayerIcon));
}

void TimeBonusDialogView::ShowQuestTip() {
    using enum LocalAppConst::ChapterMode;
    // Empty until a Hard chapter has been won. The line break is then dropped along with the name,
    // so that the tip gets no blank line.
    const std::string hardName = TimeBonusRates::LastWonChapterName(Hard);
    ShowRateTip(TextManager::Format("time_bonus_quest_text_format", _rates.QuestClearLv,
                                    TimeBonusRates::LastWonChapterName(Normal), hardName.empty() ? "" : "\n" + hardName,
                                    AsPercent(_rates.QuestClearBonusRate), _rates.AddLimitMinuteTime),
                _abilityLvBonusIconList.at(QuestIcon));
}

// The snapshot is renewed only when the purchase dialog answers true. ShowRates then reads the
// pass from the store again, and the next click can show the tip.
Task<> TimeBonusDialogView::OnClickSeasonIcon() {
    if (_rates.IsBattlePass) {
        ShowRateTip(TextManager::Format("time_bonus_season_text_format", AsPercent(_rates.BattlePassBonusRate)),
                    _abilityLvBonusIconList.at(SeasonIcon));
    } else if (co_await ShowPurchaseBattlePassDialog()) {
        ShowRates();
    }
}

void TimeBonusDialogView::CreateItemIcon() {
    for (const MasterData::TimeBonus& row : TimeBonusRates::UnlockedRows()) {
        // A row may stand for a pack. Icon and description then both show the pack's first item.
        const int itemId = TimeBonusRates::ItemOf(row);
        const Ref<ItemIconView> icon = CloneWhileOpen(_itemIconOrigin, _getItemContentArea);
        icon->GetNode()->SetActive(true);
        icon->RefreshIcon(itemId, 0);
        icon->InteractableIconButton(true);
        // The row's item id is captured by value, because the loop variables are gone by the time
        // of a click.
        icon->OnClickItemIconButton().Subscribe(icon, [this, icon, itemId] {
            RewardBalloon::ShowDescription(*_balloonTip, itemId, icon->GetNode()->Position(), TailPosition::Left,
                                           /*isBottom=*/false);
        });
        // The row is kept beside its icon, since an item id alone doesn't tell which row it came
        // from.
        _itemContentList.push_back({row, icon});
    }
}

void TimeBonusDialogView::CreateVeyraIcons() {
    for (const MasterData::Veyra& veyra : TimeBonusRates::Roster()) {
        const auto owned = CharacterUtility::GetUserVeyra(veyra.Id());
        // An owned agent is listed whatever its period says. The check of dates and event is made
        // just for the others, and those that fail it get no icon.
        if (!owned &&
            !MasterUtility::IsCheckLimitTimeAndCountry(veyra.StartAt(), veyra.EndAt(), veyra.EventManagementId())) {
            continue;
        }
        const Ref<CharaIconView> icon = CloneWhileOpen(_charaIconOrigin, _charaContentArea);
        icon->GetNode()->SetActive(true);
        // A locked icon has to stay clickable, because OnClickVeyraIcon answers such a click with
        // the offer to go to the agent.
        icon->RefreshIcon(
            owned, veyra, [this, icon](int) { OnClickVeyraIcon(icon); }, /*isViewGradeUp=*/true,
            /*isFocus=*/false, /*isInteractableOnLock=*/true, /*deckCurrentNo=*/0, /*isChapterBuff=*/false);
        icon->SetLockIconActive(!owned);
        _charaContentList.push_back(icon);
    }
}

// Renews the level texts alone, with each record fetched again by its id. The set of icons, their
// order and their locks stay as CreateVeyraIcons left them.
void TimeBonusDialogView::UpdateDialogWhenGetItem() {
    for (const Ref<CharaIconView>& icon : _charaContentList) {
        icon->SetLevelText(CharacterUtility::GetUserVeyra(icon->VeyraId()), /*isViewGradeUp=*/true);
    }
}

void TimeBonusDialogView::OnClickVeyraIcon(Ref<CharaIconView> icon) {
    const int veyraId = icon->VeyraId();
    // Ownership is looked up at each click and not captured with the icon, so an agent that has
    // entered the store since then gets the tip. The record may be empty, which is why its grade
    // is read only after the early return.
    const auto owned = CharacterUtility::GetUserVeyra(veyraId);
    if (!owned) {
        CheckCharaDetailDialog(veyraId);
        return;
    }
    ShowRateTip(TextManager::Format("time_bonus_veyra_text_format",
                                    VeyraExtensions::GetName(MasterUtility::GetVeyra(veyraId)),
                                    UserVeyraExtensions::GetGradeText(owned),
                                    TimeBonusRates::AgentPercent(veyraId, static_cast<int>(owned->Grade))),
                icon);
}

Task<> TimeBonusDialogView::CheckCharaDetailDialog(int veyraId) {
    if (co_await CommonDialog::ShowConfirmDialog(TextManager::Get("not_possession_character_title"),
                                                 TextManager::Get("not_possession_character"), {}, Size::Small)) {
        // Runs only after a confirmation. The dialog is closed through its own button, so that
        // whatever is bound to a press of it happens here too; then the home view moves to the
        // equipment page, and the agent is selected there.
        _closeButton->Click();
        FindComponent<BaseHomeView>()->MoveScroll(
            BaseHomeModel::GetIndexByObjectType(BaseHomeModel::ObjectType::Equip));
        FindComponent<EquipModel>()->OnClickChangeChara(veyraId);
    }
}

} // namespace Quor
