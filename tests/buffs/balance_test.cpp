#include "masterdata/queries/tables.h"
#include "protocol/schema/skill_selects.h"
#include "tests/support/range_test.h"

#include <set>

namespace Quor {
namespace {

class SkillBalance : public RangeTest {
protected:
    /// What an agent with that skill deals in a few seconds to enemies in these places.
    static double Damage(int skillId, std::span<const Vector2> places) {
        constexpr double Seconds = 12;
        PlacePlayer(PlayerSpot);
        Buffs()->InitializeCommon([] { Agent()->RecalcBuff(); }, Agent());
        if (skillId != 0) {
            GrantSkill(skillId);
        }
        Agent()->UnitStatus.DefaultBulletFireInterval = FireInterval;
        Agent()->RecalcBuff();

        std::vector<Ref<EnemyUnit>> targets;
        std::ranges::transform(places, std::back_inserter(targets), AddTarget);
        Loop::RunSeconds(Seconds);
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
    constexpr Vector2 Crowd[] = {{-3, 4}, {-1, 5}, {1, 5}, {3, 4}, {-2, 7}, {0, 8}, {2, 7}, {0, 3}};
    constexpr int LastLevelUpPool = 2;
    constexpr double LeastGain = 1.05;
    std::set<int> skillIds;
    for (const auto& offer : MasterUtility::GetTable<MasterData::SkillSelects>()) {
        if (offer.GroupId() <= LastLevelUpPool) {
            skillIds.insert(offer.SkillId());
        }
    }
    StartRange();
    for (const std::span<const Vector2> places : {std::span<const Vector2>(One), std::span<const Vector2>(Crowd)}) {
        const double without = Damage(0, places);
        std::vector<std::pair<double, int>> gains;
        for (const int skillId : skillIds) {
            if (const double gain = Damage(skillId, places) / without; gain > LeastGain) {
                gains.emplace_back(gain, skillId);
            }
        }
        std::ranges::sort(gains);
        const double median = gains.at(gains.size() / 2).first;
        const auto& [best, skillId] = gains.back();
        EXPECT_LT(best, 2 * median) << "skill " << skillId << " against " << places.size();
    }
}

} // namespace
} // namespace Quor
