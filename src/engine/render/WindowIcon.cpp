#include "engine/render/WindowIcon.h"

#include <SDL2/SDL.h>

#include "engine/render/Picture.h"

namespace engine::Window {

void SetIcon(const std::string& file) {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    Result<Picture> icon = Picture::Read(file);
    if (!window || !icon) return;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon->At(0, 0), icon->Width(), icon->Height(), 32,
                                                              4 * icon->Width(), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

}  // namespace engine::Window
