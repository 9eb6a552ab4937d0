#pragma once

#include "engine/loop/random.h"
#include "engine/reactive/stream.h"
#include "engine/render/pictures/sprite.h"
#include "engine/render/world/facing.h"
#include "engine/render/world/mesh.h"
#include "engine/render/world/renderer.h"

namespace Quor {

struct AtlasRegion;
struct Basis;

/// Where particles are born and which way they fly.
enum class EmitterShape {
    /// Within `Radius`, outwards.
    Sphere,
    /// The upper half of that.
    Dome,
    /// Within `Radius` on the ground plane, up to `Angle` away from the node's y axis.
    Cone,
    /// On the circle of `Radius` on the ground plane, outwards.
    Ring,
    /// Within `Area`, along the node's y axis.
    Box,
};

/// A stream or burst of short-lived pictures or meshes. It runs the same whether or not it is drawn.
/// Playing, stopping and being alive all include the systems below its node.
class Particles final : public FlatRenderer {
public:
    /// Starts emitting, unless it is emitting already.
    void Play();
    /// Removes the particles and plays from the beginning.
    void Restart();
    /// Ends the emission; living particles finish.
    void Stop();
    void StopAndClear();
    /// `Loop` for this system and those below. Without it they end with their current round.
    void SetLooping(bool isLooping);

    /// Emitting, or with particles still in the air.
    bool IsAlive() const;
    bool IsEmitting() const { return _isEmitting; }
    int Count() const { return static_cast<int>(_particles.size()); }
    /// Seconds into the current round.
    float PlaybackTime() const;
    /// Sent once when a system that was playing is no longer alive. Deactivation does not send it.
    Stream<> OnStopped() const { return _stopped; }

    void Draw(WorldCanvas& canvas) override;
    /// Draws the node's x-y plane by the list's placement, as the interface does.
    void PaintFlat(DrawList& list);

    /// Set by whoever calls `PaintFlat`, to keep cameras from drawing the particles too.
    bool IsPaintedFlat = false;

    /// The length of one round of emission, which begins after `Delay`.
    float Duration = 1;
    float Delay = 0;
    bool Loop = false;
    bool PlayOnEnable = true;
    bool Unscaled = false;
    float SimulationSpeed = 1;
    /// Particles a second, and at the start of each round.
    float Rate = 0;
    int Burst = 0;

    EmitterShape Shape = EmitterShape::Sphere;
    float Radius = 0;
    float Angle = 20;
    Vector3 Area = Vector3::One;
    /// Whether particles stay behind when the node moves.
    bool WorldSpace = false;

    /// Each particle draws its own values from these ranges. Angles are in degrees.
    Vector2 Lifetime{0.5F, 0.5F};
    Vector2 Speed;
    Vector2 Size{0.3F, 0.3F};
    Vector2 Roll;
    Vector2 Spin;
    float Gravity = 0;
    float Drag = 0;

    /// Multiply the size, the alpha and the colour at even steps through a particle's life.
    std::vector<float> Sizes;
    std::vector<float> Alphas{1, 1, 0};
    std::vector<Quor::Color> Colors;
    /// Each particle takes one of these at random.
    std::vector<Quor::Color> Palette;

    Shared<Sprite> Picture;
    Quor::Facing Facing = Quor::Facing::Camera;
    /// Points the picture's top along its flight, and lengthens it by this many seconds of flight.
    float Stretch = 0;
    /// Draws tumbling meshes instead of pictures.
    std::optional<Primitive> Mesh;

private:
    /// In the world when `WorldSpace` is set, and otherwise relative to the node.
    struct Particle {
        Vector3 position;
        Vector3 velocity;
        float age = 0;
        float lifetime = 0;
        float size = 0;
        float roll = 0;
        float spin = 0;
        Quor::Color color;
    };

    /// A particle as it looks now, in the world.
    struct Appearance {
        Vector3 position;
        Vector3 velocity;
        float size = 0;
        float roll = 0;
        Quor::Color color;
    };

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

    void BeginEmission();
    void Move(float seconds);
    void Emit(float seconds);
    void ReportStops();
    void Spawn(int count, bool alongPath);
    void Launch(Particle& particle);
    float Pick(Vector2 range) { return _random.Range(range.x, range.y); }
    Vector3 PickDirection(float lowestHeight);

    Appearance AppearanceOf(const Particle& particle, const Basis& space, float scale) const;
    void DrawPicture(DrawList& list, const Basis& plane, const Appearance& look, const AtlasRegion& picture) const;
    AtlasRegion PictureAt(float pixelsPerUnit);
    void DrawMesh(WorldCanvas& canvas, const Appearance& look) const;

    std::vector<Particle> _particles;
    RandomGenerator _random;
    /// Negative during the delay.
    float _time = 0;
    float _owedParticles = 0;
    /// Where the node was at the last step, so that a fast emitter leaves an even trail.
    std::optional<Vector3> _lastPosition;
    bool _isEmitting = false;
    bool _isBurstDue = false;
    bool _isStopDue = false;
    Subject<> _stopped;
    FIELDS(Duration, Delay, Loop, PlayOnEnable, Unscaled, SimulationSpeed, Rate, Burst, Shape, Radius, Angle, Area,
           WorldSpace, Lifetime, Speed, Size, Roll, Spin, Gravity, Drag, Sizes, Alphas, Colors, Palette, Picture,
           Facing, Stretch, Mesh)
};

} // namespace Quor
