#pragma once

#include "engine/scene/component.h"
#include "persistence/records/local_battle_save_data.h"

#include <functional>

namespace Quor {

/// A character who waits in the field with an offer for the player.
class NPC final : public Component {
public:
    enum class NPCType { Angel, Devil, Roulette, Merchant, Hermit, EventRoulette };
    using AppearType = NpcAppearType;

    /// `onExit` runs when the character has left, and may be empty.
    void Initialize(int npcId, AppearType appearType, std::function<void()> onExit);

    /// These give 0 when there is no skill to offer.
    static int GetNpcSingleRandomSkill(int npcId);
    static int GetGroupRandomSkill(int group);
};

} // namespace Quor
