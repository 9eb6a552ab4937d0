#include "widgets/characters/battle_behaviour.h"

#include "battle/ai/familiar_unit.h"
#include "battle/hud/encounters/npc.h"

namespace Quor {
namespace {

template <class T>
void RemoveComponent(const Ref<Node>& model) {
    if (const Ref<T> component = model->GetComponent<T>()) {
        component->SetEnabled(false);
        component->DestroyComponent();
    }
}

} // namespace

void RemoveBattleBehaviour(Ref<Node> model) {
    RemoveComponent<FamiliarUnit>(model);
    RemoveComponent<NPC>(model);
}

} // namespace Quor
