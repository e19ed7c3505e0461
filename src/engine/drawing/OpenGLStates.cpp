#include "engine/drawing/OpenGLStates.h"

#include <algorithm>

#include <epoxy/gl.h>

#include "base/Numbers.h"

namespace Orvane::gl {

namespace {
    int ValueOf(const Shader::State& state, const DrawCall& call) {
        if (!state.property) return state.value;
        auto* value = call.Find(state.property);
        return value && value->kind <= PropertyBlock::VECTOR ? Round<int>(value->vector.x) : 0;
    }

    template <size_t N> std::array<int, N> Values(const Shader::State (&states)[N], const DrawCall& call) {
        std::array<int, N> values;
        for (size_t i = 0; i < N; ++i) values[i] = ValueOf(states[i], call);
        return values;
    }

    GLenum CompareOf(int compare) { return GLenum(GL_NEVER + std::clamp(compare, 0, 7)); }    // in the same order
    void Switch(GLenum what, bool isOn) { isOn ? glEnable(what) : glDisable(what); }
}

States::States() {
    glFrontFace(GL_CW);
    glEnable(GL_SCISSOR_TEST);
    glDisable(GL_DITHER);
}

void States::Set(const Shader::Pass& pass, const DrawCall& call) {
    SetBlend(Values(pass.blend, call));
    if (int cull = ValueOf(pass.cull, call); cull != mCull) {
        mCull = cull;
        Switch(GL_CULL_FACE, cull != Shader::CULL_OFF);
        glCullFace(cull == Shader::CULL_FRONT ? GL_FRONT : GL_BACK);
    }
    if (call.isMirrored != mIsMirrored) glFrontFace((mIsMirrored = call.isMirrored) ? GL_CCW : GL_CW);
    if (call.ignoresDepth) SetDepth(Shader::ALWAYS, false);
    else SetDepth(ValueOf(pass.depth, call), ValueOf(pass.write, call) != 0);
    SetMask(ValueOf(pass.mask, call));
    SetStencil(Values(pass.stencil, call));
    if (pass.offset != mOffset) {
        mOffset = pass.offset;
        Switch(GL_POLYGON_OFFSET_FILL, mOffset[0] != 0 || mOffset[1] != 0);
        glPolygonOffset(mOffset[0], mOffset[1]);
    }
}

void States::SetBlend(const std::array<int, 4>& factors) {
    if (factors == mBlend) return;
    mBlend = factors;
    auto factor = [&](size_t i) {
        constexpr GLenum FACTORS[] = {GL_ZERO,
                                      GL_ONE,
                                      GL_DST_COLOR,
                                      GL_SRC_COLOR,
                                      GL_ONE_MINUS_DST_COLOR,
                                      GL_SRC_ALPHA,
                                      GL_ONE_MINUS_SRC_COLOR,
                                      GL_DST_ALPHA,
                                      GL_ONE_MINUS_DST_ALPHA,
                                      GL_SRC_ALPHA_SATURATE,
                                      GL_ONE_MINUS_SRC_ALPHA};
        return FACTORS[std::clamp(factors[i], 0, 10)];
    };
    Switch(GL_BLEND, factors != std::array<int, 4>{Shader::ONE, Shader::ZERO, Shader::ONE, Shader::ZERO});
    glBlendFuncSeparate(factor(0), factor(1), factor(2), factor(3));
}

void States::SetDepth(int compare, bool isWritten) {
    if (compare == mDepth && isWritten == mIsWritten) return;
    mDepth = compare;
    mIsWritten = isWritten;
    Switch(GL_DEPTH_TEST, compare != Shader::ALWAYS || isWritten);
    glDepthFunc(CompareOf(compare));
    glDepthMask(isWritten);
}

void States::SetMask(int mask) {
    if (mask == mMask) return;
    mMask = mask;
    glColorMask(mask & 1, mask >> 1 & 1, mask >> 2 & 1, mask >> 3 & 1);
}

void States::SetStencil(std::array<int, 5> stencil) {
    bool isOn = stencil[1] != Shader::ALWAYS || stencil[2] != Shader::KEEP;
    if (!isOn) stencil = {};
    if (stencil == mStencil) return;
    mStencil = stencil;
    Switch(GL_STENCIL_TEST, isOn);
    if (!isOn) return;
    constexpr GLenum OPS[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT};
    glStencilFunc(CompareOf(stencil[1]), stencil[0], GLuint(stencil[3]));
    glStencilOp(GL_KEEP, GL_KEEP, OPS[std::clamp(stencil[2], 0, 5)]);
    glStencilMask(GLuint(stencil[4]));
}

void States::PrepareClear() {
    SetMask(15);
    SetDepth(Shader::ALWAYS, true);
    SetStencil({0, Shader::ALWAYS, Shader::KEEP});
    glStencilMask(255);
}

}
