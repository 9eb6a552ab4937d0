/*
 * Drives the agent browser around one value, the focused id in the parameter, which the redraw
 * methods read through FocusId. A tap on a roster icon changes that id, redraws texts and buttons
 * at once, and then loads the model. While _isRefreshVeyra is up, during opening and loading, taps
 * on buttons, roster icons and skill icons are dropped. Grade-ups run in a dialog of their own,
 * after which this one redraws itself from the stored data.
 */
#include "outgame/characters/detail/chara_detail_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "base/scope_guard.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "outgame/characters/agent_texts.h"
#include "outgame/characters/chara_price_view.h"
#include "outgame/characters/chara_roster_view.h"
#include "outgame/characters/chara_summary_view.h"
#include "outgame/characters/detail/chara_detail_introduction_dialog.h"
#include "outgame/characters/grade_up/chara_grade_up_dialog.h"
#include "outgame/shell/shell_links.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/skills.h"
#include "protocol/schema/special_skills.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/characters/chara_release_effect.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/element_icon_view.h"
#include "widgets/icons/skill_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(CharaDetailDialogView);

using TailPosition = BalloonTipView::TailPosition;

void CharaDetailDialogView::Initialize() {
    WhenIdle(_profileButton->OnClick(), [this] {
        CustomDialog<CharaDetailIntroductionDialogView>::Show(
            Share(CharaDetailIntroductionDialogParameter{.VeyraId = FocusId()}));
    });
    // RefreshButtons shows the first of these for owned agents and the second for the others, so
    // one handler can serve both.
    WhenIdle(_gradeUpButton->OnClick().Merge(_skillDetailButton->OnClick()), [this] { ShowGradeUpDialog(); });
    WhenIdle(_unlockButton->OnClick(), [this] { OnClickUnlock(); });
    WhenIdle(_veyraPackButton->OnClick(), [this] { ShowVeyraPack(); });
    WhenIdle(_chapterBuffIcon->OnClickChapterBuffIconButton(), [this] { ShowChapterBuffDetailBallonText(); });
    _roster->OnClickIcon.Subscribe(this, [this](int veyraId) { OnClickCharaIcon(veyraId); });
}

void CharaDetailDialogView::WhenIdle(Stream<> clicks, std::function<void()> action) {
    // The flag is read at each tap, and a tap that is filtered out is lost, not kept for later.
    clicks.Filter([this] { return !_isRefreshVeyra; }).Subscribe(this, std::move(action));
}

void CharaDetailDialogView::SetParameters(Shared<CharaDetailDialogParameter> param) {
    // Cleared with each new parameter, so that a purchase tried under an earlier one causes no
    // fetch when this one closes.
    _isPurchaceVeyra = false;
    _charaReleaseEffect->Initialize();
    _characterTexture->Hide();
    RefreshVeyraUI();
}

Task<> CharaDetailDialogView::OnOpen() {
    // Raised before the base opening, so that taps are already ignored while the dialog opens.
    // LoadModel lowers it at the end.
    _isRefreshVeyra = true;
    CreateVeyraIcons();
    co_await QuorDialogViewBase::OnOpen();
    co_await LoadModel();
}

Task<> CharaDetailDialogView::OnClose() {
    // Does nothing unless a store purchase was tried and the result dialog has not fetched the
    // list already.
    co_await FetchAfterStorePurchase();
    co_await QuorDialogViewBase::OnClose();
}

void CharaDetailDialogView::OnHide() {
    _roster->ClearContents();
}

MasterData::Veyra CharaDetailDialogView::FocusRow() const {
    return MasterUtility::GetVeyra(FocusId());
}

void CharaDetailDialogView::CreateVeyraIcons() {
    _roster->CreateVeyraIcons();
    RefreshVeyraListFocus();
    _roster->Reveal(FocusId());
}

void CharaDetailDialogView::RefreshVeyraListFocus() {
    _roster->RefreshMarks(EquipModel::Deck::Stored(), {FocusId()});
}

void CharaDetailDialogView::OnClickCharaIcon(int veyraId) {
    // Roster taps do not pass through WhenIdle, so the loading check is made here. A tap on the
    // agent already in focus would only load the same model again.
    if (veyraId == FocusId() || _isRefreshVeyra) {
        return;
    }
    // Has to change before the calls below, since they all take the agent from FocusId.
    _param->VeyraIdAtCharaDetail = veyraId;
    RefreshVeyraUI();
    RefreshVeyraListFocus();
    LoadModel();
}

Task<> CharaDetailDialogView::LoadModel() {
    _isRefreshVeyra = true;
    // Lowers the flag however the coroutine ends, even by an exception. Without it a failed load
    // would leave the dialog deaf to taps.
    const ScopeGuard idle([this] { _isRefreshVeyra = false; });
    co_await _characterTexture->LoadCharacter(FocusId(), true);
    _characterTexture->Show();
}

void CharaDetailDialogView::RefreshVeyraUI() {
    const bool canGradeUp = UserVeyraExtensions::CanGradeUp(CharacterUtility::GetUserVeyra(FocusId()));
    _summary->ShowName(FocusId());
    _summary->ShowAttack(FocusId(), canGradeUp);
    _summary->ShowHp(FocusId(), canGradeUp);
    _gradeUpArrowObject->SetActive(canGradeUp);

    SetSealType();
    RefreshButtons();
    // Looks the agent up in the stored deck: place 1 or 2 lights the matching label, and 0 hides
    // both.
    SetActiveDeckCount(EquipModel::Deck::Stored().PlaceOf(FocusId()));
    RefreshSkillIcon(_skillIcon, FocusRow().Skill1(), false);
    RefreshSkillIcon(_specialSkillIcon, FocusRow().SpecialSkill(), true);
    _chapterBuffIcon->SetIconActive(FocusId());
    RefreshElement();
}

void CharaDetailDialogView::RefreshButtons() {
    const bool isOwned = CharacterUtility::GetUserVeyra(FocusId()) != nullptr;
    _selectButton->GetNode()->SetActive(isOwned);
    _gradeUpButton->GetNode()->SetActive(isOwned);
    _skillDetailButton->GetNode()->SetActive(!isOwned);
    _unlockButton->GetNode()->SetActive(!isOwned);

    // Compared with the gear tab's agent, not with the party. If the gear tab shows 5 and the
    // focus is 5, the button reads as already selected and takes no taps; with the focus on 6 it
    // can be pressed.
    const bool isSelected = FocusId() == _param->VeyraIdAtEquip;
    _selectButton->Interactable = !isSelected;
    _selectButtonText->SetText(TextManager::Get(isSelected ? "already_select" : "select"));
}

void CharaDetailDialogView::SetActiveDeckCount(int count) {
    _deckCountText1->SetActive(count == 1);
    _deckCountText2->SetActive(count == 2);
}

void CharaDetailDialogView::RefreshSkillIcon(Ref<SkillIconView> icon, int skillId, bool isSpecialSkill) {
    // An id of 0 or less means that the agent has no such skill, so the icon is hidden and the
    // master lookup, which needs a real id, is skipped.
    icon->GetNode()->SetActive(skillId > 0);
    if (skillId < 1) {
        return;
    }
    const std::string descriptionKey = isSpecialSkill ? MasterUtility::GetSpecialSkill(skillId).Description()
                                                      : MasterUtility::GetSkill(skillId).Description();
    // The key is fixed here, but the text is fetched at the tap. The icon calls this directly and
    // not through WhenIdle, so it checks the flag for itself.
    const auto explain = [this, icon, descriptionKey](int, TailPosition tail) {
        if (!_isRefreshVeyra) {
            _balloonTip->Show(TextManager::Get(descriptionKey), icon->GetNode()->Position(), _balloonRelativePosition,
                              tail);
        }
    };
    icon->RefreshIconWithAction(skillId, explain, TailPosition::Right, {.IsSpecialSkill = isSpecialSkill});
}

void CharaDetailDialogView::RefreshElement() {
    using LocalAppConst::AttributeType;
    const auto weapon = CharacterUtility::GetUserEquipment(FocusId(), LocalAppConst::EquipmentType::Weapon);
    // An agent without a weapon counts as Normal, in the icon here and in the text below.
    const auto attribute = weapon ? static_cast<AttributeType>(weapon->Attribute) : AttributeType::Normal;
    _elementIconView->Refresh(attribute);
    _elementText->SetText(weapon ? MasterUtility::GetAttributeText(attribute)
                                 : TextManager::GetUiText("AttributeNormalText"));
}

void CharaDetailDialogView::ShowChapterBuffDetailBallonText() {
    if (const std::string text = AgentTexts::ChapterBuff(FocusId()); !text.empty()) {
        _balloonTip->Show(text, _chapterBuffIcon->GetNode()->Position(), _chapterBuffRelativePosition,
                          TailPosition::Right, true);
    }
}

Task<> CharaDetailDialogView::ShowGradeUpDialog() {
    // Noted at once, because a jump to the shop closes this dialog before the other.
    const auto reinforce = [param = _param](int userVeyraId) {
        param->WasGradeUp = true;
        return param->OnReinforceVeyra(userVeyraId);
    };
    const auto param = Share(CharaGradeUpDialogParameter{.VeyraId = FocusId(), .OnReinforceVeyra = reinforce});
    const auto dialog = co_await CustomDialog<CharaGradeUpDialogView>::Open(param);
    co_await ShellLinks::OnDecisionOrScroll(*dialog.View());
    if (dialog->IsGradeUpCharacter()) {
        // Redrawn while the other dialog is still open, so that the new values are in place when
        // it closes. The icons come before the marks, as in CreateVeyraIcons.
        RefreshVeyraUI();
        _roster->RefreshIcons(true);
        RefreshVeyraListFocus();
    }
    co_await dialog->Close();
}

} // namespace Quor
