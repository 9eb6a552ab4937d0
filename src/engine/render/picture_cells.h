#pragma once

#include "engine/math/rect.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Quor {

struct DrawVertex;
class Texture;

/// Finds where a picture differs from the one before it, by a fingerprint of all that shows in each of its cells.
class PictureCells {
public:
    void Begin(Rect screen);
    /// Adds a shape, which shows in `area` except behind the covers. Always call it from front to back.
    void Add(Rect area, std::span<const DrawVertex> corners, const Texture* texture, std::span<const Rect> covers);
    /// The parts of the screen that have to be drawn anew.
    std::vector<Rect> TakeChanges();
    /// For when something else has been drawn there.
    void Forget() { _before.clear(); }

private:
    Rect CellAt(int column, int row) const;

    Rect _screen;
    int _columns = 0;
    int _rows = 0;
    std::vector<std::uint64_t> _now;
    std::vector<std::uint64_t> _before;
};

} // namespace Quor
