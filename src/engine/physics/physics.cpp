/*
 * Answers casts and overlap queries by narrowing down the colliders in the index. A cast asks for
 * those near the whole area it crosses, drops the ones its moving box misses, and sweeps the exact
 * shape against the rest. An overlap goes straight from the index to the exact test. Hits arrive
 * in the order of the index, so the callers themselves keep the nearest or sort by distance.
 */
#include "engine/physics/physics.h"

#include "engine/physics/collider_index.h"

#include <algorithm>

namespace Quor {
namespace {

using Entry = ColliderIndex::Entry;

/// Further than any map is wide, and near enough for single precision.
constexpr float LongestCast = 10'000;
/// So that rounding in the bounds does not lose a shape that is just touched.
constexpr float BoundsSlack = 1e-3F;

/// Whether a box that moves by `way` meets another, which is known to lie within the area that the move crosses.
bool MeetsOnTheWay(const Bounds& box, Vector3 way, const Bounds& other) {
    // The part of the move, from 0 to 1, during which the boxes overlap on every axis. Say a box
    // from 0 to 1 moves by 10 along x and z, and the other spans 5 to 6 in x and 0 to 1 in z. They
    // share x from 0.4 to 0.6 but z only until 0.1, so they miss.
    float first = 0;
    float last = 1;
    for (const auto axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        if (way.*axis != 0) {
            const float in = (other.Min.*axis - box.Max.*axis) / (way.*axis);
            const float out = (other.Max.*axis - box.Min.*axis) / (way.*axis);
            // Moving backwards along an axis swaps `in` and `out`, hence the min and max.
            first = std::max(first, std::min(in, out));
            last = std::min(last, std::max(in, out));
        }
    }
    return first <= last;
}

template <class Take>
void ForEachHit(const Shape& shape, Vector3 direction, float distance, LayerMask mask, StartOverlap startOverlap,
                Take take) {
    // Not `Normalized`: the step of a slow mover is tiny, and still must not lose its direction.
    const float length = direction.Length();
    direction = length > 0 ? direction / length : Vector3::Zero;
    // An infinite distance must be cut before the next line, where a zero component of the
    // direction times infinity would give NaN.
    distance = Clamp(distance, 0.0F, LongestCast);
    const Vector3 way = direction * distance;
    const Bounds start = shape.GetBounds().Expanded(BoundsSlack);
    ColliderIndex::Instance().ForEachNear(start.Union(start.Moved(way)), mask, [&](const Entry& entry) {
        if (!MeetsOnTheWay(start, way, entry.Box)) {
            return;
        }
        if (const auto impact = Sweep(shape, direction, distance, entry.Form, startOverlap)) {
            take(CastHit{entry.Source, impact->Distance, impact->Point, impact->Normal});
        }
    });
}

template <class Take>
void ForEachOverlap(const Shape& shape, LayerMask mask, Take take) {
    ColliderIndex::Instance().ForEachNear(shape.GetBounds(), mask, [&](const Entry& entry) {
        if (Touches(shape, entry.Form)) {
            take(entry.Source);
        }
    });
}

} // namespace

Ref<Node> CastHit::GetNode() const {
    return Collider ? Collider->GetNode() : nullptr;
}

CastHit Physics::Cast(const Shape& shape, Vector3 direction, float distance, LayerMask mask) {
    CastHit nearest;
    ForEachHit(shape, direction, distance, mask, StartOverlap::Skip, [&](const CastHit& hit) {
        if (!nearest || hit.Distance < nearest.Distance) {
            nearest = hit;
        }
    });
    return nearest;
}

CastHit Physics::Raycast(Vector3 origin, Vector3 direction, float distance, LayerMask mask) {
    return Cast(Shape::Point(origin), direction, distance, mask);
}

int Physics::CastAll(const Shape& shape, Vector3 direction, float distance, LayerMask mask, std::span<CastHit> hits) {
    std::size_t count = 0;
    ForEachHit(shape, direction, distance, mask, StartOverlap::Report, [&](const CastHit& hit) {
        const auto kept = hits.first(count);
        // Equal distances keep the order in which they were found. With three places holding 1, 4
        // and 6, a hit at 2 goes to index 1 and the 6 drops out; a hit at 7 gets index 3 and is
        // ignored.
        const auto place = std::ranges::upper_bound(kept, hit.Distance, {}, &CastHit::Distance) - kept.begin();
        if (place < std::ssize(hits)) {
            count = std::min(count + 1, hits.size());
            std::shift_right(hits.begin() + place, hits.begin() + count, 1);
            hits[place] = hit;
        }
    });
    return static_cast<int>(count);
}

int Physics::Overlap(const Shape& shape, LayerMask mask, std::span<Ref<Collider>> colliders) {
    int count = 0;
    ForEachOverlap(shape, mask, [&](Collider* collider) {
        // Once the span is full the rest are dropped, so which ones fit depends on the index and
        // not on nearness.
        if (count < std::ssize(colliders)) {
            colliders[count++] = collider;
        }
    });
    return count;
}

std::vector<Ref<Collider>> Physics::Overlap(const Shape& shape, LayerMask mask) {
    std::vector<Ref<Collider>> colliders;
    ForEachOverlap(shape, mask, [&](Collider* collider) { colliders.emplace_back(collider); });
    return colliders;
}

} // namespace Quor
