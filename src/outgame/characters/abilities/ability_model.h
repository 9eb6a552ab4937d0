#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "framework/core/initialization_guard.h"

#include <optional>

namespace Quor {

/// Pays for reinforcements. The server picks the ability, and the price grows with the total of all levels.
class AbilityModel final : public NetworkModelBase {
public:
    void Initialize() override;

    /// That total, as of the last `CountLevelUpAbility`.
    const Property<int>& LevelUpAbilityCount() const { return _levelUpAbilityCount; }
    void CountLevelUpAbility();

    Task<> OnClickLevelUpButton();

    /// Presents the server's pick. The total is counted again only afterwards, so that nothing gives it away.
    std::function<Task<>(int abilityId)> OnReinforceAbility;

private:
    /// The ability that rose, or nothing when the call failed.
    Task<std::optional<int>> RequestReinforceAbility();

    InitializationGuard _initializing;
    Property<int> _levelUpAbilityCount;
};

} // namespace Quor
