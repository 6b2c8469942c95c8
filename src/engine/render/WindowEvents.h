#pragma once
#include <glm/vec2.hpp>

union SDL_Event;

// Passes keyboard, mouse, touch and gamepad events of the window system to `Input`.
namespace engine::WindowEvents {

// `window` and `pictureHeight` are in the desktop's units. The picture is as wide as the window and vertically centred.
void HandleInput(const SDL_Event& event, glm::ivec2 window, int pictureHeight);
// False for small tilts of a stick, because a worn stick reports them while nobody touches it.
bool IsFromPlayer(const SDL_Event& event);
void OpenPad(int index);
void ClosePads();
void ReadLabels();

}  // namespace engine::WindowEvents
