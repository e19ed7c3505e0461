#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/drawing/Camera.h"
#include "engine/drawing/CommandBuffer.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/Texture2D.h"

namespace Orvane {

class GraphicsDevice;

enum class Output {
    Window,      // where there is a display, else as Headless
    Headless,    // a picture in memory
    Recording    // nothing is drawn, only noted down
};

struct Lightmap {
    Asset<Texture> color, direction, shadowMask;

    template <class F> static void Fields(F& field) {
        field("color", &Lightmap::color);
        field("direction", &Lightmap::direction);
        field("shadowMask", &Lightmap::shadowMask);
    }
};

struct Fog {
    bool isOn = false;
    Color color{0.5f, 0.5f, 0.5f, 1};
    float start = 0, end = 300;
};

// The way to the graphics device, and what holds for everything that is drawn.
class Graphics {
public:
    // Without this call nothing is drawn, only noted down. What can't be had is logged, and the next best is taken.
    static void Start(Output output, const std::string& title = {});
    static GraphicsDevice& device();

    static Picture Capture();    // what the screen shows
    // Calls `draw` once, when the next frame is drawn: before its cameras, but after renderers and shadows are
    // prepared.
    static void DrawFirst(std::function<void()> draw);
    // Calls `draw` in each frame after all cameras: it draws straight to the screen. Those of a higher order come
    // later.
    static void AddOverlay(std::function<void()> draw, int order = 0);

    static inline std::vector<Lightmap>& lightmaps = *new std::vector<Lightmap>;
    static inline Fog fog;
    static inline Color ambientLight{0.3f, 0.3f, 0.3f, 1};
    static inline bool invertCulling = false;    // for cameras that look through a mirror

    // What follows draws at once, into the current target. No target: the screen; while a camera draws, its own target.
    static void SetTarget(const Asset<RenderTexture>& target, const Asset<RenderTexture>& depth = {});
    static void Clear(bool depth, bool color, const Color& background);
    static void SetPixelMatrices();    // world units are the target's pixels, from its lower left
    static void DrawMesh(const Mesh& mesh, const Matrix4& placement, const Material& material, int subMesh = 0,
                         int pass = -1, const PropertyBlock* properties = nullptr);
    // Each line has two ends.
    static void DrawLines(std::span<const Vector3> ends, const Material& material, const Color& color = {});
    static void Execute(const CommandBuffer& buffer);

    // Fills the target with the source, through the material ("_MainTex") or as it is; all passes unless one is named.
    // Afterwards the target is the current one.
    static void Blit(const Asset<Texture>& source, const Asset<RenderTexture>& target,
                     const Asset<Material>& material = {}, int pass = -1);
    // The same into the current target.
    static void BlitHere(const Asset<Texture>& source, const Asset<Material>& material, int pass = -1);
    // Copies pixel by pixel. A target that is a Texture2D has its pixels in memory written as well. If the source is
    // too large for the target, that is an error, and nothing is copied.
    static void CopyTexture(const Asset<Texture>& source, const Asset<Texture>& target);
    static void CopyTexture(const Asset<Texture>& source, const Rect& from, const Asset<Texture>& target, int x, int y);

    // Seen by all cameras, for that many seconds; 0: for one frame.
    static void DrawDebugLine(const Vector3& from, const Vector3& to, const Color& color = {}, double seconds = 0);

private:
    friend class Camera;
    friend class CameraDrawing;
    static void JoinFrame();    // from now on each frame is drawn
    static void DrawFrame();
    static void DrawDebugLines();
};

}
