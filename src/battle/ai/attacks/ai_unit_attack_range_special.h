#pragma once

#include "battle/ai/attacks/ai_unit_attack_sequenced.h"

namespace Quor {

/// Sweeps a band of standing bullets down the whole map, in the same randomly chosen columns.
class AIUnitAttackRangeSpecial final : public AIUnitAttackSequenced {
public:
    void AttackTo(Ref<Node> target, bool isMultiAttack) override;
    void StopAttackMotion() override { _hasUnitDied = true; }

private:
    /// The cells that one sweep covers. Row 0 is at the top.
    struct Sweep {
        std::vector<float> Columns;
        float TopEdgeZ = 0;
        float CellSize = 1;
        int RowCount = 0;
        int BandHeight = 0;
    };

    Sweep PlanSweep() const;
    bool IsUnitPresent() const;
    Routine SpecialAttack(Sweep sweep);
    Routine MultiLineAttack(Sweep sweep, int startRow);
    void Shoot(Vector3 position);

    /// The unit itself cannot tell, since it may have been rented anew.
    bool _hasUnitDied = false;
};

} // namespace Quor
