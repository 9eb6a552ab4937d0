#pragma once

#include "base/disposable.h"
#include "framework/core/singleton.h"

namespace Quor {

/// Counts the pieces of work during which return buttons should not react.
class ReturnButtonController final : public Singleton<ReturnButtonController> {
public:
    Disposable GetBlockHandler();
    bool IsReturnBlock() const { return *_blockCount > 0; }
    /// The handles given out so far no longer count.
    void ResetBlockHandler() { _blockCount = MakeShared<int>(0); }

private:
    Shared<int> _blockCount = MakeShared<int>(0);
};

} // namespace Quor
