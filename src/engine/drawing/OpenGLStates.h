#pragma once
#include <array>

#include "engine/drawing/GraphicsDevice.h"

namespace Orvane::gl {

// Blending, culling, depth and stencil tests as they stand, so that only what differs is switched.
class States {
public:
    States();
    void Set(const Shader::Pass& pass, const DrawCall& call);
    void SetDepth(int compare, bool isWritten);
    void SetMask(int mask);    // the colours written
    void PrepareClear();       // lets the colours and the depth be written

private:
    void SetBlend(const std::array<int, 4>& factors);
    void SetStencil(std::array<int, 5> stencil);

    std::array<int, 4> mBlend{-1, -1, -1, -1};
    std::array<int, 5> mStencil{};
    std::array<float, 2> mOffset{};
    int mCull = -1, mDepth = -1, mMask = -1;
    bool mIsMirrored = false, mIsWritten = false;
};

}
