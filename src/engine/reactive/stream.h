#pragma once

#include "engine/reactive/stream_core.h"

#include <optional>

namespace Quor {

/// The value of a stream that only says "now".
struct Unit {
    bool operator==(const Unit&) const = default;
};

/// Values over time, delivered synchronously in the order of subscription. A cheap handle: pass it by value.
/// Every callback may take the value or take nothing.
template <class T = Unit>
class Stream {
public:
    explicit Stream(Detail::SourcePtr source) : _source(std::move(source)) {}

    /// Lasts until it is disposed or `owner` is destroyed.
    template <class OnNext>
    Subscription Subscribe(Owner owner, OnNext onNext, std::function<void()> onCompleted = {},
                           std::source_location place = std::source_location::current()) const {
        auto untyped = [onNext = std::move(onNext)](const void* value) mutable { Call(onNext, value); };
        return Detail::Subscribe(*_source, owner, std::move(untyped), std::move(onCompleted), place);
    }

    /// Subscribes now for one value. Cancelled if the stream ends or goes without one. `co_await stream` does this.
    Task<T> ToTask() const {
        const auto store = [](Detail::TaskState& task, const void* value) { task.Store(Typed(value)); };
        return Task<T>(Detail::AwaitFirst(*_source, store));
    }
    auto operator co_await() const { return ToTask().operator co_await(); }

    template <class Convert>
    auto Map(Convert convert) const {
        using Result = std::remove_cvref_t<decltype(Call(convert, nullptr))>;
        return Then<Result>([convert](const void* value, Detail::Sink& next) mutable {
            const Result result = Call(convert, value);
            next.Next(&result);
        });
    }

    /// Sends `value` in place of each value.
    template <class U>
    Stream<U> MapTo(U value) const {
        return Then<U>([value](const void*, Detail::Sink& next) { next.Next(&value); });
    }

    template <class Test>
    Stream Filter(Test test) const {
        return Then<T>([test](const void* value, Detail::Sink& next) mutable {
            if (Call(test, value)) {
                next.Next(value);
            }
        });
    }

    Stream DistinctUntilChanged() const {
        return Filter([last = std::optional<T>()](const T& value) mutable {
            const bool isNew = !last || !(*last == value);
            last = value;
            return isNew;
        });
    }

    /// Each value but the first, as (previous, current).
    auto Pairwise() const {
        return Then<std::pair<T, T>>([last = std::optional<T>()](const void* value, Detail::Sink& next) mutable {
            if (const auto previous = std::exchange(last, Typed(value))) {
                const std::pair<T, T> pair(*previous, Typed(value));
                next.Next(&pair);
            }
        });
    }

    Stream First() const { return Take(1); }
    Stream Take(int count) const { return Stream(Detail::Take(_source, count)); }
    Stream Skip(int count) const { return Stream(Detail::Skip(_source, count)); }

    template <class U>
    Stream TakeUntil(const Stream<U>& signal) const {
        return Stream(Detail::TakeUntil(_source, signal.Source()));
    }

    template <class U>
    Stream SkipUntil(const Stream<U>& signal) const {
        return Stream(Detail::SkipUntil(_source, signal.Source()));
    }

    /// Passes a value, then drops those of the following seconds.
    Stream ThrottleFirst(double seconds) const { return Stream(Detail::ThrottleFirst(_source, seconds, false)); }
    Stream ThrottleFirstUnscaled(double seconds) const { return Stream(Detail::ThrottleFirst(_source, seconds, true)); }

    Stream Merge(const Stream& other) const { return Stream(Detail::Merge({_source, other._source})); }
    Stream<Unit> AsUnit() const { return Stream<Unit>(Detail::ToUnit(_source)); }

    const Detail::SourcePtr& Source() const { return _source; }

private:
    static const T& Typed(const void* value) { return *static_cast<const T*>(value); }

    template <class Callback>
    static decltype(auto) Call(Callback& callback, const void* value) {
        if constexpr (std::is_invocable_v<Callback&, const T&>) {
            return callback(Typed(value));
        } else {
            return callback();
        }
    }

    template <class Result>
    Stream<Result> Then(Detail::Step step) const {
        return Stream<Result>(Detail::Relay(_source, std::move(step)));
    }

    Detail::SourcePtr _source;
};

namespace Detail {

/// A stream that its holder feeds. When the holder goes, its subscriptions end and its awaiters are cancelled.
template <class T>
class FedStream : public Stream<T> {
public:
    FedStream() : Stream<T>(std::make_shared<Broadcaster>()) {}
    FedStream(const FedStream&) = delete;
    FedStream& operator=(const FedStream&) = delete;
    ~FedStream() { Core().Close(); }

    bool HasSubscribers() const { return Core().HasSinks(); }

    /// Ends every subscription made so far, without completing it.
    void ClearSubscribers() { Core().Clear(); }

protected:
    Broadcaster& Core() const { return static_cast<Broadcaster&>(*this->Source()); }

    void Broadcast(const T& value) const {
        const SourcePtr keepAlive = this->Source(); // A subscriber may destroy the holder.
        Core().Send(&value);
    }
};

} // namespace Detail

/// An event. Keep it as a member and hand it out as a `Stream`.
template <class T = Unit>
class Subject : public Detail::FedStream<T> {
public:
    void Send(const T& value) const { this->Broadcast(value); }
    void Send() const
        requires std::is_same_v<T, Unit>
    {
        Send(Unit());
    }

    void Complete() const {
        const Detail::SourcePtr keepAlive = this->Source();
        this->Core().Complete();
    }
};

/// An event that happens once. Whoever subscribes late is told at once.
template <class T = Unit>
class OnceSubject : public Detail::FedStream<T> {
public:
    bool HasValue() const { return _value.has_value(); }

    /// Only the first call counts.
    void Send(T value = T()) {
        if (HasValue()) {
            return;
        }
        const Detail::SourcePtr keepAlive = this->Source();
        Detail::Broadcaster& core = this->Core();
        core.Replay = &_value.emplace(value);
        core.Send(&value);
        core.Complete();
    }

private:
    std::optional<T> _value;
};

/// What a property shows to those who only watch it. Hand it out by const reference.
template <class T>
class ReadOnlyProperty : public Detail::FedStream<T> {
public:
    const T& Value() const { return _value; }

protected:
    explicit ReadOnlyProperty(T value) : _value(std::move(value)) { this->Core().Replay = &_value; }

    T _value;
};

/// A value that sends itself to each new subscriber, and afterwards whenever it changes.
template <class T>
class Property : public ReadOnlyProperty<T> {
public:
    Property() : ReadOnlyProperty<T>(T()) {}
    Property(T value) : ReadOnlyProperty<T>(std::move(value)) {}

    void Set(T value) {
        if constexpr (requires { value == value; }) {
            if (value == this->_value) {
                return;
            }
        }
        SetAndNotify(std::move(value));
    }

    /// Sends even when nothing changed.
    void SetAndNotify(T value) {
        this->_value = value;
        this->Broadcast(value);
    }
};

} // namespace Quor
