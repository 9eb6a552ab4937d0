/*
 * Runs the life of particles from birth to removal, and tells listeners when a system has ended.
 * BeginEmission resets the clock and raises three flags: emitting, burst due and stop due.
 * LateUpdate then moves the living particles, emits new ones and reports stops, in that order,
 * until the stop has been sent. The public controls reach the systems below the node as well,
 * while each system keeps its own clock and particles.
 */
#include "engine/render/world/particles.h"

#include "engine/loop/time.h"
#include "engine/render/world/camera.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr int MostParticles = 1000;

// Asks for emission and count rather than IsAlive, because IsAlive calls this function on its own
// node and the two would recurse without end.
bool AnyAliveIn(const Node& node) {
    for (const Component* component : node.Components()) {
        const auto* system = dynamic_cast<const Particles*>(component);
        if (system != nullptr && (system->IsEmitting() || system->Count() > 0)) {
            return true;
        }
    }
    return std::any_of(node.Children().begin(), node.Children().end(),
                       [](const Node* child) { return AnyAliveIn(*child); });
}

} // namespace

REGISTER_COMPONENT(Particles);

void Particles::Play() {
    for (const Ref<Particles>& system : GetComponentsInChildren<Particles>()) {
        // A system that is still emitting keeps its current round and clock.
        if (!system->_isEmitting && system->IsActiveAndEnabled()) {
            system->BeginEmission();
        }
    }
}

void Particles::Restart() {
    // Must come first, because Play skips systems that are still emitting.
    StopAndClear();
    Play();
}

void Particles::Stop() {
    for (const Ref<Particles>& system : GetComponentsInChildren<Particles>()) {
        // The stop stays due, so ReportStops can send it once the last particle is gone.
        system->_isEmitting = false;
    }
}

void Particles::StopAndClear() {
    for (const Ref<Particles>& system : GetComponentsInChildren<Particles>()) {
        system->_isEmitting = false;
        system->_particles.clear();
    }
}

void Particles::SetLooping(bool isLooping) {
    // Inactive systems are included so that they already have the setting when they are enabled.
    for (const Ref<Particles>& system : GetComponentsInChildren<Particles>(Inactive::Include)) {
        system->Loop = isLooping;
    }
}

bool Particles::IsAlive() const {
    return _isEmitting || !_particles.empty() || AnyAliveIn(*GetNode());
}

float Particles::PlaybackTime() const {
    return Clamp(_time, 0.0F, Duration);
}

void Particles::OnEnable() {
    if (PlayOnEnable) {
        BeginEmission();
    }
}

void Particles::OnDisable() {
    _particles.clear();
    _isEmitting = false;
    // Withdraws the pending notice, and with it LateUpdate has nothing to do until the next
    // BeginEmission.
    _isStopDue = false;
}

void Particles::BeginEmission() {
    _random = RandomGenerator(Random::Cosmetic().Next());
    _time = -Delay;
    _owedParticles = 0;
    // Without this, the first particles of a new run could be strung out from where the node last
    // emitted.
    _lastPosition.reset();
    _isEmitting = true;
    _isBurstDue = true;
    _isStopDue = true;
}

void Particles::LateUpdate() {
    const float seconds = (Unscaled ? Time::UnscaledDelta() : Time::Delta()) * SimulationSpeed;
    if (!_isStopDue || seconds <= 0) {
        return;
    }
    // Moving before emitting removes expired particles first, which frees room under the limit,
    // and leaves newborn ones at age 0 for this frame.
    Move(seconds);
    if (_isEmitting) {
        Emit(seconds);
    }
    ReportStops();
}

/// This system's end may also be the end of those above it, which have had their turn in this frame.
void Particles::ReportStops() {
    Ref<Particles> system = this;
    while (system && !system->IsAlive()) {
        // The flag is cleared before sending, so a listener that plays the system again raises it
        // anew and gets a second notice later.
        if (std::exchange(system->_isStopDue, false)) {
            system->_stopped.Send();
        }
        system = system->GetNode()->Parent()->GetComponentInParent<Particles>();
    }
}

void Particles::Move(float seconds) {
    if (_particles.empty()) {
        return;
    }
    // Local particles need the world's down turned into the node's space, or gravity would tilt
    // with the node.
    const Vector3 down = WorldSpace ? Vector3::Down : GetNode()->Rotation().Inverse() * Vector3::Down;
    const Vector3 pull = down * (Gravity * seconds);
    // Exponential decay makes the loss independent of the frame rate: two half steps keep the same
    // share of speed as one whole step.
    const float speedKept = std::exp(-Drag * seconds);
    for (Particle& particle : _particles) {
        particle.age += seconds;
        particle.velocity = particle.velocity * speedKept + pull;
        particle.position += particle.velocity * seconds;
        particle.roll += particle.spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

void Particles::Emit(float seconds) {
    // Time spent in the delay earns no particles: from -0.1, a step of 0.3 at Rate 10 earns 2, not
    // 3.
    const float before = std::max(_time, 0.0F);
    _time += seconds;
    if (_time < 0) {
        return;
    }
    if (std::exchange(_isBurstDue, false)) {
        Spawn(Burst, false);
    }
    _owedParticles += Rate * ((Loop ? _time : std::min(_time, Duration)) - before);
    Spawn(FloorToInt(_owedParticles), true);
    // The fraction is carried over, so low rates still add up: 1.25 owed spawns one and keeps
    // 0.25.
    _owedParticles -= std::floor(_owedParticles);
    _lastPosition = GetNode()->Position();
    if (_time >= Duration) {
        _isEmitting = Loop;
        _isBurstDue = Loop;
        // A looping round keeps the time by which it overran. The check on Duration avoids fmod by
        // zero, which would give NaN.
        _time = Loop && Duration > 0 ? std::fmod(_time, Duration) : Duration;
    }
}

void Particles::Spawn(int count, bool alongPath) {
    count = std::min(count, MostParticles - Count());
    for (int i = 0; i < count; ++i) {
        Particle particle{.lifetime = Pick(Lifetime), .size = Pick(Size), .roll = Pick(Roll), .spin = Pick(Spin)};
        particle.color =
            Palette.empty() ? Quor::Color::White : Palette.at(_random.Range(0, static_cast<int>(Palette.size())));
        Launch(particle);
        if (WorldSpace) {
            Basis pose = BasisOf(*GetNode());
            if (alongPath && _lastPosition) {
                // Four particles land at 1/4, 1/2, 3/4 and the end of the path. The start is left
                // out, as the previous step ended there.
                pose.origin = Lerp(*_lastPosition, pose.origin, static_cast<float>(i + 1) / static_cast<float>(count));
            }
            particle.position = pose.Point(particle.position);
            particle.velocity = pose.Direction(particle.velocity);
        }
        _particles.push_back(particle);
    }
}

void Particles::Launch(Particle& particle) {
    Vector3 direction = Vector3::Up;
    switch (Shape) {
    case EmitterShape::Sphere:
    case EmitterShape::Dome:
        direction = PickDirection(Shape == EmitterShape::Dome ? 0 : -1);
        // Volume grows with the cube of the radius, so the cube root spreads particles evenly: a
        // draw of 0.125 lands at half the radius.
        particle.position = direction * (Radius * std::cbrt(_random.Value()));
        break;
    case EmitterShape::Cone:
        direction = PickDirection(std::cos(DegreesToRadians(Angle)));
        // On a disc the area grows with the square, so here it is the square root: 0.25 lands at
        // half the radius.
        particle.position = PickDirection(0).WithY(0).Normalized() * (Radius * std::sqrt(_random.Value()));
        break;
    case EmitterShape::Ring:
        direction = PickDirection(0).WithY(0).Normalized();
        particle.position = direction * Radius;
        break;
    case EmitterShape::Box:
        particle.position = Scale(Area, Vector3{_random.Value(), _random.Value(), _random.Value()} - Vector3::One / 2);
        break;
    }
    particle.velocity = direction * Pick(Speed);
}

/// Evenly from the cap of the unit sphere above a height.
Vector3 Particles::PickDirection(float lowestHeight) {
    // Bands of equal height on a sphere have equal area, so an even height gives an even spread.
    const float height = _random.Range(lowestHeight, 1.0F);
    const float heading = _random.Range(0.0F, 2 * Pi);
    const float reach = std::sqrt(std::max(1 - height * height, 0.0F));
    return {std::sin(heading) * reach, height, std::cos(heading) * reach};
}

} // namespace Quor
