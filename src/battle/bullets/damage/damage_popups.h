#pragma once

#include "battle/flow/pools/pool_types.h"
#include "engine/engine.h"
#include "engine/math/color.h"
#include "protocol/local_app_const.h"

#include <functional>

namespace Quor {

class Animator;
class Camera;
class Text;

/// What a damage or recovery number says.
struct DamageNumber {
    int Value = 0;
    bool IsCritical = false;
    LocalAppConst::WeakSystemType WeakSystemType = LocalAppConst::WeakSystemType::None;
    bool IsAvoidance = false;
    bool IsPlayer = false;
};

/// The digits of a popup, which slide out in a random direction while their animation grows them.
class DamageText final : public Component {
public:
    static constexpr std::string_view PlayAnimatorState = "DamageAnimation";

    void SetDamageValue(const DamageNumber& number);
    void Show();
    void Hide();

private:
    void OnCreate() override;
    void LateUpdate() override;
    void PickMoveDirection();

    /// Either way from straight up.
    float _moveAngleDeg = 0;
    float _moveLengthMin = 0;
    float _moveLengthMax = 0;
    /// Shown behind a critical hit.
    OptionalRef<Node> _bgImage;
    /// What the animation grows.
    Ref<Node> _pop;
    Ref<Text> _textComponent;
    Ref<Animator> _animator;
    FIELDS(_moveAngleDeg, _moveLengthMin, _moveLengthMax, _bgImage, _pop, _textComponent, _animator)

    Vector2 _moveDirection;
    bool _isScaleUp = false;
    float _defaultFontSize = 0;
    Color _defaultOutlineColor;
};

/// A pooled number that stays over the place of a hit for a moment.
class Damage final : public Component, public IDisposableBattlePoolObject {
public:
    static constexpr float ViewerTime = 0.75F;

    /// `onClosed` is called however the popup goes back to its pool.
    void Play(Ref<Camera> mainCamera, const DamageNumber& number, Vector3 position,
              std::function<void()> onClosed = {});
    void Dispose() override;

private:
    void LateUpdate() override;
    void UpdatePos();
    void Close();

    Ref<DamageText> _damageText;
    FIELDS(_damageText)

    Ref<Camera> _mainCamera;
    Vector3 _targetWorldPosition;
    double _closeTime = 0;
    std::function<void()> _onClosed;
};

/// A pooled line that tells of a raised or lowered maximum health.
class MaxHpText final : public Component {
public:
    /// Finishes when its animation has played once.
    Task<> Play(Vector2 screenPoint, std::string text);

private:
    Ref<Text> _text;
    Ref<Animator> _animator;
    FIELDS(_text, _animator)
};

} // namespace Quor
