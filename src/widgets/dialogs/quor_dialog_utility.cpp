/*
 * Builds the parameters of the shared dialogs and shows them, chaining a follow-up where one
 * dialog leads to another. The reward overloads wrap items, a mail, texts or contents into one
 * parameter and end in the coroutine that takes it, which then shows a rank-up and, if asked, the
 * special moves. The rank-up step writes the level it told to the user store and to a saved battle
 * that has an end log. The two calls that take a tips scene show nothing during the tutorial and
 * consult the saved tip records.
 */
#include "widgets/dialogs/quor_dialog_utility.h"

#include "app/dialogs/common_dialog.h"
#include "app/tutorial_manager.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/resources.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/trigger_tips_data.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/models/mail.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/mail_detail_get_dialog.h"
#include "widgets/dialogs/shop_buy_finish_dialog.h"
#include "widgets/dialogs/tips_dialog.h"
#include "widgets/dialogs/user_rank_up_dialog.h"

namespace Quor {

namespace {

using Parameter = MailDetailGetDialogParameter;

// Wraps loose items in a mail, because the reward parameter takes them in that form and
// ShowVeyraOugi later reads them back from it. Only the items are filled in here.
Shared<Models::MailObject> AsMail(QuorDialogUtility::Items items) {
    const auto mail = MakeShared<Models::MailObject>();
    mail->Items = std::move(items);
    return mail;
}

// Either flag makes a tip count as met, so it is unmet only while neither is set in its saved
// record.
bool IsUnmet(const MasterData::TriggerHelp& tip) {
    const TriggerTipsData saved = TriggerTipsDialogData::Get(tip.Id());
    return !saved.AlreadySetFlag && !saved.AlreadyReadFlag;
}

} // namespace

// Openness is not kept in a variable: the scene is searched for the dialog tag, so a node without
// that tag does not count.
bool QuorDialogUtility::IsOpen() {
    return static_cast<bool>(FindNodeWithTag(DialogConst::Tag));
}

Task<> QuorDialogUtility::ShowDetailGetDialog(Shared<Parameter> parameter, bool isShowVeyraOugi,
                                              OugiCallback callBack) {
    co_await CustomDialog<MailDetailGetDialogView>::Show(parameter, &MailDetailGetDialogView::OnClickButton);
    // Asked after the reward dialog has closed, so the player sees the rewards first, then the
    // rank-up, and the special moves last.
    if (GetDataStore<UserDataStore>()->IsLevelUp()) {
        co_await ShowUserLevelDialog();
    }
    if (isShowVeyraOugi) {
        co_await ShowVeyraOugi(parameter, callBack);
    }
}

Task<> QuorDialogUtility::ShowDetailGetDialog(Items items, bool isEquipmentCountText, bool isShowVeyraOugi,
                                              OugiCallback callBack) {
    return ShowDetailGetDialog(MakeShared<Parameter>(AsMail(std::move(items)), isEquipmentCountText), isShowVeyraOugi,
                               std::move(callBack));
}

// Unlike the overloads above, this one asks for the special moves without being told to, so a mail
// that holds an agent plays them after the dialog.
Task<> QuorDialogUtility::ShowDetailGetDialog(Shared<Models::MailObject> mail, OugiCallback callBack) {
    return ShowDetailGetDialog(MakeShared<Parameter>(std::move(mail), /*isEquipmentCountText=*/false),
                               /*isShowVeyraOugi=*/true, std::move(callBack));
}

Task<> QuorDialogUtility::ShowDetailGetDialogTextOnly(std::vector<std::string> texts, Parameter::DialogTextType type) {
    return ShowDetailGetDialog(MakeShared<Parameter>(std::move(texts), type));
}

Task<> QuorDialogUtility::ShowVoteDialog(Items items, std::string topMessage, std::string bottomMessage) {
    return ShowDetailGetDialog(MakeShared<Parameter>(AsMail(std::move(items)), Parameter::DialogTextType::VoteItemText,
                                                     std::move(topMessage), std::move(bottomMessage)));
}

// An exchange has no text type of its own: it shares the vote dialog's, and differs only in the
// messages passed in.
Task<> QuorDialogUtility::ShowExchangeDialog(Items items, std::string topMessage, std::string bottomMessage) {
    return ShowVoteDialog(std::move(items), std::move(topMessage), std::move(bottomMessage));
}

Task<> QuorDialogUtility::ShowMultiAchivementDialog(std::vector<Parameter::ShowMailDialogContent> list) {
    return ShowDetailGetDialog(MakeShared<Parameter>(std::move(list)));
}

Task<> QuorDialogUtility::ShowUserLevelDialog() {
    const auto user = GetDataStore<UserDataStore>();
    // Read once, before the dialogs suspend this coroutine. The limit check, BeforeLevel and the
    // saved battle then agree on one level, even if the store changes meanwhile.
    const int level = user->Level.Value();
    co_await UserRankUpDialog::ShowUserRankUpDialog();
    if (level == MasterUtility::GetConstInt("player_level_limit")) {
        co_await UserLevelLimitDialog::ShowUserLevelLimitDialog(true);
    }
    user->BeforeLevel.Set(level); // Told once, however many rewards follow, or are still owed.
    // A saved battle that has its end log takes the new level too, and must be saved again for the
    // change to last. One without an end log is left as it is.
    if (const auto battle = LocalBattleSaveData::LoadResumeData(); battle->EndLog) {
        battle->UserLevel = level;
        battle->SaveResumeData();
    }
    RefreshEquipmentTab();
}

Task<> QuorDialogUtility::ShowBuyFinishDialog(std::string message) {
    return CustomDialog<ShopBuyFinishDialogView>::Show(
        Share(ShopBuyFinishDialogParameter{.Message = std::move(message)}));
}

void QuorDialogUtility::ShowTipsTheFirstTime(LocalAppConst::TriggerHelpScene scene) {
    const std::vector<MasterData::TriggerHelp> tips = MasterUtility::GetTriggerHelperData(scene);
    // The first tip stands for the whole scene: if it has been met, none of the scene's tips are
    // shown.
    if (!tips.empty() && !TutorialManager::Instance()->IsPlayTutorial() && IsUnmet(tips.front())) {
        // Recorded before the dialog is asked for, so a second call while it is still open finds
        // the tip met and does nothing. The dialog's task is not awaited, so the caller goes on at
        // once.
        TriggerTipsDialogData::Put({.Id = tips.front().Id(), .AlreadyReadFlag = true});
        ShowTipsDialog(tips);
    }
}

Task<> QuorDialogUtility::ShowTipsDialog(LocalAppConst::TriggerHelpScene scene, bool isAbsolute) {
    // The tutorial comes before isAbsolute: even a request for the full list shows nothing while
    // it plays.
    if (TutorialManager::Instance()->IsPlayTutorial()) {
        co_return;
    }
    std::vector<MasterData::TriggerHelp> tips = MasterUtility::GetTriggerHelperData(scene);
    if (!isAbsolute) {
        // Of three tips with one unmet, two remain. If none remain, no dialog opens and the task
        // simply finishes.
        std::erase_if(tips, IsUnmet);
    }
    if (!tips.empty()) {
        co_await ShowTipsDialog(std::move(tips));
    }
}

Task<> QuorDialogUtility::ShowTipsDialog(std::vector<MasterData::TriggerHelp> triggerHelpList,
                                         std::function<void()> shopCallBack, std::function<void()> equipCallBack,
                                         std::function<void()> eventCallBack, bool isShowRandom,
                                         std::function<void()> isShowedTips) {
    const auto parameter = Share(TipsDialogParameter{.TriggerHelpList = std::move(triggerHelpList),
                                                     .ShopButtonCallBack = std::move(shopCallBack),
                                                     .EquipButtonCallBack = std::move(equipCallBack),
                                                     .EventButtonCallBack = std::move(eventCallBack),
                                                     .IsShowRandom = isShowRandom,
                                                     .FaidinAction = std::move(isShowedTips)});
    co_await CustomDialog<TipsDialogView>::Show(parameter, &TipsDialogView::OnClickButton);
}

Task<> QuorDialogUtility::ShowErrorDialog() {
    return CommonDialog::ShowErrorDialog(TextManager::Get("timeout_dialog_title_text"),
                                         TextManager::Get("network_error_dialog_message_text"));
}

} // namespace Quor
