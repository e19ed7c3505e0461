#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/BundleFile.h"
#include "engine/bundles/SourceTypes.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/motion/AnimationClip.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TextAsset.h"
#include "engine/sound/AudioSource.h"
#include "engine/system/Log.h"

using namespace Orvane;

namespace {
constexpr int ROUNDS = 20;    // how often each kind of source is damaged

enum class Mood { Calm, Angry };

struct Voice {
    float pitch = 1;
    FIELDS(Voice, pitch)
};

struct Speaker : Component {
    std::string line;
    Mood mood = Mood::Calm;
    Color color;
    std::vector<float> numbers;
    std::vector<Voice> voices;
    Ref<SceneObject> listener;
    Ref<Speaker> friendOf;
    Asset<TextAsset> book;
    std::string seenOnAwake;
    int volume() const { return mVolume; }
    void set_volume(int volume) { mVolume = volume * 2; }

    template <class F> static void Fields(F& field) {
        field("line", &Speaker::line);
        field("mood", &Speaker::mood);
        field("color", &Speaker::color);
        field("numbers", &Speaker::numbers);
        field("voices", &Speaker::voices);
        field("listener", &Speaker::listener);
        field("friendOf", &Speaker::friendOf);
        field("book", &Speaker::book);
        field("volume", &Speaker::volume, &Speaker::set_volume);
    }
    void OnAwake() override {
        seenOnAwake = listener ? listener->name + (listener->activeInHierarchy() ? "" : " asleep") : "nobody";
    }

private:
    int mVolume = 0;
};

struct Rules : Resource {
    int lives = 3;
    template <class F> static void Fields(F& field) { field("lives", &Rules::lives); }
};

std::string TempFile(const std::string& name) {
    return JoinPath(testing::TempDir(), testing::UnitTest::GetInstance()->current_test_info()->name() + ("-" + name));
}

// A bundle from paths and contents.
std::string Pack(const std::string& name, std::vector<std::pair<std::string, std::string>> files) {
    std::vector<BundleFile::Source> sources;
    for (auto& [path, content] : files) sources.push_back({{path, {}, {}}, content});
    std::string path = TempFile(name);
    EXPECT_TRUE(WriteFile(path, BundleFile::Write(sources)));
    return path;
}

struct BundleTest : testing::Test {
    std::string log;
    BundleTest() {
        Log::isOnConsole = false;
        Log::Subscribe([this](std::string text, std::string, LogKind) { log += text + "\n"; });
        SourceTypes::Add<Speaker>("Speaker");
        SourceTypes::Add<Rules>("Rules");
    }
};
}

TEST_F(BundleTest, FindsItsAssetsByPathAndReadsThemOnce) {
    Bundle* bundle =
        Bundle::LoadFile(Pack("texts", {{"Assets/Res/Config/Main.lua.txt", "return 1"}, {"Assets/Res/#1.bytes", ""}}));
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->AssetNames(),
              (std::vector<std::string>{"Assets/Res/Config/Main.lua.txt", "Assets/Res/#1.bytes"}));
    auto text = bundle->Load<TextAsset>("assets/res/config/Main.lua.txt");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->name, "Main.lua");
    EXPECT_EQ(text->text(), "return 1");
    EXPECT_EQ(Bundle::Find<TextAsset>("Assets/Res/Config/Main.lua"), text);
    EXPECT_TRUE(Bundle::Find("Assets/Res/#1.bytes"));
    EXPECT_FALSE(bundle->Load<Template>("Assets/Res/Config/Main.lua.txt"));
    EXPECT_FALSE(bundle->Load("Assets/Res/none.txt"));
    EXPECT_EQ(bundle->LoadAll().size(), 2u);
    bundle->Unload(true);
    EXPECT_FALSE(text);
    EXPECT_FALSE(Bundle::Find("Assets/Res/Config/Main.lua"));
    EXPECT_EQ(log, "");
}

TEST_F(BundleTest, RefusesDamagedSoundsByName) {
    Bundle* bundle =
        Bundle::LoadFile(Pack("sounds", {{"Assets/cut.wav", "RIFF"},
                                         {"Assets/text.ogg", "no sound"},
                                         {"Assets/note.sound", R"({"length": 1, "voices": [{"wave": "hum"}]})"},
                                         {"Assets/good.sound", R"({"length": 1})"}}));
    for (const char* name : {"Assets/cut.wav", "Assets/text.ogg", "Assets/note.sound"}) {
        log.clear();
        EXPECT_FALSE(bundle->Load<AudioClip>(name)) << name;
        EXPECT_NE(log.find(name), log.npos) << log;
    }
    EXPECT_TRUE(bundle->Load<AudioClip>("Assets/good.sound"));
}

TEST_F(BundleTest, LeavesLoadedAssetsToTheirUsersAndForgetsTheUnused) {
    Bundle* bundle = Bundle::LoadFile(Pack("texts", {{"Assets/a.txt", "a"}, {"Assets/b.txt", "b"}}));
    auto kept = bundle->Load("Assets/a.txt");
    Ref<Resource> unused = bundle->Load("Assets/b.txt").get();
    Bundle::UnloadUnused();
    Frame::Run(0.1, 3);
    EXPECT_TRUE(kept);
    EXPECT_FALSE(unused);
    bundle->Unload(false);
    Frame::Run(0.1);
    EXPECT_TRUE(kept);
}

TEST_F(BundleTest, ReadsInTheBackground) {
    std::string path = Pack(
        "things", {{"Assets/man.prefab", R"({"Speaker": {"book": "Assets/book.txt"}})"}, {"Assets/book.txt", "Once"}});
    Ref<Bundle> bundle;
    std::string read;
    auto load = [&]() -> Task<> {
        bundle = co_await Bundle::LoadFileAsync(path);
        auto man = co_await bundle->LoadAsync<Template>("Assets/man.prefab");
        read = man->root().GetComponent<Speaker>()->book->text();
        auto all = co_await bundle->LoadAllAsync();
        read += std::to_string(all.size());
        bundle->Unload(true);
        bundle = Bundle::LoadFile(path);
        auto tooLate = bundle->LoadAsync("Assets/man.prefab");
        auto second = bundle->LoadAsync("Assets/man.prefab");    // waits until it is read for the first
        bundle->Unload(true);
        read += co_await tooLate || co_await second ? "?" : " none";
    };
    for (bool isTestClock : {false, true}) {
        if (isTestClock) Clock::Set(0, 0);
        read.clear();
        auto task = load();
        int frames = 0;
        for (; !task.IsDone() && frames < 1000000; ++frames) Frame::Run(0.01);
        EXPECT_EQ(read, "Once2 none") << log;
        if (isTestClock) EXPECT_EQ(frames, 3);    // for the file, the template, and what came too late
    }
}

TEST_F(BundleTest, BuildsTemplatesWithFieldsAndReferences) {
    Bundle::LoadFile(Pack(
        "templates", {{"Assets/man.prefab",
                       R"({"name": "man", "tag": "Player", "layer": "UI", "position": [1, 2, 3], "rotation": [0, 90, 0],
            "Speaker": {"line": "hello", "mood": "Angry", "color": "#FF000080", "numbers": [1, 2.5], "volume": 4,
                        "listener": "left/ear", "friendOf": "left", "book": "Assets/book.txt"},
            "children": [{"name": "left", "Speaker": {"enabled": false}, "children": [{"name": "ear"}]}]})"},
                      {"Assets/pair.prefab", R"({"name": "pair", "children": [
            {"template": "Assets/man.prefab", "name": "first"},
            {"template": "Assets/man.prefab", "name": "second", "Speaker": {"line": "hi"},
             "children": [{"name": "left", "active": false}]}]})"},
                      {"Assets/book.txt", "Once"},
                      {"Assets/rules.asset", R"({"type": "Rules", "lives": 5})"}}));

    auto pair = Bundle::Find<Template>("Assets/pair.prefab");
    ASSERT_TRUE(pair) << log;
    EXPECT_EQ(SceneObject::Find("pair"), nullptr);
    EXPECT_EQ(pair->root().GetComponentInChildren<Speaker>(true)->seenOnAwake, "");

    SceneObject* copy = pair->Instantiate();
    EXPECT_EQ(SceneObject::Find("pair/second"), &copy->transform.Find("second")->object());
    for (auto& name : {"first", "second"}) {
        SceneObject& man = copy->transform.Find(name)->object();
        auto* speaker = man.GetComponent<Speaker>();
        EXPECT_EQ(speaker->line, name == std::string("first") ? "hello" : "hi");
        EXPECT_EQ(speaker->mood, Mood::Angry);
        EXPECT_EQ(speaker->color, (Color{1, 0, 0, 128 / 255.0f}));
        EXPECT_EQ(speaker->numbers, (std::vector<float>{1, 2.5f}));
        EXPECT_EQ(speaker->volume(), 8);
        EXPECT_EQ(speaker->book->text(), "Once");
        EXPECT_EQ(&speaker->listener->transform, man.transform.Find("left/ear"))
            << "the copy's own, not the template's";
        EXPECT_EQ(speaker->friendOf.get(), man.transform.Find("left")->object().GetComponent<Speaker>());
        EXPECT_FALSE(speaker->friendOf->enabled());
        EXPECT_EQ(speaker->seenOnAwake, name == std::string("first") ? "ear" : "ear asleep");
        EXPECT_EQ(man.tag, "Player");
        EXPECT_EQ(man.layer(), Layer("UI"));
        EXPECT_EQ(man.transform.localPosition(), Vector3(1, 2, 3));
        EXPECT_NEAR(man.transform.forward().x, 1, 1e-6);
    }
    EXPECT_EQ(Bundle::Find<Rules>("Assets/rules")->lives, 5);
    EXPECT_EQ(log, "");
}

TEST_F(BundleTest, ChildrenOfACopyChangeThoseOfItsTemplateOrJoinThem) {
    Bundle::LoadFile(Pack("copies", {{"Assets/panel.prefab", R"({"name": "panel", "children": [{"name": "title"}]})"},
                                     {"Assets/button.prefab", R"({"name": "button"})"},
                                     {"Assets/copy.prefab", R"({"template": "Assets/panel.prefab", "children": [
            {"tag": "first"}, {"name": "title", "tag": "own"}, {"tag": "second"}, {"name": "title", "tag": "other"},
            {"name": "ok", "template": "Assets/button.prefab"},
            {"name": "button", "template": "Assets/button.prefab"}]})"}}));
    std::string children;
    for (Transform* child : Bundle::Find<Template>("Assets/copy.prefab")->root().transform.children())
        children += child->object().name + ":" + child->object().tag + " ";
    EXPECT_EQ(children, "title:own :first :second title:other ok:Untagged button:Untagged ");
}

TEST_F(BundleTest, LoadsScenesByPathAndByName) {
    Bundle::LoadFile(Pack("scenes", {{"Assets/Scene/Levels/Home.scene",
                                      R"({"objects": [{"name": "a", "Speaker": {"listener": "b/c"}},
                          {"name": "b", "children": [{"name": "c", "MeshRenderer": {"lightmapIndex": 1}}]}],
              "lightmaps": [{}, {}]})"}}));
    for (auto& name : {"Home", "Assets/Scene/Levels/Home.scene", "Assets/Scene/Levels/Home"}) {
        Scenes::Load(name);
        for (int i = 0; i < 100000 && (!Scenes::Find("Home") || !Scenes::Find("Home")->isLoaded); ++i) Frame::Run(0.01);
        Scene* scene = Scenes::Find("Home");
        ASSERT_TRUE(scene && scene->isLoaded) << name << log;
        EXPECT_EQ(scene->path, "Assets/Scene/Levels/Home.scene");
        EXPECT_EQ(scene->roots().size(), 2u);
        EXPECT_EQ(SceneObject::Find("a")->GetComponent<Speaker>()->seenOnAwake, "c")
            << "all is there when the first wakes";
        EXPECT_EQ(SceneObject::Find("c")->GetComponent<MeshRenderer>()->lightmapIndex,
                  int(Graphics::lightmaps.size()) - 1);
        Scenes::UnloadAsync(scene);
        Frame::Run(0.01, 2);
    }
    EXPECT_EQ(Graphics::lightmaps.size(), 6u);
    Scenes::Load("Nowhere");
    Frame::Run(0.01, 3);
    EXPECT_EQ(log, "The scene Nowhere could not be loaded.\n");
}

TEST_F(BundleTest, SaysWhatIsWrongWithASource) {
    struct {
        std::string source, complaint;
    } cases[] = {
        {"{", "Assets/x.prefab in"},
        {"[]", "an object is no map"},
        {R"({"template": "Assets/x.prefab"})", "needs itself"},
        {R"({"template": "Assets/y.prefab"})", "there is no template Assets/y.prefab"},
        {R"({"name": "n", "Spaeker": {}})", "Assets/x.prefab: n has an unknown component Spaeker"},
        {R"({"Speaker": {"lien": ""}})", "Assets/x.prefab: Speaker has no field lien"},
        {R"({"Speaker": {"mood": "Sad"}})", R"(Assets/x.prefab: Speaker.mood can't be "Sad")"},
        {R"({"Speaker": {"listener": "nobody"}})", R"(Speaker.listener can't be "nobody")"},
        {R"({"Speaker": {"book": "Assets/z.txt"}})", R"(Speaker.book can't be "Assets/z.txt")"},
        {R"({"Speaker": {"book": ["Assets/y.txt"]}})", R"(Speaker.book can't be ["Assets/y.txt"])"},
        {R"({"Speaker": {"volume": "loud"}})", R"(Speaker.volume can't be "loud")"},
        {R"({"Speaker": {"enabled": "flase"}})", R"(Speaker.enabled can't be "flase")"},
        {R"({"Speaker": {"numbers": [1, "1,5"]}})", R"(Speaker.numbers[1] can't be "1,5")"},
        {R"({"Speaker": {"voices": [{"pich": 2}]}})", "Speaker.voices[0] has no field pich"},
        {R"({"Speaker": "hello"})", R"(Speaker can't be "hello")"},
        {R"({"layer": "none"})", R"(.layer can't be "none")"},
        {R"({"name": "n", "active": "flase"})", R"(n.active can't be "flase")"},
        {R"({"name": "n", "position": [0, "1,5", 0]})", R"(n.position can't be [0,"1,5",0])"},
        {R"({"name": "n", "posision": [0, 1, 0]})", "n has no field posision"},
        {R"({"name": "n", "children": {"name": "m"}})", R"(n.children can't be {"name":"m"})"},
    };
    for (auto& c : cases) {
        log.clear();
        Bundle* bundle = Bundle::LoadFile(Pack("bad", {{"Assets/x.prefab", c.source}}));
        bundle->Load("Assets/x.prefab");
        EXPECT_NE(log.find(c.complaint), log.npos) << c.source << "\n" << log;
        bundle->Unload(true);
    }
    EXPECT_EQ(SceneObject::Shelf().transform.childCount(), 0u);
}

TEST_F(BundleTest, TriesADamagedPictureOnceForAllItsSprites) {
    std::vector<BundleFile::Source> sources;
    for (int i = 0; i < 20; ++i) sources.push_back({{"Assets/icons.png", "icon" + std::to_string(i), {}}, ""});
    sources.push_back({{"Assets/icons.png", {}, {}}, "no picture"});
    std::string path = TempFile("icons");
    WriteFile(path, BundleFile::Write(sources));
    Bundle* bundle = Bundle::LoadFile(path);
    log.clear();
    EXPECT_TRUE(bundle->LoadAll().empty());
    std::vector<Task<std::vector<Asset<Resource>>>> loads;    // one lets the others read it again
    for (int i = 0; i < 3; ++i) loads.push_back(bundle->LoadAllAsync());
    while (!std::ranges::all_of(loads, [](auto& load) { return load.IsDone(); })) Frame::Run(0.01);
    EXPECT_LE(std::ranges::count(log, '\n'), 4 * 21) << log;
    bundle->Unload(true);
}

// Whatever is cut off or changed: an error that names the source, or something that can be used, and nothing else
// stops.
TEST_F(BundleTest, DamagedSourcesAreRefusedOrHarmless) {
    Clock::Set(0, 0);
    Graphics::Start(Output::Headless);
    std::string wav(44 + 200, '\0');
    wav.replace(
        0, 44,
        std::string("RIFF\xEC\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x44\xAC\0\0\x88\x58\1\0\2\0\x10\0data\xC8\0\0\0", 44));
    const std::pair<const char*, std::string> wholes[] = {
        {"mesh",
         R"({"vertices": [[0, 0, 0], [0, 1, 0], [1, 0, 0]], "uv": [[0, 0], [0, 1], [1, 0]], "triangles": [[0, 1, 2]],
                     "bones": ["arm"], "bindPoses": [[0, 1, 0]], "weights": [[0, 1], [0, 1], [0, 0.5, 0, 0.5]]})"},
        {"anim", R"({"length": 1, "wrap": "Loop", "poses": [[0, {"root": [0, 0, 0], "arm": [0, 0, 0]}],
                     [0.5, {"root": [0, 1, 0], "arm": [80, 0, 0]}], [1, {"root": [0, 0, 0], "arm": [0, 0, 0]}]]})"},
        {"sound",
         R"({"length": 0.1, "voices": [{"wave": "pluck", "pitch": 440, "volume": [1, 0], "low": 900, "length": 0.1}],
                      "echo": [0.1, 0.5], "hall": [0.2, 0.1]})"},
        {"wav", wav},
        {"mat",
         R"({"shader": "Orvane/Lit", "keywords": ["FOG"], "renderQueue": 2100, "_Color": "#FF8800", "_Cutoff": 0.5})"},
        {"shader",
         "shader Test/Damaged\ntexture _MainTex white\ninstanced vector _Place 1 0 0 1\nkeywords HIGH\n"
         "queue transparent+1\npass\nblend alpha\ncull [_Cull]\nstencil 1 equal keep\nvertex\n"
         "void main() { gl_Position = ToClip(position) + _Place; }\nend\nfragment\nout vec4 result;\n"
         "void main() { result = texture(_MainTex, vec2(0.5)); }\nend\n"}};
    auto* camera = SceneObject::Create("eye")->AddComponent<Camera>();
    camera->transform().set_position({0, 0, -5});
    auto* figure = SceneObject::Create("figure");
    auto* arm = SceneObject::Create("arm", &figure->transform);
    auto* body = figure->AddComponent<SkinnedMeshRenderer>();
    body->bones = {&arm->transform};
    auto* source = figure->AddComponent<AudioSource>();
    uint32_t chance = 1;
    auto Chance = [&](size_t below) { return (chance = chance * 1664525 + 1013904223) / 65536 % below; };

    for (auto& [extension, whole] : wholes) {
        std::vector<std::pair<std::string, std::string>> files;
        for (int i = 0; i < ROUNDS; ++i) {
            std::string content = i % 2 ? whole.substr(0, Chance(whole.size())) : whole;
            for (size_t k = i % 2 ? 0 : 1 + Chance(3); k-- > 0;) {
                char& byte = content[Chance(content.size())];
                byte = Chance(2) ? char(Chance(256)) : "0123456789-.,[]{}e"[Chance(18)];
            }
            files.emplace_back("Assets/damaged" + std::to_string(i) + "." + extension, content);
        }
        files.emplace_back("Assets/whole." + std::string(extension), Replace(whole, "Test/Damaged", "Test/Whole"));
        Bundle* bundle = Bundle::LoadFile(Pack(extension, files));
        ASSERT_TRUE(bundle);
        for (auto& [path, content] : files) {
            log.clear();
            auto asset = bundle->Load(path);
            EXPECT_TRUE(asset || log.find(path) != log.npos) << path << ": " << content << log;
            if (auto clip = asset.As<AnimationClip>()) clip->Sample(*figure, 0.3f);
            if (auto mesh = asset.As<Mesh>()) body->sharedMesh = mesh;
            if (auto material = asset.As<Material>()) body->set_sharedMaterial(material);
            if (auto shader = asset.As<Shader>()) body->set_sharedMaterial(Make<Material>(shader));
            source->set_clip(asset.As<AudioClip>());
            source->Play();
            Frame::Run(0.02);    // here its GLSL is compiled, or its samples are made
            std::string file = path.substr(0, path.rfind('.')).substr(7);
            EXPECT_TRUE(log.empty() || log.find(file) != log.npos) << path << ": " << content << log;
        }
        EXPECT_TRUE(bundle->Load("Assets/whole." + std::string(extension)));
        EXPECT_EQ(log, "") << extension;
    }
    Frame::Quit();
}

// An error that names the file, or what was packed.
TEST_F(BundleTest, SurvivesDamagedFiles) {
    std::string path = Pack("whole", {{"Assets/a.txt", std::string(300, 'a') + "end"}, {"Assets/b.txt", "b"}});
    std::string whole = *ReadFile(path), damaged = TempFile("damaged");
    auto check = [&](const std::string& content, const std::string& what) {
        ASSERT_TRUE(WriteFile(damaged, content));
        log.clear();
        Bundle* bundle = Bundle::LoadFile(damaged);
        bool isWhole = bundle && bundle->AssetNames().size() == 2;
        for (auto& [name, text] :
             {std::pair("Assets/a.txt", std::string(300, 'a') + "end"), std::pair("Assets/b.txt", std::string("b"))}) {
            auto asset = bundle ? bundle->Load<TextAsset>(name) : Asset<TextAsset>();
            isWhole = isWhole && asset;
            if (asset) EXPECT_EQ(asset->text(), text) << what;
        }
        EXPECT_TRUE(isWhole || log.find(damaged) != log.npos) << what;
        if (bundle) bundle->Unload(true);
    };
    for (size_t size = 0; size < whole.size(); ++size) check(whole.substr(0, size), "cut at " + std::to_string(size));
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string content = whole;
        content[i] ^= char(1 << i % 8);
        check(content, "flipped at " + std::to_string(i));
    }
    EXPECT_FALSE(Bundle::LoadFile("/"));
    EXPECT_FALSE(Bundle::LoadFile("/none"));
}
