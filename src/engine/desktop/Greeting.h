#pragma once

// Call this before the window opens. A message bus that doesn't answer within a second is switched off until the
// program ends.
namespace engine {
void GreetDesktop();
}
