#pragma once

#include "engine/reactive/stream.h"

namespace Quor {

/// What a special move shows outside battles: its cut-in alone.
class SpecialMoveCutIn {
public:
    virtual void PlayBuyCharacter() = 0;
    virtual Stream<> StartTimelineObservable() const = 0;
    virtual Stream<> EndTimelineObservable() const = 0;

protected:
    virtual ~SpecialMoveCutIn() = default;
};

} // namespace Quor
