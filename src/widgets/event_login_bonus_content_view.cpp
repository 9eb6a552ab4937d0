#include "widgets/event_login_bonus_content_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/reward_columns.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(EventLoginBonusContentView);

namespace {

using Tail = BalloonTipView::TailPosition;

constexpr Vector2 RewardTipOffset{0, -150};
constexpr float StampStartScale = 2.5F;
constexpr float StampSeconds = 0.25F;

} // namespace

EventLoginBonusContentView::EventLoginBonusContentView() = default;

Ref<EventLoginBonusContentView> EventLoginBonusContentView::CloneEventLoginPanel(Ref<Node> parent) {
    const auto panel = Clone(Ref<EventLoginBonusContentView>(this), parent);
    panel->GetNode()->SetActive(true);
    return panel;
}

void EventLoginBonusContentView::SetDate(const MasterData::EventLoginBonusReward& reward, const std::string& name,
                                         bool isGet, bool next) {
    EventLoginBonusesRewardId = reward.Id();
    GetNode()->Name = Format("eventDay{0}", reward.Days());
    const auto gifts = RewardColumns(reward);
    for (std::size_t index = 0; index < gifts.size(); ++index) {
        AddIcon(gifts[index], index + 1 == gifts.size() ? Tail::Right : index == 0 ? Tail::Left : Tail::Center);
    }
    _headerText->SetText(TextManager::Get(name) + TextManager::Format("loginbonus_day_title", reward.Days()));
    _getStanpObject->SetActive(isGet);
    _nextObject->SetActive(next);
}

void EventLoginBonusContentView::AddIcon(const Shared<Models::ItemObject>& gift, Tail tail) {
    const MasterData::Item item = MasterUtility::GetItem(gift->ItemId);
    const auto offer = [&](Ref<Node> icon, const Stream<>& clicks) {
        icon->SetActive(true);
        clicks.Subscribe(this, [this, icon, item, tail] {
            _balloonTip->Show(ItemExtensions::GetTip(item.Id()), icon->Position(), RewardTipOffset, tail);
        });
        ItemObjectList.push_back(gift);
    };
    if (item.Category() != LocalAppConst::ItemCategory::EquipmentId) {
        const Ref<ItemIconView> icon = Clone(_itemIconOrigin, _itemIconParent);
        icon->RefreshIcon(gift->ItemId, gift->ItemCount);
        offer(icon->GetNode(), icon->OnClickItemIconButton());
    } else if (const MasterData::Equipment equipment = MasterUtility::GetEquipment(gift->ItemId); equipment.IsValid()) {
        const Ref<EquipIconView> icon = Clone(_equipIconOrigin, _itemIconParent);
        icon->RefreshIcon(item, equipment, /*level=*/1, /*isViewStar=*/true, /*isViewMaxLevel=*/false,
                          /*isShowLevel=*/true, /*itemCount=*/0, /*useItemIcon=*/false,
                          static_cast<LocalAppConst::AttributeType>(gift->ItemAttribute));
        offer(icon->GetNode(), icon->OnClickEquipIconButton());
    }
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

Task<> EventLoginBonusContentView::Stamp(Ref<Node> mark) {
    mark->SetActive(true);
    mark->SetLocalScale(Vector3::One * StampStartScale);
    Tweens::Scale(this, mark, 1, StampSeconds);
    co_await Delay(DelayEffet);
}

} // namespace Quor
