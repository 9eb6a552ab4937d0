#include "engine/scene/component.h"

namespace Quor {
namespace {

/// Keeps its node from turning with the unit that carries it.
class BattleUnitNoRotation final : public Component {
    void LateUpdate() override { GetNode()->SetRotation(Quaternion::Identity); }
};

} // namespace

REGISTER_COMPONENT(BattleUnitNoRotation);

} // namespace Quor
