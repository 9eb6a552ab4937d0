#pragma once

#include "base/record.h"
#include "engine/scene/node.h"

namespace Quor {

/// A template to be pooled, and how many copies to make ahead of their first use.
struct PrefabEntity {
    Ref<Node> Prefab;
    int PreloadCount = 0;
    RECORD(Prefab, PreloadCount)
};

} // namespace Quor
