#pragma once

union SDL_Event;

// Turns what the window system reports into the game's input.
namespace engine::WindowEvents {

void HandleInput(const SDL_Event& event, int width, int height);  // size of the window in the screen's points
void OpenPad(int index);
void ClosePads();

}  // namespace engine::WindowEvents
