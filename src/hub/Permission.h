#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// What the game may do outside its window. The player is asked once, when it is first needed.
namespace Permission {

ENUM(Kind, Reminders, Place)  // show reminders on the desktop; use the player's location

bool IsGranted(Kind kind);
bool WasAsked(Kind kind);
void Set(Kind kind, bool granted);
void Ask(Kind kind, Callback<bool> answer = {});  // answers at once if the player was asked before

}  // namespace Permission
