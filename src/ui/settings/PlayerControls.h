#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/input/Input.h"

// How the player steers his robot: which keys and pad buttons he has chosen, and what lies under his thumb on the
// screen. The fight's code names the usual keys, and asks here which ones stand for them.
namespace PlayerControls {

extern Event<> OnChange;

Key Chosen(Key usual);   // what to press for it
Key Meant(Key pressed);  // the usual key for what that one does in a fight
bool IsHeld(Key usual);
bool MayChoose(Key usual, Key key);  // a key for a key, a button for a button; the menus' own ones stay
void Choose(Key usual, Key key);     // the two change places, so that nothing is left without a key
Key ButtonFor(Key usual);            // of a game pad; None where it has none
std::string NameOnCap(Key keyOrButton);
Key OnCap(const std::string& name, bool isOfPad);  // None where no key is called that

ENUM(Steering, STICK, FINGER, BUTTONS)  // a stick, a stick wherever the finger lands, four buttons
Steering GetSteering();
void SetSteering(Steering steering);
void ResetKeys();  // what lies under his thumb stays

}  // namespace PlayerControls
