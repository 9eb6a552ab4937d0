#pragma once

#include "engine/scene/object.h"

namespace Quor {

class Node;

/// Leaves of a familiar or a field character only the model, which can stand outside a battle.
void RemoveBattleBehaviour(Ref<Node> model);

} // namespace Quor
