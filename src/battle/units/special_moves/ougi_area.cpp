/*
 * Decides which enemies a special move strikes and draws the same ground as an outline on the
 * floor. `Create` picks a shape from the skill row and leaves it hidden; `Show` lets the shape
 * place its sprite, and `GetTargetUnits` filters the enemies through `Contains`. The two heading
 * shapes turn the agent while drawing and then test in the agent's local space, so for them `Show`
 * has to come before the targets are read.
 */
#include "battle/units/special_moves/ougi_area.h"

#include "battle/ai/enemy_unit.h"
#include "battle/map/map_manager.h"
#include "battle/units/special_moves/ougi_manager.h"
#include "battle/units/special_moves/ougi_targets.h"
#include "engine/render/world/sprite_renderer.h"
#include "framework/extensions/number_extensions.h"
#include "protocol/schema/special_skills.h"

namespace Quor {
namespace {

// Slightly above the floor, so that the outline does not coincide with the ground surface.
constexpr float OutlineHeight = 0.01F;
constexpr float LyingFlat = 90;
/// A strip reaches this far beyond the map, where the banks hide it.
constexpr float Overhang = 2;

/// The whole map.
class OugiAreaAll final : public OugiAreaBase {
    bool Contains(Vector3) const override { return true; }
    void SetupSprite(Vector2 mapSize) override { DrawRectangle(Vector3::Zero, mapSize); }
};

/// A circle around the agent's place on the floor.
class OugiAreaAround final : public OugiAreaBase {
    // The rim counts as inside: with a range of 3, an enemy exactly 3 away is hit.
    bool Contains(Vector3 position) const override { return Distance(_agent->Position().WithY(0), position) <= _range; }
    void SetupSprite(Vector2) override { DrawCircle(_agent->Position(), _range); }
};

/// A strip from the agent to the far edge.
class OugiAreaFront final : public OugiAreaBase {
    bool Contains(Vector3 position) const override {
        const Vector3 offset = position - _agent->Position();
        // Uses world axes, so the agent's rotation plays no part. Enemies exactly on the side edge
        // or level with the agent are outside.
        return std::abs(offset.x) < _range && offset.z > 0;
    }

    void SetupSprite(Vector2 mapSize) override {
        const float length = mapSize.y + Overhang;
        // The sprite is placed by its centre, hence the half length: a map 20 deep gives a strip
        // of 22, centred 11 ahead of the agent.
        DrawRectangle(_agent->Position() + Vector3::Forward * length / 2, {2 * _range, length});
    }
};

/// A strip through the agent, turned to the nearest enemy.
class OugiAreaHeadingBox final : public OugiAreaBase {
    bool Contains(Vector3 position) const override {
        // Local x is the sideways offset from the agent's heading. Depth is not tested, so enemies
        // behind count too.
        return std::abs(_agent->InverseTransformPoint(position).x) <= _range;
    }

    void SetupSprite(Vector2 mapSize) override {
        OugiTargets::FaceNearest();
        // The diagonal is long enough for every heading. A 6 by 8 map has a diagonal of 10, which
        // gives 12 to each side and 24 in all.
        const float length = 2 * (mapSize.Length() + Overhang);
        DrawRectangle(_agent->Position(), {2 * _range, length}, _agent->Rotation().EulerAngles().y);
    }
};

/// The front half of that.
class OugiAreaHeadingFront final : public OugiAreaBase {
    bool Contains(Vector3 position) const override {
        const Vector3 local = _agent->InverseTransformPoint(position);
        return std::abs(local.x) <= _range && local.z >= 0;
    }

    void SetupSprite(Vector2 mapSize) override {
        OugiTargets::FaceNearest();
        const float length = mapSize.Length() + Overhang;
        // Half the length along the agent's heading puts the near end of the strip at the agent.
        const Vector3 center = _agent->Position() + _agent->Forward() * length / 2;
        DrawRectangle(center, {2 * _range, length}, _agent->Rotation().EulerAngles().y);
    }
};

Ref<OugiAreaBase> AddShape(OugiManager::TrackingType type, Ref<Node> areaObject) {
    using enum OugiManager::TrackingType;
    switch (type) {
    case PlayerAround:
        return areaObject->AddComponent<OugiAreaAround>();
    case PlayerFront:
        return areaObject->AddComponent<OugiAreaFront>();
    case HeadingBox:
        return areaObject->AddComponent<OugiAreaHeadingBox>();
    case HeadingFront:
        return areaObject->AddComponent<OugiAreaHeadingFront>();
    // A value that matches none of the shapes above strikes the whole map.
    default:
        return areaObject->AddComponent<OugiAreaAll>();
    }
}

} // namespace

REGISTER_COMPONENT(OugiAreaSpriteReference);

Ref<OugiAreaBase> OugiAreaBase::Create(const MasterData::SpecialSkill& special, Ref<Node> agent, Ref<Node> areaObject) {
    if (!special.IsValid()) {
        return nullptr;
    }
    const Ref<OugiAreaBase> area = AddShape(static_cast<OugiManager::TrackingType>(special.ValueA()), areaObject);
    area->_agent = agent;
    // Serves as the radius of the circle and as half the width of the strips.
    area->_range = ThousandthRateToFloat(special.ValueB());
    area->_spriteReference = areaObject->GetComponent<OugiAreaSpriteReference>();
    area->Hide();
    return area;
}

std::vector<Ref<EnemyUnit>> OugiAreaBase::GetTargetUnits() const {
    std::vector<Ref<EnemyUnit>> targets = OugiTargets::All();
    std::erase_if(targets, [this](const Ref<EnemyUnit>& enemy) { return !Contains(enemy->GetNode()->Position()); });
    return targets;
}

void OugiAreaBase::Show() {
    if (MapManager::IsLive()) {
        SetupSprite(MapManager::Instance()->MapSize().XY());
        // The outline starts invisible and is activated last, so no earlier picture or place
        // flashes up.
        SetStrength(0);
        GetNode()->SetActive(true);
    }
}

void OugiAreaBase::SetStrength(float strength) {
    _spriteReference->Renderer->Opacity = Clamp01(strength);
}

void OugiAreaBase::DrawRectangle(Vector3 center, Vector2 size, float yaw) {
    Draw(_spriteReference->Rectangle, center, size, yaw);
}

void OugiAreaBase::DrawCircle(Vector3 center, float radius) {
    // Rectangles and circles share one renderer, so tiling is cleared to draw the circle as a
    // single picture.
    _spriteReference->Renderer->Tile.reset();
    // The size is the diameter: a radius of 3 gives a sprite of 6 by 6.
    Draw(_spriteReference->Circle, center, Vector2::One * 2 * radius, 0);
}

void OugiAreaBase::Draw(Shared<Sprite> picture, Vector3 center, Vector2 size, float yaw) {
    _spriteReference->Renderer->Picture = std::move(picture);
    _spriteReference->Renderer->Size = size;
    // The centre's own height is dropped, so callers may pass the agent's position as it is.
    GetNode()->SetPosition(center.WithY(OutlineHeight));
    GetNode()->SetRotation(Quaternion::Euler(LyingFlat, yaw, 0));
}

} // namespace Quor
