/*
 * Floats a bar of hit points over a unit, with a second fill that trails behind the first. Each
 * Setup ends in Follow, which binds the camera and target, fills the bar and starts a stream that
 * runs every frame. The stream asks IsTargetGone and hands the bar back to the Ui pool, while
 * LateUpdate redraws and places it through Refresh. A new value from SetHitPointCurrent changes
 * the text at once and the fill at the next Refresh.
 */
#include "battle/units/gauges/hp_gauge.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/loop/time.h"
#include "engine/physics/collider.h"
#include "engine/reactive/streams.h"
#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/rates.h"
#include "protocol/schema/buff_effect_id.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(HpGauge);
REGISTER_COMPONENT(PlayerHpGauge);

void HpGaugeBase::SetHitPointCurrent(int hitPointCurrent) {
    _hitPointCurrent = std::max(hitPointCurrent, 0);
    if (_hitPointText) {
        _hitPointText->SetText(std::to_string(_hitPointCurrent));
    }
}

void HpGaugeBase::Follow(Ref<Camera> camera, Ref<Node> target, int hitPointMax, float offset) {
    _mainCamera = camera;
    _target = target;
    // Stored as a share of the height so that the bar sits alike on every screen: with a standard
    // height of 1000, an offset of 50 becomes 0.05, which lifts the bar 100 pixels on a screen
    // 2000 high.
    _offset = offset / MasterUtility::GetConstFloat("standard_screen_height");
    SetHitPointMax(hitPointMax);
    SetHitPointCurrent(hitPointMax);
    // Drops any trail left from earlier use; the Refresh below raises this fill to the level of
    // the first.
    _subGauge->SetFillAmount(0);
    GetNode()->SetActive(true);
    Refresh();

    // A stream, since the bar must find its way back even while it is hidden.
    _updateDispose.Dispose();
    _updateDispose = Streams::EveryFrame().Subscribe(this, [this] {
        if (IsTargetGone()) {
            // The stream ends before the bar goes back, or the next frame could return the same
            // bar again.
            _updateDispose.Dispose();
            BattlePoolManager::Instance()->Return(PoolType::Ui, GetNode());
        }
    });
}

void HpGaugeBase::LateUpdate() {
    if (_target) {
        Refresh();
    }
}

void HpGaugeBase::Refresh() {
    // A maximum of zero or less counts as 1, which avoids a division by zero.
    const float ratio = static_cast<float>(_hitPointCurrent) / static_cast<float>(std::max(_hitPointMax, 1));
    _mainGauge->SetFillAmount(ratio);
    // At the default speed of 1, a fall from 1.0 to 0.7 takes the trail 0.3 seconds to catch up.
    // Healing lifts it at once, since it never drops below the ratio.
    _subGauge->SetFillAmount(std::max(_subGauge->FillAmount() - _trailSpeed * Time::UnscaledDelta(), ratio));

    const Vector2 feet = _mainCamera->WorldToScreen(_target->Position()).XY();
    const float lift = _offset * static_cast<float>(Screen::Size().y);
    GetComponent<RectTransform>()->SetScreenPosition(feet + Vector2::Up * lift);
}

void HpGauge::Setup(Ref<Camera> mainCamera, Ref<AIUnitBase> unit, int hitPointMax, bool isElite) {
    _unit = unit;
    // The icons stay on the bar between uses, so they are requested only at its first Setup.
    if (!std::exchange(_hasIcons, true)) {
        LoadIcons();
    }
    for (const Ref<Image>& icon : {_frozenIcon, _burnedIcon, _poisonedIcon, _electrifyIcon}) {
        icon->GetNode()->SetActive(false);
    }
    SetHide(false);
    _mainGauge->SetColor(isElite ? _eliteColor : _enemyColor);
    GetNode()->SetAsFirstSibling();

    // A taller body lifts the bar in proportion, and a unit without a capsule counts as 1 high.
    const auto body = unit->GetComponent<CapsuleCollider>();
    const float height = body ? body->Height() : 1;
    Follow(mainCamera, unit->GetNode(), hitPointMax, MasterUtility::GetConstFloat("EnemyHpGauge") * height);
}

void HpGauge::LoadIcons() {
    const auto load = [this](Ref<Image> image, int buffEffectId) {
        const auto show = [image](Shared<Sprite> icon) { image->SetSprite(std::move(icon)); };
        GameManager::IconLoader().LoadDebuffIcon({this, show},
                                                 MasterUtility::GetBuffGuageIconByBuffEffectId(buffEffectId));
    };
    load(_frozenIcon, BuffEffectId::Frozen);
    load(_burnedIcon, BuffEffectId::Burned);
    load(_poisonedIcon, BuffEffectId::Poisoned);
    load(_electrifyIcon, BuffEffectId::Electrify);
}

// The unit's HpGauge must already point to this bar when the stream first asks, or the bar is
// returned. A unit that is merely inactive keeps its bar while it has hit points left.
bool HpGauge::IsTargetGone() const {
    // A pooled unit may have begun its next life, with another bar, since the last frame.
    if (!_unit || !_unit->IsInitialized || _unit->HpGauge != this) {
        return true;
    }
    return !_target->IsActiveInHierarchy() && _hitPointCurrent <= 0;
}

void HpGauge::SetFrozenIcon(bool isShown) {
    _frozenIcon->GetNode()->SetActive(isShown);
}

void HpGauge::SetBurnedIcon(bool isShown) {
    _burnedIcon->GetNode()->SetActive(isShown);
}

void HpGauge::SetPoisonedIcon(bool isShown) {
    _poisonedIcon->GetNode()->SetActive(isShown);
}

void HpGauge::SetElectrifyIcon(bool isShown) {
    _electrifyIcon->GetNode()->SetActive(isShown);
}

void PlayerHpGauge::Setup(Ref<Camera> mainCamera, Ref<Node> targetObject, int hitPointMax) {
    Follow(mainCamera, targetObject, hitPointMax, MasterUtility::GetConstFloat("PlayerHpGauge"));
}

} // namespace Quor
