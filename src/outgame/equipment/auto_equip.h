#pragma once

#include <optional>
#include <vector>

namespace Quor {

/// The ids of the best pieces for every open slot of an owned agent, in slot order. It takes nothing from another
/// agent, and leaves the special slot alone.
std::vector<int> ChooseAutoEquipment(int veyraId);

struct AgentTotals {
    int Hp = 0;
    int Attack = 0;
};

/// What an owned agent would come to with these pieces on, beside what the other slots hold.
AgentTotals TryOn(int veyraId, const std::vector<int>& userEquipmentIds);

struct StrongerWeapon {
    int UserEquipmentId = 0;
    /// The agent's, with it in hand.
    int Attack = 0;
};

/// The free weapon with which an owned agent would hit hardest, unless that is the one in hand.
std::optional<StrongerWeapon> FindStrongerWeapon(int veyraId);

} // namespace Quor
