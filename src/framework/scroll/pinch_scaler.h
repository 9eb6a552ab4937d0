#pragma once

#include "engine/scene/component.h"

namespace Quor {
class Grid;
}

namespace Quor::Kestrel {

/// Pinch-to-zoom for a grid. A scale outside the resting limits springs back on release.
class PinchScaler final : public Component {
public:
    struct Range {
        float Min = 1;
        float Max = 1;
        RECORD(Min, Max)
    };

    /// These two show with the next `UpdateScaling`.
    void SetNewScale(float newScale) { _scale = Clamp(newScale, _rangeScale.Min, _rangeScale.Max); }
    void SetCenter(float x, float y) { _center = {x, y, 0}; }
    void UpdateScaling();

    /// For a wheel or a stick: call it each frame. The zoom changes by `axis` a second, and eases back once it rests.
    void ControlByAxis(float axis);

private:
    void Start() override;
    void Update() override;
    void Pinch(float fingerDistance);
    void EaseBack();

    Ref<Grid> _content;
    Ref<Node> _wrapper;
    float _scale = 1;
    /// The limits while pinching, and the range to come back to.
    Range _rangeScale;
    Range _rangeLimitedScale;
    float _tweenSecond = 0;
    FIELDS(_content, _wrapper, _scale, _rangeScale, _rangeLimitedScale, _tweenSecond)

    /// The content's position and cell size at zoom 1.
    Vector3 _center;
    Vector2 _defauldCellSize;
    /// During a pinch: the distance between the fingers that would give zoom 1.
    std::optional<float> _maxDistance;
    bool _isAxisHeld = false;
};

} // namespace Quor::Kestrel
