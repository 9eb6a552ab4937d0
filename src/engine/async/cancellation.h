#pragma once

#include "engine/async/task.h"

namespace Quor {

/// Tells a wait to give up. A default-made token never does.
class CancellationToken {
public:
    CancellationToken() = default;

    static CancellationToken WhenDestroyed(Owner owner) {
        CancellationToken token;
        token._owner = owner.Handle();
        token._hasOwner = true;
        return token;
    }

    bool IsCancelled() const { return (_flag && *_flag) || (_hasOwner && !_owner.IsAlive()); }

    void ThrowIfCancelled() const {
        if (IsCancelled()) {
            throw Cancelled();
        }
    }

    bool operator==(const CancellationToken&) const = default;

private:
    friend class CancellationSource;

    std::shared_ptr<bool> _flag;
    ObjectId _owner;
    bool _hasOwner = false;
};

/// Hands out tokens and cancels them. Waits notice in their next frame.
class CancellationSource {
public:
    CancellationSource() { _token._flag = std::make_shared<bool>(false); }

    CancellationToken Token() const { return _token; }
    bool IsCancelled() const { return _token.IsCancelled(); }
    void Cancel() { *_token._flag = true; }

    /// Cancels the tokens handed out so far and returns a fresh one.
    CancellationToken Renew() {
        Cancel();
        *this = CancellationSource();
        return _token;
    }

private:
    CancellationToken _token;
};

} // namespace Quor
