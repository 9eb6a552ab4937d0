/*
 * Pins down what becomes of coroutines, subscriptions, hooks and handles when the node, scene or
 * routine they depend on ends. Most tests start some work, destroy or deactivate its host, step
 * the loop by hand and then compare a journal of what still ran. Destroy takes effect while the
 * loop runs, so the loop has to be stepped between the call and the checks. Tests that provoke a
 * logged error collect it with TakeErrors.
 */
#include "base/scope_guard.h"
#include "engine/async/background.h"
#include "engine/async/scheduler.h"
#include "engine/engine.h"
#include "engine/reactive/streams.h"
#include "engine/scene/component_pool.h"
#include "engine/scene/lookup.h"
#include "engine/scene/scenes.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;
using Journal = Shared<std::vector<std::string>>;

/// Writes down its hooks, and has one coroutine for each way of waiting.
class Actor : public Component {
public:
    // Shared, so that a test can copy the pointer first and still read the notes after the actor
    // has been destroyed.
    Journal Notes = MakeShared<std::vector<std::string>>();
    Ref<Node> Partner;
    Subject<int> Signal;

    // Kept out of line so that the function has a frame of its own: a test expects the error to
    // name Actor::WakePartner, not its caller.
    [[gnu::noinline]] void WakePartner() const { Partner->SetActive(true); }

    // Called directly instead of through StartRoutine, this outlasts its actor's destruction. The
    // delay ends and "carried on" is written, then using the dead node ends the task as cancelled,
    // so the last note is never reached.
    Task<> AfterDelay() {
        co_await Delay(1);
        Notes->push_back("carried on");
        GetNode()->SetActive(true);
        Notes->push_back("used a dead handle");
    }

    Task<> DoLater(std::function<void()> work) {
        co_await Delay(1);
        work();
    }

    Task<> WaitFor(int what) {
        // The guard writes however the coroutine ends, while "resumed" needs the wait to finish
        // normally. Finding only "unwound" therefore proves a cancellation.
        const ScopeGuard guard([this] { Notes->push_back("unwound"); });
        if (what == 0) {
            co_await WaitUntil([] { return false; });
        } else {
            co_await Signal;
        }
        Notes->push_back("resumed");
    }

    // Inner's guard runs before this one, so a cancelled pair leaves "inner ended" and then "outer
    // ended". "outer finished" appears only if Inner runs to its end.
    Routine Outer(bool stopsItself) {
        const ScopeGuard guard([this] { Notes->push_back("outer ended"); });
        co_await Inner(stopsItself);
        Notes->push_back("outer finished");
    }

    Routine UntilHidden() {
        const ScopeGuard guard([this] { Notes->push_back("ended"); });
        const int firstFrame = Time::FrameCount();
        // The condition ends the routine that is waiting on it and then still reads its captured
        // string, so the closure must stay alive until it returns. Answering false in the first
        // frame makes sure the deactivation happens in a later check and not while the routine is
        // being started.
        co_await WaitUntil([this, firstFrame, question = std::string("asked")] {
            if (Time::FrameCount() == firstFrame) {
                return false;
            }
            GetNode()->SetActive(false);
            Notes->push_back(question);
            return true;
        });
        Notes->push_back("carried on");
    }

private:
    Routine Inner(bool stopsItself) {
        const ScopeGuard guard([this] { Notes->push_back("inner ended"); });
        co_await NextFrame();
        if (stopsItself) {
            // Deactivating the host does not stop the code here at once. The routine goes on to
            // the Delay below and ends there.
            GetNode()->SetActive(false);
        }
        co_await Delay(1);
    }

    void OnDestroy() override {
        // Reads the partner's name while the partner may be going in the same batch, which works
        // only if handles stay valid until the hooks of the batch have run.
        if (Partner) {
            Notes->push_back("saw " + Partner->Name);
        }
    }
};
REGISTER_COMPONENT(Actor);

// Calls is static so that Early can write into the same string and the test can read it once the
// node is gone. It must be cleared before use.
class Hooked : public Component {
public:
    static inline std::string Calls;

private:
    void OnCreate() override { Calls += "create "; }
    void OnEnable() override { Calls += "enable "; }
    void Start() override { Calls += "start "; }
    void Update() override { Calls += "update "; }
    void LateUpdate() override { Calls += "late "; }
    void OnDisable() override { Calls += "disable "; }
    void OnDestroy() override { Calls += "destroy "; }
};

/// Makes a node while its scene goes.
class Litterer : public Component {
    void OnDestroy() override { Node::Create("litter"); }
};
REGISTER_COMPONENT(Litterer);

class Early : public Component {
public:
    // Puts Early's Start before that of Hooked, although the test adds Early second.
    static constexpr int ExecutionOrder = -1;

private:
    void Start() override {
        Hooked::Calls += "early ";
        throw std::runtime_error("broken start");
    }
};

class Worker : public Object {
public:
    Routine Work() { co_await Delay(1); }
};

class LifetimeTest : public EngineTest {
protected:
    Ref<Actor> NewActor(std::string name = "actor") { return Node::Create(name)->AddComponent<Actor>(); }
};

TEST_F(LifetimeTest, HooksRunInOrderAndOneThatThrowsStopsNoOther) {
    Hooked::Calls.clear();
    const Ref<Node> node = Node::Create("thing");
    node->SetActive(false);
    node->AddComponent<Hooked>();
    node->AddComponent<Early>();
    // On an inactive node only OnCreate runs; the other hooks wait for the activation.
    Loop::RunFrames(2);
    EXPECT_EQ(Hooked::Calls, "create ");

    node->SetActive(true);
    // The node is marked for destruction before its first active frame, yet Start, Update and
    // LateUpdate still run in that frame, and only then come the disable and destroy hooks.
    node->Destroy();
    Loop::RunFrames(2);
    EXPECT_EQ(Hooked::Calls, "create enable early start update late disable destroy ");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Early on Untitled/thing: broken start")));
    EXPECT_THROW(node->SetActive(true), NullError);
}

TEST_F(LifetimeTest, AnErrorNamesTheFunctionThatUsedTheHandle) {
    const Ref<Actor> actor = NewActor();
    EXPECT_THAT([&] { actor->WakePartner(); },
                ThrowsMessage<NullError>("use of an empty or dead Ref<Node> in Actor::WakePartner"));
}

TEST_F(LifetimeTest, DestroyHooksOfOneBatchStillSeeEachOther) {
    const Ref<Actor> first = NewActor("first");
    const Ref<Actor> second = NewActor("second");
    // Both actors write into one journal, which makes the order between them visible.
    const Journal notes = second->Notes = first->Notes;
    first->Partner = second->GetNode();
    second->Partner = first->GetNode();
    first->GetNode()->Destroy();
    second->GetNode()->Destroy();
    Loop::RunFrames();
    EXPECT_THAT(*notes, ElementsAre("saw second", "saw first"));
}

TEST_F(LifetimeTest, ObjectDestroyedWithEverythingPending) {
    const Ref<Actor> actor = NewActor();
    const Journal notes = actor->Notes;
    Subject<> outside;
    outside.Subscribe(actor, [notes] { notes->push_back("subscriber"); });
    Streams::Timer(0.5).Subscribe(actor, [notes] { notes->push_back("timer"); });
    // Only the last task is a routine of the actor; the others are plain calls on it. The
    // routine's guards write first, then those of the two waits, and AfterDelay comes last because
    // its delay runs its full second.
    const std::vector<Task<>> tasks{actor->AfterDelay(), actor->WaitFor(0), actor->WaitFor(1),
                                    actor->StartRoutine(actor->Outer(false))};

    actor->GetNode()->Destroy();
    Loop::RunSeconds(2);
    outside.Send();

    EXPECT_THAT(*notes, ElementsAre("inner ended", "outer ended", "unwound", "unwound", "carried on"));
    for (const Task<>& task : tasks) {
        EXPECT_EQ(task.Status(), TaskStatus::Cancelled);
    }
    EXPECT_EQ(Scheduler::LiveTaskCount(), 0);
    EXPECT_EQ(Subscription::LiveCount(), 0);
}

TEST_F(LifetimeTest, WhoHearsOfTheWorkOfADestroyedObjectIsNoOrphan) {
    std::vector<bool> isOrphaned;
    const auto note = [&] { isOrphaned.push_back(Scheduler::IsOrphaned()); };
    Subject<> news;
    news.Subscribe(NewActor("heir"), note);
    const Ref<Actor> actor = NewActor();
    // The heir's subscriber runs on behalf of a living owner, so it is no orphan even when the
    // dead actor's task sends the news. The direct call to note that follows has only the dead
    // actor behind it.
    actor->DoLater([&] {
        news.Send();
        note();
    });
    actor->GetNode()->Destroy();
    Loop::RunSeconds(2);
    EXPECT_THAT(isOrphaned, ElementsAre(false, true));
}

TEST_F(LifetimeTest, SceneUnloadedUnderAWaitingTaskCancelsIt) {
    Provide("scenes/old_room.xml", "<Scene><Actor/></Scene>");
    Provide("scenes/new_room.xml", "<Scene/>");
    const Ref<Node> old = Scenes::LoadNow("OldRoom");
    // The lambda captures nothing because its closure is gone at the end of this statement, while
    // the coroutine waits on. Only the awaited Signal ties the task to the old scene.
    const Task<int> waiting = []() -> Task<int> { co_return co_await FindComponent<Actor>()->Signal; }();

    const auto load = Scenes::Load("NewRoom", LoadMode::Additive);
    // While activation is held back the load stops at HeldProgress, however many frames pass. Once
    // allowed, one frame is enough to bring the scene in.
    load->AllowActivation = false;
    Loop::RunFrames(3);
    EXPECT_EQ(load->Progress, SceneLoad::HeldProgress);
    load->AllowActivation = true;
    Loop::RunFrames();
    EXPECT_EQ(Scenes::Loaded().size(), 2u);

    const Task<> unloading = Scenes::Unload(old);
    Loop::RunFrames(2);
    EXPECT_TRUE(unloading.IsDone());
    EXPECT_EQ(waiting.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(Scenes::Active()->Name, "NewRoom");
    EXPECT_FALSE(FindComponent<Actor>(Inactive::Include));
}

TEST_F(LifetimeTest, ASceneThatIsLoadedAloneIsActiveWhateverTheOldOneLeaves) {
    Provide("scenes/old_room.xml", "<Scene><Litterer/></Scene>");
    Provide("scenes/new_room.xml", "<Scene/>");
    Scenes::LoadNow("OldRoom");
    // Without LoadMode::Additive the new scene replaces the old one, whose Litterer creates a node
    // during its destruction. That node must neither keep the old scene loaded nor change which
    // one is active.
    Scenes::Load("NewRoom");
    Loop::RunFrames();
    EXPECT_EQ(Scenes::Active()->Name, "NewRoom");
    EXPECT_THAT(Scenes::Loaded(), ElementsAre(Scenes::Active()));
}

TEST_F(LifetimeTest, RoutineThatDeactivatesItsHostEndsAtItsNextWait) {
    const Ref<Actor> actor = NewActor();
    const RoutineHandle routine = actor->StartRoutine(actor->Outer(true));
    Loop::RunSeconds(2);
    EXPECT_THAT(*actor->Notes, testing::UnorderedElementsAre("inner ended", "outer ended"));
    EXPECT_EQ(routine.Status(), TaskStatus::Cancelled);
}

TEST_F(LifetimeTest, AConditionMayEndItsOwnRoutine) {
    const Ref<Actor> actor = NewActor();
    const RoutineHandle routine = actor->StartRoutine(actor->UntilHidden());
    Loop::RunFrames(2);
    // The condition did return true, but its routine had already been ended by the deactivation,
    // so "carried on" is missing.
    EXPECT_THAT(*actor->Notes, ElementsAre("asked", "ended"));
    EXPECT_EQ(routine.Status(), TaskStatus::Cancelled);
}

TEST_F(LifetimeTest, PlainObjectOutlivesItsOwnerUntilItsRoutineEnds) {
    Owned<Worker> owner = New<Worker>();
    const Ref<Worker> worker = owner;
    NewActor()->StartRoutine(worker->Work());
    // The running routine now keeps the worker alive by itself. Its delay lasts one second, so the
    // worker is there at 0.5 and gone at 1.1.
    owner = nullptr;
    Loop::RunSeconds(0.5);
    EXPECT_TRUE(worker);
    Loop::RunSeconds(0.6);
    EXPECT_FALSE(worker);
}

TEST_F(LifetimeTest, OnlyUnscaledWaitsGoOnAtTimeScaleZero) {
    Time::SetScale(0);
    const Task<> scaled = Delay(0.1);
    const Task<> others = WhenAll({DelayUnscaled(0.1), DelayFrames(6)});
    // WhenAny gives the index of the first task to finish, and 1 stands for others. DelayFrames(6)
    // holds that one back through the fifth frame.
    const Task<int> first = WhenAny({scaled, others});
    Loop::RunFrames(5);
    EXPECT_FALSE(first.IsDone());
    Loop::RunFrames();
    EXPECT_EQ(first.Result(), 1);
    EXPECT_FALSE(scaled.IsDone());
}

TEST_F(LifetimeTest, ErrorsAreLoggedOnlyWhenNobodyAwaitsThem) {
    const auto fail = [](std::string cause) -> Task<> {
        co_await RunInBackground([cause] { throw std::runtime_error(cause); });
    };
    fail("dropped");
    // The failing task is passed as a parameter, which the coroutine keeps; a capture would go
    // with the temporary closure.
    const Task<bool> caught = [](Task<> failing) -> Task<bool> {
        try {
            co_await failing;
        } catch (const std::exception&) {
            co_return true;
        }
        co_return false;
    }(fail("awaited"));
    CancellationSource source;
    const Task<> cancelled = Delay(5, source.Token());
    source.Cancel();

    Loop::RunFrames();
    EXPECT_TRUE(caught.Result());
    EXPECT_EQ(cancelled.Status(), TaskStatus::Cancelled);
    // Only the dropped failure is logged, with the file it came from. The awaited one was caught,
    // and a cancellation does not count as an error.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::AllOf(HasSubstr("lifetime_test.cpp"), HasSubstr("dropped"))));
}

TEST_F(LifetimeTest, PoolReusesAndLookupsSkipWhatIsIdle) {
    const Ref<Actor> original = NewActor();
    original->GetNode()->SetTag("Enemy");
    original->GetNode()->SetActive(false);
    ComponentPool<Actor> pool(original, nullptr);
    const Ref<Actor> first = pool.Rent();
    const Ref<Actor> second = pool.Rent();
    pool.Return(first);
    // Returning the same actor twice must not store it twice: after one more Rent the idle count
    // has to be 0, not 1.
    pool.Return(first);
    EXPECT_THAT(FindComponents<Actor>(), ElementsAre(second));
    EXPECT_THAT(FindNodesWithTag("Enemy"), ElementsAre(second->GetNode()));
    EXPECT_EQ(pool.Rent(), first);
    EXPECT_EQ(pool.IdleCount(), 0);
}

TEST_F(LifetimeTest, ReparentingKeepsThePoseThatIsAskedFor) {
    const Ref<Node> parent = Node::Create();
    parent->SetPosition({1, 0, 0});
    parent->SetRotation(Quaternion::Euler(0, 90, 0));
    parent->SetLocalScale({2, 2, 2});
    // With LocalPose the child's (0, 0, 1) is scaled to (0, 0, 2), turned to (2, 0, 0) and moved
    // to (3, 0, 0). With WorldPose it stays where it was.
    for (const auto& [keep, expected] : {std::pair(Keep::WorldPose, Vector3{0, 0, 1}), {Keep::LocalPose, {3, 0, 0}}}) {
        const Ref<Node> child = Node::Create();
        child->SetPosition({0, 0, 1});
        child->SetParent(parent, keep);
        EXPECT_LT(Distance(child->Position(), expected), 1e-5f);
        // The child already hangs under parent, so this would close a cycle.
        EXPECT_THROW(parent->SetParent(child), std::logic_error);
    }
}

} // namespace
} // namespace Quor
