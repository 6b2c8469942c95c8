#pragma once
#include <string>

// A one-off gift that the makers offer by a variable, LOCAL_REWARD_PUSH: for whom it is, until when, and what it gives.
// It comes into the inbox, once for each of its ids.
//
//   id,from,until,install days from,to,level from,to,player type,spent from,to,country tiers,gift,title key,text key
//
// -1 is no limit; times are seconds since 1970; a gift is written as in messages: "CURRENCY;Gold;;20".
class LocalRewardPush {
public:
    static void CheckForRewardAvailability();        // at the first menu of each start
    static void Offer(const std::string& campaign);  // such a variable's value
};
