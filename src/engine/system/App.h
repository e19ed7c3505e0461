#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Delegate.h"

namespace Orvane {

enum class Platform {
    WindowsPlayer,
    WindowsEditor,
    MacPlayer,
    MacEditor,
    LinuxPlayer,
    LinuxEditor,
    Android,
    Ios,
    WebGL
};
enum class Reach { None, Carrier, LocalNetwork };    // how the internet can be reached
enum class Orientation { Auto, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// The running program: the platform that it runs as, its folders, and how it ends.
class App {
public:
    // A setting: on Linux, too, the client runs as the desktop player.
    static inline Platform platform = Platform::WindowsPlayer;
    static bool isMobile() { return platform == Platform::Android || platform == Platform::Ios; }
    static bool isDesktop() { return platform <= Platform::LinuxEditor; }    // players and editors

    static inline std::string dataPath;          // the program's own files
    static inline std::string packagePath;       // what came with the package: read only; may be a URL
    static inline std::string persistentPath;    // what is kept between two runs: settings, downloads
    static inline std::string temporaryPath;
    static inline std::string version = "1.0.0";
    static inline std::vector<std::string> commandLine;    // with the program's name

    static inline int targetFrameRate = -1;    // frames per second; below 1: as many as the display shows
    // What the client counts in frames is meant for 30 a second. With a higher targetFrameRate a frame counts less than
    // 1: its length in such frames.
    static float frameWeight();
    static inline bool isFocused = true;
    static inline Orientation orientation = Orientation::Auto;
    static inline bool isPortraitAllowed = true, isLandscapeAllowed = true;    // for Auto

    static Reach Reachability();
    static inline std::function<Reach()> findReach;    // if set, called instead of asking the system

    static void OpenUrl(const std::string& url);    // in the user's browser; only addresses of the web
    // If set, called instead, also with other addresses.
    static inline std::function<void(const std::string& url)> openUrl;

    // Called first: takes the command line and sets the folders that are still empty. The program then runs frames
    // until isQuitting() and calls End(), which saves the settings and, after RestartProcess(), starts the program
    // anew.
    static void Start(std::vector<std::string> commandLine);
    static void End();

    static void Quit(int exitCode = 0);    // ends after this frame, unless a listener of onQuit returns false
    static void RestartProcess();
    // Saves the settings and starts the program anew. For a thread that finds another one stuck, which may hold any
    // lock: it allocates nothing here. `failure` is the new start's lastFailure. Returns only when it can't.
    static void Replace(const char* failure);
    static inline std::optional<std::string> lastFailure;    // why the program was replaced, if it was
    static bool isQuitting() { return sIsQuitting; }
    static bool isRestarting() { return sIsRestarting; }
    static int exitCode() { return sExitCode; }
    static inline std::vector<Delegate<bool()>> onQuit;    // asked by Quit; false: the program goes on

    static void LowMemory();    // the system is short of memory: tells the listeners
    static inline std::vector<Delegate<void()>> onLowMemory;

private:
    static inline bool sIsQuitting = false, sIsRestarting = false;
    static inline int sExitCode = 0;
};

}
