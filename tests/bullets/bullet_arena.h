/*
 * Builds a quiet battle for bullet tests: obstacles are switched off, the player unit is disabled
 * and its hits are counted. SetUp has to run before Dummy, which spawns from the enemy id stored
 * there. A test makes its dummies, writes weapon rows with Weapons, turns a row into a shot with
 * ShotOf and hands that to Fire. It then runs frames, often until RunUntilQuiet, and reads Lost or
 * PlayerHits.
 */
#pragma once

#include "battle/bullets/unit_bullet_base.h"
#include "battle/bullets/unit_phantom_line.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/player_unit.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/buffs.h"
#include "tests/support/battle_test.h"

namespace Quor {

/// A battle in which nobody acts, so that a test fires every shot itself.
class BulletArena : public BattleTest {
protected:
    // Far above what the tests deal, so a dummy survives and Lost gives the exact sum of its hits.
    static constexpr int DummyHp = 100'000;
    static constexpr int ShotAtk = 100;
    static constexpr float ShotHeight = 0.6F;
    static constexpr Vector3 PlayerSpot{0, 0, -4};

    void SetUp() override {
        StartArena();
        RemoveObstacles();
        PlacePlayer(PlayerSpot);
        Loop::RunSeconds(1);
        ThePlayer()->SetEnabled(false);
        // Counts hits and ignores the amount, so a test can tell one hit from two.
        ThePlayer()->OnTakeDamage = [this](int) { ++PlayerHits; };
        // Borrows the id of an enemy the scene already holds, even an inactive one. The scene must
        // contain at least one.
        _dummyId = FindComponent<EnemyUnit>(Inactive::Include)->Character.Id();
    }

    /// An enemy that stands still.
    Ref<EnemyUnit> Dummy(float x, float z) const {
        const Ref<EnemyUnit> enemy = SpawnEnemy(_dummyId, {x, 0, z});
        enemy->SetEnabled(false);
        enemy->GetNode()->SetRotation(Quaternion::LookRotation(Vector3::Back));
        // Both values are set together so that Lost starts at 0.
        enemy->UnitStatus.MaxHp = enemy->UnitStatus.Hp = DummyHp;
        return enemy;
    }

    static int Lost(Ref<EnemyUnit> enemy) { return DummyHp - enemy->UnitStatus.Hp; }
    static Ref<UnitBase> Agent() { return ThePlayer()->CurrentUnit(); }

    /// Replaces the weapons with these rows, numbered from 1, and gives the first. Call it after making the dummies.
    static MasterData::Weapon Weapons(std::vector<TestTables::RowCells> rows) {
        const TestTables::RowCells defaults{{"AmmoModel", "bullet_pop_pistol"},
                                            {"AmmoSpeed", 10000},
                                            {"AmmoScale", 1000},
                                            {"AttackCorrectionGround", 1000},
                                            {"CriticalProbBonus", -1000}};
        for (TestTables::RowCells& row : rows) {
            // insert leaves keys that are already present, so a row's own cells win: a row with
            // AmmoSpeed 2000 keeps 2000 and takes just its missing cells from the defaults.
            row.insert(defaults.begin(), defaults.end());
        }
        TestTables::Use<MasterData::Weapons>(std::move(rows));
        return MasterUtility::GetWeapon(1);
    }

    static Shared<BulletInfo> ShotOf(Ref<UnitBase> unit, const MasterData::Weapon& weapon) {
        const auto shot = MakeShared<BulletInfo>(unit, weapon, false);
        // A fixed attack makes the expected damage independent of the unit's own stats.
        shot->Atk = ShotAtk;
        return shot;
    }

    static void Load(const std::string& model) {
        RunUntilDone(BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, model));
    }

    /// Fires the shot's weapon from where its unit stands.
    static Ref<UnitBulletBase> Fire(Shared<BulletInfo> shot, Vector3 direction) {
        // Waits until the model is in its pool, because MakeBullet returns a bullet at once.
        Load(shot->Weapon.AmmoModel());
        const Vector3 muzzle = shot->FromTransform->Position().WithY(ShotHeight);
        return BattleManager::MakeBullet(shot->Weapon.AmmoModel(), muzzle, direction, shot->FromUnit, shot->Weapon,
                                         shot);
    }

    template <class Kind>
    static Ref<Kind> RentFrame(const std::string& name) {
        const auto frame = RunUntilDone(BattlePoolManager::Instance()->RentAsync<Kind>(PoolType::BulletTemplate, name));
        // The rented frame is activated here, before the caller initializes it.
        frame->GetNode()->SetActive(true);
        return frame;
    }

    static int BulletCount() { return static_cast<int>(FindComponents<UnitBulletBase>().size()); }

    /// Whether every bullet and warning line goes back to its pool by itself.
    static bool RunUntilQuiet() {
        return RunUntil([] { return BulletCount() == 0 && !FindComponent<UnitPhantomLine>(); });
    }

    int PlayerHits = 0;

private:
    static void RemoveObstacles() {
        for (const Ref<Node>& obstacle : FindNodesWithTag(BattleTags::Obstacle)) {
            obstacle->SetActive(false);
        }
    }

    int _dummyId = 0;
};

} // namespace Quor
