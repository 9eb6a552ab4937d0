/*
 * Checks the order and number of values that subjects, properties, timers and operators deliver.
 * Watch subscribes a recorder owned by the persistent scene node and appends to _seen, so several
 * streams watched in one test end up in a single sequence.
 */
#include "engine/reactive/streams.h"
#include "engine/scene/scenes.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;

class StreamTest : public EngineTest {
protected:
    Subscription Watch(const Stream<int>& stream) {
        return stream.Subscribe(Scenes::Persistent(), [this](int value) { _seen.push_back(value); });
    }

    std::vector<int> _seen;
};

TEST_F(StreamTest, ThrowingSubscriberDoesNotStopTheNext) {
    Subject<int> subject;
    subject.Subscribe(Scenes::Persistent(), [] { throw std::runtime_error("broken"); });
    Watch(subject);
    subject.Send(1);
    EXPECT_THAT(_seen, ElementsAre(1));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("stream_test.cpp")));
}

TEST_F(StreamTest, SubscribingDisposingAndDestroyingDuringASend) {
    auto subject = std::make_unique<Subject<int>>();
    Subscription later;
    // On 1 the first watcher is disposed before its turn, and the new one joins too late for that
    // value. On 2 the new one hears it. On 3 the subject is destroyed in the middle of its own
    // send, so nothing follows, and 2 is all that was seen.
    subject->Subscribe(Scenes::Persistent(), [&](int value) {
        later.Dispose();
        if (value == 1) {
            Watch(*subject);
        } else if (value == 3) {
            subject.reset();
        }
    });
    later = Watch(*subject);
    for (const int value : {1, 2, 3}) {
        subject->Send(value);
    }
    EXPECT_THAT(_seen, ElementsAre(2));
}

TEST_F(StreamTest, Operators) {
    using Ints = Stream<int>;
    static constexpr auto IsLarge = [](int value) { return value >= 3; };
    const std::pair<Ints (*)(Ints), std::vector<int>> cases[] = {
        {[](Ints in) { return in.Skip(1).Take(2); }, {2, 2}},
        {[](Ints in) { return in.DistinctUntilChanged(); }, {1, 2, 3, 1}},
        {[](Ints in) { return in.TakeUntil(in.Filter(IsLarge)); }, {1, 2, 2}},
        {[](Ints in) { return in.SkipUntil(in.Filter(IsLarge)); }, {3, 1}},
        {[](Ints in) { return in.First().Merge(in.Filter(IsLarge)); }, {1, 3}},
        {[](Ints in) { return in.ThrottleFirst(0.25); }, {1, 3}},
        {[](Ints in) { return in.Pairwise().Map([](auto pair) { return pair.second - pair.first; }); }, {1, 0, 1, -2}},
    };
    for (const auto& [apply, expected] : cases) {
        Subject<int> subject;
        _seen.clear();
        Watch(apply(subject));
        for (const int value : {1, 2, 2, 3, 1}) {
            subject.Send(value);
            // Spaces the values for ThrottleFirst(0.25): 1 passes at 0, both 2s fall inside the
            // window, 3 passes at 0.3 and the last 1 is dropped at 0.4.
            Loop::RunSeconds(0.1);
        }
        EXPECT_EQ(_seen, expected);
    }
}

TEST_F(StreamTest, PropertiesAndOneShotsReplay) {
    Property<int> property(1);
    OnceSubject<int> once;
    Watch(property);
    // Setting the value it already has sends nothing.
    property.Set(1);
    property.Set(2);
    once.Send(7);
    once.Send(8);
    // Subscribed after both sends, yet it still gets 7; the second send had no effect.
    Watch(once);
    EXPECT_THAT(_seen, ElementsAre(1, 2, 7));
    EXPECT_EQ(property.ToTask().Result(), 2);
}

TEST_F(StreamTest, APropertySetByASubscriberLeavesNobodyWithTheOlderValue) {
    Property<int> property(0);
    // This subscriber sets 2 while 1 is still being delivered. The watcher after it must skip 1,
    // or it could end up with the older value last.
    property.Subscribe(Scenes::Persistent(), [&](int value) {
        if (value == 1) {
            property.Set(2);
        }
    });
    Watch(property);
    property.Set(1);
    EXPECT_THAT(_seen, ElementsAre(0, 2));
}

TEST_F(StreamTest, IntervalsAndPolledValuesFollowTheLoop) {
    int polled = 10;
    Watch(Streams::ValueChanges([&] { return polled; }));
    Watch(Streams::Interval(0.5));
    // The polled value arrives first, then the interval counts 0 at 0.5 and 1 at 1 second.
    Loop::RunSeconds(1);
    polled = 20;
    Loop::RunFrames(2);
    EXPECT_THAT(_seen, ElementsAre(10, 0, 1, 20));
}

} // namespace
} // namespace Quor
