#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/event_managements.h"

#include <functional>

namespace Quor {

struct TurnInDialogParameter : DialogParameterBase {
    /// Empty for the exchange of the agent gacha.
    MasterData::EventManagement EventManagement;
    Shared<Models::GetShopListResponse> ShopListResponse;
    std::function<Task<bool>(Shared<Models::ShopPack> pack, int count, std::string receipt, std::string signature)>
        PurchaseAPI;
    std::function<Task<bool>(int presentId, int count)> PresentApi;
    std::function<Task<int>()> GetHomeInfo;
    int EventType = 0;
};

/// Where tokens are exchanged or cast as votes. The shop tab shows it until `OnClickClose`.
// TODO(outgame/events): the dialog and its template. For now it is an empty frame.
class TurnInDialogView final : public QuorDialogViewBase<TurnInDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/events/turn_in_dialog";
};

} // namespace Quor
