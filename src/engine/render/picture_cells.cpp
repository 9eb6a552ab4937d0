/*
 * Divides the screen into square cells and folds the shapes that show in each into one number,
 * then compares these with the previous picture's and joins the differing cells into a few
 * rectangles. For each picture, call Begin, then Add for its shapes, then TakeChanges, which
 * leaves old numbers in _now for the next Begin to overwrite.
 */
#include "engine/render/picture_cells.h"

#include "engine/render/draw_list.h"
#include "engine/render/pictures/texture.h"

#include <algorithm>
#include <string_view>
#include <utility>

namespace Quor {
namespace {

constexpr int CellSide = 32;
/// In pixels. Drawing so many more costs less than drawing another area.
constexpr float CheapDetour = 4 * CellSide * CellSide;
// Not 0, which is what TakeChanges fills in for cells without a past: after Forget, even empty
// cells count as changed.
constexpr std::uint64_t EmptyCell = 1;
constexpr std::uint64_t Multiplier = 0x9E3779B97F4A7C15;

std::uint64_t FingerprintOf(std::span<const DrawVertex> corners, const Texture* texture) {
    const std::string_view bytes(reinterpret_cast<const char*>(corners.data()), corners.size_bytes());
    // The version tells apart pictures whose corners are the same but whose texture has changed.
    return std::hash<std::string_view>()(bytes) + Multiplier * (texture != nullptr ? texture->Version() : 0);
}

/// Joins it with others unless that takes in too many pixels besides.
void AddArea(std::vector<Rect>& areas, Rect area, float allowance) {
    const auto pixels = [](Rect rect) { return rect.width * rect.height; };
    const auto near = std::ranges::find_if(
        areas, [&](Rect each) -> bool { return pixels(each.Union(area)) <= pixels(each) + pixels(area) + allowance; });
    if (near == areas.end()) {
        areas.push_back(area);
        return;
    }
    // The larger area may now be worth joining with another, so it is taken out and added again.
    // Each round shortens the list by one, so this ends.
    area = near->Union(area);
    areas.erase(near);
    AddArea(areas, area, allowance);
}

} // namespace

void PictureCells::Begin(Rect screen) {
    _screen = screen;
    _columns = CeilToInt(screen.width / CellSide);
    _rows = CeilToInt(screen.height / CellSide);
    _now.assign(_columns * _rows, EmptyCell);
}

void PictureCells::Add(Rect area, std::span<const DrawVertex> corners, const Texture* texture,
                       std::span<const Rect> covers) {
    const std::uint64_t fingerprint = FingerprintOf(corners, texture);
    for (int row = FloorToInt(area.y / CellSide); row * CellSide < area.Max().y; ++row) {
        for (int column = FloorToInt(area.x / CellSide); column * CellSide < area.Max().x; ++column) {
            const Rect part = CellAt(column, row).Intersection(area);
            // A single cover has to hide the whole part. Where two hide it together, the shape
            // still counts, which costs at most a needless redraw.
            if (std::ranges::none_of(covers, [&](Rect cover) { return cover.Intersection(part) == part; })) {
                std::uint64_t& cell = _now[row * _columns + column];
                // Multiplying before adding makes the order matter, so two shapes that change
                // places change the cell.
                cell = cell * Multiplier + fingerprint;
            }
        }
    }
}

std::vector<Rect> PictureCells::TakeChanges() {
    _before.resize(_now.size());
    std::vector<Rect> cells;
    for (int row = 0; row < _rows; ++row) {
        for (int column = 0; column < _columns; ++column) {
            const int index = row * _columns + column;
            if (_now[index] != _before[index]) {
                AddArea(cells, CellAt(column, row).Intersection(_screen), 0);
            }
        }
    }
    std::swap(_now, _before);
    std::vector<Rect> changes;
    // The first pass joined cells without taking in a pixel more. This one accepts 4096 extra, so
    // two lone cells in a row are joined across a gap of up to four cells.
    for (const Rect area : cells) {
        AddArea(changes, area, CheapDetour);
    }
    return changes;
}

Rect PictureCells::CellAt(int column, int row) const {
    const Vector2 corner = ToVector2({column, row}) * CellSide;
    return {corner.x, corner.y, CellSide, CellSide};
}

} // namespace Quor
