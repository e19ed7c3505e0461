#include "engine/drawing/RenderTexture.h"

#include <algorithm>
#include <vector>

#include "base/Make.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr double KEPT_SECONDS = 10;    // how long a temporary texture is kept for its next user

    struct Temporary {
        std::shared_ptr<RenderTexture> texture;
        double freeSince;    // by Time::realtime(); -1: in use
    };
    std::vector<Temporary>& temporaries = *new std::vector<Temporary>;
}

RenderTexture::RenderTexture(int width, int height, int depthBits, PixelFormat format, int samples)
    : Texture(std::clamp(width, 1, Texture2D::MAX_SIDE), std::clamp(height, 1, Texture2D::MAX_SIDE), format),
      mDepthBits(depthBits),
      mSamples(samples) {
    wrap = Wrap::Clamp;
}

std::shared_ptr<RenderTexture> RenderTexture::Like(const RenderTexture& other) {
    return Make<RenderTexture>(other.width(), other.height(), other.depthBits(), other.format(), other.samples());
}

bool RenderTexture::Create() {
    Graphics::device().Upload(*this);
    return IsCreated();
}

Picture RenderTexture::Read() const { return Graphics::device().Read(this); }

Asset<RenderTexture> RenderTexture::GetTemporary(int width, int height, int depthBits, PixelFormat format,
                                                 int samples) {
    width = std::max(width, 1);
    height = std::max(height, 1);
    for (auto& known : temporaries) {
        RenderTexture& texture = *known.texture;
        if (known.freeSince < 0 || texture.width() != width || texture.height() != height ||
            texture.mDepthBits != depthBits || texture.format() != format || texture.mSamples != samples)
            continue;
        known.freeSince = -1;
        texture.filter = Filter::Linear;
        texture.wrap = Wrap::Clamp;
        return known.texture;
    }
    temporaries.push_back({Make<RenderTexture>(width, height, depthBits, format, samples), -1});
    temporaries.back().texture->name = "temporary";
    return temporaries.back().texture;
}

void RenderTexture::ReleaseTemporary(const Asset<RenderTexture>& texture) {
    for (auto& known : temporaries)
        if (known.texture.get() == texture.get()) known.freeSince = Time::realtime();
}

void RenderTexture::FreeUnused() {
    std::erase_if(temporaries, [](auto& known) {
        return known.texture->life().IsOver() ||
               (known.freeSince >= 0 && Time::realtime() - known.freeSince > KEPT_SECONDS);
    });
}

}
