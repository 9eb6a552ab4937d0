#pragma once

#include "engine/async/task.h"

#include <string>

namespace Quor {

enum class SceneName { Title, Battle, Home, Download, Retry };

/// Owns the managers that live for the whole run, and changes scenes.
class GameManager {
public:
    // TODO(app): the fade and the scene change.
    static void ChangeScene(SceneName nextSceneName) {}

    // TODO(app): the flag that the title screen reads.
    static void SetDisplayDeleteAccountDialog(bool isDue) {}

    /// 0, or `AppResultCode::MasterDataNotFound`.
    // TODO(app): load the tables through Server::App::AppGetMasterDataPost, then the texts.
    static Task<int> SetupMasterData(std::string masterCryptoKey) { co_return 0; }
};

} // namespace Quor
