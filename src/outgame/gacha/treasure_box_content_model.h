#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "protocol/models/fwd.h"

namespace Quor {

class EventShopView;
class TreasureBoxData;
enum class AdsPlace;

/// Holds the section's three offers, finds the offer being played wherever it lives, and asks the server to draw.
class TreasureBoxContentModel final : public NetworkModelBase {
public:
    using Offer = Shared<TreasureBoxData>;

    /// Rebuilds the offers from the store, and has the event panels rebuild theirs.
    void Refresh();
    void EventShopInitialize();

    /// These two say what is being played, until the next play.
    void SetCategory(int category) { _currentCategory = category; }
    void SetEventId(int eventId) { _currentEventId = eventId; }
    /// `gacha` if it is given, and otherwise the offer being played; null when that is nowhere to be found.
    Offer CurrentData(Offer gacha) const;
    AdsPlace CurrentGachaAdPlaceId() const;
    bool IsNotTakenFreeTreasureBox() const;

    /// True when the server has drawn, and the stores hold the result.
    Task<bool> RequestPlayGacha(Models::PlayGachaRequest request);

    Offer GoldGachaData;
    Offer SpecialGachaData;
    Offer SpecialTenShotGachaData;
    std::vector<Ref<EventShopView>> EventShopList;

private:
    Offer EventOffer() const;

    int _currentCategory = 0;
    int _currentEventId = 0;
};

} // namespace Quor
