#include "settings/previews/prop.h"

#include "battle/bullets/unit_bullet_base.h"
#include "battle/units/unit_base.h"
#include "engine/render/world/sprite_renderer.h"

namespace Quor {
namespace {

template <class T>
void DisableAll(const Ref<Node>& root) {
    for (const Ref<T>& component : root->GetComponentsInChildren<T>(Inactive::Include)) {
        component->SetEnabled(false);
    }
}

} // namespace

void MakeProp(Ref<Node> model, Ref<Node> stage) {
    DisableAll<UnitBulletBase>(model);
    DisableAll<UnitBase>(model);
    model->SetLayerRecursively(stage->Layer);
    for (const Ref<BlobShadow>& shadow : model->GetComponentsInChildren<BlobShadow>(Inactive::Include)) {
        shadow->GroundHeight = stage->Position().y;
    }
}

} // namespace Quor
