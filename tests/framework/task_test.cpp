/*
 * Runs a task queue and an awaited tween frame by frame and checks what failure, cancellation and
 * removal leave behind. Promises held by the test take the place of real work, so the test decides
 * when a task ends, and frames are run between the steps to let the queue and the tween react.
 */
#include "engine/async/promise.h"
#include "engine/scene/node.h"
#include "framework/tasks/task_queue.h"
#include "framework/tasks/tween_awaiter.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;
using TaskTest = EngineTest;

TEST_F(TaskTest, AQueueKeepsDrainingPastFailuresAndRemovedWork) {
    const auto queue = New<TaskQueue>(2);
    const Ref<Node> leaver = Node::Create();
    // Never cancelled: its token only marks task 2, so that ClearWaitTasks can pick it out.
    const CancellationSource cleared;
    std::vector<Promise<>> work(6);
    std::vector<int> started;
    const auto add = [&](int index, Owner owner, CancellationToken token = {}) {
        const auto start = [&, index] {
            started.push_back(index);
            return work.at(index).GetTask();
        };
        queue->Add(owner, start, token);
    };
    add(0, queue);
    add(1, queue);
    add(2, queue, cleared.Token());
    add(3, leaver);
    queue->Add(queue, []() -> Task<> { throw std::runtime_error("at once"); });
    add(4, queue);
    add(5, queue);
    queue->ClearWaitTasks(cleared.Token());
    leaver->Destroy();
    Loop::RunFrames();
    EXPECT_THAT(started, ElementsAre(0, 1));

    // A failure and a cancellation free both places. Tasks 2 and 3 are gone, and the one that
    // throws at once gives its place back, so 4 and 5 start.
    work.at(0).SetError(std::make_exception_ptr(std::runtime_error("missing icon")));
    work.at(1).Cancel();
    Loop::RunFrames();
    EXPECT_THAT(started, ElementsAre(0, 1, 4, 5));
}

TEST_F(TaskTest, CancellingAnAwaitedTweenAppliesItsBehaviour) {
    for (const auto behaviour : {TweenCancelBehaviour::Kill, TweenCancelBehaviour::Complete}) {
        float shown = 0;
        CancellationSource source;
        const Tween tween = Tweens::To(Node::Create(), 0.0F, 1, 10, [&](float value) { shown = value; });
        const Task<> wait = TweenAwaiterExtension::ToAwaiter(tween, source.Token(), behaviour);
        // Cancelled before a frame has run, so only Complete can bring the value to 1.
        source.Cancel();
        Loop::RunFrames(2);

        EXPECT_EQ(wait.Status(), TaskStatus::Cancelled);
        EXPECT_FALSE(tween.IsActive());
        EXPECT_EQ(shown == 1, behaviour == TweenCancelBehaviour::Complete);
    }
}

} // namespace
} // namespace Quor
