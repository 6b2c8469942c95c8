#pragma once
#include "engine/base/Event.h"

namespace engine {

class UIInput;
enum class Key : int;

// Decides who gets the pressed keys: a text field, or code that asked for the next key.
namespace InputFocus {

bool HasKeys();                    // whether a text field or `TakeNextKey` gets the keys pressed in this frame
bool SelectNext(UIInput& before);  // selects the next text field beside `before`; false if there is none
// Deselects the field. The key pressed in this frame then keeps its usual meaning.
void Leave(UIInput& field);
// `taker` gets the next pressed key, or `Key::None` if other code asks for a key in the meantime.
void TakeNextKey(Callback<Key> taker);
bool Give(Key key);
bool HasTakenKey();

}  // namespace InputFocus
}  // namespace engine

namespace InputFocus = engine::InputFocus;
