/*
 * Checks the framework's small helpers: moving and copying nodes, row visibility, property
 * syncing, task waits, JSON maps, rich text, number parsing and the dump log. Tests on the
 * MarkupTest fixture can build a node tree from inline markup with Spawn or offer a resource by
 * name with Provide, then call a helper and compare what comes out. Where work is spread over
 * time, the test advances the loop itself with Loop::RunFrames before it looks at the outcome. The
 * last two tests need neither a scene nor the loop and use no fixture.
 */
#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/scroll_view.h"
#include "framework/extensions/number_extensions.h"
#include "framework/extensions/reactive_extensions.h"
#include "framework/extensions/string_extensions.h"
#include "framework/extensions/transform_extensions.h"
#include "framework/extensions/ui_extensions.h"
#include "framework/kestrel_framework.h"
#include "framework/tasks/task_util.h"
#include "framework/utility/dump_log.h"
#include "framework/utility/json_utils.h"
#include "tests/support/markup_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;
using ExtensionsTest = MarkupTest;

TEST_F(ExtensionsTest, AChannelChangesOneAxisAndKeepsTheOthers) {
    using namespace TransformExtension;
    const Ref<Node> parent = Spawn(R"(<Node position="10 0 0" scale="2"><Node position="1 2 3"/></Node>)");
    const Ref<Node> node = parent->Child(0);
    // World x 14 under a parent at x 10 with scale 2 is local (14 - 10) / 2 = 2, and local z goes
    // from 3 to 4.
    Set(node, Position, &Vector3::x, 14);
    Add(node, LocalPosition, &Vector3::z, 1);
    EXPECT_TRUE(Approximately(node->LocalPosition(), {2, 2, 4}));
    Set(node, EulerAngles, &Vector3::y, 90);
    EXPECT_LT(Angle(node->Forward(), Vector3::Right), 0.1F);

    // The points act as a cubic Bézier curve. At 0.5 they weigh 1/8, 3/8, 3/8 and 1/8, so x is (3
    // * 2 + 2) / 8 = 1 and y is (3 * 4 + 3 * 4) / 8 = 3.
    MoveJump(node, Vector3::Zero, {0, 4, 0}, {2, 4, 0}, {2, 0, 0}, 0.5F);
    EXPECT_TRUE(Approximately(node->LocalPosition(), {1, 3, 0}));
    SetParentAndReset(node, parent);
    EXPECT_TRUE(Approximately(node->Position(), parent->Position()));
}

TEST_F(ExtensionsTest, CopiesStandWhereTheirOriginalsDoAndRemovedChildrenLeaveAtOnce) {
    using namespace TransformExtension;
    const Ref<Node> root = Spawn(R"(
        <Node>
          <Node name="from"><Node name="to"/><Node name="leaf" position="1 2 3"/></Node>
          <Node name="to" position="5 0 0" scale="2"/>
        </Node>)");
    // Two nodes are called "to". The one nearer the root must win, although the one inside "from"
    // comes first in the markup.
    const Ref<Node> to = FindChildRecursive(root, "to");
    ASSERT_EQ(to->Parent(), root);
    CopyChildren(to, GetChildren(root->Child(0)));
    const Ref<Node> copy = to->FindChild("leaf");
    // The new parent stands at x 5 with scale 2, so the copy needs other local values to keep its
    // place and size in the world.
    EXPECT_TRUE(Approximately(copy->Position(), {1, 2, 3}));
    EXPECT_TRUE(Approximately(copy->WorldScale(), Vector3::One));
    EXPECT_EQ(GetRoot(copy), root);

    RemoveChildAt(to, 0);
    EXPECT_THAT(GetChildren(to), ElementsAre(copy));
    RemoveChildren(to);
    EXPECT_EQ(to->ChildCount(), 0);
    Loop::RunFrames();
    EXPECT_FALSE(copy);
}

TEST_F(ExtensionsTest, ARowIsVisibleWhileAnyOfItIsInTheView) {
    const Ref<Node> root = Spawn(R"(
        <Canvas>
          <Scroll anchor="center" size="200 150">
            <Column><Image name="a" height="100"/><Image name="b" height="100"/><Image name="c" height="100"/></Column>
          </Scroll>
        </Canvas>)");
    SceneObjectExtension::RebuildAllLayout(root);
    // Row b spans 100 to 200 of the column and the view shows the first 150, so half of b is seen,
    // while c starts at 200.
    const auto isVisible = [&](std::string_view row) {
        return Utility::CheckRowListItemVisible(root->GetComponentInChildren<ScrollView>(),
                                                root->FindDescendant(row)->GetComponent<RectTransform>());
    };
    EXPECT_TRUE(isVisible("b"));
    EXPECT_FALSE(isVisible("c"));
}

TEST_F(ExtensionsTest, SyncedPropertiesStartFromTheFirstAndFollowEachOther) {
    Property<int> first(1);
    Property<int> second(2);
    ReactiveExtension::SyncBoth(first, second, Node::Create());
    EXPECT_EQ(second.Value(), 1);
    second.Set(3);
    EXPECT_EQ(first.Value(), 3);
}

TEST_F(ExtensionsTest, RealTimeWaitsRunOnWhileTheGameIsPaused) {
    Time::SetScale(0);
    bool isOver = false;
    TaskUtil::WaitTime(0.5F, [&] { isOver = true; });
    const Task<> waiting = TaskUtil::WaitWhile([&] { return !isOver; });
    // Half a second lies between 25 and 35 frames here, so the first check comes too early and the
    // second late enough.
    Loop::RunFrames(25);
    EXPECT_FALSE(waiting.IsDone());
    Loop::RunFrames(10);
    EXPECT_TRUE(waiting.IsDone());
}

TEST_F(ExtensionsTest, ARoutineCanWaitForATask) {
    Kestrel::KestrelFramework::Init();
    const RoutineHandle routine = TaskExtension::AsTimedRoutine(TaskUtil::WaitOneFrame());
    EXPECT_TRUE(routine.IsRunning());
    Loop::RunFrames(2);
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(ExtensionsTest, AForgottenTaskFailsUnheard) {
    const Task<> failing = TaskUtil::WaitMilliSeocnds(1, [] { throw std::runtime_error("unheard"); });
    const Task<> forgotten = TaskExtension::FireAndForget(failing);
    Loop::RunFrames(2);
    ASSERT_TRUE(forgotten.IsDone());
    EXPECT_NO_THROW(forgotten.Result());
}

TEST_F(ExtensionsTest, AMapTravelsThroughJsonInItsOrder) {
    using Lists = Serialization<int, int>;
    Provide("map.json", JsonUtils::ToJson(Lists(OrderedMap<int, int>{{7, 1}, {3, 2}})));
    // The key 7 was put in before 3, so a container that sorts its keys would fail here.
    const OrderedMap<int, int> map = JsonUtils::LoadFromResources<Lists>("map.json").ToDictonary();
    EXPECT_THAT(map.Keys(), ElementsAre(7, 3));
    EXPECT_THAT(map.Values(), ElementsAre(1, 2));
}

TEST(Extensions, WrapTextsInTagsAndReadNumbersLeniently) {
    using namespace StringExtension;
    EXPECT_EQ(Bold(Red(Large("a"))), "<b><color=red><size=16>a</size></color></b>");
    EXPECT_EQ(Italic(Hyperlink("a b", "page")), "<i><link=page>a b</link></i>");
    EXPECT_EQ(ToNormalizationSpace("a b"), "a<alpha=#00>A<alpha=#FF>b");
    EXPECT_EQ(ToParseSlash(R"(a\b)"), "a/b");
    EXPECT_EQ(ToColor("no colour"), Color::Clear);
    EXPECT_EQ(ToIgnoreSpace("a b\u3000c"), "abc");
    // Text that is no number becomes 0 and keeps its place in the list.
    const std::string numbers[] = {"12", "x", "-3"};
    EXPECT_THAT(QuorStringExtensions::ParseLongToList(numbers), ElementsAre(12, 0, -3));

    char digits[] = "....";
    // The span leaves out the terminator. Writing starts at index 1 and the result is the number
    // of characters written, not the end index; 1000 needs four places where three remain.
    EXPECT_EQ(ToCharsNonAlloc(-42, std::span(digits, 4), 1), 3);
    EXPECT_STREQ(digits, ".-42");
    EXPECT_THROW(ToCharsNonAlloc(1000, std::span(digits, 4), 1), std::out_of_range);
}

TEST(DumpLog, CollectsLinesOnlyWhenDumping) {
    DumpLog on;
    DumpLog off(false);
    on.Append("a");
    off.Append("a");
    EXPECT_EQ(on.Buffer, "a\n");
    EXPECT_FALSE(off.Buffer);
    // Flushing empties the buffer, so the next line stands alone in it.
    on.Flush();
    on.Append("b");
    EXPECT_EQ(on.Buffer, "b\n");
}

} // namespace
} // namespace Quor
