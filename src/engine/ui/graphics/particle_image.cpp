/*
 * Paints by handing the draw list to its node's Particles component, which it switches to flat
 * painting on creation.
 */
#include "engine/ui/graphics/particle_image.h"

#include "engine/render/world/particles.h"

namespace Quor {

REGISTER_COMPONENT(ParticleImage);

void ParticleImage::OnCreate() {
    Graphic::OnCreate();
    _particles = GetComponent<Particles>();
    _particles->IsPaintedFlat = true;
}

void ParticleImage::Paint(DrawList& list, Rect area) {
    _particles->PaintFlat(list);
}

} // namespace Quor
