/*
 * Runs the vote side of the dialog. SetVoteEvent pairs two sides with two shop offers, draws the
 * current split and then subscribes to the clock. When a refresh falls due, RefreshVotes asks the
 * opener for new home data, and ShowVotes redraws from HomeDataStore, which holds both the totals
 * and the player's own counts. The last share drawn stays in _rightVoteRate and decides the mood
 * of the agents' lines, so until ShowVotes has run they speak as at an even split.
 */
#include "outgame/events/turn_in_dialog.h"

#include "engine/loop/random.h"
#include "engine/reactive/streams.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/shops.h"
#include "outgame/events/vote_rules.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "protocol/models/home.h"
#include "protocol/models/shop.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/terms.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/product_icon_view.h"

namespace Quor {

using LocalAppConst::VeyraDialogue;

REGISTER_COMPONENT(VoteSideView);

namespace {

constexpr int Percent = 100;
constexpr Vector2 CharaIconTips{0, 200};

// Matches on the side's present id, so the side must have its Present first. The result is empty
// when the list has no record for it.
template <class Record>
Shared<Record> RecordOf(const RecordList<Record>& records, const VoteSideView& side) {
    return records.Find([&](const Shared<Record>& record) { return record->PresentId == side.Present.Id(); });
}

// The enum value is the index into the four quotes, so its order has to follow theirs. A value
// outside them makes at() throw, which is why ShowVoteTips replaces None before it calls this.
std::string GetDialogue(const MasterData::Present& present, VeyraDialogue dialogue) {
    const std::array keys{present.VeyraQuote1(), present.VeyraQuote2(), present.VeyraQuote3(), present.VeyraQuote4()};
    return TextManager::Get(keys.at(static_cast<int>(dialogue)));
}

} // namespace

VoteSideView::VoteSideView() = default;

void TurnInDialogView::SetVoteEvent() {
    _titleText->SetText(TextManager::Get("VoteDialogTitleText"));
    const Shared<Models::Shop> shop = FindShop(LocalAppConst::ShopType::VoteShop);
    const std::vector<MasterData::Present> sides = MasterUtility::GetPresetns(shop ? shop->Id : 0);
    const std::vector<Pack> offers = OffersOf(shop);
    // Sides and offers are paired by position, so fewer than two of either leaves nothing to vote
    // on. Returning here also skips the clock subscriptions, which read the left side's Present.
    if (sides.size() < 2 || offers.size() < 2) {
        _voteContent->SetActive(false);
        return;
    }
    SetVoteSide(_leftSide, sides[0], offers[0]);
    SetVoteSide(_rightSide, sides[1], offers[1]);
    ShowVotes();
    EventBind();
}

void TurnInDialogView::SetVoteSide(Ref<VoteSideView> side, const MasterData::Present& present, Pack offer) {
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(present.VeyraId());
    side->Present = present;
    side->CharaNameText->SetText(VeyraExtensions::GetName(veyra));
    // None leaves the mood open until the tap, so the line follows the share at that moment and
    // not the one at setup.
    side->CharaIcon->RefreshIcon(veyra, [this, side] { ShowVoteTips(side, VeyraDialogue::None); });
    ShowOffer(side->VoteItem, offer, side);
}

void TurnInDialogView::ShowVotes() {
    const auto& totals = GetDataStore<HomeDataStore>()->ItemPresentCountInfos;
    const auto left = RecordOf(totals, *_leftSide);
    const auto right = RecordOf(totals, *_rightSide);
    // A record for only one side gives no usable share, so the bar then stands at the even 0.5
    // that GetVoteRate returns for no votes.
    SetRateBar(left && right ? GetVoteRate(left->Count, right->Count) : GetVoteRate(0, 0));
    SetUserVoteCount();
    SetVoteUpDateTimeText();
}

void TurnInDialogView::SetVoteUpDateTimeText() {
    _voteUpdateTimeText->SetText(Schedule().TextAt(ServerClock().Now()));
}

void TurnInDialogView::SetRateBar(float rate) {
    _rightVoteRate = rate;
    const int percent = static_cast<int>(rate * Percent);
    // The left figure is what the right one leaves of 100, so the two add up: a rate of 0.75 shows
    // 25 and 75, and fills the left bar to 0.25.
    _leftSide->RateText->SetText(TextManager::Format("download_size_percent", Percent - percent));
    _rightSide->RateText->SetText(TextManager::Format("download_size_percent", percent));
    _voteBarBodyLeft->SetFillAmount(1 - rate);
}

void TurnInDialogView::SetUserVoteCount() {
    for (const Ref<VoteSideView>& side : {_leftSide, _rightSide}) {
        const auto own = RecordOf(GetDataStore<HomeDataStore>()->UserItemPresentCountInfos, *side);
        side->UserCountText->SetText(std::to_string(own ? own->Count : 0));
    }
}

// The left side's present sets the cycle for both sides, so SetVoteSide must have filled it before
// this is called.
VoteSchedule TurnInDialogView::Schedule() const {
    return {.CycleStart = MasterUtility::DataEndTime(_leftSide->Present.CycleStartAt()).TimeOfDay(),
            .Cycle = TimeSpan::FromMinutes(_leftSide->Present.ContingCycle()),
            .EndAt = MasterUtility::DataEndTime(_param->EventManagement.EndAt())};
}

void TurnInDialogView::EventBind() {
    const VoteSchedule schedule = Schedule();
    const ServerDateTime clock = ServerClock();
    _whileOpen += Streams::ValueChanges([clock] { return clock.Now().Second(); }).Subscribe(this, [this] {
        SetVoteUpDateTimeText();
        SetTimeText();
    });

    // UntilRefresh reaches zero for one second and then counts towards the next refresh, so this
    // turns true and soon false again. An ended vote has no remaining time and is never due.
    const auto isDue = [=] {
        const std::optional<TimeSpan> remaining = schedule.UntilRefresh(clock.Now());
        return remaining && *remaining <= TimeSpan();
    };
    _whileOpen += Streams::ValueChanges(isDue).Subscribe(this, [this](bool hasComeDue) {
        if (hasComeDue) {
            RefreshVotes();
        }
    });
}

Task<> TurnInDialogView::RefreshVotes() {
    // Waits while a confirmation is open, so the totals don't change under it. Without GetHomeInfo
    // the stored figures are simply drawn again.
    co_await WaitUntil([this] { return !_isApi; });
    if (_param->GetHomeInfo) {
        co_await _param->GetHomeInfo();
    }
    ShowVotes();
}

// One draw decides for both sides, so at most one speaks. With a chance of 30, a draw under 30
// picks the left, one over 70 the right, and 30 to 70 neither.
void TurnInDialogView::SayOpeningLine() {
    const int chance = QuorIntExtensions::ThousandthToPercentage(MasterUtility::GetConstInt("veyra_dialogue_rate"));
    const int draw = Random::Cosmetic().Range(0, Percent);
    if (draw < chance) {
        ShowVoteTips(_leftSide, VeyraDialogue::None);
    } else if (draw > Percent - chance) {
        ShowVoteTips(_rightSide, VeyraDialogue::None);
    }
}

void TurnInDialogView::ShowVoteTips(Ref<VoteSideView> side, VeyraDialogue dialogue) {
    if (dialogue == VeyraDialogue::None) {
        const float threshold = MasterUtility::GetConstRate("veyra_dialogue_threshold");
        dialogue = GetVoteMood(side == _leftSide, _rightVoteRate, threshold);
    }
    _balloonTipView->Show(GetDialogue(side->Present, dialogue), side->CharaIcon->GetNode()->Position(), CharaIconTips,
                          BalloonTipView::TailPosition::Center, /*isBottom=*/true);
}

} // namespace Quor
