#pragma once

#include "tests/support/battle_test.h"

namespace Quor {

/// The out-game's own scene, against a server.
class HomeTest : public BattleTest {
protected:
    void EnterHome() {
        StartBattle();
        KillBattle();
        QuorSaveUtility::Delete(SaveKeys::BattleResume);
        Kestrel::SceneBase::CurrentSceneName = "Home";
        Scenes::LoadNow("Home");
        ASSERT_TRUE(RunUntil([] { return Inspection::Find("homeChapterTitleText").has_value(); }));
    }
};

} // namespace Quor
