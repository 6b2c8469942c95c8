#pragma once
#include "engine/base/Dates.h"

// A clock that a web page's date set, for where no time server can be reached.
class QVDateTimeUtility {
public:
    static bool Initialize();             // asks the game's service and waits for its answer
    static DateTime GetCurrentUTCTime();  // the machine's before that
    static DateTime GetCurrentLocalTime() { return GetCurrentUTCTime() + TimeSpan::FromSeconds(LocalOffset()); }

private:
    static double LocalOffset();
    static inline TimeSpan ahead;  // of the machine's clock
};
