#pragma once
#include <string>

#include "engine/widgets/UIInput.h"
#include "online/frontend/RegexCheck.h"

// The line that a player writes in a chat.
namespace ChatInput {

void Clean(engine::UIInput& input,
           RegexPatternType keeps);        // while he types: no blanks in front, no signs that don't go
bool IsReady(engine::UIInput& input);      // to be sent: one text after another
std::string Take(engine::UIInput& input);  // to be sent; empty while he has to wait. He goes on writing.

}  // namespace ChatInput
