#pragma once
#include <string>

#include <glm/vec2.hpp>
#include "engine/input/Input.h"

union SDL_Event;

// Passes keyboard, mouse, touch and gamepad events of the window system to `Input`.
namespace engine::WindowEvents {

// `window` and `pictureHeight` are in the desktop's units. The picture is as wide as the window and vertically centred.
void HandleInput(const SDL_Event& event, glm::ivec2 window, int pictureHeight);
void OpenPad(int index);
void ClosePads();
// The label that is printed on the key, on this keyboard or gamepad. Empty if it is the usual one.
std::string CapOf(Key key);

}  // namespace engine::WindowEvents
