#pragma once
#include <string>
#include <vector>

#include "online/records/QV_Types.h"
#include "robots/SquadInfo.h"

class QV_Challenge;
class QV_GiftRequest;
class QV_User;

// What is open between the player and a friend. The most urgent kind comes last.
ENUM(eFriendDue, NONE, RESULT, WISH, CHALLENGE, REQUEST)

// A friend, or another player who waits for an answer, as the screens show them.
struct FriendCard {
    std::string userName, name, alliance;  // only `userName` identifies the player
    SquadInfo robot;                       // the robot that the other player shows, or else that player's best one
    int level = 1, won = 0, lost = 0;      // won, lost: fights of this game's player against the other one
    bool isOnline = false, isMachine = false;
    bool isFriend = false;  // false: the player is only in the list because of a duel or a request
    eFriendDue due = eFriendDue::NONE;
    std::int64_t endsAt = 0;       // when the open matter expires; a duel's result can be read for some days
    std::vector<FriendCard> more;  // cards for the same friend's other open matters, the most urgent one first
    Ptr<QV_User> user;
    Ptr<QV_GiftRequest> wish;     // an item that the friend needs (only set by All())
    Ptr<QV_Challenge> challenge;  // the duel between the two players

    std::string ShownName() const;
    bool MayFight() const;  // the friend's level allows duels
    bool MayChallenge() const { return due != eFriendDue::REQUEST && !challenge; }
    bool WaitsForAnswer() const;  // the player has fought the duel, and the friend hasn't yet
    const char* DuelKey() const;  // localisation key of the button that leads to the duel with this friend
    std::string State() const;
    std::string Task() const;
    static FriendCard Of(const Ptr<QV_User>& anybody);
    static FriendCard Of(const Ptr<QV_Challenge>& one);
    FriendCard Next() const;  // the same friend with the next open matter
    // Friends and others with an open matter come first, then friends who are online.
    static std::vector<FriendCard> All();
    static void SeeWhoIsHere();
    static int Waiting();  // number of open matters with all friends, such as requests and duels
    static std::string Face(const SquadInfo& robot);
};
