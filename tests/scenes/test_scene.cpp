#include "app/game_manager.h"
#include "app/scenes/quor_scene_base.h"
#include "rules/text/text_manager.h"
#include "tests/support/master_tables.h"

namespace Quor {

namespace {

/// The root of a test scene that needs the game's managers, tables and texts without the title screen.
class TestScene final : public QuorSceneBase {
    Routine OnStart() override {
        TestTables::UsePacked();
        TextManager::LoadRemote();
        TextManager::LoadUiTextRemote();
        GameManager::IsLoadedMaster = true;
        _stage->SetActive(true);
        co_return;
    }

    /// Inactive until everything is loaded.
    Ref<Node> _stage;
    FIELDS(_stage)
};

REGISTER_COMPONENT(TestScene);

} // namespace

} // namespace Quor
