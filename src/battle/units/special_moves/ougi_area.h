#pragma once

#include "engine/scene/component.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class EnemyUnit;
class Sprite;
class SpriteRenderer;

/// The pictures with which an area is drawn on the floor.
class OugiAreaSpriteReference final : public Component {
public:
    Ref<SpriteRenderer> Renderer;
    /// Repeated in tiles.
    Shared<Sprite> Rectangle;
    Shared<Sprite> Circle;
    FIELDS(Renderer, Rectangle, Circle)
};

/// The ground that a special move strikes. Each shape is a derived class.
class OugiAreaBase : public Component {
public:
    /// Adds the shape that the row names to `areaObject`, around the agent's node. Empty for the empty row.
    static Ref<OugiAreaBase> Create(const MasterData::SpecialSkill& special, Ref<Node> agent, Ref<Node> areaObject);

    /// In random order.
    std::vector<Ref<EnemyUnit>> GetTargetUnits() const;
    virtual bool Contains(Vector3 position) const = 0;

    /// Does nothing without a map.
    void Show();
    void Hide() { GetNode()->SetActive(false); }
    /// How clearly the outline shows, from 0 to 1.
    void SetStrength(float strength);

protected:
    virtual void SetupSprite(Vector2 mapSize) = 0;
    void DrawRectangle(Vector3 center, Vector2 size, float yaw = 0);
    void DrawCircle(Vector3 center, float radius);

    Ref<Node> _agent;
    float _range = 0;

private:
    void Draw(Shared<Sprite> picture, Vector3 center, Vector2 size, float yaw);

    Ref<OugiAreaSpriteReference> _spriteReference;
};

} // namespace Quor
