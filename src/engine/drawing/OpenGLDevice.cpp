#include "engine/drawing/OpenGLDevice.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <SDL.h>
#include <epoxy/egl.h>

#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/drawing/OpenGLObjects.h"
#include "engine/drawing/OpenGLStates.h"
#include "engine/drawing/OpenGLStream.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "engine/system/Quality.h"
#include "engine/system/Screen.h"

namespace Orvane {

using namespace gl;

namespace {
    // The picture that the player sees.
    struct ScreenBuffer {
        GLuint frame = 0, color = 0, depth = 0;
        int width = 0, height = 0, samples = 0;

        void Fit(int toWidth, int toHeight, int toSamples) {
            if (width == toWidth && height == toHeight && samples == toSamples) return;
            width = toWidth;
            height = toHeight;
            samples = toSamples;
            if (!frame) {
                glGenFramebuffers(1, &frame);
                glGenRenderbuffers(1, &color);
                glGenRenderbuffers(1, &depth);
            }
            glBindFramebuffer(GL_FRAMEBUFFER, frame);
            glBindRenderbuffer(GL_RENDERBUFFER, color);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
            glBindRenderbuffer(GL_RENDERBUFFER, depth);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
            glClearColor(0, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        }
    };

    class GLDevice : public GraphicsDevice {
    public:
        explicit GLDevice(SDL_Window* window) : mWindow(window) {
            if (epoxy_gl_version() < 33) throw std::runtime_error("OpenGL 3.3 is missing");
            if (epoxy_has_gl_extension("GL_KHR_debug")) {
                glEnable(GL_DEBUG_OUTPUT);
                glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS);
                glDebugMessageCallback(
                    [](GLenum, GLenum type, GLuint, GLenum, GLsizei, const GLchar* text, const void*) {
                        if (type == GL_DEBUG_TYPE_ERROR) Log::Error(std::string("OpenGL: ") + text);
                    },
                    nullptr);
            }
            glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &mViewAlignment);
            glGenFramebuffers(1, &mScratch);
            glVertexAttrib4f(3, 1, 1, 1, 1);
            glVertexAttribI4ui(12, 0, 0, 0, 0);
            glVertexAttrib4f(13, 0, 0, 0, 0);
            GLDevice::SetTarget({});
            GLDevice::SetScissor({});
        }

        std::string name() const override { return reinterpret_cast<const char*>(glGetString(GL_RENDERER)); }

        void SetTarget(const RenderTarget& target) override {
            glBindFramebuffer(GL_FRAMEBUFFER, FrameOf(target));
            mTarget = target;
            bound.isTargetLost = false;
        }

        void SetViewport(const Rect& r) override {
            glViewport(Round<int>(r.x), Round<int>(r.y), std::max(Round<int>(r.width), 0),
                       std::max(Round<int>(r.height), 0));
        }

        void SetScissor(const std::optional<Rect>& pixels) override {
            Rect r = pixels.value_or(Rect{0, 0, 32768, 32768});
            int x = Round<int>(r.x), y = Round<int>(r.y);
            glScissor(x, y, std::max(Round<int>(r.xMax()) - x, 0), std::max(Round<int>(r.yMax()) - y, 0));
        }

        void Clear(bool color, bool depth, const Color& background) override {
            if (bound.isTargetLost) SetTarget(mTarget);
            mStates.PrepareClear();
            glClearColor(background.r, background.g, background.b, background.a);
            glClear((color ? GL_COLOR_BUFFER_BIT : 0u) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
        }

        void SetView(const ViewState& view) override {
            mView = view;
            mIsViewSent = false;
        }

        void SetBones(std::span<const BoneMatrix> bones) override {
            if (bones.empty()) return;
            gl::Stream::Piece piece = mBones.Take(bones.size_bytes());
            std::memcpy(piece.memory, bones.data(), bones.size_bytes());
            mBones.Send(piece);
            mFirstBone = GLint(piece.offset / sizeof(BoneMatrix));
        }

        void Draw(const DrawCall& call) override {
            const Shader::Pass& pass = call.shader->passes()[call.pass];
            ProgramObject* program = ProgramOf(*call.shader, pass, call.keywords);
            if (!program) return;
            MeshObject& mesh = call.mesh ? Prepare(*call.mesh) : mQuads;
            if (call.mesh && (mesh.isFaulty || call.subMesh >= mesh.parts.size() || !mesh.parts[call.subMesh].count))
                return;
            if (!mIsViewSent) SendView();
            program->SetValues(call, mNumbers);
            if (bound.isTargetLost) SetTarget(mTarget);
            mStates.Set(pass, call);
            mesh.Bind();
            GLuint firstInstance = SendInstances(mesh, call.instances);
            auto count = GLsizei(call.instances.size());
            if (!call.mesh) return DrawQuads(call.quads.size() / 4, firstInstance);
            const MeshObject::Part& part = mesh.parts[call.subMesh];
            auto* first = reinterpret_cast<const void*>(part.first);
            if (mHasBaseInstance)
                glDrawElementsInstancedBaseInstance(part.topology, part.count, GL_UNSIGNED_INT, first, count,
                                                    firstInstance);
            else glDrawElementsInstanced(part.topology, part.count, GL_UNSIGNED_INT, first, count);
        }

        std::span<StreamVertex> Stream(size_t quads) override {
            mQuadPiece = mQuadStream.Take(quads * 4 * sizeof(StreamVertex), sizeof(StreamVertex));
            return {reinterpret_cast<StreamVertex*>(mQuadPiece.memory), quads * 4};
        }

        void CopyDepth(RenderTexture& target) override {
            glBindFramebuffer(GL_READ_FRAMEBUFFER, FrameOf(mTarget));
            glBindFramebuffer(GL_DRAW_FRAMEBUFFER, Prepare(target).frame);
            int width = target.width(), height = target.height();
            glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
            SetTarget(mTarget);
        }

        void CopyTexture(const Texture& source, const Rect& from, RenderTexture& target, int x, int y) override {
            TextureObject& object = Prepare(source);
            GLuint frame = Prepare(target).frame;
            Attach(GL_READ_FRAMEBUFFER, object.id, 0);
            glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
            int x0 = int(from.x), y0 = int(from.y), width = int(from.width), height = int(from.height);
            glBlitFramebuffer(x0, y0, x0 + width, y0 + height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT,
                              GL_NEAREST);
            SetTarget(mTarget);
        }

        Picture Read(const RenderTexture* source) override {
            FitScreen();
            int width = source ? source->width() : mScreen.width, height = source ? source->height() : mScreen.height;
            GLuint frame = mScreen.frame;
            if (source) {
                TargetObject& object = Prepare(*source);
                object.Resolve();
                frame = object.frame;
            }
            if (!source && mScreen.samples > 0) {
                mPlain.Fit(width, height, 0);
                Show(mPlain.frame, width, height);
                frame = mPlain.frame;
            }
            Picture picture{width, height, std::vector<uint8_t>(size_t(width) * size_t(height) * 4)};
            glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
            glPixelStorei(GL_PACK_ALIGNMENT, 1);
            if (!source || source->format() != PixelFormat::Depth)
                glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
            if (!source)
                for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
            size_t row = size_t(width) * 4;
            for (int y = 0; y < height / 2; ++y) {
                auto* top = &picture.pixels[size_t(y) * row];
                std::swap_ranges(top, top + row, &picture.pixels[size_t(height - 1 - y) * row]);
            }
            SetTarget(mTarget);
            return picture;
        }

        void Present() override {
            if (mWindow) {
                int width = 0, height = 0;
                SDL_GL_GetDrawableSize(mWindow, &width, &height);
                if (Quality::vSyncCount != mVSync) SDL_GL_SetSwapInterval(mVSync = Quality::vSyncCount);
                FitScreen();
                Show(0, width, height);
                SDL_GL_SwapWindow(mWindow);
                Screen::FollowWindow();
            } else {
                glFlush();
            }
            SetTarget({});
        }

        void Upload(const Texture& texture) override { Prepare(texture); }
        void Upload(const Mesh& mesh) override { Prepare(mesh); }
        bool Compile(const Shader& shader, const Shader::Pass& pass, uint64_t keywords) override {
            mHasPrepared = false;    // so that ProgramOf doesn't log that a frame waited
            auto* program = ProgramOf(shader, pass, keywords);
            mHasPrepared = true;
            return program && program != mError;
        }

    private:
        void FitScreen() {
            GLint most = 0;
            if (Quality::antiAliasing > 1) glGetIntegerv(GL_MAX_SAMPLES, &most);
            mScreen.Fit(Screen::width(), Screen::height(),
                        Quality::antiAliasing > 1 ? std::min(int(Quality::antiAliasing), most) : 0);
        }

        // From the screen's picture to another one, which may have another size.
        void Show(GLuint frame, int width, int height) {
            if (mScreen.samples > 0 && (width != mScreen.width || height != mScreen.height)) {
                mPlain.Fit(mScreen.width, mScreen.height, 0);
                Show(mPlain.frame, mScreen.width, mScreen.height);
                glBindFramebuffer(GL_READ_FRAMEBUFFER, mPlain.frame);
            } else {
                glBindFramebuffer(GL_READ_FRAMEBUFFER, mScreen.frame);
            }
            glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
            SetScissor({});
            mStates.SetMask(15);
            glBlitFramebuffer(0, 0, mScreen.width, mScreen.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                              width == mScreen.width && height == mScreen.height ? GL_NEAREST : GL_LINEAR);
        }

        GLuint FrameOf(const RenderTarget& target) {
            if (!target.color && !target.depth) {
                FitScreen();
                return mScreen.frame;
            }
            if (!target.depth || !target.color || target.depth == target.color)
                return Prepare(target.color ? *target.color : *target.depth).FrameToDraw();
            TargetObject& depth = Prepare(*target.depth);
            depth.Resolve(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
            Attach(GL_FRAMEBUFFER, Prepare(*target.color).id,
                   target.depth->format() == PixelFormat::Depth ? depth.id : 0, depth.depth);
            return mScratch;
        }

        void Attach(GLenum kind, GLuint color, GLuint depthTexture, GLuint depthBuffer = 0) {
            glBindFramebuffer(kind, mScratch);
            glFramebufferTexture2D(kind, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
            if (depthTexture) glFramebufferTexture2D(kind, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depthTexture, 0);
            else glFramebufferRenderbuffer(kind, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthBuffer);
        }

        void SendView() {
            mIsViewSent = true;
            gl::Stream::Piece piece = mViews.Take(sizeof mView, size_t(mViewAlignment));
            std::memcpy(piece.memory, &mView, sizeof mView);
            mViews.Send(piece);
            glBindBufferRange(GL_UNIFORM_BUFFER, 0, mViews.buffer(), GLintptr(piece.offset), sizeof mView);
        }

        // Returns the index of the first instance in the buffer, where a device with mHasBaseInstance begins to draw.
        GLuint SendInstances(MeshObject& mesh, std::span<const Instance> instances) {
            gl::Stream::Piece piece = mInstances.Take(instances.size_bytes(), sizeof(Instance));
            auto* to = reinterpret_cast<Instance*>(piece.memory);
            for (size_t i = 0; i < instances.size(); ++i) {    // it is slow to read from there
                to[i] = instances[i];
                to[i].firstBone = instances[i].firstBone + mFirstBone;
            }
            mInstances.Send(piece);
            size_t first = mHasBaseInstance ? 0 : piece.offset;
            if (mesh.instances == mInstances.memory() && mesh.firstInstance == first)
                return GLuint(piece.offset / sizeof(Instance));
            mesh.instances = mInstances.memory();
            mesh.firstInstance = first;
            glBindBuffer(GL_ARRAY_BUFFER, mInstances.buffer());
            auto at = [&](size_t offset) { return reinterpret_cast<void*>(first + offset); };
            for (GLuint i = 0; i < 4; ++i)
                glVertexAttribPointer(8 + i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance), at(i * sizeof(Vector4)));
            glVertexAttribPointer(14, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                                  at(offsetof(Instance, lightmapScaleOffset)));
            glVertexAttribIPointer(15, 2, GL_INT, sizeof(Instance), at(offsetof(Instance, layer)));
            for (GLuint channel : {8, 9, 10, 11, 14, 15}) {
                glVertexAttribDivisor(channel, 1);
                glEnableVertexAttribArray(channel);
            }
            return GLuint(piece.offset / sizeof(Instance));
        }

        void DrawQuads(size_t count, GLuint firstInstance) {
            mQuadStream.Send(mQuadPiece);
            if (mQuadMemory != mQuadStream.memory()) {
                mQuadMemory = mQuadStream.memory();
                glBindBuffer(GL_ARRAY_BUFFER, mQuadStream.buffer());
                auto use = [](GLuint channel, GLint parts, GLenum type, size_t offset) {
                    glVertexAttribPointer(channel, parts, type, type == GL_UNSIGNED_BYTE, sizeof(StreamVertex),
                                          reinterpret_cast<void*>(offset));
                    glEnableVertexAttribArray(channel);
                };
                use(0, 3, GL_FLOAT, offsetof(StreamVertex, position));
                use(3, 4, GL_UNSIGNED_BYTE, offsetof(StreamVertex, color));
                use(4, 2, GL_FLOAT, offsetof(StreamVertex, uv));
            }
            if (count > mQuadIndices) {
                mQuadIndices = std::max<size_t>(count, mQuadIndices * 2);
                std::vector<uint32_t> indices;
                indices.reserve(mQuadIndices * 6);
                for (uint32_t i = 0; i < mQuadIndices; ++i)
                    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i * 4 + corner);
                glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mQuads.indices);
                glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
            }
            auto firstVertex = GLint(mQuadPiece.offset / sizeof(StreamVertex));
            if (mHasBaseInstance)
                glDrawElementsInstancedBaseVertexBaseInstance(GL_TRIANGLES, GLsizei(count * 6), GL_UNSIGNED_INT,
                                                              nullptr, 1, firstVertex, firstInstance);
            else
                glDrawElementsInstancedBaseVertex(GL_TRIANGLES, GLsizei(count * 6), GL_UNSIGNED_INT, nullptr, 1,
                                                  firstVertex);
        }

        static std::string Describe(const Shader& shader, uint64_t keywords) {
            std::string with;
            for (size_t i = 0; i < shader.keywords().size(); ++i)
                if (keywords >> i & 1) with += " " + shader.keywords()[i];
            if (keywords & Shader::SKINNED) with += " SKINNED";
            if (keywords & Shader::SHADOWS) with += " SHADOWS";
            return "The shader " + shader.name + (shader.file.empty() ? "" : " (" + shader.file + ")") +
                   (with.empty() ? "" : " with" + with);
        }

        ProgramObject* ProgramOf(const Shader& shader, const Shader::Pass& pass, uint64_t keywords) {
            auto orError = [&](auto& made) { return made ? static_cast<ProgramObject*>(made.get()) : mError; };
            for (auto& [bits, made] : pass.gpu)
                if (bits == keywords) return orError(made);
            std::unique_ptr<ProgramObject> program;
            try {
                program = gl::Compile(shader, pass, keywords);
                if (mHasPrepared)
                    Log::Info(Describe(shader, keywords) +
                              " isn't in the game's .shadervariants: a frame waited for it.");
            } catch (const std::exception& error) {
                Log::Error(Describe(shader, keywords) + " can't be compiled: " + error.what() +
                           (shader.includes.empty() ? "" : "\nThe line may be one of " + Join(shader.includes, ", ")));
                if (!mError && shader.name != "Orvane/Error") {
                    Asset<Shader> plain = Shader::Find("Orvane/Error");
                    mError = ProgramOf(*plain, plain->passes()[0], 0);
                }
            }
            pass.gpu.emplace_back(keywords, std::move(program));
            return orError(pass.gpu.back().second);
        }

        SDL_Window* mWindow;
        GLuint mScratch = 0;
        ScreenBuffer mScreen, mPlain;    // mPlain: without samples
        RenderTarget mTarget;
        ProgramObject* mError = nullptr;    // of the shader that stands in for broken ones
        bool mHasPrepared = false;          // the game has had shaders compiled before they are drawn
        States mStates;
        const bool mHasBaseInstance = epoxy_gl_version() >= 42 || epoxy_has_gl_extension("GL_ARB_base_instance");
        ViewState mView;
        bool mIsViewSent = false;
        GLint mViewAlignment = 256, mFirstBone = 0;
        gl::Stream mViews, mInstances, mQuadStream;
        NumberStream mNumbers{NumberStream::FOURFOLD, NumberStream::SINGLE}, mBones{NumberStream::BONES};
        gl::Stream::Piece mQuadPiece;    // the last that was asked for
        MeshObject mQuads;               // its vertices lie in the stream
        uint32_t mQuadMemory = 0;
        size_t mQuadIndices = 0;    // how many quads mQuads has indices for
        int mVSync = -1;
    };
}

std::unique_ptr<GraphicsDevice> OpenGLDevice::OpenWindow(const std::string& title) {
    if (!getenv("DISPLAY") && !getenv("WAYLAND_DISPLAY")) throw std::runtime_error("there is no display");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");    // input methods show unfinished signs themselves
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
    // SDL found no display and would open an invisible window.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("the display can't be reached");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    std::unique_ptr<SDL_Window, decltype(&SDL_DestroyWindow)> window(
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Screen::width(),
                         Screen::height(), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI),
        SDL_DestroyWindow);
    if (!window || !SDL_GL_CreateContext(window.get())) throw std::runtime_error(SDL_GetError());
    auto device = std::make_unique<GLDevice>(window.get());
    float density = 0;
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window.get()), &density, nullptr, nullptr) == 0)
        Device::screenDensity = density;
    Screen::sWindow = window.release();
    Screen::FollowWindow();
    return device;
}

std::unique_ptr<GraphicsDevice> OpenGLDevice::OpenHeadless() {
    if (!epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
        throw std::runtime_error("EGL has no surfaceless platform");
    EGLDisplay display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!display || !eglInitialize(display, nullptr, nullptr)) throw std::runtime_error("EGL can't be initialised");
    const EGLint wanted[] = {
        EGL_CONTEXT_MAJOR_VERSION,           3,       EGL_CONTEXT_MINOR_VERSION, 3, EGL_CONTEXT_OPENGL_PROFILE_MASK,
        EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
    EGLContext context = eglBindAPI(EGL_OPENGL_API)
                             ? eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, wanted)
                             : EGL_NO_CONTEXT;
    if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
        eglTerminate(display);
        throw std::runtime_error("EGL gives no OpenGL 3.3");
    }
    return std::make_unique<GLDevice>(nullptr);
}

}
