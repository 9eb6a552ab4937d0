#pragma once

#include "engine/physics/contacts.h"
#include "engine/reactive/stream.h"
#include "engine/scene/component.h"

namespace Quor {

class Particles;

/// The rest that all warp floors take after a warp, so that the player is not sent straight back.
class WarpFloorState final : public Object {
public:
    void Initialize();
    /// Starts the rest.
    void Reset();
    /// Sent when the rest is over.
    Stream<> OnInterval() const { return _isIntervalSubject; }

    /// True while warping is possible.
    bool IsInterval = false;
    /// The milliseconds from stepping on a floor to the warp.
    int FloorWarpWait = 0;

private:
    int _floorWarpInterval = 0;
    Subject<> _isIntervalSubject;
};

/// One of two pads that send the player to each other.
class WarpFloor final : public Component {
public:
    void SetPairWarpFloor(Ref<WarpFloor> pair) { _pairWarpFloor = pair; }
    /// Does nothing on a pad without a partner.
    void Warp(Ref<Node> traveller);

private:
    void OnCreate() override;
    void UseWarp();

    Ref<Particles> _activeWarpEffect;
    Ref<Particles> _useWarpParticle;
    FIELDS(_activeWarpEffect, _useWarpParticle)

    Ref<WarpFloor> _pairWarpFloor;
};

/// The trigger of a warp floor.
class WarpFloorCollider final : public Component, public ContactListener {
    void OnTriggerEnter(Ref<Collider> other) override;

    Ref<WarpFloor> _warpFloor;
    FIELDS(_warpFloor)
};

} // namespace Quor
