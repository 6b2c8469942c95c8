#pragma once
#include "engine/base/Dates.h"

// A clock that a web page's date set, for where no time server can be reached.
class QVDateTimeUtility {
public:
    static bool Initialize();  // asks the game's service and waits for its answer

private:
    static inline TimeSpan ahead;  // of the machine's clock
};
