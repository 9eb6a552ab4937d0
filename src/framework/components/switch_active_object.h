#pragma once

#include "engine/scene/component.h"

namespace Quor::Kestrel {

/// Shows one node of a list at a time.
class SwitchActiveObject final : public Component {
public:
    void SetActiveObject();

    /// After the last comes the first.
    void Next();

private:
    void Start() override { SetActiveObject(); }

    std::vector<Ref<Node>> _objects;
    int _index = 0;
    FIELDS(_objects, _index)
};

} // namespace Quor::Kestrel
