#pragma once

#include "engine/scene/object.h"

namespace Quor {

class Node;

/// Makes a copy of something from a battle only look the part, on a preview's stage: no bullet or unit in it acts.
void MakeProp(Ref<Node> model, Ref<Node> stage);

} // namespace Quor
