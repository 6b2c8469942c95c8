#pragma once
#include <string>
#include <vector>

#include "online/records/QV_Types.h"
#include "robots/SquadInfo.h"

class QV_Challenge;
class QV_GiftRequest;
class QV_User;

// What waits between the player and a friend, the most urgent last.
ENUM(eFriendDue, NONE, RESULT, WISH, CHALLENGE, REQUEST)

// A friend, or somebody who would like to be one, as the screens show him, with one thing that waits between the two.
struct FriendCard {
    std::string userName, name, alliance;  // by which the service knows him; the others are to show
    SquadInfo robot;                       // his best
    int level = 1, won = 0, lost = 0;      // by the player, against him
    bool isOnline = false, isMachine = false;
    bool isFriend = false;  // others are there for as long as a challenge with them runs
    eFriendDue due = eFriendDue::NONE;
    std::int64_t endsAt = 0;       // what waits; how a duel ended can be read for days after that
    std::vector<FriendCard> more;  // he again, with what else waits, in its order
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
    FriendCard Next() const;                             // with what waits behind this, which comes last then
    static std::vector<FriendCard> All();                // for whom something waits first, then who is here
    static void SeeWhoIsHere();                          // the chat tells of who has come or gone
    static int Waiting();                                // how many things, of all of them
    static std::string Face(const SquadInfo& robot);     // its portrait's path
};
