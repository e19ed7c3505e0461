#include "engine/physics/NavMeshData.h"

#include <cstring>
#include <stdexcept>

namespace Orvane {

namespace {
    constexpr char MAGIC[] = {'O', 'V', 'N', 1};    // the last is the version

    struct Writer {
        std::string text{MAGIC, sizeof MAGIC};
        template <class T> void operator()(const T& value) {
            text.append(reinterpret_cast<const char*>(&value), sizeof value);
        }
        template <class T> void operator()(const std::vector<T>& all) {
            (*this)(uint32_t(all.size()));
            text.append(reinterpret_cast<const char*>(all.data()), all.size() * sizeof(T));
        }
    };

    struct Reader {
        std::string_view rest;
        const char* Take(size_t size) {
            if (size > rest.size()) throw std::runtime_error("the file ends too early");
            const char* begin = rest.data();
            rest.remove_prefix(size);
            return begin;
        }
        template <class T> void operator()(T& value) { memcpy(&value, Take(sizeof value), sizeof value); }
        template <class T> void operator()(std::vector<T>& all) {
            uint32_t count = 0;
            (*this)(count);
            const char* begin = Take(count * sizeof(T));
            all.resize(count);
            if (count > 0) memcpy(all.data(), begin, count * sizeof(T));
        }
    };

    // The parts of the file in their order, for either direction.
    void Pass(auto& file, auto& scenery) {
        file(scenery.settings);
        for (auto* triangles : {&scenery.ground, &scenery.solids}) file(triangles->vertices), file(triangles->indices);
    }
    void PassTile(auto& file, auto& tile) {
        file(tile.column), file(tile.row);
        file(tile.vertices), file(tile.polygons);
        file(tile.details), file(tile.detailVertices), file(tile.detailTriangles);
    }
}

std::string NavContent::Bake(NavScenery scenery) {
    scenery.Measure();
    Writer file;
    Pass(file, scenery);
    for (int32_t row = 0; row < scenery.rows; ++row)
        for (int32_t column = 0; column < scenery.columns; ++column)
            if (auto tile = NavTile::Build(scenery, column, row); !tile.polygons.empty()) PassTile(file, tile);
    return std::move(file.text);
}

std::shared_ptr<const NavContent> NavContent::Read(std::string_view text) {
    if (!text.starts_with(std::string_view(MAGIC, sizeof MAGIC)))
        throw std::runtime_error("it is no navigation mesh of this version");
    Reader file{text.substr(sizeof MAGIC)};
    auto content = std::make_shared<NavContent>();
    NavScenery& scenery = content->scenery;
    Pass(file, scenery);
    scenery.Measure();
    std::vector<bool> isKnown(size_t(scenery.columns * scenery.rows));
    while (!file.rest.empty()) {
        NavTile tile;
        PassTile(file, tile);
        bool isIn = tile.column >= 0 && tile.column < scenery.columns && tile.row >= 0 && tile.row < scenery.rows;
        size_t place = isIn ? size_t(tile.row * scenery.columns + tile.column) : 0;
        if (!isIn || isKnown[place]) throw std::runtime_error("a part of it is in a wrong place");
        isKnown[place] = true;
        content->tiles.push_back(tile.ToDetour(scenery));
        if (content->tiles.back().empty()) throw std::runtime_error("a part of it is empty");
    }
    content->heights.Build(scenery.ground);
    return content;
}

}
