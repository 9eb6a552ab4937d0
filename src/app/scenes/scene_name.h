#pragma once

#include "protocol/master_const.h"

namespace Quor {

/// The main scenes. Each is loaded under its enumerator's name.
enum class SceneName { Title, Battle, Home, Download, Retry };

namespace SceneNumberExtensions {
/// Throws for a number that names no scene.
SceneName ToSceneName(MasterConst::SceneNumber sceneNumber);
} // namespace SceneNumberExtensions

} // namespace Quor
