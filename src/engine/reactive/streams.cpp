/*
 * Makes timers and intervals out of one shared subject that the loop fires in its Timers phase.
 * Each subscription to Ticks keeps its own due time and count and checks them at every pulse;
 * frame timers use the same code with the frame number as their clock.
 */
#include "engine/reactive/streams.h"

#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/scene/component.h"

namespace Quor::Streams {
namespace {

using Detail::Sink;
using Detail::SinkPtr;
using Clock = double (*)();

constexpr double TimeTolerance = 1e-5;

Subject<>& Frames() {
    static Subject<> frames;
    return frames;
}

const Loop::System FrameSender(Loop::Phase::Timers, [] { Frames().Send(); }, [] { Frames().ClearSubscribers(); });

Stream<int> Ticks(Clock clock, double period) {
    return Stream<int>(Detail::MakeSource([=](SinkPtr sink) {
        auto tick = [=, due = clock() + period, firstFrame = Time::FrameCount(), count = 0](const void*,
                                                                                            Sink& next) mutable {
            // The frame check keeps a period of 0 from sending in the frame of subscription.
            // Subscribed at 10.0 with period 1, a frame at 11.02 sends 0 and sets due to 12. If
            // the next comes at 14.5, it sends 1 and sets due to 14.5, not 13.
            if (Time::FrameCount() > firstFrame && clock() + TimeTolerance >= due) {
                // Keeps the beat, but does not catch up on beats that a long frame missed.
                due = std::max(due + period, clock());
                const int index = count++;
                next.Next(&index);
            }
        };
        Detail::Relay(Frames().Source(), tick)->Connect(std::move(sink));
    }));
}

double FrameClock() {
    return Time::FrameCount();
}

/// Turns a node's hook into a stream.
class LifeEvents final : public Component {
public:
    Subject<> Disabled;

private:
    void OnDisable() override { Disabled.Send(); }
};

} // namespace

Stream<> EveryFrame() {
    return Ticks(FrameClock, 1).AsUnit();
}

Stream<> NextFrame() {
    return TimerFrames(1);
}

// Subscribed in frame 10, 3 frames send in frame 13; 0 frames send in frame 11, as 1 does.
Stream<> TimerFrames(int frames) {
    return Ticks(FrameClock, frames).AsUnit().First();
}

Stream<> Timer(double seconds) {
    return Interval(seconds).AsUnit().First();
}

Stream<> TimerUnscaled(double seconds) {
    return IntervalUnscaled(seconds).AsUnit().First();
}

Stream<int> Interval(double seconds) {
    return Ticks(Time::Now, seconds);
}

Stream<int> IntervalUnscaled(double seconds) {
    return Ticks(Time::UnscaledNow, seconds);
}

Stream<> Disabled(Ref<Node> node) {
    return node->GetOrAddComponent<LifeEvents>()->Disabled;
}

Stream<> NowAndEveryFrame() {
    return Stream<>(Detail::MakeSource([](SinkPtr sink) {
        const Unit now;
        // Deliver holds back exceptions, so the frames are connected even if an operator fails on
        // this first value.
        Detail::Deliver(*sink, &now);
        Frames().Source()->Connect(std::move(sink));
    }));
}

} // namespace Quor::Streams
