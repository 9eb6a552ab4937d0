/*
 * Forwards the clip names that the node's animator reports into the component's own stream, until
 * the kept subscription is disposed.
 */
#include "framework/components/animator_finish_callback.h"

#include "engine/animation/animator.h"

namespace Quor {

REGISTER_COMPONENT(AnimatorFinishCallback);

void AnimatorFinishCallback::OnCreate() {
    const auto report = [this](const std::string& clipName) { _onFinishCallback.Send(clipName); };
    _clipEnds = GetComponent<Animator>()->OnClipEnd().Subscribe(this, report);
}

} // namespace Quor
