#pragma once

#include "engine/scene/node.h"

namespace Quor {

class EnemyUnit;

/// Whom special moves go for.
namespace OugiTargets {

/// Alive and in the field. One that is still waiting to appear is not.
bool IsTarget(Ref<EnemyUnit> enemy);
/// Every target, in random order.
std::vector<Ref<EnemyUnit>> All();
/// Turns the player to the nearest enemy, if there is one.
void FaceNearest();

} // namespace OugiTargets
} // namespace Quor
