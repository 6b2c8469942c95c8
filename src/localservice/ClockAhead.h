#pragma once

namespace localservice {

struct State;

// Repairs the data after the machine's clock was ahead and has been corrected. Everything that began in the meantime
// begins now. Otherwise it would be in the future, and players would wait for it.
void ForgetTimeAhead(State& state);

}  // namespace localservice
