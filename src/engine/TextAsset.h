#pragma once
#include <cstdint>
#include <span>

#include "engine/Asset.h"

namespace Orvane {

// A file as it is: a text, a table, or whatever nobody reads as something else.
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
