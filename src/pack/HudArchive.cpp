#include "pack/HudArchive.h"

#include <stdexcept>

#include "base/File.h"
#include "base/JsonFile.h"
#include "hud/CAtlasMng.h"
#include "hud/CSerialize.h"

namespace Orvane {

namespace {
    Vector4 ReadVector(const Value& list, const Vector4& otherwise) {
        if (list.size() < 4) return otherwise;
        return {list[0].ToFloat(), list[1].ToFloat(), list[2].ToFloat(), list[3].ToFloat()};
    }

    Picture ReadPicture(const std::string& file) {
        const auto content = ReadFile(file);
        if (!content) throw std::runtime_error(file + " can't be read.");
        try {
            return DecodePicture(ToBytes(*content));
        } catch (const std::exception& error) { throw std::runtime_error(file + ": " + error.what()); }
    }
}

std::string MakeHudArchive(const std::string& folder) {
    CAtlasMng atlases;
    for (const std::string& file : ListFiles(folder, false)) {
        if (!file.ends_with(".png")) continue;
        const std::string name = WithoutExtension(FileNameOf(file));
        Asset<Texture2D> texture = Make<Texture2D>(ReadPicture(file));
        const Value options = FileExists(file + ".json") ? ReadJsonFile(file + ".json") : Value();
        ValueMap sprites = options["sprites"].map();
        if (sprites.empty()) sprites.Set(name, options);
        for (auto& [spriteName, place] : sprites) {
            const Vector4 whole(0, 0, texture->width(), texture->height()), rect = ReadVector(place["rect"], whole);
            Asset<Sprite> sprite = Make<Sprite>(texture, Rect{rect.x, rect.y, rect.z, rect.w}, Vector2(0.5f), 100.0f,
                                                ReadVector(place["border"], {}));
            sprite->name = spriteName;
            atlases.AddSpriteByPath(sprite, name);
        }
    }
    CSerialize archive(SerializeType::write, {}, 0);
    atlases.Serialize(archive);
    return std::string(reinterpret_cast<const char*>(archive.GetBuffer().data()), size_t(archive.GetBufferSize()));
}

}
