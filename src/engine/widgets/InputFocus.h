#pragma once

namespace engine {

class UIInput;

// Which text field the keys are for.
namespace InputFocus {

bool HasKeys();              // what is pressed in this frame was typed into one
bool GoOn(UIInput& before);  // to the next one beside it; false when it was the last

}  // namespace InputFocus
}  // namespace engine

namespace InputFocus = engine::InputFocus;
