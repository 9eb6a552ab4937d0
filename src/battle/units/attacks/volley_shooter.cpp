/*
 * Fires a shot either as a volley at once or as a barrage over time. For a volley, Fire gets the
 * counts per angle from GetShootDict, and DegShot makes the bullets through MakeDegShot and sets
 * them side by side. A barrage runs as a routine that calls MakeDegShot directly with random
 * angles, so its bullets get no sideways shift and no OnBulletPlaced call. Derived classes must
 * set the unit, weapon and shot record before firing.
 */
#include "battle/units/attacks/volley_shooter.h"

#include "base/numeric.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/unit_base.h"
#include "engine/async/wait.h"
#include "engine/loop/random.h"
#include "engine/loop/time.h"
#include "framework/utility/math_utility.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/buff_effect_id.h"

namespace Quor {

ShootDict VolleyShooter::GetShootDict() const {
    const auto buffsOf = [this](int effectId) -> const auto& { return _bulletInfo->GetBuffInfoList(effectId); };
    return VolleyPattern::Build(buffsOf, HasFamiliarPatterns());
}

bool VolleyShooter::IsBarrage() const {
    return MasterUtility::IsAttackTypeShoot(_weapon) && _bulletInfo->HasBuff(BuffEffectId::Barrage);
}

void VolleyShooter::Fire(const BulletFactory& makeBullet, const std::function<void()>& onPreFinish) {
    if (IsBarrage()) {
        BattleManager::Instance()->StartRoutine(BarrageShot(makeBullet, onPreFinish));
        return;
    }
    // The volley is worked out before the callback runs, so nothing the callback changes can alter
    // this shot.
    const ShootDict volley = GetShootDict();
    if (onPreFinish) {
        onPreFinish();
    }
    for (const auto& [deg, shotCount] : volley) {
        DegShot(deg, shotCount, makeBullet);
    }
}

void VolleyShooter::DegShot(int deg, int shotCount, const BulletFactory& makeBullet) {
    for (int i = 0; i < shotCount; ++i) {
        const Ref<UnitBulletBase> bullet = MakeDegShot(deg, makeBullet);
        if (!bullet) {
            continue;
        }
        if (shotCount > 1) {
            const Ref<Node> node = bullet->GetNode();
            // Offsets are centred on the aim, in units of the bullet distance: 2 bullets stand at
            // -0.5 and 0.5, 3 bullets at -1, 0 and 1.
            const float gapsFromMiddle = static_cast<float>(2 * i + 1 - shotCount) / 2;
            node->SetPosition(node->Position() + node->Right() * (gapsFromMiddle * BulletInfo::DoubldeShotDistance()));
            // Keeps the recorded position in step with the shift.
            bullet->DefaultPosition = node->Position();
        }
        OnBulletPlaced(bullet);
    }
}

Ref<UnitBulletBase> VolleyShooter::MakeDegShot(int deg, const BulletFactory& makeBullet) {
    const Ref<UnitBulletBase> bullet = makeBullet();
    if (!bullet) {
        return nullptr;
    }
    const Ref<Node> node = bullet->GetNode();
    BattleManager::SetBulletLayer(_unit->Type, node);

    const auto turn = static_cast<float>(deg);
    // The angle counts towards the left, while a positive turn about y goes to the right; hence
    // the heading adds the turn and the rotation below subtracts it.
    const float heading = MathUtility::GetDegreeByXZ(bullet->MoveDirection()) + turn;
    bullet->SetMoveDirection(MathUtility::GetVectorXZByAngle2(heading));
    node->SetRotation(node->Rotation() * Quaternion::Euler(0, -turn, 0));
    return bullet;
}

// The factory and the callback are taken by value because the routine outlives the call that
// started it.
Routine VolleyShooter::BarrageShot(BulletFactory makeBullet, std::function<void()> onPreFinish) {
    const Shared<const BuffData> buff = _bulletInfo->GetBuff(BuffEffectId::Barrage);
    const BuffValues::Barrage barrage(*buff);
    const float halfAngle = static_cast<float>(barrage.Arc()) / 2;
    const float jitter = MasterUtility::GetConstRate("buff_barrage");
    const auto moments = VolleyPattern::ScheduleBarrage(barrage.Count(), Time::Now(), barrage.Duration(), jitter);

    // A newer barrage raises the counter, so an older one sees a different number at its next
    // check and ends.
    const int index = ++_barrageShotIndex;
    const auto isOver = [&] { return index != _barrageShotIndex || IsBarrageStopped(); };
    const auto preFinish = [&] {
        if (onPreFinish) {
            // Taking the callback out before calling it makes it run at most once.
            std::exchange(onPreFinish, nullptr)();
        }
    };

    for (const VolleyPattern::BarrageShotInfo& moment : moments) {
        co_await WaitUntil([&] { return isOver() || Time::Now() >= moment.ShotTime; });
        // The wait ends for either reason, so the stop has to be tested again before firing.
        if (isOver()) {
            break;
        }
        OnBarrageShot();
        if (&moment == &moments.back()) {
            preFinish();
        }
        for (int i = 0; i < moment.Count; ++i) {
            // Cutting off the fraction keeps the angle inside the arc: an arc of 45 draws from
            // -22.5 to 22.5, and both 22.4 and -22.4 lose their fraction to give 22 and -22.
            MakeDegShot(TruncateToInt(Random::Range(-halfAngle, halfAngle)), makeBullet);
        }
    }
    // Covers a barrage that was cut short and an empty schedule; after a full one the callback has
    // already run.
    preFinish();
}

} // namespace Quor
