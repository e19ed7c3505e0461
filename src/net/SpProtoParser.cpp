#include "net/SpProtoParser.h"

#include <algorithm>
#include <stdexcept>

#include "base/Text.h"

namespace Orvane {

namespace {
    template <class Number> Number TagOf(const std::string& text, const std::string& owner) {
        if (auto tag = ParseNumber<Number>(text)) return *tag;
        throw std::runtime_error("the tag of " + owner + " in the schema is wrong: " + text);
    }
}

void SpProtoParser::Parse(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        size_t end = text.find_first_of("#{}\n", at);
        if (end == text.npos) break;
        std::string piece(Trim(text.substr(at, end - at)));
        std::replace(piece.begin(), piece.end(), '\t', ' ');
        at = end + 1;
        switch (text[end]) {
            case '{': Open(piece); break;
            case '}': Close(); break;
            case '#': at = std::min(text.find('\n', end), text.size()); [[fallthrough]];
            case '\n': AddField(piece);
        }
    }
}

void SpProtoParser::Open(std::string_view header) {
    if (Contains(header, " ")) {
        auto parts = Split(header, " ", true);
        mProtocol.reset();
        if (parts.size() == 2) mProtocol = SpProtocol{parts[0], TagOf<int32_t>(parts[1], parts[0])};
        return;
    }
    mOuterType = std::move(mType);
    std::string name(header);
    if (name.starts_with('.')) name.erase(0, 1);
    else {
        if (mOuterType) name = mOuterType->name + "." + name;
        if (mProtocol) name = mProtocol->name + "." + name;
    }
    mType = std::make_unique<SpType>(name);
}

void SpProtoParser::AddField(std::string_view line) {
    if (!mType) return;
    auto words = Split(Replace(line, ":", " "), " ", true);
    if (words.size() != 3) return;
    SpField field;
    field.name = SpKey(words[0]).Kept();
    field.tag = TagOf<int16_t>(words[1], mType->name + "." + words[0]);
    field.typeName = words[2];
    field.isTable = field.typeName.starts_with('*');
    if (field.isTable) {
        field.typeName.erase(0, 1);
        size_t key = field.typeName.find('(');
        if (key != 0 && key != std::string::npos) {
            field.keyName = field.typeName.substr(key + 1, field.typeName.find(')') - key - 1);
            field.typeName.resize(key);
        }
    }
    mType->AddField(std::move(field));
}

void SpProtoParser::Close() {
    if (mType) {
        const SpType* type = mTypes.OnNewType(std::move(mType));
        if (mProtocol && type->name == mProtocol->name + ".request") mProtocol->request = type;
        if (mProtocol && type->name == mProtocol->name + ".response") mProtocol->response = type;
        mType = std::move(mOuterType);
    } else if (mProtocol) {
        mTypes.OnNewProtocol(*std::exchange(mProtocol, std::nullopt));
    }
}

}
