#pragma once
#include <string>
#include <vector>

#include "characters/SquadInfo.h"
#include "online/records/QV_Types.h"

class QV_User;

// What waits between the player and a friend, the most urgent last.
ENUM(eFriendDue, NONE, REQUEST)

// A friend, or somebody who would like to be one, as the screens show him.
struct FriendCard {
    std::string userName, name, alliance;  // by which the service knows him; the others are to show
    SquadInfo robot;                       // his best
    int level = 1, won = 0, lost = 0;      // by the player, against him
    bool isOnline = false, isMachine = false;
    eFriendDue due = eFriendDue::NONE;

    std::string State() const;                        // how he is, in a few words
    std::string Task() const;                         // what the golden button is about
    static std::vector<FriendCard> All();             // who waits stands first, then who is here
    static int Waiting();                             // how many of them wait for the player
    static std::string Face(const SquadInfo& robot);  // its portrait's path
};
