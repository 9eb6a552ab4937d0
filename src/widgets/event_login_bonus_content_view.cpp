/*
 * Presents one day of an event's login bonus. A template panel is cloned for each day, SetDate
 * fills the copy with rewards, header and marks, and the two stamp methods later animate a mark
 * with a sound. SetDate shows marks at once without animation, so it suits days whose state is
 * already settled.
 */
#include "widgets/event_login_bonus_content_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "protocol/models/inventory.h"
#include "protocol/reward_columns.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/icons/reward_icons_view.h"

namespace Quor {

REGISTER_COMPONENT(EventLoginBonusContentView);

namespace {

using Tail = BalloonTipView::TailPosition;

constexpr float RewardTipOffset = -150;
constexpr float StampStartScale = 2.5F;
constexpr float StampSeconds = 0.25F;

} // namespace

EventLoginBonusContentView::EventLoginBonusContentView() = default;

Ref<EventLoginBonusContentView> EventLoginBonusContentView::CloneEventLoginPanel(Ref<Node> parent) {
    // The object itself serves as the template. The copy is activated explicitly, so the template
    // may stay hidden.
    const auto panel = Clone(Ref<EventLoginBonusContentView>(this), parent);
    panel->GetNode()->SetActive(true);
    return panel;
}

void EventLoginBonusContentView::SetDate(const MasterData::EventLoginBonusReward& reward, const std::string& name,
                                         bool isGet, bool next) {
    EventLoginBonusesRewardId = reward.Id();
    GetNode()->Name = Format("eventDay{0}", reward.Days());
    ItemObjectList = RewardColumns(reward);
    _itemIconParent->OpeningOf = [](int index, int count) {
        // The last place is tested first, so a single reward gets Right. Three rewards get Left,
        // Center and Right.
        const Tail tail = index + 1 == count ? Tail::Right : index == 0 ? Tail::Left : Tail::Center;
        return RewardIconsView::Opening{tail, RewardTipOffset};
    };
    _itemIconParent->SetRewards(ItemObjectList);
    // The header is the translated card name followed directly by the day title.
    _headerText->SetText(TextManager::Get(name) + TextManager::Format("loginbonus_day_title", reward.Days()));
    _getStanpObject->SetActive(isGet);
    _nextObject->SetActive(next);
}

void EventLoginBonusContentView::SetPanelImage(const std::string& name) {
    GameManager::BgLoader().GetBackgroundByResourceImages(_panelImage, name);
}

Task<> EventLoginBonusContentView::GetStamp() {
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeAbilityStop);
    return Stamp(_getStanpObject);
}

Task<> EventLoginBonusContentView::NextStamp() {
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::SysSelect);
    return Stamp(_nextObject);
}

// The mark shrinks from 2.5 times its size to 1 in a quarter of a second. That tween is not
// awaited; the task ends after DelayEffet, one second, which leaves the finished mark in view for
// about 0.75 seconds before a caller goes on.
Task<> EventLoginBonusContentView::Stamp(Ref<Node> mark) {
    mark->SetActive(true);
    mark->SetLocalScale(Vector3::One * StampStartScale);
    Tweens::Scale(this, mark, 1, StampSeconds);
    co_await Delay(DelayEffet);
}

} // namespace Quor
