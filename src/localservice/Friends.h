#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "localservice/ServiceRoutes.h"

struct SquadInfo;

namespace localservice {

std::string DisplayNameOf(const State& state, const std::string& number);
std::vector<std::string> FriendsOf(const State& state, const std::string& number);
bool HasAllFriends(const State& state, const std::string& number);  // the player can't have more friends
bool AreFriends(const State& state, const std::string& one, const std::string& other);
std::int64_t FriendsSince(const State& state, const std::string& one, const std::string& other);
void MakeFriends(State& state, const std::string& asker, const std::string& other);  // the asker gets a notice
void PartFriends(State& state, const std::string& one, const std::string& other);
// Notifies the player's friends and the members of the player's alliance.
void TellOfNewName(State& state, const std::string& number, const std::string& before);

// False if nothing has changed. If the other player has already asked the asker, they become friends.
bool AskToBeFriends(State& state, const std::string& asker, const std::string& other);
struct FriendRequest {
    std::string id, asker, asked;
    std::int64_t time = 0, end = 0;
};
// If `asked` is empty, returns the requests to all users. `alsoOver` includes expired ones.
std::vector<FriendRequest> FriendRequests(const State& state, const std::string& asked = "", bool alsoOver = false);
void EndFriendRequest(State& state, const FriendRequest& request, bool accept);

// Includes the results of their fights, as `self` sees them.
Json DescribeFriend(State& state, const std::string& self, const std::string& other);

// `result` is that of `one`. `Between` returns how many fights `one` has won and lost against `other`.
void CountFight(State& state, const std::string& one, const std::string& other, const std::string& result);
Json Between(const State& state, const std::string& one, const std::string& other);

// `scopes` says who can read the activity: "all", or some of "app,friends,user". A `time` of 0 means now.
void AddActivity(State& state, const std::string& number, const std::string& type, Json data,
                 const std::string& scopes = "all", std::int64_t time = 0);
// Adds an activity: the bot has found this robot (rank 0), or has raised it to this rank.
void NoteRobot(State& state, const std::string& number, const SquadInfo& robot, int rank, std::int64_t time);
// When the bot last reached a level, or found or improved a robot.
std::int64_t LastRise(const State& state, const std::string& number);
void NotePast(State& state, const std::string& number);  // invents a bot's earlier activities, if it has none

// The activities of the last 30 days that this audience may read, the newest first.
Json ActivitiesOf(const State& state, const std::vector<std::string>& players, int start, int limit,
                  std::string_view audience);

// The part of town that the player has joined; empty if there is none.
std::string FactionOf(const State& state, const std::string& number);

void SimulateFriends(State& state, const std::string& player);

}  // namespace localservice
