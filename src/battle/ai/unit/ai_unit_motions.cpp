/*
 * Turns a motion and an index into an animator state name, starts that state or sets its flag, and
 * tells whether a motion is still playing. SetMotion and IsPlayingMotion both get their names from
 * GetStateName, so what is started and what is looked for stay in step. The shield is read at each
 * call, so one motion can give another name once the shield changes. SetMotion also remembers most
 * names, and CancelPauseAnimation replays the remembered one from the time that PauseAnimation
 * stored.
 */
#include "base/format.h"
#include "battle/ai/ai_unit_base.h"
#include "engine/animation/animator.h"
#include "engine/async/wait.h"

#include <algorithm>

namespace Quor {

using namespace AIUnitConst;

namespace {

constexpr int ShieldDamageVariants = 2;

// The damage state carries the index only when shielded; without a shield the index is ignored.
// Hiding and showing have no shielded form, and their end motions give the plain stay state.
std::string GetStateName(Motion motion, int motionIndex, bool isShield) {
    const std::string prefix(isShield ? ShieldPrefix : "");
    switch (motion) {
    case Motion::Idle:
        return prefix + std::string(StayState);
    case Motion::MoveStart:
    case Motion::MoveEnd:
        return prefix + std::string(MoveState);
    case Motion::Attack:
        return prefix + Format(AttackStateFormat, motionIndex);
    case Motion::Charge:
        return prefix + Format(ChargeStateFormat, motionIndex);
    case Motion::AfterAttack:
        return prefix + Format(AfterAttackStateFormat, motionIndex);
    case Motion::Damage:
        return prefix + std::string(DamageState) + (isShield ? std::to_string(motionIndex) : "");
    case Motion::Dead:
        return prefix + std::string(DeadState);
    case Motion::HideStart:
        return std::string(HideState);
    case Motion::ShowStart:
        return std::string(ShowState);
    case Motion::HideEnd:
    case Motion::ShowEnd:
        break;
    }
    return std::string(StayState);
}

// Attack, Charge and AfterAttack give one name per pattern, in the form that isShield asks for.
// The default branch takes both forms whatever isShield says: Damage gives its plain name plus the
// shielded ones for 0 and 1, while Idle gives its shielded name twice, which does not change a
// search. MoveEnd, HideEnd and ShowEnd stay empty, so IsPlayingMotion is false for them.
std::vector<std::string> ListStateNames(Motion motion, bool isShield) {
    std::vector<std::string> names;
    switch (motion) {
    case Motion::Attack:
    case Motion::Charge:
    case Motion::AfterAttack:
        for (int pattern = 0; pattern < AttackAnimationMaxPattern; ++pattern) {
            names.push_back(GetStateName(motion, pattern, isShield));
        }
        break;
    case Motion::MoveEnd:
    case Motion::HideEnd:
    case Motion::ShowEnd:
        break;
    default:
        names.push_back(GetStateName(motion, 0, false));
        for (int variant = 0; variant < ShieldDamageVariants; ++variant) {
            names.push_back(GetStateName(motion, variant, true));
        }
    }
    return names;
}

/// The states in which a motion counts as playing.
const std::vector<std::string>& GetStateNames(Motion motion, bool isShield) {
    static const auto table = [] {
        std::vector<std::array<std::vector<std::string>, 2>> rows;
        // AfterAttack has to be the last motion of the enum: one declared after it would get no
        // row, and the lookup below would throw.
        for (int i = 0; i <= static_cast<int>(Motion::AfterAttack); ++i) {
            const auto listed = static_cast<Motion>(i);
            rows.push_back({ListStateNames(listed, false), ListStateNames(listed, true)});
        }
        return rows;
    }();
    return table.at(static_cast<int>(motion)).at(isShield ? 1 : 0);
}

} // namespace

std::string AIUnitBase::GetCurrentAnimatorStateName(Motion motion, int motionIndex) const {
    return GetStateName(motion, motionIndex, IsShield());
}

void AIUnitBase::SetMotion(Motion motion, int motionIndex) {
    const std::string state = GetCurrentAnimatorStateName(motion, motionIndex);
    // The starts of hiding and showing are not remembered, so resuming from a pause replays the
    // motion set before them.
    if (motion != Motion::HideStart && motion != Motion::ShowStart) {
        _currentAnimatorStateName = state;
    }
    switch (motion) {
    case Motion::MoveStart:
    case Motion::MoveEnd:
        Animator->SetBool(IsMove, motion == Motion::MoveStart);
        break;
    case Motion::HideStart:
        Animator->SetBool(AIUnitConst::IsHide, true);
        Animator->Play(state);
        break;
    case Motion::HideEnd:
        Animator->SetBool(AIUnitConst::IsHide, false);
        break;
    case Motion::ShowStart:
        Animator->SetBool(IsShow, true);
        Animator->Play(state);
        break;
    case Motion::ShowEnd:
        Animator->SetBool(IsShow, false);
        break;
    case Motion::Attack:
    case Motion::Charge:
    case Motion::AfterAttack:
        Animator->Play(state, 0);
        break;
    case Motion::Dead:
        Animator->SetBool(AIUnitConst::IsDead, true);
        [[fallthrough]];
    case Motion::Idle:
    case Motion::Damage:
        Animator->Play(state);
    }
}

void AIUnitBase::SetIsEndAttack(bool active) {
    Animator->SetBool(IsEndAttack, active);
}

// Has no effect unless IsHasShield is set, so ReadCharacter has to run before the shield can be
// raised.
void AIUnitBase::SetShield(bool isShield, bool isSetAnimator) {
    if (!IsHasShield) {
        return;
    }
    _isShield = isShield;
    if (isSetAnimator) {
        Animator->SetBool(AIUnitConst::IsShield, isShield);
    }
}

bool AIUnitBase::IsPlayingMotion(Motion motion) const {
    return std::ranges::any_of(GetStateNames(motion, IsShield()),
                               [this](const std::string& state) { return Animator->IsInState(state); });
}

bool AIUnitBase::IsPlayingMotion(std::initializer_list<Motion> motions) const {
    return std::ranges::any_of(motions, [this](Motion motion) { return IsPlayingMotion(motion); });
}

Task<> AIUnitBase::WaitWhileMotion(Motion motion, bool isOnce) {
    float previousTime = 0;
    // One frame passes before the first test, so the motion is not judged in the frame of the
    // call. If it is not playing by then, the wait ends at once.
    co_await NextFrame();
    while (IsPlayingMotion(motion)) {
        const float time = Animator->NormalizedTime();
        // With isOnce, one round is enough even for a looping state: times of 0.9 and then 1.02
        // end the wait by the first test, 0.9 and then 0.1 by the second.
        if (isOnce && (time >= 1 || time < previousTime)) {
            break;
        }
        previousTime = time;
        co_await NextFrame();
    }
}

void AIUnitBase::PauseAnimation() {
    Animator->SetEnabled(false);
    _animatorStartTime = Animator->NormalizedTime();
}

void AIUnitBase::CancelPauseAnimation() {
    Animator->SetEnabled(true);
    if (Animator->HasState(_currentAnimatorStateName)) {
        Animator->Play(_currentAnimatorStateName, _animatorStartTime);
    }
}

} // namespace Quor
