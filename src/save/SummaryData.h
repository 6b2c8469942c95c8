#pragma once
#include <string>

// What other players can download of this one: his robots, the squad that defends them, and his record in versus play.
struct SummaryData {
    static std::string PackPlayerData();
};
