/*
 * Spins one reel for each offered skill, reports the player's choice and holds the battle
 * meanwhile. SetParameters starts the reels, and the buttons unlock together when the last one
 * stops. OnOpen takes hold of input and game time, and ResumeBattle gives both back, whether the
 * dialog closes or is hidden.
 */
#include "battle/buffs/skills/skill_select_dialog.h"

#include "app/android_back_key_manager.h"
#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "battle/buffs/current_player.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/dialogs/battle_pause_dialog.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/rates.h"
#include "sound/sound_manager.h"
#include "widgets/icons/skill_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(SkillSelectDialogView);

Stream<int> SkillSelectDialogView::OnChoice() const {
    return OnClickSkillIcon().Merge(OnClickButton().MapTo(0));
}

void SkillSelectDialogView::SetParameters(Shared<SkillSelectDialogParameter> param) {
    const bool isAtStart = param->DialogType == SkillSelectDialogType::InitSkill;
    _titleText->SetKey(isAtStart ? "skill_select_init_title" : "skill_select_add_title");
    // Not awaited, so the reels run alongside the opening. They read _param, which must be set by
    // now.
    CreateSkillIcons();
}

Task<> SkillSelectDialogView::CreateSkillIcons() {
    _skillIcons.clear();
    _skillIconOrigin->GetNode()->SetActive(false);
    _tapText->SetAlpha(0);
    BattleManager::Instance()->IsSpiningReel = true;

    const float stagger = MasterUtility::GetConstRate("add_reel_animation_time");
    std::vector<Task<>> reels;
    for (const int skillId : _param->SelectableSkillIdList) {
        // The reels run side by side, each with a longer time. With a stagger of 0.2 the first
        // three get 0, 0.2 and 0.4.
        reels.push_back(AddSkillIcon(skillId, stagger * static_cast<float>(reels.size())));
    }
    co_await WhenAll(reels);

    BattleManager::Instance()->IsSpiningReel = false;
    for (const Ref<SkillIconView>& icon : _skillIcons) {
        icon->SetButtonEnable(true);
    }
    _tapText->SetAlpha(1);
}

Task<> SkillSelectDialogView::AddSkillIcon(int skillId, float addReelAnimationTime) {
    // The handle is copied out of the vector, because later icons can move its elements while this
    // reel is still running.
    const Ref<SkillIconView> icon = _skillIcons.emplace_back(CloneWhileOpen(_skillIconOrigin, _skillContentArea));
    icon->GetNode()->Name = "skill" + std::to_string(_skillIcons.size());
    icon->GetNode()->SetActive(true);
    icon->Initialize();
    co_await icon->PlayReel(
        skillId, _param->ReelSkillIdList, addReelAnimationTime,
        [icon](int passingId) { icon->ChangeSkillName(passingId); },
        [this, icon, skillId](int) { ShowOffer(icon, skillId); });
}

void SkillSelectDialogView::ShowOffer(Ref<SkillIconView> icon, int skillId) {
    const auto choose = [this](int chosenId, SkillIconView::TailPosition) { _onClickSkillIcon.Send(chosenId); };
    // The icon stays locked here, so that no skill can be picked while another reel is spinning.
    icon->RefreshIconWithAction(skillId, choose, SkillIconView::TailPosition::Center, {.IsInteractable = false});
    icon->RefreshWeaponCategoryIcon(CurrentPlayer()->GetVeyrasWeaponCategoryList());
}

Task<> SkillSelectDialogView::OnOpen() {
    // Set before the first wait, so that a close during the opening still releases the battle.
    _isHoldingBattle = true;
    BattleManager::Instance()->SetInputGuard(true);
    co_await QuorDialogView::OnOpen();
    _whileOpen += AndroidBackKeyManager::AddAction(
        _rootCanvas, [this] { OpenPauseDialog(); },
        [this] { return ValidateAndroidBack() && _rootCanvasGroup->BlocksRaycasts; });
    GameManager::StopTimeScale();
}

Task<> SkillSelectDialogView::OnClose() {
    // Comes before the wait, so the battle runs on while the dialog is closing.
    ResumeBattle();
    co_await QuorDialogView::OnClose();
}

void SkillSelectDialogView::OnHide() {
    ResumeBattle();
}

void SkillSelectDialogView::ResumeBattle() {
    // OnClose and OnHide may both arrive. The exchange lets the first one through; a second
    // release could undo a stop or guard set by someone else since.
    if (!std::exchange(_isHoldingBattle, false)) {
        return;
    }
    GameManager::ResetTimeScale();
    if (const Ref<BattleManager> battle = BattleManager::Instance()) {
        battle->SetInputGuard(false);
        // Needed when the dialog goes away before the reels have stopped.
        battle->IsSpiningReel = false;
    }
}

Task<> SkillSelectDialogView::OpenPauseDialog() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    // This dialog keeps the input guard up all the time it is open, so the guard alone must not
    // refuse the pause; it does so together with spinning reels.
    if (!battle->CanShowPauseDialog() || (battle->IsActiveInputGuard() && battle->IsSpiningReel)) {
        co_return;
    }
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Ok);
    co_await CustomDialog<BattlePauseDialogView>::Show(MakeShared<BattlePauseDialogParameter>(),
                                                       &BattlePauseDialogView::OnClickCloseButton);
}

} // namespace Quor
