/*
 * Fills, places and times the popups for damage, recovery and maximum health. Damage::Play stores
 * the world position and closing time, lets its DamageText write and style the digits, and only
 * then activates the node and starts the animation. Until the time is up, Damage::LateUpdate
 * projects the position to the screen again, while DamageText::LateUpdate slides the digits
 * relative to it. Closing hands the node to the battle pool, and Dispose hides the digits and
 * tells the caller.
 */
#include "battle/bullets/damage/damage_popups.h"

#include "base/format.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/animation/animator.h"
#include "engine/loop/random.h"
#include "engine/render/world/camera.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(DamageText);
REGISTER_COMPONENT(Damage);
REGISTER_COMPONENT(MaxHpText);

namespace {

using LocalAppConst::WeakSystemType;

std::string_view DigitsFormat(WeakSystemType type) {
    switch (type) {
    case WeakSystemType::HyperWeakAttribute:
        return "<color=#691c23>{0}</color>";
    case WeakSystemType::WeakAttribute:
        return "<color=red>{0}</color>";
    case WeakSystemType::HyperResistAttribute:
        return "<color=#797979>{0}</color>";
    case WeakSystemType::ResistAttribute:
        return "<color=blue>{0}</color>";
    case WeakSystemType::None:
        break;
    }
    return "{0}";
}

// A rate of 0 counts as unset and keeps the normal size; otherwise 1500, for example, gives 1.5.
float PlayerTextRate() {
    const int rate = MasterUtility::GetConstInt("battle_damage_text_size");
    return rate == 0 ? 1 : ThousandthRateToFloat(rate);
}

} // namespace

// The original look is kept because popups are reused. SetDamageValue works from these values, so
// a size rate does not multiply up from one showing to the next.
void DamageText::OnCreate() {
    _defaultFontSize = _textComponent->FontSize();
    _defaultOutlineColor = _textComponent->OutlineColor;
}

// An avoided hit shows MISS in the default size and outline, whatever its value, weakness or
// critical flag says.
void DamageText::SetDamageValue(const DamageNumber& number) {
    const bool isHit = !number.IsAvoidance;
    const bool isColored = isHit && number.WeakSystemType != WeakSystemType::None;
    _textComponent->SetText(isHit ? Format(DigitsFormat(number.WeakSystemType), number.Value) : "MISS");
    _textComponent->SetFontSize(_defaultFontSize * (isHit && number.IsPlayer ? PlayerTextRate() : 1));
    // The colours of weakness and resistance are dark.
    _textComponent->OutlineColor = isColored ? Color::White : _defaultOutlineColor;
    if (_bgImage) {
        _bgImage->SetActive(isHit && number.IsCritical);
    }
    PickMoveDirection();
}

void DamageText::PickMoveDirection() {
    RandomGenerator& random = Random::Cosmetic();
    const float angle = DegreesToRadians(random.Range(-_moveAngleDeg, _moveAngleDeg));
    // The angle is measured from straight up, so sine gives x and cosine gives y: 0 degrees is (0,
    // 1) and 30 degrees is about (0.5, 0.87), before the random length is applied.
    _moveDirection = Vector2{std::sin(angle), std::cos(angle)} * random.Range(_moveLengthMin, _moveLengthMax);
    _isScaleUp = true;
}

void DamageText::Show() {
    _textComponent->SetEnabled(true);
    _animator->Play(PlayAnimatorState, 0);
}

void DamageText::Hide() {
    _textComponent->SetEnabled(false);
}

void DamageText::LateUpdate() {
    if (!_isScaleUp) {
        return;
    }
    const float growth = _pop->LocalScale().x;
    // The flag is cleared before the position is set, so the frame in which the scale reaches 1
    // still puts the digits at their full offset. After that they stay there, even if the
    // animation shrinks them again. A scale of 0.4 means 40 percent of the way.
    _isScaleUp = growth < 1;
    RectTransform::Of(*GetNode())->SetAnchoredPosition(_moveDirection * Clamp01(growth));
}

void Damage::Play(Ref<Camera> mainCamera, const DamageNumber& number, Vector3 position,
                  std::function<void()> onClosed) {
    _mainCamera = mainCamera;
    _targetWorldPosition = position;
    _closeTime = Time::Now() + ViewerTime;
    _onClosed = std::move(onClosed);
    _damageText->SetDamageValue(number);
    GetNode()->SetActive(true);
    _damageText->Show();
    UpdatePos();
}

void Damage::Dispose() {
    _damageText->Hide();
    GetNode()->SetActive(false);
    // The callback is taken out before it is called, so a second Dispose does not repeat it, and a
    // callback that plays this popup again does not lose its new one.
    if (const auto onClosed = std::exchange(_onClosed, {})) {
        onClosed();
    }
}

void Damage::LateUpdate() {
    if (Time::Now() >= _closeTime) {
        Close();
    } else {
        UpdatePos();
    }
}

void Damage::UpdatePos() {
    RectTransform::Of(*GetNode())->SetScreenPosition(_mainCamera->WorldToScreen(_targetWorldPosition).XY());
}

void Damage::Close() {
    BattlePoolManager::Instance()->Return(PoolType::Ui, GetNode());
}

Task<> MaxHpText::Play(Vector2 screenPoint, std::string text) {
    _text->SetText(std::move(text));
    GetNode()->SetActive(true);
    RectTransform::Of(*GetNode())->SetScreenPosition(screenPoint);
    co_await WaitUntil([this] { return _animator->NormalizedTime() >= 1; });
}

} // namespace Quor
