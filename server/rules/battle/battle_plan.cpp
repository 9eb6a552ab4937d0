/*
 * Plans a whole battle before it is played. `PlanBattle` goes through the chapter's stages and
 * draws for each its waves, then the roulette prizes, then the drops, and keeps them in a `Battle`
 * from which the settlement later pays. The draws share the call's dice, so adding, leaving out or
 * reordering one changes what follows for the same seed. `VisitorsOf` draws nothing; it looks up
 * which NPCs belong to a stage already planned.
 */
#include "server/rules/battle/battle_plan.h"

#include "base/text.h"
#include "protocol/battle_rewards.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/drop_groups.h"
#include "protocol/schema/items.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/wave_groups.h"
#include "protocol/schema/waves.h"
#include "server/rules/player/player.h"
#include "server/secrets.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace MasterData;

/// No wave comes twice before all have come, and they come in the group's order. So a group with exactly as many
/// waves as its stage plays as written.
SharedList<int> DrawWaves(const Call& call, const Stage& stage) {
    const auto group = call.Data.Get<WaveGroups>().Where(&WaveGroup::GroupId, ParseInt(stage.WaveGroupId()));
    std::vector<WaveGroup> pool;
    std::vector<WaveGroup> drawn;
    // The pool is refilled only once it is empty: 3 waves and a `WaveTimes` of 5 give each wave
    // once, then two of the three again. A group without waves ends in the error of `PickIndex`,
    // not in an endless loop.
    while (std::ssize(drawn) < stage.WaveTimes()) {
        if (pool.empty()) {
            pool = group;
        }
        const auto pick = pool.begin() + static_cast<std::ptrdiff_t>(call.Dice.PickIndex(pool));
        drawn.push_back(*pick);
        pool.erase(pick);
    }
    // The draw went by weight, so the order is restored by row id. A wave that was drawn twice
    // then plays twice in a row.
    std::ranges::sort(drawn, {}, &WaveGroup::Id);

    auto ids = SharedList<int>::Empty();
    for (const WaveGroup& entry : drawn) {
        ids.push_back(entry.WaveId());
    }
    return ids;
}

int EnemyCountOf(const Wave& wave) {
    if (wave.Mode() == MasterConst::WaveMode::NPC) {
        return 0;
    }
    // Each filled slot is one enemy, even if it repeats a character: 12, 12, 0, 7 and four zeros
    // give 3.
    const int slots[] = {wave.CharacterId1(), wave.CharacterId2(), wave.CharacterId3(), wave.CharacterId4(),
                         wave.CharacterId5(), wave.CharacterId6(), wave.CharacterId7(), wave.CharacterId8()};
    return static_cast<int>(std::ranges::count_if(slots, [](int characterId) { return characterId > 0; }));
}

/// The ordinary spin on the wheel `ValueA`; then, if there is one, the advertisement spin on the wheel `ValueB`.
SharedList<int> DrawSpins(const Call& call, int npcId) {
    const Npc npc = call.Data.Get<Npcs>().Find(npcId);
    const auto type = npc.Type();
    auto prizes = SharedList<int>::Empty();
    if (type != MasterConst::NPCType::Roulette && type != MasterConst::NPCType::EventRoulette) {
        return prizes;
    }
    const auto firstWheel = call.Data.Get<Roulettes>().Where(&Roulette::GroupId, npc.ValueA());
    if (firstWheel.empty()) {
        throw std::logic_error("value_a of the roulette NPC " + std::to_string(npcId) + " names no group of roulettes");
    }
    prizes.push_back(call.Dice.Pick(firstWheel).Id());
    // The prizes stand in the order of the spins, and `ListVisitorsPrizes` reads them by spin
    // number. An empty second wheel falls back to the first, so both spins may then give the same
    // prize.
    if (npc.ValueB() != 0) {
        const auto secondWheel = call.Data.Get<Roulettes>().Where(&Roulette::GroupId, npc.ValueB());
        prizes.push_back(call.Dice.Pick(secondWheel.empty() ? firstWheel : secondWheel).Id());
    }
    return prizes;
}

Shared<Models::StageWave> PlanStage(const Call& call, const Stage& stage) {
    auto plan = MakeShared<Models::StageWave>();
    plan->StageNumber = stage.StageNumber();
    plan->WaveIds = DrawWaves(call, stage);
    plan->WaveRouletteIds = SharedList<int>::Empty();
    for (const int waveId : plan->WaveIds) {
        const Wave wave = call.Data.Get<Waves>().Find(waveId);
        plan->StageEnemyCount += EnemyCountOf(wave);
        // Only the first wave visitor with a wheel gets prizes; a later one in the same stage
        // draws nothing.
        if (wave.Mode() == MasterConst::WaveMode::NPC && plan->WaveRouletteIds.empty()) {
            plan->WaveRouletteIds = DrawSpins(call, wave.NpcId());
        }
    }
    plan->NpcFlag = stage.NpcId() > 0 && call.Dice.Chance(stage.NpcProb());
    // Drawn whatever the flag says, since the visitor also comes to a player who was not hurt.
    plan->StageRouletteIds = DrawSpins(call, stage.NpcId());
    return plan;
}

Models::ItemObject DrawDrop(const Call& call, const DropGroup& drop) {
    if (drop.ItemPackGroupId() > 0) {
        return DrawFromPack(call, drop.ItemPackGroupId());
    }
    return {.ItemId = drop.ItemId(), .ItemCount = call.Dice.Between(drop.ItemQuantityMin(), drop.ItemQuantityMax())};
}

/// The client learns which comics it has only from their list, and would announce an owned one as new. Nor may two
/// enemies of a battle drop the same.
bool IsComicToSpare(const Player& player, int itemId, const Records<Models::StageDropItem>& drops) {
    const bool isComic = player.Data.Get<Items>().Find(itemId).Category() == LocalAppConst::ItemCategory::ComicId;
    return player.OwnsComicOf(itemId) ||
           (isComic && drops.Any([&](const auto& drop) { return drop->ItemId == itemId; }));
}

void PlanDrops(const Player& player, const Stage& stage, Records<Models::StageDropItem>& drops) {
    // Each row rolls for itself, so a stage may drop several items or none. `drops` also holds
    // what earlier stages drop, which makes the check for comics cover the whole battle.
    for (const DropGroup& row : player.Data.Get<DropGroups>().Where(&DropGroup::GroupId, stage.DropGroupId())) {
        if (!player.Dice.Chance(row.Prob())) {
            continue;
        }
        // The id is tested before `IsComicToSpare` looks it up. A comic that is turned down is not
        // replaced by another draw.
        if (const auto item = DrawDrop(player, row);
            item.ItemId > 0 && item.ItemCount > 0 && !IsComicToSpare(player, item.ItemId, drops)) {
            drops.push_back(Share(Models::StageDropItem{{}, stage.StageNumber(), item.ItemId, item.ItemCount}));
        }
    }
}

int DropBonusOf(const Player& player, int chapterId) {
    std::vector<int> party;
    // The party names the player's own records, while `FindDropBonus` is given their `VeyraId`. An
    // id that matches no record, such as 0 for an empty second place, is left out.
    for (const std::int64_t id : {player.Account.Party->UserVeyraId1, player.Account.Party->UserVeyraId2}) {
        if (const auto veyra = FindBy(player.Account.Veyras, &Models::UserVeyra::Id, id)) {
            party.push_back(static_cast<int>(veyra->VeyraId));
        }
    }
    return BattleRewards::FindDropBonus(player.Data.Get<ChapterBuffs>(), chapterId, party,
                                        [&](const ChapterBuff& buff) { return player.IsOpen(buff); })
        .PerMille;
}

} // namespace

Battle PlanBattle(const Player& player, const Chapter& chapter) {
    Battle battle{.TransactionId = NewToken(), .ChapterId = chapter.Id()};
    // Fixed now, from the present party and the buffs open at this time; `AwardDrops` reads the
    // stored value.
    battle.DropBonus = DropBonusOf(player, chapter.Id());
    battle.RevivalsLeft = chapter.ResurrectionEnable() == LocalAppConst::On ? player.Data.Int("resurrection_times") : 0;
    for (const Stage& stage : StagesOf(player.Data, chapter.Id())) {
        battle.Stages.push_back(PlanStage(player, stage));
        // One ledger for each stage, at the same index, since `ListVisitorsPrizes` walks both
        // lists together.
        battle.Ledgers.push_back({});
        // The client deals a stage's drops among its enemies, so there have to be some.
        if (battle.Stages.back()->StageEnemyCount > 0) {
            PlanDrops(player, stage, battle.Drops);
        }
    }
    return battle;
}

std::vector<Stage> StagesOf(const GameData& data, int chapterId) {
    return data.Get<Stages>().Where(&Stage::ChapterId, chapterId);
}

std::vector<Npc> VisitorsOf(const GameData& data, int chapterId, const Models::StageWave& stage) {
    const auto npcs = data.Get<Npcs>();
    std::vector<Npc> visitors;
    for (const int waveId : stage.WaveIds) {
        visitors.push_back(npcs.Find(data.Get<Waves>().Find(waveId).NpcId()));
    }
    // Stage numbers start at 1, hence the subtraction; a number beyond the chapter's stages
    // throws. The stage's own visitor comes last and is listed whatever `NpcFlag` says.
    visitors.push_back(npcs.Find(StagesOf(data, chapterId).at(stage.StageNumber - 1).NpcId()));
    std::erase_if(visitors, [](const Npc& npc) { return !npc.IsValid(); });
    return visitors;
}

} // namespace Quor::LocalServer
