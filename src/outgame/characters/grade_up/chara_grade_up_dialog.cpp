/*
 * Raises an owned agent's grade by taps or by a held button, and for an agent that is not owned
 * only shows the skills. Each press goes through CheckCanGradeUp, and GradeUp then calls the
 * server, redraws and plays the particles. Steps may overlap while the button repeats, so
 * _runningStepCount tracks them and the last to end plays the closing production for all. Campaign
 * state is noted when the cost is drawn and compared again at the press, so that a discount that
 * has ended is announced first.
 */
#include "outgame/characters/grade_up/chara_grade_up_dialog.h"

#include "app/controls/level_up_button.h"
#include "base/format.h"
#include "base/numeric.h"
#include "engine/reactive/streams.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/rates.h"
#include "outgame/characters/chara_summary_view.h"
#include "outgame/characters/grade_up/chara_grade_up_skill_content.h"
#include "outgame/shell/shell_links.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/veyra_grades.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/level_up/level_up_direction_content.h"

namespace Quor {

REGISTER_COMPONENT(CharaGradeUpDialogView);

namespace {

using CampaignUtility::CampaignType;

constexpr auto GradeUpCampaign = CampaignUtility::TargetQuestType::CharacterEnhancement;

} // namespace

void CharaGradeUpDialogView::Initialize() {
    // A held button fires repeatedly, so the handler has to check everything anew each time.
    _gradeUpButton->OnTapAndRepeatLongTapAsObservable().Subscribe(this, [this] { OnClickGradeUp(); });
}

void CharaGradeUpDialogView::SetParameters(Shared<CharaGradeUpDialogParameter> param) {
    const bool canGradeUp = UserVeyraExtensions::NotMaxGradeUp(UserVeyra());
    _characterTexture->Hide();
    _directionContent->ClearEffect();
    _summary->ShowAttack(param->VeyraId, canGradeUp);
    _summary->ShowHp(param->VeyraId, canGradeUp);
    RefreshGradeUpData();
    CreateSkillList();

    const bool isOwned = UserVeyra() != nullptr;
    _titleText->SetKey(isOwned ? "AgentGradeUp" : "AgentSkills");
    _materialContentArea->SetActive(isOwned);
    _gradeUpButton->GetNode()->SetActive(isOwned);
    RefreshGradeUpButton();
}

Task<> CharaGradeUpDialogView::OnOpen() {
    ResetScroll(_scroll);
    co_await QuorDialogViewBase::OnOpen();
    co_await _characterTexture->LoadCharacter(_param->VeyraId);
    _characterTexture->Show();
}

void CharaGradeUpDialogView::OnHide() {
    _skillContentList.clear();
    CloseNoGradeUpText();
}

Shared<Models::UserVeyra> CharaGradeUpDialogView::UserVeyra() const {
    return CharacterUtility::GetUserVeyra(_param->VeyraId);
}

void CharaGradeUpDialogView::RefreshGradeUpData() {
    const int grade = GradeOf(_param->VeyraId);
    _summary->ShowName(_param->VeyraId);
    // The cost of a step is in the row of the grade it leads to: at grade 3 the row for 4 is read.
    // A row that requires no item leaves the cost display as it was.
    if (const auto price = MasterUtility::GetVeyraGrade(grade + 1); price.RequireItem() > 0) {
        ShowMaterialCost(price);
        _gradeUpGold.Show(price.Gold(), *_coinCountText, *_goldCampaignText);
    }
    // The argument is true while there is room to grow: with a limit of 5, grade 4 gives true and
    // grade 5 false.
    GradeMax(grade < MasterUtility::GetConstInt("veyra_grade_limit"));
}

void CharaGradeUpDialogView::ShowMaterialCost(const MasterData::VeyraGrade& price) {
    // Remembers whether the cost on screen is a campaign cost, for CheckCanGradeUp to compare with
    // later.
    _isCampaignMaterial = CampaignUtility::IsHoldCampaign(CampaignType::Material, GradeUpCampaign);
    _reinforceCampaignText->SetActive(_isCampaignMaterial);
    const int need = CampaignUtility::GetCalcMaterialValue(GradeUpCampaign, price.RequireItemQuantity());
    const int held = Utility::GetItemCount(price.RequireItem());
    // Held comes first, then needed. Holding 3 of 10 shows the 3 in red; holding 10 of 10 shows no
    // colour.
    _materialItemCountText->SetText(Format(held < need ? "<color=red>{0}</color>/{1}" : "{0}/{1}", held, need));

    const MasterData::Item item = MasterUtility::GetItem(price.RequireItem());
    _materialItemNameText->SetText(TextManager::Get(item.Name()));
    _materialItemIcon->RefreshIconWithAction(item.Id(), 1);
    _materialItemIcon->InteractableIconButton(true);
    _materialItemIcon->OnClickItemIconButton().Subscribe(this, [this, item] {
        _balloonTip->Show(ItemExtensions::GetDescription(item.Id()), _materialItemIcon->GetNode()->Position(),
                          _requireIconRelativePosition, BalloonTipView::TailPosition::Left);
    });
}

// At the limit the button only looks off, so that a tap can tell why.
void CharaGradeUpDialogView::RefreshGradeUpButton() {
    const bool isAtLimit = !UserVeyraExtensions::CanGradeUpLevel(UserVeyra());
    _gradeUpButton->LooksDisabled = isAtLimit;
    // Missing material turns the button off below the limit. Missing gold does not, because the
    // tap then leads to the gold shop.
    _gradeUpButton->Interactable = isAtLimit || UserVeyraExtensions::HasGradeUpItem(UserVeyra());
}

void CharaGradeUpDialogView::OnClickGradeUp() {
    if (CheckCanGradeUp()) {
        _param->IsGradeUpCharacter = true;
        GradeUp();
    } else {
        // Ends the hold, so that the button does not go on repeating a press that was refused.
        _gradeUpButton->CancelPointerDown();
    }
}

// Goes from the limit to material to gold, and stops at the first obstacle. Each ended campaign is
// reported before the matching stock is checked, because the cost on screen no longer holds.
// Missing material is refused without a message, as the count is already red.
bool CharaGradeUpDialogView::CheckCanGradeUp() {
    if (!UserVeyraExtensions::CanGradeUpLevel(UserVeyra())) {
        ShowNoGradeUpText();
        return false;
    }
    if (_isCampaignMaterial && !CampaignUtility::IsHoldCampaign(CampaignType::Material, GradeUpCampaign)) {
        ShowCampaignFinish(CampaignType::Material);
        return false;
    }
    if (!UserVeyraExtensions::HasGradeUpItem(UserVeyra())) {
        return false;
    }
    if (_gradeUpGold.HasDiscountEnded()) {
        ShowCampaignFinish(CampaignType::Gold);
        return false;
    }
    if (!UserVeyraExtensions::HasGradeUpGold(UserVeyra())) {
        ShellLinks::OfferGoldShop("shop_shortage_upgrade");
        return false;
    }
    return true;
}

Task<> CharaGradeUpDialogView::GradeUp() {
    const auto input = _inputBlock.Hold({_canvasGroup});
    ++_runningStepCount;
    // Lowers the count on Dispose below, or when the coroutine is left by an exception.
    Disposable step([this] { --_runningStepCount; });
    if (co_await _param->OnReinforceVeyra(WrapToInt(UserVeyra()->Id))) {
        _hasUnshownGain = true;
        // GradeOf is read after the server call, so one less is the grade before this step: if it
        // now gives 4, the skills are drawn at 3.
        ShowSkillsAtGrade(GradeOf(_param->VeyraId) - 1);
        RefreshGradeUpButton();
        RefreshGradeUpData();
        co_await LevelUpParticleProduction();
    } else {
        _gradeUpButton->CancelPointerDown();
    }
    // Has to come before the test, or this step would count itself and the count would never be 0
    // there.
    step.Dispose();
    // Of two overlapping steps, the first to end leaves a count of 1 and skips this, and the
    // second reaches 0 and plays it once. The flag keeps an earlier success, so the production
    // also plays if the last step failed.
    if (_runningStepCount == 0 && std::exchange(_hasUnshownGain, false)) {
        co_await LevelUpProduction();
    }
}

Task<> CharaGradeUpDialogView::ShowCampaignFinish(CampaignType campaignType) {
    co_await ShellLinks::ShowCampaignFinish(campaignType);
    // Draws the cost without the discount and notes the new campaign state, so the next press is
    // not stopped for the same reason.
    RefreshGradeUpData();
    RefreshGradeUpButton();
}

void CharaGradeUpDialogView::ShowNoGradeUpText() {
    _noGradeUpTextObject->SetActive(true);
    // Off while the notice is up, so that further taps cannot start a second timer.
    _gradeUpButton->Interactable = false;
    const float seconds = MasterUtility::GetConstRate("no_gradeup_view_time");
    _noGradeUpTextTimer = Streams::Timer(seconds).Subscribe(this, [this] { CloseNoGradeUpText(); });
}

// Called by the timer and by OnHide, so a timer still running cannot fire after the dialog is
// hidden. The button takes taps again, since at the limit a tap is what brings up the notice.
void CharaGradeUpDialogView::CloseNoGradeUpText() {
    _noGradeUpTextTimer.Dispose();
    _noGradeUpTextObject->SetActive(false);
    _gradeUpButton->Interactable = true;
}

} // namespace Quor
