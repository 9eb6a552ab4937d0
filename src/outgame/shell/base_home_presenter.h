#pragma once

#include "framework/core/presenter_base.h"
#include "outgame/shell/base_home_model.h"

namespace Quor {

class Button;

namespace LocalAppConst {
enum class TriggerHelpScene;
}

/// Joins the pager, the footer and the five tabs once the start data has arrived.
class BaseHomePresenter final : public Kestrel::PresenterBase {
public:
    using ObjectType = BaseHomeModel::ObjectType;

    BaseHomePresenter();
    void Initialize() override;

    /// The five start requests in turn. False at the first that fails.
    Task<bool> GetDataAsync();

    /// Moves to a tab as a tap on the footer does.
    void ChangeActiveBaseObject(ObjectType type);
    static ObjectType GetObjectTypeByIndex(int index) { return BaseHomeModel::GetObjectTypeByIndex(index); }
    static LocalAppConst::TriggerHelpScene GetHelpTypeByIndex(int index);
    Ref<HomeUIPresenterBase> GetObjectTypeByPresenter(ObjectType type) const;

    void SetActiveForMainCanvas(bool active);
    void UpdateEquipBadge() { _model->SetActiveEquipBadge(); }

    /// Whether the player wants to go back to the title.
    static Task<bool> ComfirmBackTitleDialog();

    // An interrupted battle, in base_home_presenter_resume.cpp.
    Task<> BattleResumeDialog();
    /// The empty row when there is none.
    static MasterData::Chapter InterruptedChapter();
    /// True when the player leaves the home screen for it.
    Task<bool> OpenBattleResumeDialog(MasterData::Chapter chapter);
    /// Whether nothing is owed for the last battle any more. Asks for its outcome, and then whether to do without.
    Task<bool> CanBeginBattle();
    static Task<> OpenFinishEventDialog();

    Ref<BaseHomeModel> Model() const { return _model; }
    Ref<BaseHomeView> View() const { return _view; }

    /// The scene raises it once its opening replies are in the stores.
    bool IsReady = false;
    Subject<int> OnChangeScrollIndex;

private:
    std::vector<Ref<HomeUIPresenterBase>> Tabs() const;
    void RegisterTutorialTargets();
    void AdoptTabs();
    void FitTabs();
    Task<> FinishSetUpWhenReady();
    /// Tells how a battle ended whose end the server may have missed, or the player. False while the answer is missing.
    Task<bool> ShowBattleOutcome(MasterData::Chapter chapter);
    void FollowPager();
    void FollowBalances();

    Ref<BaseHomeView> _view;
    Ref<BaseHomeModel> _model;
    Ref<Button> _goToBattleButton;
    Ref<Button> _equipButton;
    Ref<Button> _abilityButton;
    Ref<Button> _getAbilityButton;
    Ref<Button> _homeButton;
    FIELDS(_view, _model, _goToBattleButton, _equipButton, _abilityButton, _getAbilityButton, _homeButton)

    InitializationGuard _initializing;
};

} // namespace Quor
