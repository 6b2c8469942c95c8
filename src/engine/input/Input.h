#pragma once
#include <glm/vec2.hpp>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {

// Keys by their place on an American keyboard, then the buttons of a game pad.
ENUM(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Num0, Num1, Num2, Num3,
     Num4, Num5, Num6, Num7, Num8, Num9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Escape, Return, Space, Tab,
     Backspace, Delete, Insert, Home, End, PageUp, PageDown, Left, Right, Up, Down, Shift, Control, Alt, Comma, Period,
     PadSouth, PadEast, PadWest, PadNorth, PadLeft, PadRight, PadUp, PadDown, PadStart, PadBack, PadShoulderLeft,
     PadShoulderRight, PadTriggerLeft, PadTriggerRight, PadStickLeft, PadStickRight)

enum class FingerPhase { Began, Moved, Held, Ended };

// A finger on the screen, or the mouse with its button down, which is finger 0. In units of the screen.
struct Finger {
    int id = 0;
    glm::vec2 position{0, 0}, start{0, 0};
    glm::vec2 delta{0, 0};  // since the frame before
    FingerPhase phase = FingerPhase::Began;
    double startTime = 0;  // Time::Unscaled()
};

// What the player does, as it stands in this game frame. The window feeds it; tests feed it in the same way. What is
// fed counts from the next frame on, in its order; nothing is lost when a key goes down and up between two frames.
class Input {
public:
    static bool IsHeld(Key key);
    static bool WasPressed(Key key);  // in this frame
    static bool WasReleased(Key key);
    static bool WasAnyPressed();  // a key, a button or a finger
    // The back key of a phone: Escape, and the pad's button for it.
    static bool WasBackPressed() { return WasPressed(Key::Escape) || WasPressed(Key::PadBack); }

    static const std::vector<Finger>& Fingers();  // one that lifts is there for that frame still
    static const Finger* FindFinger(int id);
    static glm::vec2 Pointer();        // where the mouse is, pressed or not
    static glm::vec2 Stick(int side);  // of the game pad: 0 left, 1 right; -1 to 1, y up; small tilts read as none
    static bool HasTouch();            // a real finger has touched the screen
    static bool UsesPad();             // the last key was a button of the game pad

    // Raised in the input step of the frame, before any component's update.
    static Event<const Finger&> OnFinger;  // began, moved or ended
    static Event<Key, bool> OnKey;
    static Event<const std::string&> OnText;  // typed letters
    static Event<float> OnWheel;              // notches, positive away from the player
    static Event<> OnPadLost;                 // with which he played: its battery is empty, or its cable is out

    static void FeedFinger(int id, FingerPhase phase, glm::vec2 position);
    static void FeedKey(Key key, bool down);
    static void FeedText(std::string_view text);
    static void FeedWheel(float notches);
    static void FeedPointer(glm::vec2 position);
    static void FeedStick(int side, glm::vec2 tilt);
    static void ReleaseAll();  // the window lost its focus: nothing stays pressed
    static void LosePad();
};

}  // namespace engine

using engine::Finger;
using engine::FingerPhase;
using engine::Input;
using engine::Key;
