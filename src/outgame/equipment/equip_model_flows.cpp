/*
 * Takes the player from a tap or a dialog's answer to the request that changes what an agent
 * wears, and then refreshes the tab. Single pieces go through SetSelectEquipmentSlot, which
 * settles the slot before it sends anything, while auto equip sends a whole set in one request. A
 * request succeeded when it gives 0. The sort dialog's choice is split: the filter stays in this
 * model and the order is saved.
 */
#include "outgame/equipment/equip_model.h"

#include "app/dialogs/common_dialog.h"
#include "app/tutorial_manager.h"
#include "engine/scene/lookup.h"
#include "outgame/equipment/auto_equip.h"
#include "outgame/equipment/dialogs/equip_detail_dialog.h"
#include "outgame/equipment/dialogs/equip_sort_dialog.h"
#include "outgame/equipment/slot_picker.h"
#include "outgame/shell/shell_links.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/equipment_slots.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/equip_icon_view.h"

#include <fmt/format.h>

namespace Quor {
namespace {

std::string ChangeLine(const char* key, int before, int after) {
    // Pads both numbers to four characters so that lines match up: 950 gets one leading space and
    // 1020 none.
    return TextManager::Format(key, fmt::format("{:4}", before), fmt::format("{:4}", after)) + "\n";
}

} // namespace

Task<> EquipModel::OnClickEquipIcon(int userEquipmentId) {
    const auto parameter = Share(EquipDetailDialogParameter{
        .VeyraId = _veyraId,
        .UserEquipmentId = userEquipmentId,
        .OnTakeOffEquipment = [this,
                               userEquipmentId](int wearer) { return SetSelectEquipmentSlot(wearer, userEquipmentId); },
        .OnReinforceEquipment = [this](int id) { return ReinforceEquipment(id); }});
    const bool isDecision =
        co_await CustomDialog<EquipDetailDialogView>::Show(parameter, ShellLinks::OnDecisionOrScroll);
    co_await OnClickEquipDetailDialogButton(parameter, isDecision);
}

Task<> EquipModel::OnClickEquipDetailDialogButton(Shared<EquipDetailDialogParameter> parameter, bool isDecision) {
    const int userVeyraId = CharacterUtility::GetUserVeyraId(parameter->VeyraId);
    const bool wasSet = isDecision && co_await SetSelectEquipmentSlot(userVeyraId, parameter->UserEquipmentId);
    // WasChange asks for the refresh even when the player made no decision or the request was
    // refused.
    if (wasSet || parameter->WasChange) {
        RefreshEquipment();
    }
    if (wasSet) {
        TutorialManager::Instance()->EquipSuccess();
    } else {
        // A cancelled pick, a refused request and a dialog left without a decision all end here,
        // so the tutorial repeats its step.
        TutorialManager::Instance()->RepeatCurrentTutorial();
    }
}

Task<bool> EquipModel::SetSelectEquipmentSlot(int userVeyraId, int userEquipmentId) {
    const int slot = co_await GetSelectSetSlotNumber(userVeyraId, userEquipmentId);
    // Slot 0 means a cancelled pick and ends here without a request. A cancel and a refusal both
    // give false, so callers cannot tell them apart.
    co_return slot > 0 && co_await RequestSetEquipment(userVeyraId, userEquipmentId, slot) == 0;
}

Task<int> EquipModel::GetSelectSetSlotNumber(int userVeyraId, int userEquipmentId) {
    const Piece piece = CharacterUtility::GetUserEquipmentByUserEquipmentId(userEquipmentId);
    // A missing piece counts as Default. The reads of the piece further down rely on that not
    // being a multi-slot type.
    const auto type = piece ? static_cast<EquipmentType>(piece->EquipmentType) : EquipmentType::Default;
    if (!EquipmentSlots::IsMultiSlotEquipmentType(type)) {
        co_return 1;
    }
    // Returning the slot where the piece already sits makes the request that follows take it off.
    if (piece->SlotNumber > 0 && piece->EquipUserVeyraId == userVeyraId) {
        co_return static_cast<int>(piece->SlotNumber);
    }
    const std::vector<Ref<EquipIconView>> icons = _equipIconListDict[type];
    const auto isFilled = [&](int slot) { return icons.at(slot - 1)->GetNode()->IsActiveSelf(); };
    // The test for no icons must come first, since `at` throws on an empty list.
    if (icons.empty() || !isFilled(1) || !EquipmentExtensions::IsSlotOpen(type, 2)) {
        co_return 1;
    }
    // A free second slot is taken without asking. The player picks only when both are filled.
    co_return isFilled(2) ? co_await FindComponent<SlotPicker>(Inactive::Include)->SelectEquipSlot(icons) : 2;
}

Task<> EquipModel::RequestTutorialEquip() {
    if (!TutorialManager::Instance()->IsPlayTutorial()) {
        co_return;
    }
    const Piece weapon = GetDataStore<UserEquipmentsDataStore>()->List.Find(
        [](const Piece& piece) { return piece->EquipmentId == LocalAppConst::ItemId::PellisR1Weapon; });
    const std::int64_t sub = GetDataStore<UserPartyDataStore>()->Data->UserVeyraId2;
    // Without the wearer test, running this again would take the weapon off, because a request
    // that names the place where a piece sits removes it.
    if (weapon && weapon->EquipUserVeyraId != sub &&
        !co_await SetSelectEquipmentSlot(static_cast<int>(sub), static_cast<int>(weapon->Id))) {
        Log::Error("装備できませんでした");
    }
}

Task<> EquipModel::ShowAutoEquipDialog() {
    const std::string title = TextManager::Get("auto_organization_button");
    if (!co_await CommonDialog::ShowConfirmDialog(title, TextManager::Get("auto_organization_text"), {}, Size::Small)) {
        co_return;
    }
    // Both totals must be read before AutoEquip, whose refresh overwrites the properties.
    // Afterwards the same properties give the new values for the message.
    const int hp = HpCount.Value();
    const int attack = AttackCount.Value();
    if (co_await AutoEquip()) {
        const std::string message = TextManager::Get("auto_organization_confirmation") + "\n" +
                                    ChangeLine("auto_organization_hp", hp, HpCount.Value()) +
                                    ChangeLine("auto_organization_atk", attack, AttackCount.Value());
        co_await CommonDialog::ShowNoticeDialog(title, message, Size::Small);
    }
}

Task<bool> EquipModel::AutoEquip() {
    const int userVeyraId = CharacterUtility::GetUserVeyraId(_veyraId);
    // The chooser works with the agent's master id, whereas the request needs the id of the
    // player's own copy.
    if (co_await RequestSetMultiEquipment(userVeyraId, ChooseAutoEquipment(_veyraId)) != 0) {
        co_return false;
    }
    RefreshEquipment();
    co_return true;
}

EquipSortType EquipModel::GetEquipSortType() {
    // Falls back to Kind when no saved order can be loaded.
    return QuorSaveUtility::TryLoad<EquipSortType>(SaveKeys::EquipSort).value_or(EquipSortType::Kind);
}

Task<> EquipModel::ShowEquipSortDialog() {
    const auto dialog = co_await CustomDialog<EquipSortDialogView>::Open(
        Share(EquipSortDialogParamter{.SortType = GetEquipSortType(), .Filter = Filter}));
    if (co_await dialog->Answer()) {
        const EquipSortDialogParamter choice = dialog->Choice();
        Filter = choice.Filter;
        QuorSaveUtility::Save(SaveKeys::EquipSort, choice.SortType);
        // Sent last, so that subscribers find the new filter and the saved order in place. Without
        // "apply", neither changes and nothing is sent.
        OnChangeSort.Send();
    }
    co_await dialog->Close();
}

} // namespace Quor
