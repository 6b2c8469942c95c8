#pragma once

namespace localservice {

struct State;

// Corrects times that are in the future because the machine's clock was ahead. Players would have to wait for them.
void ForgetTimeAhead(State& state);

}  // namespace localservice
