#pragma once

#include "framework/core/singleton.h"

namespace Quor {

/// Holds the template of the lines that show where an enemy aims.
class WeaponManager final : public SingletonComponent<WeaponManager> {
public:
    void MakePool();

private:
    Ref<Node> _phantomLinePrefab;
    FIELDS(_phantomLinePrefab)
};

} // namespace Quor
