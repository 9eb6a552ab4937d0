/*
 * Opens the agent detail and grade-up dialogs and carries their outcome back to the shown agent.
 * The dialogs get their server calls as callbacks into this model. The detail dialog also shares
 * its parameter object, from which the selected agent and the grade-up flag are read once the
 * player has answered.
 */
#include "outgame/equipment/equip_model.h"

#include "app/dialogs/custom_dialog.h"
#include "outgame/characters/detail/chara_detail_dialog.h"
#include "outgame/characters/grade_up/chara_grade_up_dialog.h"
#include "outgame/shell/shell_links.h"

namespace Quor {

Task<> EquipModel::OnClickChangeChara(int selectId) {
    const auto parameter = Share(CharaDetailDialogParameter{
        .VeyraIdAtEquip = _veyraId,
        .VeyraIdAtCharaDetail = selectId > 0 ? selectId : _veyraId,
        .OnReinforceVeyra = [this](int userVeyraId) { return ReinforceVeyra(userVeyraId); },
        .OnPurchaseVeyra = [this](int veyraId) { return PurchaseVeyra(veyraId); },
        .OnGetUserVeyraList = [this] { return GetUserVeyraList(); },
        .OnGetServerTime = [this] { return GetAppGetServerTime(); },
    });
    OnOpenCharaDetailDialog.Send();
    const auto dialog = co_await CustomDialog<CharaDetailDialogView>::Open(parameter);
    const bool isDecision = co_await ShellLinks::OnDecisionOrScroll(*dialog.View());
    // Applied before the close is awaited, so the tab already shows the new agent when the dialog
    // goes away.
    OnClickCharaDetailDialogButton(*parameter, isDecision);
    co_await dialog->Close();
    OnCloseCharaDetailDialog.Send();
}

void EquipModel::OnClickCharaDetailDialogButton(const CharaDetailDialogParameter& parameter, bool isDecision) {
    // A switch of agent publishes the status itself, so a grade-up needs its own refresh only when
    // the agent stays the same.
    if (isDecision && parameter.VeyraIdAtCharaDetail != _veyraId) {
        SetEquipVeyra(parameter.VeyraIdAtCharaDetail);
    } else if (parameter.WasGradeUp) {
        SetVeyraStatus();
    }
}

Task<> EquipModel::ShowGradeUpDialog(std::function<void(int)> gradeUpIconAction) {
    const auto dialog = co_await CustomDialog<CharaGradeUpDialogView>::Open(Share(CharaGradeUpDialogParameter{
        .VeyraId = _veyraId, .OnReinforceVeyra = [this](int userVeyraId) { return ReinforceVeyra(userVeyraId); }}));
    // The answer is not used: what counts is whether the grade rose, however the player left the
    // dialog.
    co_await ShellLinks::OnDecisionOrScroll(*dialog.View());
    if (dialog->IsGradeUpCharacter()) {
        SetVeyraStatus();
        // Calling an empty std::function throws, and the default argument is empty.
        if (gradeUpIconAction) {
            gradeUpIconAction(_veyraId);
        }
    }
    co_await dialog->Close();
}

} // namespace Quor
