#pragma once

#include "engine/engine.h"
#include "framework/core/presenter_base.h"

namespace Quor {

class TreasureBoxData;

/// The treasure boxes of the shop tab, and the road of every gacha play. It sits on its section's root.
// TODO(outgame/gacha): the offers and their plays, and the template "ui/gacha/treasure_box_section".
class TreasureBoxContentPresenter final : public Kestrel::PresenterBase {
public:
    /// The shop tab calls it again at every rebuild.
    void Initialize() override { IsInitialized = true; }
    bool IsFreeTreasureBox() const { return false; }

    Task<> PlayTreasureBox(int category, bool isUseAd, int eventId, int paidItemId, int count,
                           Shared<TreasureBoxData> gacha) {
        return {};
    }
    Task<> ShowProbabilityWebView(std::string provideURL) { return {}; }
};

} // namespace Quor
