/*
 * Activates the node at the index and deactivates the others. The index wraps: with three nodes, 3
 * becomes 0 and -1 becomes 2. Empty places count as positions.
 */
#include "framework/components/switch_active_object.h"

namespace Quor::Kestrel {

REGISTER_COMPONENT(SwitchActiveObject);

void SwitchActiveObject::SetActiveObject() {
    const int count = static_cast<int>(_objects.size());
    if (_index >= count) {
        _index = 0;
    } else if (_index < 0) {
        _index = count - 1;
    }
    for (int index = 0; index < count; ++index) {
        if (const Ref<Node> object = _objects.at(index)) {
            object->SetActive(index == _index);
        }
    }
}

void SwitchActiveObject::Next() {
    ++_index;
    SetActiveObject();
}

} // namespace Quor::Kestrel
