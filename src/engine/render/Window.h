#pragma once
#include <glm/vec2.hpp>
#include <string>

#include "engine/base/Event.h"

namespace engine {

class Canvas;
class Picture;

// With SDL_VIDEODRIVER=offscreen, the window works without a display.
namespace Window {

struct Options {
    std::string title = "Game";
    // Size in the desktop's units, each of which may be several pixels. With 0, `Open` chooses the size.
    int width = 0, height = 0;
    bool maximized = false, fullscreen = false;
    bool offscreen = false;  // the window is never visible
};
bool Open(const Options& options);  // if nothing can be drawn, logs the reason and returns false
Options Shown();                    // options that open the window as it is now
void Close();
bool IsOpen();

// Returns when the game quits or the window is closed.
void Run();
void Step();
void DrawFrame();
void ShowFrame();
Picture Capture();

int ScreenHeight();  // height in pixels of the screen that the window is on; 0 if there is none
// Size of the picture. It fills the window, unless the window is higher than 4:3.
glm::ivec2 Pixels();
bool HasFocus();
bool HasPad();
void CallPlayer(const std::string& notice);  // while the window has no focus: shows the notice in its title
void ToFront(const std::string& token);      // `token` is the desktop's permission to raise the window
void Tell(const std::string& text);          // reports an error in the terminal, or else in a message box
bool IsOnBattery();
bool IsFullscreen();
void SetFullscreen(bool fullscreen);
// Limits how often pictures are drawn, but not the game's speed. 0 leaves it to the screen.
void SetTargetFrameRate(int pictures);
void SetTextInput(bool on);
void CopyText(const std::string& text);
std::string CopiedText();
bool OpenAddress(const std::string& address);
double DrawSeconds();  // time spent on drawing the last picture, without waiting for the screen

extern Event<int, int> OnResize;  // new size in pixels; also raised by `Open`
extern Event<Canvas&> OnDraw;     // handlers draw on top of the scene, in the order in which they were added
// Raised by `OpenAddress` if `xdg-open` is missing. The address was copied, so that the player can open it elsewhere.
extern Event<const std::string& /*address*/> OnNoBrowser;
extern Event<> OnWake;  // the machine or the program was suspended for a while

}  // namespace Window

}  // namespace engine

namespace Window = engine::Window;
