#pragma once

#include "engine/render/gl/device.h"

namespace Quor::Gl {

/// Draws over a target in every way there is. A driver compiles a program once more for each way in which it is first
/// used, and a frame that has to wait for that is a long one.
void Rehearse(Device& device, Target target);

} // namespace Quor::Gl
