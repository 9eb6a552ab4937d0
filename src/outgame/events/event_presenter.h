#pragma once

#include "framework/core/initialization_guard.h"
#include "outgame/shell/home_ui_presenter_base.h"
#include "protocol/models/fwd.h"

namespace Quor {

class EventModel;
class EventView;
class TreasureBoxData;

/// The event tab: joins its view to the server.
class EventPresenter final : public HomeUIPresenterBase {
public:
    EventPresenter();
    void Initialize() override;
    void UpdateUI() override {}
    /// Tickets and materials also come and go on the other tabs.
    void StartMoveScroll() override;

    /// Rebuilds the list from the stores.
    void UpdateContent();
    /// Closes the choice of a level.
    void ResetEventSelect();

private:
    Task<> BindWhenReady();
    Task<bool> PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt, std::string signature);
    Task<bool> ShopPresentItem(int presentId, int count);
    Task<bool> AfterGrant(Task<bool> request);
    static Task<bool> PlayGacha(Shared<TreasureBoxData> gacha, int count);
    Task<bool> GachaUnlockNextBoxGacha(int gachaId);

    Ref<EventView> _view;
    Ref<EventModel> _model;
    FIELDS(_view, _model)

    InitializationGuard _initializing;
};

} // namespace Quor
