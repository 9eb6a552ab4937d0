/*
 * Finds the landing effect of a hit and plays its sound. A hit dealt by a buff uses that buff's
 * effect alone; another hit uses its weapon's, and turns to the buff carried by the bullet only
 * when the weapon's effect is not valid.
 */
#include "battle/bullets/damage/unit_damage_parameter.h"

#include "battle/bullets/bullet_info.h"
#include "battle/bullets/row_effects.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/effects.h"

namespace Quor {

namespace {

MasterData::Effect LandingEffectOf(const UnitDamageParameter& hit) {
    if (hit.DamagingBuff) {
        return MasterUtility::GetEffect(hit.DamagingBuff->EffectLanding);
    }
    const MasterData::Effect ofWeapon = MasterUtility::GetEffect(hit.Weapon.EffectLanding());
    if (!ofWeapon.IsValid() && hit.BulletInfo && hit.BulletInfo->DamagingBuff) {
        return MasterUtility::GetEffect(hit.BulletInfo->DamagingBuff->EffectLanding);
    }
    return ofWeapon;
}

} // namespace

bool UnitDamageParameter::TryPlayHitSE() const {
    const MasterData::Effect effect = LandingEffectOf(*this);
    PlayEffectSound(effect.SeId());
    return effect.IsValid();
}

} // namespace Quor
