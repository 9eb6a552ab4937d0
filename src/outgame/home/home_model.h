#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "protocol/schema/chapters.h"

namespace Quor {

class AchievementListDialogView;
class DailyPackDialogView;
class NewsBoard;
struct BuffPanel;
struct EventContent;
struct DeckDialogParameter;
struct DailyPackContent;
struct TakeoverCode;

namespace LocalAppConst {
enum class TriggerHelpScene;
}

/// The home tab's chosen chapter, and the hub of the out-game's dialogs and server calls. Each family of routes has a
/// source file of its own.
class HomeModel final : public NetworkModelBase {
public:
    /// Told each gain of season points, and the points before it.
    using SeasonGaugeAction = std::function<void(int addPoint, int currentPoint)>;

    void Initialize() override;
    static void TransitionTitle();

    /// Fetches the badges again once no other call is under way.
    Task<> GetHomeInfo();
    Task<int> RequestGetHomeInfo();

    // The chosen chapter: home_model_chapters.cpp.
    bool IsHard() const { return _isHard; }
    const MasterData::Chapter& SelectedChapter() const { return _chapterMaster; }
    void SetSeleceMode(bool isHard);
    /// At the tab's set-up the player's progress decides; after a change of mode, that mode's last pick.
    void SetSelectChapterId(bool isInitialize);
    /// Opens the chapter selection on that chapter, or on the chosen one.
    Task<> SelectChapter(int chapterId = 0);
    /// When hard mode is not open yet, it first shows why.
    Task<bool> IsHardChapterRelease();
    void StartBattle() const;

    // Lasting effects and tips: home_model_notices.cpp.
    static Task<> ShowConstantSkil();
    static std::vector<BuffPanel> SetEventSkill();
    static std::vector<BuffPanel> SetCampagin();
    static std::vector<BuffPanel> SetConstBuff();
    static std::string SeasonRemainingTime();
    static Task<bool> IslivingEvent();
    /// Gives the result code.
    Task<int> RequestSetTriggerTutorial(int triggerTutorialId);
    /// Shows, once, the home tips that are hooked to a button of that name.
    static void TipsDisp(std::string_view buttonName);
    static void ShowTips(LocalAppConst::TriggerHelpScene scene, std::function<void()> shopCallBack,
                         std::function<void()> equipCallBack, std::function<void()> eventCallBack,
                         std::function<void()> isShowedTips);
    static void ShowTriggerTips(LocalAppConst::TriggerHelpScene scene);

    // The party: home_model_party.cpp.
    Task<> ShowDeckDialog();
    /// Saves a changed party. False when the dialog has to stay open.
    Task<bool> OnCloseDeckDialog(Shared<DeckDialogParameter> deck);
    Task<bool> RequestSetUserParty(Shared<DeckDialogParameter> deck);

    // The menu and the news: home_model_menu.cpp.
    Task<> ShowMenuDialog();
    Task<> SetUpWatchedNewsDataAsync();
    /// Once that has been started.
    Ref<NewsBoard> News() const { return _news; }

    // More tries at an event quest: home_model_events.cpp. The last gives 0 or the result code.
    Task<bool> EventCountRecovery(Shared<EventContent> eventContent);
    Task<bool> ADShowRecoverEventChallengeCount(int eventId);
    Task<bool> ItemRecoverEventChallengeCount(Shared<EventContent> eventContent);
    Task<int> EventRecoverEventChallengeCount(int eventId, bool useAd, bool isSkipAd);

    // Take-over and outside accounts: home_model_account.cpp.
    Task<> ShowAccountDialog();
    Task<bool> ConnectExtAccount(int authType, std::string idTocken);
    Task<bool> RequestDisconnectExtAccount(int authType);
    Task<bool> RequestConnectExtAccountList();
    Task<int> RequestTakeoverPassword(std::string password);
    Task<TakeoverCode> RequestTakeoverCode();

    // The shop tab and the daily packs: home_model_shop.cpp.
    static void TransitionShop();
    /// Moves the pager itself, not by way of the footer.
    static void TransitionCrystalShop();
    static void EventShopButton();
    static void TransitionSystemVoiceShop();
    Task<> ShowDailyPack();
    /// Takes a daily pack that costs no money, and shows what it held.
    Task<bool> PurchaseItem(DailyPackContent dailyPackContent, bool isSkipAd);

    // The season: home_model_season.cpp.
    void InitializeSeasonPoint();
    Task<> ShowSeasonDialog(std::function<void()> callBack);
    Task<bool> RequestGetSeasonData();
    Task<bool> RequestReceiveSeasonBonus(int rewardId, int receiveTarget);
    Task<bool> RequestUnlockSeasonStep();
    /// True when the pass was bought.
    Task<bool> ShowPurchaseBattlePassDialog();
    Task<bool> RequestPurchaseBattlePass();

    // The other bonuses: home_model_bonuses.cpp.
    Task<> ShowPurchaseBonusCampaignDialog();
    Task<> ShowTimeBonusDialog(bool isShowTips);
    Task<> ShowLoginBonusDialog(bool isHomeTransition);

    // Mail, and the pages that open by themselves: home_model_mail.cpp.
    Task<> ShowMailDialog();
    Task<bool> GetMailList(bool isHistory);
    /// Shows those of the news and mails that this device has not shown yet, at most once in an interval.
    Task<> OfferWallEvent(SharedList<int> newsIds, SharedList<int> mailIds);

    // Missions: home_model_achievements.cpp.
    /// With `isFirst` it opens on the stamp card.
    Task<> ShowAchievement(SeasonGaugeAction onSeasonRewardGaugeAction, bool isFirst);
    Task<bool> GetAchievementList();
    Task<> RenewAchievements(Ref<AchievementListDialogView> dialog);
    Task<bool> RequestGetReward(SharedList<Shared<Models::UserAchievement>> userAchievements, bool isSkipDialog);
    bool IsShowLoginBeginnerAchievement(DateTime now) const;

    Task<> ShowSettings();
    Task<> ShowComicDialog();
    Task<> ShowStoryDialog();
    /// For developers: plays the test script.
    static Task<> ShowTestAdvDialog();

    // What the routes tell the tab.
    /// The chosen chapter, or what it costs, has changed.
    Subject<> OnChangeChapter;
    Subject<> OnChangeDeck;
    Subject<> OnOpenScenario;
    Subject<> OnCloseScenario;
    /// False while a dialog covers the party's figures.
    Subject<bool> IsShowCharaAction;
    Subject<> CheckPossibleEquipSynthesis;
    Subject<> SeasonpassAction;
    Subject<> GradeUpAction;
    Subject<> ChangeCharaAction;
    Subject<> SynthesizeAction;
    Subject<> GoldShopAction;

private:
    /// Shows the list, and gives the ids of those that were read.
    Task<std::vector<int>> ReadComics();
    Task<> RequestViweComic(int comicId);

    void Update() override;

    const char* ChapterKey() const;
    int ChapterReached() const;
    void AdoptChapter(int chapterId);

    Task<bool> GetDailyPackList();
    Task<> RefreshDailyPackList(Ref<DailyPackDialogView> dialog);

    Task<bool> ConfirmMail(SharedList<Shared<Models::MailObject>> mails);
    Task<> MailOfferWall(int mailId);

    void TransitionChallenge(const Shared<Models::UserAchievement>& userAchievement);
    void JumpOnHome(int subTarget);
    void JumpOnEquipment(int subTarget);

    InitializationGuard _initializing;
    Task<> _homeRefresh;
    MasterData::Chapter _chapterMaster;
    bool _isHard = false;
    /// What the season gauge shows. Daily points raise it before the server's count is fetched again.
    int _seasonPoint = 0;
    Owned<NewsBoard> _news;
};

} // namespace Quor
