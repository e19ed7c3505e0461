/*
 * Writes a chunk scene to bytes, reads it back and compares, then gives the reader inverted,
 * shortened and too deep input. Scenery() supplies the scene for both. Its tree stores bare
 * indexes, so an object's place in items must agree with the number passed to AddObject. The other
 * tests build small trees by hand to check node numbers and the end of subdivision.
 */
#include <gtest/gtest.h>

#include "scene/ChunkScene.h"

using namespace Orvane;

namespace {
ChunkScene Scenery() {
    ChunkScene scene;
    scene.name = "Valley";
    scene.tree = Octree({}, {64, 64, 64}, 4);
    for (int i = 0; i < 40; ++i) {
        ChunkObject object;
        object.parent = i % 2 ? "map/low/ground" : "map/high";
        object.prefab = "Model/stone" + std::to_string(i) + ".prefab";
        object.center = object.pos = Vector3(float(i % 7) * 8 - 24, float(i % 3) * 9 - 9, float(i % 5) * 11 - 22);
        object.extents = Vector3(1 + float(i % 4));
        // The empty slot in the middle must survive the round trip, or the third light would move
        // up.
        object.lights = {LightParam{int16_t(i), {1, 1, 0.5f, 0}}, std::nullopt, LightParam{2, {}}};
        scene.items.push_back(object);
        scene.tree.AddObject(object, uint16_t(i));
    }
    return scene;
}
}

TEST(ChunkScene, ReadsWhatWasWritten) {
    ChunkScene written = Scenery();
    auto scene = ChunkScene::LoadScene(written.Write());
    EXPECT_EQ(scene->name, "Valley");
    ASSERT_EQ(scene->items.size(), 40u);
    EXPECT_EQ(scene->items[7].prefab, "Model/stone7.prefab");
    ASSERT_EQ(scene->items[7].lights.size(), 3u);
    EXPECT_EQ(scene->items[7].lights[0]->lightIndex, 7);
    EXPECT_FALSE(scene->items[7].lights[1]);
    size_t held = 0;
    for (OctreeNode* node : scene->flattree) {
        for (uint16_t index : node->objects)
            EXPECT_EQ(boxContainsBox(node->bounds(), {scene->items[index].center, scene->items[index].extents}),
                      IntersectResult::In);
        // A lost object lowers the sum, and one stored in two nodes raises it.
        held += node->objects.size();
    }
    EXPECT_EQ(held, 40u);
}

TEST(ChunkScene, NumbersNodesByTheirWay) {
    OctreeNode root;
    root.size = {8, 8, 8};
    root.getChild(2).getChild(0);
    root.getChild(5);
    root.GenerateUuid();
    // A child's number is ten times its parent's, plus its index, plus one. The root is 1, so
    // child 2 gets 10 + 2 + 1 = 13, and its child 0 gets 130 + 0 + 1 = 131.
    EXPECT_EQ(root.children[2]->instance, 13);
    EXPECT_EQ(root.children[5]->instance, 16);
    EXPECT_EQ(root.children[2]->children[0]->instance, 131);
    EXPECT_EQ(root.children[2]->getBrother(), root.children[5].get());
}

// A damaged file is read with other values, or refused; it mustn't crash.
TEST(ChunkScene, SurvivesDamage) {
    const std::string bytes = Scenery().Write();
    auto read = [](std::string_view damaged) {
        try {
            ChunkScene::LoadScene(damaged);
        } catch (const std::runtime_error&) {}
    };
    // Each round inverts one byte in a copy and also cuts the file just before that byte; the
    // first cut leaves nothing at all.
    for (size_t i = 0; i < bytes.size(); i += 29) {
        std::string damaged = bytes;
        damaged[i] = char(damaged[i] ^ 0xFF);
        read(damaged);
        read(std::string_view(bytes).substr(0, i));
    }
    ChunkScene tower;    // with more levels than LoadScene reads
    tower.tree = Octree({}, {1, 1, 1}, 0);
    OctreeNode* node = tower.tree.rootNode.get();
    for (int depth = 0; depth < 100; ++depth) node = &node->getChild(0);
    EXPECT_THROW(ChunkScene::LoadScene(tower.Write()), std::runtime_error);
}

TEST(ChunkScene, EndsWhereAnObjectHasNoSize) {
    Octree tree({}, {64, 64, 64}, 0);
    // AddObject has to stop descending although neither the object's extents nor the tree's last
    // argument, both 0, sets a limit.
    tree.AddObject(ChunkObject(), 0);
    EXPECT_EQ(tree.count, 1);
}
