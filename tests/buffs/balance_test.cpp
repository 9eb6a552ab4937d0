/*
 * Measures what each skill adds to an agent's damage against four layouts of enemies, and fails if
 * the best gain reaches twice the median. Damage plays one layout with one skill or, for 0, with
 * none; the test divides the two figures, so both runs must start from the same state.
 */
#include "masterdata/queries/tables.h"
#include "protocol/schema/skill_selects.h"
#include "tests/support/range_test.h"

#include <algorithm>
#include <set>

namespace Quor {
namespace {

class SkillBalance : public RangeTest {
protected:
    /// What an agent with that skill deals in a few seconds to enemies in these places.
    static double Damage(int skillId, std::span<const Vector2> places, float size) {
        constexpr double Seconds = 12;
        PlacePlayer(PlayerSpot);
        // The same agent is measured again and again, so his buffs are set up anew, or earlier
        // skills would add to this one.
        Buffs()->InitializeCommon([] { Agent()->RecalcBuff(); }, Agent());
        if (skillId != 0) {
            GrantSkill(skillId);
        }
        Agent()->UnitStatus.DefaultBulletFireInterval = FireInterval;
        Agent()->RecalcBuff();

        std::vector<Ref<EnemyUnit>> targets;
        for (const Vector2 place : places) {
            targets.push_back(AddTarget(place));
            targets.back()->GetNode()->SetLocalScale(Vector3::One * size);
        }
        Play(Seconds);
        double damage = 0;
        for (const Ref<EnemyUnit>& target : targets) {
            damage += Lost(target);
            Defeat(target);
        }
        HoldFire(Agent());
        Loop::RunSeconds(1);
        return damage;
    }

    static constexpr float FireInterval = 0.65F;
};

TEST_F(SkillBalance, NoSkillThatCostsNothingIsTwiceAsGoodAsMost) {
    constexpr Vector2 One[] = {{0, 5}};
    constexpr Vector2 Near[] = {{0, 2.6F}};
    constexpr Vector2 Crowd[] = {{-3, 4}, {-1, 5}, {1, 5}, {3, 4}, {-2, 7}, {0, 8}, {2, 7}, {0, 3}};
    constexpr Vector2 Around[] = {{0.5F, 1.3F},   {0.7F, -1.6F}, {-1.9F, 0.9F}, {2.2F, 0.7F},
                                  {-1.3F, -2.2F}, {-0.6F, 2.7F}, {2.4F, -1.7F}, {-3.1F, -0.4F}};
    constexpr float BossSize = 3;
    struct Field {
        std::span<const Vector2> Places;
        float Size = 1;
    };
    constexpr int LastLevelUpPool = 2;
    constexpr double LeastGain = 1.05;
    // A set, because a skill offered in more than one pool is to be measured once.
    std::set<int> skillIds;
    for (const auto& offer : MasterUtility::GetTable<MasterData::SkillSelects>()) {
        if (offer.GroupId() <= LastLevelUpPool) {
            skillIds.insert(offer.SkillId());
        }
    }
    StartRange();
    for (const auto& [places, size] : {Field{One}, Field{Crowd}, Field{Around}, Field{Near, BossSize}}) {
        const double without = Damage(0, places, size);
        std::vector<std::pair<double, int>> gains;
        for (const int skillId : skillIds) {
            // Skills that add 5% or less are left out; they would pull the median down and the
            // limit with it.
            if (const double gain = Damage(skillId, places, size) / without; gain > LeastGain) {
                gains.emplace_back(gain, skillId);
            }
        }
        std::ranges::sort(gains);
        // Pairs sort by gain first. Of 1.1, 1.3, 1.4 and 2.5 the entry at index 2, 1.4, is taken
        // as the median, so 2.5 passes below 2.8.
        const double median = gains.at(gains.size() / 2).first;
        const auto& [best, skillId] = gains.back();
        EXPECT_LT(best, 2 * median) << "skill " << skillId << " against " << places.size() << " of size " << size;
    }
}

} // namespace
} // namespace Quor
