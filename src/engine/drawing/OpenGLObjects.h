#pragma once
#include <string>
#include <vector>

#include <epoxy/gl.h>

#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/OpenGLStream.h"

// What OpenGL keeps for textures, meshes and shaders.
namespace Orvane::gl {

// What is bound right now, so that nothing is bound twice. Whoever deletes or binds on its own has to say so here.
struct Bound {
    static constexpr size_t UNITS = 32;
    GLuint textures[UNITS] = {};
    GLuint program = 0, mesh = 0;
    bool isTargetLost = false;    // a texture that may have been drawn to is gone
};
inline Bound bound;

struct TextureObject : GpuObject {
    GLuint id = 0;
    GLenum kind = GL_TEXTURE_2D;
    int filter = -1, wrap = -1, anisotropy = -1;
    bool hasMipmaps = false;
    TextureObject() { glGenTextures(1, &id); }
    ~TextureObject() override;
    void Bind(GLuint unit);
};

struct TargetObject : TextureObject {
    GLuint frame = 0, depth = 0;    // the framebuffer and its depth buffer
    // With several samples a pixel, things are drawn into this framebuffer first.
    struct Samples {
        GLuint frame = 0, color = 0, depth = 0;
        int width = 0, height = 0;
        bool isNew = false;    // drawn into since it was resolved
    } samples;
    ~TargetObject() override;
    GLuint FrameToDraw();
    void Resolve(GLbitfield what = GL_COLOR_BUFFER_BIT);    // leaves another framebuffer bound
};

// Its memory is kept while the mesh changes, as long as there is room in it; only the channels that have changed are
// sent again.
struct MeshObject : GpuObject {
    GLuint array = 0, vertices = 0, indices = 0;
    uint32_t version = 0;    // all changes of the mesh up to this one are here
    bool isUploaded = false, isFaulty = false;
    struct Part {
        GLenum topology;
        size_t first;
        GLsizei count;
    };
    std::vector<Part> parts;
    // Where its Instance records are read from: the number of a stream's memory (Stream::memory), and the first byte
    // there.
    uint32_t instances = 0;
    size_t firstInstance = 0;
    MeshObject();
    ~MeshObject() override;
    void Bind() const;
    void Upload(const Mesh& mesh);

private:
    void SendVertices(const Mesh& mesh);
    void SendIndices(const Mesh& mesh);
    uint32_t mChannels = 0;    // the channels that have a place in the buffer, as bits
    size_t mCount = 0, mRoom = 0, mIndexRoom = 0;
    uint32_t mHighestIndex = 0;
};

struct ProgramObject : GpuObject {
    GLuint id = 0;
    struct Uniform {
        GLint location;
        GLenum type;
        GLint count;
        int property;
    };
    struct Sampler {
        GLuint unit;
        int property;
        GLint sizeLocation;
    };
    struct List {    // one value for each instance
        int property;
        GLint location, rangeLocation;
    };
    std::vector<Uniform> uniforms;
    std::vector<Sampler> samplers;
    std::vector<List> lists;
    // PropertyBlock::version() of the values that it has.
    std::array<uint64_t, 5> versions{~0ull, ~0ull, ~0ull, ~0ull, ~0ull};
    ~ProgramObject() override;
    void Use() const;
    void SetValues(const DrawCall& call, NumberStream& numbers);

private:
    void SetLists(const DrawCall& call, NumberStream& numbers) const;
};

TextureObject& Prepare(const Texture& texture);    // brings it up to date for reading; that may bind it to unit 0
TargetObject& Prepare(const RenderTexture& texture);
MeshObject& Prepare(const Mesh& mesh);
void BindForReading(const Texture& texture, GLuint unit);

// Throws the compiler's message.
std::unique_ptr<ProgramObject> Compile(const Shader& shader, const Shader::Pass& pass, uint64_t keywords);

}
