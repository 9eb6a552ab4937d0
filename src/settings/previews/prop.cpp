/*
 * Disables the battle behaviours in a model, moves it to the stage's layer and lays its shadows at
 * the stage's height, inactive parts included, since those may be switched on later.
 */
#include "settings/previews/prop.h"

#include "engine/render/world/sprite_renderer.h"
#include "widgets/characters/battle_behaviour.h"

namespace Quor {

void MakeProp(Ref<Node> model, Ref<Node> stage) {
    for (const Ref<BattleBehaviour>& behaviour : model->GetComponentsInChildren<BattleBehaviour>(Inactive::Include)) {
        behaviour.As<Component>()->SetEnabled(false);
    }
    model->SetLayerRecursively(stage->Layer());
    for (const Ref<BlobShadow>& shadow : model->GetComponentsInChildren<BlobShadow>(Inactive::Include)) {
        shadow->GroundHeight = stage->Position().y;
    }
}

} // namespace Quor
