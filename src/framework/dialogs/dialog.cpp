/*
 * Carries dialog requests over the event bus to the presenters, each of which answers only for its
 * own view's type. A presenter opens its own view or a rented clone, and `_openViews` records the
 * order so that closing takes the newest. `Initialize` has to run before the first request,
 * because it hides the view and sets up the pool that clones come from.
 */
#include "framework/dialogs/dialog.h"

#include "engine/ui/canvas.h"
#include "framework/core/events.h"

namespace Quor::Kestrel {

REGISTER_COMPONENT(DialogPresenter);

void Dialog::SendOpen(const std::type_info& viewType, const Shared<DialogParameterBase>& parameter,
                      const DialogCallback& onClick) {
    Events::Execute<IDialogHandler>([&](IDialogHandler& handler) { handler.Open(viewType, parameter, onClick); });
}

void Dialog::SendClose(const std::type_info& viewType) {
    Events::Execute<IDialogHandler>([&](IDialogHandler& handler) { handler.Close(viewType); });
}

void DialogPresenter::Initialize() {
    _view->GetNode()->SetActive(false);
    _viewPool = {_view, _view->GetNode()->Parent()};
    IsInitialized = true;
}

void DialogPresenter::Open(const std::type_info& viewType, Shared<DialogParameterBase> parameter,
                           DialogCallback onClick) {
    if (!Serves(viewType)) {
        return;
    }
    if (!onClick) {
        // Goes through the presenter rather than the view, so that `_openViews` stays in step. The
        // reference to `viewType` may outlive this call, because `type_info` objects last until
        // the program ends.
        onClick = [self = Ref<DialogPresenter>(this), &viewType](Ref<DialogButton>) { self->Close(viewType); };
    }
    const Ref<DialogViewBase<>> view = _view->GetNode()->IsActiveSelf() ? RentClone() : _view;
    view->Open(std::move(parameter), std::move(onClick));
    _openViews.push_back(view);
}

void DialogPresenter::Close(const std::type_info& viewType) {
    if (!Serves(viewType) || _openViews.empty()) {
        return;
    }
    const Ref<DialogViewBase<>> view = _openViews.back();
    _openViews.pop_back();
    view->Close();
    // The presenter's own view never enters the pool; it waits, hidden, for the next request.
    if (view != _view) {
        _viewPool.Return(view);
    }
}

void DialogPresenter::OnDestroy() {
    _viewPool.Clear();
    PresenterBase::OnDestroy();
}

bool DialogPresenter::Serves(const std::type_info& viewType) const {
    // Gives the dynamic type, so a request for a base class of the view does not match.
    const DialogViewBase<>& view = *_view;
    return typeid(view) == viewType;
}

Ref<DialogViewBase<>> DialogPresenter::RentClone() {
    const Ref<DialogViewBase<>> clone = _viewPool.Rent();
    clone->GetNode()->Name = "(Pool)" + _view->GetNode()->Name;
    if (const Ref<Canvas> canvas = _view->GetComponent<Canvas>()) {
        // The new view is not in `_openViews` yet: over a canvas of order 10, the first clone gets
        // 11 and the second 12.
        clone->GetComponent<Canvas>()->SetSortingOrder(canvas->SortingOrder() + static_cast<int>(_openViews.size()));
    }
    return clone;
}

} // namespace Quor::Kestrel
