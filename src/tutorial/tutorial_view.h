#pragma once

#include "app/tutorial_manager.h"
#include "framework/core/view_base.h"

namespace Quor {

class Canvas;
class TutorialGrayscaleMask;

/// What the overlay shows for one step.
class TutorialUIContent final : public Component {
public:
    TutorialUIContent();

    void Open();
    void Close();
    /// Lifts the target over the mask, and points at it.
    void SetMaskData(Ref<RectTransform> target);
    /// Stops pointing, and lets the target sink back.
    void CloseArrow();
    void OpenText() { SetTextActive(true); }
    void CloseText() { SetTextActive(false); }

    TutorialManager::TutorialType Type = TutorialManager::TutorialType::None;

private:
    void SetTextActive(bool isActive);

    Ref<Canvas> _canvas;
    Ref<TutorialGrayscaleMask> _mask;
    Ref<Node> _popUp;
    /// Acts out what the text says.
    OptionalRef<Node> _gesture;
    FIELDS(Type, _canvas, _mask, _popUp, _gesture)

    Ref<Node> _lifted;
};

/// The overlay on every screen during the tutorial.
class TutorialView final : public Kestrel::ViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/tutorial/overlay";

    /// Empty for a step that shows nothing.
    Ref<TutorialUIContent> Content(TutorialManager::TutorialType type) const;
    void CloseAllTutorial();
    /// The blocker that takes all taps.
    void SetActiveRaycastObject(bool isActive) { _raycastBlockObject->SetActive(isActive); }

private:
    void OnCreate() override;

    Ref<Node> _raycastBlockObject;
    FIELDS(_raycastBlockObject)

    std::vector<Ref<TutorialUIContent>> _tutorialObjectList;
};

} // namespace Quor
