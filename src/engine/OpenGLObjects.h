#pragma once
#include <string>
#include <vector>

#include <epoxy/gl.h>

#include "engine/GraphicsDevice.h"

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
    ~TargetObject() override;
};

struct MeshObject : GpuObject {
    GLuint array = 0, vertices = 0, indices = 0;
    uint32_t version = 0;
    bool isUploaded = false, isFaulty = false, hasPlacements = false;
    struct Part {
        GLenum topology;
        size_t first;
        GLsizei count;
    };
    std::vector<Part> parts;
    MeshObject();
    ~MeshObject() override;
    void Bind() const;
    void Upload(const Mesh& mesh);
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
    struct List {
        GLuint unit;
        int property;
        GLuint buffer, texture;
    };    // one value for each instance
    std::vector<Uniform> uniforms;
    std::vector<Sampler> samplers;
    std::vector<List> lists;
    GLint lightmapLocation = -1, layerLocation = -1;
    std::array<uint64_t, 5> versions{~0ull, ~0ull, ~0ull, ~0ull, ~0ull};    // of the values that it has
    ~ProgramObject() override;
    void Use() const;
    void SetValues(const DrawCall& call);
};

TextureObject& Prepare(const Texture& texture);    // up to date; bound to unit 0 if it had to be changed
TargetObject& Prepare(const RenderTexture& texture);
MeshObject& Prepare(const Mesh& mesh);
void BindForReading(const Texture& texture, GLuint unit);

// Throws the compiler's words.
std::unique_ptr<ProgramObject> Compile(const Shader& shader, const Shader::Pass& pass, uint64_t keywords);

}
