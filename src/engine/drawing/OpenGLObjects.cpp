#include "engine/drawing/OpenGLObjects.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "engine/drawing/Texture2D.h"
#include "engine/system/Log.h"
#include "engine/system/Quality.h"

namespace Orvane::gl {

TextureObject::~TextureObject() {
    for (GLuint& texture : bound.textures)
        if (texture == id) texture = 0;
    glDeleteTextures(1, &id);
}

void TextureObject::Bind(GLuint unit) {
    if (bound.textures[unit] == id) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(kind, id);
    bound.textures[unit] = id;
}

TargetObject::~TargetObject() {
    bound.isTargetLost = true;
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(1, &depth);
    glDeleteFramebuffers(1, &samples.frame);
    glDeleteRenderbuffers(1, &samples.color);
    glDeleteRenderbuffers(1, &samples.depth);
}

GLuint TargetObject::FrameToDraw() {
    samples.isNew = true;
    return samples.frame ? samples.frame : frame;
}

void TargetObject::Resolve(GLbitfield what) {
    if (!samples.frame || !samples.isNew) return;
    if (what & GL_COLOR_BUFFER_BIT) samples.isNew = false;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, samples.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, samples.width, samples.height, 0, 0, samples.width, samples.height, what, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
    bound.isTargetLost = true;
}

namespace {
    void Upload(const Texture2D& texture, TextureObject& object, bool isNew) {
        bool isAlpha = texture.format() == PixelFormat::Alpha8, isFloat = texture.format() == PixelFormat::RgbaFloat;
        GLenum layout = isAlpha ? GL_RED : GL_RGBA, type = isFloat ? GL_FLOAT : GL_UNSIGNED_BYTE;
        object.Bind(0);
        glActiveTexture(GL_TEXTURE0);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        Texture2D::Area area = texture.TakeChanges();
        if (isNew) {
            glTexImage2D(GL_TEXTURE_2D, 0,
                         isAlpha   ? GL_R8
                         : isFloat ? GL_RGBA32F
                                   : GL_RGBA8,
                         texture.width(), texture.height(), 0, layout, type, texture.data());
            GLint asAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
            if (isAlpha) glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, asAlpha);
        } else if (!area.empty()) {
            size_t first = size_t(area.y0) * size_t(texture.width()) + size_t(area.x0);
            glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.width());
            glTexSubImage2D(GL_TEXTURE_2D, 0, area.x0, area.y0, area.x1 - area.x0, area.y1 - area.y0, layout, type,
                            texture.data() + first * size_t(texture.bytesPerPixel()));
            glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
        }
        object.hasMipmaps = texture.hasMipmaps();
        if (object.hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    }

    void ClearNew() {    // it begins transparent black
        GLboolean mask[4], isDepthWritten;
        GLint stencilMask;
        glGetBooleanv(GL_COLOR_WRITEMASK, mask);
        glGetBooleanv(GL_DEPTH_WRITEMASK, &isDepthWritten);
        glGetIntegerv(GL_STENCIL_WRITEMASK, &stencilMask);
        glDisable(GL_SCISSOR_TEST);
        glColorMask(1, 1, 1, 1);
        glDepthMask(1);
        glStencilMask(255);
        glClearColor(0, 0, 0, 0);
        glClearDepth(0);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        glClearDepth(1);
        glEnable(GL_SCISSOR_TEST);
        glColorMask(mask[0], mask[1], mask[2], mask[3]);
        glDepthMask(isDepthWritten);
        glStencilMask(GLuint(stencilMask));
    }

    bool AddSamples(TargetObject& object, const RenderTexture& texture, GLenum format) {
        GLint most = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        TargetObject::Samples& samples = object.samples;
        samples.width = texture.width();
        samples.height = texture.height();
        glGenFramebuffers(1, &samples.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, samples.frame);
        auto add = [&](GLuint& buffer, GLenum stored, GLenum place) {
            glGenRenderbuffers(1, &buffer);
            glBindRenderbuffer(GL_RENDERBUFFER, buffer);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(texture.samples(), most), stored, samples.width,
                                             samples.height);
            glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
        };
        add(samples.color, format, GL_COLOR_ATTACHMENT0);
        if (texture.depthBits() > 0) add(samples.depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
        ClearNew();
        return glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    }
}

TargetObject& Prepare(const RenderTexture& texture) {
    if (texture.gpu) return static_cast<TargetObject&>(*texture.gpu);
    auto object = std::make_unique<TargetObject>();
    const struct {
        GLenum stored, layout, type;
    } formats[] = {
        {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE}, {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
        {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT},  {GL_RGBA32F, GL_RGBA, GL_FLOAT},
        {GL_R32F, GL_RED, GL_FLOAT},           {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8}};
    auto& format = formats[size_t(texture.format())];
    bool isDepth = texture.format() == PixelFormat::Depth;
    object->Bind(0);
    glActiveTexture(GL_TEXTURE0);
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format.stored), texture.width(), texture.height(), 0, format.layout,
                 format.type, nullptr);

    GLint before = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &object->frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, object->frame);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, isDepth ? GL_DEPTH_STENCIL_ATTACHMENT : GL_COLOR_ATTACHMENT0,
                           GL_TEXTURE_2D, object->id, 0);
    if (isDepth) glDrawBuffer(GL_NONE);
    if (texture.depthBits() > 0 && !isDepth) {
        glGenRenderbuffers(1, &object->depth);
        glBindRenderbuffer(GL_RENDERBUFFER, object->depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.width(), texture.height());
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, object->depth);
    }
    bool isGood = glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (isGood) ClearNew();
    if (isGood && texture.samples() > 1 && !isDepth) isGood = AddSamples(*object, texture, format.stored);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, GLuint(before));
    if (!isGood) throw std::runtime_error("the render texture " + texture.name + " can't be drawn to on this machine");
    texture.gpu = std::move(object);
    return static_cast<TargetObject&>(*texture.gpu);
}

TextureObject& Prepare(const Texture& texture) {
    if (auto* drawn = dynamic_cast<const RenderTexture*>(&texture)) {
        TargetObject& object = Prepare(*drawn);
        object.Resolve();
        return object;
    }
    bool isNew = !texture.gpu;
    if (isNew) texture.gpu = std::make_unique<TextureObject>();
    auto& object = static_cast<TextureObject&>(*texture.gpu);
    auto& readable = static_cast<const Texture2D&>(texture);
    if (isNew || readable.HasChanges()) Upload(readable, object, isNew);
    return object;
}

void BindForReading(const Texture& texture, GLuint unit) {
    TextureObject& object = Prepare(texture);
    object.Bind(unit);
    using A = Quality::Anisotropic;
    int anisotropy = Quality::anisotropic == A::Off  ? 1
                     : Quality::anisotropic == A::On ? std::max(texture.anisotropy, 8)
                                                     : texture.anisotropy;
    // A single pixel looks the same with each, and this is the cheapest where the processor draws.
    Filter kind = texture.width() == 1 && texture.height() == 1 ? Filter::Point : texture.filter;
    int filter = int(kind), wrap = int(texture.wrap);
    if (object.filter == filter && object.wrap == wrap && object.anisotropy == anisotropy) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    bool isPoint = kind == Filter::Point || texture.format() == PixelFormat::Depth;
    GLint smaller = isPoint                  ? (object.hasMipmaps ? GL_NEAREST_MIPMAP_NEAREST : GL_NEAREST)
                    : !object.hasMipmaps     ? GL_LINEAR
                    : kind == Filter::Linear ? GL_LINEAR_MIPMAP_NEAREST
                                             : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isPoint ? GL_NEAREST : GL_LINEAR);
    GLint edge = texture.wrap == Wrap::Repeat  ? GL_REPEAT
                 : texture.wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE
                                               : GL_MIRRORED_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    static const bool hasAnisotropy = epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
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
        const void* data;
        size_t count, size;
        GLint parts;
        GLenum type;
        uint32_t fill;    // four bytes of it
    };

    std::array<Channel, Mesh::INDICES> ChannelsOf(const Mesh& mesh) {
        auto of = [](const auto& all, GLint parts) {
            return Channel{all.data(), all.size(), sizeof(all[0]), parts, GL_FLOAT, 0};
        };
        Channel colors = of(mesh.colors(), 4);
        colors.fill = std::bit_cast<uint32_t>(1.0f);
        if (mesh.colors().empty())
            colors = {mesh.colors32().data(), mesh.colors32().size(), 4, 4, GL_UNSIGNED_BYTE, ~0u};
        return {of(mesh.vertices(), 3),   of(mesh.normals(), 3), of(mesh.tangents(), 4), colors,
                of(mesh.uv(0), 2),        of(mesh.uv(1), 2),     of(mesh.uv(2), 2),      of(mesh.uv(3), 2),
                of(mesh.boneWeights(), 4)};
    }

    void Describe(GLuint i, const Channel& channel, size_t offset) {
        auto at = [&](size_t more) { return reinterpret_cast<void*>(offset + more); };
        auto stride = GLsizei(channel.size);
        if (i != Mesh::BONES) {
            glVertexAttribPointer(i, channel.parts, channel.type, channel.type == GL_UNSIGNED_BYTE, stride, at(0));
            return glEnableVertexAttribArray(i);
        }
        glVertexAttribIPointer(12, 4, GL_UNSIGNED_INT, stride, at(offsetof(Mesh::BoneWeight, bones)));
        glVertexAttribPointer(13, 4, GL_FLOAT, GL_FALSE, stride, at(offsetof(Mesh::BoneWeight, weights)));
        glEnableVertexAttribArray(12);
        glEnableVertexAttribArray(13);
    }

    // Vertices that name a bone beyond the last follow the one right behind it. Empty: there are none.
    std::vector<Mesh::BoneWeight> WithinBones(const Mesh& mesh) {
        auto last = uint32_t(mesh.bindPoses().size());
        auto isBeyond = [&](const Mesh::BoneWeight& weight) { return std::ranges::max(weight.bones) > last; };
        if (std::ranges::none_of(mesh.boneWeights(), isBeyond)) return {};
        auto weights = mesh.boneWeights();
        for (auto& weight : weights)
            for (uint32_t& bone : weight.bones) bone = std::min(bone, last);
        return weights;
    }

    void Forget(GLuint i) {
        glDisableVertexAttribArray(i != Mesh::BONES ? i : 12);
        if (i == Mesh::BONES) glDisableVertexAttribArray(13);
    }
}

void MeshObject::SendVertices(const Mesh& mesh) {
    size_t count = mesh.vertexCount();
    auto channels = ChannelsOf(mesh);
    uint32_t present = channels[Mesh::COLORS].type == GL_FLOAT ? 1u << 31 : 0;
    for (size_t i = 0; i < channels.size(); ++i)
        if (channels[i].count && count) present |= 1u << i;

    bool isNew = count > mRoom || present != mChannels || !isUploaded;
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    if (isNew) {
        mRoom = mesh.isDynamic() && mRoom && count > mRoom ? count + count / 2 : std::max(count, mRoom);
        mChannels = present;
        size_t total = 0;
        for (size_t i = 0; i < channels.size(); ++i)
            if (present >> i & 1) total += channels[i].size * mRoom;
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(total), nullptr, mesh.isDynamic() ? GL_STREAM_DRAW : GL_STATIC_DRAW);
    }
    size_t offset = 0;
    for (GLuint i = 0; i < channels.size(); ++i) {
        const Channel& channel = channels[i];
        if (!(present >> i & 1)) {
            if (isNew) Forget(i);
            continue;
        }
        if (isNew) Describe(i, channel, offset);
        if (isNew || count != mCount || mesh.version(i) > version) {
            size_t given = std::min(channel.count, count) * channel.size;
            auto bones = i == Mesh::BONES ? WithinBones(mesh) : std::vector<Mesh::BoneWeight>();
            glBufferSubData(GL_ARRAY_BUFFER, GLintptr(offset), GLsizeiptr(given),
                            bones.empty() ? channel.data : bones.data());
            if (given < count * channel.size) {
                std::vector<uint32_t> rest((count * channel.size - given) / 4, channel.fill);
                glBufferSubData(GL_ARRAY_BUFFER, GLintptr(offset + given), GLsizeiptr(rest.size() * 4), rest.data());
            }
        }
        offset += channel.size * mRoom;
    }
    mCount = count;
}

void MeshObject::SendIndices(const Mesh& mesh) {
    size_t total = 0;
    for (size_t i = 0; i < mesh.subMeshCount(); ++i) total += mesh.indices(i).size();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    if (total > mIndexRoom) {
        mIndexRoom = mesh.isDynamic() && mIndexRoom ? total + total / 2 : total;
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mIndexRoom * 4), nullptr,
                     mesh.isDynamic() ? GL_STREAM_DRAW : GL_STATIC_DRAW);
    }
    constexpr GLenum TOPOLOGIES[] = {GL_TRIANGLES, GL_LINES, GL_LINE_STRIP, GL_POINTS};
    parts.clear();
    mHighestIndex = 0;
    size_t first = 0;
    for (size_t i = 0; i < mesh.subMeshCount(); ++i) {
        auto all = mesh.indices(i);
        for (uint32_t index : all) mHighestIndex = std::max(mHighestIndex, index);
        if (!all.empty())
            glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(first * 4), GLsizeiptr(all.size_bytes()), all.data());
        parts.push_back({TOPOLOGIES[mesh.topology(i)], first * 4, GLsizei(all.size())});
        first += all.size();
    }
}

void MeshObject::Upload(const Mesh& mesh) {
    Bind();
    bool hasNewIndices = !isUploaded || mesh.version(Mesh::INDICES) > version;
    size_t countBefore = mCount;
    SendVertices(mesh);
    if (hasNewIndices) SendIndices(mesh);
    if (hasNewIndices || mCount != countBefore) {
        bool hasIndices = std::any_of(parts.begin(), parts.end(), [](const Part& part) { return part.count > 0; });
        isFaulty = hasIndices && mHighestIndex >= mCount;
        if (isFaulty)
            Log::Error("The mesh " + mesh.name + " refers to vertex " + std::to_string(mHighestIndex) + " of " +
                       std::to_string(mCount) + ".");
    }
    version = mesh.version();
    isUploaded = true;
}

MeshObject& Prepare(const Mesh& mesh) {
    if (!mesh.gpu) mesh.gpu = std::make_unique<MeshObject>();
    auto& object = static_cast<MeshObject&>(*mesh.gpu);
    if (!object.isUploaded || (object.version != mesh.version() && mesh.isReadable())) object.Upload(mesh);
    return object;
}

}
