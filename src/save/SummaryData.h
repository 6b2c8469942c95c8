#pragma once
#include <string>

// What other players can download about this player: the robots, the defending squad, and the results in versus fights.
// The section for the wallet stays empty, because the player's money is private.
struct SummaryData {
    static std::string PackPlayerData();
};
