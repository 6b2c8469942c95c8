#pragma once

// Connects to the machine's message buses once, before the window opens, because the window's library uses them too. A
// bus that doesn't answer within a second is switched off for this run. Otherwise everything that uses it would wait.
namespace engine {
void GreetDesktop();
}
