// What the shared dialogs ask of the out-game's tabs.

#include "engine/scene/lookup.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/shop/shop_presenter.h"
#include "protocol/local_app_const.h"
#include "protocol/models/mail.h"
#include "protocol/schema/items.h"
#include "protocol/schema/veyras.h"
#include "widgets/dialogs/mail_detail_get_dialog_parameter.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

// The tab may be hidden behind another when the level rises, so inactive objects are searched too.
// If it does not exist, there is nothing to refresh.
void QuorDialogUtility::RefreshEquipmentTab() {
    if (const Ref<EquipPresenter> equipment = FindComponent<EquipPresenter>(Inactive::Include)) {
        equipment->UpdateUppedPlayerLevel();
    }
}

Task<> QuorDialogUtility::ShowVeyraOugi(Shared<MailDetailGetDialogParameter> parameter, OugiCallback callBack) {
    const Ref<ShopPresenter> shop = FindComponent<ShopPresenter>(Inactive::Include);
    // The shop plays the effect, so without it nothing can be shown. A parameter made from texts
    // alone may carry no mail, hence the second test.
    if (!shop || !parameter->Content.Mail) {
        co_return;
    }
    for (const Shared<Models::ItemObject>& entry : parameter->Content.Mail->Items) {
        const MasterData::Item item = MasterUtility::GetItem(entry->ItemId);
        if (item.Category() == LocalAppConst::ItemCategory::VeyraId &&
            MasterUtility::GetVeyra(item.Value1()).IsValid()) {
            // Awaited inside the loop, so several received agents play one after another, in the
            // order of the mail.
            co_await shop->OugiEffect(item.Value1(), callBack);
        }
    }
}

} // namespace Quor
