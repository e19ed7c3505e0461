#pragma once
#include <cstdint>
#include <span>

#include "engine/objects/Asset.h"

namespace Orvane {

// The unchanged content of a file: a text, a table, or any file that is no other kind of asset.
class TextAsset : public Resource {
public:
    explicit TextAsset(std::string content) : mContent(std::move(content)) {}

    const std::string& text() const { return mContent; }
    std::span<const uint8_t> bytes() const {
        return {reinterpret_cast<const uint8_t*>(mContent.data()), mContent.size()};
    }

private:
    void OnUnload() override { mContent = {}; }
    std::string mContent;
};

}
