/*
 * Checks sign-in, achievement reporting and link opening through the calls that the game itself
 * makes. Asynchronous calls go through one helper, which runs the engine loop for a while and then
 * reads the result. Order matters: managers are initialized before they are asked to sign in, and
 * achievements count once the local account is signed in. GameService and Links keep a record of
 * what reached them, and the tests compare against that as well as against the return values.
 */
#include "app/services/auth_manager.h"
#include "app/services/firebase_authentication_manager.h"
#include "app/services/sign_in_providers.h"
#include "app/services/social_leader_board_manager.h"
#include "engine/ui/inspection.h"
#include "masterdata/queries/constants.h"
#include "platform/services/game_service.h"
#include "platform/services/links.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

namespace Quor {
namespace {

using LocalAppConst::TakeoverAuthType;

class ServicesTest : public EngineTest {
protected:
    // Ten frames are the whole budget: the result is read afterwards without asking whether the
    // task has finished, so a slower task needs a larger number here.
    template <class T>
    static T Await(Task<T> task) {
        Loop::RunFrames(10);
        return task.Result();
    }
};

TEST_F(ServicesTest, EachProviderGivesItsOwnLastingToken) {
    // Where the expected token is empty, unlinking must report false too, since the loop derives
    // that second answer from the token.
    const std::pair<TakeoverAuthType, std::string> cases[] = {
        {TakeoverAuthType::Line, "stand-in:line:player"},
        {TakeoverAuthType::GooglePlay, "stand-in:play-games:player"},
        {TakeoverAuthType::SignInWithApple, "stand-in:apple:player"},
        {TakeoverAuthType::GameCenter, "stand-in:game-center:player"},
        {TakeoverAuthType::Normal, ""},
        {static_cast<TakeoverAuthType>(2), ""},
    };
    const Ref<AuthManager> auth = AuthManager::Instance();
    auth->Initialize();
    for (const auto& [type, token] : cases) {
        EXPECT_EQ(Await(auth->GetAuthenticationIdToken(type)), token);
        EXPECT_EQ(Await(auth->UnLinkAuthentication(type)), !token.empty());
    }
}

TEST_F(ServicesTest, ATokenSignsInOnceTheServiceIsUp) {
    const auto manager = New<FirebaseAuthenticationManager>();
    // The same token is refused before Initialize and accepted after it, while an empty one fails
    // even then.
    EXPECT_FALSE(Await(manager->LoginFirebaseAccountForApple("token")));
    ASSERT_TRUE(Await(manager->Initialize()));
    EXPECT_FALSE(Await(manager->LoginFirebaseAccountForApple("")));
    EXPECT_TRUE(Await(manager->LoginFirebaseAccountForApple("token")));

    const std::string password = FirebaseAuthenticationManager::GeneratePassword();
    EXPECT_EQ(password.size(), 16u);
    // The search gives npos when it finds no character outside the digits and small letters.
    EXPECT_EQ(password.find_first_not_of("0123456789abcdefghijklmnopqrstuvwxyz"), std::string::npos);
    EXPECT_NE(password, FirebaseAuthenticationManager::GeneratePassword());
}

TEST_F(ServicesTest, AnOddLineAnswerGivesNoToken) {
    // In turn: no text, an array instead of an object, an object without the key, and a number
    // where a string belongs.
    for (const char* json : {"", "[]", "{}", R"({"rawString": 3})"}) {
        EXPECT_EQ(LineManager::GetIdTokenToJson(json), "") << json;
    }
}

TEST_F(ServicesTest, ThePlayerIsAskedToSignInOnlyOnce) {
    using namespace SocialLeaderBoardManager;
    // Refused because nobody is signed in yet, so "early" must be absent from the map below.
    EXPECT_FALSE(ReportAchievement("early", 10));
    EXPECT_TRUE(Await(SignInWithLocalAccount()));
    // Progress is capped: 150 is stored as 100.
    EXPECT_TRUE(ReportAchievement("chapter", 150));
    EXPECT_EQ(GameService::Achievements(), (std::map<std::string, float>{{"chapter", 100}}));

    ShowAchievementsUI();
    Loop::RunFrames();
    EXPECT_EQ(Inspection::Find("standInText")->Text, "Achievements reported since the game started: 1");

    GameService::SignOut();
    // A second request after signing out comes back false instead of signing in again.
    EXPECT_FALSE(Await(SignInWithLocalAccount()));
}

TEST_F(ServicesTest, AChapterIsReportedByItsAchievement) {
    constexpr int FirstChapter = 101;
    TestTables::UsePacked();
    Await(SocialLeaderBoardManager::SignInWithLocalAccount());
    SocialLeaderBoardManager::ReportAchievement(FirstChapter);
    EXPECT_TRUE(GameService::Achievements().contains(MasterUtility::GetConstString("android_achievement_chapter101")));
}

TEST_F(ServicesTest, OnlyWebAddressesAreOpened) {
    EXPECT_TRUE(Links::Open("https://example.org/help?id=1"));
    // The last address has an accepted scheme but contains a line break, so the scheme alone does
    // not decide.
    for (const char* url : {"", "file:///etc/passwd", "--help", "javascript:alert(1)", "http://a\nb"}) {
        EXPECT_FALSE(Links::Open(url)) << url;
    }
    // A refused address must not replace the one opened before it.
    EXPECT_EQ(Links::LastOpened(), "https://example.org/help?id=1");
}

} // namespace
} // namespace Quor
