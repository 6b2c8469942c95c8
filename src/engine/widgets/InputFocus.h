#pragma once
#include "engine/base/Event.h"

namespace engine {

class UIInput;
enum class Key : int;

// Who the keys are for: a text field, or somebody who asked for the next one.
namespace InputFocus {

bool HasKeys();              // what is pressed in this frame is for one of them
bool GoOn(UIInput& before);  // to the next one beside it; false when it was the last
void Leave(UIInput& field);  // with a key that means in this frame what it means elsewhere
// The next key that is pressed means nothing else. None when somebody else has asked meanwhile.
void TakeNextKey(Callback<Key> taker);
bool Give(Key key);  // false: nobody waits for one
bool HasTakenKey();  // in this frame

}  // namespace InputFocus
}  // namespace engine

namespace InputFocus = engine::InputFocus;
