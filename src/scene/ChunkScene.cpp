#include "scene/ChunkScene.h"

#include <cstring>
#include <stdexcept>

#include "core/LogHelper.h"

namespace Orvane {

namespace {
    // Reads little-endian numbers. Throws past the end of the bytes.
    class Reader {
    public:
        explicit Reader(std::string_view bytes) : mRest(bytes) {}

        template <class T> T Number() {
            T value;
            std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
            return value;
        }
        std::string Text() {
            uint32_t length = 0;
            for (int shift = 0;; shift += 7) {
                auto part = Number<uint8_t>();
                if (shift >= 28 && part > 0xF) Fail();
                length |= uint32_t(part & 0x7F) << shift;
                if (!(part & 0x80)) break;
            }
            return std::string(Take(length));
        }
        Vector3 Vector() {
            float x = Number<float>(), y = Number<float>();
            return {x, y, Number<float>()};
        }
        Quaternion Rotation() {
            Vector3 v = Vector();
            return {Number<float>(), v.x, v.y, v.z};
        }
        // Reads a number of elements; throws if the rest of the file is too short for them.
        size_t Count(size_t bytesEach) {
            auto count = Number<int32_t>();
            if (count < 0 || size_t(count) > mRest.size() / bytesEach) Fail();
            return size_t(count);
        }
        [[noreturn]] static void Fail() { throw std::runtime_error("the chunk file is damaged"); }

    private:
        std::string_view Take(size_t size) {
            if (size > mRest.size()) Fail();
            std::string_view taken = mRest.substr(0, size);
            mRest.remove_prefix(size);
            return taken;
        }
        std::string_view mRest;
    };

    class Writer {
    public:
        std::string bytes;
        template <class T> void Number(T value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof(T)); }
        void Text(std::string_view text) {
            size_t length = text.size();
            for (; length >= 0x80; length >>= 7) Number(uint8_t(length | 0x80));
            Number(uint8_t(length));
            bytes += text;
        }
        void Vector(const Vector3& v) {
            for (float part : {v.x, v.y, v.z}) Number(part);
        }
    };

    std::unique_ptr<OctreeNode> ReadNode(Reader& reader, int32_t childIndex, OctreeNode* parent, int depth) {
        if (depth > OctreeNode::MAX_DEPTH) Reader::Fail();
        auto node = std::make_unique<OctreeNode>();
        node->parent = parent;
        node->childIndex = childIndex;
        node->center = reader.Vector();
        node->size = reader.Vector() * 2.0f;
        node->objects.resize(reader.Count(2));
        for (auto& index : node->objects) index = reader.Number<uint16_t>();
        if (reader.Number<uint8_t>() == 0) return node;
        node->children.resize(8);
        for (int32_t i = 0; i < 8; ++i)
            if (reader.Number<uint8_t>() == 1)
                node->children[size_t(i)] = ReadNode(reader, i + 1, node.get(), depth + 1);
        return node;
    }

    void WriteNode(Writer& writer, const OctreeNode& node) {
        writer.Vector(node.center);
        writer.Vector(node.size / 2.0f);
        writer.Number(int32_t(node.objects.size()));
        for (uint16_t index : node.objects) writer.Number(index);
        writer.Number(uint8_t(!node.children.empty()));
        for (auto& child : node.children) {
            writer.Number(uint8_t(child != nullptr));
            if (child) WriteNode(writer, *child);
        }
    }

    ChunkObject ReadObject(Reader& reader) {
        ChunkObject object;
        object.parent = reader.Text();
        object.name = reader.Text();
        object.prefab = reader.Text();
        object.center = reader.Vector();
        object.extents = reader.Vector();
        object.pos = reader.Vector();
        object.scale = reader.Vector();
        object.rotation = reader.Rotation();
        object.lights.resize(reader.Count(2));
        for (auto& light : object.lights) {
            auto index = reader.Number<int16_t>();
            if (index == -1) continue;
            Vector3 scale = reader.Vector();
            light = LightParam{index, Vector4(scale, reader.Number<float>())};
        }
        return object;
    }

    void WriteObject(Writer& writer, const ChunkObject& object) {
        for (auto* text : {&object.parent, &object.name, &object.prefab}) writer.Text(*text);
        for (auto* vector : {&object.center, &object.extents, &object.pos, &object.scale}) writer.Vector(*vector);
        for (float part : {object.rotation.x, object.rotation.y, object.rotation.z, object.rotation.w})
            writer.Number(part);
        writer.Number(int32_t(object.lights.size()));
        for (auto& light : object.lights) {
            writer.Number(light ? light->lightIndex : int16_t(-1));
            for (int i = 0; light && light->lightIndex != -1 && i < 4; ++i) writer.Number(light->param[i]);
        }
    }
}

std::unique_ptr<ChunkScene> ChunkScene::LoadScene(std::string_view bytes) {
    Reader reader(bytes);
    auto scene = std::make_unique<ChunkScene>();
    scene->Magic = reader.Text();
    scene->Version = reader.Number<int32_t>();
    if (scene->Version != 1 && scene->Version != 2) return scene;
    if (scene->Version == 2) scene->name = reader.Text();
    scene->tree.count = reader.Number<int32_t>();
    scene->tree.minsize = reader.Number<float>();
    scene->tree.rootNode = ReadNode(reader, 1, nullptr, 1);
    scene->tree.rootNode->GenerateUuid();
    scene->items.reserve(reader.Count(70));    // 70 bytes: the smallest size of an object
    for (size_t i = scene->items.capacity(); i > 0; --i) scene->items.push_back(ReadObject(reader));
    scene->ConvertTree();
    for (OctreeNode* node : scene->flattree)
        for (uint16_t index : node->objects)
            if (index >= scene->items.size()) Reader::Fail();
    return scene;
}

std::string ChunkScene::Write() const {
    Writer writer;
    writer.Text(Magic);
    writer.Number(int32_t(2));
    writer.Text(name);
    writer.Number(tree.count);
    writer.Number(tree.minsize);
    WriteNode(writer, *tree.rootNode);
    writer.Number(int32_t(items.size()));
    for (auto& item : items) WriteObject(writer, item);
    return std::move(writer.bytes);
}

void ChunkScene::ConvertTree() {
    flattree.clear();
    if (tree.rootNode) flattree.push_back(tree.rootNode.get());
    for (size_t i = 0; i < flattree.size(); ++i)
        for (auto& child : flattree[i]->children)
            if (child) flattree.push_back(child.get());
}

IntersectResult boxContainsBox(const Bounds& box1, const Bounds& box2) {
    bool isInside = true;
    for (int i = 0; i < 3; ++i) {
        if (box1.min()[i] > box2.max()[i] || box1.max()[i] < box2.min()[i]) return IntersectResult::Out;
        isInside = isInside && box1.min()[i] <= box2.min()[i] && box1.max()[i] >= box2.max()[i];
    }
    return isInside ? IntersectResult::In : IntersectResult::Partial;
}

Octree::Octree(const Vector3& center, const Vector3& size, float minsize)
    : minsize(minsize), rootNode(std::make_unique<OctreeNode>()) {
    rootNode->center = center;
    rootNode->size = size;
}

void Octree::AddObject(const ChunkObject& item, uint16_t index) {
    Bounds box{item.center, item.extents};
    if (boxContainsBox(rootNode->bounds(), box) != IntersectResult::In)
        return LogHelper::Error("can not contains items bounds");
    rootNode->Add(box, index, minsize);
    ++count;
}

void OctreeNode::Add(const Bounds& box, uint16_t index, float minsize) {
    OctreeNode* node = this;
    for (int depth = 1; depth < MAX_DEPTH; ++depth) {
        if (node->children.empty()) {
            Vector3 half = node->size / 2.0f;
            if (half.x < minsize || half.y < minsize || half.z < minsize) break;
            node->children.resize(8);
        }
        OctreeNode* inner = nullptr;
        for (int32_t i = 0; i < 8 && !inner; ++i)
            if (boxContainsBox(node->getChildBound(i), box) == IntersectResult::In) inner = &node->getChild(i);
        if (!inner) break;
        node = inner;
    }
    node->objects.push_back(index);
}

Bounds OctreeNode::getChildBound(int32_t index) const {
    // Children 4 to 7 are the lower ones; x changes with bit 0 of the index, z with bit 1.
    Vector3 side(index & 1 ? 1 : -1, index < 4 ? 1 : -1, index & 2 ? 1 : -1);
    return {center + side * size / 4.0f, size / 4.0f};
}

OctreeNode& OctreeNode::getChild(int32_t index) {
    if (children.empty()) children.resize(8);
    auto& child = children[size_t(index)];
    if (child) return *child;
    Bounds box = getChildBound(index);
    child = std::make_unique<OctreeNode>();
    child->parent = this;
    child->childIndex = index + 1;
    child->center = box.center;
    child->size = box.size();
    return *child;
}

bool OctreeNode::hasAnyObjects() const {
    if (!objects.empty()) return true;
    for (auto& child : children)
        if (child && child->hasAnyObjects()) return true;
    return false;
}

OctreeNode* OctreeNode::getBrother() const {
    for (size_t i = size_t(childIndex); parent && i < parent->children.size(); ++i)
        if (parent->children[i]) return parent->children[i].get();
    return nullptr;
}

void OctreeNode::GenerateUuid() {
    instance = int32_t(parent ? uint32_t(parent->instance) * 10 + uint32_t(childIndex) : uint32_t(childIndex));
    for (auto& child : children)
        if (child) child->GenerateUuid();
}

}
