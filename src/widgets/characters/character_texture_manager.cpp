/*
 * Clones a hidden template stage for each preview and sets the clones in a row along x.
 */
#include "widgets/characters/character_texture_manager.h"

#include "engine/render/world/camera.h"

namespace Quor {

REGISTER_COMPONENT(CharacterTextureManager);

void CharacterTextureManager::Initialize() {
    _characterTextureAreaOrigin->SetActive(false);
}

Ref<Node> CharacterTextureManager::SetCharacter(Ref<Node> characterArea, Ref<Camera> characterCamera) {
    const Ref<Node> stage = Clone(_characterTextureAreaOrigin, _pool);
    stage->SetLocalPosition(stage->LocalPosition().WithX(static_cast<float>(_areaIndex) * AreaX));
    // Indices run from 0 to 100, so x runs from 0 to 30000 in steps of 300, and the 102nd stage
    // lands on the first one's place.
    _areaIndex = _areaIndex < MaxAreaIndex ? _areaIndex + 1 : 0;
    stage->SetActive(true);

    characterArea->SetParent(stage, Keep::LocalPose);
    characterCamera->GetNode()->SetParent(stage, Keep::LocalPose);
    stage->SetLayerRecursively(_pool->Layer());
    characterCamera->CullingMask = 1U << _pool->Layer();
    return stage;
}

} // namespace Quor
