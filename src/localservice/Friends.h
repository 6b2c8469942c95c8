#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "localservice/ServiceRoutes.h"

struct SquadInfo;

// Who is whose friend, by the numbers of their accounts.
namespace localservice {

std::string Called(const State& state, const std::string& number);  // as he shows himself
std::vector<std::string> FriendsOf(const State& state, const std::string& number);
bool HasAllFriends(const State& state, const std::string& number);  // that he may have
bool AreFriends(const State& state, const std::string& one, const std::string& other);
std::int64_t FriendsSince(const State& state, const std::string& one, const std::string& other);
void MakeFriends(State& state, const std::string& asker, const std::string& other);  // the asker hears of it
void PartFriends(State& state, const std::string& one, const std::string& other);
void TellOfNewName(State& state, const std::string& number, const std::string& before);  // also his alliance

// False when there is nothing to ask: he has asked already, or is one himself, or both are friends. Two who ask each
// other are friends at once.
bool AskToBeFriends(State& state, const std::string& asker, const std::string& other);
struct FriendRequest {
    std::string id, asker, asked;
    std::int64_t time = 0, end = 0;
};
// To everybody, or to one; those still open, or also those whose time is over.
std::vector<FriendRequest> FriendRequests(const State& state, const std::string& asked = "", bool alsoOver = false);
void EndFriendRequest(State& state, const FriendRequest& request, bool accept);

Json DescribeFriend(State& state, const std::string& self, const std::string& other);  // as `self` sees him

// What a player has won and lost against another.
void CountFight(State& state, const std::string& one, const std::string& other, const std::string& result);
Json Between(const State& state, const std::string& one, const std::string& other);

// Something that others can read of him. Scopes: "all", or some of "app,friends,user". Time 0: now.
void NoteDeed(State& state, const std::string& number, const std::string& type, Json data,
              const std::string& scopes = "all", std::int64_t time = 0);
// One of the service's own has found that robot, or brought it to this rank, from 1.
void NoteRobot(State& state, const std::string& number, const SquadInfo& robot, int rank, std::int64_t time);
std::int64_t LastRise(const State& state, const std::string& number);  // of his level or a robot, as others read it
void NotePast(State& state, const std::string& number);  // what he did before anybody knew him, unless he has told more

// Those of several players, the newest first, as far as their scopes let this audience read them.
Json Deeds(const State& state, const std::vector<std::string>& players, int start, int limit,
           std::string_view audience);

std::string FactionOf(const State& state, const std::string& number);  // its name

// The service's own players answer, and now and then one of them asks: up to now.
void KeepCompany(State& state, const std::string& player);

}  // namespace localservice
