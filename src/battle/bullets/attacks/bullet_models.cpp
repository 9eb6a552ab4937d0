/*
 * Finds the model that a weapon's bullets use and derives the width of the warning line from that
 * model's collider. GetBulletWidth looks the template up under the name from GetBulletModeName, so
 * both agree on the model.
 */
#include "battle/bullets/attacks/bullet_models.h"

#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/physics/collider.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/effects.h"
#include "protocol/schema/weapons.h"
#include "protocol/weapon_const.h"

#include <algorithm>

namespace Quor::BulletModels {

namespace {

std::string EffectOrAmmoModel(int effectId, const MasterData::Weapon& weapon) {
    const MasterData::Effect effect = MasterUtility::GetEffect(effectId);
    return effect.IsValid() ? effect.PrefabName() : weapon.AmmoModel();
}

// A sphere is preferred to a box, and a model with neither has width 0. A radius of 0.25 at scale
// 2 gives 1.
float HitWidthOf(const Node& model) {
    if (const auto sphere = model.GetComponent<SphereCollider>()) {
        return 2 * sphere->Radius() * model.LocalScale().x;
    }
    const auto box = model.GetComponent<BoxCollider>();
    return box ? box->Size().x * model.LocalScale().x : 0;
}

} // namespace

std::string GetBulletModeName(const MasterData::Weapon& weapon) {
    using WeaponConst::AttackType;
    switch (weapon.AttackType()) {
    case AttackType::Shoot:
    case AttackType::RangeSpecialAttack:
    case AttackType::SpreadShoot:
        return weapon.AmmoModel();
    case AttackType::Laser:
        return EffectOrAmmoModel(weapon.EffectBeam(), weapon);
    case AttackType::Range:
    case AttackType::AreaDamage:
        return EffectOrAmmoModel(weapon.EffectAoe(), weapon);
    default:
        return {};
    }
}

float GetBulletWidth(const MasterData::Weapon& weapon) {
    const Ref<Node> model =
        BattlePoolManager::Instance()->GetTemplate(PoolType::BulletModel, GetBulletModeName(weapon));
    // A scale of zero or less counts as unset and leaves the model's size. With 1500, a model 1
    // wide gives 1.5.
    const float scale = weapon.AmmoScale() > 0 ? ThousandthRateToFloat(weapon.AmmoScale()) : 1;
    const float width = model ? HitWidthOf(*model) * scale : 0;
    // The minimum also covers a missing model or collider, whose width is 0.
    return std::max(width, MasterUtility::GetConstRate("phantom_line_size_min"));
}

} // namespace Quor::BulletModels
