/*
 * Lends out the views of one dialog type, stacks them and runs their camera. `Require` finds the
 * presenter that holds a view of the type, or creates one from the prefab. `Rent` hands out the
 * original view first and pooled copies while that is in use, and `Return` takes them back. Both
 * keep `_viewsInUse`, from which the sorting order and the camera's state follow. Each rented view
 * must be returned, or the camera stays on; `DialogViewHolder` sees to that.
 */
#include "app/dialogs/custom_dialog_presenter.h"

#include "engine/assets/templates.h"
#include "engine/async/scheduler.h"
#include "engine/render/world/camera.h"
#include "engine/scene/lookup.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "framework/core/scene_base.h"

#include <algorithm>
#include <stdexcept>

namespace Quor {

REGISTER_COMPONENT(CustomDialogPresenter);

namespace {

/// During a scene change the active scene is still the old one.
Ref<Node> MainScene() {
    const Ref<Node> scene = Scenes::Find(Kestrel::SceneBase::CurrentSceneName);
    return scene ? scene : Scenes::Active();
}

} // namespace

Ref<CustomDialogPresenter> CustomDialogPresenter::Require(TypeTest isView, std::string_view prefabPath,
                                                          const std::type_info& type) {
    // Inactive nodes are searched too. A presenter overlooked there would lead to a second one for
    // the same view, or to the exception below.
    for (const Ref<CustomDialogPresenter>& presenter : FindComponents<CustomDialogPresenter>(Inactive::Include)) {
        if (isView(presenter->_view.Get())) {
            return presenter;
        }
    }
    if (prefabPath.empty()) {
        throw std::logic_error("no loaded scene has a presenter of " + ReadableTypeName(type.name()));
    }
    const Ref<CustomDialogView> prototype = Templates::Load<CustomDialogView>(prefabPath);
    if (!isView(prototype.Get())) {
        Templates::ThrowMissingComponent(prefabPath, type);
    }
    return Create(prototype);
}

Ref<CustomDialogPresenter> CustomDialogPresenter::Create(Ref<CustomDialogView> prototype) {
    const Ref<Node> node = Node::Create("dialogs", MainScene());
    node->SetActive(false); // The view is not to be enabled before it opens.
    const Ref<CustomDialogPresenter> presenter = node->AddComponent<CustomDialogPresenter>();
    // `Adopt` hides the clone, so it has to run before the node is activated.
    presenter->Adopt(Clone(prototype, node), prototype);
    node->SetActive(true);
    return presenter;
}

void CustomDialogPresenter::OnCreate() {
    PresenterBase::OnCreate();
    if (const Ref<CustomDialogView> view = GetComponentInChildren<CustomDialogView>(Inactive::Include)) {
        // A view placed in the scene is its own prototype, and further copies are cloned from it.
        Adopt(view, view);
    }
}

void CustomDialogPresenter::Adopt(Ref<CustomDialogView> view, Ref<CustomDialogView> prototype) {
    _view = view;
    _viewPool = ComponentPool<CustomDialogView>(prototype, view->GetNode()->Parent());
    if (const Ref<Canvas> canvas = view->RootCanvas()) {
        // Taken before `Rent` raises the canvas, so later orders start from the designed one and
        // do not creep up.
        _baseOrder = canvas->SortingOrder();
        _camera = canvas->WorldCamera;
    }
    view->Hide();
    SwitchCamera();
}

Ref<CustomDialogView> CustomDialogPresenter::Rent() {
    if (Scheduler::IsOrphaned()) {
        throw Cancelled(); // The screen that asked is gone or going, and the next one knows nothing of it.
    }
    const bool isOriginalInUse = std::ranges::count(_viewsInUse, Original()) > 0;
    const Ref<CustomDialogView> view = isOriginalInUse ? _viewPool.Rent() : Original();
    if (const Ref<Canvas> canvas = view->RootCanvas()) {
        // Must come before the view joins `_viewsInUse`; otherwise its own old order would count
        // and push it up by one.
        canvas->SetSortingOrder(NextSortingOrder());
    }
    _viewsInUse.push_back(view);
    SwitchCamera();
    return view;
}

void CustomDialogPresenter::Return(Ref<CustomDialogView> view) {
    view->Hide();
    std::erase(_viewsInUse, view);
    // The original stays out of the pool, or it could be lent twice at the same time.
    if (view != Original()) {
        _viewPool.Return(view);
    }
    SwitchCamera();
}

// With a base of 100 and open dialogs at 100 and 101, the next one gets 102. With none open it
// gets 100.
int CustomDialogPresenter::NextSortingOrder() const {
    int order = _baseOrder;
    for (const Ref<CustomDialogPresenter>& presenter : FindComponents<CustomDialogPresenter>()) {
        // Presenters with a higher base are meant to stay on top, so their dialogs do not lift
        // this one.
        if (presenter->_baseOrder > _baseOrder) {
            continue;
        }
        for (const Ref<CustomDialogView>& view : presenter->_viewsInUse) {
            if (view && view->RootCanvas()) {
                order = std::max(order, view->RootCanvas()->SortingOrder() + 1);
            }
        }
    }
    return order;
}

void CustomDialogPresenter::SwitchCamera() const {
    if (_camera) {
        // On while at least one view is lent, so callers update `_viewsInUse` first.
        _camera->GetNode()->SetActive(!_viewsInUse.empty());
    }
}

} // namespace Quor
