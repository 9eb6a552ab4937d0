/*
 * Holds the id of the shown agent and publishes its name, grade, totals and slot icons.
 * SetEquipVeyra and RefreshEquipment both update the status first, then the icons, and notify
 * last, so subscribers find everything current. A refresh fills only the icons that
 * InitSetEquipIcon has registered by then.
 */
#include "outgame/equipment/equip_model.h"

#include "app/game_manager.h"
#include "masterdata/queries/agents.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/equipment_slots.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "rules/queries/texts.h"
#include "widgets/icons/equip_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(EquipModel);

EquipModel::Deck EquipModel::Deck::Stored() {
    const auto party = GetDataStore<UserPartyDataStore>();
    return {party->GetVeyraIdByOrder(1), party->GetVeyraIdByOrder(2)};
}

void EquipModel::Initialize() {
    _initializing.Begin();
    UpdateDeckParam();
    GameManager::IsLoaded().Subscribe(this, [this] {
        NetworkModelBase::Initialize();
        _veyraId = Deck::Stored().Leader;
        SetVeyraStatus();
        IsInitialized = true;
    });
}

void EquipModel::SetVeyraStatus() {
    const auto owned = CharacterUtility::GetUserVeyra(_veyraId);
    SetVeyraId.Set(_veyraId);
    // An agent that the player does not own has no user row and shows as grade 1.
    GradeCount.Set(owned ? owned->Grade : 1);
    EquipmentVeyraName.Set(VeyraExtensions::GetName(MasterUtility::GetVeyra(_veyraId)));
    HpCount.Set(CharacterUtility::GetUserVeyraTotalHp(_veyraId));
    AttackCount.Set(CharacterUtility::GetUserVeyraTotalAttack(_veyraId, WeaponTakeType::Higher));
}

void EquipModel::SetEquipVeyra(int veyraId) {
    _veyraId = veyraId;
    SetVeyraStatus();
    RefreshVeyraEquipIcon();
    OnChangeChara.Send(_veyraId);
}

void EquipModel::OnClickLeaderSubSwapButton() {
    if (const Deck deck = Deck::Stored(); deck.IsFull()) {
        // With leader 3 and sub 7, a shown 3 becomes 7 and a shown 7 becomes 3. Any other agent
        // stays, but is still refreshed and announced.
        SetEquipVeyra(_veyraId == deck.Leader ? deck.Sub : _veyraId == deck.Sub ? deck.Leader : _veyraId);
    }
}

void EquipModel::RefreshEquipment() {
    SetVeyraStatus();
    RefreshVeyraEquipIcon();
    OnChangeEquip.Send(_veyraId);
}

void EquipModel::InitSetEquipIcon(EquipmentType type, Ref<EquipIconView> icon) {
    _equipIconListDict[type].push_back(icon);
}

void EquipModel::RefreshVeyraEquipIcon() {
    for (const auto& [type, icons] : _equipIconListDict) {
        // A copy, because each placed piece is removed from it so that no piece fills two icons.
        SharedList<Piece> unplaced = CharacterUtility::GetUserEquipmentList(_veyraId, type).Copy();
        for (int slot = 1; const Ref<EquipIconView>& icon : icons) {
            // A type with one slot takes the first worn piece. Otherwise the slot number must
            // match, and number 0 fits any icon. If only a piece numbered 2 is worn, the first
            // icon stays empty.
            const Piece piece = unplaced.Find([&](const Piece& worn) {
                return !EquipmentSlots::IsMultiSlotEquipmentType(type) || worn->SlotNumber == slot ||
                       worn->SlotNumber == 0;
            });
            unplaced.RemoveIf([&](const Piece& worn) { return worn == piece; });
            SetIconView(icon, piece);
            ++slot;
        }
    }
}

void EquipModel::SetIconView(Ref<EquipIconView> icon, const Piece& piece) {
    if (piece) {
        icon->RefreshIconWithAction(piece, [this](int id) { OnClickEquipIcon(id); }, _veyraId);
        icon->RefreshLevelUpIcon(UserEquipmentExtensions::CanLevelUp(piece));
    }
    // GetSelectSetSlotNumber reads this state to learn which slots are filled, so hiding an icon
    // for another reason would make its slot count as free.
    icon->GetNode()->SetActive(piece != nullptr);
}

} // namespace Quor
