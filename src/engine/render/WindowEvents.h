#pragma once
#include <string>

#include <glm/vec2.hpp>
#include "engine/input/Input.h"

union SDL_Event;

// Turns what the window system reports into the game's input.
namespace engine::WindowEvents {

// The window's size and its picture's height are in the screen's points; the picture is as wide, and in the middle.
void HandleInput(const SDL_Event& event, glm::ivec2 window, int pictureHeight);
void OpenPad(int index);
void ClosePads();
std::string CapOf(Key key);  // what is printed on it, by the keyboard's layout and the kind of the pad; empty: as usual

}  // namespace engine::WindowEvents
