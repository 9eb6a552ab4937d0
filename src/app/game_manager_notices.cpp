/*
 * Shows the notices that may be due after a grant, for newly opened equipment slots and for items
 * over the stack limit. Each method moves its marker on only after its dialogs have been awaited,
 * so an interrupted notice stays due.
 */
#include "app/game_manager.h"

#include "app/dialogs/common_dialog.h"
#include "masterdata/queries/constants.h"
#include "persistence/stores/user_data_store.h"
#include "rules/text/text_manager.h"

namespace Quor {

namespace {

/// An equipment slot that opens at some player level.
struct LockedSlot {
    std::string_view LevelKey;
    std::string_view NameKey;
};

constexpr LockedSlot LockedSlots[] = {
    {"enable_equipment_familiar1_level", "enable_equipment_familiar1_text"},
    {"enable_equipment_familiar2_level", "enable_equipment_familiar2_text"},
    {"enable_equipment_bracelet_level", "enable_equipment_bracelet_text"},
    {"enable_equipment_neck_level", "enable_equipment_neck_text"},
};

} // namespace

Task<> GameManager::ShowUnlockEquipDialog() {
    const int level = GetDataStore<UserDataStore>()->Level.Value();
    for (const LockedSlot& slot : LockedSlots) {
        const int threshold = MasterUtility::GetConstInt(slot.LevelKey);
        // With 10 cached and the player now at 15, a threshold of 12 is announced; 10 counted as
        // open before, and 16 is not reached yet.
        if (Instance()->_cacheLevel < threshold && threshold <= level) {
            const std::string message = TextManager::Format("equip_unlock_dialog_text", TextManager::Get(slot.NameKey));
            co_await CommonDialog::ShowNoticeDialog(TextManager::Get("equip_unlock_dialog_title"), message);
        }
    }
    // The level was read before the dialogs, so one gained while they were open is left for the
    // next call.
    SetCacheLevel(level);
}

Task<> GameManager::CheckItemStackLimitOverDialog() {
    const Owned<UserDataStore> user = GetDataStore<UserDataStore>();
    if (user->IsOverStackLimit.Value() != 0) {
        co_await CommonDialog::ShowNoticeDialog(TextManager::Get("stack_over_item_dialog_title"),
                                                TextManager::Get("stack_over_item_dialog_text"));
        user->SetIsOverStackLimit(0);
    }
}

} // namespace Quor
