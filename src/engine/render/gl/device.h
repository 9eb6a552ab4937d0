#pragma once

#include "engine/render/frame.h"
#include "engine/render/gl/resources.h"
#include "engine/render/pictures/sprite.h"
#include "engine/render/world/mesh_batch.h"

#include <map>
#include <memory>
#include <optional>
#include <span>

namespace Quor::Gl {

/// Where drawing goes. Its top row comes first, as in a bitmap. Framebuffer 0 is the window, which only takes copies.
struct Target {
    GLuint framebuffer = 0;
    Vector2Int size;

    static Target Of(const Surface& surface) { return {surface.framebuffer, surface.size}; }
    Rect Area() const { return Rect::FromMinMax(Vector2::Zero, ToVector2(size)); }
};

/// Everything that lives on the graphics card, and the few ways in which the engine draws.
class Device {
public:
    Device();

    /// Frees what belonged to textures that are gone, and starts counting anew.
    void BeginFrame();
    const FrameStatistics& Statistics() const { return _statistics; }
    bool IsSoftware() const { return _isSoftware; }
    /// Software copies pixels quickest into a window that has them in the same order.
    GLenum ScreenFormat() const { return _isSoftware ? GL_BGRA_EXT : GL_RGBA8; }

    Target TargetOf(const std::shared_ptr<Texture>& renderTarget);
    /// Whether a render target has a picture that the last frame did not show.
    bool IsIdle(const std::shared_ptr<Texture>& renderTarget) const;
    /// Somewhere to draw for the moment, which the next call may hand out again. One multisampled surface serves all
    /// sizes and is kept, because making it takes several frames' time.
    Target Scratch(Vector2Int size, bool multisampled);
    void Bind(Target target);
    /// Clears depth, and colour when one is given, in an area of the bound target.
    void Clear(std::optional<Color> color, Rect area);
    /// Covers the bound target with a picture that stands, and so is scaled only once.
    void DrawBackdrop(const Sprite& picture, bool isMultisampled);
    /// Stretches or resolves one target over another, which is left bound.
    void Copy(Target from, Target to);
    /// Resolves only the pixels in an area.
    void CopyPart(Target from, Target to, Rect area);
    /// Copies a target, unscaled, into the middle of the window.
    void CopyToWindow(Target from, Target window);
    Bitmap Read(Target target);
    /// Waits until everything has been drawn.
    void Finish() { glFinish(); }

    /// Ahead of the drawing, which an upload would have to wait for.
    void UploadPictures(const DrawList& list);
    void SetScene(const View& view, const Lighting& lighting);
    void DrawMeshes(std::span<const MeshBatch* const> batches, bool translucent);
    /// Whether the first run of shapes only copies a picture's opaque pixels, each to its own place.
    static bool BeginsWithCopy(const DrawList& list);
    /// Leaves the pixels outside `area` as they are.
    void DrawFlat(const DrawList& list, const Matrix& toClip, bool depthTested, std::optional<Rect> area = {});

private:
    /// The card's copy of a texture.
    struct StoredTexture {
        TextureName name;
        std::optional<Surface> surface;
        std::optional<Surface> backdrop;
        bool isUploaded = false;
        bool hasMipmaps = false;
        int idleFrames = 0;
    };

    /// The card's copy of a mesh.
    struct StoredMesh {
        VertexArray array;
        Buffer vertices;
        Buffer indices;
    };

    StoredTexture& BindTexture(const std::shared_ptr<Texture>& texture);
    void BindRepeatingTexture(const std::shared_ptr<Texture>& texture);
    void BindMesh(const Mesh& mesh);
    void Count(std::size_t indexCount);
    void StartClipping(Rect area);

    Program _plainFlatProgram;
    Program _texturedFlatProgram;
    Program _greyingFlatProgram;
    Program _plainMeshProgram;
    Program _texturedMeshProgram;
    VertexArray _flatArray;
    Buffer _flatVertices;
    Buffer _flatIndices;
    Buffer _instances;
    Sampler _clampingSampler;
    Sampler _repeatingSampler;
    Sampler _exactSampler;
    std::map<std::weak_ptr<Texture>, StoredTexture, std::owner_less<>> _textures;
    std::map<const Mesh*, StoredMesh> _meshes;
    std::optional<Surface> _plainScratch;
    std::optional<Surface> _multisampledScratch;
    Target _bound;
    FrameStatistics _statistics;
    bool _isSoftware = false;
    int _samples = 0;
};

} // namespace Quor::Gl
