/*
 * Builds saws on the rails of a map and moves them. A table piece gets its cell and angle through
 * SetParameter, which must come before Initialize, because a start piece passes both on to the saw
 * it loads. The saw then follows neighbouring pieces to the end of the rail, and Update carries it
 * back and forth between the two positions.
 */
#include "battle/map/gimmicks/tipped_saw.h"

#include "base/format.h"
#include "battle/flow/battle_manager.h"
#include "battle/map/map_data_const.h"
#include "battle/map/map_manager.h"
#include "framework/extensions/number_extensions.h"
#include "widgets/characters/model_controller.h"

namespace Quor {
namespace {

constexpr float BladeDegreesPerSecond = 600;
constexpr int QuarterTurn = 90;
/// The steps through the grid for no, one, two and three quarter turns.
constexpr std::array<Vector2Int, 4> RailSteps{{{0, -1}, {1, 0}, {0, 1}, {-1, 0}}};

} // namespace

REGISTER_COMPONENT(TippedSawTable);
REGISTER_COMPONENT(TippedSaw);

void TippedSawTable::SetParameter(Vector2Int index, int spin) {
    Index = index;
    _spin = spin;
}

Task<> TippedSawTable::Initialize() {
    if (Type != TableType::Start) {
        co_return;
    }
    const std::string address = Format(MapDataConst::TippedSawPath, MapDataConst::TippedSawName);
    const Ref<Node> saw = co_await ModelController::Instance()->ResourceLoadModel(address);
    // The piece may have been destroyed while the model was loading. The saw has no parent yet at
    // this point, so it must be destroyed by hand.
    if (IsDestroyed()) {
        saw->Destroy();
        co_return;
    }
    saw->SetParent(GetNode(), Keep::LocalPose);
    saw->GetComponent<TippedSaw>()->Initialize(Index, _spin);
}

void TippedSaw::Initialize(Vector2Int index, int spin) {
    _spin = spin;
    if (const Ref<BattleManager> battle = BattleManager::Instance()) {
        // The battle's speed is in thousandths: 2500 means 2.5. Without a battle the default speed
        // stays.
        _speed = static_cast<float>(ThousandthRate(battle->SawSpeed));
    }
    _startPosition = MapManager::Instance()->ConvertToPosition(index);
    _endPosition = MapManager::Instance()->ConvertToPosition(SearchRoot(index));
}

std::optional<Vector2Int> TippedSaw::MoveDirection() const {
    // A spin of 270 is three quarter turns and picks the step {-1, 0}, one column to the left.
    // Angles that are negative, 360 or more, or not a multiple of 90 have no direction.
    const int turns = _spin / QuarterTurn;
    if (_spin % QuarterTurn != 0 || turns < 0 || turns >= std::ssize(RailSteps)) {
        return std::nullopt;
    }
    return RailSteps[turns];
}

/// The end of the rail. A broken rail leads to the map's first cell.
Vector2Int TippedSaw::SearchRoot(Vector2Int start) const {
    const std::optional<Vector2Int> step = MoveDirection();
    if (!step) {
        return {};
    }
    Vector2Int index = start + *step;
    // The walk goes cell by cell and stops at the first gap, so the pieces must be adjacent and in
    // a straight line.
    while (const Ref<TippedSawTable> table = MapManager::Instance()->FindTippedSawTable(index)) {
        if (table->Type == TippedSawTable::TableType::End) {
            return index;
        }
        index = index + *step;
    }
    return {};
}

void TippedSaw::Update() {
    _timer += Time::Delta();
    // The blade turns on unscaled time, so it keeps spinning when the game's clock is slowed or
    // stopped, while the travel below follows the scaled timer.
    const Quaternion turn = Quaternion::Euler(0, 0, BladeDegreesPerSecond * Time::UnscaledDelta());
    _tippedSawModel->SetLocalRotation(_tippedSawModel->LocalRotation() * turn);

    const float length = Distance(_startPosition, _endPosition);
    // Start and end coincide, and the division below would have no valid result.
    if (length == 0) {
        return;
    }
    // Counts one-way trips. At speed 3 on a rail of length 6, 3 seconds give 1.5 trips: the whole
    // part 1 is odd, so the saw faces backwards, and PingPong places it halfway along.
    const float trips = _timer * _speed / length;
    const bool isOnWayBack = !IsEven(static_cast<int>(trips));
    const float yaw = static_cast<float>(_spin) + (isOnWayBack ? HalfTurnDegrees : 0);
    GetNode()->SetPosition(Lerp(_startPosition, _endPosition, PingPong(trips, 1)));
    GetNode()->SetRotation(Quaternion::Euler(0, yaw, 0));
}

} // namespace Quor
