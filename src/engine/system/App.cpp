#include "engine/system/App.h"

#include <fcntl.h>
#include <ifaddrs.h>
#include <linux/close_range.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "base/File.h"
#include "base/Text.h"
#include "engine/system/Http.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "engine/system/Time.h"

extern char** environ;

namespace Orvane {

namespace {
    std::string Variable(const char* name) {
        const char* value = getenv(name);
        return value ? value : "";
    }
    void SetEmpty(std::string& folder, std::string path) {
        if (folder.empty()) folder = std::move(path);
    }

    std::vector<char*> Arguments(std::vector<std::string>& words) {
        std::vector<char*> list;
        for (auto& word : words) list.push_back(word.data());
        list.push_back(nullptr);
        return list;
    }

    // What Replace needs, made by Start.
    constexpr const char* FAILURE = "ORVANE_FAILURE";    // a variable of the new start
    char failureVariable[256];
    std::vector<std::string> firstWords;
    std::vector<char*> arguments, variables;

    // Files that were open when the program began; others, such as connections, end with it.
    std::vector<unsigned> inherited{0, 1, 2};
    void FindInherited() {
        std::error_code error;
        inherited.clear();
        for (auto& entry : std::filesystem::directory_iterator("/proc/self/fd", error))
            inherited.push_back(ParseNumber<unsigned>(entry.path().filename().string()).value_or(0));
        std::sort(inherited.begin(), inherited.end());
        // The search itself had a descriptor, which is closed by now.
        std::erase_if(inherited, [](unsigned file) { return fcntl(int(file), F_GETFD) < 0; });
    }
    void CloseOthersOnExec() {
        unsigned next = 0;
        for (unsigned file : inherited) {
            if (file > next) close_range(next, file - 1, CLOSE_RANGE_CLOEXEC);
            next = file + 1;
        }
        close_range(next, ~0u, CLOSE_RANGE_CLOEXEC);
    }

    // Saves the settings while another thread may hold any lock: in a copy of the process, which may hang or crash.
    void SaveInCopy() {
        const pid_t copy = _Fork();    // unlike fork() it waits for no lock
        if (copy == 0) _exit(Settings::Save() ? 0 : 1);
        if (copy < 0) return;
        for (int i = 0; i < 200 && waitpid(copy, nullptr, WNOHANG) == 0; ++i) usleep(10'000);
        kill(copy, SIGKILL);
    }

    void OpenWithSystem(const std::string& url) {
        static std::vector<pid_t> openers;
        std::erase_if(openers, [](pid_t opener) { return waitpid(opener, nullptr, WNOHANG) != 0; });

        std::vector<std::string> words{"xdg-open", url};
        pid_t opener = 0;
        int error = posix_spawnp(&opener, words[0].c_str(), nullptr, nullptr, Arguments(words).data(), environ);
        if (error) Log::Error("Can not open " + url + ": " + std::generic_category().message(error));
        else openers.push_back(opener);
    }
}

Reach App::Reachability() {
    if (findReach) return findReach();
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return Reach::None;
    auto reach = Reach::None;
    for (auto* at = all; at; at = at->ifa_next) {
        bool isUp = (at->ifa_flags & IFF_UP) && (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK);
        if (isUp && at->ifa_addr && (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6))
            reach = Reach::LocalNetwork;
    }
    freeifaddrs(all);
    return reach;
}

float App::frameWeight() { return targetFrameRate > 30 ? std::min(Time::unscaledDelta() * 30, 1.0f) : 1; }

void App::OpenUrl(const std::string& url) {
    // It could be an option for the program that opens it.
    if (!Http::IsUrl(url)) return Log::Warning("Not a URL: " + url);
    if (openUrl) return openUrl(url);
    if (Http::IsWeb(url)) OpenWithSystem(url);
    else Log::Warning("Not a web address: " + url);    // the system would run a file, or start another program
}

void App::Start(std::vector<std::string> words) {
    commandLine = firstWords = std::move(words);
    arguments = Arguments(firstWords);
    if (const char* failure = getenv(FAILURE)) lastFailure = failure;
    unsetenv(FAILURE);
    variables.clear();
    for (char** variable = environ; *variable; ++variable) variables.push_back(*variable);
    variables.insert(variables.end(), {failureVariable, nullptr});
    FindInherited();
    std::error_code error;
    std::string home = Variable("XDG_DATA_HOME");
    if (home.empty()) home = JoinPath(Variable("HOME"), ".local/share");
    SetEmpty(dataPath, JoinPath(std::filesystem::read_symlink("/proc/self/exe", error).parent_path().string(), "data"));
    SetEmpty(packagePath, JoinPath(dataPath, "package"));
    SetEmpty(persistentPath, JoinPath(home, "orvane"));
    SetEmpty(temporaryPath, JoinPath(std::filesystem::temp_directory_path(error).string(), "orvane"));
}

void App::End() {
    Settings::Save();
    if (!sIsRestarting) return;
    auto words = commandLine.empty() ? std::vector<std::string>{"orvane"} : commandLine;
    fflush(nullptr);
    CloseOthersOnExec();
    execv("/proc/self/exe", Arguments(words).data());
    Log::Error("Can not start again: " + FileError());
}

void App::Quit(int exitCode) {
    for (size_t i = 0; i < onQuit.size(); ++i)
        if (auto listener = onQuit[i]; listener && !listener()) return;
    sIsQuitting = true;
    sExitCode = exitCode;
}

void App::RestartProcess() { sIsQuitting = sIsRestarting = true; }

void App::Replace(const char* failure) {
    if (sIsQuitting && !sIsRestarting) _exit(sExitCode);    // the player has closed it
    size_t at = 0;
    for (const char* part : {FAILURE, "=", failure})
        for (; *part && at + 1 < sizeof failureVariable; ++part) failureVariable[at++] = *part;
    failureVariable[at] = 0;
    SaveInCopy();
    CloseOthersOnExec();
    execve("/proc/self/exe", arguments.data(), variables.data());
}

void App::LowMemory() {
    for (size_t i = 0; i < onLowMemory.size(); ++i) {
        auto listener = onLowMemory[i];
        Guard(listener);
    }
}

}
