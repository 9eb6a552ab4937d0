#pragma once

#include "engine/scene/object.h"

namespace Quor {

class BuffManager;

/// An agent in battle.
// TODO(battle/units): the unit itself.
class PlayerUnit : public Object {
public:
    void GetMaxHp(int& nonBuffedHp, int& buffedHp) const { nonBuffedHp = buffedHp = 0; }

    Owned<BuffManager> Buffs;
};

} // namespace Quor
