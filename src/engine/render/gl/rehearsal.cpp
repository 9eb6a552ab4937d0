/*
 * Runs small squares and meshes through the device's ordinary drawing methods, so that the driver
 * meets the combinations of program, sampler, blending and depth testing early. What appears on
 * the target does not matter, but its pixels are overwritten.
 */
#include "engine/render/gl/rehearsal.h"

#include "engine/render/draw_list.h"
#include "engine/render/pictures/texture.h"
#include "engine/render/world/mesh.h"

namespace Quor::Gl {
namespace {

constexpr int PictureSize = 4;

void AddSquare(DrawList& list, int size, float opacity, const std::shared_ptr<Texture>& picture) {
    const auto side = static_cast<float>(size);
    const Color color = Color::White.WithAlpha(opacity);
    list.AddWorldQuad({{{0, 0, 0}, {side, 0, 0}, {side, side, 0}, {0, side, 0}}}, {color, color, color, color},
                      {picture, Vector2::Zero, Vector2::One});
}

} // namespace

void Rehearse(Device& device, Target target) {
    const Vector2Int pictureSize{PictureSize, PictureSize};
    // Only such a picture is ever drawn without a filter, where its pixels match the target's.
    const auto rendered = std::make_shared<Texture>(pictureSize);
    rendered->SetOpaque(true);
    DrawList shapes;
    // Opacity varies the blending, size the sampler and grey the program. At size 4 the square
    // matches the picture pixel for pixel, while at 8 it is stretched and filtered. That makes 16
    // squares, half of them without a picture.
    for (const float opacity : {1.0F, 0.5F}) {
        for (const int size : {PictureSize, 2 * PictureSize}) {
            for (const bool grey : {false, true}) {
                shapes.state.grey = grey;
                AddSquare(shapes, size, opacity, rendered);
                AddSquare(shapes, size, opacity, nullptr);
            }
        }
    }
    const MeshBatch plain{&Mesh::For({}), nullptr, {MeshInstance()}};
    const MeshBatch textured{plain.mesh, std::make_shared<Texture>(Bitmap(pictureSize)), plain.instances};

    device.Bind(target);
    device.SetScene({}, {});
    // The same flag makes the meshes translucent and has the squares tested for depth.
    for (const bool alternative : {false, true}) {
        device.DrawMeshes(std::array{&plain, &textured}, alternative);
        device.DrawFlat(shapes, PixelsToClip(target.size), alternative);
    }
}

} // namespace Quor::Gl
