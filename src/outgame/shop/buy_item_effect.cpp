/*
 * Plays a burst of icons that pop up over an offer and fly to a balance. The list view picks
 * random offsets and times, takes an idle icon from its pool or clones a new one, and starts it
 * without waiting for it to finish. IsPlaying is what the two classes share: the icon raises it
 * for the length of its flight, and the pool skips icons that have it set.
 */
#include "outgame/shop/buy_item_effect.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/loop/random.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/layout/rect_transform.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(BuyItemEffect);
REGISTER_COMPONENT(BuyItemEffectListView);

namespace {

/// How far from its middle the icons start, as a share of the offer's size.
constexpr float Scatter = 1.0F / 3;

float Between(float least, float most) {
    return Random::Cosmetic().Range(least, most);
}

} // namespace

void BuyItemEffect::LoadEffectImage(const std::string& iconImage) {
    if (!iconImage.empty()) {
        GameManager::IconLoader().LoadItemIcon(_effectImage, iconImage);
    }
}

Task<> BuyItemEffect::PlayEffect(Ref<RectTransform> destination, Vector3 basePosition, Vector3 randPos,
                                 float scaleMaxTime, float moveMaxTime) {
    // A flying icon is not restarted, and without a destination nothing is shown and IsPlaying
    // stays false.
    if (IsPlaying || !destination) {
        co_return;
    }
    const Ref<Node> icon = GetNode();
    // Raised before the first wait. The list view starts its icons in one loop, and would
    // otherwise pick the same one again for the next.
    IsPlaying = true;
    icon->SetActive(true);
    icon->SetPosition(basePosition);
    // The offset is in the parent's units, so it is added to the local position. It must follow
    // SetPosition, which would overwrite it.
    icon->SetLocalPosition(icon->LocalPosition() + randPos);
    icon->SetLocalScale({});
    co_await Tweens::Scale(this, icon, 1, scaleMaxTime).SetEase(Ease::Linear);
    // The destination's position is read after the pop-up, and the icon does not follow later
    // movement. InBack draws it back a little before it speeds off.
    co_await Tweens::Move(this, icon, destination->GetNode()->Position(), moveMaxTime).SetEase(Ease::InBack);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatCoinGet);
    icon->SetActive(false);
    IsPlaying = false;
}

void BuyItemEffectListView::PlayEffect(Ref<RectTransform> startTransform, const std::string& iconImage) {
    const Vector2 size = startTransform->Size();
    // An offer of 300 by 150 gives a reach of 100 by 50. Icons then start up to 100 to either side
    // and 50 above or below a point that lies 75 above the node's origin.
    const Vector2 reach = size * Scatter;
    const Vector3 topEdge = startTransform->GetNode()->TransformPoint({0, size.y / 2, 0});
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatCoinDrop);
    for (int count = 0; count < _maxGenerateNum; ++count) {
        const Vector3 offset{Between(-reach.x, reach.x), Between(-reach.y, reach.y), 0};
        const float popUpTime = Between(_scaleRandomRange.x, _scaleRandomRange.y);
        const float flightTime = Between(_moveRandomRange.x, _moveRandomRange.y);
        const Ref<BuyItemEffect> effect = IdleEffect();
        effect->LoadEffectImage(iconImage);
        effect->PlayEffect(_destination, topEdge, offset, popUpTime, flightTime);
    }
}

Ref<BuyItemEffect> BuyItemEffectListView::IdleEffect() {
    const auto idle = std::ranges::find_if(_effectList, [](const auto& effect) { return !effect->IsPlaying; });
    // The pool grows and never shrinks. If a second burst of 15 starts while the first is still
    // flying, it ends up with 30 icons, which later bursts reuse.
    return idle != _effectList.end() ? *idle : _effectList.emplace_back(Clone(_effectObj, GetNode()));
}

} // namespace Quor
