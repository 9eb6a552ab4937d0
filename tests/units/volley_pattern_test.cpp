/*
 * Checks the angles a list of buffs gives to a volley and the times at which a barrage releases
 * its bullets. VolleyOf groups the buffs by effect id, hands VolleyPattern::Build a lookup and
 * returns bullet counts keyed by angle, which the first test compares with a table of cases. The
 * second test calls ScheduleBarrage directly, first with no randomness and then with a lot of it.
 */
#include "battle/units/attacks/volley_pattern.h"

#include "engine/loop/random.h"
#include "protocol/schema/buff_effect_id.h"

#include <gtest/gtest.h>
#include <map>

namespace Quor {
namespace {

using namespace BuffEffectId;
using Buff = Shared<const BuffData>;

// Every buff carries 30 and 60, which the diagonal cases rely on: one diagonal buff adds 30 and
// 330, a second adds 60 and 300.
Buff MakeBuff(int effectId, std::string mask = {}, bool isExclusive = false) {
    BuffData buff = *BuffData::Empty();
    buff.BuffEffectId = effectId;
    buff.ValueA = std::move(mask);
    buff.ValueB = isExclusive ? "1" : "";
    buff.ValueBInt = 30;
    buff.ValueCInt = 60;
    return Share(buff);
}

std::map<int, int> VolleyOf(const std::vector<Buff>& buffs, bool isFamiliar) {
    std::map<int, VolleyPattern::BuffList> byEffect;
    for (const Buff& buff : buffs) {
        byEffect[buff->BuffEffectId].push_back(buff);
    }
    // The lookup returns a reference into byEffect, which stays valid while operator[] inserts
    // empty lists for ids without buffs.
    const ShootDict volley = VolleyPattern::Build([&](int id) -> const auto& { return byEffect[id]; }, isFamiliar);
    return {volley.begin(), volley.end()};
}

TEST(VolleyPattern, BuffsShapeTheVolley) {
    const Buff front = MakeBuff(FrontShot);
    const Buff diagonal = MakeBuff(DiagonalShot);
    // Mask digits are 15 degrees apart over 24 places. The seventh digit here is 6 * 15 = 90,
    // while a short mask lines up with the end, so a lone 1 lands on 23 * 15 = 345.
    const Buff onlyLeft = MakeBuff(MultiDirectionShot, "000000100000000000000000", true);
    const Buff lastDigit = MakeBuff(MultiDirectionShot, "1");
    const std::vector<Buff> forFamiliars{MakeBuff(FamiliarFrontShot), MakeBuff(FamiliarDiagonalShot)};

    const struct {
        const char* Name;
        std::vector<Buff> Buffs;
        std::map<int, int> Volley;
        bool IsFamiliar = false;
    } cases[] = {
        {"plain", {}, {{0, 1}}},
        {"front twice", {front, front}, {{0, 3}}},
        {"side and rear", {MakeBuff(SideShot), MakeBuff(RearShot)}, {{0, 1}, {90, 1}, {180, 1}, {270, 1}}},
        {"diagonal", {diagonal}, {{0, 1}, {30, 1}, {330, 1}}},
        {"diagonal twice", {diagonal, diagonal}, {{0, 1}, {30, 1}, {60, 1}, {300, 1}, {330, 1}}},
        {"a short mask ends at 345", {lastDigit}, {{0, 1}, {345, 1}}},
        {"an exclusive mask takes a single shot away", {onlyLeft}, {{90, 1}}},
        {"but not a double one", {front, onlyLeft}, {{0, 2}, {90, 1}}},
        {"a bad mask ends the list", {MakeBuff(MultiDirectionShot, "102"), lastDigit}, {{0, 1}}},
        {"a familiar's buffs on an agent", forFamiliars, {{0, 1}}},
        {"and on a familiar", forFamiliars, {{0, 2}, {30, 1}, {330, 1}}, true},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(VolleyOf(row.Buffs, row.IsFamiliar), row.Volley) << row.Name;
    }
}

TEST(VolleyPattern, ABarrageFiresAllItsBulletsInTime) {
    // Five bullets over a span of 1 from time 10 are 0.2 apart, so the last leaves at 10.8 rather
    // than 11.
    const auto even = VolleyPattern::ScheduleBarrage(5, 10, 1, 0);
    ASSERT_EQ(even.size(), 5U);
    EXPECT_NEAR(even.back().ShotTime, 10.8, 1e-5);
    EXPECT_TRUE(VolleyPattern::ScheduleBarrage(0, 10, 1, 0).empty());
    EXPECT_TRUE(VolleyPattern::ScheduleBarrage(5, 10, 0, 0).empty());

    Random::Seed(1);
    bool hasOverrun = false;
    for (int attempt = 0; attempt < 50; ++attempt) {
        const auto moments = VolleyPattern::ScheduleBarrage(20, 10, 1, 0.9F);
        int total = 0;
        for (const auto& moment : moments) {
            total += moment.Count;
        }
        EXPECT_EQ(total, 20);
        EXPECT_LE(moments.back().ShotTime, 11);
        // Bullets may share a moment, so fewer than 20 moments that still total 20 mean that one
        // of them carries several.
        hasOverrun = hasOverrun || moments.size() < 20;
    }
    EXPECT_TRUE(hasOverrun);
}

} // namespace
} // namespace Quor
