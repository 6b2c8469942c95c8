#pragma once
#include <string>

#include "engine/widgets/UIInput.h"
#include "online/frontend/RegexCheck.h"

namespace ChatInput {

// Removes leading spaces and characters that aren't allowed, and shortens a text that is too long.
void Clean(engine::UIInput& input, RegexPatternType keeps);
bool IsReady(engine::UIInput& input);  // false without a text, without a connection, or too soon after the last text
// Returns the text to send, and empties the field. While nothing can be sent, tells the player why, and returns
// nothing.
std::string Take(engine::UIInput& input);

}  // namespace ChatInput
