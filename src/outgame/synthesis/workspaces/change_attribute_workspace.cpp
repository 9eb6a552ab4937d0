/*
 * Changes a weapon's element with a stone. Clicks on the grid set the weapon and a dialog sets the
 * stone, both through Choose, which redraws the slots and decides whether the button works. The
 * button leads to a question, then to the draw of an element and the request to the server, and
 * after a success to the result dialog. The choice is cleared as soon as the server has accepted,
 * so whatever is needed later is copied beforehand.
 */
#include "app/dialogs/common_dialog.h"
#include "engine/loop/random.h"
#include "engine/ui/controls/button.h"
#include "masterdata/queries/items.h"
#include "outgame/synthesis/dialogs/equip_change_attribute_dialog.h"
#include "outgame/synthesis/dialogs/equip_synthesis_result_dialog.h"
#include "outgame/synthesis/workshop_grid.h"
#include "outgame/synthesis/workspaces/workspace.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/models/equipment.h"
#include "protocol/workshop_rules.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

using LocalAppConst::AttributeType;
using LocalAppConst::ItemId;
using LocalAppConst::TriggerHelpScene;

/// A stone gives a weapon another element. The weapon may stay in its wearer's hand.
class ChangeAttributeWorkspace final : public Workspace {
    /// The chosen stone, and the elements among which the change falls.
    struct Stone {
        // Zero means that no stone is chosen.
        int Id = 0;
        std::vector<AttributeType> Attributes;
    };

    void Start() override;
    void StartOver() override;
    void OnEnter() override { QuorDialogUtility::ShowTipsTheFirstTime(TriggerHelpScene::EquipSynthesis); }
    std::optional<TriggerHelpScene> TipsScene() const override { return TriggerHelpScene::EquipSynthesis; }
    Task<> OnClickEquipIcon(int userEquipmentId) override;
    void Choose(Piece weapon, Stone stone);
    AttributeType BeforeAttribute() const { return static_cast<AttributeType>(_weapon->Attribute); }
    /// What the stone can give that the weapon does not have.
    std::vector<AttributeType> Candidates() const;
    Task<> ShowChangeAttributeItemDialog();
    Task<> ShowChangeAttributeCheckDialog();
    std::string Question() const;
    /// The weapon as it is afterwards, or null.
    Task<Piece> AttributeSynthesis();

    Ref<EquipIconView> _equipResource;
    Ref<ItemIconView> _itemResource;
    Ref<Button> _stoneSlot;
    Ref<Button> _changeAttributeButton;
    FIELDS(_equipResource, _itemResource, _stoneSlot, _changeAttributeButton)

    Piece _weapon;
    // It outlives a change of weapon: picking or removing a weapon passes the same stone back to
    // Choose.
    Stone _stone;
};

REGISTER_COMPONENT(ChangeAttributeWorkspace);

void ChangeAttributeWorkspace::Start() {
    // The stone's icon covers the same purpose as the slot, so a click on either opens the choice
    // of stones.
    _stoneSlot->OnClick().Merge(_itemResource->OnClickItemIconButton()).Subscribe(this, [this] {
        ShowChangeAttributeItemDialog();
    });
    _changeAttributeButton->OnClick().Subscribe(this, [this] { ShowChangeAttributeCheckDialog(); });
}

void ChangeAttributeWorkspace::StartOver() {
    _grid->ListWeapons(_param->SortType);
    Choose(nullptr, {});
}

Task<> ChangeAttributeWorkspace::OnClickEquipIcon(int userEquipmentId) {
    Choose(GetDataStore<UserEquipmentsDataStore>()->GetUserEquipment(userEquipmentId), _stone);
    return {};
}

// Every change of the choice goes through here, so that the icons and the button always match it.
// The arguments are taken by value, which lets callers pass the current weapon or stone back in
// while the fields are being replaced.
void ChangeAttributeWorkspace::Choose(Piece weapon, Stone stone) {
    _weapon = std::move(weapon);
    _stone = std::move(stone);
    _equipResource->GetNode()->SetActive(_weapon != nullptr);
    if (_weapon) {
        // A click on the chosen weapon puts it back but keeps the stone.
        _equipResource->RefreshIconWithAction(_weapon, [this](int) { Choose(nullptr, _stone); });
    }
    _itemResource->GetNode()->SetActive(_stone.Id > 0);
    _itemResource->RefreshIcon(_stone.Id, 1);
    // The weapon is tested first because Candidates reads its element. A stone for element 2 alone
    // leaves no candidate on a weapon of element 2, and the button stays off.
    _changeAttributeButton->Interactable = _weapon && !Candidates().empty();
}

std::vector<AttributeType> ChangeAttributeWorkspace::Candidates() const {
    std::vector<AttributeType> candidates = _stone.Attributes;
    std::erase(candidates, BeforeAttribute());
    return candidates;
}

Task<> ChangeAttributeWorkspace::ShowChangeAttributeItemDialog() {
    const auto dialog = co_await CustomDialog<EquipChangeAttributeDialogView>::Open();
    const int itemId = co_await dialog->OnClickItemIcon();
    // This stone needs a second answer, the element. Leaving that open drops the stone altogether,
    // whereas an item id of 0 or less in the first step keeps the earlier choice.
    if (itemId == ItemId::SpecifiedChangeAttribute) {
        dialog->ChangeAttributeContent(/*isSpecified=*/true);
        const std::optional<AttributeType> named = co_await dialog->OnClickAttribute();
        Choose(_weapon, named ? Stone{itemId, {*named}} : Stone{});
    } else if (itemId > 0) {
        Choose(_weapon, {itemId, WorkshopRules::AttributesOfStone(itemId)});
    }
    co_await dialog->Close();
}

Task<> ChangeAttributeWorkspace::ShowChangeAttributeCheckDialog() {
    // The result takes the weapon and the stone's item now, since a successful AttributeSynthesis
    // clears both fields.
    const auto result =
        Share(EquipSynthesisResultDialogParameter{.IsSynthesis = false,
                                                  .BeforeAttributeEquip = _weapon,
                                                  .ChangeAttributeItem = MasterUtility::GetItem(_stone.Id)});
    auto question = co_await CommonDialog::OpenConfirmDialog(TextManager::GetUiText("confirmationText"), Question(), {},
                                                             {}, {}, Size::Small);
    if (co_await question->OnAnswer(/*isModalClickable=*/true)) {
        result->ChangeAttributeEquip = co_await AttributeSynthesis();
    }
    co_await question->Close();
    question.Dispose();
    // The new weapon is null after a refusal as well as after a failed request, and in both cases
    // no result is shown.
    if (const Piece changed = result->ChangeAttributeEquip) {
        // The callback holds the changed piece itself, so it does not depend on the choice. It
        // renews that one entry instead of listing all weapons again.
        co_await ShowResult(result, [this, changed] { _grid->Renew(changed); });
    }
}

std::string ChangeAttributeWorkspace::Question() const {
    // The random stone is described by a general text, as its element is not drawn until the
    // player agrees. For the others the first element is named; there is one, because the button
    // needs a candidate.
    const std::string after = _stone.Id == ItemId::RandomChangeAttribute
                                  ? TextManager::Get("change_attribute_random")
                                  : MasterUtility::GetAttributeText(_stone.Attributes.at(0));
    return TextManager::Format("change_attribute_confirm", MasterUtility::GetAttributeText(BeforeAttribute()), after);
}

Task<Workspace::Piece> ChangeAttributeWorkspace::AttributeSynthesis() {
    const std::vector<AttributeType> candidates = Candidates();
    // The draw leaves out the present element. A stone with elements 1, 2 and 3 on a weapon of
    // element 2 gives the candidates 1 and 3, and one of these is sent. With a single candidate
    // the draw is certain.
    const AttributeType drawn = candidates.at(Random::Range(0, static_cast<int>(candidates.size())));
    // The id is copied because Choose clears the weapon before the reply is searched for it.
    const int weaponId = static_cast<int>(_weapon->Id);
    const auto reply = co_await _param->OnSynthesisAttribute(weaponId, _stone.Id, static_cast<int>(drawn));
    // After a failure the weapon and the stone stay chosen.
    if (!reply) {
        co_return nullptr;
    }
    Choose(nullptr, {});
    // This gives null if the reply does not list the weapon.
    co_return reply->UserEquipments.Find([&](const Piece& piece) { return piece->Id == weaponId; });
}

} // namespace Quor
