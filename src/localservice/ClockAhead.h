#pragma once

namespace localservice {

struct State;

// Repairs the data after the machine's clock was ahead and has been corrected. Everything that began in the meantime
// begins now. Otherwise players would wait for answers until that day has really come.
void ForgetTimeAhead(State& state);

}  // namespace localservice
