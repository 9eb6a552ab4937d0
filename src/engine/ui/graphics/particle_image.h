#pragma once

#include "engine/ui/graphics/graphic.h"

namespace Quor {

class Particles;

/// Shows its node's particles among the widgets, in interface units from the node's pivot.
class ParticleImage final : public Graphic {
public:
    void Paint(DrawList& list, Rect area) override;

private:
    void OnCreate() override;

    Ref<Particles> _particles;
};

} // namespace Quor
