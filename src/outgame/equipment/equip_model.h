#pragma once

#include "app/network/network_model_base.h"

namespace Quor {

/// The server calls about equipment and agents.
// TODO(outgame/equipment): those calls, and the check for ended events.
class EquipModel final : public NetworkModelBase {
public:
    /// Whether an event that the home tab shows is no longer running.
    Task<bool> IsLeavingEvent() { co_return false; }

    void ShowGradeUpDialog() {}
    void OnClickChangeChara(int veyraId) {}
    void OnClickSynthesize(bool isFromHome) {}
};

} // namespace Quor
