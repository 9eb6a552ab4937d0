#pragma once

#include "engine/engine.h"
#include "engine/math/color.h"
#include "framework/core/initialization_guard.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class CanvasGroup;
class CharacterTextureView;
class ElementEffectivenessView;
class Image;
class SeasonGaugeView;
class Text;

namespace MasterData {
class Chapter;
}

/// The home tab: the chosen chapter, the party, and the buttons that lead everywhere else.
class HomeView final : public Kestrel::ViewBase<> {
public:
    /// The tutorials that point at a button of this tab, by their ids in the user's record.
    enum TriggerTutorial { TimeBonusTutorial = 1, AchievementTutorial };

    void Initialize();

    void ShowChapter(const MasterData::Chapter& chapter);
    void ShowMode(bool isHardMode);
    void SetModeSelectButtonLock(bool isLock) { _modeSelectLockRoot->SetActive(isLock); }

    /// Loads the party's figures, once the pager has come to rest.
    Task<> SetDeckUI(bool isShowEffect);
    void ShowCharacterView();
    void HideCharacterView();
    void StartMoveScroll() { _isMoving = true; }
    void FinishMoveScroll() { _isMoving = false; }

    void SetBadgeMail(bool isBadge) { _mailNoticeObject->SetActive(isBadge); }
    void SetBadgeDailyPack(bool isBadge) { _dailypackNoticeObject->SetActive(isBadge); }
    void SetBadgeSeason(bool isBadge) { _seasonNoticeObject->SetActive(isBadge); }
    void SetBadgeAchieve(bool isBadge) { _achieveNoticeObject->SetActive(isBadge); }
    void SetBadgeNews(bool isBadge) { _newsNoticeObject->SetActive(isBadge); }
    void SetBadgeTimeBonus(int badgeType);
    void SetPurchaseBonus(bool isActive);
    void SetBeginnerAchievementIcon(bool isActive);
    void SetEventShopButton(bool isActive);
    void SetPurchaseMask(bool isActive) { _purchaseMaskObject->SetActive(isActive); }

    /// Shows the button of the lasting effects while a pass, an event's buff or a campaign is in force.
    void SetConstantSkill();
    /// Asks for `SetConstantSkill`.
    Subject<> BonusIconEvent;

    /// With true these mask the screen but for one button, until the server has noted the tutorial. False unmasks it.
    Task<> PlayTimeBonusTutorial(bool isActive);
    /// Gives whether it ran.
    Task<bool> AchivementTutorial(bool isActive);
    static bool IsTutorialDone(TriggerTutorial tutorial);

    Ref<Button> StartButton;
    Ref<Button> SelectChapterButton;
    Ref<Button> ModeSelectButton;
    Ref<Button> DailypackButton;
    Ref<Button> AchievementButton;
    Ref<Button> BeginnerAchievementButton;
    Ref<Button> MenuButton;
    Ref<Button> MailButton;
    Ref<Button> NewsButton;
    Ref<Button> TimeBonusButton;
    Ref<Button> DeckButton;
    Ref<Button> SeasonMerit;
    Ref<Button> EventShopButton;
    Ref<Button> PurchaseBonusCampaignButton;
    Ref<SeasonGaugeView> Season;

    /// The copies of two buttons that lie over the tutorial's mask. The first is empty while the time bonus is locked.
    Ref<Button> CloneButton;
    Ref<Button> AchievementCloneButton;

private:
    Ref<Button> CopyOverMask(Ref<Button> original);
    Task<> PointAt(Ref<Button> original, Ref<Button> copy, TriggerTutorial tutorial, std::string message);
    void StopPointing(Ref<Button> copy);

    Ref<Text> _homeChapterTitleText;
    Ref<Image> _chapterImage;
    Ref<Image> _backgroundChapterImage;
    Ref<Text> _actionPointText;
    Ref<Node> _campaignTextObject;
    Ref<ElementEffectivenessView> _elementView;
    Ref<CharacterTextureView> _characterTexture1;
    Ref<CharacterTextureView> _characterTexture2;

    Ref<Text> _modeSelectButtonText;
    Ref<Image> _modeSelectButtonImage;
    Ref<Node> _modeSelectLockRoot;
    Ref<CanvasGroup> _normalModeHomeBg;
    Ref<CanvasGroup> _hardModeHomeBg;
    std::vector<Ref<Image>> _lineList;
    Color _normalLineColor;
    Color _hardLineColor;
    std::string _normalModeButtonSprite;
    std::string _hardModeButtonSprite;

    Ref<Node> _dailypackNoticeObject;
    Ref<Node> _achieveNoticeObject;
    Ref<Node> _mailNoticeObject;
    Ref<Node> _newsNoticeObject;
    Ref<Node> _timeBonusNoticeObject;
    Ref<Node> _seasonNoticeObject;
    Ref<Node> _tutorialMask;
    Ref<Text> _messageBox;
    Ref<Node> _purchaseMaskObject;
    FIELDS(StartButton, SelectChapterButton, ModeSelectButton, DailypackButton, AchievementButton,
           BeginnerAchievementButton, MenuButton, MailButton, NewsButton, TimeBonusButton, DeckButton, SeasonMerit,
           EventShopButton, PurchaseBonusCampaignButton, Season, _homeChapterTitleText, _chapterImage,
           _backgroundChapterImage, _actionPointText, _campaignTextObject, _elementView, _characterTexture1,
           _characterTexture2, _modeSelectButtonText, _modeSelectButtonImage, _modeSelectLockRoot, _normalModeHomeBg,
           _hardModeHomeBg, _lineList, _normalLineColor, _hardLineColor, _normalModeButtonSprite, _hardModeButtonSprite,
           _dailypackNoticeObject, _achieveNoticeObject, _mailNoticeObject, _newsNoticeObject, _timeBonusNoticeObject,
           _seasonNoticeObject, _tutorialMask, _messageBox, _purchaseMaskObject)

    InitializationGuard _initializing;
    bool _isMoving = false;
    /// The pictures are loaded again only when the chapter changes, not its cost.
    int _picturedChapterId = 0;
};

} // namespace Quor
