#pragma once

#include "engine/ui/graphics/graphic.h"

namespace Quor {

/// Shows or hides a list of graphics by their alpha, so that they keep their place and take pointers.
class GraphicsAlphaController final : public Component {
public:
    void SetActiveControl(bool active);

private:
    std::vector<Ref<Graphic>> _uiList;
    FIELDS(_uiList)
};

} // namespace Quor
