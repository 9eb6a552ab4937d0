/*
 * Checks that an advertisement that cannot be shown ends in an error dialog and a false result.
 * ShowAD runs as a task while RunUntil drives the game, and the task is awaited after the dialog's
 * button is tapped.
 */
#include "app/android_back_key_manager.h"
#include "platform/services/reachability.h"
#include "protocol/schema/game_constants.h"
#include "purchases/ads_manager.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

using Ads = GameTest;

TEST_F(Ads, WithoutAUnitNoneLoads) {
    TestTables::Use<MasterData::GameConstants>({});
    const Ref<AdsManager> ads = AdsManager::Instance();
    ads->Initialize();
    // Waits for initialization to settle first, so that the dialog comes from the missing unit.
    ASSERT_TRUE(RunUntil([&] { return ads->GetAdReadyState(0) != AdReadyState::Uninitialized; }));

    const Task<bool> showing = ads->ShowAD(AdsPlace::Gold);
    EXPECT_TRUE(
        RunUntil([] { return TextOf("errorTitleText") == TextManager::Get("adsLoad_error_dialog_title_text"); }));
    Tap("neutralButton");
    EXPECT_FALSE(RunUntilDone(showing));
}

TEST_F(Ads, AVideoThatCannotBeShownGivesTheScreenBack) {
    const Ref<AdsManager> ads = AdsManager::Instance();
    ads->Initialize();
    const auto loseNetwork = [] { Reachability::IsReachable = false; };
    const Task<bool> showing = ads->ShowAD(AdsPlace::Gold, loseNetwork);
    EXPECT_TRUE(RunUntil([] { return TextOf("errorTitleText") == TextManager::Get("timeout_dialog_title_text"); }));
    Reachability::IsReachable = true;
    // The back key has to work while the dialog is still open, before the tap.
    EXPECT_TRUE(AndroidBackKeyManager::IsEnableBackKey());
    Tap("neutralButton");
    EXPECT_FALSE(RunUntilDone(showing));
}

} // namespace
} // namespace Quor
