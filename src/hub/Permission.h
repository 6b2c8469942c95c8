#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// What the player lets the game do outside its window. He is asked once, when it first matters, and can change his mind
// in the settings.
namespace Permission {

ENUM(Kind, Reminders, Place)  // call him while the game is closed; know where he is

bool IsGranted(Kind kind);
bool WasAsked(Kind kind);
void Set(Kind kind, bool granted);
void Ask(Kind kind, Callback<bool> answer = {});  // at once when he has answered before

}  // namespace Permission
