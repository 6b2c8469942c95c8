#pragma once
#include <string>
#include <vector>

#include "characters/SquadInfo.h"
#include "online/records/QV_Types.h"

class QV_Challenge;
class QV_GiftRequest;
class QV_User;

// What waits between the player and a friend, the most urgent last.
ENUM(eFriendDue, NONE, WISH, RESULT, CHALLENGE, REQUEST)

// A friend, or somebody who would like to be one, as the screens show him.
struct FriendCard {
    std::string userName, name, alliance;  // by which the service knows him; the others are to show
    SquadInfo robot;                       // his best
    int level = 1, won = 0, lost = 0;      // by the player, against him
    bool isOnline = false, isMachine = false;
    bool isFriend = false;  // others are there for as long as a challenge with them runs
    eFriendDue due = eFriendDue::NONE;
    Ptr<QV_User> user;
    Ptr<QV_GiftRequest> wish;     // what he needs, in `All` only
    Ptr<QV_Challenge> challenge;  // between the two

    std::string ShownName() const;  // with the sign of those whom the game plays
    bool MayFight() const;          // in duels
    bool MayChallenge() const { return due != eFriendDue::REQUEST && !challenge; }
    bool WaitsForHim() const;     // the player has fought
    const char* DuelKey() const;  // of what a button says that leads to their duel
    std::string State() const;    // how he is, in a few words
    std::string Task() const;     // what the golden button is about
    static FriendCard Of(const Ptr<QV_User>& anybody);
    static FriendCard Of(const Ptr<QV_Challenge>& one);  // of several with him
    static std::vector<FriendCard> All();                // one for each thing that waits, these first; then who is here
    static void SeeWhoIsHere();                          // the chat tells of who has come or gone
    static int Waiting();                                // how many of them wait for the player
    static std::string Face(const SquadInfo& robot);     // its portrait's path
};
