#pragma once

#include "engine/engine.h"

namespace Quor {

/// Where a text box lies, in its parent's space.
struct ComicPlacement {
    Vector2 Position;
    float RotationZ = 0;
    Vector2 Size{100, 100};
    float FontSize = 20;
    RECORD(Position, RotationZ, Size, FontSize)
};

/// How one language writes a box, and its placement for either direction.
struct ComitTransformParameter {
    std::string Language;
    bool IsVertical = true;
    ComicPlacement Vertical;
    ComicPlacement Side;
    RECORD(Language, IsVertical, Vertical, Side)

    ComicPlacement& Placement() { return IsVertical ? Vertical : Side; }
};

/// Places the text on its node for each language. One that has no placement takes the node's as it finds it.
class ComicTransformSettings final : public Component {
public:
    /// Good until the next look-up of another language.
    ComitTransformParameter& GetComitTransformParameter(const std::string& language);
    ComitTransformParameter& GetCurrentComitTransformParameter();
    bool IsExitComitTransformParameter(const std::string& language) const;

    /// Applies the placement of the player's language.
    void ChangeAxis();
    /// For authors: keeps the node's present placement as that of the player's language.
    void UpdateComitTransformParameterList();

private:
    ComicPlacement PresentPlacement() const;

    std::vector<ComitTransformParameter> _parameters;
    FIELDS(_parameters)
};

} // namespace Quor
