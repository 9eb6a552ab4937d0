/*
 * Draws a points gauge with boxes along it and sorts the taps on those boxes. Show pairs boxes
 * with entries by index, and each box derives its look from its entry's state. A tap on a
 * claimable box is just announced through OnClickClaimable; claiming is left to the subscriber,
 * which can ask GetAchivementList for the entries and play OpenClaimable. Both work from the
 * entries the boxes hold at that moment, so call them before Show replaces those entries with
 * received ones.
 */
#include "outgame/achievements/achievement_gauge_view.h"

#include "engine/animation/animator.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "protocol/models/achievement.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(AchievementBoxView);
REGISTER_COMPONENT(AchievementGaugeView);

using namespace UserAchievements;

namespace {

constexpr std::string_view RestingState = "rest";
constexpr std::string_view ClaimableState = "achieve_icon_box";
constexpr std::string_view OpeningState = "achieve_icon_box_open";

} // namespace

void AchievementBoxView::Show(Mission entry) {
    _entry = entry;
    const bool isClaimable = entry && IsClaimable(entry);
    const bool isReceived = entry && IsReceived(entry);
    _treasure->SetSprite(isReceived ? _openSprite : _closeSprite);
    _animator->Play(isClaimable ? ClaimableState : RestingState, 0);
    _shine->SetActive(isClaimable);
    _reachedMark->SetActive(isClaimable || isReceived);
    _countText->SetText(entry ? std::to_string(RowOf(entry).TargetValueA()) : "");
    // A box not yet reached stays tappable so that its balloon can show the reward; a received one
    // does not.
    BoxButton->Interactable = entry && !isReceived;
}

Task<> AchievementBoxView::Open() {
    _animator->Play(OpeningState, 0);
    // The first condition ends the wait when something else, such as Show, switches the animator
    // to another state; the opening's time might then never reach 1.
    co_await WaitUntil([this] { return !_animator->IsInState(OpeningState) || _animator->NormalizedTime() >= 1; });
    _treasure->SetSprite(_openSprite);
}

void AchievementGaugeView::OnCreate() {
    for (const Ref<AchievementBoxView>& box : _pointContentList) {
        // The box is captured by value, as the loop's reference does not outlive this function.
        box->BoxButton->OnClick().Subscribe(this, [this, box] { OnClickBox(*box); });
    }
}

void AchievementGaugeView::Show(Missions entries, int points, float fill) {
    for (std::size_t index = 0; index < _pointContentList.size(); ++index) {
        // Boxes beyond the entries are cleared: with 5 boxes and 3 entries the last two get null.
        // Entries beyond the boxes are not shown.
        _pointContentList[index]->Show(index < entries.size() ? entries[index] : nullptr);
    }
    _totalGaugeBody->SetFillAmount(fill);
    _nowProgressText->SetText(std::to_string(points));
}

void AchievementGaugeView::OnClickBox(const AchievementBoxView& box) {
    if (IsClaimable(box.Entry())) {
        OnClickClaimable.Send();
    } else {
        RewardBalloon::ShowRewards(*_balloonTip, RowOf(box.Entry()), box.BoxButton->GetNode()->Position(), box.Tail,
                                   /*isBottom=*/true);
    }
}

std::vector<Ref<AchievementBoxView>> AchievementGaugeView::ClaimableBoxes() const {
    // A copy, so that the erasing below leaves the gauge's own list whole.
    auto boxes = _pointContentList;
    std::erase_if(boxes, [](const auto& box) { return !box->Entry() || !IsClaimable(box->Entry()); });
    return boxes;
}

Missions AchievementGaugeView::GetAchivementList() const {
    Missions entries;
    for (const Ref<AchievementBoxView>& box : ClaimableBoxes()) {
        entries.push_back(box->Entry());
    }
    return entries;
}

Task<> AchievementGaugeView::OpenClaimable() {
    // Played once here and not in Open, so several boxes opening together make one sound.
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeEquipment03);
    std::vector<Task<>> openings;
    for (const Ref<AchievementBoxView>& box : ClaimableBoxes()) {
        openings.push_back(box->Open());
    }
    return WhenAll(std::move(openings));
}

} // namespace Quor
