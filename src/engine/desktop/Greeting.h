#pragma once

// Greets the machine's message buses once, before the window opens: for that, too, the window's library speaks to them.
// One that doesn't answer within a second counts as missing for this run, since everybody else would wait for it.
namespace engine {
void GreetDesktop();
}
