#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <random>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Frame.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "flow/AppMgr.h"
#include "flow/ChainNodeManager.h"
#include "flow/ClientTypes.h"
#include "flow/FlowManager.h"
#include "net/ConnectHelper.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "resources/PackageWriter.h"
#include "scene/SceneManager.h"
#include "server/SampleServers.h"
#include "support/LoadingScene.h"

using namespace Orvane;

namespace {

template <class T> T FromEnvironment(const char* name, T otherwise) {
    const char* text = getenv(name);
    return text ? ParseNumber<T>(text).value_or(otherwise) : otherwise;
}

// The sample game on a phone, from its first scene on, and everything that can fail around it.
class Days {
public:
    explicit Days(uint64_t seed) : mDice(seed) {
        Log::isOnConsole = false;
        Log::Subscribe([this](std::string text, std::string, LogKind) { Note(text); });
        Clock::Set(1000, Clock::Wall());
        signal(SIGXFSZ, SIG_IGN);
        AddClientTypes();
        PackageWriter("sample", App::packagePath).Write();
        servers = std::make_unique<SampleServers>("sample", App::packagePath);
        Mend();
        Scenes::OnLoaded(mHideScenery);
        Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
        Scenes::Load("loading");
    }
    ~Days() {
        Mend();
        Frame::Quit();
        Clock::Release();
    }

    // One or two things go wrong now, and stay so until they are mended.
    void Break() {
        for (int i = Throw(3); i >= 0; --i) {
            auto& fault = mFaults[size_t(Throw(int(mFaults.size())))];
            Note(Format("*** {0}", fault.name));
            fault.begin();
        }
    }
    void Mend() {
        Note("*** mended");
        for (auto* server : {static_cast<GameServer*>(&servers->logic), static_cast<GameServer*>(&servers->login)})
            server->Spoil({});
        servers->web.Spoil([](auto&, auto&) {});
        for (auto* request : REQUESTS) servers->logic.On(request, {});
        servers->logic.On("tryScene", [this](const Value& request) { return Grant(request); });
        mIsLoginClosed = mIsLogicClosed = false;
        SetDiskFull(false);
    }

    void Play(double seconds) {
        mStep = (1 + Throw(10)) * 0.02;
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end;) Step();
    }

    // False: the player stood before the same screen for so many seconds, without a word that he can answer.
    bool ReachesWorldOrQuestion(double seconds) {
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end; Step())
            if (IsInWorld() || !Answers().empty()) return true;
        return false;
    }
    bool ReachesWorld(double seconds) {
        for (double end = Clock::Stopwatch() + seconds; Clock::Stopwatch() < end; Step()) {
            if (IsInWorld()) return true;
            Answer();
        }
        return false;
    }
    void Answer() {
        if (++mFrames % 5 != 0) return;
        auto answers = Answers();
        if (answers.empty()) return;
        SceneObject* answer = answers[size_t(Throw(int(answers.size())))];
        Note("*** presses " + LabelOf(*answer));
        Tap(*answer);
        Clock::Advance(0.05);
    }

    int Throw(int sides) { return int(mDice() % uint64_t(sides)); }
    std::string story() const { return Join(std::vector(mNotes.begin(), mNotes.end()), "\n") + "\n" + State(); }
    void Note(std::string text) {
        mNotes.push_back(Format("{0:F2} {1}", Clock::Stopwatch(), text.substr(0, 400)));
        if (mNotes.size() > 250) mNotes.pop_front();
    }

    std::unique_ptr<SampleServers> servers;

private:
    static constexpr const char* REQUESTS[] = {"getRoles",      "createPlayer",  "loginPlayer", "tryScene",
                                               "getPlayerInfo", "enterComplete", "adjustClock"};

    void Step() {
        auto& params = ConnectHelper::connectParams;
        if (mIsLoginClosed) params.loginServerPort = 1;
        if (mIsLogicClosed) params.logicServerPort = 1;
        const double seconds = mStep;
        Frame::Run(seconds);
        Clock::Advance(seconds);
        if (params.loginServerPort == 1 && !mIsLoginClosed) params.loginServerPort = servers->login.port();
        if (params.logicServerPort == 1 && !mIsLogicClosed) params.logicServerPort = servers->logic.port();
        std::this_thread::sleep_for(std::chrono::microseconds(50));    // the servers need time, too
    }

    bool IsInWorld() const {
        auto& flow = GlobalContext::flowManager;
        auto& scene = GlobalContext::sceneManager;
        auto& app = GlobalContext::appMgr;
        return app && flow && scene && Scenes::active()->name == "WorldDusk" && app->isLoadComplete() &&
               flow->changeSucc() && !flow->isRunning() && flow->isHeroShow() && !app->isPauseLoop() &&
               GlobalContext::networkManager->IsConnected() && !GlobalContext::protoManager->specialPaused() &&
               scene->GetSceneData().levelId == mGranted && flow->sceneId() == mGranted;
    }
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
                          app->isLoadComplete(), flow->changeSucc(), flow->isRunning(), app->isPauseLoop(),
                          int(Whereabouts::player().link()), Whereabouts::player().shown, mGranted.load(),
                          flow->sceneId(), scene ? scene->GetSceneData().levelId : -1,
                          GlobalContext::networkManager && GlobalContext::networkManager->IsConnected(),
                          GlobalContext::protoManager && GlobalContext::protoManager->specialPaused());
    }

    static std::string LabelOf(const SceneObject& widget) {
        auto* text = widget.GetComponentInChildren<Text>();
        return text ? text->text() : "";
    }

    // Buttons below a text: those of the client's own panel, and of the scripts' dialogs.
    static std::vector<SceneObject*> Answers() {
        std::vector<SceneObject*> answers;
        if (auto* panel = SceneObject::Find("msgPanel"))
            for (auto* name : {"btnPanel/sureBtn", "btnPanel/cancelBtn"})
                if (Transform* button = panel->transform.Find(name); button && button->object().activeInHierarchy())
                    answers.push_back(&button->object());
        if (!answers.empty()) return answers;
        for (Text* text : SceneObject::FindAllByType<Text>())
            if (text->text() == "Reconnect" || text->text() == "Back to the login" || text->text() == "Rest")
                answers.push_back(&text->object());
        return answers;
    }

    Value Grant(const Value& request) {
        Value answer = request;
        if (mMovesPlayer) answer.Set("sceneId", int32_t(2003 - request["sceneId"].ToInt()));
        mGranted = answer["sceneId"].ToInt();
        answer.Set("eid", request["role"]["id"]);
        answer.Set("extraAttr", Value::Map({{"level", request["role"]["level"]}, {"hp", 100}, {"hpMax", 100}}));
        return answer;
    }

    void Spoil(GameServer& server, int kind) {
        auto dice = std::make_shared<std::mt19937_64>(mDice());
        server.Spoil([dice, kind](GameServer::Message& message) {
            uint64_t chance = (*dice)();
            if (chance % 3 == 0) return;
            if (kind == 0) message.isLost = true;
            if (kind == 1) message.delay = double(chance % 100) / 1000;
            if (kind == 2) message.breakAfter = int64_t(chance % (message.bytes.size() + 1));
            if (kind == 3 && !message.bytes.empty())
                message.bytes[chance / 8 % message.bytes.size()] ^= char(1 << chance % 8);
        });
    }

    void SpoilWeb(int kind) {
        auto dice = std::make_shared<std::mt19937_64>(mDice());
        servers->web.Spoil([dice, kind](const WebServer::Request&, WebServer::Answer& answer) {
            uint64_t chance = (*dice)();
            if (chance % 3 == 0) return;
            if (kind == 0) answer.status = 0;
            if (kind == 1) answer = {404, "not found"};
            if (kind == 2) answer = {200, "<html>Welcome to our hotel</html>"};
            if (kind == 3) answer.breakAfter = int64_t(chance % (answer.body.size() + 1));
            if (kind == 4) answer.delay = double(chance % 100) / 1000;
            if (kind == 5 && !answer.body.empty())
                answer.body[chance / 8 % answer.body.size()] ^= char(1 << chance % 8);
        });
    }

    void SetDiskFull(bool isFull) {
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        limit.rlim_cur = isFull ? 0 : limit.rlim_max;
        setrlimit(RLIMIT_FSIZE, &limit);
    }

    template <class F> void ChangeFile(F change) {
        auto files = ListFiles(App::persistentPath, true);
        if (files.empty()) return;
        std::string file = files[size_t(Throw(int(files.size())))];
        Note("*** " + file);
        change(file);
    }

    const Scenes::LoadedListener mHideScenery{[](Ref<Scene>, SceneMode) {    // nobody looks, and frames are shorter
        if (SceneObject* scenery = SceneObject::Find("map/low")) scenery->SetActive(false);
    }};
    std::mt19937_64 mDice;
    std::deque<std::string> mNotes;
    int mFrames = 0;
    double mStep = 0.1;                   // seconds a frame
    std::atomic<int32_t> mGranted = 0;    // by the server
    std::atomic<bool> mMovesPlayer = false;
    bool mIsLoginClosed = false, mIsLogicClosed = false;

    struct Fault {
        const char* name;
        std::function<void()> begin;
    };
    const std::vector<Fault> mFaults{
        {"the link breaks", [this] { servers->logic.Drop(); }},
        {"all links break", [this] { servers->logic.Drop(), servers->login.Drop(); }},
        {"the game server is bad", [this] { Spoil(servers->logic, Throw(4)); }},
        {"the login server is bad", [this] { Spoil(servers->login, Throw(4)); }},
        {"the login server is closed", [this] { mIsLoginClosed = true, servers->login.Drop(); }},
        {"the game server is closed", [this] { mIsLogicClosed = true, servers->logic.Drop(); }},
        {"a request is refused",
         [this] {
             servers->logic.On(REQUESTS[Throw(std::size(REQUESTS))], [](const Value&) {
                 return Value::Map({{"retcode", 77}});
             });
         }},
        {"the web server is bad", [this] { SpoilWeb(Throw(6)); }},
        {"the player is kicked out", [] { GlobalContext::appMgr->OnKickOut(1); }},
        {"the player logs out", [] { GlobalContext::appMgr->Relogin(true); }},
        {"the channel logs out", [] { GlobalContext::appMgr->Relogin(false); }},
        {"the player reconnects",
         [] {
             if (GlobalContext::sceneManager) GlobalContext::appMgr->Reconnect();
         }},
        {"the player changes the scene",
         [this] {
             if (GlobalContext::sceneManager) GlobalContext::flowManager->ChangeScene(1001 + Throw(2), {}, 0, 0);
         }},
        {"the server moves players", [this] { mMovesPlayer = !mMovesPlayer; }},
        {"the application sleeps",
         [this] {
             Frame::Pause(true);
             Clock::Advance(Throw(400));
             Frame::Pause(false);
         }},
        {"the disk is full", [this] { SetDiskFull(true); }},
        {"a file is lost", [this] { ChangeFile([](auto& file) { RemoveFile(file); }); }},
        {"a file is damaged",
         [this] {
             ChangeFile([&](auto& file) {
                 std::string text = ReadFile(file).value_or("");
                 if (!text.empty()) text[mDice() % text.size()] ^= char(1 << Throw(8));
                 WriteFile(file, text);
             });
         }},
    };
};

}

// BAD_DAYS_SECONDS sets how long it goes on once the player is in the world, BAD_DAYS_SEED throws the same faults again.
TEST(BadDays, EndInTheWorldOrWithAQuestion) {
    App::platform = Platform::Android;
    uint64_t seed = FromEnvironment<uint64_t>("BAD_DAYS_SEED", std::random_device()());
    double seconds = FromEnvironment<double>("BAD_DAYS_SECONDS", 3);
    printf("BAD_DAYS_SEED=%lu\n", seed);
    auto begin = std::chrono::steady_clock::now();
    auto spent = [&] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count(); };
    Days game(seed);
    ASSERT_TRUE(game.ReachesWorld(100)) << game.story();
    begin = std::chrono::steady_clock::now();
    int rounds = 0;
    for (; spent() < seconds; ++rounds) {
        game.Break();
        for (int i = game.Throw(4); i >= 0; --i) {
            game.Play(game.Throw(50) / 10.0);
            ASSERT_TRUE(game.ReachesWorldOrQuestion(60)) << "round " << rounds << "\n" << game.story();
            if (game.Throw(2)) game.Answer();
        }
        game.Mend();
        ASSERT_TRUE(game.ReachesWorld(200)) << "round " << rounds << "\n" << game.story();
    }
    printf("%d rounds\n", rounds);
}
