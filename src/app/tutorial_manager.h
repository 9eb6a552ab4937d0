#pragma once

#include "engine/async/task.h"
#include "framework/core/singleton.h"

#include <functional>

namespace Quor {

class Button;
class RectTransform;

/// Leads a new player through the first battle and the first upgrades. Other code asks it where the tutorial stands.
/// The steps need the screens above this floor: the template holds a `TutorialSequence` (src/tutorial), which runs
/// them.
class TutorialManager : public Singleton<TutorialManager> {
public:
    static constexpr std::string_view PrefabPath = "singletons/tutorial_manager";

    /// The steps, in order. Their numbers are saved.
    enum class TutorialType {
        GoToBattle,
        BattleMove,
        BattleAttack,
        BattleDoge,
        BattleCharaChange,
        BattleUseSpecialAttack,
        BattleRageMode_1,
        BattleRageMode_2,
        BattleRageMode_3,
        GoToEquip,
        SelectEquip,
        SetEquip,
        GoToAbility,
        GetAbility,
        GoToHome,
        EndTutorialText,
        End,
        /// Not a step: asks `OpenBattleTutorial` for the next one.
        None,
    };

    /// The values of the user record's tutorial state.
    enum class TutorialState { Start, Progress, End };

    /// What a step points at: a button to tap, or only a rectangle to highlight.
    struct TutorialButtonObject {
        TutorialType Type = TutorialType::None;
        Ref<Button> ButtonObject;
        Ref<Quor::RectTransform> RectTransform;
        /// Work that follows the tap; the step stays open until it ends.
        std::function<Task<>()> WaitFunc;
        std::function<void()> FinishAction;
    };

    /// Once for each login: decides whether the tutorial runs, and restores the saved step.
    virtual void Initialize() = 0;
    void TutorialReset() { GetNode()->Destroy(); }

    bool IsPlayTutorial() const { return _isPlayTutorial; }
    bool IsEndTutorialBattle() const { return _currentTutorialType > TutorialType::GoToBattle; }
    /// Whether `type` is the current step and its action is still to be done.
    bool CheckReachedTutorial(TutorialType type) const {
        return _isPlayTutorial && !_isTutorialElementEnd && _currentTutorialType == type;
    }
    /// Whether the tutorial runs and has not got to `type` yet.
    bool CheckNotReachedTutorial(TutorialType type) const { return _isPlayTutorial && _currentTutorialType < type; }

    // Outside the tutorial these do nothing.

    virtual void SetTutorialButtonList(std::vector<TutorialButtonObject> targets) = 0;
    virtual void AddTutorialButton(TutorialButtonObject target) = 0;
    virtual void OpenHomeTutorial() = 0;
    virtual void OpenBattleTutorial(TutorialType type) = 0;
    virtual void CloseCurrentTutorial() = 0;
    virtual void CloseCurrentTutorialArrow() = 0;
    /// False has the step's text close after a moment, and true brings it back.
    virtual void SetCurrentTutrialTextArrow(bool isOpen) = 0;
    virtual void EquipSuccess() = 0;
    /// The request behind the step's target has failed, so the player is led to it again.
    virtual void RepeatCurrentTutorial() = 0;
    virtual void OnEndAbilityProduction() = 0;
    virtual Task<> RequestEndTutorial() = 0;

    /// The step at which the next login goes on.
    virtual void SaveTutorialType(TutorialType type) = 0;

    bool IsInitialize = false;

protected:
    bool _isPlayTutorial = false;
    /// The current step's target has been tapped.
    bool _isTutorialElementEnd = false;
    TutorialType _currentTutorialType = TutorialType::End;
};

} // namespace Quor
