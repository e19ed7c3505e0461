/*
 * Times the upkeep of entity data: the Loop of many VxData trees in a frame, and writing to list
 * values from VxKeyValuePool. Walk has PlainWalk beside it, which visits trees of the same shape
 * made of bare structs. Update overwrites single values in a list, while Rebuild sets the list's
 * size and fills it anew. Setup is done before the allocations are counted, so a counter above 0
 * comes from the timed work.
 */
#include <benchmark/benchmark.h>

#include "core/VxData.h"
#include "core/VxKeyValue.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
// Children lie directly in their parent's vector, so a walk follows few pointers. Loop stays
// virtual to keep the cost of such a call in the comparison.
struct Node {
    std::vector<Node> children;
    bool isDirty = false;
    virtual void Loop() {
        isDirty = false;
        for (auto& child : children) child.Loop();
    }
    virtual ~Node() = default;
};

// 300 entities, each with 4 branches of 4 leaves.
void Walk(benchmark::State& state) {
    std::vector<std::shared_ptr<VxData>> trees;
    // Each tree has 1 + 4 + 16 = 21 nodes, so one pass goes over 6300 of them.
    for (int i = 0; i < 300; ++i) {
        trees.push_back(Make<VxData>("root"));
        for (int b = 0; b < 4; ++b) {
            auto branch = Make<VxData>("branch", false);
            trees.back()->AddData(branch);
            for (int l = 0; l < 4; ++l) branch->AddData(Make<VxData>("leaf"));
        }
    }
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& tree : trees) tree->Loop();
    state.counters["allocations"] = double(allocations - before);
}
void PlainWalk(benchmark::State& state) {
    std::vector<Node> trees(300);
    for (auto& tree : trees) {
        tree.children.resize(4);
        for (auto& branch : tree.children) branch.children.resize(4);
    }
    for (auto _ : state)
        for (auto& tree : trees) tree.Loop();
}

// Updating the record of an entity's position for the scripts.
void Update(benchmark::State& state) {
    auto list = VxKeyValuePool::GetListValue();
    list->UpdateID(int64_t(42));
    // These three values are the ones that the timed loop overwrites, at the indices 1 to 3. Index
    // 0 is left alone.
    for (int i = 0; i < 3; ++i) list->AddValue(0.5f);
    int64_t before = allocations;
    for (auto _ : state)
        for (int i = 1; i < 4; ++i) list->UpdateValue(i, float(i));
    state.counters["allocations"] = double(allocations - before);
}
void Rebuild(benchmark::State& state) {
    auto list = VxKeyValuePool::GetListValue();
    auto fill = [&] {
        // The sizes belong to the loop below: 8 * 4 = 32 values follow.
        list->SetCount(8, 4);
        for (int i = 0; i < 32; ++i) list->AddValue(i);
    };
    for (int i = 0; i < 3; ++i) fill();    // its lists grow to their size
    int64_t before = allocations;
    for (auto _ : state) fill();
    state.counters["allocations"] = double(allocations - before);
}
}
BENCHMARK(Walk)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainWalk)->Unit(benchmark::kMicrosecond);
BENCHMARK(Update);
BENCHMARK(Rebuild);
