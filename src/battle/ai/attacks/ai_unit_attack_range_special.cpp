/*
 * Lays a grid over the map and moves a band of bullets down it. PlanSweep picks the columns once;
 * SpecialAttack then starts one MultiLineAttack per step, and each of those fires its rows from
 * the bottom of the band upwards. The routines run on the battle manager and not on the unit, so
 * they ask IsUnitPresent before each step, and StopAttackMotion sets the flag that ends them.
 */
#include "battle/ai/attacks/ai_unit_attack_range_special.h"

#include "base/numeric.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "framework/extensions/collection_extensions.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"

namespace Quor {

namespace {

constexpr float BulletHeight = 0.5F;

} // namespace

void AIUnitAttackRangeSpecial::AttackTo(Ref<Node>, bool) {
    BattleManager::Instance()->StartRoutine(SpecialAttack(PlanSweep()));
    PlayShootEffect(_unit->GetBulletLaunchTransform()->Position(), _transform->Rotation());
}

AIUnitAttackRangeSpecial::Sweep AIUnitAttackRangeSpecial::PlanSweep() const {
    const int cellSize = MasterUtility::GetConstInt("attack_type_7_ammo_size");
    // A size of zero or less falls back to 1, which also keeps the divisions below valid.
    const float cell = cellSize > 0 ? ThousandthRateToFloat(cellSize) : 1;
    const MapEdges map = BattleManager::GetMapSizePosition();

    // The columns are centred, and the rows start at the bottom edge.
    const int columnCount = TruncateToInt((map.Right - map.Left) / cell);
    const int rowCount = TruncateToInt((map.Top - map.Bottom) / cell);
    // The width left over is split between both sides. A map from -5 to 5 with cells of 3 holds 3
    // columns, centred at -3, 0 and 3.
    const float leftEdgeX = (map.Left + map.Right - cell * static_cast<float>(columnCount - 1)) / 2;
    std::vector<float> columns;
    for (int column = 0; column < columnCount; ++column) {
        columns.push_back(leftEdgeX + cell * static_cast<float>(column));
    }
    columns = ListExtension::Shuffle(columns);
    // Cutting the shuffled list leaves distinct columns. ValueA above the column count takes them
    // all, and a negative one takes none.
    columns.resize(Clamp(_weapon.ValueA(), 0, columnCount));

    // TopEdgeZ is the centre of row 0. A bottom edge at -5 with 3 rows of 3 gives -5 + 9 - 1.5 =
    // 2.5.
    return {.Columns = columns,
            .TopEdgeZ = map.Bottom + cell * static_cast<float>(rowCount) - cell / 2,
            .CellSize = cell,
            .RowCount = rowCount,
            .BandHeight = std::min(rowCount, _weapon.ValueB())};
}

bool AIUnitAttackRangeSpecial::IsUnitPresent() const {
    return !_hasUnitDied && _unit && _unit->IsInitialized && !_unit->IsDead();
}

Routine AIUnitAttackRangeSpecial::SpecialAttack(Sweep sweep) {
    const auto finish = MakeFinishAction();
    const CancellationToken attack = _attackLifetime.Token();
    // The extra steps let the band leave at the bottom: 10 rows and a height of 3 make 12 steps,
    // and the last fires row 9 alone.
    const int bandCount = sweep.RowCount + sweep.BandHeight - 1;
    for (int band = 0; band < bandCount && IsUnitPresent(); ++band) {
        // Not awaited, so bands overlap when one takes longer than ValueD.
        BattleManager::Instance()->StartRoutine(MultiLineAttack(sweep, band));
        co_await DelayWhileFree(ThousandthRateToFloat(_weapon.ValueD()), attack);
    }
    finish();
}

Routine AIUnitAttackRangeSpecial::MultiLineAttack(Sweep sweep, int startRow) {
    // Clips the band to the map. With a height of 3, start row 5 fires rows 5, 4 and 3, while
    // start row 0 fires only row 0.
    const int lastRow = std::max(startRow - sweep.BandHeight + 1, 0);
    for (int row = std::min(startRow, sweep.RowCount - 1); row >= lastRow && IsUnitPresent(); --row) {
        for (const float x : sweep.Columns) {
            Shoot({x, BulletHeight, sweep.TopEdgeZ - sweep.CellSize * static_cast<float>(row)});
        }
        // Takes no token, so a band that has begun is not tied to the attack's cancellation.
        co_await DelayWhileFree(ThousandthRateToFloat(_weapon.ValueC()));
    }
}

void AIUnitAttackRangeSpecial::Shoot(Vector3 position) {
    const Ref<Node> object = RentBulletModel(position);
    object->SetLocalScale(Vector3::One * ThousandthRateToFloat(_weapon.AmmoScale()));
    object->SetActive(true);

    const auto bullet = object->GetComponent<UnitBulletBase>();
    bullet->Initialize(_unit, _weapon, CopyBulletInfo(_isBuffInherit));
    bullet->AddIgnoreLayer(BattleManager::GetLayer(BattleLayers::Wall));
    bullet->SetMoveDirection(Vector3::Zero);
    bullet->TargetDistance = 0;
    BattleManager::SetBulletLayer(_unit->Type, object);
    if (_weapon.ValueD() > 0) {
        bullet->SetLimitTime(ThousandthRateToFloat(_weapon.ValueD()));
    }
}

} // namespace Quor
