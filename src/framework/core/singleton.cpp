/*
 * The parts of singleton creation that need no template argument: spawning a prefab into the
 * persistent scene, and logging the type whose prefab is absent.
 */
#include "framework/core/singleton.h"

#include "base/format.h"
#include "base/log.h"
#include "engine/assets/templates.h"
#include "engine/scene/scenes.h"

namespace Quor::Detail {

Ref<Node> SpawnSingleton(std::string_view prefabPath) {
    return Templates::IsShipped(prefabPath) ? Templates::Spawn(prefabPath, Scenes::Persistent()) : nullptr;
}

void LogMissingPrefab(const std::type_info& type) {
    Log::Error(Format("Prefabが存在しない \"{0}\"", ReadableTypeName(type.name())));
}

} // namespace Quor::Detail
