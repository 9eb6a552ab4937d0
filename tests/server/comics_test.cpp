/*
 * Tests how comics are listed, marked as read and kept out of battle drops. The fixture gives the
 * account one comic before sign-up, and the tests sign up themselves, so that they can replace
 * tables first.
 */
#include "protocol/models/battle.h"
#include "protocol/models/comic.h"
#include "protocol/schema/drop_groups.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int OwnedComicItem = 500001;
constexpr int OtherComicItem = 500002;

class Comics : public ServerTest {
protected:
    Comics() {
        Scenario.Account.Items = SharedList<ItemObject>::Empty();
        Scenario.Account.Items.push_back({.ItemId = OwnedComicItem, .ItemCount = 1});
    }
};

TEST_F(Comics, OnlyAnOwnedOneIsMarkedAsReadAsOftenAsAsked) {
    SignUp();
    EXPECT_EQ(CodeOf("/comic/view_comic", ViewComicRequest{.ComicId = 2}), Code::UserItemNotFound);
    // The first pass finds the comic unread and marks it; the second finds it read and marks it
    // again. IsViewed is 1 both times, so it is a flag and not a counter.
    for (const int wasViewed : {0, 1}) {
        const auto owned = Post<GetComicListResponse>("/comic/get_comic_list").UserComics;
        ASSERT_EQ(owned.Count(), 1);
        EXPECT_EQ(owned.at(0)->IsViewed, wasViewed);
        EXPECT_EQ(Post<ViewComicResponse>("/comic/view_comic", ViewComicRequest{.ComicId = 1}).UserComic->IsViewed, 1);
    }
}

TEST_F(Comics, AnOwnedOneNeverDrops) {
    const auto alwaysDrops = [](int itemId) {
        return TestTables::RowCells{
            {"GroupId", 2}, {"Prob", 1000}, {"ItemId", itemId}, {"ItemQuantityMin", 1}, {"ItemQuantityMax", 1}};
    };
    // The rows differ only in their item, so the single drop shows that owning the first comic is
    // what keeps it out.
    Use<MasterData::DropGroups>({alwaysDrops(OwnedComicItem), alwaysDrops(OtherComicItem)});
    SignUp();
    const StartBattleRequest request{.ChapterId = 101, .UserParty = Owned().UserParty};
    const auto drops = Post<StartBattleResponse>("/battle/start_battle", request).StageDropItems;
    ASSERT_EQ(drops.Count(), 1);
    EXPECT_EQ(drops.at(0)->ItemId, OtherComicItem);
}

} // namespace
} // namespace Quor::LocalServer
