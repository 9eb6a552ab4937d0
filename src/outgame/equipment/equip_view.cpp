/*
 * Draws the agent's half of the tab: previews, grade, party place, slot locks and the synthesis
 * notice. Initialize prepares the slots and the grid and must run first; afterwards the presenter
 * pushes values in through the setters. CanSynthesisEquip is computed here from the owned pieces
 * and drives the notice.
 */
#include "outgame/equipment/equip_view.h"

#include "app/scroll/windowed_grid.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "outgame/equipment/equip_slot_view.h"
#include "outgame/equipment/slot_picker.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/veyras.h"
#include "protocol/workshop_rules.h"
#include "rules/agents/character_utility.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/icons/weapon_category_icon_view.h"

#include <algorithm>
#include <unordered_map>

namespace Quor {

REGISTER_COMPONENT(EquipView);

void EquipView::Initialize() {
    _initializing.Begin();
    for (const Ref<EquipSlotView>& slot : Slots) {
        slot->Initialize(_balloonTip, _balloonRelativePosition);
        slot->OnClickEmptySlot().Subscribe(this, [this, slot] { OnClickEmptySlot(slot->Type); });
    }
    InitializeEquipGrid();
    _slotPicker->OnToggled.Subscribe(this, [this] { ScrollToTop(); });
    // Subscribed before the first check below, so that its result reaches the notice.
    CanSynthesisEquip.Subscribe(this, [this](bool isPossible) { _synthesizeNoticeObject->SetActive(isPossible); });
    CheckPossibleEquipSynthesis();
    IsInitialized = true;
}

Task<> EquipView::ChangeCharaTexture(int veyraId) {
    co_await WaitUntil([this] { return !IsMoving; });
    // Side by side, so that the latest call is the latest load of every preview.
    co_await WhenAll({_characterTexture->LoadCharacter(veyraId, true),
                      _familiar1Texture->LoadFamiliar(veyraId, 1, _familiarSize),
                      _familiar2Texture->LoadFamiliar(veyraId, 2, _familiarSize)});
}

void EquipView::SetActiveCharacterView(bool isActive) {
    for (const auto& preview : {_characterTexture, _familiar1Texture, _familiar2Texture}) {
        isActive ? preview->Show() : preview->Hide();
    }
}

void EquipView::SetGradeCountText(std::int64_t gradeCount) {
    _gradeCountText->SetText(CharacterUtility::GetGradeText(static_cast<int>(gradeCount)));
}

void EquipView::SetEquipmentWeaponCategoryIcon(int veyraId) {
    _weaponCategoryIconView->SetWeaponCategory(MasterUtility::GetVeyra(veyraId).SpecialWeaponCategory());
}

void EquipView::SetGradeUpIcon(int veyraId) {
    const auto owned = CharacterUtility::GetUserVeyra(veyraId);
    // An agent the player does not own gives an empty result, which hides the icon and skips the
    // check.
    _gradeUpIconObject->SetActive(owned && UserVeyraExtensions::CanGradeUp(owned));
}

void EquipView::SetPartyPlace(int place, bool isPartyFull) {
    // In a full party, place 2 enables the button and picks sprite 1. Place 0, or a party with a
    // gap, disables it and picks the last sprite, so place - 1 is never negative.
    const bool canSwap = isPartyFull && place != 0;
    LeaderSubSwapButton->Interactable = canSwap;
    _leaderSubSwapImage->SetSprite(canSwap ? _leaderSubSwapSprites.at(place - 1) : _leaderSubSwapSprites.back());
    _deckCountText1->SetActive(place == 1);
    _deckCountText2->SetActive(place == 2);
}

void EquipView::EquipUnLock() {
    for (const Ref<EquipSlotView>& slot : Slots) {
        slot->RefreshLock();
    }
}

void EquipView::CheckPossibleEquipSynthesis() {
    std::unordered_map<int, int> counts;
    for (const auto& piece : GetDataStore<UserEquipmentsDataStore>()->List.View()) {
        // Adds 1 or 0, so pieces in another state do not count. Four pieces of one kind, one with
        // a nonzero State, give 3.
        counts[static_cast<int>(piece->EquipmentId)] += piece->State == 0;
    }
    // One kind with enough countable pieces and a next equipment is enough. The size is tested
    // first, so master data is read only for groups that are large enough.
    CanSynthesisEquip.Set(std::ranges::any_of(counts, [](const auto& group) {
        return group.second >= WorkshopRules::PiecesPerSynthesis &&
               MasterUtility::GetEquipment(group.first).NextEquipment() != 0;
    }));
}

} // namespace Quor
