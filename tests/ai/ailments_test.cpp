/*
 * Checks that each listed enemy's attack brings its ailment on the player, and that it wears off
 * once the enemy is defeated. Each row names the BuffManager query for its ailment, so one test
 * body serves them all.
 */
#include "battle/buffs/buff_manager.h"
#include "tests/ai/ai_test.h"

namespace Quor {
namespace {

struct Carrier {
    std::string Name;
    int CharacterId;
    bool (BuffManager::*IsSuffering)() const;
};

// PrintToStringParamName takes the names of the test instances from here.
void PrintTo(const Carrier& carrier, std::ostream* out) {
    *out << carrier.Name;
}

const Carrier Carriers[] = {
    {"Breath", 1006, &BuffManager::IsBurnedCond},       {"Spores", 1019, &BuffManager::IsPoisonedCond},
    {"Hail", 1020, &BuffManager::IsFrozenCond},         {"Spark", 1021, &BuffManager::IsElectrifyCond},
    {"Thorns", 1022, &BuffManager::IsPoisonedCond},     {"EmberGolem", 2005, &BuffManager::IsBurnedCond},
    {"StormWyrm", 2006, &BuffManager::IsElectrifyCond},
};

class AilmentTest : public AiTest, public testing::WithParamInterface<Carrier> {
protected:
    static bool IsSuffering() { return std::invoke(GetParam().IsSuffering, *ThePlayer()->CurrentBuffManager()); }
};

TEST_P(AilmentTest, BefallsThePlayerAndWearsOff) {
    StartOpenArena();
    const Ref<EnemyUnit> enemy = SpawnSturdy(GetParam().CharacterId, PlayerPlace + Vector3::Forward * 3.5F);
    ASSERT_TRUE(RunWithin(60, IsSuffering));
    Loop::RunSeconds(0.3);
    Shot(GetParam().Name);

    Defeat(enemy);
    EXPECT_TRUE(RunWithin(10, [] { return !IsSuffering(); }));
    // Measured only after the ailment is gone: walking more than 1 unit along x shows that the
    // player can move freely again.
    const Vector3 before = ThePlayer()->GetNode()->Position();
    Steer({1, 0});
    EXPECT_TRUE(RunWithin(2, [&] { return ThePlayer()->GetNode()->Position().x > before.x + 1; }));
}

INSTANTIATE_TEST_SUITE_P(Roster, AilmentTest, testing::ValuesIn(Carriers), testing::PrintToStringParamName());

} // namespace
} // namespace Quor
