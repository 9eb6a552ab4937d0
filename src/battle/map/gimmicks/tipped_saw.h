#pragma once

#include "engine/async/task.h"
#include "engine/scene/component.h"

namespace Quor {

/// One cell of a saw's rail.
class TippedSawTable final : public Component {
public:
    enum class TableType { Start, End, Etc };

    void SetParameter(Vector2Int index, int spin);
    /// Puts a saw on the rail, if it starts here.
    Task<> Initialize();

    TableType Type = TableType::Etc;
    /// Column and row.
    Vector2Int Index;

private:
    FIELDS(Type)

    int _spin = 0;
};

/// A blade that runs to and fro between the ends of its rail.
class TippedSaw final : public Component {
public:
    /// `spin` is the yaw in which the rail leaves the start.
    void Initialize(Vector2Int index, int spin);

private:
    void Update() override;
    std::optional<Vector2Int> MoveDirection() const;
    Vector2Int SearchRoot(Vector2Int start) const;

    Ref<Node> _tippedSawModel;
    FIELDS(_tippedSawModel)

    float _timer = 0;
    /// Cells a second.
    float _speed = 3;
    int _spin = 0;
    Vector3 _startPosition;
    Vector3 _endPosition;
};

} // namespace Quor
