// Handling the server's messages of one frame. Plain: decoding the same texts and looking up the entities.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include "base/Text.h"
#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "entities/BaseEntity.h"
#include "net/ProtoHelper.h"
#include "net/SpTypeManager.h"
#include "scene/AoiMgr.h"
#include "scene/ServerMessages.h"

using namespace Orvane;

namespace {
// Fills a scene with one entity for each message of a full frame and measures how AoiMgr works
// through such messages. Encoded turns a record into text, Tell hands a batch to AoiEvent, and
// OnLoop does the handling that is timed. Moves sends orders to entities that exist, while Waiting
// sends deletions for ids that don't, so that the messages stay in the cache. The scene and its
// AoiMgr are shared by all benchmarks here.
constexpr int COUNT = AoiMgr::MAX_FRAME_PACK;
constexpr int MOVE = 3, DELETE = 2;
const char SCHEMA[] = R"(
    .EntityMove {
        eid 0 : integer
        curx 1 : integer
        cury 2 : integer
        curz 3 : integer
        tarx 4 : integer
        tary 5 : integer
        tarz 6 : integer
        speed 7 : integer
        isSkilling 8 : integer
    }
    .EntityDel {
        eid 0 : integer
    }
)";

std::string Encoded(const char* type, std::initializer_list<std::pair<const char*, int32_t>> fields) {
    // Static, so the schema is read once and not for each message.
    static auto types = SpTypeManager::Import(SCHEMA);
    SpObject record = ProtoHelper::GetObj();
    for (auto& [name, value] : fields) record.Insert(name, value);
    SpStream stream(4096);
    types->codec().Encode(types->GetType(type), record, stream);
    // The messages carry text, so the encoded bytes are turned into Base64.
    return ToBase64({reinterpret_cast<const char*>(stream.Buffer()), size_t(stream.Length())});
}

// The entities 1 to 250 are in the scene, in a row.
SceneManager& TheScene() {
    static SceneManager& scene = []() -> SceneManager& {
        StartSceneWithModels();
        // The receiving side needs the same schema as Encoded to read the messages.
        GlobalContext::protoManager->Attach(SCHEMA);
        SceneManager& scene = *GlobalContext::sceneManager;
        for (int i = 1; i <= COUNT; ++i) {
            auto core = Make<NpcCoreData>();
            core->etype = EntityType::NPC;
            core->configID = 1;
            core->set_id(i);
            core->set_position({float(i), 0, 0});
            scene.CreateEntity(core);
            // A frame after each entity spreads the creation out. The five frames below give the
            // last ones time too.
            Frame::Run(0.01);
        }
        for (int i = 0; i < 5; ++i) Frame::Run(0.01);
        // Only the last entity is checked, as it had the least time to appear.
        if (!scene.GetEntity(COUNT)) throw std::runtime_error("an entity is missing");
        return scene;
    }();
    return scene;
}

// A message that lets an entity walk from its place in the row to a point `aside` units away.
std::string Way(int32_t id, int32_t aside) {
    // Positions are sent in hundredths: entity 7 stands at x = 7 and sends curx = 700, and aside =
    // 2 becomes tarz = 200.
    return Encoded("EntityMove", {{"eid", id},
                                  {"curx", id * 100},
                                  {"cury", 0},
                                  {"curz", 0},
                                  {"tarx", id * 100},
                                  {"tary", 0},
                                  {"tarz", aside * 100},
                                  {"speed", 500},
                                  {"isSkilling", 0}});
}
std::vector<std::string> Ways(int32_t aside) {
    std::vector<std::string> texts;
    for (int i = 1; i <= COUNT; ++i) texts.push_back(Way(i, aside));
    return texts;
}

// This only hands the messages over. The benchmarks call OnLoop themselves, so that they can time
// it alone.
void Tell(AoiMgr& aoi, int32_t type, const std::vector<std::string>& texts) {
    ServerMessages told;
    for (auto& text : texts) told.messages.push_back({type, text});
    aoi.AoiEvent(told);
}

void Moves(benchmark::State& state) {
    AoiMgr& aoi = *TheScene().mAoiMgr;
    std::vector<std::string> near = Ways(1), far = Ways(2);
    bool isFar = false;
    int64_t taken = 0;
    // exchange returns the old value, so the calls send near, far, near and so on. Each message
    // thus names another goal than the one before it.
    auto tell = [&] { Tell(aoi, MOVE, std::exchange(isFar, !isFar) ? far : near); };
    // Four rounds before the measurement let buffers grow to their size. Their number is even, so
    // the measured part starts with near again.
    for (int i = 0; i < 4; ++i) tell(), aoi.OnLoop();
    for (auto _ : state) {
        state.PauseTiming();
        tell();
        // Read after tell(), so that building the batch doesn't count as allocations of OnLoop.
        int64_t before = allocations;
        state.ResumeTiming();
        aoi.OnLoop();
        taken += allocations - before;
    }
    state.counters["allocations"] = double(taken) / double(state.iterations());
}

void PlainDecoding(benchmark::State& state) {
    SceneManager& scene = TheScene();
    std::vector<std::string> texts = Ways(1);
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& text : texts) {
            // Decodes each text and does the two look-ups, but moves nothing, so the rest of the
            // time in Moves is spent on the handling itself.
            SpObject data = ProtoHelper::DecodeMsg(text, "EntityMove");
            int64_t id = data["eid"].AsLong();
            benchmark::DoNotOptimize(scene.GetEntityData(id));
            benchmark::DoNotOptimize(scene.IsEntityExist(id));
        }
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}

void Waiting(benchmark::State& state) {
    AoiMgr& aoi = *TheScene().mAoiMgr;
    std::vector<std::string> texts;
    // Entities that don't exist.
    for (int i = 1; i <= COUNT; ++i) texts.push_back(Encoded("EntityDel", {{"eid", 1000 + i}}));
    int64_t taken = 0;
    for (auto _ : state) {
        if (aoi.GetCacheCount() == 0) {    // all messages were dropped after their longest wait
            state.PauseTiming();
            Tell(aoi, DELETE, texts);
            // The new messages are first handled while the clock stands still, so that the
            // measured calls find them already waiting.
            aoi.OnLoop();
            aoi.OnLoop();
            state.ResumeTiming();
        }
        int64_t before = allocations;
        aoi.OnLoop();
        taken += allocations - before;
    }
    aoi.OnUninit();
    state.counters["allocations"] = double(taken) / double(state.iterations());
}

void PlainLookUps(benchmark::State& state) {
    SceneManager& scene = TheScene();
    for (auto _ : state)
        for (int i = 1; i <= COUNT; ++i) {
            // The ids 1001 to 1250 are the ones that Waiting uses, so these look-ups find nothing
            // either.
            benchmark::DoNotOptimize(scene.GetEntityData(1000 + i));
            benchmark::DoNotOptimize(scene.IsEntityExist(1000 + i));
        }
}
}
BENCHMARK(Moves)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainDecoding)->Unit(benchmark::kMicrosecond);
BENCHMARK(Waiting)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainLookUps)->Unit(benchmark::kMicrosecond);
