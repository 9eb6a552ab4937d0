/*
 * Sends the player from one pad to its partner after a short wait. The collider checks the shared
 * state and starts a timer, Warp then moves the traveller, and Reset blocks further warps until
 * the interval has passed. Since the state is shared, one warp puts all pads to rest, and its
 * signal restarts their idle effects together.
 */
#include "battle/map/gimmicks/warp_floor.h"

#include "battle/flow/battle_types.h"
#include "battle/map/map_manager.h"
#include "engine/physics/collider.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/particles.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"

namespace Quor {
namespace {

/// Empty in the map viewer.
Ref<WarpFloorState> SharedState() {
    return MapManager::Instance()->WarpFloorState();
}

} // namespace

REGISTER_COMPONENT(WarpFloor);
REGISTER_COMPONENT(WarpFloorCollider);

void WarpFloorState::Initialize() {
    _floorWarpInterval = MasterUtility::GetConstInt("floor_warp_interval");
    FloorWarpWait = MasterUtility::GetConstInt("floor_warp_wait");
    IsInterval = true;
}

void WarpFloorState::Reset() {
    IsInterval = false;
    // The interval is in thousandths of a second, so 3000 rests the pads for 3 seconds.
    Streams::Timer(ThousandthRateToFloat(_floorWarpInterval)).Subscribe(this, [this] {
        IsInterval = true;
        _isIntervalSubject.Send();
    });
}

void WarpFloor::OnCreate() {
    _activeWarpEffect->Restart();
    if (const Ref<WarpFloorState> state = SharedState()) {
        state->OnInterval().Subscribe(this, [this] { _activeWarpEffect->Restart(); });
    }
}

void WarpFloor::Warp(Ref<Node> traveller) {
    // The traveller is checked here because it may have gone during the wait before the warp.
    if (!_pairWarpFloor || !traveller) {
        return;
    }
    // The rest has to begin before the move: the traveller lands in the partner's trigger, which
    // would otherwise send it back.
    SharedState()->Reset();
    UseWarp();
    _pairWarpFloor->UseWarp();
    traveller->SetPosition(_pairWarpFloor->GetNode()->Position());
}

void WarpFloor::UseWarp() {
    _useWarpParticle->Restart();
    _activeWarpEffect->Stop();
}

void WarpFloorCollider::OnTriggerEnter(Ref<Collider> other) {
    const Ref<Node> traveller = other->GetNode();
    if (!SharedState()->IsInterval || traveller->Tag() != BattleTags::Player) {
        return;
    }
    const float wait = ThousandthRateToFloat(SharedState()->FloorWarpWait);
    Streams::Timer(wait).Subscribe(this, [this, traveller] { _warpFloor->Warp(traveller); });
}

} // namespace Quor
