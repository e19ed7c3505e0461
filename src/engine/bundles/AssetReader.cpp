#include "engine/bundles/AssetReader.h"

#include <stdexcept>

#include "base/Fields.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/SourceTypes.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/ShaderVariants.h"
#include "engine/drawing/Sprite.h"
#include "engine/motion/AnimationClip.h"
#include "engine/objects/TextAsset.h"
#include "engine/physics/NavMeshData.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioDecoder.h"
#include "engine/sound/Synthesiser.h"
#include "engine/sound/VideoClip.h"
#include "engine/sound/VideoDecoder.h"
#include "engine/widgets/Font.h"

namespace Orvane {

namespace {
    // Sources name other assets by their paths, which all begin with "Assets/".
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

    // Shaders include texts, which may include others.
    void FindIncludes(AssetSource& source) {
        for (auto& line : Split(source.content, "\n"))
            if (auto words = Split(Trim(line), " ", true); words.size() > 1 && words[0] == "include")
                source.needs.push_back(words[1]);
    }

    AssetMaker ReadText(AssetSource& source) {
        if (source.path.ends_with(".txt") && !source.path.ends_with(".lua.txt")) FindIncludes(source);
        return [content = std::move(source.content)]() mutable { return Make<TextAsset>(std::move(content)); };
    }

    // The options of a sprite. They stand among those of its picture, as in "ok.png.json"; if the picture has several
    // sprites, "sprites" has them for each by name.
    struct SpriteOptions {
        Rect rect;    // without it the whole picture
        Vector2 pivot{0.5f, 0.5f};
        float pixelsPerUnit = 100;
        Vector4 border;
        FIELDS(SpriteOptions, rect, pivot, pixelsPerUnit, border)
        Rect In(int width, int height) const { return rect.width > 0 ? rect : Rect{0, 0, float(width), float(height)}; }
    };
    struct PictureOptions : SpriteOptions {
        Filter filter = Filter::Linear;
        Wrap wrap = Wrap::Repeat;
        bool mipmaps = false;
        Value sprites;
        FIELDS_AFTER(SpriteOptions, PictureOptions, filter, wrap, mipmaps, sprites)
    };

    AssetMaker ReadSprite(AssetSource& source) {
        source.needs.push_back(source.path);
        SpriteOptions options;
        ReadFields(options, source.options);    // its picture warns of mistakes
        return [options, path = source.path]() -> std::shared_ptr<Resource> {
            auto texture = Bundle::Find<Texture2D>(path);
            if (!texture) throw std::runtime_error("its picture is missing");
            return Make<Sprite>(texture, options.In(texture->width(), texture->height()), options.pivot,
                                options.pixelsPerUnit, options.border);
        };
    }

    PictureOptions ReadOptions(const Value& from, const std::string& path, const Picture& picture) {
        PictureOptions options;
        if (from.IsNone()) return options;
        SourceLinks links(path + ".json");
        auto check = [&](const SpriteOptions& sprite, const std::string& place) {
            Rect rect = sprite.In(picture.width, picture.height);
            if (rect.x < 0 || rect.y < 0 || rect.xMax() > float(picture.width) || rect.yMax() > float(picture.height))
                links.Complain(place + "rect reaches beyond the picture");
        };
        links.Read(options, from, "");
        check(options, "");
        for (auto& [name, source] : options.sprites.map()) {
            SpriteOptions sprite;
            links.Read(sprite, source, name);
            check(sprite, name + ".");
        }
        return options;
    }

    AssetMaker ReadPicture(AssetSource& source) {
        if (!source.part.empty()) return ReadSprite(source);
        auto bytes = reinterpret_cast<const uint8_t*>(source.content.data());
        Picture picture = DecodePicture({bytes, source.content.size()});
        PictureOptions options = ReadOptions(source.options, source.path, picture);
        return [picture = std::move(picture), options] {
            auto texture = Make<Texture2D>(picture, options.mipmaps);
            texture->filter = options.filter;
            texture->wrap = options.wrap;
            return texture;
        };
    }

    AssetMaker ReadRecording(AssetSource& source) {
        auto file = std::make_shared<const std::string>(std::move(source.content));
        AudioDecoder{file};    // throws what is wrong with it
        return [file] { return Make<AudioClip>(file); };
    }
    // The synthesiser passes over names that it doesn't know.
    void CheckSound(const Value& sound, const SourceLinks& links) {
        links.CheckNames(sound, "",
                         {"length", "volume", "seed", "loop", "echo", "hall", "voices", "tempo", "instruments",
                          "sections", "order"});
        auto check = [&](const Value& voices, const std::string& place) {
            for (auto& voice : voices.list())
                links.CheckNames(voice, place,
                                 {"wave", "pitch", "volume", "low", "high", "band", "ring", "vibrato", "delay",
                                  "length", "release", "place"});
        };
        check(sound["voices"], "voices");
        for (auto& [name, voices] : sound["instruments"].map()) check(voices, name);
    }
    AssetMaker ReadSound(AssetSource& source) {
        Value value = ReadJson(source);
        auto sound = std::make_shared<const Synthesiser>(value);
        CheckSound(value, SourceLinks(source.path));
        return [sound] {
            return Make<AudioClip>(sound->channels(), int(Synthesiser::RATE), sound->frames(),
                                   [sound] { return sound->Samples(); });
        };
    }

    AssetMaker ReadVideo(AssetSource& source) {
        static const std::atomic<bool> isStopped = false;
        auto file = std::make_shared<const std::string>(std::move(source.content));
        double length = VideoDecoder(file, isStopped).length();    // throws what is wrong with it
        return [file, length] { return Make<VideoClip>(file, length); };
    }

    AssetMaker ReadFont(AssetSource& source) {
        return [content = std::move(source.content)] {
            return Make<Font>(std::vector<uint8_t>(content.begin(), content.end()));
        };
    }
    AssetMaker ReadShader(AssetSource& source) {
        FindIncludes(source);
        return [content = std::move(source.content), path = source.path] { return Make<Shader>(content, path); };
    }

    Asset<Shader> FindShader(const Value& name) {
        Asset<Shader> shader;
        if (SourceLinks("")(name, shader) && shader) return shader;
        // By its own name it is only found once it is loaded.
        const char* hint = name.text().starts_with("Assets/") ? "" : "; name its file, \"Assets/...\"";
        throw std::runtime_error("there is no shader " + name.ToText() + hint);
    }

    // {"variants": [{"shader": "Orvane/UI", "keywords": ["CLIP"]}]}
    AssetMaker ReadVariants(AssetSource& source) {
        return [value = ReadJson(source), links = SourceLinks(source.path)] {
            links.CheckNames(value, "", {"variants"});
            auto variants = Make<ShaderVariants>();
            for (auto& row : value["variants"].list()) {
                links.CheckNames(row, "variants", {"shader", "keywords"});
                auto& variant = variants->variants.emplace_back(FindShader(row["shader"]));
                for (auto& keyword : row["keywords"].list()) variant.keywords.push_back(keyword.text());
            }
            return variants;
        };
    }

    struct MaterialSource {
        Value shader;
        std::vector<std::string> keywords;
        int renderQueue = -1;
        bool enableInstancing = true;
        FIELDS(MaterialSource, shader, keywords, renderQueue, enableInstancing)
    };
    // What the shader declares as a colour may also be a list: without its fourth number it is opaque.
    void SetProperty(Material& material, std::string_view name, const Value& from, const SourceLinks& links) {
        const Shader::Property* property = material.shader()->FindProperty(name);
        if (!property) links.Complain(material.shader()->name + " has no property " + std::string(name));
        bool isColor = property && property->kind == Shader::COLOR;
        Asset<Texture> texture;
        Color color;
        Vector4 vector;
        if (from.IsNumber()) material.SetFloat(name, from.ToFloat());
        else if (!isColor && ReadValue(from, vector, links)) material.SetVector(name, vector);
        else if (ReadValue(from, color, links)) material.SetColor(name, color);
        else if (links(from, texture)) material.SetTexture(name, texture);
        else throw std::runtime_error(std::string(name) + " can't be " + Json::Write(from));
    }

    // {"shader": "Orvane/UI", "keywords": ["CLIP"], "renderQueue": 3000, "enableInstancing": false, "_MainTex":
    // "Assets/a.png", "_Color": "#FF0000", "_Size": 2}
    AssetMaker ReadMaterial(AssetSource& source) {
        return [value = ReadJson(source), links = SourceLinks(source.path)] {
            SourceLinks::Names properties;
            for (auto& [name, item] : value.map())
                if (name.starts_with('_')) properties.push_back(name);
            MaterialSource from;
            links.Read(from, value, "", properties);
            auto material = Make<Material>(FindShader(from.shader));
            material->set_renderQueue(from.renderQueue);
            material->enableInstancing = from.enableInstancing;
            for (auto& keyword : from.keywords) material->EnableKeyword(keyword);
            for (auto name : properties) SetProperty(*material, name, value[name], links);
            return material;
        };
    }

    // {"vertices": [[x, y, z], ...], "triangles": [[0, 1, 2, ...]]}: one list of triangles for each sub-mesh. One that
    // follows bones has their names, where each stands in the model, unturned, and for each vertex up to four of them
    // with their shares: {"bones": ["Bip001 Head", ...], "bindPoses": [[x, y, z], ...], "weights": [[bone, share, bone,
    // share], ...]}
    struct MeshSource {
        std::vector<Vector3> vertices, normals;
        std::vector<Vector4> tangents;
        std::vector<Color> colors;
        std::vector<Vector2> uv, uv2;
        std::vector<std::vector<uint32_t>> triangles;
        std::vector<std::string> bones;
        std::vector<Vector3> bindPoses;
        std::vector<std::vector<float>> weights;
        template <class F> static void Fields(F& field) {
            field("vertices", &MeshSource::vertices);
            field("normals", &MeshSource::normals);
            field("tangents", &MeshSource::tangents);
            field("colors", &MeshSource::colors);
            field("uv", &MeshSource::uv);
            field("uv2", &MeshSource::uv2);
            field("triangles", &MeshSource::triangles);
            field("bones", &MeshSource::bones);
            field("bindPoses", &MeshSource::bindPoses);
            field("weights", &MeshSource::weights);
        }

        std::vector<Mesh::BoneWeight> BoneWeights() const {
            if (bones.size() != bindPoses.size()) throw std::runtime_error("not every bone has a bind pose");
            if (weights.size() != (bones.empty() ? 0 : vertices.size()))
                throw std::runtime_error("not every vertex has its bones");
            std::vector<Mesh::BoneWeight> all(weights.size());
            for (size_t i = 0; i < weights.size(); ++i) {
                auto& pairs = weights[i];
                float sum = 0;
                bool isGood = pairs.size() % 2 == 0 && pairs.size() <= 8;
                for (size_t b = 0; isGood && b < pairs.size() / 2; ++b) {
                    float bone = pairs[b * 2], share = pairs[b * 2 + 1];
                    isGood = bone >= 0 && bone < float(bones.size()) && share >= 0 && share < INFINITY;
                    if (!isGood) break;
                    all[i].bones[b] = uint32_t(bone);
                    sum += all[i].weights[b] = share;
                }
                if (!isGood || !(sum > 0)) throw std::runtime_error("wrong bones at vertex " + std::to_string(i));
                for (float& share : all[i].weights) share /= sum;
            }
            return all;
        }
    };
    AssetMaker ReadMesh(AssetSource& source) {
        MeshSource from;
        Value value = Json::Parse(source.content);
        SourceLinks::Names known;
        auto none = [](const Value&, auto&) { return false; };
        ForFields(from, [&](std::string_view name, auto& field) {
            known.push_back(name);
            if (value.Has(name) && !ReadValue(value[name], field, none))
                throw std::runtime_error(std::string(name) + " can't be read");
        });
        SourceLinks(source.path).CheckNames(value, "", known);
        for (auto& list : from.triangles)
            for (uint32_t index : list)
                if (index >= from.vertices.size()) throw std::runtime_error("a triangle beyond the vertices");
        return [weights = from.BoneWeights(), from = std::move(from)] {
            auto mesh = Make<Mesh>();
            mesh->set_vertices(from.vertices);
            mesh->set_normals(from.normals);
            mesh->set_tangents(from.tangents);
            if (!from.colors.empty()) mesh->set_colors(from.colors);
            mesh->set_uv(from.uv, 0);
            mesh->set_uv(from.uv2, 1);
            mesh->set_subMeshCount(from.triangles.size());
            for (size_t i = 0; i < from.triangles.size(); ++i) mesh->set_indices(from.triangles[i], i);
            if (from.normals.empty()) mesh->RecalculateNormals();
            std::vector<Matrix4> bindPoses;
            for (auto& place : from.bindPoses) bindPoses.push_back(Trs(-place, {}, Vector3(1)));
            mesh->set_bindPoses(bindPoses);
            mesh->set_boneWeights(weights);
            return mesh;
        };
    }

    AssetMaker ReadMotion(AssetSource& source) {
        Value value = Json::Parse(source.content);
        SourceLinks(source.path).CheckNames(value, "", {"length", "wrap", "poses"});
        return AnimationClip::Read(value);
    }
    AssetMaker ReadNavMesh(AssetSource& source) {
        return [content = NavContent::Read(source.content)] { return Make<NavMeshData>(content); };
    }

    AssetMaker ReadTemplate(AssetSource& source) {
        return [value = ReadJson(source), path = source.path] { return Template::FromSource(value, path); };
    }
    AssetMaker ReadScene(AssetSource& source) {
        return [value = ReadJson(source), path = source.path] {
            SourceLinks links(path);
            links.CheckNames(value, "", {"objects", "lightmaps"});
            if (!value["objects"].IsList()) links.Refuse("objects", value["objects"]);
            return Make<SceneSource>(value, path);
        };
    }
    AssetMaker ReadData(AssetSource& source) {
        return [value = ReadJson(source), path = source.path] {
            if (!value.Has("type")) throw std::runtime_error("it has no \"type\"");
            auto* type = SourceTypes::Find(value["type"].text());
            if (!type || !type->make) throw std::runtime_error("unknown type " + value["type"].ToText());
            return type->make(value, SourceLinks(path));
        };
    }

    constexpr struct {
        std::string_view extension;
        AssetMaker (*read)(AssetSource&);
    } READERS[] = {
        {".png", ReadPicture},   {".jpg", ReadPicture},   {".ttf", ReadFont},
        {".otf", ReadFont},      {".shader", ReadShader}, {".shadervariants", ReadVariants},
        {".mat", ReadMaterial},  {".mesh", ReadMesh},     {".prefab", ReadTemplate},
        {".scene", ReadScene},   {".asset", ReadData},    {".wav", ReadRecording},
        {".ogg", ReadRecording}, {".sound", ReadSound},   {".anim", ReadMotion},
        {".nav", ReadNavMesh},   {".mp4", ReadVideo},     {".webm", ReadVideo},
    };
}

AssetMaker ReadAsset(AssetSource& source) {
    for (auto& reader : READERS)
        if (source.path.ends_with(reader.extension)) return reader.read(source);
    return ReadText(source);
}

}
