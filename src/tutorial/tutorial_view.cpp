/*
 * Shows one step's text, mask and gesture, and raises the step's target above the mask.
 * TutorialView finds the content for a step by its Type, and the content remembers the node it has
 * lifted until CloseArrow gives it back.
 */
#include "tutorial/tutorial_view.h"

#include "engine/render/world/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout/rect_transform.h"
#include "engine/ui/pointer.h"
#include "widgets/tutorial_grayscale_mask.h"

#include <algorithm>

namespace Quor {

/// Draws its node in another order. The node stays in its own layout and scene, so its drags and wheel turns have to
/// be kept from the lists and pagers around it.
class LiftedTarget final : public Component, public IDragHandler, public IWheelHandler {
public:
    void Lift(int order) {
        GetNode()->GetOrAddComponent<Canvas>()->SetSortingOrder(order);
        SetEnabled(true);
    }

    void Return() {
        // The component and its Canvas stay on the node for the next lift, and only their effect
        // is undone.
        GetComponent<Canvas>()->InheritSortingOrder();
        SetEnabled(false);
    }

    void OnDrag(PointerEvent& event) override {}
    bool OnWheel(Vector2 notches) override { return true; }
};

REGISTER_COMPONENT(LiftedTarget);
REGISTER_COMPONENT(TutorialUIContent);
REGISTER_COMPONENT(TutorialView);

TutorialUIContent::TutorialUIContent() = default;

void TutorialUIContent::Open() {
    // The text may have been closed when the step was last shown.
    OpenText();
    GetNode()->SetActive(true);
}

void TutorialUIContent::Close() {
    CloseArrow();
    GetNode()->SetActive(false);
}

void TutorialUIContent::SetMaskData(Ref<RectTransform> target) {
    // Only one lifted node is remembered, so an earlier target has to sink back before it is
    // forgotten.
    CloseArrow();
    _lifted = target->GetNode();
    // One above the overlay's own order: with the overlay at 10, the target is drawn at 11.
    _lifted->GetOrAddComponent<LiftedTarget>()->Lift(_canvas->SortingOrder() + 1);
    _mask->SetMaskData(target);
}

void TutorialUIContent::CloseArrow() {
    // Clearing _lifted first makes repeated calls harmless, and Close relies on that for steps
    // that lifted nothing.
    if (const Ref<Node> lifted = std::exchange(_lifted, nullptr)) {
        lifted->GetComponent<LiftedTarget>()->Return();
    }
    _mask->SetMaskData(nullptr);
}

void TutorialUIContent::SetTextActive(bool isActive) {
    _popUp->SetActive(isActive);
    // The gesture can be the content's own node, and switching that off would hide the whole step
    // with the text.
    if (_gesture && _gesture != GetNode()) {
        _gesture->SetActive(isActive);
    }
}

void TutorialView::OnCreate() {
    ViewBase::OnCreate();
    // Closed steps are inactive nodes and would be missed without Inactive::Include.
    _tutorialObjectList = GetNode()->GetComponentsInChildren<TutorialUIContent>(Inactive::Include);
}

Ref<TutorialUIContent> TutorialView::Content(TutorialManager::TutorialType type) const {
    const auto found = std::ranges::find_if(_tutorialObjectList, [=](const auto& step) { return step->Type == type; });
    return found == _tutorialObjectList.end() ? nullptr : *found;
}

void TutorialView::CloseAllTutorial() {
    for (const Ref<TutorialUIContent>& content : _tutorialObjectList) {
        content->Close();
    }
}

} // namespace Quor
