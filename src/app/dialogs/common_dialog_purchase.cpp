/*
 * Asks a yes-or-no question, with the crystal rows if wanted, and then checks for purchases.
 */
#include "app/dialogs/common_dialog.h"

#include "purchases/purchaser_manager.h"

namespace Quor {

Task<bool> CommonDialog::ShowHasCrystalDialog(std::string title, std::string message, bool isUseCrystal,
                                              std::string alertMessage, bool isModalClickable, Size dialogSize) {
    const Task<Holder> opening = OpenConfirmDialog(title, message, alertMessage, {}, {}, dialogSize, isUseCrystal);
    // The check runs only after a yes, once the dialog has closed; a no skips it.
    co_return co_await CloseWhenAnswered(opening, isModalClickable) &&
        co_await PurchaserManager::CheckAvailablePurchase();
}

} // namespace Quor
