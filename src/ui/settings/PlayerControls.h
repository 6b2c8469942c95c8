#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/input/Input.h"

// The player's controls: the chosen keys and gamepad buttons, and what to show on a touch screen.
namespace PlayerControls {

extern Event<> OnChange;

Key Chosen(Key usual);   // the key to press instead of the default key
Key Meant(Key pressed);  // the default key for what this key does in a fight
bool IsHeld(Key usual);
// False for keys that can't be replaced, such as Escape and the arrows, and for a gamepad button in place of a key.
bool MayChoose(Key usual, Key key);
void Choose(Key usual, Key key);  // swaps the two, so that every action keeps a key
Key ButtonFor(Key usual);         // the default gamepad button for this key; None if there is none
std::string NameOnCap(Key keyOrButton);
Key OnCap(const std::string& name, bool isOfPad);  // the key or button with this default label, or None

ENUM(Steering, STICK, FINGER, BUTTONS)  // a fixed stick, a stick that appears under the finger, or four buttons
Steering GetSteering();
void SetSteering(Steering steering);
void ResetKeys();  // keeps the type of steering

}  // namespace PlayerControls
