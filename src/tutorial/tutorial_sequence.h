#pragma once

#include "app/tutorial_manager.h"
#include "engine/async/routine.h"
#include "engine/reactive/stream.h"

#include <map>

namespace Quor {

class TutorialModel;
class TutorialUIContent;
class TutorialView;

/// Runs the tutorial's steps: opens each on the overlay, and waits for the tap on its target.
class TutorialSequence final : public TutorialManager {
public:
    TutorialSequence();

    void Initialize() override;
    void SetTutorialButtonList(std::vector<TutorialButtonObject> targets) override;
    void AddTutorialButton(TutorialButtonObject target) override;
    void OpenHomeTutorial() override;
    void OpenBattleTutorial(TutorialType type) override;
    void CloseCurrentTutorial() override;
    void CloseCurrentTutorialArrow() override;
    void SetCurrentTutrialTextArrow(bool isOpen) override;
    void EquipSuccess() override;
    void RepeatCurrentTutorial() override;
    void OnEndAbilityProduction() override;
    Task<> RequestEndTutorial() override;
    void SaveTutorialType(TutorialType type) override;

private:
    void LoadTutorialType();
    /// Empty outside the tutorial.
    Ref<TutorialUIContent> CurrentContent() const;

    Routine OpenTutorialADV();
    void OpenTutorial(TutorialType type);
    void StartNextTutorial(TutorialType type);
    Routine OpenNextTutorial(TutorialType type);
    void BindTarget(const TutorialButtonObject& target);
    Task<> OnTapTarget(TutorialButtonObject target);
    void GoOnFrom(TutorialType type);

    // The end: tutorial_sequence_end.cpp.
    Routine ShowEndTutorialDialog();
    void EndTutorial();

    Ref<TutorialModel> _model;
    FIELDS(_model)

    /// Made only for a player who is in the tutorial.
    Ref<TutorialView> _view;
    std::map<TutorialType, TutorialButtonObject> _buttonList;
    Subscription _tap;
    /// Whatever is on its way to opening a step.
    RoutineHandle _opening;
    /// The current step's text has closed, or is about to.
    bool _finishCloseText = false;
    Subscription _textClosing;
};

} // namespace Quor
