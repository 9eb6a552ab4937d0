/*
 * Draws meshes and flat shapes with OpenGL ES and keeps on the card what that takes: textures,
 * meshes, programs and scratch surfaces. A frame starts with BeginFrame, and Bind then chooses the
 * target that clearing, clipping and backdrops read from `_bound`. Textures and meshes are
 * uploaded the first time something binds them, and later calls find them in the two maps.
 * DrawMeshes uses the view and light of the last SetScene, while DrawFlat gets its matrix with
 * each call. Drawing calls set the blending, depth and culling they need, but they count on the
 * scissor test being off when they begin.
 */
#include "engine/render/gl/device.h"

#include "engine/render/draw_list.h"
#include "engine/render/gl/shaders.h"
#include "engine/render/pictures/texture.h"
#include "engine/render/world/mesh.h"

#include <algorithm>
#include <cstddef>
#include <utility>

namespace Quor::Gl {
namespace {

// A mesh's position, normal and uv take locations 0 to 2, so the eight attributes of an instance
// take 3 to 10.
constexpr GLuint FirstInstanceAttribute = 3;

void Configure(GLuint sampler, GLint minification, GLint wrap) {
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, minification);
    // Magnification knows no mipmaps, so a mipmap filter for shrinking is paired with plain
    // GL_LINEAR here.
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, minification == GL_NEAREST ? GL_NEAREST : GL_LINEAR);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, wrap);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, wrap);
}

void Switch(GLenum capability, bool on) {
    (on ? glEnable : glDisable)(capability);
}

void SetUniform(const Program& program, const char* name, Vector3 value) {
    glUniform3f(program.Uniform(name), value.x, value.y, value.z);
}

void SetUniform(const Program& program, const char* name, Color value) {
    glUniform3f(program.Uniform(name), value.r, value.g, value.b);
}

void SetUniform(const Program& program, const char* name, const Matrix& value) {
    glUniformMatrix4fv(program.Uniform(name), 1, GL_FALSE, value.data());
}

bool IsSoftwareRasteriser() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return renderer.find("llvmpipe") != std::string_view::npos || renderer.find("softpipe") != std::string_view::npos;
}

/// How many samples smooth an edge.
GLint CountSamples() {
#ifdef __aarch64__
    // There, Mesa 22's software rasteriser crashes as soon as it takes samples.
    const std::string_view version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
    // With 0 samples, Surface makes an ordinary texture instead of a multisampled buffer.
    if (IsSoftwareRasteriser() && version.find("Mesa 22.") != std::string_view::npos) {
        return 0;
    }
#endif
    constexpr GLint Wanted = 4;
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    return std::min(Wanted, most);
}

/// A rectangle of a target's pixels.
struct PixelArea {
    Vector2Int corner;
    Vector2Int size;
};

/// The pixels of a target that an area touches, counted as OpenGL does: from the target's first row.
PixelArea PixelsOf(Rect area, Target target) {
    // Rounds outwards, so a pixel that is only partly covered counts too. The area's y grows
    // upwards while a target's first row is its top, hence the flip: in a target 100 high, y from
    // 10.5 to 20.2 becomes 10 to 21, which is 11 rows from row 79.
    const Vector2Int low{FloorToInt(area.x), FloorToInt(area.y)};
    const Vector2Int high{CeilToInt(area.Max().x), CeilToInt(area.Max().y)};
    return {{low.x, target.size.y - high.y}, high - low};
}

// Goes by the batch's indices, so vertices of other batches in the shared list have no say. A
// batch without indices gives false.
bool AnyVertex(const DrawList& list, const DrawBatch& batch, const auto& holds) {
    return std::ranges::any_of(std::span(list.Indices()).subspan(batch.firstIndex, batch.indexCount),
                               [&](std::uint32_t index) { return holds(list.Vertices()[index]); });
}

/// Such as a stage's picture, which then needs no filtering.
bool IsPixelForPixel(const DrawList& list, const DrawBatch& batch, Vector2Int textureSize) {
    constexpr float Tolerance = 0.25F;
    // Each vertex must lie where its uv falls when the picture is drawn unscaled from the target's
    // lower left corner. For a picture of 200 by 100, uv (0.5, 0.25) belongs at (100, 75), since v
    // runs down and y runs up.
    return !AnyVertex(list, batch, [&](const DrawVertex& vertex) {
        return Distance(vertex.position.XY(), Scale({vertex.uv.x, 1 - vertex.uv.y}, ToVector2(textureSize))) >
               Tolerance;
    });
}

bool IsOpaque(const DrawList& list, const DrawBatch& batch) {
    constexpr float WholePicture = 0.9999F;
    // Without a texture only the vertices' alpha decides. The core is compared by its area, with a
    // little room for rounding.
    const Rect core = batch.texture ? batch.texture->OpaqueCore() : Rect{0, 0, 1, 1};
    return core.width * core.height > WholePicture &&
           !AnyVertex(list, batch, [](const DrawVertex& vertex) { return vertex.color.a < UINT8_MAX; });
}

bool IsTinted(const DrawList& list, const DrawBatch& batch) {
    constexpr Pixel White{UINT8_MAX, UINT8_MAX, UINT8_MAX, UINT8_MAX};
    return AnyVertex(list, batch, [&](const DrawVertex& vertex) { return vertex.color != White || vertex.grey > 0; });
}

} // namespace

// Needs a current context, because the members create their OpenGL objects and ask for the
// renderer while they are initialised.
Device::Device()
    : _plainFlatProgram(Shaders::FlatVertex, Shaders::PlainFlatFragment),
      _texturedFlatProgram(Shaders::FlatVertex, Shaders::TexturedFlatFragment),
      _greyingFlatProgram(Shaders::FlatVertex, Shaders::GreyingFlatFragment),
      _plainMeshProgram(Shaders::MeshVertex, Shaders::PlainMeshFragment),
      _texturedMeshProgram(Shaders::MeshVertex, Shaders::TexturedMeshFragment), _isSoftware(IsSoftwareRasteriser()),
      _samples(CountSamples()) {
    Configure(_clampingSampler, GL_LINEAR, GL_CLAMP_TO_EDGE);
    Configure(_repeatingSampler, GL_LINEAR_MIPMAP_NEAREST, GL_REPEAT);
    Configure(_exactSampler, GL_NEAREST, GL_CLAMP_TO_EDGE);
    // The vertex array remembers which buffer each attribute reads, so both are bound before the
    // attributes are described. DrawFlat then only binds the array.
    glBindVertexArray(_flatArray);
    glBindBuffer(GL_ARRAY_BUFFER, _flatVertices);
    DescribeAttributes(0, sizeof(DrawVertex), 0,
                       {{3, offsetof(DrawVertex, position)},
                        {2, offsetof(DrawVertex, uv)},
                        {4, offsetof(DrawVertex, color), GL_UNSIGNED_BYTE},
                        {1, offsetof(DrawVertex, grey)}});
    // Colours are premultiplied by their alpha, so the source is added as it is. These four
    // settings are made once, and no other method here changes them.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthFunc(GL_LEQUAL);
    glFrontFace(GL_CCW);
    glDisable(GL_DITHER);
}

void Device::BeginFrame() {
    _statistics = {};
    // Ordering by owner keeps the key of a dead texture in its place, so it can still be found and
    // erased, and a new texture at the same address gets an entry of its own.
    std::erase_if(_textures, [](const auto& entry) { return entry.first.expired(); });
    for (auto& [texture, stored] : _textures) {
        ++stored.idleFrames;
    }
}

Target Device::TargetOf(const std::shared_ptr<Texture>& renderTarget) {
    std::optional<Surface>& surface = _textures[renderTarget].surface;
    // A changed size replaces the surface, and the new one starts out transparent. Being drawn to
    // does not reset the idle count; only BindTexture does that.
    if (const Vector2Int size = renderTarget->TakeNeededSize(); !surface || surface->size != size) {
        surface.emplace(size, 0);
    }
    return Target::Of(*surface);
}

bool Device::IsIdle(const std::shared_ptr<Texture>& renderTarget) const {
    const auto stored = _textures.find(renderTarget);
    // A texture bound in the last frame went from 0 to 1 in this BeginFrame, so 1 still counts as
    // shown and 2 means that a whole frame passed without it. One that has no entry yet is not
    // idle.
    return stored != _textures.end() && stored->second.idleFrames > 1;
}

Target Device::Scratch(Vector2Int size, bool multisampled) {
    std::optional<Surface>& surface = multisampled ? _multisampledScratch : _plainScratch;
    const Vector2Int present = surface ? surface->size : Vector2Int();
    // The plain one is exactly as large, because a stretched copy of a part would read past its edge.
    const Vector2Int wanted =
        multisampled ? Vector2Int{std::max(size.x, present.x), std::max(size.y, present.y)} : size;
    // The multisampled surface grows in each direction by itself and does not shrink: if it is 800
    // by 600 and 600 by 900 is wanted, it becomes 800 by 900. The returned target still has the
    // size asked for, so drawing uses only a corner.
    if (present != wanted) {
        surface.emplace(wanted, multisampled ? _samples : 0);
    }
    return {surface->framebuffer, size};
}

void Device::Bind(Target target) {
    // GL_FRAMEBUFFER sets both the reading and the drawing side, which Read relies on.
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glViewport(0, 0, target.size.x, target.size.y);
    _bound = target;
}

void Device::Clear(std::optional<Color> color, Rect area) {
    // The depth mask holds for glClear as well, and DrawFlat leaves it off.
    glDepthMask(GL_TRUE);
    if (color) {
        // Premultiplied, to match the blending.
        glClearColor(color->r * color->a, color->g * color->a, color->b * color->a, color->a);
    }
    // glClear ignores the viewport, so only the scissor keeps it inside the area.
    StartClipping(area);
    glClear(GL_DEPTH_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
    glDisable(GL_SCISSOR_TEST);
}

void Device::StartClipping(Rect area) {
    // The rows are flipped by the height of `_bound`, so the target must be bound first. Whoever
    // calls this turns the scissor test off again.
    const auto [corner, size] = PixelsOf(area, _bound);
    glScissor(corner.x, corner.y, size.x, size.y);
    glEnable(GL_SCISSOR_TEST);
}

void Device::DrawBackdrop(const Sprite& picture, bool isMultisampled) {
    const Target target = _bound;
    // This reference outlasts the BindTexture inside DrawFlat, since entries of a std::map do not
    // move.
    std::optional<Surface>& scaled = _textures[picture.GetTexture()].backdrop;
    if (!isMultisampled && scaled && scaled->size == target.size) {
        return Copy(Target::Of(*scaled), target);
    }
    const Rect area = target.Area();
    // The larger of the two ratios makes the picture cover the target, and what sticks out is cut
    // off. A picture of 100 by 50 on a target of 200 by 200 is scaled by 4 to 400 by 200, so
    // `reach` is (200, 100).
    const Vector2 reach = picture.size * std::max(area.width / picture.size.x, area.height / picture.size.y) / 2;
    DrawList list;
    list.AddSprite(Rect::FromMinMax(area.Center() - reach, area.Center() + reach), picture, Color::White);
    DrawFlat(list, PixelsToClip(target.size), false);
    if (!isMultisampled) { // Samples cannot be copied to.
        scaled.emplace(target.size, 0, ScreenFormat());
        Copy(target, Target::Of(*scaled));
        // Copy left the stored backdrop bound.
        Bind(target);
    }
}

void Device::Copy(Target from, Target to) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.framebuffer);
    // A blit obeys the scissor test, which is why Clear and DrawFlat switch it off when they are
    // done. A multisampled source needs a target of its own size, because OpenGL ES does not
    // resolve and stretch in one step.
    glBlitFramebuffer(0, 0, from.size.x, from.size.y, 0, 0, to.size.x, to.size.y, GL_COLOR_BUFFER_BIT,
                      from.size == to.size ? GL_NEAREST : GL_LINEAR);
    Bind(to);
}

void Device::CopyPart(Target from, Target to, Rect area) {
    // The rows are worked out from the height of `to`, so `from` must hold its picture in the same
    // rows. Resolving samples also demands the same rectangle on both sides.
    const auto [low, size] = PixelsOf(area, to);
    const Vector2Int high = low + size;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.framebuffer);
    glBlitFramebuffer(low.x, low.y, high.x, high.y, low.x, low.y, high.x, high.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    Bind(to);
}

void Device::CopyToWindow(Target from, Target window) {
    // Negative when the window is narrower, which cuts off both sides alike: a picture 1200 wide
    // in a window of 1000 starts at -100.
    const int left = (window.size.x - from.size.x) / 2;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, window.framebuffer);
    // The source rows run backwards because a window's first row is its lowest. `_bound` does not
    // learn of the window, so Bind has to come before any further drawing.
    glBlitFramebuffer(0, from.size.y, from.size.x, 0, left, 0, left + from.size.x, from.size.y, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
}

Bitmap Device::Read(Target target) {
    Bitmap picture(target.size);
    Bind(target);
    // The rows need no flipping, as a target has its top row first like the bitmap. The target
    // must not be multisampled, since glReadPixels refuses samples.
    glReadPixels(0, 0, target.size.x, target.size.y, GL_RGBA, GL_UNSIGNED_BYTE, &picture.At(0, 0));
    return picture;
}

void Device::UploadPictures(const DrawList& list) {
    for (const DrawBatch& batch : list.Batches()) {
        // A render target gets its pixels by drawing, so it has nothing to upload.
        if (batch.texture && !batch.texture->IsRenderTarget()) {
            BindTexture(batch.texture);
        }
    }
}

void Device::SetScene(const View& view, const Lighting& lighting) {
    // Uniforms belong to a program, so both get the whole scene, whichever of them a batch will
    // use.
    for (const Program* program : {&_plainMeshProgram, &_texturedMeshProgram}) {
        program->Use();
        SetUniform(*program, "toClip", view.WorldToClip());
        SetUniform(*program, "towardsEye", -view.eye.z);
        SetUniform(*program, "towardsSun", lighting.towardsSun.Normalized());
        SetUniform(*program, "sun", lighting.sun);
        SetUniform(*program, "sky", lighting.sky);
        SetUniform(*program, "horizon", lighting.horizon);
        SetUniform(*program, "ground", lighting.ground);
    }
}

void Device::DrawMeshes(std::span<const MeshBatch* const> batches, bool translucent) {
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    Switch(GL_BLEND, translucent);
    // Translucent meshes are hidden by what lies in front but write no depth, so they do not hide
    // one another. They blend in the order of `batches`.
    glDepthMask(!translucent);
    for (const MeshBatch* batch : batches) {
        (batch->texture ? _texturedMeshProgram : _plainMeshProgram).Use();
        if (batch->texture) {
            BindRepeatingTexture(batch->texture);
        }
        BindMesh(*batch->mesh);
        // All meshes read their instances from this one buffer, so each batch must be drawn before
        // the next is uploaded.
        Upload(GL_ARRAY_BUFFER, _instances, batch->instances, GL_STREAM_DRAW);
        glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(batch->mesh->indices.size()), GL_UNSIGNED_SHORT,
                                nullptr, static_cast<GLsizei>(batch->instances.size()));
        Count(batch->mesh->indices.size() * batch->instances.size());
    }
}

bool Device::BeginsWithCopy(const DrawList& list) {
    const auto isCopy = [&](const DrawBatch& batch) {
        return batch.texture && !IsTinted(list, batch) && IsOpaque(list, batch) &&
               IsPixelForPixel(list, batch, batch.texture->Size());
    };
    return !list.Batches().empty() && isCopy(list.Batches().front());
}

void Device::DrawFlat(const DrawList& list, const Matrix& toClip, bool depthTested, std::optional<Rect> area) {
    if (list.Batches().empty()) {
        return;
    }
    if (area) {
        StartClipping(*area);
    }
    Switch(GL_DEPTH_TEST, depthTested);
    // Shapes write no depth, so among themselves a later one covers an earlier one, even when they
    // are tested against the meshes.
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    for (const Program* program : {&_plainFlatProgram, &_texturedFlatProgram, &_greyingFlatProgram}) {
        program->Use();
        SetUniform(*program, "toClip", toClip);
    }
    glBindVertexArray(_flatArray);
    Upload(GL_ARRAY_BUFFER, _flatVertices, list.Vertices(), GL_STREAM_DRAW);
    // The binding of an index buffer is part of the vertex array, so `_flatArray` has to be bound
    // by now.
    Upload(GL_ELEMENT_ARRAY_BUFFER, _flatIndices, list.Indices(), GL_STREAM_DRAW);
    for (const DrawBatch& batch : list.Batches()) {
        const bool hasGrey = AnyVertex(list, batch, [](const DrawVertex& vertex) { return vertex.grey > 0; });
        (!batch.texture ? _plainFlatProgram : hasGrey ? _greyingFlatProgram : _texturedFlatProgram).Use();
        // At full alpha blending would give the source colour anyway, so it can be left off.
        Switch(GL_BLEND, !IsOpaque(list, batch));
        if (batch.texture) {
            const std::optional<Surface>& surface = BindTexture(batch.texture).surface;
            // Only render targets have a surface, so ordinary pictures are filtered even at their
            // own size.
            glBindSampler(0, surface && IsPixelForPixel(list, batch, surface->size) ? _exactSampler : _clampingSampler);
        }
        // With an index buffer bound, the pointer is an offset in bytes: first index 6 means 24.
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstIndex * sizeof(std::uint32_t)));
        Count(batch.indexCount);
    }
    glDisable(GL_SCISSOR_TEST);
}

Device::StoredTexture& Device::BindTexture(const std::shared_ptr<Texture>& texture) {
    StoredTexture& stored = _textures[texture];
    stored.idleFrames = 0;
    const Vector2Int size = texture->Size();
    if (texture->IsRenderTarget()) {
        // A render target that is shown before it was drawn to appears transparent.
        if (!stored.surface) {
            stored.surface.emplace(size, 0);
        }
        glBindTexture(GL_TEXTURE_2D, stored.surface->color);
        return stored;
    }
    glBindTexture(GL_TEXTURE_2D, stored.name);
    // The whole picture goes up once, and its pixels are released afterwards. Later changes arrive
    // as patches, which must follow this upload because they overwrite parts of it.
    if (!std::exchange(stored.isUploaded, true)) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.x, size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     texture->Pixels().Data());
        texture->ReleasePixels();
    }
    for (const auto& [corner, pixels] : texture->TakePatches()) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, pixels.Size().x, pixels.Size().y, GL_RGBA,
                        GL_UNSIGNED_BYTE, pixels.Data());
    }
    return stored;
}

void Device::BindRepeatingTexture(const std::shared_ptr<Texture>& texture) {
    StoredTexture& stored = BindTexture(texture);
    // The repeating sampler shrinks through mipmaps, and a texture that lacks them would sample as
    // black. They are generated for the texture that BindTexture has just bound.
    if (!stored.hasMipmaps) {
        glGenerateMipmap(GL_TEXTURE_2D);
        stored.hasMipmaps = true;
    }
    glBindSampler(0, _repeatingSampler);
}

void Device::BindMesh(const Mesh& mesh) {
    // Meshes are found by address and uploaded once, so a mesh must stay in place and unchanged
    // for as long as the device uses it.
    const auto [entry, isNew] = _meshes.try_emplace(&mesh);
    const StoredMesh& stored = entry->second;
    glBindVertexArray(stored.array);
    if (!isNew) {
        return;
    }
    Upload(GL_ELEMENT_ARRAY_BUFFER, stored.indices, mesh.indices, GL_STATIC_DRAW);
    Upload(GL_ARRAY_BUFFER, stored.vertices, mesh.vertices, GL_STATIC_DRAW);
    DescribeAttributes(
        0, sizeof(MeshVertex), 0,
        {{3, offsetof(MeshVertex, position)}, {3, offsetof(MeshVertex, normal)}, {2, offsetof(MeshVertex, uv)}});
    // Attributes read the buffer that is bound when they are described, so those below come from
    // `_instances`. Their divisor of 1 moves them on once per instance.
    glBindBuffer(GL_ARRAY_BUFFER, _instances);
    DescribeAttributes(FirstInstanceAttribute, sizeof(MeshInstance), 1,
                       {{3, offsetof(MeshInstance, basis.x)},
                        {3, offsetof(MeshInstance, basis.y)},
                        {3, offsetof(MeshInstance, basis.z)},
                        {3, offsetof(MeshInstance, basis.origin)},
                        {4, offsetof(MeshInstance, color)},
                        {3, offsetof(MeshInstance, emission)},
                        {3, offsetof(MeshInstance, unlit)},
                        {4, offsetof(MeshInstance, textureArea)}});
}

void Device::Count(std::size_t indexCount) {
    ++_statistics.drawCalls;
    // A mesh of 36 indices with 10 instances counts as one call and 120 triangles.
    _statistics.triangles += static_cast<int>(indexCount / 3);
}

} // namespace Quor::Gl
