#pragma once

#include "engine/engine.h"

#include <string>
#include <vector>

namespace Quor {

/// Adds sub-scenes when they are first needed.
class LoadScene final : public Component {
public:
    /// Adds `PreloadScenes`, unless that has succeeded before.
    Task<> AddScenes();
    /// Adds those that are not loaded, all in one frame.
    static Task<> AddScene(std::vector<std::string> scenes);

    std::vector<std::string> PreloadScenes;

private:
    FIELDS(PreloadScenes)

    Task<> _loading;
    bool _isLoadScene = false;
};

} // namespace Quor
