#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "localservice/ServiceRoutes.h"

struct AllianceMessage;

// An alliance lists its members by their account numbers.
namespace localservice {

constexpr int MostCoLeaders = 3;

class Clan {
public:
    static Clan Find(State& state, const std::string& id);  // refuses an unknown id
    static Clan Found(State& state, const std::string& owner, Json record);
    static std::vector<std::string> All(const State& state);

    const std::string id;
    Json record;              // the alliance's record; call Keep after changing it
    std::int64_t moment = 0;  // the time that new entries in the feed get; 0: now
    void Keep() { state_.store.Put("clan/" + id, record); }
    void UpdateStrength();
    double Prestige() const;  // the average strength of its members' best robots

    const Json& Members() const { return record["members"]; }
    std::string Role(const std::string& number) const { return Members()[number]["role"].Text(); }
    std::string Owner() const;
    int Count(std::string_view role) const;
    bool IsFull() const { return int(Members().Size()) >= record["max_member_count"].Int(); }
    bool May(const std::string& number, std::string_view perm) const;

    void TakeIn(const std::string& number, const std::string& role, const std::string& by);
    // If `by` is the member's own number, the member leaves; otherwise the member is removed.
    void Part(const std::string& number, const std::string& by, const char* reason);
    // A removed player needs an invitation to come back in the next weeks, also if the alliance is open for all.
    bool HasRemoved(const std::string& number) const;
    void SetRole(const std::string& number, const std::string& role, const std::string& by);
    void HandOver(const std::string& newOwner, const std::string& oldOwnersRole, const std::string& by);
    void Dissolve();
    // When the player has joined and left alliances, the latest at the end. Empty for bots.
    static Json Trail(const State& state, const std::string& number);
    void Report(const std::string& type, const std::string& creator, Json extra);
    void Tell(const std::string& creator, const AllianceMessage& message);
    void Share(const std::string& key, const std::string& text);  // writes to the data that its members share

    // If `viewer` is a member, the description has that member's role. It has the alliance's money only if that member
    // is the caller.
    Json Describe(const std::string& viewer = "") const;
    Json Activities(std::int64_t since, std::size_t skip, std::size_t limit) const;

private:
    void SetMembers(const Json& members);
    void LimitNews(const std::string& creator);
    Clan(State& state, std::string id, Json told);
    Json Named(const std::string& number) const;
    void NoteTrail(const std::string& number, const char* event);
    std::int64_t Now() const { return moment ? moment : state_.now(); }
    State& state_;
};

// Replaces a member's old name in the alliance's shared data and feed.
void FollowNewName(State& state, const std::string& number, const std::string& from, const std::string& to);

std::vector<std::string> BotsIn(const State& state, const std::string& clan, std::int64_t time);

// The alliance for which a player's result in an event counts: the present one, or one left since the event's end.
std::string AllianceIn(const State& state, std::int64_t eventEnd, const std::string& number);

// Notes that the alliance's events are simulated from now on, unless that has begun already.
void BeginEvents(State& state, const std::string& clan);
// Followed by the alliance's id: key of the moment up to which the alliance's events were simulated.
constexpr const char* EventsUntil = "clanevents/";

void UpdateAllianceStrength(State& state, const std::string& number);  // call it after the member's robots have changed

Json ClanRoleDetails(const std::string& name);  // what members with this role may do
std::vector<std::string> ClanRoleNames();

}  // namespace localservice
