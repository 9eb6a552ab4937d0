#pragma once

#include "outgame/shell/shell_links.h"

#include <memory>
#include <vector>

namespace Quor {

/// One block of the input for a dialog's overlapping flows, such as the steps of a held button. It ends with the last.
class SharedInputBlock {
public:
    [[nodiscard]] std::shared_ptr<void> Hold(const std::vector<Ref<CanvasGroup>>& content) {
        auto block = _block.lock();
        if (!block) {
            _block = block = std::make_shared<std::vector<Disposable>>();
            for (const Ref<CanvasGroup>& group : content) {
                block->push_back(ShellLinks::BlockInput(group));
            }
        }
        return block;
    }

    bool IsHeld() const { return !_block.expired(); }

private:
    std::weak_ptr<std::vector<Disposable>> _block;
};

} // namespace Quor
