/*
 * Keeps the footer's buttons in step with the pager and decides which tips a screen shows. Control
 * runs two ways: a chosen tab goes through ChangeFooter with true, which also moves the page,
 * while a page change reported by the pager comes back with false and only switches the buttons.
 * The same page change looks for tips, whose stored flags keep them from being shown again.
 * Buttons and the home presenter have to be set before another screen jumps to a tab.
 */
#include "outgame/shell/footer/footer_model.h"

#include "app/game_manager.h"
#include "app/tutorial_manager.h"
#include "base/text.h"
#include "engine/ui/controls/button.h"
#include "framework/dialogs/dialog_view.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/stages.h"
#include "outgame/shell/base_home_presenter.h"
#include "outgame/shell/home_ui_presenter_base.h"
#include "persistence/stores/api_access_data_store.h"
#include "platform/services/reachability.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/trigger_helps.h"
#include "rules/queries/player_chapters.h"
#include "rules/queries/terms.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

/// A term that does not end after it starts has no end.
bool IsCurrent(const MasterData::TriggerHelp& triggerHelp) {
    const DateTime start = MasterUtility::DataEndTime(triggerHelp.StartAt());
    const DateTime end = MasterUtility::DataEndTime(triggerHelp.EndAt());
    return DateTimeExtension::ValidateExpire(ServerClock().Now(), start,
                                             start < end ? std::optional(end) : std::nullopt);
}

bool IsChapterOpen(const std::string& chapterId) {
    // Text that is not a number becomes id 0. A chapter that is not valid counts as closed, and
    // IsLock is then not asked.
    const MasterData::Chapter chapter = MasterUtility::GetChapter(TryParseInt(chapterId).value_or(0));
    return chapter.IsValid() && !ChapterExtensions::IsLock(chapter);
}

} // namespace

REGISTER_COMPONENT(FooterModel);

void FooterModel::Initialize() {
    _initializing.Begin();
    GameManager::IsLoaded().Subscribe(this, [this] { IsInitialized = true; });
}

void FooterModel::SetFooterButton(ObjectType type, FooterButton button) {
    _footerButtonDict[type] = button;
    // The badge is looked up in the dictionary, so the button has to be stored first; otherwise
    // this call would find nothing and leave the badge as it was.
    SetActiveBadge(type, false);
}

void FooterModel::SetBaseHomePresenter(Ref<BaseHomePresenter> presenter) {
    _baseHomePresenter = presenter;
    presenter->OnChangeScrollIndex.Subscribe(this, [this](int index) {
        ChangeFooter(BaseHomePresenter::GetObjectTypeByIndex(index), false);
        TipsDisp(BaseHomePresenter::GetHelpTypeByIndex(index));
    });
}

void FooterModel::ChangeFooter(ObjectType type, bool isChangeActiveBase) {
    // Both looks of every tab are set, so the previously chosen tab need not be known.
    for (const auto& [tab, button] : _footerButtonDict) {
        button.ButtonOn->SetActive(tab == type);
        button.ButtonOff->SetActive(tab != type);
    }
    if (isChangeActiveBase) {
        _baseHomePresenter->ChangeActiveBaseObject(type);
    }
    EventAction.Send();
}

void FooterModel::JumpTo(ObjectType type) {
    _baseHomePresenter->GetObjectTypeByPresenter(type)->ScrollToTop();
    ChangeFooter(type, true);
}

void FooterModel::SetActiveBadge(ObjectType type, bool isActive) {
    if (const auto found = _footerButtonDict.find(type); found != _footerButtonDict.end() && found->second.Badge) {
        found->second.Badge->SetActive(isActive);
    }
}

void FooterModel::TipsDisp(LocalAppConst::TriggerHelpScene scene) {
    // Leaving before TakeTip keeps the flags untouched, so tips met during the tutorial can still
    // come up later.
    if (TutorialManager::Instance()->IsPlayTutorial()) {
        return;
    }
    std::vector<MasterData::TriggerHelp> due;
    for (const MasterData::TriggerHelp& triggerHelp : MasterUtility::GetTriggerHelperData(scene)) {
        // The term is checked first because TakeTip marks a tip as read; the other way round, a
        // tip outside its term would be used up unseen.
        if (IsCurrent(triggerHelp) && TakeTip(triggerHelp)) {
            due.push_back(triggerHelp);
        }
    }
    if (!due.empty()) {
        QuorDialogUtility::ShowTipsDialog(std::move(due));
    }
}

bool FooterModel::TakeTip(const MasterData::TriggerHelp& triggerHelp) {
    using enum LocalAppConst::TriggerHelpType;
    const auto type = triggerHelp.TriggerType();
    TriggerTipsData tip = TriggerTipsDialogData::Get(triggerHelp.Id());
    // A button tip is tied to its button here once, and the flag is stored so that later visits do
    // not tie it again. It does not join the due list, as the trigger test below accepts only the
    // other two types.
    if (type == TriggerButton && !tip.AlreadySetFlag) {
        tip.AlreadySetFlag = true;
        TriggerTipsDialogData::Put(tip);
        ButtonFook(triggerHelp, tip);
    }
    const bool isTriggered = type == FirstTime || (type == TriggerChapter && IsChapterOpen(triggerHelp.TriggerValue()));
    if (!isTriggered || tip.AlreadyReadFlag) {
        return false;
    }
    // Offline, a first-time tip gives way to an error dialog and stays unread, so the next visit
    // tries it again. Chapter tips skip this check.
    if (type == FirstTime && !Reachability::IsReachable) {
        QuorDialogUtility::ShowErrorDialog();
        return false;
    }
    // The tip counts as read from here on, before its dialog is opened by TipsDisp.
    tip.AlreadyReadFlag = true;
    TriggerTipsDialogData::Put(tip);
    return true;
}

void FooterModel::ButtonFook(const MasterData::TriggerHelp& triggerHelp, TriggerTipsData triggerTipsData) {
    if (triggerTipsData.AlreadyReadFlag) {
        return;
    }
    for (const auto& button : GetComponentsInChildren<Kestrel::DialogButton>()) {
        // The trigger value is the name of the button's node. First() limits the tip to one click,
        // and the handler holds its own copy of the tip because it runs after this call has
        // returned.
        if (button->GetNode()->Name == triggerHelp.TriggerValue()) {
            button->GetComponent<Button>()->OnClick().First().Subscribe(
                this, [triggerHelp] { QuorDialogUtility::ShowTipsDialog(std::vector{triggerHelp}); });
        }
    }
}

Task<> FooterModel::DisplayTipsInOrder(std::vector<std::function<Task<>()>> tipsDialogList) {
    // The list is taken by value, so its functions stay alive while the coroutine waits between
    // dialogs.
    for (const auto& showTips : tipsDialogList) {
        co_await showTips();
    }
}

} // namespace Quor
