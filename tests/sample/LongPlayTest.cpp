#include <gtest/gtest.h>

#include <deque>
#include <filesystem>
#include <mutex>
#include <random>
#include <set>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "components/VxAnimation.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/GlobalContext.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"
#include "engine/system/Waits.h"
#include "entities/BaseEntity.h"
#include "flow/FlowManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "net/SpTypeManager.h"
#include "pack/PackageWriter.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "scene/DataMgr.h"
#include "scene/EntityMgr.h"
#include "scene/SceneManager.h"
#include "scriptapi/ClientTypes.h"
#include "scriptapi/VxLuaWrapper.h"
#include "server/Records.h"
#include "server/SampleServers.h"
#include "support/Environment.h"

using namespace Orvane;

namespace {

// Loads of models, motions and other files take up to `slowest` frames longer. Some effects and sounds can't be had.
struct SlowLoader : AssetBundleResLoader {
    static inline std::mt19937_64 dice;
    static inline int slowest = 0;
    using AssetBundleResLoader::LoadGameObjectAsync;

    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t priority) override {
        for (int frames = Delay(); frames > 0; --frames) co_await NextFrame();
        if (IsLost(path)) path = "lost";
        co_return co_await AssetBundleResLoader::LoadGameObjectAsync(path, callback, priority);
    }
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) override {
        for (int frames = Delay(); frames > 0; --frames) co_await NextFrame();
        if (IsLost(path)) path = "lost";
        co_return co_await AssetBundleResLoader::LoadResourceAsync(path, priority, kind);
    }
    static bool IsLost(std::string path) {
        return slowest != 0 && (Contains(ToLower(path), "effect") || Contains(ToLower(path), "sound")) &&
               dice() % 10 == 0;
    }
    static int Delay() { return slowest == 0 || dice() % 3 == 0 ? 0 : int(dice() % uint64_t(slowest)); }
};

// The sample with a protocol that knows more of the client's messages.
std::string WriteGame() {
    const std::string game = JoinPath(App::temporaryPath, "game");
    MakeFolders(game);
    for (auto* part : {"pack.json", "Assets", "Web"})
        std::filesystem::copy(JoinPath("sample", part), JoinPath(game, part), std::filesystem::copy_options::recursive);
    const std::string path = JoinPath(game, "Assets/Proto/common.txt");
    std::string schema = ReadFile(path).value();
    schema = Replace(schema, "    pkMode 3 : integer\n}", R"(    pkMode 3 : integer
    rideId 4 : integer
}

.EntityRoll {
    eid 0 : integer
    posx 1 : integer
    posy 2 : integer
    posz 3 : integer
}

.TransmitPosition {
    eid 0 : integer
    posx 1 : integer
    posy 2 : integer
    posz 3 : integer
}

.EntityInfoChanged {
    eid 0 : integer
    extraAttr 1 : Attributes
}

.BuffUpdate {
    eid 0 : integer
    info 1 : Buff
}

.EntityFly {
    eid 0 : integer
    posx 1 : integer
    posy 2 : integer
    posz 3 : integer
    duration 4 : integer
}

.ChangeEffectList {
    eid 0 : integer
    magicalList 1 : *integer
}

.PositionRevise {
    pos 0 : Vector
}

.PushChangeScene {
    sceneId 0 : integer
    pos 1 : Vector
    type 2 : integer
    dungeonId 3 : integer
})");
    WriteFile(path, schema);
    return game;
}

float FlatDistance(const Vector3& a, const Vector3& b) { return Distance({a.x, 0, a.z}, {b.x, 0, b.z}); }
Vector3 FromHundredths(const Value& record) {
    return Vector3(record["x"].ToFloat(), record["y"].ToFloat(), record["z"].ToFloat()) * 0.01f;
}
int32_t Hundredths(float number) { return int32_t(std::lround(number * 100)); }
Value Written(const Vector3& v) {
    return Value::Map({{"x", Hundredths(v.x)}, {"y", Hundredths(v.y)}, {"z", Hundredths(v.z)}});
}
void Write(Value& message, const std::string& prefix, const Vector3& v) {
    message.Set(prefix + "x", Hundredths(v.x));
    message.Set(prefix + "y", Hundredths(v.y));
    message.Set(prefix + "z", Hundredths(v.z));
}

// Plays the sample with random keys, while the server's world changes at random. Here is what that server knows.
class LongPlay {
public:
    explicit LongPlay(uint64_t seed) : mDice(seed) {
        Log::isOnConsole = false;
        Log::Subscribe([this](std::string text, std::string, LogKind kind) {
            Note(text);
            if (kind == LogKind::Exception) mErrors += text + "\n";
        });
        Clock::Set(1000, Clock::Wall());
        SlowLoader::dice.seed(seed);
        ResourceHelper::resLoader = std::make_unique<SlowLoader>();
        AddClientTypes();
        const std::string game = WriteGame();
        PackageWriter(game, App::packagePath).Write();
        servers = std::make_unique<SampleServers>(game, App::packagePath);
        mTypes = SpTypeManager::Import(ReadFile(JoinPath(game, "Assets/Proto/common.txt")).value());
        Serve();
        Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
        Scenes::Load("loading");
    }
    ~LongPlay() {
        Frame::Quit();
        Clock::Release();
    }

    bool ReachesWorld(double seconds) {
        return PlayUntil(seconds, [this] { return IsInWorld(); });
    }

    // Random moves of the player and the server, for so many seconds of the client's clock.
    void Play(double seconds) {
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end; Step()) {
            if (!IsInWorld() || Throw(3)) continue;
            auto& move = mMoves[size_t(Throw(int(mMoves.size())))];
            Note(Format("*** {0}", move.name));
            move.begin();
        }
    }

    // Lets go of everything and waits until all messages have come. Returns what differs from the server's world.
    std::string Settle() {
        Note("*** settles");
        SlowLoader::slowest = 0;
        Steer(0);
        EndBuffs(mHero);
        TellLife(mHero);
        for (auto& [id, figure] : mFigures) {
            if (figure.buffs.empty()) continue;
            if (Throw(2)) EndBuffs(figure);
            TellLife(figure);    // the client has reckoned with the buffs
            Walk(figure, figure.place());
        }
        bool isCalm = PlayUntil(90, [this, since = Clock::Stopwatch()]() mutable {
            if (IsInWorld() && mHero.life == 0) Revive(mHero);
            if (!IsInWorld() || !mOutbox.empty()) since = Clock::Stopwatch();
            Steer(Clock::Stopwatch() < since + 0.2);    // who never steers lets the hero fight by himself
            return Clock::Stopwatch() > since + 13;
        });
        if (!isCalm) return "The world isn't reached.";
        std::string faults = std::exchange(mErrors, {});
        for (auto& [id, figure] : mFigures) faults += Compare(figure);
        for (int64_t id : std::exchange(mPreviews, {})) {
            faults += ComparePreview(id);
            VxLuaWrapper::RemoveEntity(id);
        }
        auto& datas = GlobalContext::sceneManager->mDataMgr->mEntityDatas;
        for (size_t i = 0; i < datas.size(); ++i)
            if (auto& [id, data] = datas.At(i); IsServers(id) && !mFigures.contains(id))
                faults += Format("{0} exists, type {1}, but not on the server\n", id, data->coreData->etype);
        return faults + CompareHero();
    }

    int Throw(int sides) { return int(mDice() % uint64_t(sides)); }
    std::string story() const { return Join(std::vector(mNotes.begin(), mNotes.end()), "\n") + "\n" + State(); }
    void Note(std::string text) {
        mNotes.push_back(Format("{0:F2} {1}", Clock::Stopwatch(), text.substr(0, 300)));
        if (mNotes.size() > 1500) mNotes.pop_front();
    }

    std::unique_ptr<SampleServers> servers;

private:
    static constexpr double STEP = 0.04;             // seconds of a frame
    static constexpr int32_t STUN = 3, SHAPE = 6;    // buffs
    static constexpr KeyCode WAYS[] = {KeyCode::W, KeyCode::A, KeyCode::S, KeyCode::D};

    struct Figure {
        int64_t id = 0;
        int32_t etype = 0, config = 0;
        Vector3 from, to;    // it walks from `from` to `to`
        double start = 0;    // since then
        float speed = 3;
        int64_t life = 100;
        bool rides = false;
        std::set<int32_t> buffs;
        std::vector<int32_t> worn;    // of a player
        double due[3] = {};           // times of the last messages of its places, its life, and the rest

        Vector3 place() const { return MoveTowards(from, to, speed * float(Clock::Stopwatch() - start)); }
        void Stand(const Vector3& at) { from = to = at; }
    };

    static bool IsServers(int64_t id) { return id < INT32_MAX && !GlobalContext::sceneManager->IsHero(id); }

    void Step() {
        Deliver();
        Frame::Run(STEP);
        Clock::Advance(STEP);
        std::erase_if(mPreviews, [](int64_t id) { return !IsPreview(id); });    // a new connection ends them
        std::this_thread::sleep_for(std::chrono::microseconds(200));            // lets the servers' threads run
        if (GlobalContext::sceneManager && !GlobalContext::appMgr->isLoadComplete() && mIsCut) {
            mIsCut = false;
            mIsThere = false;    // what the server still had to tell went with the link
            Note("*** reconnects");
            GlobalContext::appMgr->Reconnect();
        }
    }
    void PlayFor(double seconds) {
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end;) Step();
    }
    template <class F> bool PlayUntil(double seconds, F isTrue) {
        using namespace std::chrono;
        const auto patience = steady_clock::now() + 30s;    // servers are slow on a busy machine
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end || steady_clock::now() < patience;
             Step())
            if (isTrue()) return true;
        return false;
    }

    bool IsInWorld() const {
        auto& flow = GlobalContext::flowManager;
        auto& scene = GlobalContext::sceneManager;
        auto& app = GlobalContext::appMgr;
        return app && flow && scene && scene->GetHeroData() && scene->GetEntity(scene->GetHeroData()->id()) &&
               Scenes::active()->name == "WorldDusk" && app->isLoadComplete() && flow->changeSucc() &&
               !flow->isChangingScene() && flow->isHeroShow() && !app->isPauseLoop() &&
               GlobalContext::networkManager->IsConnected() && !GlobalContext::protoManager->specialPaused() &&
               scene->GetSceneData().levelId == mGranted && mIsThere;
    }
    std::string State() const {
        auto& flow = GlobalContext::flowManager;
        auto& scene = GlobalContext::sceneManager;
        auto& app = GlobalContext::appMgr;
        if (!app || !flow || !scene) return "no scene";
        return Format("complete {0} succ {1} running {2} hero {3} pause {4} link {5} granted {6} level {7} there {8}",
                      app->isLoadComplete(), flow->changeSucc(), flow->isChangingScene(), flow->isHeroShow(),
                      app->isPauseLoop(), int(Whereabouts::player().link()), mGranted.load(),
                      scene->GetSceneData().levelId, mIsThere.load());
    }

    // The server.

    void Serve() {
        auto& logic = servers->logic;
        logic.On("tryScene", [this](const Value& request) {
            Value answer = request;
            std::lock_guard guard(mLock);
            mIsThere = mHasCome = false;
            int32_t scene = request["sceneId"].ToInt();
            if (scene != mGranted) mHero.Stand({scene == 1001 ? 0.0f : 1.0f, 0, scene == 1001 ? 0.0f : 9.0f});
            mGranted = scene;
            answer.Set("eid", request["role"]["id"]);
            mHero.id = request["role"]["id"].ToLong();
            Write(answer, "map", mHero.to);
            answer.Set("extraAttr", Life(mHero));
            return answer;
        });
        logic.On("getPlayerInfo", [this](const Value&) {
            std::lock_guard guard(mLock);
            return Value::Map({{"features", Value::List()},
                               {"magicalList", Value::List({1401, 1101})},
                               {"extraAttr", Life(mHero)},
                               {"fightAttr", Life(mHero)},
                               {"timestamp", Clock::Wall() / 1000}});
        });
        logic.On("enterComplete", [this](const Value&) {
            mHasCome = true;
            return Value::Map();
        });
        auto stand = [this](const char* place) {
            return [this, place](const Value& request) {
                std::lock_guard guard(mLock);
                if (mIsThere) mHero.Stand(FromHundredths(request[place]));
                return Value::Map({{"time", request["time"]}});
            };
        };
        logic.On("move", stand("tarpos"));
        logic.On("skill", stand("pos"));
        logic.On("sprint", stand("pos"));
        logic.On("motionMove", stand("pos"));
        logic.On("transmit", [this](const Value& request) {
            std::lock_guard guard(mLock);
            mTransmit =
                Vector3(request["mapx"].ToFloat(), request["mapy"].ToFloat(), request["mapz"].ToFloat()) * 0.01f;
            return Value::Map();
        });
    }
    static Value Life(const Figure& figure) {
        return Value::Map(
            {{"level", 14}, {"hp", figure.life}, {"hpMax", 100}, {"pkMode", 1}, {"rideId", figure.rides ? 1 : 0}});
    }

    // As LogicServer::Encode, which is only for the server's thread.
    std::string Encode(const std::string& type, const Value& record) {
        SpStream stream(4096);
        EXPECT_TRUE(mTypes->codec().Encode(mTypes->GetType(type), ToRecord(record), stream)) << type;
        return ToBase64({reinterpret_cast<const char*>(stream.Buffer()), size_t(stream.Length())});
    }

    struct Letter {
        double due;
        int32_t type;
        std::string name;
        Value record;
    };
    // Messages about the places of a figure keep their order, and so do those about its life, and the rest. All of them
    // come between those that it comes, dies, revives or goes. Others may overtake them.
    void Tell(Figure& figure, int32_t type, const char* name, Value record) {
        if (!mIsThere) return;
        if (type != 119 && type != 105 && type != 103) record.Set("eid", figure.id);
        bool isTurn = type == 1 || type == 2 || type == 6 || type == 7;
        bool isRest = type == 14 || type == 19 || (type >= 11 && type <= 13);
        double& road = figure.due[type == 9 || type == 122 ? 1 : isRest ? 2 : 0];
        double due = std::max(isTurn ? std::ranges::max(figure.due) : road,
                              Clock::Stopwatch() + (Throw(3) ? 0 : Throw(20) * 0.1));
        road = due;
        if (isTurn) std::ranges::fill(figure.due, due);
        mOutbox.push_back({due, type, name, record});
        if (Throw(8) == 0) mOutbox.push_back(mOutbox.back());
    }
    void Deliver() {
        if (!mIsThere) mOutbox.clear();
        if (mHasCome.exchange(false)) {
            mIsThere = true;
            Note("*** the server tells of the scene");
            for (auto& [id, figure] : mFigures) {
                std::ranges::fill(figure.due, 0);
                figure.buffs.clear();
                Add(figure);
            }
            EndBuffs(mHero);
        }
        std::optional<Vector3> transmit;
        {
            std::lock_guard guard(mLock);
            transmit = std::exchange(mTransmit, std::nullopt);
        }
        if (transmit && mIsThere) PutHero(*transmit, 15);
        if (Clock::Stopwatch() < mStall) return;
        Value events[] = {Value::List(), Value::List()};
        std::set<int64_t> early;
        std::erase_if(mOutbox, [&](Letter& letter) {
            if (letter.due > Clock::Stopwatch()) return false;
            int64_t id = letter.record["eid"].ToLong();
            if (letter.type == 1) mComes[id] = Clock::Stopwatch();
            if (letter.type == 3 && Clock::Stopwatch() < mComes[id] + 1) early.insert(id);
            Note(Format("> {0} {1}", letter.name, Json::Write(letter.record)));
            events[letter.type > 100].Add(
                Value::Map({{"type", letter.type}, {"msg", Encode(letter.name, letter.record)}}));
            return true;
        });
        // A walk that is told before the client shows the figure ends where it begins, until the next one is told.
        for (int64_t id : early) {
            auto found = mFigures.find(id);
            if (found == mFigures.end()) continue;
            double& due = found->second.due[0];
            due = std::max(due, Clock::Stopwatch() + 1);
            Walk(found->second, found->second.to);
        }
        for (bool isPush : {false, true})
            if (!events[isPush].list().empty())
                servers->logic.Push(isPush ? "pushEvent" : "aoiEvent", Value::Map({{"msgList", events[isPush]}}));
    }

    void Add(Figure& figure) {
        bool isPlayer = figure.etype == EntityType::PLAYER;
        figure.Stand(figure.place());
        Value message = Value::Map({{"etype", figure.etype},
                                    {"objId", figure.config},
                                    {"name", Format("n{0}", figure.id)},
                                    {"prof", isPlayer ? figure.config : 0},
                                    {"level", 5},
                                    {"groupId", 0}});
        Write(message, "pos", figure.place());
        Write(message, "forward", FORWARD);
        Value more = Value::Map({{"extraAttr", Life(figure)}});
        if (isPlayer) more.Set("magicalList", Worn(figure));
        if (figure.etype == EntityType::MONSTER) more.Set("isAppearing", Throw(2) == 0);
        const char* extra = isPlayer ? "PlayerExtraInfo" : "MonsterExtraInfo";
        message.Set("extra", figure.etype == EntityType::NPC ? "" : Encode(extra, more));
        Tell(figure, 1, "EntityAdd", message);
        if (figure.life == 0) Tell(figure, 6, "EntityDie", Value::Map({{"isSoul", 0}}));
    }
    static Value Worn(const Figure& figure) { return ValueList(figure.worn.begin(), figure.worn.end()); }
    void Come() {
        if (mFigures.size() >= 12) return;
        Figure figure;
        figure.id = ++mLastId;
        static constexpr std::pair<int32_t, int32_t> KINDS[] = {{EntityType::PLAYER, 1},
                                                                {EntityType::PLAYER, 2},
                                                                {EntityType::MONSTER, 101},
                                                                {EntityType::MONSTER, 105},
                                                                {EntityType::NPC, 1}};
        std::tie(figure.etype, figure.config) = KINDS[Throw(std::size(KINDS))];
        figure.worn = {1401, figure.config == 1 ? 1101 : 1103};
        figure.Stand(Somewhere());
        Add(mFigures[figure.id] = figure);
    }
    Vector3 Somewhere() { return {float(Throw(240) - 120) / 10, 0, float(Throw(240) - 120) / 10}; }
    void Walk(Figure& figure, const Vector3& target) {
        figure.from = figure.place();
        figure.to = target;
        figure.start = Clock::Stopwatch();
        Value message = Value::Map({{"speed", Hundredths(figure.speed)}, {"isSkilling", 0}});
        Write(message, "cur", figure.from);
        Write(message, "tar", figure.to);
        Tell(figure, 3, "EntityMove", message);
    }
    void TellLife(Figure& figure) {
        Tell(figure, 9, "EntityInterest", Value::Map({{"hp", figure.life}, {"hpMax", 100}}));
    }
    void Mount(Figure& figure, bool isRiding) {
        if (figure.rides == isRiding || figure.etype != EntityType::PLAYER) return;
        figure.rides = isRiding;
        Tell(figure, 14, "EntityInfoChanged", Value::Map({{"extraAttr", Value::Map({{"rideId", isRiding ? 1 : 0}})}}));
    }
    void GiveBuff(Figure& figure, int32_t id) {
        if (id == STUN || id == SHAPE) Mount(figure, false);
        bool isNew = figure.buffs.insert(id).second;
        Value info =
            Value::Map({{"id", id}, {"curLayer", 1}, {"totalTick", 0}, {"duration", 600000}, {"creator", figure.id}});
        Tell(figure, isNew ? 11 : 13, isNew ? "BuffAdd" : "BuffUpdate", Value::Map({{"info", info}}));
    }
    void EndBuffs(Figure& figure) {
        for (int32_t id : std::exchange(figure.buffs, {})) Tell(figure, 12, "BuffRemove", Value::Map({{"id", id}}));
    }
    void Die(Figure& figure) {
        Mount(figure, false);
        EndBuffs(figure);
        if (&figure != &mHero) Walk(figure, figure.place());
        figure.life = 0;
        Tell(figure, 6, "EntityDie", Value::Map({{"isSoul", 0}}));
        TellLife(figure);
    }
    void Revive(Figure& figure) {
        figure.life = 100;
        Tell(figure, 7, "EntityRevive", Value::Map());
        TellLife(figure);
    }
    void PutHero(const Vector3& place, int32_t type) {
        {
            std::lock_guard guard(mLock);
            mHero.Stand(place);
        }
        Value message = type == 119 ? Value::Map({{"pos", Written(place)}}) : Value::Map();
        if (type != 119) Write(message, "pos", place);
        Tell(mHero, type, type == 119 ? "PositionRevise" : "TransmitPosition", message);
    }

    // A random figure that lives and fights, or null.
    Figure* Someone(bool isAlive = true) {
        std::vector<Figure*> all;
        for (auto& [id, figure] : mFigures)
            if ((figure.life > 0) == isAlive && figure.etype != EntityType::NPC) all.push_back(&figure);
        return all.empty() ? nullptr : all[size_t(Throw(int(all.size())))];
    }
    template <class F> std::function<void()> Of(F act, bool isAlive = true) {
        return [this, act, isAlive] {
            if (Figure* figure = Someone(isAlive)) act(*figure);
        };
    }

    // The player.

    void Steer(int keys) {    // a bit for each of WAYS
        for (size_t i = 0; i < std::size(WAYS); ++i)
            if (((keys ^ mHeld) >> i & 1) != 0) Input::SetKey(WAYS[i], (keys >> i & 1) != 0);
        mHeld = keys;
    }
    static void Press(KeyCode key) {
        Input::SetKey(key, true);
        Input::SetKey(key, false);
    }
    static BaseEntity& HeroView() {
        auto& scene = *GlobalContext::sceneManager;
        return *scene.GetEntity(scene.GetHeroData()->id());
    }
    static bool IsPreview(int64_t id) {
        EntityData* data = GlobalContext::sceneManager ? GlobalContext::sceneManager->GetEntityData(id) : nullptr;
        return data && data->coreData->etype == EntityType::LOOK;
    }
    void Preview(int64_t id) {
        if (mPreviews.size() == 3) return;
        int64_t preview = VxLuaWrapper::CreateRoleOutlookEntity(id, {}, 0, true, 0, false);
        if (preview != 0) mPreviews.push_back(preview);    // 0: the client doesn't know him yet
    }
    static int64_t HeroId() { return GlobalContext::sceneManager->GetHeroData()->id(); }

    // What is compared.

    std::string Compare(const Figure& figure) {
        std::string who = Format("{0} (type {1}, kind {2})", figure.id, figure.etype, figure.config), faults;
        auto fault = [&](const std::string& text) { faults += who + " " + text + "\n"; };
        SceneManager& scene = *GlobalContext::sceneManager;
        EntityData* data = scene.GetEntityData(figure.id);
        BaseEntity* view = scene.GetEntity(figure.id);
        if (!data || !view) return who + " doesn't exist\n";
        // Who dies while he runs after his place on the server lies where he is.
        if (FlatDistance(view->position(), figure.place()) > (figure.life > 0 ? 1 : 2.5f))
            fault(Format("stands at {0}, not at {1}", ToText(view->position()), ToText(figure.place())));
        if (figure.etype == EntityType::NPC) return faults + CompareLook(who, *data, *view, "stand");
        faults += CompareBuffs(who, *data, figure.buffs);
        if (figure.etype == EntityType::PLAYER && data->coreData->magicalList != figure.worn)
            fault("wears other things");
        if (figure.buffs.contains(STUN) || figure.buffs.contains(SHAPE)) return faults;
        if (data->coreProp->GetLongProp("hp") != figure.life)
            fault(Format("has life {0}, not {1}", data->coreProp->GetLongProp("hp"), figure.life));
        int32_t state = data->stateData->state();
        if (figure.life == 0 && state == EntityState::DisAppear) return faults;    // the body has faded
        if (figure.life > 0 ? !IsResting(state) : state != EntityState::Die) fault(Format("is in state {0}", state));
        return faults + CompareLook(who, *data, *view, figure.life > 0 ? figure.rides ? "ride_stand" : "stand" : "die");
    }
    static std::string CompareBuffs(const std::string& who, EntityData& data, const std::set<int32_t>& buffs) {
        std::set<int32_t> known;
        for (auto& [id, buff] : data.AsFight()->buffData->mBuffDic) known.insert(id);
        auto text = [](auto& ids) {
            std::string text;
            for (int32_t id : ids) text += std::to_string(id) + " ";
            return text;
        };
        std::string faults;
        if (known != buffs) faults += Format("{0} has the buffs {1}, not {2}\n", who, text(known), text(buffs));
        bool isChanged = data.AsFight()->cosPlayData->afterID() > 0;
        if (isChanged != buffs.contains(SHAPE)) faults += Format("{0} has another shape: {1}\n", who, isChanged);
        return faults;
    }
    static std::string ComparePreview(int64_t id) {
        BaseEntity* view = GlobalContext::sceneManager->GetEntity(id);
        if (!view || !view->GetGameObject()) return Format("The window's figure {0} has no model\n", id);
        std::string faults;
        for (auto* skin : view->GetGameObject()->GetComponentsInChildren<Renderer>())
            if (skin->object().name.starts_with("body") && !(skin->enabled() && skin->object().activeInHierarchy()))
                faults += Format("The window's figure {0} isn't shown\n", id);
        auto* animation = dynamic_cast<VxAnimation*>(view->GetComponent("animation"));
        if (animation->motionName() != "stand")
            faults += Format("The window's figure {0} plays '{1}'\n", id, animation->motionName());
        return faults;
    }
    // Who has stood for a while cheers now and then.
    static bool IsResting(int32_t state) { return state == EntityState::Stand || state == EntityState::Show; }
    std::string CompareLook(const std::string& who, EntityData& data, BaseEntity& view, std::string motion) {
        if (data.stateData->state() == EntityState::Show) motion = view.GetFixMotion(Replace(motion, "stand", "cheer"));
        std::string faults;
        auto fault = [&](const std::string& text) { faults += who + " " + text + "\n"; };
        if (!view.GetGameObject()) return who + " has no model\n";
        bool isVisible = GlobalContext::sceneManager->IsEntityVisible(data.id(), true);
        for (auto* skin : view.GetGameObject()->GetComponentsInChildren<Renderer>()) {
            if (!skin->object().name.starts_with("body")) continue;
            bool isShown = skin->enabled() && skin->object().activeInHierarchy();
            if (isShown != isVisible)
                fault(Format("{0} is shown: {1}, should be: {2}", skin->object().name, isShown, isVisible));
        }
        if (data.isInHide()) return faults;    // it mounts once it is seen
        auto* animation = dynamic_cast<VxAnimation*>(view.GetComponent("animation"));
        if (animation->motionName() != motion) fault(Format("plays '{0}', not '{1}'", animation->motionName(), motion));
        return faults;
    }
    static std::string ToText(const Vector3& v) { return Format("({0:F2} {1:F2} {2:F2})", v.x, v.y, v.z); }

    std::string CompareHero() {
        std::string faults;
        auto fault = [&](const std::string& text) { faults += "The hero " + text + "\n"; };
        HeroData& data = *GlobalContext::sceneManager->GetHeroData();
        faults += CompareBuffs("The hero", data, {});
        if (data.coreProp->GetLongProp("hp") != mHero.life)
            fault(Format("has life {0}, not {1}", data.coreProp->GetLongProp("hp"), mHero.life));
        if (!IsResting(data.stateData->state())) fault(Format("is in state {0}", data.stateData->state()));
        // Skills and jumps take him off his mount; "rideId" stays until the server changes it.
        auto* animation = dynamic_cast<VxAnimation*>(HeroView().GetComponent("animation"));
        bool rides = data.coreProp->GetIntProp("rideId") != 0 && animation->motionName().starts_with("ride_");
        faults += CompareLook("The hero", data, HeroView(), rides ? "ride_stand" : "stand");

        float way = 0;
        for (int i = 0; i < 4 && way < 1; ++i) {    // there may be a wall on one side
            Vector3 from = HeroView().position();
            Steer(1 << i);
            PlayFor(1.2);
            Steer(0);
            PlayFor(0.6);
            way = FlatDistance(from, HeroView().position());
        }
        if (way < 1) fault("can't walk");
        {
            std::lock_guard guard(mLock);
            if (FlatDistance(HeroView().position(), mHero.to) > 1)
                fault(Format("stands at {0}, the server has {1}", ToText(HeroView().position()), ToText(mHero.to)));
        }
        size_t strikes = 0;
        for (double end = Clock::Stopwatch() + 12; Clock::Stopwatch() < end && strikes == 0; Step()) {
            if (int(Clock::Stopwatch() / STEP) % 10 == 0) Press(KeyCode::Space);
            strikes = GlobalContext::sceneManager->GetHeroData()->stateData->state() == EntityState::Skill;
        }
        if (strikes == 0) fault(Format("can't strike, state {0}", data.stateData->state()));
        return faults;
    }

    std::mt19937_64 mDice;
    std::shared_ptr<SpTypeManager> mTypes;
    std::deque<std::string> mNotes;
    std::string mErrors;    // exceptions since the last round

    std::map<int64_t, Figure> mFigures;
    std::vector<Letter> mOutbox;
    std::map<int64_t, double> mComes;    // when the client was told that a figure comes
    double mStall = 0;    // until then no message arrives; then all arrive in one frame
    int64_t mLastId = 100000;
    std::mutex mLock;    // for the hero's figure, which requests change on the server's thread
    Figure mHero;
    std::optional<Vector3> mTransmit;    // the hero has asked to be put there
    std::atomic<int32_t> mGranted = 0;
    std::atomic<bool> mHasCome = false;    // the client has entered the scene and isn't told of it yet
    std::atomic<bool> mIsThere = false;    // it has been told, and hears of changes
    bool mIsCut = false;                   // the connection was broken, and the player will reconnect
    int mHeld = 0;
    std::vector<int64_t> mPreviews;

    struct Move {
        const char* name;
        std::function<void()> begin;
    };
    const std::vector<Move> mMoves{
        {"the player steers", [this] { Steer(1 + Throw(15)); }},
        {"the player steers", [this] { Steer(1 + Throw(15)); }},
        {"the player lets go", [this] { Steer(0); }},
        {"the player strikes", [] { Press(KeyCode::Space); }},
        {"the player uses a skill", [this] { Press(KeyCode(int(KeyCode::Digit1) + Throw(4))); }},
        {"the player aims", [] { Press(KeyCode::Tab); }},
        {"the player mounts or dismounts", [] { VxLuaWrapper::HeroRide(); }},
        {"the player rolls", [] { VxLuaWrapper::RoleSlide(HeroId(), 1); }},
        {"the player jumps", [] { VxLuaWrapper::RoleJump(HeroId(), 1); }},
        {"the player sprints", [this] { VxLuaWrapper::RoleSlide(HeroId(), 2 + Throw(2)); }},
        {"the player is put elsewhere",
         [this] {
             Vector3 to = Somewhere();
             VxLuaWrapper::Transmit(HeroId(), 1, to.x, to.y, to.z);
         }},
        {"a window shows the hero", [this] { Preview(HeroId()); }},
        {"a window shows someone", Of([this](Figure& figure) { Preview(figure.id); })},
        {"a window closes",
         [this] {
             if (mPreviews.empty()) return;
             VxLuaWrapper::RemoveEntity(mPreviews.back());
             mPreviews.pop_back();
         }},
        {"loads are slow", [this] { SlowLoader::slowest = Throw(30); }},
        {"the player changes the scene",
         [this] {
             if (Throw(3) == 0) GlobalContext::flowManager->ChangeScene(1001 + Throw(2), {}, 0, 0);
         }},
        {"the server changes the scene",
         [this] {
             if (Throw(3)) return;
             Tell(mHero, 105, "PushChangeScene",
                  Value::Map({{"sceneId", 2003 - mGranted}, {"pos", Written({})}, {"type", 0}, {"dungeonId", 0}}));
         }},
        {"the link breaks",
         [this] {
             if (Throw(3)) return;
             servers->logic.Drop();
             mIsCut = true;
         }},
        {"the line stalls", [this] { mStall = Clock::Stopwatch() + Throw(20) * 0.1; }},
        {"someone comes", [this] { Come(); }},
        {"someone comes", [this] { Come(); }},
        {"someone goes", Of([this](Figure& figure) {
             Tell(figure, 2, "EntityDel", Value::Map());
             mFigures.erase(figure.id);
         })},
        {"a body goes", Of(
                            [this](Figure& figure) {
                                Tell(figure, 2, "EntityDel", Value::Map());
                                mFigures.erase(figure.id);
                            },
                            false)},
        {"someone goes and comes back", Of([this](Figure& figure) {
             Tell(figure, 2, "EntityDel", Value::Map());
             figure.buffs.clear();
             Add(figure);
         })},
        {"someone walks", Of([this](Figure& figure) { Walk(figure, Somewhere()); })},
        {"someone walks", Of([this](Figure& figure) { Walk(figure, Somewhere()); })},
        {"someone gets a buff", Of([this](Figure& figure) { GiveBuff(figure, 1 + Throw(6)); })},
        {"someone loses his buffs", Of([this](Figure& figure) { EndBuffs(figure); })},
        {"the hero gets a buff",
         [this] {
             if (mHero.life > 0) GiveBuff(mHero, 1 + Throw(6));
         }},
        {"the hero loses his buffs", [this] { EndBuffs(mHero); }},
        {"someone stops", Of([this](Figure& figure) { Walk(figure, figure.place()); })},
        {"someone strikes", Of([this](Figure& figure) {
             Mount(figure, false);
             figure.Stand(figure.place());
             int32_t skill = figure.etype == EntityType::MONSTER ? 3001 : figure.config == 1 ? 1001 : 2001;
             Value message = Value::Map({{"exprId", skill}, {"tars", Value::List({mHero.id})}});
             Write(message, "pos", figure.to);
             Write(message, "forward", FORWARD);
             Tell(figure, 10, "EntitySkillNew", message);
         })},
        {"someone strikes the hero", Of([this](Figure& figure) {
             if (mHero.life <= 5) return;
             mHero.life -= 5;
             Value hit = Value::Map({{"eid", mHero.id}, {"damage", 5}, {"isCrit", Throw(2) == 0}});
             int32_t skill = figure.etype == EntityType::MONSTER ? 3001 : figure.config == 1 ? 1001 : 2001;
             Tell(figure, 122, "EntityDamage",
                  Value::Map({{"exprId", skill}, {"step", 1 + Throw(2)}, {"list", Value::List({hit})}}));
             TellLife(mHero);
         })},
        {"someone is knocked away", Of([this](Figure& figure) {
             Mount(figure, false);
             Vector3 to = figure.place() + Vector3(0, 0, 3);
             figure.Stand(to);
             Value message = Value::Map({{"duration", 50}});
             Write(message, "pos", to);
             Tell(figure, 16, "EntityFly", message);
         })},
        {"someone dresses", Of([this](Figure& figure) {
             if (figure.etype != EntityType::PLAYER) return;
             static constexpr int32_t THINGS[][2] = {{1001, 1103}, {1002, 1104}, {1101, 1201}, {1102, 1301}};
             figure.worn = {1401, THINGS[Throw(4)][figure.config - 1]};
             if (Throw(2)) figure.worn.push_back(1201);
             Tell(figure, 19, "ChangeEffectList", Value::Map({{"magicalList", Worn(figure)}}));
         })},
        {"the game is in the background for a while",
         [] {
             Frame::Pause(true);
             Clock::Advance(2);
             Frame::Pause(false);
         }},
        {"a frame takes long", [] { Clock::Advance(0.7); }},
        {"someone rolls", Of([this](Figure& figure) {
             if (figure.etype != EntityType::PLAYER) return;
             Mount(figure, false);
             Vector3 to = figure.place() + Vector3(2, 0, 0);
             figure.Stand(to);
             Value message = Value::Map();
             Write(message, "pos", to);
             Tell(figure, 5, "EntityRoll", message);
         })},
        {"someone is put elsewhere", Of([this](Figure& figure) {
             figure.Stand(Somewhere());
             Value message = Value::Map();
             Write(message, "pos", figure.to);
             Tell(figure, 15, "TransmitPosition", message);
         })},
        {"someone mounts or dismounts", Of([this](Figure& figure) { Mount(figure, !figure.rides); })},
        {"someone is hurt", Of([this](Figure& figure) {
             figure.life = std::max<int64_t>(1, figure.life - 10);
             TellLife(figure);
         })},
        {"someone dies", Of([this](Figure& figure) { Die(figure); })},
        {"someone revives", Of(
                                [this](Figure& figure) {
                                    if (figure.etype == EntityType::PLAYER) Revive(figure);
                                },
                                false)},
        {"the hero dies or revives", [this] { mHero.life > 0 ? Die(mHero) : Revive(mHero); }},
        {"the hero is corrected", [this] { PutHero(Somewhere(), Throw(2) ? 15 : 119); }},
    };
};

}

// The sample is played at random: the hero is steered nearly always, uses skills, mounts, rolls, jumps and dies, while
// loads are slow, windows show him, scenes change, the connection breaks, and the server's messages come late, twice,
// all at once and in another order. At the end of each round the player lets go of everything, and all messages arrive.
// Then each entity must be where the server has it, with its life, and shown as its data say; the hero must be able to
// walk and to strike. The environment may set LONG_PLAY_SECONDS, how long rounds are begun, and LONG_PLAY_SEED, a
// number for other moves. The same number repeats the moves, but not to the frame when a message arrives.
TEST(LongPlay, EndsAsTheServerHasIt) {
    auto seed = FromEnvironment<uint64_t>("LONG_PLAY_SEED", 1);
    double seconds = FromEnvironment<double>("LONG_PLAY_SECONDS", 5);
    printf("LONG_PLAY_SEED=%lu\n", seed);
    LongPlay game(seed);
    ASSERT_TRUE(game.ReachesWorld(100)) << game.story();
    auto begin = std::chrono::steady_clock::now();
    auto spent = [&] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count(); };
    int rounds = 0;
    for (; rounds == 0 || spent() < seconds; ++rounds) {
        game.Play(5 + game.Throw(200) / 10.0);
        std::string faults = game.Settle();
        ASSERT_EQ(faults, "") << "round " << rounds << "\n" << game.story();
    }
    printf("%d rounds\n", rounds);
}
