#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/date_time.h"
#include "protocol/local_app_const.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/presents.h"

#include <functional>

namespace Quor {

class BalloonTipView;
class Button;
class CharaIconView;
class EventBannerView;
class Image;
class ProductIconView;
class ScrollView;
class Text;
struct VoteSchedule;

struct TurnInDialogParameter : DialogParameterBase {
    /// Empty for the exchange of the agent gacha.
    MasterData::EventManagement EventManagement;
    Shared<Models::GetShopListResponse> ShopListResponse;
    std::function<Task<bool>(Shared<Models::ShopPack> pack, int count, std::string receipt, std::string signature)>
        PurchaseAPI;
    std::function<Task<bool>(int presentId, int count)> PresentApi;
    std::function<Task<int>()> GetHomeInfo;
    LocalAppConst::EventType EventType = LocalAppConst::EventType::Default;
};

/// One side of a vote: its agent, its votes and its offer.
class VoteSideView final : public Component {
public:
    VoteSideView();

    MasterData::Present Present;
    Ref<CharaIconView> CharaIcon;
    Ref<Text> CharaNameText;
    Ref<Text> RateText;
    Ref<Text> UserCountText;
    Ref<ProductIconView> VoteItem;

private:
    FIELDS(CharaIcon, CharaNameText, RateText, UserCountText, VoteItem)
};

/// Where tokens are exchanged or cast as votes, through the calls that its opener lends it.
class TurnInDialogView final : public QuorDialogViewBase<TurnInDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/events/turn_in_dialog";

    TurnInDialogView();

private:
    using Pack = Shared<Models::ShopPack>;

    /// What the player has confirmed, and has been granted.
    struct Deal {
        int Count = 0;
        std::string PayItemName;
        std::string ItemName;
    };

    // The frame and the exchange: turn_in_dialog.cpp.
    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    Task<> OnOpen() override;

    bool IsVote() const { return _param->EventType == LocalAppConst::EventType::VoteEvent; }
    Shared<Models::Shop> FindShop(LocalAppConst::ShopType type) const;
    std::vector<Pack> OffersOf(const Shared<Models::Shop>& shop) const;
    void SetExchangeEvent(LocalAppConst::ShopType shopType);
    void CreateExchangeIcon(const Shared<Models::Shop>& shop);
    /// `side` is empty in an exchange.
    void ShowOffer(Ref<ProductIconView> icon, Pack pack, Ref<VoteSideView> side);
    void SetSharedUI();
    void SetTimeText();
    /// Shows the banner of the event beside, and leaves the offers as they are.
    void ChangeBanner(bool isLeft);
    void OnClickTipsButton() const;
    void OnClickLongTapIcon(int itemId, Vector3 position) const;

    Task<> ShowExchangeConfirm(Pack pack, Ref<VoteSideView> side);
    Task<std::optional<Deal>> Negotiate(Pack pack, Ref<VoteSideView> side);
    void ShowChanges();
    Task<> ShowGetItemDialog(Pack pack, Deal deal, Ref<VoteSideView> side) const;

    // The vote: turn_in_dialog_vote.cpp.
    void SetVoteEvent();
    void SetVoteSide(Ref<VoteSideView> side, const MasterData::Present& present, Pack offer);
    void ShowVotes();
    void SetRateBar(float rate);
    void SetUserVoteCount();
    void SetVoteUpDateTimeText();
    VoteSchedule Schedule() const;
    void EventBind();
    Task<> RefreshVotes();
    void SayOpeningLine();
    void ShowVoteTips(Ref<VoteSideView> side, LocalAppConst::VeyraDialogue dialogue);

    Ref<Text> _titleText;
    Ref<Node> _eventBannerArea;
    Ref<EventBannerView> _banner;
    Ref<Image> _shopBanner;
    Ref<Node> _eventTimeArea;
    Ref<Text> _eventTimeText;
    Ref<Node> _tokenParentObject;
    Ref<Image> _tokenImage;
    Ref<Text> _tokenCount;
    Ref<Node> _switchingArrowArea;
    Ref<Button> _selectLeftButton;
    Ref<Button> _selectRightButton;
    Ref<Button> _tipsButton;
    Ref<BalloonTipView> _balloonTipView;
    Ref<Node> _exchangeContent;
    Ref<ScrollView> _exchangeScrollRect;
    Ref<Node> _exchangeItemParent;
    Ref<ProductIconView> _exchangeItemOrigin;
    Ref<Node> _voteContent;
    Ref<VoteSideView> _leftSide;
    Ref<VoteSideView> _rightSide;
    Ref<Text> _voteUpdateTimeText;
    Ref<Image> _voteBarBodyLeft;
    FIELDS(_titleText, _eventBannerArea, _banner, _shopBanner, _eventTimeArea, _eventTimeText, _tokenParentObject,
           _tokenImage, _tokenCount, _switchingArrowArea, _selectLeftButton, _selectRightButton, _tipsButton,
           _balloonTipView, _exchangeContent, _exchangeScrollRect, _exchangeItemParent, _exchangeItemOrigin,
           _voteContent, _leftSide, _rightSide, _voteUpdateTimeText, _voteBarBodyLeft)

    std::vector<Ref<ProductIconView>> _exchangeIctemList;
    /// The events whose banners the arrows turn to.
    std::vector<int> _eventManagementID;
    int _viewIndex = 0;
    int _payId = 0;
    /// A confirmation is open, and no new totals are fetched meanwhile.
    bool _isApi = false;
    float _rightVoteRate = 0.5F;
};

} // namespace Quor
