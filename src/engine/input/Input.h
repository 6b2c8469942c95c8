#pragma once
#include <glm/vec2.hpp>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {

// Keys, named by their position on an American keyboard, then the buttons of a gamepad.
ENUM(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Num0, Num1, Num2, Num3,
     Num4, Num5, Num6, Num7, Num8, Num9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Escape, Return, Space, Tab,
     Backspace, Delete, Insert, Home, End, PageUp, PageDown, Left, Right, Up, Down, Shift, Control, Alt, Comma, Period,
     PadSouth, PadEast, PadWest, PadNorth, PadLeft, PadRight, PadUp, PadDown, PadStart, PadBack, PadShoulderLeft,
     PadShoulderRight, PadTriggerLeft, PadTriggerRight, PadStickLeft, PadStickRight)

enum class FingerPhase { Began, Moved, Held, Ended };

// A finger on the screen, or the mouse with its left button down (finger 0). Positions are relative to the window's
// centre, in 1/1080 of the picture's height.
struct Finger {
    int id = 0;
    glm::vec2 position{0, 0}, start{0, 0};
    glm::vec2 delta{0, 0};
    FingerPhase phase = FingerPhase::Began;
    double startTime = 0;  // when it touched the screen, by Time::Unscaled()
};

// Keys, fingers, text and the wheel count from the next frame on, so that no short press between two frames is lost.
class Input {
public:
    static bool IsHeld(Key key);
    static bool WasPressed(Key key);
    static bool WasReleased(Key key);
    static bool WasAnyPressed();
    static bool WasBackPressed() { return WasPressed(Key::Escape) || WasPressed(Key::PadBack); }

    // A lifted finger stays in the list until the next frame.
    static const std::vector<Finger>& Fingers();
    static const Finger* FindFinger(int id);
    static glm::vec2 Pointer();  // position of the mouse, also while its button is up
    // Tilt of a stick on the gamepad (0 left, 1 right), from -1 to 1, y up. Small tilts count as 0.
    static glm::vec2 Stick(int side);
    static bool HasTouch();  // true if a finger has touched the screen since the game's start
    static bool UsesPad();   // true if the player used the gamepad last, and not the keyboard
    // What a key or button is called, by the layout of the player's keyboard and the kind of gamepad. Empty if this
    // isn't known.
    static std::string Label(Key key);

    // These events are raised before any component's update.
    static Event<const Finger&> OnFinger;  // a finger has touched the screen, moved or lifted
    static Event<Key, bool> OnKey;
    static Event<const std::string&> OnText;  // typed characters
    static Event<float> OnWheel;              // steps of the mouse wheel, positive for scrolling up
    static Event<> OnPadLost;
    // The labels of keys or buttons have changed, because the keyboard's layout or the gamepad has.
    static Event<> OnLabels;

    static void FeedFinger(int id, FingerPhase phase, glm::vec2 position);
    static void FeedKey(Key key, bool down);
    static void FeedText(std::string_view text);
    static void FeedWheel(float notches);
    static void FeedPointer(glm::vec2 position);
    static void FeedStick(int side, glm::vec2 tilt);
    static void FeedLabels(std::map<Key, std::string> labels);
    static void ExpectPad();  // makes `UsesPad` true; for players who used the gamepad when the game last ran
    // Releases all keys and fingers, because the window has lost the focus.
    static void ReleaseAll();
    static void LosePad();
};

}  // namespace engine

using engine::Finger;
using engine::FingerPhase;
using engine::Input;
using engine::Key;
