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
    ASSERT_TRUE(RunUntil([&] { return ads->GetAdReadyState(0) != AdReadyState::Uninitialized; }));

    const Task<bool> showing = ads->ShowAD(AdsPlace::Gold);
    EXPECT_TRUE(
        RunUntil([] { return TextOf("errorTitleText") == TextManager::Get("adsLoad_error_dialog_title_text"); }));
    Tap("neutralButton");
    EXPECT_FALSE(RunUntilDone(showing));
}

} // namespace
} // namespace Quor
