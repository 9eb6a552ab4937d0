#pragma once

#include "engine/async/task.h"
#include "engine/reactive/subscription.h"

#include <functional>

/// The untyped half of streams. Values travel as pointers, so that most operators are compiled once for all types.
namespace Quor::Detail {

/// Receives the values of one subscription. A source forgets a sink once it is closed.
class Sink {
public:
    virtual ~Sink() = default;
    virtual void Next(const void* value) = 0;
    virtual void Complete() = 0;
    virtual bool IsClosed() const = 0;
};
using SinkPtr = std::shared_ptr<Sink>;

class Source {
public:
    virtual ~Source() = default;
    virtual void Connect(SinkPtr sink) = 0;
};
using SourcePtr = std::shared_ptr<Source>;

/// The source behind subjects and properties.
class Broadcaster final : public Source {
public:
    void Connect(SinkPtr sink) override;
    void Send(const void* value);
    void Complete();
    void Clear();
    bool HasSinks() const;

    /// Nothing will be sent any more, and nobody is told.
    void Close();

    /// What a new subscriber is sent first, if anything.
    const void* Replay = nullptr;

private:
    void Prune();

    std::vector<SinkPtr> _sinks;
    int _sendDepth = 0;
    unsigned _sendCount = 0;
    bool _isCompleted = false;
    bool _isClosed = false;
};

/// An operator's work on one value. Each subscription gets its own copy, so it may keep state.
using Step = std::function<void(const void* value, Sink& next)>;

/// Sends a value, and logs what an operator throws.
void Deliver(Sink& sink, const void* value);

SourcePtr MakeSource(std::function<void(SinkPtr)> connect);
SourcePtr Relay(SourcePtr source, Step step);
SourcePtr Take(SourcePtr source, int count);
SourcePtr Skip(SourcePtr source, int count);
SourcePtr TakeUntil(SourcePtr source, SourcePtr signal);
SourcePtr SkipUntil(SourcePtr source, SourcePtr signal);
SourcePtr ThrottleFirst(SourcePtr source, double seconds, bool isUnscaled);
SourcePtr Merge(std::vector<SourcePtr> sources);
SourcePtr ToUnit(SourcePtr source);

Subscription Subscribe(Source& source, Owner owner, std::function<void(const void*)> onNext,
                       std::function<void()> onCompleted, std::source_location place);
TaskStatePtr AwaitFirst(Source& source, void (*store)(TaskState&, const void*));

} // namespace Quor::Detail
