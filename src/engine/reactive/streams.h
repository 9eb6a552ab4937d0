#pragma once

#include "engine/reactive/stream.h"

namespace Quor {

class Node;

/// Streams fed by the loop, and ways to combine streams. Clocks start at subscription.
namespace Streams {

/// Once a frame, from the frame after subscription, also at time scale 0.
Stream<> EveryFrame();
Stream<> NextFrame();
Stream<> TimerFrames(int frames);

/// Sends once, then completes.
Stream<> Timer(double seconds);
Stream<> TimerUnscaled(double seconds);

/// Sends 0, 1, 2... at most once a frame.
Stream<int> Interval(double seconds);
Stream<int> IntervalUnscaled(double seconds);

Stream<> Disabled(Ref<Node> node);

/// Sends at subscription and then once a frame.
Stream<> NowAndEveryFrame();

/// What `read` returns: at subscription, and whenever a frame finds it changed.
template <class Read>
auto ValueChanges(Read read) {
    return NowAndEveryFrame().Map(std::move(read)).DistinctUntilChanged();
}

template <class T>
Stream<T> Merge(const std::vector<Stream<T>>& streams) {
    std::vector<Detail::SourcePtr> sources;
    for (const Stream<T>& stream : streams) {
        sources.push_back(stream.Source());
    }
    return Stream<T>(Detail::Merge(std::move(sources)));
}

} // namespace Streams
} // namespace Quor
