/*
 * Turns chosen materials into a recipe and the recipe into a request. `UpdateItemIcon` builds the
 * grid from the owned stacks, and `_selectIdList` holds the choice; whatever changes it then calls
 * `RefreshItemIconContent`, which redraws slots, checks and locks. Once the slots are full, the
 * ids are looked up as a recipe, `OnClickItemConfirm` compares it with the stock and asks, and
 * `ItemSynthesis` sends it. A successful reply starts the workspace over with the new stock.
 */
#include "app/dialogs/common_dialog.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "outgame/synthesis/dialogs/equip_synthesis_confirm_dialog.h"
#include "outgame/synthesis/dialogs/equip_synthesis_result_dialog.h"
#include "outgame/synthesis/workspaces/workspace.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/models/home.h"
#include "protocol/schema/recipes.h"
#include "protocol/workshop_rules.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

using LocalAppConst::TriggerHelpScene;

/// The player finds a recipe by choosing materials: after each, only those stay open that can still complete one.
class ItemSynthesisWorkspace final : public Workspace {
    void Start() override;
    void StartOver() override;
    std::optional<TriggerHelpScene> TipsScene() const override { return TriggerHelpScene::ItemSynthesis; }
    void UpdateItemIcon();
    Ref<ItemIconView> IconOf(int itemId);
    Task<> OnClickItemIcon(int itemId);
    /// Empties that slot and all after it.
    void EmptySlotsFrom(std::size_t slot);
    void RefreshItemIconContent();
    Task<> OnClickItemConfirm(MasterData::Recipe recipe);
    Task<> ItemSynthesis(MasterData::Recipe recipe);

    Ref<ItemIconView> _synthesisItemIconOrigin;
    Ref<Node> _itemContentArea;
    Ref<Node> _noItemText;
    std::vector<Ref<ItemIconView>> _materialIcons;
    FIELDS(_synthesisItemIconOrigin, _itemContentArea, _noItemText, _materialIcons)

    /// The grid, by item id.
    std::map<int, Ref<ItemIconView>> _itemContenList;
    // In slot order and without repeats, since a tap on a chosen id takes it out. Never longer
    // than `_materialIcons`.
    std::vector<int> _selectIdList;
};

REGISTER_COMPONENT(ItemSynthesisWorkspace);

namespace {

using WorkshopRules::MaterialsOf;

// `IsOwned` compares the stock with the amounts of a single synthesis, so a higher count would
// need a check to match.
constexpr int ComposeCount = 1;

bool IsOwned(const Models::ItemObject& material) {
    return Utility::GetItemCount(material.ItemId) >= material.ItemCount;
}

// Takes the list by value, so the id under trial never reaches the real choice: with 3 and 5
// chosen, trying 8 looks up 3, 5 and 8.
bool ShareARecipe(std::vector<int> itemIds, int another) {
    itemIds.push_back(another);
    return !MasterUtility::GetRecipe(itemIds)->empty();
}

} // namespace

void ItemSynthesisWorkspace::Start() {
    for (std::size_t slot = 0; slot < _materialIcons.size(); ++slot) {
        // Subscribed here because `StartOver` runs on every entry and after results, and would add
        // a further handler each time.
        _materialIcons[slot]->OnClickItemIconButton().Subscribe(this, [this, slot] { EmptySlotsFrom(slot); });
    }
}

void ItemSynthesisWorkspace::StartOver() {
    // Icons first: the refresh in `EmptySlotsFrom` goes over `_itemContenList`, and an icon added
    // after it would have no check or lock set.
    UpdateItemIcon();
    EmptySlotsFrom(0);
}

void ItemSynthesisWorkspace::UpdateItemIcon() {
    bool hasAny = false;
    for (const auto& stack : GetDataStore<UserItemsDataStore>()->List) {
        const int itemId = static_cast<int>(stack->ItemId);
        if (MasterUtility::GetRecipe(itemId).IsValid()) {
            const Ref<ItemIconView> icon = IconOf(itemId);
            icon->RefreshIcon(itemId, static_cast<int>(stack->ItemCount));
            // A used-up stack keeps its icon, only hidden, so it can show again when the count
            // rises.
            icon->GetNode()->SetActive(stack->ItemCount > 0);
            hasAny |= stack->ItemCount > 0;
        }
    }
    _noItemText->SetActive(!hasAny);
}

Ref<ItemIconView> ItemSynthesisWorkspace::IconOf(int itemId) {
    // For a new id the map puts in an empty reference, which is filled through `icon`. Later calls
    // find the clone, so each id has one icon and one click handler.
    Ref<ItemIconView>& icon = _itemContenList[itemId];
    if (!icon) {
        icon = Clone(_synthesisItemIconOrigin, _itemContentArea);
        icon->GetNode()->Name = "item" + std::to_string(itemId);
        icon->OnClickItemIconButton().Subscribe(this, [this, itemId] { OnClickItemIcon(itemId); });
    }
    return icon;
}

Task<> ItemSynthesisWorkspace::OnClickItemIcon(int itemId) {
    if (const auto chosen = std::ranges::find(_selectIdList, itemId); chosen != _selectIdList.end()) {
        // With 4 and 9 chosen, a tap on 4 is index 0 and empties both; a tap on 9 is index 1 and
        // keeps 4.
        EmptySlotsFrom(chosen - _selectIdList.begin());
    } else if (_selectIdList.size() < _materialIcons.size()) {
        _selectIdList.push_back(itemId);
        RefreshItemIconContent();
        if (_selectIdList.size() == _materialIcons.size()) {
            // Needs at least one match for the full choice, which is what the locks are worked out
            // from. If several match, the first is taken.
            co_await OnClickItemConfirm(MasterUtility::GetRecipe(_selectIdList)->at(0));
        }
    }
}

void ItemSynthesisWorkspace::EmptySlotsFrom(std::size_t slot) {
    // The minimum keeps `resize` from growing the list with zeros: slot 2 with one id chosen gives
    // 1, and nothing changes.
    _selectIdList.resize(std::min(slot, _selectIdList.size()));
    RefreshItemIconContent();
}

void ItemSynthesisWorkspace::RefreshItemIconContent() {
    for (std::size_t slot = 0; slot < _materialIcons.size(); ++slot) {
        const bool isFilled = slot < _selectIdList.size();
        _materialIcons[slot]->GetNode()->SetActive(isFilled);
        if (isFilled) {
            // How many it takes is known only with the recipe.
            _materialIcons[slot]->RefreshIcon(_selectIdList[slot], 1, 0, {}, /*numDisp=*/false);
        }
    }
    // Every icon is worked out anew, because one more or one less material can change the lock of
    // any other.
    for (const auto& [itemId, icon] : _itemContenList) {
        icon->RefreshCheckIcon(std::ranges::count(_selectIdList, itemId) > 0);
        icon->RefreshLockIcon(!ShareARecipe(_selectIdList, itemId));
    }
}

Task<> ItemSynthesisWorkspace::OnClickItemConfirm(MasterData::Recipe recipe) {
    // Amounts count only from here on, as the choice is made by id alone: a recipe that takes 3 of
    // an item fails with 2 in stock.
    if (!std::ranges::all_of(MaterialsOf(recipe), IsOwned)) {
        co_await CommonDialog::ShowCommonDialog(TextManager::Get("synthesis_deficit_item_title"),
                                                TextManager::Get("synthesis_deficit_item_message"), Size::Small);
        // The slots stay full here. `OnClickItemIcon` takes no further id until a slot or a chosen
        // icon is tapped.
        co_return;
    }
    if (co_await EquipSynthesisConfirmDialogView::Ask({.IsEquipment = false, .ItemList = MaterialsOf(recipe)})) {
        co_await ItemSynthesis(recipe);
    }
    // Reached after a refusal and after a failed request too, so neither leaves a full choice
    // behind.
    EmptySlotsFrom(0);
}

Task<> ItemSynthesisWorkspace::ItemSynthesis(MasterData::Recipe recipe) {
    const auto reply = co_await _param->OnSynthesisItem(recipe.Id(), ComposeCount);
    if (!reply) {
        co_return;
    }
    const Piece made = reply->UserEquipments.empty() ? nullptr : reply->UserEquipments.front();
    // A recipe may yield a piece, items or both. Only a reply with neither skips the stage, and
    // the grid still has to show the new stock.
    if (!made && reply->ReceiveItems.empty()) {
        StartOver(); // There is nothing to present.
    } else {
        co_await ShowResult(Share(EquipSynthesisResultDialogParameter{.SynthesizedEquip = made,
                                                                      .ReturnItemList = reply->ReceiveItems,
                                                                      .UsedItemList = MaterialsOf(recipe)}),
                            [this] { StartOver(); });
    }
}

} // namespace Quor
