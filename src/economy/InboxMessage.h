#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "economy/RewardItem.h"

// What the game itself puts into the inbox. A message says what it gives as "CURRENCY;Cash;;500~CHARACTERS;Hopsy;
// STAR_2;1": things go by their names, for messages outlive versions of the game.
class InboxMessage {
public:
    // Without an end (milliseconds since 1970) it stays; with an id it comes once.
    static void Push(const std::string& title, const std::string& text, const std::vector<RewardItem>& rewards,
                     std::int64_t endTimeStamp, const std::string& uniqueID);
    static std::string GetType1(eItemCategory category, int type1);  // empty where the category has no such name
    static std::string GetType2(eItemCategory category, int type2);
    static int ReadType1(eItemCategory category, const std::string& name);  // -1: no such name
    static int ReadType2(eItemCategory category, const std::string& name);
    // Of a message's data: "YES,,,,CURRENCY;Cash;;500". What can't be read is left out.
    static std::vector<RewardItem> ReadRewards(const std::string& rewardData);
    static std::string PackRewards(const std::vector<RewardItem>& rewards);
};
