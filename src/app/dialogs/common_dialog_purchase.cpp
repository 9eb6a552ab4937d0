#include "app/dialogs/common_dialog.h"

#include "engine/scene/lookup.h"
#include "outgame/home/home_model.h"
#include "purchases/purchaser_manager.h"

namespace Quor {

Task<bool> CommonDialog::ShowHasCrystalDialog(std::string title, std::string message, bool isUseCrystal,
                                              std::string alertMessage, bool isModalClickable, Size dialogSize) {
    const Task<Holder> opening = OpenConfirmDialog(title, message, alertMessage, {}, {}, dialogSize, isUseCrystal);
    if (!co_await CloseWhenAnswered(opening, isModalClickable)) {
        co_return false;
    }
    if (co_await FindComponent<HomeModel>(Inactive::Include)->RequestGetAvailablePurchase() == 0) {
        co_await PurchaserManager::ShowPurchaseStopDialog();
        co_return false;
    }
    co_return true;
}

} // namespace Quor
