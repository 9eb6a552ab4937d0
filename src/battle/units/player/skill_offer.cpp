/*
 * Decides which skills the player may choose from. A pool of weighted skills is gathered from what
 * is open to the agents, filtered by weapon and upper limit, and then drawn from by lottery. Draw
 * returns both the drawn skills and a longer reel that mixes them with others from the pool, while
 * GetWeightRandomSkillId picks a single one.
 */
#include "battle/units/player/skill_offer.h"

#include "battle/buffs/buff_manager.h"
#include "battle/buffs/skills/skill_pool.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "framework/extensions/collection_extensions.h"
#include "framework/utility/utility.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/skills.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {
namespace {

/// By skill id.
using SkillWeights = OrderedMap<int, int>;

/// Skills that are not offered pad the reel up to this length.
constexpr std::size_t PaddedReelLength = 6;

// Adds the skills open to this agent alone. For a party of one, the call for the reserve passes a
// null unit with an empty list, so the loop never touches the unit.
void AddOwnSkills(SkillWeights& pool, Ref<PlayerUnit> unit, const SkillWeights& own, const SkillWeights& others) {
    for (const auto& [skillId, weight] : own) {
        if (!others.contains(skillId) &&
            MasterUtility::IsEffectBuffTargetWeaponCategory(skillId, unit->Weapon.WeaponCategory()) &&
            !MasterUtility::IsEffectBuffUpperLimitValue(skillId, unit)) {
            pool.emplace(skillId, weight);
        }
    }
}

/// The skills that would do something for the party: first those for both agents, then those for one.
SkillWeights GatherPool(const Player& player, SkillWeights (*skillsOpenTo)(int, Ref<BuffManager>), int key) {
    const SkillWeights current = skillsOpenTo(key, player.CurrentUnit()->BuffManager);
    const SkillWeights reserve =
        player.ReserveUnit() ? skillsOpenTo(key, player.ReserveUnit()->BuffManager) : SkillWeights();

    SkillWeights pool;
    // A skill open to both agents must pass the checks for the whole party, and if it fails, it is
    // not tried again for one agent, since AddOwnSkills skips shared skills. Without a reserve
    // this loop adds nothing.
    for (const auto& [skillId, weight] : current) {
        if (reserve.contains(skillId) &&
            MasterUtility::IsEffectBuffTargetWeaponCategory(skillId, player.GetVeyrasWeaponCategoryList()) &&
            !MasterUtility::IsEffectBuffUpperLimitValue(skillId, player.UnitList())) {
            pool.emplace(skillId, weight);
        }
    }
    AddOwnSkills(pool, player.CurrentUnit(), current, reserve);
    AddOwnSkills(pool, player.ReserveUnit(), reserve, current);
    return pool;
}

SkillWeights GatherLevelUpPool(const Player& player, int chapterId) {
    SkillWeights pool = GatherPool(player, MasterUtility::GetSkillSelectListByChapterId, chapterId);
    // Skills that work only through a familiar are removed when nobody in the party has one
    // equipped.
    if (!player.IsEquippedFamiliar()) {
        for (const int skillId : pool.Keys()) {
            if (MasterUtility::GetSkill(skillId).Type() == LocalAppConst::SkillGrantType::FimiliarOnly) {
                pool.erase(skillId);
            }
        }
    }
    return pool;
}

} // namespace

SkillOffer SkillOffer::Draw(const Player& player, int level, int count) {
    const Ref<BattleManager> battle = BattleManager::Instance();
    const SkillWeights pool = GatherLevelUpPool(player, battle->ChapterId);

    std::vector<int> drawn;
    // The seed depends on level, stage and chapter and applies to this draw alone; it is reset
    // right after, so that later lotteries do not run on it.
    battle->SeedLottery.SetChildSeed({level, battle->CurrentStage, battle->ChapterId});
    Utility::Lottery(pool, drawn, count, battle->SeedLottery);
    battle->SeedLottery.ResetChildSeed();

    SkillOffer offer;
    for (const int skillId : ListExtension::Shuffle(pool.Keys())) {
        const bool isDrawn = std::ranges::find(drawn, skillId) != drawn.end();
        if (isDrawn) {
            offer.Selectable.push_back(skillId);
        }
        // Drawn skills enter the reel even when it is full. If three are drawn from ten and one of
        // them is among the first six shuffled, the reel ends up with eight.
        if (isDrawn || offer.Reel.size() < PaddedReelLength) {
            offer.Reel.push_back(skillId);
        }
    }
    return offer;
}

int SkillOffer::GetWeightRandomSkillId(const Player& player, int groupId) {
    std::vector<int> drawn;
    Utility::Lottery(GatherPool(player, MasterUtility::GetSkillSelectList, groupId), drawn, 1,
                     BattleManager::Instance()->SeedLottery);
    // 0 means that the pool offered nothing.
    return drawn.empty() ? 0 : drawn.front();
}

} // namespace Quor
