#include "engine/system/Screen.h"

#include <algorithm>

#include <SDL.h>

#include "base/Numbers.h"

namespace Orvane {

void Screen::SetResolution(int width, int height, bool isFullscreen) {
    sWidth = std::max(width, 1);
    sHeight = std::max(height, 1);
    sIsFullscreen = isFullscreen;
    if (!sWindow) return;
    // The display keeps its resolution.
    SDL_SetWindowFullscreen(sWindow, isFullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (isFullscreen) return;
    int units = 0, pixels = 0;    // windows are measured in units; on a scaled display one is several pixels
    SDL_GetWindowSize(sWindow, &units, nullptr);
    SDL_GL_GetDrawableSize(sWindow, &pixels, nullptr);
    float scale = units > 0 && pixels > 0 ? float(units) / float(pixels) : 1;
    SDL_SetWindowSize(sWindow, Round<int>(float(sWidth) * scale), Round<int>(float(sHeight) * scale));
}

void Screen::FollowWindow() {
    if (sWindow && !sIsFullscreen) SDL_GL_GetDrawableSize(sWindow, &sWidth, &sHeight);
}

void Screen::KeepAwake(bool isAwake) {
    if (sWindow) isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

}
