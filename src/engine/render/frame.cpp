/*
 * Draws each frame into an off-screen surface and copies that to the window. The overlay interface
 * is painted into its list first, because what it hides or shows decides which cameras need to
 * draw. The remaining cameras' worlds and canvases are then gathered, drawn in camera order, and
 * covered by the overlay. When no camera draws to the screen, `PictureCells` tracks what the
 * surface still shows, so that only changed areas are redrawn; other drawing on the surface has to
 * be followed or preceded by `_shown.Forget()`. One `FramePainter`, made on first use, holds the
 * state between frames.
 */
#include "engine/render/frame.h"

#include "base/log.h"
#include "engine/loop/time.h"
#include "engine/render/gl/device.h"
#include "engine/render/gl/headless_context.h"
#include "engine/render/gl/rehearsal.h"
#include "engine/render/picture_cells.h"
#include "engine/render/pictures/atlas.h"
#include "engine/render/screen.h"
#include "engine/render/smoothing_budget.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/renderer.h"
#include "engine/render/world/sun.h"
#include "engine/render/world/world_canvas.h"
#include "engine/scene/lookup.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <tuple>

namespace Quor {
namespace {

constexpr Color BarColor{0.03F, 0.04F, 0.11F};

// Built on first use, so an interface painter can be set before there is a graphics context or a
// `FramePainter`.
InterfacePainter& Painter() {
    static InterfacePainter painter;
    return painter;
}

template <class T>
std::vector<T*> FindEnabled() {
    std::vector<T*> enabled;
    for (const Ref<T>& component : FindComponents<T>()) {
        if (component->IsActiveAndEnabled()) {
            enabled.push_back(component.Get());
        }
    }
    return enabled;
}

std::vector<Camera*> CamerasInOrder() {
    std::vector<Camera*> cameras = FindEnabled<Camera>();
    // `false` sorts first, so cameras with a target draw before those that draw to the screen and
    // may show the result. The id settles ties, since `std::sort` need not keep equal ones in
    // order.
    std::sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
        return std::tuple(!a->Target, a->Depth, a->InstanceId()) < std::tuple(!b->Target, b->Depth, b->InstanceId());
    });
    return cameras;
}

Vector2Int Scaled(Vector2Int size, float scale) {
    const Vector2 scaled = Max(ToVector2(size) * scale, Vector2::One);
    return {RoundToInt(scaled.x), RoundToInt(scaled.y)};
}

/// The corners of a box around each instance.
void AddCorners(const MeshBatch& batch, std::vector<Vector3>& points) {
    // The box is centred on the mesh's own origin: x from -1 to 3 gives a reach of 3 and a box
    // from -3 to 3. It may be larger than needed, but one pass over the vertices serves all
    // instances.
    Vector3 reach;
    for (const MeshVertex& vertex : batch.mesh->vertices) {
        const Vector3 at = vertex.position;
        reach = {std::max(reach.x, std::abs(at.x)), std::max(reach.y, std::abs(at.y)),
                 std::max(reach.z, std::abs(at.z))};
    }
    for (const MeshInstance& instance : batch.instances) {
        for (const float x : {-reach.x, reach.x}) {
            for (const float y : {-reach.y, reach.y}) {
                points.push_back(instance.basis.Point({x, y, -reach.z}));
                points.push_back(instance.basis.Point({x, y, reach.z}));
            }
        }
    }
}

/// The pixels of a target that the canvas may touch.
Rect DrawnArea(WorldCanvas& canvas, Gl::Target target) {
    std::vector<Vector3> points;
    for (const bool translucent : {false, true}) {
        for (const MeshBatch* batch : canvas.Meshes(translucent)) {
            AddCorners(*batch, points);
        }
    }
    for (const FlatPass pass : {FlatPass::Ground, FlatPass::Air, FlatPass::OnTop}) {
        std::ranges::transform(canvas.Flat(pass).Vertices(), std::back_inserter(points), &DrawVertex::position);
    }
    const View& view = canvas.GetView();
    const Rect whole = target.Area();
    const Vector2 toTarget{whole.width / view.pixels.x, whole.height / view.pixels.y};
    // Starts inside out, so that the first point sets both ends.
    Vector2 low = whole.Max();
    Vector2 high = whole.Min();
    for (const Vector3 point : points) {
        // A point in front of the near plane has no usable place on the screen, so the whole
        // target is taken.
        if (view.Depth(point) < view.nearPlane) {
            return whole;
        }
        const Vector2 pixel = Scale(view.ToScreen(point).XY(), toTarget);
        low = Min(low, pixel);
        high = Max(high, pixel);
    }
    return Rect::FromMinMax(low, high).Expanded(1).Intersection(whole);
}

/// Draws frames: each camera's world and then its canvases, and at last the overlay canvases.
class FramePainter {
public:
    FramePainter() {
        // The first character to show would wait for it.
        _device.Scratch(Screen::Size(), true);
    }

    void DrawInWindow(Gl::Target window) {
        // Ahead of the clock, so that a rehearsal does not count as drawing time.
        Rehearse();
        const auto start = std::chrono::steady_clock::now();
        const Gl::Target picture = DrawOffScreen();
        if (picture.size != window.size) {
            _device.Bind(window);
            _device.Clear(BarColor, window.Area());
        }
        _device.CopyToWindow(picture, window);
        // `Finish` waits for the drawing, so that the clock covers all of it. The time is recorded
        // as a share of a frame: 0.01 seconds at 60 frames per second is 0.6.
        if (_device.IsSoftware()) {
            _device.Finish();
            const std::chrono::duration<double> spent = std::chrono::steady_clock::now() - start;
            _smoothing.Record(spent.count() * Time::FrameRate());
        }
    }

    // Does not advance `_framesInWindow`, so captures leave the order of rehearsals alone.
    Bitmap Capture() { return _device.Read(DrawOffScreen()); }

    const FrameStatistics& Statistics() const { return _device.Statistics(); }

private:
    /// What one camera and its canvases show, and where it goes.
    struct Picture {
        const Camera* camera = nullptr;
        Gl::Target target;
        WorldCanvas world;
        DrawList interface;
    };

    /// A flat renderer and its place in the painting order.
    struct SortedRenderer {
        int order = 0;
        float nearness = 0;
        int serial = 0;
        Renderer* renderer = nullptr;
    };

    /// Takes the frames after the first, so that a picture stands while the driver compiles.
    void Rehearse() {
        // The first frame, number 0, has no rehearsal and creates the `_offScreen` that the next
        // one needs. After it, each frame takes one kind of target: the surface, the smoothed
        // scratch, the plain scratch.
        switch (_framesInWindow++) {
        case 1:
            // The rehearsal draws over the surface, so nothing on it can be kept.
            _shown.Forget();
            return Gl::Rehearse(_device, Gl::Target::Of(*_offScreen));
        case 2:
            return Gl::Rehearse(_device, _device.Scratch(Screen::Size(), true));
        case 3:
            return Gl::Rehearse(_device, _device.Scratch(Screen::Size(), false));
        default:
            return;
        }
    }

    Gl::Target DrawOffScreen() {
        if (!_offScreen || _offScreen->size != Screen::Size()) {
            _offScreen.emplace(Screen::Size(), 0, _device.ScreenFormat());
            _shown.Forget();
        }
        Draw(Gl::Target::Of(*_offScreen));
        return Gl::Target::Of(*_offScreen);
    }

    void Draw(Gl::Target screen) {
        _device.BeginFrame();
        Atlas::Instance().CompactIfCrowded();
        // Only the number of the last frame's renderers is read, since their pointers may be stale
        // by now.
        const std::size_t renderersBefore = std::exchange(_renderers, FindEnabled<Renderer>()).size();
        Tint::ApplyAll(_renderers);
        std::vector<Camera*> cameras = CamerasInOrder();
        NoteNewPictures(cameras);
        // Asked before any camera is dropped: a world that is merely hidden still counts as one
        // behind the interface.
        const bool isInterfaceAlone =
            std::ranges::none_of(cameras, [](const Camera* camera) { return !camera->Target; });
        const bool isScreenCovered = PaintInterface(_overlay, nullptr, screen, isInterfaceAlone ? &_shown : nullptr);
        // The first drawing of anything is slow, and best done while a fade hides it.
        const bool skipsWorld = isScreenCovered && _renderers.size() <= renderersBefore;
        std::erase_if(cameras, [&](const Camera* camera) {
            return camera->Target ? !IsShown(camera->Target->GetTexture()) : skipsWorld;
        });
        const Camera* stage = isInterfaceAlone ? TakeStage(cameras) : nullptr;
        // All is gathered before any is drawn, because an upload to the atlas waits for the drawing ahead of it.
        _pictures.resize(cameras.size());
        for (std::size_t i = 0; i < cameras.size(); ++i) {
            const bool isOnScreen = !cameras[i]->Target || cameras[i] == stage;
            Gather(_pictures[i], *cameras[i], isOnScreen ? screen : _device.TargetOf(cameras[i]->Target->GetTexture()));
        }
        const auto paintsScreen = [](const Camera* camera) {
            return !camera->Target && camera->Clear == CameraClear::Color;
        };
        const bool isWorldBehind = !isInterfaceAlone || stage != nullptr;
        if (isWorldBehind) {
            _shown.Forget();
            // Without a camera that fills the screen, the last frame would show through.
            if (stage == nullptr && std::none_of(cameras.begin(), cameras.end(), paintsScreen)) {
                _device.Bind(screen);
                _device.Clear(Color::Black, screen.Area());
            }
        }
        for (Picture& picture : _pictures) {
            DrawWorld(picture);
            DrawInterface(picture.interface, picture.target, picture.target.Area());
        }
        // With a world behind it, the overlay is drawn everywhere. Otherwise, if nothing has
        // changed, nothing is drawn and the surface keeps the last frame's pixels.
        for (const Rect area : isWorldBehind ? std::vector{screen.Area()} : _shown.TakeChanges()) {
            DrawInterface(_overlay, screen, area);
        }
    }

    // Has to run before `PaintInterface`, whose `RemoveHidden` asks textures which part of them is
    // opaque. A camera that does not clear with a colour draws over what is there, so it leaves
    // that mark alone.
    static void NoteNewPictures(const std::vector<Camera*>& cameras) {
        for (const Camera* camera : cameras) {
            if (!camera->Target) {
                continue;
            }
            camera->Target->GetTexture()->RenewVersion();
            if (camera->Clear == CameraClear::Color) {
                camera->Target->GetTexture()->SetOpaque(camera->Background.a >= 1);
            }
        }
    }

    /// What the world and the cameras' canvases show is known only from the frame before.
    bool IsShown(const std::shared_ptr<Texture>& target) const {
        // The overlay is already painted, so a picture that it shows for the first time is drawn
        // in this very frame.
        return target->IsNeeded() &&
               (!_device.IsIdle(target) || std::ranges::count(_overlay.Batches(), target, &DrawBatch::texture) > 0);
    }

    /// The camera whose picture the interface would only copy to the screen, behind all else. It can as well draw
    /// there.
    const Camera* TakeStage(const std::vector<Camera*>& cameras) {
        const std::vector<DrawBatch>& batches = _overlay.Batches();
        // A copy would scale a picture of another size, so drawing straight to the screen would
        // not give the same result.
        if (!Gl::Device::BeginsWithCopy(_overlay) || batches.front().texture->Size() != Screen::Size()) {
            return nullptr;
        }
        const auto paintsIt = [&](const Camera* camera) {
            return camera->Target && camera->Target->GetTexture() == batches.front().texture;
        };
        // With several cameras on one texture, or a second use of it in the overlay, the texture
        // itself is still needed.
        if (std::ranges::count_if(cameras, paintsIt) != 1 ||
            std::ranges::count(batches, batches.front().texture, &DrawBatch::texture) > 1) {
            return nullptr;
        }
        // Looked up before the batch goes, because `paintsIt` reads the front batch.
        const Camera* stage = *std::ranges::find_if(cameras, paintsIt);
        // The texture is not drawn this frame, so its copy would cover the stage with an old
        // picture.
        _overlay.RemoveFirstBatch();
        return stage;
    }

    void Gather(Picture& picture, const Camera& camera, Gl::Target target) {
        picture.camera = &camera;
        picture.target = target;
        CollectWorld(picture.world, camera, picture.target);
        for (const FlatPass pass : {FlatPass::Ground, FlatPass::Air, FlatPass::OnTop}) {
            _device.UploadPictures(picture.world.Flat(pass));
        }
        PaintInterface(picture.interface, &camera, picture.target);
    }

    void DrawWorld(Picture& picture) {
        const Camera& camera = *picture.camera;
        const Gl::Target target = picture.target;
        const bool startsPicture = camera.Clear == CameraClear::Color;
        if (!startsPicture && picture.world.IsEmpty()) {
            return;
        }
        // Only a camera that starts a picture can draw it elsewhere first, to scale it or to smooth its edges.
        const bool mayDetour = startsPicture && !picture.world.IsEmpty();
        // On a screen of 1920 by 1080 at scale 0.5, the world is drawn at 960 by 540, resolved at
        // that size if smoothed, and then stretched. A camera with a target keeps the target's
        // size, even as the stage.
        const Vector2Int size = mayDetour && !camera.Target ? Scaled(target.size, Screen::RenderScale()) : target.size;
        const bool isSmoothed = mayDetour && _smoothing.AllowsSmoothing();
        const bool detours = isSmoothed || size != target.size;
        Gl::Target drawn = detours ? _device.Scratch(size, isSmoothed) : target;
        // A figure leaves most of its picture empty, where clearing and resolving would cost more than drawing it.
        const bool isOnScreen = target.framebuffer == _offScreen->framebuffer;
        const bool isSparse = detours && !isOnScreen && !camera.Backdrop;
        const Rect area = isSparse ? DrawnArea(picture.world, drawn) : drawn.Area();
        _device.Bind(drawn);
        if (camera.Backdrop) {
            _device.DrawBackdrop(*camera.Backdrop, isSmoothed);
        }
        // No colour is passed where a backdrop or an earlier camera's picture has to stay.
        _device.Clear(startsPicture && !camera.Backdrop ? std::optional(camera.Background) : std::nullopt, area);
        SubmitWorld(picture.world, camera);
        // Samples resolve only at their own size, and not into the screen, whose pixel format may differ.
        if (isSmoothed && (size != target.size || isOnScreen)) {
            const Gl::Target resolved = _device.Scratch(size, false);
            // The exchange hands over the smoothed picture as the source and leaves `drawn` at the
            // resolved one for the copy below.
            _device.Copy(std::exchange(drawn, resolved), resolved);
        }
        if (detours && !isOnScreen) {
            _device.Bind(target);
            // Only `area` is copied, so the background around it is filled in here. Both sides
            // have the same size, as only cameras without a target are scaled, and `area` fits
            // either.
            _device.Clear(camera.Background, target.Area());
            _device.CopyPart(drawn, target, area);
        } else if (detours) {
            _device.Copy(drawn, target);
        }
    }

    void CollectWorld(WorldCanvas& world, const Camera& camera, Gl::Target target) {
        View view = camera.GetView();
        if (camera.Target) {
            // It may be drawn smaller than it is, and then needs less detail.
            view.pixels *= static_cast<float>(target.size.y) / view.pixels.y;
        }
        world.Begin(view);
        _sorted.clear();
        for (Renderer* renderer : _renderers) {
            const Node& node = *renderer->GetNode();
            if (!camera.Shows(node.Layer())) {
                continue;
            }
            if (const std::optional<int> order = renderer->PaintingOrder()) {
                // The negated depth puts the farthest first within one order: depth 10 gives -10
                // and goes ahead of depth 2 with -2. Renderers without an order are not sorted and
                // reach the canvas before these.
                _sorted.push_back({*order, -view.Depth(node.Position()), renderer->InstanceId(), renderer});
            } else {
                DrawGuarded(*renderer, world);
            }
        }
        std::sort(_sorted.begin(), _sorted.end(), [](const SortedRenderer& a, const SortedRenderer& b) {
            return std::tie(a.order, a.nearness, a.serial) < std::tie(b.order, b.nearness, b.serial);
        });
        for (const SortedRenderer& entry : _sorted) {
            DrawGuarded(*entry.renderer, world);
        }
    }

    static void DrawGuarded(Renderer& renderer, WorldCanvas& world) {
        // One failing renderer must not cost the frame. What it had added to the canvas before it
        // threw stays there.
        try {
            renderer.Draw(world);
        } catch (...) {
            Log::CurrentException("drawing " + renderer.GetNode()->Path());
        }
    }

    void SubmitWorld(WorldCanvas& world, const Camera& camera) {
        const Matrix toClip = world.GetView().WorldToClip();
        _device.SetScene(world.GetView(), Sun::LightingFor(camera));
        // Opaque meshes go first, because translucent shapes blend with what is already drawn.
        _device.DrawMeshes(world.Meshes(false), false);
        _device.DrawFlat(world.Flat(FlatPass::Ground), toClip, true);
        _device.DrawMeshes(world.Meshes(true), true);
        _device.DrawFlat(world.Flat(FlatPass::Air), toClip, true);
        _device.DrawFlat(world.Flat(FlatPass::OnTop), toClip, false);
    }

    /// True when nothing behind it shows. With no world behind it, `cells` notes what does.
    bool PaintInterface(DrawList& list, const Camera* camera, Gl::Target target, PictureCells* cells = nullptr) {
        list.Clear();
        if (cells != nullptr) {
            // It lies at the back of the list. When one opaque picture covers it, `RemoveHidden`
            // drops it, and `TakeStage` can find that picture in the first batch.
            list.AddBox(target.Area(), {.color = Color::Black}); // Where a world would be.
        }
        // After a failure the shapes added so far are still uploaded and drawn.
        try {
            if (Painter()) {
                Painter()(list, camera);
            }
        } catch (...) {
            Log::CurrentException("drawing the interface");
        }
        _device.UploadPictures(list);
        return list.RemoveHidden(target.Area(), cells);
    }

    void DrawInterface(const DrawList& list, Gl::Target target, Rect area) {
        _device.Bind(target);
        _device.DrawFlat(list, PixelsToClip(target.size), false, area);
    }

    // Members are destroyed in reverse order, so the surface below goes while the device still
    // exists.
    Gl::Device _device;
    std::optional<Gl::Surface> _offScreen;
    /// What the interface shows there, unless a world is behind it.
    PictureCells _shown;
    SmoothingBudget _smoothing;
    std::int64_t _framesInWindow = 0;
    std::vector<Picture> _pictures;
    DrawList _overlay;
    std::vector<Renderer*> _renderers;
    std::vector<SortedRenderer> _sorted;
};

/// Not freed at exit, when the graphics driver may be gone already.
FramePainter* framePainter = nullptr;

FramePainter& CurrentFramePainter() {
    if (framePainter == nullptr) {
        // The constructor already asks the device for a scratch target, so the context has to be
        // there first.
        Gl::EnsureContext();
        framePainter = new FramePainter;
    }
    return *framePainter;
}

} // namespace

void SetInterfacePainter(InterfacePainter painter) {
    Painter() = std::move(painter);
}

void DrawFrame(Vector2Int windowSize) {
    // In OpenGL, framebuffer 0 is the window's own.
    CurrentFramePainter().DrawInWindow({0, windowSize});
}

Bitmap CaptureFrame() {
    return CurrentFramePainter().Capture();
}

FrameStatistics LastFrameStatistics() {
    // Asking for statistics does not create a painter or a context; before the first frame they
    // are empty.
    return framePainter != nullptr ? framePainter->Statistics() : FrameStatistics();
}

void ReleaseGraphics() {
    // With the pointer cleared, the next frame builds a new painter and rehearses again. The atlas
    // outlives the painter, so it has to be reset separately.
    delete std::exchange(framePainter, nullptr);
    Atlas::Instance().StartAfresh();
}

} // namespace Quor
