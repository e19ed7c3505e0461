#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/drawing/BuiltinShaders.h"
#include "engine/drawing/OpenGLObjects.h"
#include "engine/drawing/Texture2D.h"

namespace Orvane::gl {

ProgramObject::~ProgramObject() {
    if (bound.program == id) {
        glUseProgram(0);
        bound.program = 0;
    }
    glDeleteProgram(id);
}

void ProgramObject::Use() const {
    if (bound.program == id) return;
    glUseProgram(id);
    bound.program = id;
}

namespace {
    std::string LogOf(GLuint id, auto getSize, auto getLog) {
        GLint size = 0;
        getSize(id, GL_INFO_LOG_LENGTH, &size);
        std::string text(size_t(std::max(size, 1)), '\0');
        getLog(id, size, nullptr, text.data());
        return std::string(Trim(text.c_str()));
    }

    struct Stage {
        GLuint id;
        Stage(GLenum kind, const std::string& source) : id(glCreateShader(kind)) {
            const char* text = source.c_str();
            glShaderSource(id, 1, &text, nullptr);
            glCompileShader(id);
            GLint isGood = 0;
            glGetShaderiv(id, GL_COMPILE_STATUS, &isGood);
            if (isGood) return;
            std::string reason = LogOf(id, glGetShaderiv, glGetShaderInfoLog);
            glDeleteShader(id);
            throw std::runtime_error((kind == GL_VERTEX_SHADER ? "vertex: " : "fragment: ") + reason);
        }
        ~Stage() { glDeleteShader(id); }
    };

    void FindUniforms(ProgramObject& program) {
        GLint count = 0;
        glGetProgramiv(program.id, GL_ACTIVE_UNIFORMS, &count);
        GLuint unit = 0;
        for (GLuint i = 0; i < GLuint(count); ++i) {
            char text[256];
            GLint size = 0;
            GLenum type = 0;
            glGetActiveUniform(program.id, i, sizeof text, nullptr, &size, &type, text);
            GLint location = glGetUniformLocation(program.id, text);
            std::string_view name = text;
            if (name.ends_with("[0]")) name.remove_suffix(3);
            if (location < 0 || name.ends_with("_TexelSize")) continue;    // in a block, or set with its texture
            if (type == GL_SAMPLER_2D) {
                if (unit == Bound::UNITS) throw std::runtime_error("too many textures");
                glUniform1i(location, GLint(unit));
                GLint sizeLocation = glGetUniformLocation(program.id, (std::string(name) + "_TexelSize").c_str());
                program.samplers.push_back({unit++, PropertyId(name).id, sizeLocation});
            } else if (name == "boneMatrices") {
                glUniform1i(location, GLint(NumberStream::BONES));
            } else if (type == GL_SAMPLER_BUFFER && name.ends_with("List")) {
                name.remove_suffix(std::string_view("List").size());
                GLint range = glGetUniformLocation(program.id, (std::string(name) + "Range").c_str());
                program.lists.push_back({PropertyId(name).id, location, range});
            } else {
                program.uniforms.push_back({location, type, size, PropertyId(name).id});
            }
        }
    }
}

std::unique_ptr<ProgramObject> Compile(const Shader& shader, const Shader::Pass& pass, uint64_t keywords) {
    Stage vertex(GL_VERTEX_SHADER, VertexSource(shader, pass, keywords));
    Stage fragment(GL_FRAGMENT_SHADER, FragmentSource(shader, pass, keywords));
    auto program = std::make_unique<ProgramObject>();
    program->id = glCreateProgram();
    glAttachShader(program->id, vertex.id);
    glAttachShader(program->id, fragment.id);
    glLinkProgram(program->id);
    for (GLuint stage : {vertex.id, fragment.id}) glDetachShader(program->id, stage);    // else the program keeps them
    GLint isGood = 0;
    glGetProgramiv(program->id, GL_LINK_STATUS, &isGood);
    if (!isGood) throw std::runtime_error(LogOf(program->id, glGetProgramiv, glGetProgramInfoLog));
    program->Use();
    GLuint block = glGetUniformBlockIndex(program->id, "View");
    if (block != GL_INVALID_INDEX) glUniformBlockBinding(program->id, block, 0);
    FindUniforms(*program);
    return program;
}

namespace {
    size_t PartsOf(GLenum type) {    // 0: of a kind that can't be set
        switch (type) {
            case GL_FLOAT:
            case GL_INT:
            case GL_BOOL: return 1;
            case GL_FLOAT_VEC2: return 2;
            case GL_FLOAT_VEC3: return 3;
            case GL_FLOAT_VEC4: return 4;
            default: return 0;
        }
    }

    // Missing values are 0; lists that are too short are filled up.
    void SetUniform(const ProgramObject::Uniform& uniform, const PropertyBlock::Value* value) {
        size_t parts = PartsOf(uniform.type);
        if (parts == 0) return;
        static auto& numbers = *new std::vector<float>;
        numbers.assign(parts * size_t(uniform.count), 0);
        if (value && value->kind <= PropertyBlock::VECTOR) {
            std::memcpy(numbers.data(), &value->vector.x, std::min(numbers.size(), size_t(4)) * sizeof(float));
        } else if (value && value->kind != PropertyBlock::TEXTURE) {
            size_t stored = value->kind == PropertyBlock::FLOATS ? 1 : 4;
            for (size_t i = 0; i < size_t(uniform.count) && (i + 1) * stored <= value->numbers.size(); ++i)
                std::copy_n(&value->numbers[i * stored], std::min(parts, stored), &numbers[i * parts]);
        }
        const float* data = numbers.data();
        switch (uniform.type) {
            case GL_FLOAT: return glUniform1fv(uniform.location, uniform.count, data);
            case GL_FLOAT_VEC2: return glUniform2fv(uniform.location, uniform.count, data);
            case GL_FLOAT_VEC3: return glUniform3fv(uniform.location, uniform.count, data);
            case GL_FLOAT_VEC4: return glUniform4fv(uniform.location, uniform.count, data);
            default: return glUniform1i(uniform.location, Round<int>(data[0]));
        }
    }

    struct Numbers {
        std::span<const float> all;
        size_t each;    // for one instance: 4, or 1
    };
    Numbers NumbersOf(const PropertyBlock::Value* value) {
        static const float none[4] = {};
        if (value && value->kind <= PropertyBlock::VECTOR) return {{&value->vector.x, 4}, 4};
        if (!value || value->numbers.empty()) return {none, 4};
        return {value->numbers, value->kind == PropertyBlock::FLOATS ? 1u : 4u};
    }
}

void ProgramObject::SetLists(const DrawCall& call, NumberStream& numbers) const {
    size_t size = 0;
    for (auto& list : lists) size += (NumbersOf(call.Find(list.property)).all.size_bytes() + 15) / 16 * 16;
    Stream::Piece piece = numbers.Take(size);
    size_t at = 0;
    for (auto& list : lists) {
        auto [all, each] = NumbersOf(call.Find(list.property));
        std::memcpy(piece.memory + at, all.data(), all.size_bytes());
        auto first = GLint((piece.offset + at) / (each * sizeof(float)));
        glUniform1i(list.location, GLint(each == 1 ? NumberStream::SINGLE : NumberStream::FOURFOLD));
        glUniform2i(list.rangeLocation, first, first + GLint(all.size() / each) - 1);
        at += (all.size_bytes() + 15) / 16 * 16;
    }
    numbers.Send(piece);
}

void ProgramObject::SetValues(const DrawCall& call, NumberStream& numbers) {
    std::array<const Texture*, Bound::UNITS> textures;
    for (auto& sampler : samplers) {    // all of them before the first is bound: an upload takes unit 0
        const PropertyBlock::Value* value = call.Find(sampler.property);
        const Texture* texture = value ? value->texture.get() : nullptr;
        textures[sampler.unit] = texture ? texture : Texture2D::White().get();
        Prepare(*textures[sampler.unit]);
    }
    Use();
    for (auto& sampler : samplers) {
        const Texture& texture = *textures[sampler.unit];
        BindForReading(texture, sampler.unit);
        if (sampler.sizeLocation < 0) continue;
        auto width = float(texture.width()), height = float(texture.height());
        glUniform4f(sampler.sizeLocation, 1 / width, 1 / height, width, height);
    }
    if (!lists.empty()) SetLists(call, numbers);

    std::array<uint64_t, 5> now{};
    for (size_t i = 0; i < now.size(); ++i) now[i] = call.properties[i] ? call.properties[i]->version() : 0;
    if (now == versions) return;
    versions = now;
    for (auto& uniform : uniforms) SetUniform(uniform, call.Find(uniform.property));
}

}
