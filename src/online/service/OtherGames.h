#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"

// What this game has changed on the service. The chat tells the games of other players.
struct OtherGames {
    static inline Event<> OnClanNews;
    static inline Event<> OnClanScores, OnClanWallet;
    static inline Event<const std::vector<std::string>& /*keys*/> OnClanData;
    static inline Event<const std::string& /*user*/> OnMailbox, OnJoinRequests, OnInvites;
};
