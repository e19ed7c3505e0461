#include "engine/Screen.h"

#include <algorithm>

#include <SDL.h>

namespace Orvane {

void Screen::SetResolution(int width, int height, bool isFullscreen) {
    sWidth = std::max(width, 1);
    sHeight = std::max(height, 1);
    sIsFullscreen = isFullscreen;
    if (!sWindow) return;
    SDL_SetWindowFullscreen(sWindow, isFullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);    // the picture is stretched
    if (!isFullscreen) SDL_SetWindowSize(sWindow, sWidth, sHeight);
}

void Screen::FollowWindow() {
    if (sWindow && !sIsFullscreen) SDL_GL_GetDrawableSize(sWindow, &sWidth, &sHeight);
}

void Screen::KeepAwake(bool isAwake) {
    if (sWindow) isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

}
