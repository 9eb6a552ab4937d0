/*
 * Keeps boxes in groups of four, one vector per side, so that an overlap scan compares four at a
 * time. Boxes are added first and then set by index. Removal moves the last box into the gap, so a
 * caller that remembers indices must follow that move. Unused lanes hold an inverted infinite box,
 * which lets a scan run over whole groups without looking at the count.
 */
#pragma once

#include "engine/math/bounds.h"

#include <limits>
#include <vector>

namespace Quor {

/// Boxes by index, packed so that a scan tests four at once.
class BoundsList {
public:
    /// It overlaps nothing until it is set.
    void Add() {
        // The count before adding decides: the fifth box finds 4 and opens a second group.
        if (_count++ % LaneCount == 0) {
            _groups.emplace_back();
        }
    }

    void Set(std::size_t index, const Bounds& box) {
        Group& group = _groups[index / LaneCount];
        const std::size_t lane = index % LaneCount;
        group.MinX[lane] = box.Min.x;
        group.MinY[lane] = box.Min.y;
        group.MinZ[lane] = box.Min.z;
        group.MaxX[lane] = box.Max.x;
        group.MaxY[lane] = box.Max.y;
        group.MaxZ[lane] = box.Max.z;
    }

    /// Puts the last box in its place.
    void Remove(std::size_t index) {
        const std::size_t last = --_count;
        Set(index, Get(last));
        // Clearing comes after the copy, so removing the last box itself also leaves its lane
        // empty.
        Set(last, Nowhere);
        // With five boxes `last` is 4, the only box in the second group, so that group goes.
        if (last % LaneCount == 0) {
            _groups.pop_back();
        }
    }

    /// Calls `visit(index)`, in order.
    template <class Visit>
    void ForEachOverlapping(const Bounds& box, Visit visit) const {
        for (std::size_t i = 0; i < _groups.size(); ++i) {
            const Group& group = _groups[i];
            // Sides that just touch count as overlapping. A comparison sets all bits of a lane or
            // none, so the results combine with `&`.
            const auto overlaps = (group.MinX <= box.Max.x) & (group.MaxX >= box.Min.x) & (group.MinZ <= box.Max.z) &
                                  (group.MaxZ >= box.Min.z) & (group.MinY <= box.Max.y) & (group.MaxY >= box.Min.y);
            if (__builtin_reduce_or(overlaps) == 0) {
                continue;
            }
            for (std::size_t lane = 0; lane < LaneCount; ++lane) {
                if (overlaps[lane]) {
                    visit(i * LaneCount + lane);
                }
            }
        }
    }

private:
    static constexpr std::size_t LaneCount = 4;
    static constexpr float Infinity = std::numeric_limits<float>::infinity();
    static constexpr Bounds Nowhere{Vector3::One * Infinity, Vector3::One * -Infinity};

    /// One side of four boxes.
    using Lanes = float __attribute__((vector_size(LaneCount * sizeof(float))));

    struct Group {
        // The other sides are derived from this one, so it must stay first.
        Lanes MinX = Lanes{} + Infinity;
        Lanes MinY = MinX;
        Lanes MinZ = MinX;
        Lanes MaxX = -MinX;
        Lanes MaxY = MaxX;
        Lanes MaxZ = MaxX;
    };

    Bounds Get(std::size_t index) const {
        const Group& group = _groups[index / LaneCount];
        const std::size_t lane = index % LaneCount;
        return {{group.MinX[lane], group.MinY[lane], group.MinZ[lane]},
                {group.MaxX[lane], group.MaxY[lane], group.MaxZ[lane]}};
    }

    std::vector<Group> _groups;
    std::size_t _count = 0;
};

} // namespace Quor
