#pragma once

#include "engine/math/vector.h"

#include <vector>

namespace Quor {

/// What an attentive player sees coming: enemies, shots, warnings and traps, as patches of ground to keep off.
class BattleThreats {
public:
    /// Looks at the running battle.
    BattleThreats();

    /// How deep that point lies in the patches, added up. 0 is safe.
    float At(Vector3 point) const;

private:
    /// Everything within `Radius` of a stretch.
    struct Patch {
        Vector3 From;
        Vector3 To;
        float Radius = 0;
    };

    void Add(Vector3 from, Vector3 way, float radius);
    void AddEnemies();
    void AddShots();
    void AddWarnings();
    void AddTraps();

    std::vector<Patch> _patches;
};

} // namespace Quor
