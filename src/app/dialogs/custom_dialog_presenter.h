#pragma once

#include "app/dialogs/custom_dialog_view.h"
#include "engine/scene/component_pool.h"
#include "framework/core/presenter_base.h"

namespace Quor {

class Camera;

/// Lends out one dialog's view, and clones of it while that is in use.
class CustomDialogPresenter : public Kestrel::PresenterBase {
public:
    /// The presenter whose view passes the test. When no scene has one, it is made in the main scene from the view's
    /// template; without a template that throws.
    static Ref<CustomDialogPresenter> Require(TypeTest isView, std::string_view prefabPath, const std::type_info& type);

    void Initialize() override { IsInitialized = true; }

    /// The view that the first opening shows.
    Ref<CustomDialogView> Original() const { return _view; }
    /// A closed view, sorted over the open dialogs of its own and of lower orders.
    Ref<CustomDialogView> Rent();
    /// Hides it.
    void Return(Ref<CustomDialogView> view);

protected:
    void OnCreate() override;

private:
    static Ref<CustomDialogPresenter> Create(Ref<CustomDialogView> prototype);
    void Adopt(Ref<CustomDialogView> view, Ref<CustomDialogView> prototype);
    int NextSortingOrder() const;
    void SwitchCamera() const;

    /// In a scene, the first dialog view below the presenter.
    Ref<CustomDialogView> _view;
    /// The canvas's own camera, if it has one. It is on only while a view is in use.
    Ref<Camera> _camera;
    ComponentPool<CustomDialogView> _viewPool;
    std::vector<Ref<CustomDialogView>> _viewsInUse;
    int _baseOrder = 0;
};

/// For the few presenters that have code of their own.
template <class TView, class TParam = typename TView::Parameter>
class CustomDialogPresenterBase : public CustomDialogPresenter {
public:
    Ref<TView> View() const { return Original().template As<TView>(); }
};

} // namespace Quor
