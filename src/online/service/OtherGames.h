#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"

// What this game has changed on the service. The chat tells the games of other players, so that they ask for it at
// once.
struct OtherGames {
    // --- for the members of the player's alliance
    static inline Event<> OnClanNews;  // this game asks for the alliance's news as well
    static inline Event<> OnClanScores, OnClanWallet;
    static inline Event<const std::vector<std::string>& /*keys*/> OnClanData;
    // --- for one player
    static inline Event<const std::string& /*user*/> OnMailbox, OnJoinRequests, OnInvites;
};
