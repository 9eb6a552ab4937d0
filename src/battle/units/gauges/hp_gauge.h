#pragma once

#include "engine/math/color.h"
#include "engine/reactive/subscription.h"
#include "engine/scene/component.h"

namespace Quor {

class AIUnitBase;
class Camera;
class Image;
class Text;

/// A bar of hit points that floats over a unit. A second fill trails behind the first to show recent damage.
class HpGaugeBase : public Component {
public:
    /// After the camera has moved.
    static constexpr int ExecutionOrder = 2000;

    void SetHitPointCurrent(int hitPointCurrent);
    void SetHitPointMax(int hitPointMax) { _hitPointMax = hitPointMax; }

protected:
    /// `offset` is in pixels of a screen of the standard height.
    void Follow(Ref<Camera> camera, Ref<Node> target, int hitPointMax, float offset);
    virtual bool IsTargetGone() const = 0;

    Ref<Image> _mainGauge;
    Ref<Node> _target;
    int _hitPointCurrent = 0;

private:
    void LateUpdate() override;
    void Refresh();

    Ref<Image> _subGauge;
    OptionalRef<Text> _hitPointText;
    /// The share of the bar that the second fill loses each second.
    float _trailSpeed = 1;
    FIELDS(_mainGauge, _subGauge, _hitPointText, _trailSpeed)

    Ref<Camera> _mainCamera;
    Subscription _updateDispose;
    /// Above the target's feet, as a share of the screen's height.
    float _offset = 0;
    int _hitPointMax = 1;
};

/// The bar of an enemy or a familiar, with icons for its ailments.
class HpGauge final : public HpGaugeBase {
public:
    void Setup(Ref<Camera> mainCamera, Ref<AIUnitBase> unit, int hitPointMax, bool isElite);
    void SetHide(bool isHide) { _content->SetActive(!isHide); }
    void SetFrozenIcon(bool isShown);
    void SetBurnedIcon(bool isShown);
    void SetPoisonedIcon(bool isShown);
    void SetElectrifyIcon(bool isShown);

private:
    bool IsTargetGone() const override;
    void LoadIcons();

    Ref<Node> _content;
    Ref<Image> _frozenIcon;
    Ref<Image> _burnedIcon;
    Ref<Image> _poisonedIcon;
    Ref<Image> _electrifyIcon;
    Color _enemyColor;
    Color _eliteColor;
    FIELDS(_content, _frozenIcon, _burnedIcon, _poisonedIcon, _electrifyIcon, _enemyColor, _eliteColor)

    Ref<AIUnitBase> _unit;
    bool _hasIcons = false;
};

/// The party's bar.
class PlayerHpGauge final : public HpGaugeBase {
public:
    void Setup(Ref<Camera> mainCamera, Ref<Node> targetObject, int hitPointMax);

private:
    bool IsTargetGone() const override { return !_target || !_target->IsActiveInHierarchy(); }
};

} // namespace Quor
