#include <malloc.h>
#include <sys/resource.h>
#include <unistd.h>

#include <cstdio>
#include <functional>
#include <future>
#include <stdexcept>
#include <thread>

#include "base/Clock.h"
#include "base/Enum.h"
#include "base/File.h"
#include "base/Text.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/AudioDevice.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "script/ScriptRun.h"
#include "scriptapi/ClientTypes.h"
#include "scriptapi/ScriptReference.h"

using namespace Orvane;

namespace {
struct Options {
    bool isHeadless = false;
    int64_t frames = 0;    // 0: until it is closed
    std::string picture;
    std::string scene = "loading";
};

struct Option {
    std::string_view name, value, help;
    std::function<void(const std::string&)> read;
};

template <class T> T Number(const std::string& text) {
    auto number = ParseNumber<T>(text);
    if (!number || *number < 1) throw std::runtime_error("\"" + text + "\" is no number above 0");
    return *number;
}

Options ReadOptions(const std::vector<std::string>& words) {
    Options options;
    const Option known[] = {
        {"--headless", "", "draw without a window", [&](auto&) { options.isHeadless = true; }},
        {"--frames", "N", "end after that many frames", [&](auto& text) { options.frames = Number<int64_t>(text); }},
        {"--picture", "FILE", "write the last frame to a PNG file", [&](auto& text) { options.picture = text; }},
        {"--size", "WxH", "size of the window or picture, in pixels",
         [](auto& text) {
             auto sides = Split(text, "x");
             if (sides.size() != 2) throw std::runtime_error("\"" + text + "\" is no size like 1334x750");
             Screen::SetResolution(Number<int>(sides[0]), Number<int>(sides[1]));
         }},
        {"--platform", "NAME", "run as on WindowsPlayer, Android, Ios...",
         [](auto& text) {
             auto platform = ParseEnum<Platform>(text);
             if (!platform) throw std::runtime_error("there is no platform \"" + text + "\"");
             App::platform = *platform;
         }},
        {"--package", "FOLDER", "the folder of the packed game", [](auto& text) { App::packagePath = text; }},
        {"--data", "FOLDER", "where to keep settings and downloads", [](auto& text) { App::persistentPath = text; }},
        {"--scene", "NAME", "begin with this scene of builtin.bundle", [&](auto& text) { options.scene = text; }},
        {"--log", "", "show all that the client logs, not only what is wrong", [](auto&) { Log::isBrief = false; }},
        {"--reference", "FILE", "write down what scripts can call, and end",
         [](auto& text) {
             if (!WriteFile(text, ScriptReference::Write())) throw std::runtime_error(text + " can't be written.");
             exit(0);
         }},
    };
    for (size_t i = 1; i < words.size(); ++i) {
        auto* option =
            std::find_if(std::begin(known), std::end(known), [&](auto& each) { return each.name == words[i]; });
        if (option == std::end(known)) {
            bool isHelp = words[i] == "--help";
            for (auto& each : known)
                fprintf(isHelp ? stdout : stderr, "  %-13s%-8s%s\n", each.name.data(), each.value.data(),
                        each.help.data());
            if (isHelp) exit(0);
            throw std::runtime_error("unknown option " + words[i]);
        }
        if (!option->value.empty() && i + 1 == words.size()) throw std::runtime_error(words[i] + " needs a value");
        option->read(option->value.empty() ? "" : words[++i]);
    }
    return options;
}

// Each bundle in use keeps its file open.
void AllowManyFiles() {
    rlimit limit{};
    if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return;
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
}

// Keeps up to 16 MB of free memory in the process: frames allocate and free the same memory again and again.
void KeepMemory() {
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
}

// Without a sound card, libraries of the system would write ten lines of errors. A sound server may still be there.
void AvoidSoundCards() {
    if (access("/dev/snd", F_OK) != 0) setenv("ALSOFT_DRIVERS", "pipewire,pulse", 0);
}

// Waits until the next frame is due, if the display hasn't done so. `due` is when this one was. It has begun a little
// later: if such delays added up, the display would show a picture twice every few seconds.
void Wait(double& due) {
    int rate = App::targetFrameRate > 0 ? App::targetFrameRate : 60;
    double now = Clock::Stopwatch();
    due = std::max(due + 1.0 / rate, now);
    std::this_thread::sleep_for(std::chrono::duration<double>(due - now));
}

// Throws when there is no such scene: nothing would ever be shown.
Task<> LoadFirst(std::string scene) {
    if (!co_await Scenes::LoadAsync(scene))
        throw std::runtime_error("There is no scene \"" + scene + "\" in builtin.bundle.");
}

void Run(Options options) {
    auto sound = std::async(std::launch::async, AudioDevice::IsOn);    // to open it takes as long as a few frames
    AddClientTypes();
    Graphics::Start(options.isHeadless ? Output::Headless : Output::Window, "Orvane");
    if (!options.isHeadless && !Screen::window()) {
        if (!options.frames) options.frames = 600;    // enough to be in the game
        if (options.picture.empty()) options.picture = JoinPath(App::dataPath, "picture.png");
        printf("There is no display here: drawing %ld frames without a window.\n", long(options.frames));
    }

    std::string builtIn = JoinPath(App::packagePath, "builtin.bundle");
    if (!Bundle::LoadFile(builtIn)) throw std::runtime_error("The package is missing or damaged; ./run packs it anew.");
    Task<> load = LoadFirst(options.scene);

    double due = Clock::Stopwatch();
    for (int64_t frame = 0; !App::isQuitting() && (!options.frames || frame < options.frames); ++frame) {
        Frame::Run();
        if (load.IsDone()) load.await_resume();    // throws what it has thrown
        Wait(due);
    }
    if (!options.picture.empty()) {
        auto file = EncodePng(Graphics::Capture());
        if (!WriteFile(options.picture, AsText(file))) throw std::runtime_error(options.picture + " can't be written.");
        printf("The last frame is in %s\n", options.picture.c_str());
    }
    Frame::Quit();
}
}

int main(int count, char** words) {
    try {
        App::Start({words, words + count});
        AllowManyFiles();
        KeepMemory();
        AvoidSoundCards();
        Log::isBrief = true;
        ScriptRun::onStuck = App::Replace;
        Run(ReadOptions(App::commandLine));
        App::End();
        return App::exitCode();
    } catch (const std::exception& error) {
        fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
