#pragma once

#include "base/shared.h"
#include "engine/async/task.h"
#include "framework/core/component_base.h"
#include "protocol/models/fwd.h"

#include <array>
#include <optional>

namespace Quor {

class FamiliarUnit;
class PlayerUnit;

/// Makes and places the familiars that one agent wears.
class Familiar final : public Kestrel::ComponentBase {
public:
    static constexpr int FamiliarCountMax = 2;

    using Positions = std::array<std::optional<Vector3>, FamiliarCountMax>;

    /// Either piece of equipment may be null.
    Task<> Initialize(Ref<PlayerUnit> unit, Shared<Server::Models::UserEquipment> firstCharacter,
                      Shared<Server::Models::UserEquipment> secondCharacter);

    /// Puts them to the left and right of where the player starts.
    void SetStartPosition();
    void SetActive(bool isActive);
    Positions GetPositions() const;
    void SetPositions(const Positions& positions);

    int GetFamiliarCount() const { return static_cast<int>(Units().size()); }
    /// Those of the slots that are filled.
    std::vector<Ref<FamiliarUnit>> Units() const;

    bool IsInitialized = false;
    /// Whether the agent wears any, even if none could be made.
    bool EquippedFamiliar = false;

private:
    Task<> FamiliarInitialize(Ref<PlayerUnit> unit, Shared<Server::Models::UserEquipment> characterEquipment);

    std::array<Ref<FamiliarUnit>, FamiliarCountMax> _familiarArray;
};

} // namespace Quor
