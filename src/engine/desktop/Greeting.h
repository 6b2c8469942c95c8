#pragma once

// `GreetDesktop` checks whether the desktop's message buses answer. Call it before the window opens. A bus that doesn't
// answer within a second isn't used until the program ends.
namespace engine {
void GreetDesktop();
}
