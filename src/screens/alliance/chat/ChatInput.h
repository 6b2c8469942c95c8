#pragma once
#include <string>

#include "engine/widgets/UIInput.h"
#include "online/frontend/RegexCheck.h"

// The line that a player writes in a chat.
namespace ChatInput {

// Called while the player types: removes leading spaces and characters that aren't allowed.
void Clean(engine::UIInput& input, RegexPatternType keeps);
bool IsReady(engine::UIInput& input);  // whether the text can be sent; there must be a pause between two texts
// Returns the text to send, and empties the field. While nothing can be sent, returns nothing and leaves the field as
// it is.
std::string Take(engine::UIInput& input);

}  // namespace ChatInput
