/*
 * Joins a view to the event bus when it starts and removes it when destroyed.
 */
#include "framework/core/view_base.h"

#include "framework/core/events.h"

namespace Quor::Kestrel {

void ViewBase<>::Start() {
    ComponentBase::Start();
    Events::AddHandler(*this);
}

void ViewBase<>::OnDestroy() {
    ComponentBase::OnDestroy();
    Events::RemoveHandler(*this);
}

} // namespace Quor::Kestrel
