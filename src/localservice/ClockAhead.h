#pragma once

namespace localservice {

struct State;

// The machine's clock may have been ahead, and is right again. What was begun meanwhile has begun now: else everybody
// would wait for an answer, or for the next time, until that day has really come.
void ForgetTimeAhead(State& state);

}  // namespace localservice
