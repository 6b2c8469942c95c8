#pragma once
#include <glm/vec2.hpp>
#include <string>

#include "engine/base/Event.h"

namespace engine {

class Canvas;
class Picture;

// The program's window. With SDL_VIDEODRIVER=offscreen it draws the same pictures on a machine without a display.
namespace Window {

struct Options {
    std::string title = "Game";
    int width = 1280, height = 720;  // in the screen's points, which may hold several pixels
    bool fullscreen = false;
    bool offscreen = false;  // never shown: for tools and tests
};
bool Open(const Options& options);  // false, with the reason in the log, where nothing can be drawn
void Close();
bool IsOpen();

// Runs game frames as they fall due (one a picture near 60 Hz, else what its time is worth), and draws, until somebody
// quits.
void Run();
void Step();        // one game frame and its picture, whatever the clock says
void DrawFrame();   // the scene, then the widgets
void ShowFrame();   // the same, on the screen
Picture Capture();  // what was last drawn

int ScreenHeight();   // of the whole screen that the window is on, in pixels; 0 where there is none
glm::ivec2 Pixels();  // of the picture: the window's inside, or as much of its height as 4:3 leaves
bool HasFocus();
void CallPlayer(const std::string& notice);  // while he is elsewhere: on the task bar, until he comes back
void ToFront(const std::string& token);      // the desktop's leave for it, see SecondStart::Call
void Tell(const std::string& text);          // in a plain box of the system, where there may be no window
bool IsOnBattery();                          // the machine has no other power
bool IsFullscreen();
void SetFullscreen(bool fullscreen);
void SetTargetFrameRate(int pictures);         // limits drawing only; 0: as the screen does
void SetTextInput(bool on);                    // typed letters come as text: Input::OnText
void CopyText(const std::string& text);        // to the clipboard
std::string CopiedText();                      // from there
bool OpenAddress(const std::string& address);  // in the player's browser; web pages only
double DrawSeconds();                          // of our own work for the last picture, without the wait for the screen

extern Event<int, int> OnResize;                           // the new size in pixels; also raised by Open
extern Event<Canvas&> OnDraw;                              // whoever draws over the scene, in the order of adding
extern Event<const std::string& /*address*/> OnNoBrowser;  // the player may open the page elsewhere
extern Event<> OnWake;  // the machine has slept, or the program has stood still: nobody knows whether he is there

}  // namespace Window

}  // namespace engine

namespace Window = engine::Window;
