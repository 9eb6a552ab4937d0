/*
 * Builds the vertices and triangles of the basic shapes and keeps each finished mesh under its
 * recipe. Mesh::For asks Build for a shape on first use; Build squares off flat shapes, spins a
 * profile about the y axis for round ones, and has functions of their own for rounded boxes,
 * wedges and stars. They add vertices with outward normals first, since AddTriangle reads those
 * normals to choose the winding. Faceted may then split the result into separate triangles. Shapes
 * are centred on the origin and measure 1 across, and indices have 16 bits, which limits how many
 * vertices a mesh can hold.
 */
#include "engine/render/world/mesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

namespace Quor {
namespace {

constexpr float Half = 0.5F;
constexpr float QuarterTurn = Pi / 2;
// Compared with the squared length of a cross product, which is twice the triangle's area,
// squared: 1e-12 stands for a doubled area of 1e-6.
constexpr float SmallestArea = 1e-12F;

/// A point of the outline that is spun about the y axis: x is its distance from the axis.
struct ProfilePoint {
    Vector2 position;
    Vector2 normal;
};

using Profile = std::vector<ProfilePoint>;

// Undoes InSteps, up to its rounding.
float Proportion(const MeshRecipe& recipe, int index) {
    return recipe.proportions[index] / MeshRecipe::Steps;
}

// Both numbers become floats first, as whole-number division would give 0 for every step before
// the last. Steps must not be 0.
float Fraction(int step, int steps) {
    return static_cast<float>(step) / static_cast<float>(steps);
}

Vector3 FaceNormal(Vector3 a, Vector3 b, Vector3 c) {
    return Cross(b - a, c - a);
}

/// Winds the triangle the way its corners' normals face, and drops it if it has no area.
void AddTriangle(Mesh& mesh, std::size_t a, std::size_t b, std::size_t c) {
    const std::vector<MeshVertex>& vertices = mesh.vertices;
    const Vector3 normal = FaceNormal(vertices[a].position, vertices[b].position, vertices[c].position);
    // Grids rely on this: where a row shrinks to a point, or two rows lie in the same place, some
    // or all triangles of a cell are empty.
    if (normal.LengthSquared() < SmallestArea) {
        return;
    }
    // Callers may give the corners in either order, but their normals must already point outward.
    if (Dot(normal, vertices[a].normal + vertices[b].normal + vertices[c].normal) < 0) {
        std::swap(b, c);
    }
    for (const std::size_t index : {a, b, c}) {
        mesh.indices.push_back(static_cast<std::uint16_t>(index));
    }
}

/// Covers the vertices from `first` on, which lie in rows of `columns`, with triangles.
void JoinGrid(Mesh& mesh, std::size_t first, std::size_t columns) {
    // The vertices from first to the end of the mesh must be whole rows, so a grid has to be
    // joined before anything else is added. With 3 columns, the cell at 0 becomes triangles 0, 1,
    // 4 and 0, 4, 3.
    for (std::size_t row = first; row + columns < mesh.vertices.size(); row += columns) {
        for (std::size_t corner = row; corner + 1 < row + columns; ++corner) {
            AddTriangle(mesh, corner, corner + 1, corner + columns + 1);
            AddTriangle(mesh, corner, corner + columns + 1, corner + columns);
        }
    }
}

/// A flat convex face of a solid that holds the point `inside`.
void AddFace(Mesh& mesh, std::initializer_list<Vector3> corners, Vector3 inside) {
    const Vector3* points = corners.begin();
    Vector3 normal = FaceNormal(points[0], points[1], points[2]).Normalized();
    // Turns the normal away from the inside point, which must not lie in the plane of the face, or
    // there would be no side to choose.
    normal *= Sign(Dot(normal, points[0] - inside));
    const std::size_t first = mesh.vertices.size();
    for (const Vector3 corner : corners) {
        mesh.vertices.push_back({corner, normal, {corner.x + Half, Half - corner.z}});
    }
    // A fan from the first corner: four corners give 0, 1, 2 and 0, 2, 3. This is why the face
    // must be convex and its corners in order around the edge.
    for (std::size_t i = 2; i < corners.size(); ++i) {
        AddTriangle(mesh, first, first + i - 1, first + i);
    }
}

/// Part of an ellipse, between two angles above the horizontal.
void AddArc(Profile& profile, Vector2 centre, Vector2 radii, float from, float to, int steps) {
    for (int step = 0; step <= steps; ++step) {
        const float angle = Lerp(from, to, Fraction(step, steps));
        // An ellipse's normal is not its direction from the centre. Swapping the radii gives it
        // without a division: with radii 0.5 and 1 at 45 degrees, the point is off by (0.354,
        // 0.707) and the normal is (0.894, 0.447).
        const Vector2 direction{std::cos(angle), std::sin(angle)};
        profile.push_back({centre + Scale(direction, radii), Scale(direction, {radii.y, radii.x}).Normalized()});
    }
}

void AddLine(Profile& profile, Vector2 from, Vector2 to) {
    // The line's direction turned a quarter clockwise. Profiles therefore run from the bottom axis
    // outward, up and back in: from (0, -0.5) to (0.5, -0.5) the normal is (0, -1), out of the
    // base.
    const Vector2 normal = Vector2{to.y - from.y, from.x - to.x}.Normalized();
    profile.push_back({from, normal});
    profile.push_back({to, normal});
}

Profile ProfileOf(const MeshRecipe& recipe) {
    // Steps for a quarter of a circle, to match the fineness about the axis: 24 segments give 25 /
    // 4 = 6. Very few segments still give 1.
    const int quarter = std::max((recipe.segments + 1) / 4, 1);
    const float part = Proportion(recipe, 0);
    Profile profile;
    switch (recipe.primitive) {
    case Primitive::Dome:
        AddLine(profile, {0, -Half}, {Half, -Half});
        AddArc(profile, {0, -Half}, {Half, 1}, 0, QuarterTurn, quarter);
        break;
    case Primitive::Capsule:
        // The proportion is the height of each cap. At 0.25 the arcs are centred at y = -0.25 and
        // 0.25, and the grid joins the end of one to the start of the other, which makes the
        // straight wall.
        AddArc(profile, {0, part - Half}, {Half, part}, -QuarterTurn, 0, quarter);
        AddArc(profile, {0, Half - part}, {Half, part}, 0, QuarterTurn, quarter);
        break;
    case Primitive::Cylinder:
        // Each line brings its own copy of a shared corner, with its own normal, so the rims stay
        // sharp. The proportion is the top radius as a share of the bottom one; 0 makes a cone.
        AddLine(profile, {0, -Half}, {Half, -Half});
        AddLine(profile, {Half, -Half}, {part * Half, Half});
        AddLine(profile, {part * Half, Half}, {0, Half});
        break;
    case Primitive::Torus:
        // The proportion is the width of the tube: at 0.2 its middle is 0.4 from the axis and its
        // half width 0.1, so the outer edge stays at 0.5.
        AddArc(profile, {Half - part / 2, 0}, {part / 2, Half}, -Pi, Pi, std::max(recipe.segments / 2, 4));
        break;
    case Primitive::Disc:
        // Runs inward so that the normal points up. The proportion sets the size of the hole.
        AddLine(profile, {Half, 0}, {part * Half, 0});
        break;
    default:
        AddArc(profile, Vector2::Zero, {Half, Half}, -QuarterTurn, QuarterTurn, std::max(recipe.segments / 2, 2));
    }
    return profile;
}

Mesh Spun(const MeshRecipe& recipe) {
    Mesh mesh;
    for (const ProfilePoint& point : ProfileOf(recipe)) {
        // The last column repeats the first in place, because the picture's edge needs u = 0 on
        // one and u = 1 on the other. Hence the segments + 1 columns given to JoinGrid.
        for (int segment = 0; segment <= recipe.segments; ++segment) {
            const float turn = Fraction(segment, recipe.segments);
            const Vector3 outward{std::sin(turn * 2 * Pi), 0, -std::cos(turn * 2 * Pi)};
            const Vector3 position = (outward * point.position.x).WithY(point.position.y);
            const bool isFlat = recipe.primitive == Primitive::Disc;
            const Vector2 uv =
                isFlat ? Vector2{position.x + Half, Half - position.z} : Vector2{turn, Half - position.y};
            mesh.vertices.push_back({position, (outward * point.normal.x).WithY(point.normal.y), uv});
        }
    }
    JoinGrid(mesh, 0, recipe.segments + 1U);
    return mesh;
}

/// The two axes of a side of the box, as someone who looks at it sees them.
struct BoxSide {
    Vector3 normal;
    Vector3 right;
    Vector3 up;
};

constexpr BoxSide Top{Vector3::Up, Vector3::Right, Vector3::Forward};
constexpr BoxSide Near{Vector3::Back, Vector3::Right, Vector3::Up};
constexpr BoxSide Far{Vector3::Forward, Vector3::Left, Vector3::Up};
constexpr std::array BoxSides{Top,
                              Near,
                              Far,
                              BoxSide{Vector3::Down, Vector3::Right, Vector3::Back},
                              BoxSide{Vector3::Right, Vector3::Forward, Vector3::Up},
                              BoxSide{Vector3::Left, Vector3::Back, Vector3::Up}};

void AddSquare(Mesh& mesh, const BoxSide& side, float distance) {
    const std::size_t first = mesh.vertices.size();
    for (const float y : {-Half, Half}) {
        for (const float x : {-Half, Half}) {
            const Vector3 position = side.normal * distance + side.right * x + side.up * y;
            mesh.vertices.push_back({position, side.normal, {x + Half, Half - y}});
        }
    }
    JoinGrid(mesh, first, 2);
}

/// A sphere that is cut at its three middles and pulled apart.
Mesh RoundedBox(const MeshRecipe& recipe) {
    const int steps = std::max(recipe.segments / 6, 1);
    const Vector3 radii{Proportion(recipe, 0), Proportion(recipe, 1), Proportion(recipe, 2)};
    // The corner centres lie this far from the middle: a radius of 0.1 leaves 0.4, and 0.4 + 0.1
    // reaches the side at 0.5.
    const Vector3 core = Vector3::One * Half - radii;
    const Vector3 normalScale{1 / radii.x, 1 / radii.y, 1 / radii.z};
    // The signs of x and z for each quarter turn of longitude, in the order in which sine and
    // cosine take them. Another order would pull the quarters across each other.
    constexpr std::array Quadrants{Vector2{1, 1}, Vector2{1, -1}, Vector2{-1, -1}, Vector2{-1, 1}};
    Mesh mesh;
    // Adds one level of the box, four quarter arcs about their own corner centres. A coreShare of
    // 1 keeps the centres at the corners, 0 draws them in to the axis. The step between two
    // quarters has one direction but two centres, which makes the flat sides.
    const auto addRing = [&](float latitude, float side, float coreShare) {
        const std::size_t first = mesh.vertices.size();
        for (std::size_t quadrant = 0; quadrant < Quadrants.size(); ++quadrant) {
            const Vector3 centre =
                Scale(core, {Quadrants[quadrant].x * coreShare, side, Quadrants[quadrant].y * coreShare});
            for (int step = 0; step <= steps; ++step) {
                const float longitude = (static_cast<float>(quadrant) + Fraction(step, steps)) * QuarterTurn;
                const float level = std::cos(latitude);
                const Vector3 direction{std::sin(longitude) * level, std::sin(latitude), std::cos(longitude) * level};
                const Vector3 position = centre + Scale(direction, radii);
                mesh.vertices.push_back(
                    {position, Scale(direction, normalScale).Normalized(), {position.x + Half, Half - position.z}});
            }
        }
        // Closes the ring. With 4 steps a ring has 4 * 5 + 1 = 21 vertices, and all rings must
        // have as many for JoinGrid.
        mesh.vertices.push_back(mesh.vertices[first]);
    };
    // All of this ring lies at the middle of the bottom, so joining it to the next ring fills the
    // flat base. The last ring does the same for the top.
    addRing(-QuarterTurn, -1, 0);
    const std::size_t columns = mesh.vertices.size();
    for (int step = 0; step <= steps; ++step) {
        addRing((Fraction(step, steps) - 1) * QuarterTurn, -1, 1);
    }
    // Latitude 0 comes again with the upper centres, and the gap between the two equators becomes
    // the upright walls.
    for (int step = 0; step <= steps; ++step) {
        addRing(Fraction(step, steps) * QuarterTurn, 1, 1);
    }
    addRing(QuarterTurn, 1, 0);
    JoinGrid(mesh, 0, columns);
    return mesh;
}

/// A roof: its ridge runs along z.
Mesh Wedge() {
    constexpr Vector3 Left{-Half, -Half, 0};
    constexpr Vector3 Right{Half, -Half, 0};
    constexpr Vector3 Ridge{0, Half, 0};
    constexpr Vector3 Depth{0, 0, Half};
    Mesh mesh;
    for (const Vector3 end : {Depth, -Depth}) {
        AddFace(mesh, {Left + end, Right + end, Ridge + end}, Vector3::Zero);
    }
    // Draws each edge of the triangle out along z: the base, then the right and the left slope.
    for (const auto& [from, to] : {std::pair{Left, Right}, {Right, Ridge}, {Ridge, Left}}) {
        AddFace(mesh, {from - Depth, from + Depth, to + Depth, to - Depth}, Vector3::Zero);
    }
    return mesh;
}

/// Stands upright, and comes to a point at its front and back.
Mesh StarShape(const MeshRecipe& recipe) {
    // Tips and notches take turns, so 5 segments give 10 corners: even ones at 0.5, odd ones
    // nearer the middle by the proportion. The corner after the last is even too and falls on the
    // first, which closes the outline.
    const int cornerCount = recipe.segments * 2;
    const auto corner = [&](int index) {
        const float angle = Fraction(index, cornerCount) * 2 * Pi;
        return Vector3{std::sin(angle), std::cos(angle), 0} * Half * (index % 2 == 0 ? 1 : Proportion(recipe, 0));
    };
    Mesh mesh;
    for (int index = 0; index < cornerCount; ++index) {
        for (const float z : {-Half, Half}) {
            AddFace(mesh, {Vector3{0, 0, z}, corner(index), corner(index + 1)}, Vector3::Zero);
        }
    }
    return mesh;
}

// Gives each triangle three vertices of its own, so that no normal is shared and edges look hard.
// The vertex count grows to the index count, and that must fit 16 bits as well. Dividing by the
// length works because AddTriangle has dropped triangles without area.
Mesh Faceted(const Mesh& smooth) {
    Mesh mesh;
    for (std::size_t first = 0; first < smooth.indices.size(); first += 3) {
        const auto corner = [&](std::size_t i) { return smooth.vertices[smooth.indices[first + i]]; };
        const Vector3 normal = FaceNormal(corner(0).position, corner(1).position, corner(2).position);
        for (std::size_t i = 0; i < 3; ++i) {
            mesh.indices.push_back(static_cast<std::uint16_t>(mesh.vertices.size()));
            mesh.vertices.push_back({corner(i).position, normal / normal.Length(), corner(i).uv});
        }
    }
    return mesh;
}

Mesh Build(const MeshRecipe& recipe) {
    Mesh mesh;
    switch (recipe.primitive) {
    case Primitive::Box:
        if (recipe.segments > 0) {
            return RoundedBox(recipe);
        }
        for (const BoxSide& side : BoxSides) {
            AddSquare(mesh, side, Half);
        }
        return mesh;
    case Primitive::Plane:
        AddSquare(mesh, Top, 0);
        return mesh;
    case Primitive::Quad:
        // Two squares in one place face opposite ways. Far has its right turned round, so the
        // picture is not mirrored from behind.
        AddSquare(mesh, Near, 0);
        AddSquare(mesh, Far, 0);
        return mesh;
    case Primitive::Wedge:
        return Wedge();
    case Primitive::Star:
        return StarShape(recipe);
    default:
        return Spun(recipe);
    }
}

} // namespace

// Rounding to whole steps lets nearly equal fractions share one recipe, and so one mesh.
std::uint8_t MeshRecipe::InSteps(float fraction) {
    return static_cast<std::uint8_t>(RoundToInt(Clamp01(fraction) * Steps));
}

// The reference stays good while other meshes are added, since a std::map does not move its
// entries and none are removed here.
const Mesh& Mesh::For(const MeshRecipe& recipe) {
    static std::map<MeshRecipe, Mesh> meshes;
    const auto [entry, isNew] = meshes.try_emplace(recipe);
    if (isNew) {
        entry->second = recipe.faceted ? Faceted(Build(recipe)) : Build(recipe);
    }
    return entry->second;
}

} // namespace Quor
