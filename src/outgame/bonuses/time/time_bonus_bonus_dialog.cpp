/*
 * Turns a set of time bonus rates into panels of ready-made text and shows them. `From` builds a
 * panel for the total and one for each source of the bonus, and `SetParameters` hands them by
 * place to the containers in `_orizin`. The panels carry finished strings, so the view does no
 * sums of its own. Most figures come from the given rates, but the player's level and the owned
 * agents are looked up while the panels are built.
 */
#include "outgame/bonuses/time/time_bonus_bonus_dialog.h"

#include "base/text.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "outgame/bonuses/time/time_bonus_rates.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/character.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

using Rates = TimeBonusRates;

std::string RateLine(std::string_view key, float rate) {
    return TextManager::Format(key, AsPercent(rate));
}

std::string TimeLine(const Rates& rates) {
    return TextManager::Format("time_bonus_bonus_quest_time_text_format", rates.AddLimitMinuteTime);
}

TimeBonusBuffPanel TotalPanel(const Rates& rates) {
    const auto line = [&](std::string_view key, int itemId) { return RateLine(key, rates.TotalRate(itemId)); };
    return {.BuffTitle = TextManager::Get("time_bonus_bonus_all_text_format"),
            .Buffs = {line("time_bonus_bonus_all_exp_text_format", Rates::ExpItemId),
                      line("time_bonus_bonus_all_gold_text_format", Rates::CoinItemId),
                      line("time_bonus_bonus_all_veyra_text_format", Rates::CharacterPowerUpItemId),
                      line("time_bonus_bonus_all_equip_text_format", Rates::WeaponPowerUpItemId), TimeLine(rates)}};
}

// Takes no rates, because the level comes from the user store and `GetPlayerLvBounusRate` needs
// only the item id.
TimeBonusBuffPanel LevelPanel() {
    const auto line = [](std::string_view key, int itemId) {
        return RateLine(key, Rates::GetPlayerLvBounusRate(itemId));
    };
    const int level = GetDataStore<UserDataStore>()->Level.Value();
    return {.BuffTitle = TextManager::Format("time_bonus_bonus_player_lv_text_format", level),
            .Buffs = {line("time_bonus_bonus_player_lv_exp_text_format", Rates::ExpItemId),
                      line("time_bonus_bonus_player_lv_gold_text_format", Rates::CoinItemId),
                      line("time_bonus_bonus_player_lv_veyra_text_format", Rates::CharacterPowerUpItemId),
                      line("time_bonus_bonus_player_lv_equip_text_format", Rates::WeaponPowerUpItemId)}};
}

// The one panel here that fills `Quests`, with the last chapter won in normal and in hard mode.
TimeBonusBuffPanel ChapterPanel(const Rates& rates) {
    using enum LocalAppConst::ChapterMode;
    return {
        .BuffTitle = TextManager::Format("time_bonus_bonus_quest_text_format", rates.QuestClearLv),
        .Quests = {TextManager::Format("time_bonus_bonus_quest_normal_text_format", Rates::LastWonChapterName(Normal)),
                   TextManager::Format("time_bonus_bonus_quest_hard_text_format", Rates::LastWonChapterName(Hard))},
        .Buffs = {RateLine("time_bonus_bonus_quest_reward_text_format", rates.QuestClearBonusRate), TimeLine(rates)}};
}

TimeBonusBuffPanel PassPanel(const Rates& rates) {
    return {.BuffTitle = TextManager::Get("time_bonus_bonus_season_text_format"),
            .Buffs = {RateLine("time_bonus_season_reward_text_format", rates.BattlePassBonusRate)}};
}

TimeBonusBuffPanel AgentPanel() {
    TimeBonusBuffPanel panel{.BuffTitle = TextManager::Get("time_bonus_bonus_veyra_text_format")};
    for (const MasterData::Veyra& veyra : Rates::Roster()) {
        // Agents the player doesn't own are passed over, so the lines follow the roster's order
        // with gaps closed. A player who owns none gets the title without lines.
        if (const auto owned = CharacterUtility::GetUserVeyra(veyra.Id())) {
            panel.Buffs.push_back(TextManager::Format("time_bonus_bonus_veyra_grade_text_format",
                                                      VeyraExtensions::GetName(veyra), owned->Grade,
                                                      Rates::AgentPercent(veyra.Id(), static_cast<int>(owned->Grade))));
        }
    }
    return panel;
}

TimeBonusBuffPanel AbilityPanel(const Rates& rates) {
    return {.BuffTitle = TextManager::Format("time_bonus_bonus_ability_text_format", rates.AbilityLv),
            .Buffs = {RateLine("time_bonus_bonus_ability_reward_text_format", rates.AbilityLvBonusRate)}};
}

// Empty lines are dropped before joining, so "a", "" and "b" become two lines without a blank
// between them. The list is taken by value, which leaves the panel's own lines as they were.
std::string AsParagraph(std::vector<std::string> lines) {
    std::erase(lines, "");
    return Join(lines, "\n");
}

} // namespace

REGISTER_COMPONENT(TimeBonusSkillPanelContainer);
REGISTER_COMPONENT(TimeBonusBonusDialogView);

Shared<TimeBonusBonusDialogParameter> TimeBonusBonusDialogParameter::From(const TimeBonusRates& rates) {
    // The order matters: a panel's place here picks its container in `_orizin`, so moving one
    // without the other puts texts under the wrong panel.
    return Share(TimeBonusBonusDialogParameter{.BuffPanelList = {TotalPanel(rates), LevelPanel(), ChapterPanel(rates),
                                                                 PassPanel(rates), AgentPanel(), AbilityPanel(rates)}});
}

void TimeBonusSkillPanelContainer::Refresh(const TimeBonusBuffPanel& panel) {
    _skillTitle->SetText(panel.BuffTitle);
    // The quest text is optional, so a container may do without it. Where it exists it is set even
    // from an empty list, which clears its old text.
    if (_questText) {
        _questText->SetText(AsParagraph(panel.Quests));
    }
    _skillInfoText->SetText(AsParagraph(panel.Buffs));
}

void TimeBonusBonusDialogView::SetParameters(Shared<Parameter> param) {
    for (std::size_t place = 0; place < param->BuffPanelList.size(); ++place) {
        // `at` throws if there are more panels than containers. `From` makes six, so `_orizin`
        // needs at least six entries.
        _orizin.at(place)->Refresh(param->BuffPanelList[place]);
    }
    ResetScroll(_scrollRect);
}

} // namespace Quor
