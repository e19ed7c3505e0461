#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "engine/drawing/Sprite.h"
#include "engine/system/Background.h"
#include "engine/system/Http.h"

namespace Orvane {

namespace {
    std::span<const uint8_t> BytesOf(const std::string& text) {
        return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
    }
}

Asset<Sprite> CommonHelper::ReadSpriteFile(const std::string& path) {
    if (!Contains(path, "://")) return {};
    auto request = Http::Get(path);
    request->Wait();
    Asset<Texture2D> texture = request->isGood() ? Texture2D::Decode(BytesOf(request->body()), path) : nullptr;
    return texture ? Asset<Sprite>(Make<Sprite>(texture)) : Asset<Sprite>();
}

Asset<Texture2D> CommonHelper::ReadTextureFile(const std::string& path) {
    auto file = ReadFile(path);
    return file ? Texture2D::Decode(BytesOf(*file), path) : nullptr;
}

Task<Asset<Texture2D>> CommonHelper::ReadTextureFileAsync(std::string path) {
    auto request = Http::Get(path);
    co_await request->Done();
    if (!request->isGood()) co_return Asset<Texture2D>();
    try {
        Picture picture = co_await Background([request] { return DecodePicture(BytesOf(request->body())); });
        co_return Asset<Texture2D>(Make<Texture2D>(picture));
    } catch (const std::exception& error) {
        LogHelper::Error(Format("Can not read picture {0}. {1}", path, error.what()));
        co_return Asset<Texture2D>();
    }
}

}
