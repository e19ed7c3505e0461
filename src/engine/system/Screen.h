#pragma once

struct SDL_Window;

namespace Orvane {

// What the player looks at: a window, or without a display a picture in memory.
class Screen {
public:
    static int width() { return sWidth; }    // in pixels
    static int height() { return sHeight; }
    static void SetResolution(int width, int height, bool isFullscreen = false);    // sides are at least 1
    static bool isFullscreen() { return sIsFullscreen; }
    static void KeepAwake(bool isAwake);    // no screen saver

    static SDL_Window* window() { return sWindow; }    // null without a display

    static void FollowWindow();    // takes over the window's size, which the player may have changed

private:
    friend class OpenGLDevice;
    static inline int sWidth = 1334, sHeight = 750;
    static inline bool sIsFullscreen = false;
    static inline SDL_Window* sWindow = nullptr;
};

}
