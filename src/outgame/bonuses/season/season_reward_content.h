#pragma once

#include "engine/engine.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/season_rewards.h"
#include "widgets/balloon_tip_view.h"

#include <functional>
#include <string>
#include <vector>

namespace Quor {

class Button;
class Image;

/// A lane, as the target of a receipt; and which lanes of a step have been taken.
enum class SeasonRewardReceiveState { Free, BattlePass, All };

/// Receives one lane of a step. True on success.
using SeasonReceiveCall = std::function<Task<bool>(int seasonRewardId, int receiveTarget)>;

/// One lane of a step: its reward, or a box of several, under a lock, a button or a check mark.
class SeasonRewardObject final : public Component {
public:
    void Refresh(int shopItemGroupKey, bool isTakeable, bool isTaken);
    bool IsReceiveReward() const;
    const std::vector<MasterData::ShopItem>& ItemList() const { return _itemList; }
    Vector3 IconPosition() const { return _iconArea->Position(); }

    Stream<> OnClickRewardButton() const;
    /// On the icon or the box.
    Stream<> OnClickReward() const;

private:
    void ShowReward();

    Ref<Node> _checkMarkObject;
    Ref<Node> _lockMarkObject;
    Ref<Button> _rewardButton;
    Ref<Node> _iconArea;
    Ref<Button> _boxButton;
    Ref<Image> _boxImage;
    Ref<ItemIconView> _itemIcon;
    Ref<EquipIconView> _equipIcon;
    std::string _closeSprite;
    std::string _openSprite;
    FIELDS(_checkMarkObject, _lockMarkObject, _rewardButton, _iconArea, _boxButton, _boxImage, _itemIcon, _equipIcon,
           _closeSprite, _openSprite)

    std::vector<MasterData::ShopItem> _itemList;
};

/// One step of the season, between its paid and its free lane.
class SeasonRewardContentView final : public Kestrel::ViewBase<> {
public:
    /// Once. A row of the list's lower half opens its balloons upwards.
    void InitializeContent(const MasterData::SeasonReward& reward, bool isBottom,
                           SeasonReceiveCall requestReceiveSeasonBonus);
    /// `userSeasonReward` is null while neither lane has been taken.
    void Refresh(const Shared<Models::UserSeasonReward>& userSeasonReward, bool isPurchaseBattlePass,
                 bool canReceiveReward);
    bool IsReceiveReward() const;
    const MasterData::SeasonReward& GetContentRewardData() const { return _reward; }

    Subject<> OnReceiveSeasonBonus;

private:
    Ref<SeasonRewardObject> Lane(bool isPass) const { return isPass ? _paidPanel : _freePanel; }
    Task<> ShowFinishReceiveRewardItemDialog(bool isPass);
    void ShowRewardItem(bool isPass);
    void ShowProgressLevelPoint();

    Ref<SeasonRewardObject> _paidPanel;
    Ref<SeasonRewardObject> _freePanel;
    Ref<Text> _stepText;
    Ref<Node> _reachedObject;
    Ref<BalloonTipView> _balloonTipView;
    Ref<Button> _pointCheckButton;
    FIELDS(_paidPanel, _freePanel, _stepText, _reachedObject, _balloonTipView, _pointCheckButton)

    MasterData::SeasonReward _reward;
    bool _isBottom = false;
    SeasonReceiveCall _requestReceiveSeasonBonus;
};

} // namespace Quor
