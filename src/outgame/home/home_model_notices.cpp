/*
 * Gathers the buff panels for a dialog and decides when help tips appear on the home tab.
 * ShowConstantSkil joins panels from events, campaigns and constant skills, in that order. The
 * texts double as a switch, since an entry without a text gets no panel. TipsDisp and ShowTips
 * show nothing during the tutorial, and ShowTips then calls its completion callback at once.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "app/tutorial_manager.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/resources.h"
#include "outgame/home/dialogs/constant_skil_dialog.h"
#include "outgame/shell/footer/footer_model.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/reachability.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/trigger_helps.h"
#include "rules/queries/terms.h"
#include "rules/season_progress.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

/// The kinds of constant skill that depend on a pass. Higher kinds always apply.
enum ConstantState { Seasonpass = 1, AdSkipPass };

/// Empty without an end.
std::string RemainingTime(std::optional<DateTime> end) {
    return end ? DateTimeUtility::GetRemainingTimeInFull(*end - ServerClock().Now()) : "";
}

// Tries numbered keys from 1 until one is missing. For kind 2 with two texts it asks for
// ConstantSkill_2_1, ConstantSkill_2_2 and ConstantSkill_2_3, and stops at the third. A gap in the
// numbering hides the lines after it.
std::vector<std::string> ConstantSkillLines(int kind) {
    std::vector<std::string> lines;
    const auto nextKey = [&] { return Format("ConstantSkill_{0}_{1}", kind, static_cast<int>(lines.size()) + 1); };
    while (TextManager::Has(nextKey())) {
        lines.push_back(TextManager::Get(nextKey()));
    }
    return lines;
}

bool HasConstantSkill(int kind) {
    return kind == Seasonpass   ? GetDataStore<UserSeasonDataStore>()->IsPurchaseBattlePass()
           : kind == AdSkipPass ? GetDataStore<UserDataStore>()->IsSkipAd()
                                : true;
}

std::string ConstantSkillTime(int kind) {
    return kind == Seasonpass   ? HomeModel::SeasonRemainingTime()
           : kind == AdSkipPass ? RemainingTime(GetDataStore<UserDataStore>()->AdSkipTime.Value())
                                : TextManager::FormatFixed("00時{0}0分", kind);
}

} // namespace

Task<> HomeModel::ShowConstantSkil() {
    const auto parameter = MakeShared<ConstantSkilDialogParameter>();
    for (const auto& panels : {SetEventSkill(), SetCampagin(), SetConstBuff()}) {
        std::ranges::copy(panels, std::back_inserter(parameter->BuffPanelList));
    }
    return CustomDialog<ConstantSkilDialogView>::Show(parameter);
}

std::vector<BuffPanel> HomeModel::SetEventSkill() {
    const auto buffs = MasterUtility::GetChapterBuffs();
    std::vector<BuffPanel> panels;
    for (const auto& event : MasterUtility::GetCheckLimitTimeAndCountryEventList()) {
        // The buff row is looked up by event id. Without a row, or with an empty text, the event
        // adds no panel.
        const auto buff = std::ranges::find(buffs, event.Id(), &MasterData::ChapterBuff::EventManagementId);
        const std::string description = buff == buffs.end() ? "" : TextManager::Get(buff->Description());
        if (!description.empty()) {
            panels.push_back({RemainingTime(ServerClock().ToLoaclDateTime(event.EndAt())), {description}, true});
        }
    }
    return panels;
}

// Returns at the first campaign whose type has a text, so at most one panel results even when
// several campaigns are listed.
std::vector<BuffPanel> HomeModel::SetCampagin() {
    for (const auto& campaign : GetDataStore<CampaignListDataStore>()->List) {
        const std::string key = TextManager::Format("campaign_key_format", campaign->CampaignType);
        if (TextManager::Has(key)) {
            return {{RemainingTime(campaign->EndAt), {TextManager::Get(key)}, true}};
        }
    }
    return {};
}

std::vector<BuffPanel> HomeModel::SetConstBuff() {
    std::vector<BuffPanel> panels;
    // The loop has no upper bound and relies on the texts to end it. A pass the player lacks is
    // skipped, while the first applicable kind without lines returns. With texts for kinds 1 to 4
    // and no season pass, it skips 1, adds 2 if the player skips ads, adds 3 and 4, and ends at 5.
    // Kinds above 2 always apply, so the skip cannot repeat for ever.
    for (int kind = 1;; ++kind) {
        if (!HasConstantSkill(kind)) {
            continue;
        }
        std::vector<std::string> lines = ConstantSkillLines(kind);
        if (lines.empty()) {
            return panels;
        }
        panels.push_back({ConstantSkillTime(kind), std::move(lines), false});
    }
}

std::string HomeModel::SeasonRemainingTime() {
    return SeasonProgress::RemainingTime();
}

Task<bool> HomeModel::IslivingEvent() {
    return FindComponent<BaseHomeModel>()->IslivingEvent();
}

void HomeModel::TipsDisp(std::string_view buttonName) {
    if (TutorialManager::Instance()->IsPlayTutorial()) {
        return;
    }
    std::vector<MasterData::TriggerHelp> due;
    for (const auto& help : MasterUtility::GetTriggerHelperData(LocalAppConst::TriggerHelpScene::Home)) {
        if (help.TriggerType() != LocalAppConst::TriggerHelpType::TriggerChapterButton) {
            continue;
        }
        TriggerTipsData tip = TriggerTipsDialogData::Get(help.Id());
        // The exchange marks the local tip and yields the old flag, so a tip that was already set
        // is not queued again. It runs only when the button name matches.
        if (help.SubTarget() != buttonName || std::exchange(tip.AlreadySetFlag, true)) {
            break;
        }
        if (!Reachability::IsReachable) {
            QuorDialogUtility::ShowErrorDialog();
            break;
        }
        // Stored only past the connection check, so a tip held back while offline keeps its old
        // flag and can come up at a later press.
        TriggerTipsDialogData::Put(tip);
        due.push_back(help);
    }
    if (!due.empty()) {
        QuorDialogUtility::ShowTipsDialog(std::move(due));
    }
}

void HomeModel::ShowTips(LocalAppConst::TriggerHelpScene scene, std::function<void()> shopCallBack,
                         std::function<void()> equipCallBack, std::function<void()> eventCallBack,
                         std::function<void()> isShowedTips) {
    const auto tips = MasterUtility::GetTriggerHelperData(scene);
    if (tips.empty() || TutorialManager::Instance()->IsPlayTutorial()) {
        isShowedTips(); // Or the screen would stay dark, waiting for them.
        return;
    }
    QuorDialogUtility::ShowTipsDialog(tips, shopCallBack, equipCallBack, eventCallBack, true, isShowedTips);
}

void HomeModel::ShowTriggerTips(LocalAppConst::TriggerHelpScene scene) {
    FindComponent<FooterModel>()->TipsDisp(scene);
}

} // namespace Quor
