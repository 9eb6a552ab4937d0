#pragma once

#include "engine/engine.h"
#include "framework/core/singleton.h"

namespace Quor {

class Camera;

/// Hands each character preview a stage of its own, far from the others and on a layer that only previews show.
class CharacterTextureManager final : public Singleton<CharacterTextureManager> {
public:
    static constexpr std::string_view PrefabPath = "singletons/character_texture_manager";
    static constexpr int MaxAreaIndex = 100;
    static constexpr float AreaX = 300;

    void Initialize();
    /// Moves both onto a new stage, which the caller destroys.
    Ref<Node> SetCharacter(Ref<Node> characterArea, Ref<Camera> characterCamera);

private:
    Ref<Node> _pool;
    Ref<Node> _characterTextureAreaOrigin;
    FIELDS(_pool, _characterTextureAreaOrigin)

    int _areaIndex = 0;
};

} // namespace Quor
