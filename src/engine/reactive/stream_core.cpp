/*
 * Runs the untyped chains behind streams. Subscribing builds a chain from its end: the sink with
 * the callbacks goes to the outermost source, and operators wrap it in sinks of their own on the
 * way to the source that sends. Values then come down through Next, as pointers that may be gone
 * after the call. A sink that is done reports IsClosed, and Broadcaster drops it when it next
 * prunes. Callbacks may send, subscribe or dispose in turn, so state is mostly changed before a
 * call is passed on.
 */
#include "engine/reactive/stream_core.h"

#include "base/log.h"
#include "engine/async/scheduler.h"
#include "engine/loop/time.h"
#include "engine/reactive/stream.h"

#include <algorithm>
#include <fmt/core.h>
#include <limits>

namespace Quor {
namespace {

// Subscribers made and not yet closed. Each is counted down once, by whichever comes first of
// completion, cut and destruction.
int liveSubscriptions = 0;

} // namespace

int Subscription::LiveCount() {
    return liveSubscriptions;
}

void SubscriptionGroup::Clear() {
    // The list is taken out first, so that a subscription added while these are being cut lands in
    // the new list and survives.
    for (const Subscription& subscription : std::exchange(_subscriptions, {})) {
        subscription.Dispose();
    }
}

namespace Detail {
namespace {

/// The end of a chain: the callbacks that were given to `Subscribe`.
class Subscriber final : public Sink, public Tether {
public:
    Subscriber(std::function<void(const void*)> onNext, std::function<void()> onCompleted, std::source_location place)
        : _onNext(std::move(onNext)), _onCompleted(std::move(onCompleted)), _place(place) {
        ++liveSubscriptions;
    }
    ~Subscriber() override { Close(); }

    void Next(const void* value) override {
        if (!_isClosed) {
            Guarded([&] { _onNext(value); });
        }
    }

    void Complete() override {
        // Closed before the callback runs, so a value sent from inside it is dropped and a second
        // completion does nothing.
        if (Close() && _onCompleted) {
            Guarded(_onCompleted);
        }
        ReleaseCallbacks();
    }

    void Cut() override {
        Close();
        ReleaseCallbacks();
    }

    bool IsClosed() const override { return _isClosed; }

private:
    bool Close() {
        const bool wasOpen = !std::exchange(_isClosed, true);
        liveSubscriptions -= wasOpen;
        return wasOpen;
    }

    void Guarded(const auto& call) {
        ++_callDepth;
        const Scheduler::OwnWork work;
        try {
            call();
        } catch (const Cancelled&) {
        } catch (...) {
            Log::CurrentException(fmt::format("subscriber at {}:{}", _place.file_name(), _place.line()));
        }
        --_callDepth;
        ReleaseCallbacks();
    }

    void ReleaseCallbacks() {
        // A callback may end its own subscription, and clearing a function while it runs would
        // destroy its captures. If onNext leads to Complete, onCompleted runs at depth 2 and frees
        // nothing; the release comes when onNext returns and the depth is 0.
        if (_isClosed && _callDepth == 0) {
            _onNext = nullptr;
            _onCompleted = nullptr;
        }
    }

    std::function<void(const void*)> _onNext;
    std::function<void()> _onCompleted;
    std::source_location _place;
    int _callDepth = 0;
    bool _isClosed = false;
};

/// Finishes a task with the first value. It closes by itself when nobody holds the task any more.
class FirstValue final : public Sink {
public:
    FirstValue(const TaskStatePtr& task, void (*store)(TaskState&, const void*)) : _task(task), _store(store) {}
    // If the source drops the sink before any value, the task is abandoned here. After a value,
    // _task is empty and this does nothing.
    ~FirstValue() override { Complete(); }

    void Next(const void* value) override {
        if (const auto task = std::exchange(_task, {}).lock()) {
            _store(*task, value);
            Finish(task, TaskStatus::Succeeded);
        }
    }

    void Complete() override {
        if (const auto task = std::exchange(_task, {}).lock()) {
            Abandon(task);
        }
    }

    bool IsClosed() const override { return _task.expired(); }

private:
    std::weak_ptr<TaskState> _task;
    void (*_store)(TaskState&, const void*);
};

/// Passes values on until it has been completed as often as it has sources, and then completes once.
class Gate final : public Sink {
public:
    explicit Gate(SinkPtr next, int sourceCount = 1) : _next(std::move(next)), _openSources(sourceCount) {}

    void Next(const void* value) override {
        if (_openSources > 0) {
            _next->Next(value);
        }
    }

    void Complete() override {
        // The count may run below zero: with one source, a step that completes early makes it 0,
        // and the source's own completion makes it -1 and is ignored.
        if (--_openSources == 0) {
            _next->Complete();
        }
    }

    bool IsClosed() const override { return _openSources <= 0 || _next->IsClosed(); }

private:
    SinkPtr _next;
    int _openSources;
};

/// One operator of one subscription.
class RelaySink final : public Sink {
public:
    RelaySink(SinkPtr next, Step step) : _outlet(std::move(next)), _step(std::move(step)) {}

    void Next(const void* value) override {
        if (!IsClosed()) {
            _step(value, _outlet);
        }
    }

    void Complete() override { _outlet.Complete(); }
    bool IsClosed() const override { return _outlet.IsClosed(); }

private:
    Gate _outlet;
    Step _step;
};

/// Listens to the signal of `TakeUntil` or `SkipUntil` without keeping the subscription alive.
class SignalSink final : public Sink {
public:
    SignalSink(const SinkPtr& subscription, std::function<void(Sink&)> onSignal)
        : _subscription(subscription), _onSignal(std::move(onSignal)) {}

    void Next(const void*) override {
        // Emptied first, so the signal works once and the sink then counts as closed.
        if (const auto subscription = std::exchange(_subscription, {}).lock()) {
            _onSignal(*subscription);
        }
    }

    void Complete() override { _subscription.reset(); }

    bool IsClosed() const override {
        const auto subscription = _subscription.lock();
        return !subscription || subscription->IsClosed();
    }

private:
    std::weak_ptr<Sink> _subscription;
    std::function<void(Sink&)> _onSignal;
};

class FunctionSource final : public Source {
public:
    explicit FunctionSource(std::function<void(SinkPtr)> connect) : _connect(std::move(connect)) {}
    void Connect(SinkPtr sink) override { _connect(std::move(sink)); }

private:
    std::function<void(SinkPtr)> _connect;
};

} // namespace

void Broadcaster::Connect(SinkPtr sink) {
    if (_isClosed) {
        return;
    }
    if (!_isCompleted) {
        if (_sinks.size() == _sinks.capacity()) {
            Prune();
        }
        _sinks.push_back(sink);
    }
    // Read before the replay, which may itself lead to Complete. The sink is in the list by then
    // and is completed from there; the new flag would complete it twice.
    const bool isCompleted = _isCompleted;
    if (Replay) {
        Deliver(*sink, Replay);
    }
    if (isCompleted) {
        sink->Complete();
    }
}

void Broadcaster::Send(const void* value) {
    ++_sendDepth;
    // With a replay, suppose the first of two sinks answers 1 by sending 2. Both get 2 in the
    // inner call; the outer one then finds the count at 2 against its own 1 and stops, so the
    // second sink ends on 2.
    const unsigned send = ++_sendCount;
    // A subscriber may send in turn. Where the latest value counts, the others must not get the older one after it.
    const auto isOutdated = [&] { return Replay && send != _sendCount; };
    // Those who subscribe meanwhile are appended, and do not get this value.
    for (std::size_t i = 0, count = _sinks.size(); i < count && !isOutdated(); ++i) {
        // The copy keeps the sink alive if the list is cleared or reallocated during the call.
        // Clear leaves empty places in a running send.
        if (const SinkPtr sink = _sinks[i]) {
            Deliver(*sink, value);
        }
    }
    --_sendDepth;
    Prune();
}

void Broadcaster::Complete() {
    _isCompleted = true;
    const auto sinks = _sinks;
    Clear();
    for (const SinkPtr& sink : sinks) {
        if (sink) {
            sink->Complete();
        }
    }
}

void Broadcaster::Clear() {
    // During a send the places stay, emptied, because the loop in Send still counts over them. The
    // old sinks die only after the new list is in place, so their destructors find it whole.
    const auto dropped = std::exchange(_sinks, std::vector<SinkPtr>(_sendDepth > 0 ? _sinks.size() : 0));
}

bool Broadcaster::HasSinks() const {
    return std::ranges::any_of(_sinks, [](const SinkPtr& sink) { return sink && !sink->IsClosed(); });
}

void Broadcaster::Close() {
    _isClosed = true;
    Replay = nullptr;
    Clear();
}

void Broadcaster::Prune() {
    // Erasing would shift the places that a running Send counts over, so the outermost send does
    // it.
    if (_sendDepth == 0) {
        std::erase_if(_sinks, [](const SinkPtr& sink) { return !sink || sink->IsClosed(); });
    }
}

// Send relies on this: an exception would skip the remaining sinks and leave _sendDepth raised.
void Deliver(Sink& sink, const void* value) {
    try {
        sink.Next(value);
    } catch (...) {
        Log::CurrentException("stream operator");
    }
}

SourcePtr MakeSource(std::function<void(SinkPtr)> connect) {
    return std::make_shared<FunctionSource>(std::move(connect));
}

SourcePtr Relay(SourcePtr source, Step step) {
    return MakeSource([source = std::move(source), step = std::move(step)](SinkPtr sink) {
        // The step is copied here, not moved, so that each subscription starts from its initial
        // state.
        source->Connect(std::make_shared<RelaySink>(std::move(sink), step));
    });
}

SourcePtr Take(SourcePtr source, int count) {
    return Relay(std::move(source), [count](const void* value, Sink& next) mutable {
        // With a count of 2, left is 1 and then 0, which passes the second value and completes. It
        // is a copy because next.Next may bring in another value and lower the count again.
        const int left = --count;
        if (left >= 0) {
            next.Next(value);
        }
        if (left <= 0) {
            next.Complete();
        }
    });
}

SourcePtr Skip(SourcePtr source, int count) {
    return Relay(std::move(source), [count](const void* value, Sink& next) mutable {
        if (count > 0) {
            --count;
        } else {
            next.Next(value);
        }
    });
}

SourcePtr TakeUntil(SourcePtr source, SourcePtr signal) {
    return MakeSource([=](SinkPtr sink) {
        const SinkPtr relay = std::make_shared<Gate>(std::move(sink));
        // The signal is connected first, so one that sends on connection ends the stream before
        // the source can send.
        signal->Connect(std::make_shared<SignalSink>(relay, [](Sink& subscription) { subscription.Complete(); }));
        source->Connect(relay);
    });
}

SourcePtr SkipUntil(SourcePtr source, SourcePtr signal) {
    return MakeSource([=](SinkPtr sink) {
        const auto isOpen = std::make_shared<bool>(false);
        const SinkPtr relay = std::make_shared<RelaySink>(std::move(sink), [isOpen](const void* value, Sink& next) {
            if (*isOpen) {
                next.Next(value);
            }
        });
        signal->Connect(std::make_shared<SignalSink>(relay, [isOpen](Sink&) { *isOpen = true; }));
        source->Connect(relay);
    });
}

SourcePtr ThrottleFirst(SourcePtr source, double seconds, bool isUnscaled) {
    return Relay(std::move(source),
                 [=, openAt = std::numeric_limits<double>::lowest()](const void* value, Sink& next) mutable {
                     const double now = isUnscaled ? Time::UnscaledNow() : Time::Now();
                     if (now >= openAt) {
                         // Set before the value is passed on, so that one sent in answer is held
                         // back too. With 0.5 seconds, values at 1.0, 1.3 and 1.5 give 1.0 and
                         // 1.5.
                         openAt = now + seconds;
                         next.Next(value);
                     }
                 });
}

SourcePtr Merge(std::vector<SourcePtr> sources) {
    return MakeSource([sources = std::move(sources)](SinkPtr sink) {
        // All sources are counted before the first connects: if one of three completes at once,
        // two remain and the gate stays open.
        const auto relay = std::make_shared<Gate>(std::move(sink), static_cast<int>(sources.size()));
        for (const SourcePtr& source : sources) {
            source->Connect(relay);
        }
    });
}

SourcePtr ToUnit(SourcePtr source) {
    return Relay(std::move(source), [](const void*, Sink& next) {
        const Unit unit;
        next.Next(&unit);
    });
}

Subscription Subscribe(Source& source, Owner owner, std::function<void(const void*)> onNext,
                       std::function<void()> onCompleted, std::source_location place) {
    // Without an owner nothing is connected, and disposing the empty handle does nothing.
    if (!owner) {
        return {};
    }
    const auto subscriber = std::make_shared<Subscriber>(std::move(onNext), std::move(onCompleted), place);
    // Connecting may run the callbacks at once, so the owner gets its tether first.
    owner.Get()->Tie(subscriber);
    source.Connect(subscriber);
    return Subscription(subscriber);
}

TaskStatePtr AwaitFirst(Source& source, void (*store)(TaskState&, const void*)) {
    const TaskStatePtr task = NewTaskState();
    task->IsOpenEnded = true;
    // The sink holds the task weakly, and a source that replays may finish it before this returns.
    source.Connect(std::make_shared<FirstValue>(task, store));
    return task;
}

} // namespace Detail
} // namespace Quor
