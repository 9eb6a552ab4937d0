/*
 * Fills up to two slots with familiars from the pool and moves them as a group. Initialize awaits
 * the pieces of equipment in turn, and FamiliarInitialize rents the model, ties it to the agent
 * and stores it under its slot. The other methods work on that array, in which an empty slot is
 * null and is skipped. GetPositions and SetPositions use the same slot order, so positions taken
 * from one can be handed to the other.
 */
#include "battle/ai/familiar.h"

#include "battle/ai/familiar_unit.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/map/map_manager.h"
#include "engine/animation/animator.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipments.h"

namespace Quor {

REGISTER_COMPONENT(Familiar);

namespace {

/// From the player's start to each slot's.
constexpr std::array<Vector3, Familiar::FamiliarCountMax> StartOffsets{Vector3{-2, 0, 0}, Vector3{2, 0, 0}};

} // namespace

Task<> Familiar::Initialize(Ref<PlayerUnit> unit, Shared<Server::Models::UserEquipment> firstCharacter,
                            Shared<Server::Models::UserEquipment> secondCharacter) {
    // The second familiar is not begun until the first is done, and IsInitialized is set only
    // after both.
    if (firstCharacter) {
        co_await FamiliarInitialize(unit, firstCharacter);
    }
    if (secondCharacter) {
        co_await FamiliarInitialize(unit, secondCharacter);
    }
    EquippedFamiliar = firstCharacter || secondCharacter;
    IsInitialized = true;
}

Task<> Familiar::FamiliarInitialize(Ref<PlayerUnit> unit, Shared<Server::Models::UserEquipment> characterEquipment) {
    const MasterData::Equipment equipment = MasterUtility::GetEquipment(characterEquipment->EquipmentId);
    const MasterData::Character character = MasterUtility::GetCharacter(equipment.CharacterId());
    // Slot numbers count from 1: number 2 becomes index 1 and stands 2 to the right of the
    // player's start. Numbers 0 and 3 fall outside the array, and such equipment is left out
    // without an error.
    const int slot = characterEquipment->SlotNumber - 1;
    if (!character.IsValid() || slot < 0 || slot >= FamiliarCountMax) {
        co_return;
    }
    const Ref<Node> object =
        co_await BattlePoolManager::Instance()->RentAsync(PoolType::Familiar, character.Model(), CacheArea::Permanent);
    object->SetLocalScale(Vector3::One * ThousandthRateToFloat(character.IngameScale()));

    const auto familiar = object->GetComponent<FamiliarUnit>();
    // Parent and level must be set before Initialize, which works out the attack from the parent's
    // and takes over its buffs, while InitStatus uses the level as grade.
    familiar->SetParentUnit(unit);
    familiar->SetStatus(characterEquipment->Level);
    familiar->Initialize(character.Id());
    _familiarArray.at(slot) = familiar;
    // This places every filled slot, so when the second familiar arrives the first is put back at
    // its start too.
    SetStartPosition();
}

void Familiar::SetStartPosition() {
    for (int slot = 0; slot < FamiliarCountMax; ++slot) {
        if (const Ref<FamiliarUnit> familiar = _familiarArray.at(slot)) {
            familiar->GetNode()->SetPosition(MapManager::Instance()->PlayerSpawnPosition() + StartOffsets.at(slot));
            familiar->GetNode()->SetRotation(Quaternion::Identity);
            // The flag is cleared on the animator directly, so that a familiar that was walking
            // does not go on doing so on the spot.
            familiar->Animator->SetBool(AIUnitConst::IsMove, false);
        }
    }
}

void Familiar::SetActive(bool isActive) {
    for (const Ref<FamiliarUnit>& familiar : Units()) {
        familiar->GetNode()->SetActive(isActive);
    }
}

Familiar::Positions Familiar::GetPositions() const {
    // Slots without a familiar stay nullopt, which keeps them apart from a familiar standing at
    // the origin.
    Positions positions;
    for (int slot = 0; slot < FamiliarCountMax; ++slot) {
        if (const Ref<FamiliarUnit> familiar = _familiarArray.at(slot)) {
            positions.at(slot) = familiar->GetNode()->Position();
        }
    }
    return positions;
}

void Familiar::SetPositions(const Positions& positions) {
    for (int slot = 0; slot < FamiliarCountMax; ++slot) {
        const Ref<FamiliarUnit> familiar = _familiarArray.at(slot);
        // A slot filled on only one side is left alone, so a familiar without a saved position
        // stays where it is.
        if (familiar && positions.at(slot)) {
            familiar->GetNode()->SetPosition(*positions.at(slot));
        }
    }
}

std::vector<Ref<FamiliarUnit>> Familiar::Units() const {
    std::vector<Ref<FamiliarUnit>> units(_familiarArray.begin(), _familiarArray.end());
    // Dropping the empty slots shifts the indices: with only the second slot filled, its familiar
    // is at 0 here. Code that needs the slot has to read the array itself.
    std::erase_if(units, [](const Ref<FamiliarUnit>& unit) { return !unit; });
    return units;
}

} // namespace Quor
