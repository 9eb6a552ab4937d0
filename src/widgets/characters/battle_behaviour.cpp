/*
 * Strips battle components from the model's own node, switching each off before destroying it so
 * that none acts in between.
 */
#include "widgets/characters/battle_behaviour.h"

#include "engine/scene/component.h"

namespace Quor {

void RemoveBattleBehaviour(Ref<Node> model) {
    for (const Ref<BattleBehaviour>& behaviour : model->GetComponents<BattleBehaviour>()) {
        const Ref<Component> component = behaviour.As<Component>();
        component->SetEnabled(false);
        component->DestroyComponent();
    }
}

} // namespace Quor
