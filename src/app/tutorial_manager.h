#pragma once

#include "engine/async/task.h"
#include "framework/core/singleton.h"

#include <functional>

namespace Quor {

class Button;
class RectTransform;

/// Leads a new player through the first battle and the first upgrades. Other code asks it where the tutorial stands.
// TODO(tutorial): the steps, the overlay and the report to the server. Until then the tutorial is always over.
class TutorialManager final : public Singleton<TutorialManager> {
public:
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

    void Initialize() { IsInitialize = true; }
    void TutorialReset() { GetNode()->Destroy(); }

    bool IsPlayTutorial() const { return false; }
    bool IsEndTutorialBattle() const { return true; }
    /// Whether `type` is the current step and its action is still to be done.
    bool CheckReachedTutorial(TutorialType type) const { return false; }
    /// Whether the tutorial runs and has not got to `type` yet.
    bool CheckNotReachedTutorial(TutorialType type) const { return false; }

    void SetTutorialButtonList(std::vector<TutorialButtonObject> targets) {}
    void AddTutorialButton(TutorialButtonObject target) {}
    void OpenHomeTutorial() {}
    void OpenBattleTutorial(TutorialType type) {}
    void CloseCurrentTutorial() {}
    void CloseCurrentTutorialArrow() {}
    void SetCurrentTutrialTextArrow(bool isOpen) {}
    void EquipSuccess() {}
    void OnEndAbilityProduction() {}
    void SaveTutorialType(TutorialType type) {}
    Task<> RequestEndTutorial() { return {}; }

    bool IsInitialize = false;
};

} // namespace Quor
