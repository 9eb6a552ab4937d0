#pragma once

#include "engine/engine.h"

namespace Quor {

class Particles;

/// The glimmer around agents that wait to join, and the burst when one does. Its template is
/// "ui/widgets/chara_release_effect".
class CharaReleaseEffect final : public Component {
public:
    /// Shows the glimmer alone.
    void Initialize();
    /// Lasts for the whole seconds of the burst.
    Task<> ShowUnLockEffect();

private:
    Ref<Node> _lockObject;
    Ref<Particles> _unLockObject;
    FIELDS(_lockObject, _unLockObject)
};

} // namespace Quor
