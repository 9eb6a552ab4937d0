#pragma once

#include "engine/engine.h"

#include <functional>
#include <map>
#include <string>

namespace Quor {

class Camera;
class Particles;

/// Slides the picture of the mesh on its node.
class UvScroll final : public Component {
private:
    void Update() override;

    /// In pictures a second.
    float _scrollSpeedU = 0.5F;
    float _scrollSpeedV = 0.5F;
    FIELDS(_scrollSpeedU, _scrollSpeedV)
};

/// Routes the clip events of the animator at or below its node to one callback for each name.
class AnimationEventListener final : public Component {
public:
    /// Replaces the name's callback.
    void AddListener(Owner owner, const std::string& eventName, std::function<void(const std::string&)> callback);
    void RemoveListener(const std::string& eventName);
    void OnEvent(const std::string& name) { _events.Send(name); }

private:
    void Start() override;

    Subject<std::string> _events;
    std::map<std::string, Subscription> _callbacks;
};

/// Reports the end of a particle effect, and may switch a node off then.
class InvokeOnParticleSystemStopped final : public Component {
public:
    InvokeOnParticleSystemStopped();

    Subject<> Event;

private:
    void OnCreate() override;

    Ref<Particles> _particleSystem;
    OptionalRef<Node> _deactivates;
    FIELDS(_particleSystem, _deactivates)
};

/// Keeps its node turned towards a camera: the main one, unless another is named.
class BackGroundLook final : public Component {
public:
    BackGroundLook();

private:
    void Update() override;

    OptionalRef<Camera> _camera;
    FIELDS(_camera)
};

} // namespace Quor
