#pragma once

#include "framework/dialogs/dialog_parameter.h"
#include "outgame/shell/not_available.h"
#include "protocol/schema/event_managements.h"

namespace Quor {

class TreasureBoxData;

struct BoxGachaDialogParameter : DialogParameterBase {
    MasterData::EventManagement EventManagement;
    std::function<Task<bool>(Shared<TreasureBoxData> offer, int count)> PlayGachaApi;
    std::function<Task<bool>(int gachaId)> NextBoxGachaApi;
};

/// An event's box gacha.
class BoxGachaDialogView {
public:
    // TODO(outgame/gacha): the dialog. Open it, and close it when its close stream sends.
    static Task<> Show(Shared<BoxGachaDialogParameter> parameter) { return ShowNotAvailable(); }
};

} // namespace Quor
