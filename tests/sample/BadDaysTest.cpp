/*
 * Runs the whole client against sample servers in one process and harms it at random. Days builds
 * the game, its package and the servers, then moves the client frame by frame with a clock of its
 * own. Break starts faults, Play lets them work, the Reaches methods wait for a good state, and
 * Mend takes back what the servers, the ports and the disk do wrong. Server callbacks run on other
 * threads, so what they share with the client is atomic or belongs to them alone. A failed check
 * prints the story, the last notes and the client's state.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <random>

#include "SmallGame.h"
#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "engine/bundles/Bundle.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/App.h"
#include "engine/system/Http.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Text.h"
#include "flow/ChainNodeManager.h"
#include "flow/FlowManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "net/VxConnection.h"
#include "pack/PackageWriter.h"
#include "scene/SceneManager.h"
#include "scriptapi/ClientTypes.h"
#include "server/Listener.h"
#include "server/SampleServers.h"
#include "support/Environment.h"
#include "support/LoadingScene.h"

using namespace Orvane;

namespace {

// A port at which attempts to connect are never answered: its queue is full, and it accepts nobody.
class DeafPort {
public:
    // The context is never run, so the handlers are never called. Starting the connects is enough,
    // since the system itself fills the queue with them.
    DeafPort() {
        for (auto& guest : mGuests) guest.async_connect(mDoor.local_endpoint(), [](auto) {});
    }
    int32_t number() const { return mDoor.local_endpoint().port(); }

private:
    // Has to stand before the acceptor and the sockets, which are built on it and must be
    // destroyed before it.
    asio::io_context mContext;
    tcp::acceptor mDoor = [this] {
        tcp::acceptor door(mContext, tcp::v4());
        // Port 0 lets the system choose a free one, which number() reads back.
        door.bind({asio::ip::address_v4::loopback(), 0});
        door.listen(0);
        return door;
    }();
    std::array<tcp::socket, 2> mGuests{tcp::socket(mContext), tcp::socket(mContext)};
};

// Plays a small game on a phone, from its first scene on, while faults happen at random. The phone's package has every
// other bundle; the rest is downloaded.
class Days {
public:
    explicit Days(uint64_t seed) : mDice(seed) {
        Log::isOnConsole = false;
        Log::Subscribe([this](std::string text, std::string, LogKind) { Note(text); });
        // From here on the client's time is moved by Clock::Advance, so long waits pass quickly.
        // The destructor gives the clock back.
        Clock::Set(1000, Clock::Wall());
        // SetDiskFull lowers the limit for file sizes, and a write beyond it raises this signal,
        // which would end the process. When it is ignored, the write just fails.
        signal(SIGXFSZ, SIG_IGN);
        AddClientTypes();
        VxConnection::MAX_CONNECT_TIME = 50;
        const std::string game = WriteSmallGame();
        PackageWriter(game, App::packagePath).Write();
        BringBundles();
        servers = std::make_unique<SampleServers>(game, App::packagePath);
        // Comes after the first package and the servers: it changes the game's sources and asks
        // the running web server for its version.
        OfferNextVersion(game);
        // Needed before the first fault, too, because it installs the answer to "tryScene" that
        // IsInWorld relies on.
        Mend();
        Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
        Scenes::Load("loading");
    }
    // The limit on files holds for the whole process, so it is lifted first. The client quits
    // while the servers still exist, since members are destroyed only after this body.
    ~Days() {
        Mend();
        Frame::Quit();
        Clock::Release();
    }

    // Starts one to three random faults. They last until Mend.
    void Break() {
        // Throw(3) gives 0, 1 or 2, and the loop counts down to 0 inclusive, which makes one to
        // three rounds. The same fault may be drawn twice.
        for (int i = Throw(3); i >= 0; --i) {
            auto& fault = mFaults[size_t(Throw(int(mFaults.size())))];
            Note(Format("*** {0}", fault.name));
            fault.begin();
        }
    }
    // Lost or damaged files, the version on offer and mMovesPlayer stay as the faults left them.
    // The client has to cope with those by itself.
    void Mend() {
        Note("*** mended");
        for (auto* server : {static_cast<GameServer*>(&servers->logic), static_cast<GameServer*>(&servers->login)})
            server->Spoil({});
        servers->web.Spoil([](auto&, auto&) {});
        for (auto* request : REQUESTS) servers->logic.On(request, {});
        // Has to follow the loop, which clears the handler for "tryScene" along with the others.
        servers->logic.On("tryScene", [this](const Value& request) { return Grant(request); });
        mLoginPort = mLogicPort = 0;
        SetDiskFull(false);
    }

    void Play(double seconds) {
        // Gives steps from 0.05 to 0.5 seconds. The step also holds for the waits that follow,
        // until the next Play.
        mStep = (1 + Throw(10)) * 0.05;
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end;) Step();
    }

    // False: for so many seconds the player was neither in the world nor saw a message with a button.
    bool ReachesWorldOrQuestion(double seconds) {
        return PlayUntil(seconds, [this] { return IsInWorld() || !Answers().empty(); });
    }
    bool ReachesWorld(double seconds) {
        return PlayUntil(seconds, [this] {
            if (IsInWorld()) return true;
            // Presses a button in every fifth frame only, which leaves the client some frames to
            // react to the last one.
            if (++mFrames % 5 == 0) Answer();
            return false;
        });
    }
    void Answer() {
        auto answers = Answers();
        if (answers.empty()) return;
        SceneObject* answer = answers[size_t(Throw(int(answers.size())))];
        Note("*** presses " + LabelOf(*answer));
        Tap(*answer);
        Clock::Advance(0.05);
    }

    // Gives 0 to sides - 1. `sides` must be above 0, since the remainder by 0 is undefined.
    int Throw(int sides) { return int(mDice() % uint64_t(sides)); }
    std::string story() const { return Join(std::vector(mNotes.begin(), mNotes.end()), "\n") + "\n" + State(); }
    // Keeps the last 250 notes, each cut to 400 bytes, so that a long run does not pile up its
    // log. The log of the client arrives here as well.
    void Note(std::string text) {
        mNotes.push_back(Format("{0:F2} {1}", Clock::Stopwatch(), text.substr(0, 400)));
        if (mNotes.size() > 250) mNotes.pop_front();
    }

    std::unique_ptr<SampleServers> servers;

private:
    // Mend clears the handlers of these names only. A request that a fault is to refuse must be
    // listed here, or it would be refused for good.
    static constexpr const char* REQUESTS[] = {"getRoles",      "createPlayer",  "loginPlayer", "tryScene",
                                               "getPlayerInfo", "enterComplete", "adjustClock"};

    // `seconds` are those of the client's clock. It runs for 30 real seconds at least, since servers are slow on a busy
    // machine.
    template <class F> bool PlayUntil(double seconds, F isTrue) {
        using namespace std::chrono;
        const auto patience = steady_clock::now() + 30s;
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end || steady_clock::now() < patience;
             Step())
            if (isTrue()) return true;
        return false;
    }

    void Step() {
        // The ports are set in each step, so a fault that changes mLoginPort or mLogicPort counts
        // from the next connection on.
        auto& params = ConnectParams::current();
        if (GlobalContext::loginManager) {    // the scripts have read the ports from the list of the servers
            params.loginServerPort = mLoginPort != 0 ? mLoginPort : servers->login.port();
            params.logicServerPort = mLogicPort != 0 ? mLogicPort : servers->logic.port();
        }
        Frame::Run(mStep);
        Clock::Advance(mStep);
        std::this_thread::sleep_for(std::chrono::microseconds(50));    // lets the servers' threads run
    }

    void BringBundles() {
        const std::string from = JoinPath(App::packagePath, "Windows"), to = JoinPath(App::packagePath, "Android");
        std::string record;
        bool isOther = false;
        for (auto& line : Split(ReadFile(JoinPath(from, "record.txt")).value_or(""), "\n", true)) {
            std::string name = line.substr(0, line.find(','));
            // The flag turns at each bundle: the first is skipped, the second is copied, and so
            // on. Other files are sorted out before it, so they do not disturb the rhythm.
            if (!name.ends_with(".bundle") || (isOther = !isOther)) continue;
            mBrought.push_back(JoinPath(to, name));
            WriteFile(mBrought.back(), ReadFile(JoinPath(from, name)).value_or(""));
            // Only the copied bundles enter the phone's record. The client therefore sees that the
            // rest are missing.
            record += line + "\n";
        }
        WriteFile(JoinPath(to, "record.txt"), record);
    }

    // The servers have a next version of the game, too, with another login script. A fault changes to it, and back.
    void OfferNextVersion(const std::string& game) {
        const std::string folder = JoinPath(App::temporaryPath, "next"),
                          script = JoinPath(game, "Assets/Lua/Login.lua.txt");
        Value pack = Json::Parse(ReadFile(JoinPath(game, "pack.json")).value());
        Value package = pack["package"];
        package.Set("resVersion", 2);
        pack.Set("package", package);
        WriteFile(JoinPath(game, "pack.json"), Json::Write(pack));
        // A comment in Lua changes the file and thereby its bundle, but not what the script does.
        WriteFile(script, ReadFile(script).value() + "\n-- the next version\n");
        PackageWriter(game, folder).Write();
        servers->web.Serve("/cdn/Resources/Android/Res/2/", JoinPath(folder, "Windows/"));
        auto versions = Http::Get(servers->web.Url(VERSIONS));
        versions->Wait();
        mVersions = Json::Parse(versions->body());
        // The names begin with the version, so the lists of the next version can lie beside those
        // of the first in one folder.
        for (auto* name : {"2_res_init_version.bytes", "2_res_version.bytes"})
            WriteFile(JoinPath(App::packagePath, "Windows/") + name,
                      ReadFile(JoinPath(folder, "Windows/") + name).value());
    }
    void ChangeVersion() {
        // Switches between the two versions: 3 - 1 = 2 and 3 - 2 = 1.
        mVersions.Set("resource_version", 3 - mVersions["resource_version"].ToInt());
        servers->web.On(VERSIONS, {200, Json::Write(mVersions)});
    }

    // The managers may not exist yet, so they are tested before they are used. The last line
    // compares with what the server granted: a player who stands in a scene other than that one is
    // not counted as being in the world.
    bool IsInWorld() const {
        auto& flow = GlobalContext::flowManager;
        auto& scene = GlobalContext::sceneManager;
        auto& app = GlobalContext::appMgr;
        return app && flow && scene && Scenes::active()->name == "WorldDusk" && app->isLoadComplete() &&
               flow->changeSucc() && !flow->isChangingScene() && flow->isHeroShow() && !app->isPauseLoop() &&
               GlobalContext::networkManager->IsConnected() && !GlobalContext::protoManager->specialPaused() &&
               scene->GetSceneData().levelId == mGranted && flow->sceneId() == mGranted;
    }
    // May be called at any moment of a failure, so it stops early while the managers are not
    // there.
    std::string State() const {
        std::string text = "scenes:";
        for (size_t i = 0; i < Scenes::count(); ++i) text += " " + Scenes::At(i)->name;
        auto& flow = GlobalContext::flowManager;
        auto& scene = GlobalContext::sceneManager;
        auto& app = GlobalContext::appMgr;
        if (!app || !flow) return text;
        text += Format(" hero {0} node {1}", flow->isHeroShow(), GlobalContext::chainNodeMgr->currentNodeName());
        return text + Format(
                          " complete {0} succ {1} running {2} pause {3} link {4} shown {5} granted {6} scene {7} "
                          "level {8} connected {9} special {10}",
                          app->isLoadComplete(), flow->changeSucc(), flow->isChangingScene(), app->isPauseLoop(),
                          int(Whereabouts::player().link()), Whereabouts::player().shown, mGranted.load(),
                          flow->sceneId(), scene ? scene->GetSceneData().levelId : -1,
                          GlobalContext::networkManager && GlobalContext::networkManager->IsConnected(),
                          GlobalContext::protoManager && GlobalContext::protoManager->specialPaused());
    }

    static std::string LabelOf(const SceneObject& widget) {
        auto* text = widget.GetComponentInChildren<Text>();
        return text ? text->text() : "";
    }

    // The message panel that is on top, or null.
    static SceneObject* Message() {
        SceneObject* panel = SceneObject::Find("msgPanel");
        auto* events = EventSystem::current();
        if (!panel || !events) return panel;
        Vector3 place = panel->transform.position();
        if (Camera* camera = panel->GetComponentInParent<Canvas>()->rootCanvas().eventCamera())
            place = camera->WorldToScreenPoint(place);
        auto hits = events->RaycastAll(Vector2(place));
        for (Transform* at = hits.empty() ? nullptr : &hits[0].object->transform; at; at = at->parent())
            if (at->object().name == panel->name) return &at->object();
        return panel;
    }

    // The buttons of the message that is shown.
    static std::vector<SceneObject*> Answers() {
        std::vector<SceneObject*> answers;
        if (auto* panel = Message())
            for (auto* name : {"btnPanel/sureBtn", "btnPanel/cancelBtn"})
                if (Transform* button = panel->transform.Find(name); button && button->object().activeInHierarchy())
                    answers.push_back(&button->object());
        return answers;
    }

    Value Grant(const Value& request) {
        Value answer = request;
        // Swaps the two scenes: 2003 - 1001 = 1002, and 2003 - 1002 = 1001.
        if (mMovesPlayer) answer.Set("sceneId", int32_t(2003 - request["sceneId"].ToInt()));
        // Keeps the scene of the answer, not the one asked for, because the client has to follow
        // the server.
        mGranted = answer["sceneId"].ToInt();
        answer.Set("eid", request["role"]["id"]);
        answer.Set("extraAttr", Value::Map({{"level", request["role"]["level"]}, {"hp", 100}, {"hpMax", 100}}));
        return answer;
    }

    void Spoil(GameServer& server, int kind) {
        // The callback runs on a server's thread and must not touch mDice. It has a generator of
        // its own, seeded here, and shares it because std::function may copy the callback.
        auto dice = std::make_shared<std::mt19937_64>(mDice());
        server.Spoil([dice, kind](GameServer::Message& message) {
            uint64_t chance = (*dice)();
            // About a third of the messages pass unharmed, so that the game gets further before
            // something goes wrong.
            if (chance % 3 == 0) return;
            if (kind == 0) message.isLost = true;
            if (kind == 1) message.delay = double(chance % 100) / 1000;
            // From 0 to the full length inclusive. The + 1 also avoids a remainder by 0 for an
            // empty message.
            if (kind == 2) message.breakAfter = int64_t(chance % (message.bytes.size() + 1));
            // Turns one bit over. The remainder by 8 picks the bit and the quotient picks the
            // byte: 100 in a message of 10 bytes gives bit 4 of byte 12 % 10 = 2.
            if (kind == 3 && !message.bytes.empty())
                message.bytes[chance / 8 % message.bytes.size()] ^= char(1 << chance % 8);
        });
    }

    // The link stays open while every message vanishes, so the client gets no sign of an error and
    // has to notice by the time that passes.
    static void Silence(GameServer& server) {
        server.Spoil([](GameServer::Message& message) { message.isLost = true; });
    }

    void SpoilWeb(int kind) {
        auto dice = std::make_shared<std::mt19937_64>(mDice());
        servers->web.Spoil([dice, kind](const WebServer::Request&, WebServer::Answer& answer) {
            uint64_t chance = (*dice)();
            if (chance % 3 == 0) return;
            if (kind == 0) answer.status = 0;
            if (kind == 1) answer = {404, "not found"};
            // The status says success though the content is foreign, so the client can tell only
            // by looking at the body.
            if (kind == 2) answer = {200, "<html>Welcome to our hotel</html>"};
            if (kind == 3) answer.breakAfter = int64_t(chance % (answer.body.size() + 1));
            if (kind == 4) answer.delay = double(chance % 100) / 1000;
            if (kind == 5 && !answer.body.empty())
                answer.body[chance / 8 % answer.body.size()] ^= char(1 << chance % 8);
            if (kind == 6) answer.body.append(5'000'000, 'x');    // far more than the client expects
        });
    }

    // Changes the soft limit only. The hard one stays, since an ordinary process could not raise
    // it again. The limit holds for every file this process writes, but not for its sockets.
    void SetDiskFull(bool isFull) {
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        limit.rlim_cur = isFull ? 0 : limit.rlim_max;
        setrlimit(RLIMIT_FSIZE, &limit);
    }

    // Picks from the client's own files and the bundles in its package. The list must not be
    // empty, as Throw cannot take 0.
    template <class F> void ChangeFile(F change) {
        auto files = ListFiles(App::persistentPath, true);
        files.insert(files.end(), mBrought.begin(), mBrought.end());
        std::string file = files[size_t(Throw(int(files.size())))];
        Note("*** " + file);
        change(file);
    }

    std::mt19937_64 mDice;
    std::deque<std::string> mNotes;
    int mFrames = 0;
    double mStep = 0.1;                   // seconds a frame
    // Written by the server's callback in Grant and read by the client's thread in IsInWorld.
    std::atomic<int32_t> mGranted = 0;    // id of the scene that the server has let the player into
    std::atomic<bool> mMovesPlayer = false;
    std::vector<std::string> mBrought;    // bundles in the phone's package
    static constexpr const char* VERSIONS = "/static/md5/publish.json";
    Value mVersions;                        // what the web server answers there, before faults spoil it
    static constexpr int32_t CLOSED = 1;    // a port at which nobody listens
    // A connection to this port hangs until the client gives up, whereas one to CLOSED is refused
    // at once.
    const DeafPort mDeaf;
    int32_t mLoginPort = 0, mLogicPort = 0;    // used instead of the servers' ports; 0: theirs

    struct Fault {
        const char* name;
        std::function<void()> begin;
    };
    // Break draws an index into this list, so adding or moving an entry changes the faults that a
    // given seed brings. A fault that is to end with Mend needs its counterpart there.
    const std::vector<Fault> mFaults{
        {"the link breaks", [this] { servers->logic.Drop(); }},
        {"all links break", [this] { servers->logic.Drop(), servers->login.Drop(); }},
        {"the game server is bad", [this] { Spoil(servers->logic, Throw(4)); }},
        {"the login server is bad", [this] { Spoil(servers->login, Throw(4)); }},
        {"the login server is closed", [this] { mLoginPort = CLOSED, servers->login.Drop(); }},
        {"the game server is closed", [this] { mLogicPort = CLOSED, servers->logic.Drop(); }},
        {"nobody answers at the login server", [this] { mLoginPort = mDeaf.number(), servers->login.Drop(); }},
        {"nobody answers at the game server", [this] { mLogicPort = mDeaf.number(), servers->logic.Drop(); }},
        {"the login server is silent", [this] { Silence(servers->login); }},
        {"the game server is silent", [this] { Silence(servers->logic); }},
        {"the game server refuses the handshake",
         [this] {
             servers->logic.Spoil([](GameServer::Message& message) {
                 // The length 2 is given because the first byte is zero and would end a plain C
                 // string. The second byte, 0x10, equals the 16 letters of the text.
                 if (message.name == "handshake") message.bytes = std::string("\0\x10", 2) + "401 Unauthorized";
             });
             // An open link has its handshake behind it. Dropping it forces a new one, which then
             // meets the refusal.
             servers->logic.Drop();
         }},
        {"links break at the entry",
         [this] {
             servers->logic.Spoil([](GameServer::Message& message) {
                 // With 0 the link breaks before any byte of the message has gone out.
                 if (message.name == "getPlayerInfo" || message.name == "enterComplete") message.breakAfter = 0;
             });
             servers->logic.Drop();
         }},
        {"the servers change the version", [this] { ChangeVersion(); }},
        {"a request is refused",
         [this] {
             servers->logic.On(REQUESTS[Throw(std::size(REQUESTS))], [](const Value&) {
                 return Value::Map({{"retcode", 77}});
             });
         }},
        {"the web server is bad", [this] { SpoilWeb(Throw(7)); }},
        {"the player is kicked out", [] { GlobalContext::appMgr->OnKickOut(1); }},
        {"the player logs out", [] { GlobalContext::appMgr->Relogin(true); }},
        {"the channel logs out", [] { GlobalContext::appMgr->Relogin(false); }},
        {"the player reconnects",
         [] {
             // The fault may strike while there is no scene manager; then it does nothing.
             if (GlobalContext::sceneManager) GlobalContext::appMgr->Reconnect();
         }},
        {"the player changes the scene",
         [this] {
             // Chooses 1001 or 1002, the same two scenes between which Grant moves players.
             if (GlobalContext::sceneManager) GlobalContext::flowManager->ChangeScene(1001 + Throw(2), {}, 0, 0);
         }},
        {"the server moves players", [this] { mMovesPlayer = !mMovesPlayer; }},
        {"the application sleeps",
         [this] {
             Frame::Pause(true);
             // Up to 399 seconds pass between the two calls without a single frame, as for an
             // application in the background.
             Clock::Advance(Throw(400));
             Frame::Pause(false);
         }},
        {"memory is short", [] { App::LowMemory(); }},
        {"the phone is turned", [] { Screen::SetResolution(Screen::height(), Screen::width()); }},
        {"the disk is full", [this] { SetDiskFull(true); }},
        {"a file is lost", [this] { ChangeFile([](auto& file) { RemoveFile(file); }); }},
        {"a file is damaged",
         [this] {
             ChangeFile([&](auto& file) {
                 std::string text = ReadFile(file).value_or("");
                 // An empty file has no bit to turn, and the remainder by its size would be
                 // undefined.
                 if (!text.empty()) text[mDice() % text.size()] ^= char(1 << Throw(8));
                 WriteFile(file, text);
             });
         }},
    };
};

}

// One damaged letter can hide the tables from a manifest that can be read otherwise.
TEST(BadDays, AManifestWithoutTablesIsFetchedAgain) {
    // Has to come before Days, whose constructor already starts the game.
    App::platform = Platform::Android;
    Days game(1);
    ASSERT_TRUE(game.ReachesWorld(100)) << game.story();
    using namespace std::string_literals;
    int damaged = 0;
    for (auto& file : ListFiles(App::persistentPath, true)) {
        if (!file.ends_with("_version.bytes")) continue;
        // The new name has the same length, so nothing else in the file shifts. The suffix s keeps
        // the zero byte in the text, so only a name that ends there is replaced.
        const std::string text = Replace(*ReadFile(file), "config\0"s, "conbig\0"s);
        WriteFile(file, text);
        // The sum is written anew, so the file passes as intact and the damage shows only in the
        // missing tables.
        WriteFile(file + ".md5", CommonHelper::GetMD5Code(ToBytes(text), text.size()));
        ++damaged;
    }
    // Without a changed file the rest would pass and prove nothing.
    ASSERT_GT(damaged, 0);
    GlobalContext::appMgr->Relogin(true);
    EXPECT_TRUE(game.ReachesWorld(200)) << game.story();
}

// Whatever fails, the player gets into the world again, or sees a message with a button. The environment may set
// BAD_DAYS_SECONDS, how long faults go on after the player is in the world, and BAD_DAYS_SEED, to repeat the faults of
// a run.
TEST(BadDays, EndInTheWorldOrWithAQuestion) {
    App::platform = Platform::Android;
    uint64_t seed = FromEnvironment<uint64_t>("BAD_DAYS_SEED", std::random_device()());
    double seconds = FromEnvironment<double>("BAD_DAYS_SECONDS", 5);
    // Printed before the game starts, so that the seed is known even if the run ends in a crash.
    printf("BAD_DAYS_SEED=%lu\n", seed);
    auto begin = std::chrono::steady_clock::now();
    auto spent = [&] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count(); };
    Days game(seed);
    ASSERT_TRUE(game.ReachesWorld(100)) << game.story();
    // The time for the faults starts only now; the way into the world is not counted.
    begin = std::chrono::steady_clock::now();
    int rounds = 0;
    for (; spent() < seconds; ++rounds) {
        game.Break();
        game.Play(game.Throw(50) / 10.0);
        // While faults are active, a message with a button is good enough. After Mend below, only
        // the world counts.
        ASSERT_TRUE(game.ReachesWorldOrQuestion(60)) << "round " << rounds << "\n" << game.story();
        if (game.Throw(3)) game.Answer();
        // Two rounds in three, on average, go on without mending, so faults of several rounds can
        // act together.
        if (game.Throw(3)) continue;    // the next faults come on top of these
        game.Mend();
        ASSERT_TRUE(game.ReachesWorld(200)) << "round " << rounds << "\n" << game.story();
    }
    printf("%d rounds\n", rounds);
}
