/*
 * Gives a blast's targets a debuff by chance. Initialize clears the debuff and starts the blast,
 * so SetBuffBlastInfo has to be called after it, and before OnHitDebuffBlast makes the rolls.
 */
#include "battle/bullets/kinds/unit_buff_blast.h"

#include "battle/buffs/buff_manager.h"
#include "battle/units/player.h"
#include "battle/units/unit_base.h"
#include "framework/utility/utility.h"
#include "rules/queries/skills.h"

namespace Quor {

REGISTER_COMPONENT(UnitBuffBlast);

namespace {

// A unit holds its manager itself, while a player is asked for the current one. Null means that
// the target cannot hold buffs, and the caller skips it.
Ref<BuffManager> BuffsOf(const Node& target) {
    if (const auto unit = target.GetComponent<UnitBase>()) {
        return unit->BuffManager;
    }
    const auto player = target.GetComponent<Player>();
    return player ? player->CurrentBuffManager() : nullptr;
}

} // namespace

void UnitBuffBlast::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    UnitBulletBase::Initialize(unit, weapon, std::move(info));
    // Without this, a reused blast would keep the debuff of its previous use.
    _buffBlastInfo = {};
    StartBlast("buff_blast_stop_time");
}

void UnitBuffBlast::OnHitDebuffBlast() {
    for (const Ref<Collider>& target : FindTargets()) {
        const Node& node = *target->GetNode();
        // The blast's own state is tested again for each target, in case it ends during the loop.
        // The roll comes last, so only real targets draw a random number.
        if (!IsLive() || !IsEnabled() || !IsTarget(node) ||
            !Utility::LotteryByThousandthRate(_buffBlastInfo.Probability)) {
            continue;
        }
        if (const Ref<BuffManager> buffs = BuffsOf(node)) {
            Inflict(*buffs);
        }
    }
}

void UnitBuffBlast::Inflict(BuffManager& buffs) const {
    const Shared<const BuffData> debuff = MasterUtility::GetBuff(_buffBlastInfo.BuffId);
    // Without a condition of its own, nothing would ever take the record away.
    if (!BuffManager::IsBuffCond(debuff) || buffs.CanSetBuffCond(debuff)) {
        buffs.AddBuffInfo(debuff, {.DamageValue = _info->Atk});
    }
}

} // namespace Quor
