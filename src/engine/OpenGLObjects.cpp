/*
 * Turns textures, render textures and meshes into OpenGL objects when they are first needed, and
 * keeps each in the gpu pointer of its resource. The Prepare functions create or refresh such an
 * object, BindForReading adds the sampling state, and MeshObject::Upload fills the buffers of a
 * mesh. Texture and vertex array binds go through the shared record in bound, which skips repeated
 * ones, so the destructors have to correct it. An OpenGL context must be current throughout.
 */
#include "engine/OpenGLObjects.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/Quality.h"
#include "engine/Texture2D.h"

namespace Orvane::gl {

TextureObject::~TextureObject() {
    // OpenGL may give a deleted name to the next texture. If the record kept it, Bind would take
    // the new texture for bound and skip it.
    for (GLuint& texture : bound.textures)
        if (texture == id) texture = 0;
    glDeleteTextures(1, &id);
}

void TextureObject::Bind(GLuint unit) {
    // This return leaves the active unit as it was, so callers that go on to change the texture
    // select the unit themselves.
    if (bound.textures[unit] == id) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(kind, id);
    bound.textures[unit] = id;
}

TargetObject::~TargetObject() {
    // Runs before the base destructor deletes the texture itself. A depth of 0, for a target
    // without a depth buffer, is ignored by OpenGL.
    bound.isTargetLost = true;
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(1, &depth);
}

namespace {
    void Upload(const Texture2D& texture, TextureObject& object, bool isNew) {
        bool isAlpha = texture.format() == PixelFormat::Alpha8, isFloat = texture.format() == PixelFormat::RgbaFloat;
        GLenum layout = isAlpha ? GL_RED : GL_RGBA, type = isFloat ? GL_FLOAT : GL_UNSIGNED_BYTE;
        object.Bind(0);
        glActiveTexture(GL_TEXTURE0);
        // Rows are packed without padding. With OpenGL's default alignment of 4, a row of 5
        // one-byte pixels would be read as 8 bytes.
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        Texture2D::Area area = texture.TakeChanges();
        if (isNew) {
            glTexImage2D(GL_TEXTURE_2D, 0,
                         isAlpha   ? GL_R8
                         : isFloat ? GL_RGBA32F
                                   : GL_RGBA8,
                         texture.width(), texture.height(), 0, layout, type, texture.data());
            // The single channel is read as white with that alpha: a stored 128 reaches the shader
            // as about (1, 1, 1, 0.5).
            GLint asAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
            if (isAlpha) glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, asAlpha);
        } else if (!area.empty()) {
            // Counts pixels up to the corner of the changed area: at x0 = 10, y0 = 2 in a width of
            // 256 it is 522, or byte 2088 with four bytes per pixel.
            size_t first = size_t(area.y0) * size_t(texture.width()) + size_t(area.x0);
            // The area may be narrower than the image, so OpenGL must step by whole image rows.
            // The setting is global and goes back to 0 for later uploads.
            glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.width());
            glTexSubImage2D(GL_TEXTURE_2D, 0, area.x0, area.y0, area.x1 - area.x0, area.y1 - area.y0, layout, type,
                            texture.data() + first * size_t(texture.bytesPerPixel()));
            glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
        }
        object.hasMipmaps = texture.hasMipmaps();
        if (object.hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    }
}

TargetObject& Prepare(const RenderTexture& texture) {
    // A target is made once; later calls hand out the same object.
    if (texture.gpu) return static_cast<TargetObject&>(*texture.gpu);
    auto object = std::make_unique<TargetObject>();
    const struct {
        GLenum stored, layout, type;
    } formats[] = {
        {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE}, {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
        {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT},  {GL_RGBA32F, GL_RGBA, GL_FLOAT},
        {GL_R32F, GL_RED, GL_FLOAT},           {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8}};
    // The rows of the table have to stand in the order of PixelFormat, whose number picks one.
    auto& format = formats[size_t(texture.format())];
    bool isDepth = texture.format() == PixelFormat::Depth;
    object->Bind(0);
    glActiveTexture(GL_TEXTURE0);
    // 16 bytes is the largest pixel in the table, four 32-bit floats, so the zeros suffice for
    // every format.
    std::vector<uint8_t> nothing(size_t(texture.width()) * size_t(texture.height()) *
                                 16);    // it begins transparent black
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format.stored), texture.width(), texture.height(), 0, format.layout,
                 format.type, nothing.data());

    GLint before = 0;
    // Preparing may happen while something else is being drawn to, so the caller's framebuffer is
    // remembered and bound again, even before the throw.
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &object->frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, object->frame);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, isDepth ? GL_DEPTH_STENCIL_ATTACHMENT : GL_COLOR_ATTACHMENT0,
                           GL_TEXTURE_2D, object->id, 0);
    // Without a colour attachment there is no colour buffer to draw to, and some OpenGL versions
    // call the framebuffer incomplete unless told so.
    if (isDepth) glDrawBuffer(GL_NONE);
    if (texture.depthBits() > 0 && !isDepth) {
        glGenRenderbuffers(1, &object->depth);
        glBindRenderbuffer(GL_RENDERBUFFER, object->depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.width(), texture.height());
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, object->depth);
    }
    bool isGood = glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, GLuint(before));
    // The texture has no gpu object yet at this point, so the failed one is freed here and the
    // next call tries afresh.
    if (!isGood) throw std::runtime_error("the render texture " + texture.name + " can't be drawn to on this machine");
    texture.gpu = std::move(object);
    return static_cast<TargetObject&>(*texture.gpu);
}

TextureObject& Prepare(const Texture& texture) {
    if (auto* drawn = dynamic_cast<const RenderTexture*>(&texture)) return Prepare(*drawn);
    bool isNew = !texture.gpu;
    if (isNew) texture.gpu = std::make_unique<TextureObject>();
    auto& object = static_cast<TextureObject&>(*texture.gpu);
    // Whatever isn't a RenderTexture must be a Texture2D, since this cast doesn't check.
    auto& readable = static_cast<const Texture2D&>(texture);
    if (isNew || readable.HasChanges()) Upload(readable, object, isNew);
    return object;
}

void BindForReading(const Texture& texture, GLuint unit) {
    TextureObject& object = Prepare(texture);
    object.Bind(unit);
    using A = Quality::Anisotropic;
    // On raises a texture's own value to at least 8: 2 becomes 8, while 16 stays. The result is
    // clamped to 1 to 16 when it is set.
    int anisotropy = Quality::anisotropic == A::Off  ? 1
                     : Quality::anisotropic == A::On ? std::max(texture.anisotropy, 8)
                                                     : texture.anisotropy;
    int filter = int(texture.filter), wrap = int(texture.wrap);
    // Sampling parameters belong to the texture object, so they are sent only when one differs
    // from what was last set. They start at -1 to make the first call send them.
    if (object.filter == filter && object.wrap == wrap && object.anisotropy == anisotropy) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    bool isPoint = texture.filter == Filter::Point || texture.format() == PixelFormat::Depth;
    // A mipmap filter on a texture without mipmaps would make it incomplete and unreadable, hence
    // the plain filters. Linear takes the nearest mipmap level; the remaining filter blends two
    // levels.
    GLint smaller = isPoint                            ? (object.hasMipmaps ? GL_NEAREST_MIPMAP_NEAREST : GL_NEAREST)
                    : !object.hasMipmaps               ? GL_LINEAR
                    : texture.filter == Filter::Linear ? GL_LINEAR_MIPMAP_NEAREST
                                                       : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isPoint ? GL_NEAREST : GL_LINEAR);
    GLint edge = texture.wrap == Wrap::Repeat  ? GL_REPEAT
                 : texture.wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE
                                               : GL_MIRRORED_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    static const bool hasAnisotropy = epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
    // Where the extension is absent, this parameter would only raise an OpenGL error.
    if (hasAnisotropy)
        glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, float(std::clamp(anisotropy, 1, 16)));
    object.filter = filter;
    object.wrap = wrap;
    object.anisotropy = anisotropy;
}

MeshObject::MeshObject() {
    glGenVertexArrays(1, &array);
    glGenBuffers(1, &vertices);
    glGenBuffers(1, &indices);
}

MeshObject::~MeshObject() {
    // Deleting the bound vertex array makes OpenGL fall back to array 0, and the record follows.
    if (bound.mesh == array) bound.mesh = 0;
    glDeleteVertexArrays(1, &array);
    glDeleteBuffers(1, &vertices);
    glDeleteBuffers(1, &indices);
}

void MeshObject::Bind() const {
    if (bound.mesh == array) return;
    glBindVertexArray(array);
    bound.mesh = array;
}

namespace {
    // One channel after the other in one buffer; what a channel has too little of is filled up.
    struct Channel {
        // Points into the mesh's own data, so a Channel is valid only while the mesh stays
        // unchanged.
        const void* data;
        size_t count, size;
        GLint parts;
        GLenum type;
        GLboolean isNormalized;
        // The byte, not the value, that is repeated for missing elements.
        int fill;
    };

    std::array<Channel, 8> ChannelsOf(const Mesh& mesh) {
        auto of = [](const auto& all, GLint parts) {
            return Channel{all.data(), all.size(), sizeof(all[0]), parts, GL_FLOAT, GL_FALSE, 0};
        };
        // Float colours win over byte colours. Bytes are normalized, so 255 reads as 1, and
        // missing ones become opaque white.
        Channel colors = of(mesh.colors(), 4);
        if (mesh.colors().empty())
            colors = {mesh.colors32().data(), mesh.colors32().size(), 4, 4, GL_UNSIGNED_BYTE, GL_TRUE, 255};
        // The position in this list is the attribute location that a shader reads the channel
        // from.
        return {of(mesh.vertices(), 3), of(mesh.normals(), 3), of(mesh.tangents(), 4), colors,
                of(mesh.uv(0), 2),      of(mesh.uv(1), 2),     of(mesh.uv(2), 2),      of(mesh.uv(3), 2)};
    }
}

void MeshObject::Upload(const Mesh& mesh) {
    // Marked before the checks below, so that a faulty mesh is logged once for each version and
    // not at every Prepare.
    isUploaded = true;
    version = mesh.version();
    isFaulty = false;
    parts.clear();
    // Must come first: the attribute pointers and the index buffer binding are recorded in
    // whichever vertex array is bound.
    Bind();

    size_t total = 0, count = mesh.vertexCount();
    auto channels = ChannelsOf(mesh);
    for (auto& channel : channels)
        if (channel.count) total += channel.size * count;
    GLenum usage = mesh.isDynamic() ? GL_STREAM_DRAW : GL_STATIC_DRAW;
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(total), nullptr, usage);
    size_t offset = 0;
    for (GLuint i = 0; i < channels.size(); ++i) {
        const Channel& channel = channels[i];
        if (channel.count == 0 || count == 0) {
            // Also switches off what an earlier upload of this mesh enabled. The shader then reads
            // the attribute's constant value.
            glDisableVertexAttribArray(i);
            continue;
        }
        // Surplus elements are cut off. With 60 byte colours for 100 vertices, 240 bytes are
        // copied, 160 bytes of 255 follow, and offset grows by 400.
        size_t given = std::min(channel.count, count) * channel.size;
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(offset), GLsizeiptr(given), channel.data);
        if (given < count * channel.size) {
            std::vector<uint8_t> rest(count * channel.size - given, uint8_t(channel.fill));
            glBufferSubData(GL_ARRAY_BUFFER, GLintptr(offset + given), GLsizeiptr(rest.size()), rest.data());
        }
        glVertexAttribPointer(i, channel.parts, channel.type, channel.isNormalized, GLsizei(channel.size),
                              reinterpret_cast<void*>(offset));
        glEnableVertexAttribArray(i);
        offset += channel.size * count;
    }

    size_t indexCount = 0;
    for (size_t i = 0; i < mesh.subMeshCount(); ++i) indexCount += mesh.indices(i).size();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexCount * 4), nullptr, usage);
    // Indexed by the mesh's topology, so the order has to match that enum.
    constexpr GLenum TOPOLOGIES[] = {GL_TRIANGLES, GL_LINES, GL_LINE_STRIP, GL_POINTS};
    size_t first = 0;
    for (size_t i = 0; i < mesh.subMeshCount(); ++i) {
        auto all = mesh.indices(i);
        for (uint32_t index : all) {
            // An index past the last vertex would make the GPU read outside the buffer. Earlier
            // submeshes are already in parts by then, so isFaulty is what marks the mesh.
            if (index < count) continue;
            isFaulty = true;
            return Log::Error("The mesh " + mesh.name + " refers to vertex " + std::to_string(index) + " of " +
                              std::to_string(count) + ".");
        }
        glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(first * 4), GLsizeiptr(all.size_bytes()), all.data());
        // The start is kept in bytes: after a submesh of 36 indices the next one begins at 144.
        parts.push_back({TOPOLOGIES[mesh.topology(i)], first * 4, GLsizei(all.size())});
        first += all.size();
    }
}

MeshObject& Prepare(const Mesh& mesh) {
    if (!mesh.gpu) mesh.gpu = std::make_unique<MeshObject>();
    auto& object = static_cast<MeshObject&>(*mesh.gpu);
    // A mesh that is no longer readable keeps what was uploaded, even if its version has moved on.
    if (!object.isUploaded || (object.version != mesh.version() && mesh.isReadable())) object.Upload(mesh);
    return object;
}

}
