#pragma once
#include "engine/widgets/UIInput.h"
#include "online/frontend/RegexCheck.h"

// The line that a player writes in a chat.
namespace ChatInput {

void Clean(engine::UIInput& input,
           RegexPatternType keeps);     // while he types: no blanks in front, no signs that don't go
bool MaySend(bool saysWhyNot = false);  // one text after another

}  // namespace ChatInput
