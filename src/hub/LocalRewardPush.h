#pragma once
#include <string>

// A one-time gift that the developers offer in the variable LOCAL_REWARD_PUSH. The variable says who gets it, until
// when, and what it contains:
//
//   id,from,until,install days from,to,level from,to,player type,spent from,to,country tiers,gift,title key,text key
//
// -1 means no limit, except for `until`. Times are seconds since 1970. The gift is written as in messages:
// "CURRENCY;Gold;;20".
class LocalRewardPush {
public:
    static void CheckForRewardAvailability();        // does nothing after the first call since the game's start
    static void Offer(const std::string& campaign);  // `campaign`: the variable's value
};
