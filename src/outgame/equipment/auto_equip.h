#pragma once

#include <vector>

namespace Quor {

/// The ids of the best pieces for every open slot of an owned agent, in slot order. It takes nothing from another
/// agent, and leaves the special slot alone.
std::vector<int> ChooseAutoEquipment(int veyraId);

} // namespace Quor
