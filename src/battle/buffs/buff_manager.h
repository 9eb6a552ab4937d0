#pragma once

#include "engine/scene/object.h"

namespace Quor {

/// The buffs that one unit holds.
// TODO(battle/buffs): holding, stacking and summing buffs.
class BuffManager : public Object {
public:
    bool CanAddSkillInfo(int skillId) const { return true; }

    float AttackBuffRate = 1;
    int CriticalBuffProbValue = 0;
    int CriticalBuffIncValue = 0;
};

} // namespace Quor
