#pragma once

#include "engine/scene/object.h"

namespace Quor {

class Node;

/// Marks a component that acts in battles alone. Models that stand elsewhere go without.
class BattleBehaviour {
protected:
    virtual ~BattleBehaviour() = default;
};

/// Leaves of a familiar or a field character only the model.
void RemoveBattleBehaviour(Ref<Node> model);

} // namespace Quor
