#pragma once
#include <string>

// What other players can download about this player: the robots, the defending squad, and the results in versus fights.
struct SummaryData {
    static std::string PackPlayerData();
};
