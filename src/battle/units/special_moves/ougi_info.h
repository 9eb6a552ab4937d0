#pragma once

#include "engine/scene/node.h"

namespace Quor {

class OugiManager;
class OugiTimelineBinding;

/// Links an agent to its special move.
struct OugiInfo {
    /// The id of the `SpecialSkill` row.
    int SpecialAttackId = 0;
    Ref<Node> OugiObject;
    Ref<OugiTimelineBinding> Binding;
    Ref<OugiManager> Manager;
};

} // namespace Quor
