/*
 * Checks the purchase helpers against fixed expected values, in two groups. Plain functions run
 * without an engine: texts and numbers go through tables of actual and expected results, then
 * field copying and folder copying are tried on their own data. The scene helpers run in tests
 * built on EngineTest, where nodes are cloned, searched, switched and destroyed. Those scene steps
 * build on one another, so their order matters: the clone must be made before it is searched, and
 * a frame must pass before a destroyed node is gone.
 */
#include "purchases/iap/utility.h"

#include "base/files.h"
#include "base/shared_list.h"
#include "engine/physics/collider.h"
#include "purchases/iap/scene_utility.h"
#include "purchases/iap/value_utility.h"
#include "tests/support/engine_test.h"

#include <filesystem>
#include <map>

namespace Quor::QuorIAP {
namespace {

using namespace Utility;
using Numbers = std::vector<int>;

// KIND and LimitValue have real numbers, 2 and 3, but the helpers treat them as markers:
// IsEnumDefined(KIND) is false, and clamping LimitValue to Pear gives Pear.
enum class Fruit { Apple, Pear, KIND, LimitValue };

// RECORD names the fields that the helpers walk, and ToDefaultString prints them in that order. A
// field added here but not there would be missing from copies, comparisons and texts. Clone gives
// ListDeepClone a way to make a new basket.
struct Basket {
    NullableText Owner;
    Fruit Best = Fruit::Pear;
    SharedList<int> Counts;
    std::map<std::string, int> Prices;
    RECORD(Owner, Best, Counts, Prices)

    Shared<Basket> Clone() const { return Share(*this); }
};

TEST(PurchaseUtility, TextsComeOutAsExpected) {
    // A newline is escaped as %0d%0a, so one character becomes two escaped bytes. Unknown colour
    // names fall back to white. A text that is null prints as (null), while an empty list prints
    // as an empty pair of brackets.
    const std::pair<std::string, std::string> cases[] = {
        {BytesToHexString(Bytes{10, 255}), "0aff"},
        {Separate(1234567), "1,234,567"},
        {MyEscapeURL("a b+\n"), "a%20b%2B%0d%0a"},
        {EraseUtfBom("\uFEFFa"), "a"},
        {PathCombine("a/", "/b"), "a/b"},
        {ErasePathEndSeparator("a//"), "a"},
        {GetHtmlStringColor("#f00").ToHex(), Color::Red.ToHex()},
        {GetHtmlStringColor("no colour").ToHex(), Color::White.ToHex()},
        {GetTypeName(Share(Basket{})), "Basket"},
        {ToDefaultString(std::string("abc")), "\"abc\""},
        {ToDefaultString(Numbers{}), "<  >"},
        {ToDefaultString(Numbers{1, 2}), "< [0]=1, [1]=2 >"},
        {ToDefaultString(std::optional<int>()), "(null)"},
        {ToDefaultString(Basket{.Prices = {{"a", 1}}}),
         "Basket{\n    Owner=(null),\n    Best=Pear,\n    Counts=(null),\n    Prices=< [\"a\"]=1 >\n}"},
    };
    for (const auto& [actual, expected] : cases) {
        EXPECT_EQ(actual, expected);
    }
}

TEST(PurchaseUtility, NumbersComeOutAsExpected) {
    const std::map<int, int> twice{{1, 5}, {2, 5}};
    // Bools and enum comparisons are stored as 0 or 1 so that one table holds them all. Half a
    // second before the epoch gives 0, not -1. A name in the wrong case, "pear", falls back to
    // Apple, the enum's first value. A null list is not equal to an empty one, and ListFind
    // returns the element 4, not its index. From {1:5, 2:5}, the true variant yields two keys and
    // the false one yields the value 5 once.
    const std::pair<std::int64_t, std::int64_t> cases[] = {
        {IsEnumDefined(Fruit::Pear), true},
        {IsEnumDefined(Fruit::KIND), false},
        {EnumClamp(Fruit::LimitValue, Fruit::Pear) == Fruit::Pear, true},
        {GetEnumValue<Fruit>("Pear") == Fruit::Pear, true},
        {GetEnumValue<Fruit>("pear") == Fruit::Apple, true},
        {IsZenkaku("aé"), true},
        {IsZenkaku("ae"), false},
        {DateTimeToUnixTime(UnixTimeToDateTime("-5")), -5},
        {DateTimeToUnixTime(DateTime::UnixEpoch().AddSeconds(-0.5)), 0},
        {TryUnixTimeToDateTime("12a").has_value(), false},
        {Get2DFigureEdgeNumByVertexNum(2), 1},
        {Get2DFigureEdgeNumByVertexNum(3), 3},
        {RandomByPercent(0), false},
        {RandomByPercent(100), true},
        {ListEquals(SharedList<int>(), SharedList<int>::Empty()), false},
        {IsAllContains(Numbers{2, 2}, Numbers{1, 2}), true},
        {IsAllContains(Numbers{1, 2}, Numbers{2}), false},
        {ListFind(Numbers{1, 4}, [](int number) { return number > 1; }), 4},
        {GetListExceptDuplicationFromDic<true>(twice).size(), 2},
        {GetListExceptDuplicationFromDic<false>(twice).size(), 1},
    };
    for (int line = 0; const auto& [actual, expected] : cases) {
        EXPECT_EQ(actual, expected) << "case " << line++;
    }
    // Push and Pop work at the same end, so taking the 2 uncovers the 1, and Peek leaves it there.
    Numbers stack{1};
    Push(stack, 2);
    EXPECT_EQ(Pop(stack), 2);
    EXPECT_EQ(Peek(stack), 1);
}

TEST(PurchaseUtility, ACopySharesNothingThatCanBeCloned) {
    const auto source = Share(Basket{.Owner = "me", .Counts = {1}, .Prices = {{"a", 1}}});
    const auto copy = MakeShared<Basket>();

    // The destination comes first. It must already exist, as the fields are written into it.
    AllFieldsCopy(copy, source);
    EXPECT_TRUE(AllFieldsEquals(copy, source));
    // Changing the source's list after the copy shows whether the two baskets still share it: the
    // copy must keep {1} while the source holds {1, 2}.
    source->Counts.push_back(2);
    EXPECT_FALSE(AllFieldsEquals(copy, source));

    // Compares the handles, not the fields, so the clone has to be another object even though its
    // contents match.
    EXPECT_NE(ListDeepClone(std::vector{source})[0], source);
    EXPECT_THROW(AllFieldsCopy(copy, Shared<Basket>()), std::invalid_argument);
}

TEST(PurchaseUtility, AFolderIsCopiedWithoutItsHiddenFolders) {
    const TemporaryFolder folder;
    const std::string from = folder.Path() + "/from", to = folder.Path() + "/to";
    for (const char* name : {"/kept", "/sub/deep", "/.hidden/secret"}) {
        Files::Write(from + name, "new");
    }
    // This file stands in the way of "/kept" from the source, so its text tells whether the copy
    // replaced it.
    Files::Write(to + "/kept", "old");

    // The trailing slash on the source must not upset the target paths. With isSubTarget set,
    // "/sub/deep" comes along, while "/.hidden" is left out.
    FolderCopy(from + "/", to, /*isSubTarget=*/true, /*isOverwrite=*/false);

    EXPECT_EQ(Files::List(to, Files::Depth::Recursive), (std::vector{to + "/kept", to + "/sub/deep"}));
    std::filesystem::create_directory_symlink(to, folder.Path() + "/link");
    // The link leads back to the source folder, so every file would be copied onto itself. Opening
    // the target for writing first would empty it. The text "old" below therefore proves two
    // things: this copy did no harm, and the earlier one respected isOverwrite.
    FolderCopy(to, folder.Path() + "/link", true, /*isOverwrite=*/true);
    EXPECT_EQ(Files::ReadText(to + "/kept"), "old");
    EXPECT_THROW(FolderCopy(from + "/none", to, true, true), FileError);
}

using PurchaseSceneUtility = EngineTest;

TEST_F(PurchaseSceneUtility, ClonesAreSearchedSwitchedAndDestroyed) {
    const Ref<Node> original = Node::Create("original");
    Node::Create("leaf", original)->AddComponent<BoxCollider>();
    const Ref<Node> root = NewSceneObject(nullptr);
    root->SetLayer(3);
    root->SetPosition({5, 0, 0});

    // The position is relative to the new parent: root stands at x = 5 and the clone at 1, so the
    // leaf ends up at 6. The clone's subtree also takes over root's layer 3.
    const Ref<Node> clone = Instantiate(root, original, {1, 0, 0}, {});
    // A layer of -1 matches any layer. Asking for layer 1 below finds nothing, because the leaf is
    // on layer 3.
    const Ref<Node> leaf = SearchSceneObjectInChildren(root, "leaf", -1);
    EXPECT_EQ(leaf->Position().x, 6);
    EXPECT_EQ(leaf->Layer(), 3);
    EXPECT_FALSE(SearchSceneObjectInChildren(root, "leaf", 1));
    EXPECT_TRUE(ContainsSceneObjectInChildren(root, leaf));

    SetActiveWithChildren(clone, false);
    // Must still reach the collider although the clone's nodes were just switched off. The search
    // on the next line has to find inactive nodes too.
    SetRendererAndColliderRecursively(root, false);
    const Ref<Collider> collider = SearchComponentInChildren<Collider>(root, "leaf");
    EXPECT_FALSE(leaf->IsActiveSelf() || collider->IsEnabled());
    // The null entry must be passed over without stopping the rest.
    SetEnables({nullptr, collider}, 1);
    EXPECT_TRUE(collider->IsEnabled());

    DestroyResource(collider, /*withSceneObject=*/true);
    // Destruction takes effect as frames run, so the children are listed after one has passed. The
    // list starts with root itself, and the leaf is gone along with its collider.
    Loop::RunFrames(1);
    std::vector<Ref<Node>> left;
    GetChildrenAll(root, left);
    EXPECT_EQ(left, (std::vector{root, clone}));

    // The parent is the first argument. The clone keeps its local x of 1, so its world x drops to
    // 1 under the original, which stands at 0.
    SetParent(original, clone);
    SetLayerRecursively(original, 4);
    EXPECT_EQ(clone->Position().x, 1);
    EXPECT_EQ(clone->Layer(), 4);
}

TEST_F(PurchaseSceneUtility, AnEmptyReferenceIsFilledByNameOrPath) {
    Provide("tests/goods.xml", "<Node/>");
    const Ref<Node> shelf = Node::Create("shelf");
    Ref<Node> found, loaded, none;
    IfNullGetSceneObject(found, "shelf");
    IfNullGetResource(loaded, "tests/goods");
    IfNullGetResource(none, "tests/no_goods");
    // The reference is already filled, so the helper must leave it alone. The check below makes
    // sure that the shelf did not replace the loaded node.
    IfNullGetSceneObject(loaded, "shelf");
    EXPECT_EQ(found, shelf);
    EXPECT_TRUE(loaded && loaded != shelf && !none);
}

TEST_F(PurchaseSceneUtility, AHeightMovesToTheEdgeOfTheScreenAndAnErrorEndsTheGame) {
    // The two edges lie equally far from the given height: 10 + 808.16 and 10 - 808.16.
    EXPECT_NEAR(getYWithRatio(10, 1), 818.16, 0.01);
    EXPECT_NEAR(getYWithRatio(10, -1), -798.16, 0.01);

    ApplicationForceQuitWithError();
    EXPECT_TRUE(Loop::IsQuitRequested());
}

} // namespace
} // namespace Quor::QuorIAP
