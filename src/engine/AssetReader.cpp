#include "engine/AssetReader.h"

#include <stdexcept>

#include "base/Json.h"
#include "engine/Bundle.h"
#include "engine/Template.h"
#include "engine/TextAsset.h"
#include "engine/SourceTypes.h"

namespace Orvane {

namespace {
    // Every asset that a readable source names begins so.
    void FindNeeds(const Value& value, std::vector<std::string>& needs) {
        if (value.text().starts_with("Assets/")) needs.push_back(value.text());
        for (auto& item : value.list()) FindNeeds(item, needs);
        for (auto& [name, item] : value.map()) FindNeeds(item, needs);
    }

    Value ReadJson(AssetSource& source) {
        Value value = Json::Parse(source.content);
        FindNeeds(value, source.needs);
        return value;
    }

    AssetMaker ReadText(AssetSource& source) {
        return [content = std::move(source.content)] { return Make<TextAsset>(content); };
    }
    AssetMaker ReadTemplate(AssetSource& source) {
        return [value = ReadJson(source), path = source.path] { return Template::FromSource(value, path); };
    }
    AssetMaker ReadScene(AssetSource& source) {
        return [value = ReadJson(source), path = source.path] { return Make<SceneSource>(value, path); };
    }
    AssetMaker ReadData(AssetSource& source) {
        return [value = ReadJson(source), path = source.path] {
            auto* type = SourceTypes::Find(value["type"].text());
            if (!type || !type->make) throw std::runtime_error("unknown type " + value["type"].ToText());
            return type->make(value, SourceLinks(path));
        };
    }

    constexpr struct { std::string_view extension; AssetMaker (*read)(AssetSource&); } READERS[] = {
        {".prefab", ReadTemplate}, {".scene", ReadScene}, {".asset", ReadData},
    };
}

AssetMaker ReadAsset(AssetSource& source) {
    for (auto& reader : READERS) if (source.path.ends_with(reader.extension)) return reader.read(source);
    return ReadText(source);
}

}
