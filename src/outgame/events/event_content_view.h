#pragma once

#include "app/network/renewal_pause.h"
#include "base/date_time.h"
#include "engine/engine.h"
#include "outgame/events/event_apis.h"
#include "protocol/schema/event_managements.h"

namespace Quor {

class BalloonTipView;
class Button;
class ElementEffectivenessView;
class Image;
class ItemIconView;
class ScrollView;
class Sprite;
class Text;
struct EventContent;

/// One event quest's panel. The list reuses it for other quests, so each drawing sets everything that it shows.
class EventContentView final : public Component {
public:
    void Initialize(Ref<BalloonTipView> balloonTip, EventApis apis);
    /// Shows the quest, unless it is a secret one that is still locked. Chooses a level if the record has none.
    void SetData(Shared<EventContent> eventContent);
    /// Shows the quest of an ended event, with nothing to press but its box gacha, until that closes too.
    void SetEventMasterContent(Shared<EventContent> eventContent, DateTime gachaEndAt);
    /// Hides it and stops its count-down.
    void Retire();

    void SetLevelEventData(int level);
    /// Draws the tries and the price of a play again.
    void PlayButtonTextUpdate();
    /// Prices the play in an item.
    void SetItemPrayButton(int itemId, int count);
    /// Draws again what follows from the items that the player holds.
    void UpdateHoldings();
    Task<> ShowBoxGachaEvent();

    const Shared<EventContent>& Content() const { return _content; }
    bool IsEventLocked() const;
    /// The empty row unless this panel is the one that leads to its event's feature.
    const MasterData::EventManagement& EventManagement() const { return _eventManagement; }
    bool GetEndBanner() const { return _endEventPanel; }
    Vector3 LevelButtonPosition() const;

    Stream<> OnClickPlayButton() const;
    Stream<> OnClickSelectLevelButton() const;
    Stream<> OnClickLockButton() const;

    /// The quest's start or end has come.
    Subject<> OnEventTimeLimit;

private:
    enum class ChallengeState { Locked, Start, Recovery, Over };

    // The quest and its tries: event_content_view.cpp.
    void ChooseLevel();
    bool HasStarted() const;
    bool IsPlayable() const;
    void ShowLevel();
    ChallengeState GetChallengeState() const;
    void SetChallengeState(ChallengeState state);
    void SetLockData();
    void SetStartEventData();
    void SetChallengeCountRecoveryData();
    void SetChallengeOverData();
    void SetChallengeText(std::string_view titleKey, std::string count);
    void SetPlayPrice(int price, bool canPay);
    void SetEventBanner(const std::string& nameKey, const std::string& descriptionKey, int bannerId);
    void SetUpdateTimeEvent(std::optional<DateTime> end, std::string_view formatKey, bool isOverLimit);

    // What belongs to the chosen level: event_content_view_marks.cpp.
    void SetClearState();
    void SetClearRank();
    void IconInitialize();
    void OnclickItemIcon(int index) const;
    void ShowStageElementIcon();

    // The event's feature: event_content_view_features.cpp.
    void SetEventType(bool isAvailable);
    void SetNotice();
    void SetTokenCount();
    void OnClickEventType();
    void OnClickItemSynthesize();
    Task<> OnClickExchangeEvent() const;
    Task<> OnClickVoteEvent() const;

    Ref<Image> _eventPanel;
    Ref<Text> _titleText;
    Ref<Text> _titleDescription;
    Ref<Text> _eventTimeText;
    Ref<Node> _grayout;
    Ref<Button> _lockButton;

    Ref<Node> _chalengObject;
    Ref<Node> _challengeLimit;
    Ref<Text> _challengeLimitCountTitleText;
    Ref<Text> _challengeLimitText;
    Ref<Text> _openAtTimeText;
    Ref<Button> _playButton;
    Ref<Text> _playText;
    Ref<Image> _staminaIcon;
    Ref<Node> _campaignIcon;

    Ref<Button> _selectLevelButton;
    Ref<Text> _levelSelectText;
    Ref<Node> _perfect;
    Ref<Node> _clear;
    Ref<Node> _new;
    Ref<Button> _rankConditionButton;
    Ref<Image> _clearRankImage;
    Ref<Text> _clearTimetext;
    std::vector<Shared<Sprite>> _clearRankSpriteList;
    std::vector<Ref<ItemIconView>> _itemIconList;
    Ref<ScrollView> _scrollRect;
    Ref<Node> _arrowAreaObject;
    Ref<ElementEffectivenessView> _elementView;

    Ref<Button> _eventTypeButton;
    Ref<Text> _eventTypeText;
    Ref<Node> _noticeObject;
    Ref<Node> _tokenObject;
    Ref<Image> _tokenImage;
    Ref<Text> _tokenText;
    FIELDS(_eventPanel, _titleText, _titleDescription, _eventTimeText, _grayout, _lockButton, _chalengObject,
           _challengeLimit, _challengeLimitCountTitleText, _challengeLimitText, _openAtTimeText, _playButton, _playText,
           _staminaIcon, _campaignIcon, _selectLevelButton, _levelSelectText, _perfect, _clear, _new,
           _rankConditionButton, _clearRankImage, _clearTimetext, _clearRankSpriteList, _itemIconList, _scrollRect,
           _arrowAreaObject, _elementView, _eventTypeButton, _eventTypeText, _noticeObject, _tokenObject, _tokenImage,
           _tokenText)

    Ref<BalloonTipView> _balloonTip;
    EventApis _apis;
    Shared<EventContent> _content;
    MasterData::EventManagement _eventManagement;
    Subscription _countDown;
    RenewalPause _renewalPause;
    bool _endEventPanel = false;
};

} // namespace Quor
