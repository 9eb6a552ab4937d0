#pragma once

#include "engine/reactive/stream.h"
#include "engine/scene/component.h"

namespace Quor {

/// Reports the end of each clip of its node's animator that does not loop.
class AnimatorFinishCallback final : public Component {
public:
    /// Sends the clip's name.
    Stream<std::string> OnFinishCallback() const { return _onFinishCallback; }

    /// Stops the reports of this animator, and of no other.
    void ResetAnimationCallBack() { _clipEnds.Dispose(); }

private:
    void OnCreate() override;

    Subject<std::string> _onFinishCallback;
    Subscription _clipEnds;
};

} // namespace Quor
