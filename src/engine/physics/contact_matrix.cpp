/*
 * Turns rules between named layers into one bit mask per layer, and looks masks up in the matrix
 * enabled last.
 */
#include "engine/physics/collider_index.h"
#include "engine/physics/contacts.h"

namespace Quor {
namespace {

std::vector<const ContactMatrix*> enabledMatrices;

} // namespace

REGISTER_COMPONENT(ContactMatrix);

LayerMask ContactMatrix::LayersMeeting(int layer) {
    return enabledMatrices.empty() ? AllLayers : enabledMatrices.back()->_masks.at(layer);
}

void ContactMatrix::OnEnable() {
    _masks.assign(ColliderIndex::LayerCount, 0);
    for (const Rule& rule : _rules) {
        const int layer = Layers::Index(rule.Layer);
        for (const std::string& name : rule.Meets) {
            // This works one way: if layer 3 meets layer 5, mask 3 gains 32 while mask 5 stays as
            // it was.
            _masks.at(layer) |= 1U << Layers::Index(name);
        }
    }
    enabledMatrices.push_back(this);
}

void ContactMatrix::OnDisable() {
    std::erase(enabledMatrices, this);
}

} // namespace Quor
