#pragma once

#include "engine/math/vector.h"
#include "engine/scene/object.h"
#include "masterdata/buff_data.h"

namespace Quor {

class BuffCond;
class UnitBase;

/// The bullets that buffs fire for their holder. Those that need a target do nothing without one.
namespace BuffAttacks {

/// Loads the bullet that the buff will fire, if it fires any.
void Prepare(const BuffData& buff);

/// One bullet at the nearest target.
void Strike(const Shared<const BuffData>& buff, Ref<UnitBase> unit);
/// Several meteors on one random target.
void MeteorVolley(const BuffCond& cond, Ref<UnitBase> unit);

// These go off at `place`, where an enemy has fallen.
void DeathNova(const Shared<const BuffData>& buff, Ref<UnitBase> owner, Vector3 place);
void DeathBomb(const Shared<const BuffData>& buff, Ref<UnitBase> owner, Vector3 place);
void DebuffBlast(const Shared<const BuffData>& buff, Ref<UnitBase> owner, Vector3 place);

} // namespace BuffAttacks

} // namespace Quor
