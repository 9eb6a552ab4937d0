/*
 * Brings temporary familiars into play on behalf of buffs and preloads their models.
 * CheckSummonByVeyra settles on at most one buff and packs it with the place and the summoner's
 * attack into an order. A squad order makes room, picks landing spots and starts one summon per
 * member; another order starts a single summon if the limit allows it. Each summon rents its model
 * asynchronously, so it works on its own copy of the order and shows the unit only once it is set
 * up.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/ai/familiar_unit.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/veyras.h"
#include "rules/buff_utility.h"

#include <algorithm>

namespace Quor {

namespace Effect = BuffEffectId;

namespace {

// Given to squad members, and passed along when room is made for a squad. Other summons get 0.
constexpr int SquadSurvivalPriority = 5;
constexpr int PreloadCount = 5;
constexpr int LandingTries = 20;
constexpr float LandingDistance = 1;

/// One summon that is to be brought into play.
struct SummonOrder {
    // Shared ownership keeps the data alive while a summon waits for its model, even if the buff
    // is removed meanwhile.
    Shared<const BuffData> Buff;
    int VeyraId = 0;
    int SummonerAttack = 0;
    Vector3 Position;
    Quaternion Rotation;
};

/// A shadow is a copy of the agent.
bool IsShadow(const BuffData& buff) {
    return BuffValues::SummonSquad(buff).Character() < 1;
}

MasterData::Character SummonedCharacter(const BuffData& buff, int veyraId) {
    // Without a character id of its own, the buff stands for the veyra's character.
    return IsShadow(buff) ? MasterUtility::GetCharacterByVeyraId(veyraId)
                          : MasterUtility::GetCharacter(BuffValues::SummonSquad(buff).Character());
}

std::string ModelOf(const MasterData::Character& character) {
    if (character.ClonePrefab().empty()) {
        // Thrown from MakePool, this also ends the preloading of the remaining effects.
        throw std::runtime_error("Model is empty.CharacterId:" + std::to_string(character.Id()));
    }
    return character.ClonePrefab();
}

void SetUp(TemporaryFamiliarUnit& unit, int characterId, const SummonOrder& order) {
    const BuffData& buff = *order.Buff;
    const BuffValues::SummonSquad values(buff); // All summons have these but for the count.
    const bool isSquad = buff.BuffEffectId == Effect::SummonSquad;
    unit.SetStatus(/*equipmentLevel=*/1);
    unit.IsSummoned = true;
    unit.SurvivalPriority = isSquad ? SquadSurvivalPriority : 0;
    unit.Initialize(characterId, values.Lifetime(), /*isCollisionDestroy=*/!isSquad);
    if (IsShadow(buff)) {
        // A shadow carries the veyra's initial weapon, not the one currently equipped.
        const int startingWeapon = MasterUtility::GetVeyra(order.VeyraId).InitWeapon();
        unit.SetWeapon(MasterUtility::GetWeaponByEquipmentId(startingWeapon, /*isLong=*/true));
    }
    // The attack derives from the summoner's value as it stood when the order was made, so later
    // changes to the summoner do not reach the unit.
    unit.SetAttack(BuffUtility::GetBuffedValue(order.SummonerAttack, values.Attack(), /*isFixCeiling=*/true));
}

// The order is taken by value because the code after co_await still reads it, when a reference to
// the caller's order could be dangling. It also keeps each squad member's position apart from the
// next one's.
Task<> SummonByVeyra(SummonOrder order) {
    // Shown before the model is rented, so the effect appears without waiting for it, and even if
    // no unit follows.
    EffectManager::Instance()->ShowEffect("EffPlAppearPrefab", order.Position);
    const MasterData::Character character = SummonedCharacter(*order.Buff, order.VeyraId);
    if (!character.IsValid()) {
        co_return;
    }
    const Ref<Node> body = co_await BattlePoolManager::Instance()->RentAsync(PoolType::Familiar, ModelOf(character));
    if (!body) {
        co_return;
    }
    body->SetLocalScale(Vector3::One * ThousandthRateToFloat(character.IngameScale()));
    const auto unit = body->GetComponent<TemporaryFamiliarUnit>();
    if (!unit) {
        body->Destroy();
        co_return;
    }
    SetUp(*unit, character.Id(), order);
    body->SetPosition(order.Position);
    body->SetLocalRotation(order.Rotation);
    // Activated last, so that the unit appears with its values set and in its place.
    body->SetActive(true);
}

/// A spot clear of those that are taken, to which it is added.
std::optional<Vector3> GetRandomSummonLandingPosition(std::vector<Vector3>& taken) {
    const MapEdges map = BattleManager::GetMapSizePosition();
    // The number of tries is bounded because a small or crowded map may have no clear spot left.
    // The first spot of a squad passes at once, as nothing is taken yet.
    for (int i = 0; i < LandingTries; ++i) {
        const Vector3 spot{Random::Range(map.Left, map.Right), 0, Random::Range(map.Bottom, map.Top)};
        if (std::ranges::all_of(taken, [&](Vector3 other) { return Distance(spot, other) >= LandingDistance; })) {
            return taken.emplace_back(spot);
        }
    }
    return std::nullopt;
}

void SummonSquad(SummonOrder order) {
    const Ref<BattleManager> battle = BattleManager::Instance();
    const int wanted = BuffValues::SummonSquad(*order.Buff).Count();
    // With 4 wanted and room for 1, three places are lacking and that many older summons are asked
    // to go.
    if (const int lacking = wanted - battle->GetRemainingSummonCount(); lacking > 0) {
        battle->DestroyLowPriorityTemporarySummon(lacking, SquadSurvivalPriority);
    }
    // The room is read again, since fewer places may have come free than were asked for; the squad
    // then shrinks to fit.
    const int count = std::min(wanted, battle->GetRemainingSummonCount());
    // Saved because the loop overwrites order.Position, and a member that finds no clear spot
    // falls back to the original place.
    const Vector3 defaultPosition = order.Position;
    std::vector<Vector3> taken;
    for (int i = 0; i < count; ++i) {
        order.Position = GetRandomSummonLandingPosition(taken).value_or(defaultPosition);
        SummonByVeyra(order);
    }
}

} // namespace

// The effect list is taken by value, so the shuffle leaves the caller's order alone. The shuffle
// gives each effect the same chance to be tried first.
void BuffManager::CheckSummonByVeyra(std::vector<int> buffEffectIdList, int veyraId, Vector3 position,
                                     Quaternion rotation, bool isLotterySummon) {
    Random::Generator().Shuffle(buffEffectIdList);
    for (const int buffEffectId : buffEffectIdList) {
        const Buff buff = GetBuffByBuffEffectId(buffEffectId);
        // An effect that is not in force or loses its draw passes the turn to the next one. The
        // chance is read only for lottery summons.
        if (!buff ||
            (isLotterySummon && !Utility::LotteryByThousandthRate(BuffValues::SummonOnDefeat(*buff).Chance()))) {
            continue;
        }
        const SummonOrder order{buff, veyraId, _unit->UnitStatus.Atk, position, rotation};
        if (buffEffectId == Effect::SummonSquad) {
            SummonSquad(order);
        } else if (!BattleManager::Instance()->IsLimitSummon()) {
            SummonByVeyra(order);
        }
        // The first buff to get this far ends the search, even if the summon limit kept it from
        // bringing anything out.
        return;
    }
}

void BuffManager::MakePool(int veyraId) const {
    // Covers the buffs in force at the time of the call, so one gained later is not preloaded by
    // it.
    for (const int buffEffectId :
         {Effect::SummonOnDefeat, Effect::SecondSummonOnDefeat, Effect::SummonOnAttack, Effect::SummonSquad}) {
        const Buff buff = GetBuffByBuffEffectId(buffEffectId);
        const MasterData::Character character = buff ? SummonedCharacter(*buff, veyraId) : MasterData::Character();
        if (character.IsValid()) {
            // The pool type and model name must match what SummonByVeyra rents, or the preloaded
            // bodies would not serve it.
            BattlePoolManager::Instance()->PreloadAsync(PoolType::Familiar, ModelOf(character), PreloadCount);
        }
    }
}

} // namespace Quor
