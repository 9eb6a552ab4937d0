#pragma once

#include "base/shared_list.h"
#include "engine/async/task.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/trigger_helps.h"
#include "widgets/dialogs/mail_detail_get_dialog_parameter.h"

#include <functional>
#include <string>
#include <vector>

namespace Quor {

struct ReleaseChapterContent;

namespace LocalAppConst {
enum class TriggerHelpScene;
}

/// Opens the dialogs that several features share. Each task finishes when its last dialog has closed.
class QuorDialogUtility {
public:
    using Items = SharedList<Shared<Server::Models::ItemObject>>;
    /// Told false when an agent's special move starts to play, and true when it has ended.
    using OugiCallback = std::function<void(bool)>;

    /// Whether any dialog is on the screen.
    static bool IsOpen();

    /// What the player has received; then any rank-up; then, if asked, the special moves of received agents.
    static Task<> ShowDetailGetDialog(Shared<MailDetailGetDialogParameter> parameter, bool isShowVeyraOugi = false,
                                      OugiCallback callBack = {});
    static Task<> ShowDetailGetDialog(Items items, bool isEquipmentCountText = false, bool isShowVeyraOugi = false,
                                      OugiCallback callBack = {});
    static Task<> ShowDetailGetDialog(Shared<Server::Models::MailObject> mail, OugiCallback callBack = {});
    static Task<> ShowDetailGetDialogTextOnly(std::vector<std::string> texts,
                                              MailDetailGetDialogParameter::DialogTextType type);
    static Task<> ShowVoteDialog(Items items, std::string topMessage, std::string bottomMessage);
    static Task<> ShowExchangeDialog(Items items, std::string topMessage, std::string bottomMessage);
    static Task<> ShowMultiAchivementDialog(std::vector<MailDetailGetDialogParameter::ShowMailDialogContent> list);
    static Task<> ShowVeyraOugi(Shared<MailDetailGetDialogParameter> parameter, OugiCallback callBack = {});

    /// The rank-up dialog if the level changed, and the level-limit dialog at the limit. New slots open behind them.
    static Task<> ShowUserLevelDialog();
    static Task<> ShowBuyFinishDialog(std::string message);

    /// Announces, once, the chapters that the last battles unlocked.
    static Task<> ShowUnLockChapterDialog();
    /// Those of the chapters that are open now, in the order of their announcement.
    static std::vector<MasterData::Chapter> GetChaptersToAnnounce(const std::vector<int>& chapterIds);
    static Task<> ShowChapterReleaseTermsDialog(std::vector<Shared<ReleaseChapterContent>> termsList,
                                                std::string titleText, std::function<void(int)> onClick = {});
    static Task<> ShowRankDialog(MasterData::Chapter chapter);

    /// All of a screen's tips, once on this device and never during the tutorial.
    static void ShowTipsTheFirstTime(LocalAppConst::TriggerHelpScene scene);
    /// A screen's tips: only those already met, unless `isAbsolute`.
    static Task<> ShowTipsDialog(LocalAppConst::TriggerHelpScene scene, bool isAbsolute = false);
    static Task<> ShowTipsDialog(std::vector<MasterData::TriggerHelp> triggerHelpList,
                                 std::function<void()> shopCallBack = {}, std::function<void()> equipCallBack = {},
                                 std::function<void()> eventCallBack = {}, bool isShowRandom = false,
                                 std::function<void()> isShowedTips = {});

    /// Says that the device is offline.
    static Task<> ShowErrorDialog();

private:
    static void RefreshEquipmentTab();
};

} // namespace Quor
