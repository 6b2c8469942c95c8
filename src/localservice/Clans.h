#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "localservice/ServiceRoutes.h"

struct AllianceMessage;

// The alliances: documents by their id, which hold the members by the number of their account.
namespace localservice {

constexpr int MostCoLeaders = 3;

class Clan {
public:
    static Clan Find(State& state, const std::string& id);  // refuses an unknown one
    static Clan Found(State& state, const std::string& owner, Json record);
    static std::vector<std::string> All(const State& state);

    const std::string id;
    Json record;              // call Keep after a change
    std::int64_t moment = 0;  // when that happens which is told next; 0: now
    void Keep() { state_.store.Put("clan/" + id, record); }
    void Weigh();  // it is as strong as its members together

    const Json& Members() const { return record["members"]; }
    std::string Role(const std::string& number) const { return Members()[number]["role"].Text(); }
    std::string Owner() const;
    int Count(std::string_view role) const;
    bool IsFull() const { return int(Members().Size()) >= record["max_member_count"].Int(); }
    bool May(const std::string& number, std::string_view perm) const;

    // Each of these is told in the alliance's activities, too.
    void TakeIn(const std::string& number, const std::string& role, const std::string& by);
    void Part(const std::string& number, const std::string& by, const char* reason);  // by himself: he leaves
    void SetRole(const std::string& number, const std::string& role, const std::string& by);
    void HandOver(const std::string& newOwner, const std::string& oldOwnersRole, const std::string& by);
    void Dissolve();
    static Json Trail(const State& state, const std::string& number);  // where he has been, the newest last
    void Report(const std::string& type, const std::string& creator, Json extra);
    void Tell(const std::string& creator, const AllianceMessage& message);
    void Share(const std::string& key, const std::string& text);  // among its members

    Json Describe(const std::string& viewer = "") const;  // with the viewer's role, if he is a member
    Json Activities(std::int64_t since, std::size_t skip, std::size_t limit) const;

private:
    void SetMembers(const Json& members);
    Clan(State& state, std::string id, Json told);
    Json Named(const std::string& number) const;
    void NoteTrail(const std::string& number, const char* event);
    std::int64_t Now() const { return moment ? moment : state_.now(); }
    State& state_;
};

// What members share names them by their user names. Who changes his takes along what he has done.
void FollowNewName(State& state, const std::string& number, const std::string& from, const std::string& to);

// The service's own players who were its members then: nobody does anything for an alliance before he has come.
std::vector<std::string> BotsIn(const State& state, const std::string& clan, std::int64_t time);

// Whose places in an event are his: those of the alliance that he is in, or has left since the event was over.
std::string AllianceIn(const State& state, std::int64_t eventEnd, const std::string& number);

// The service works out what an alliance fights from the moment on at which a player first hears of it.
void BeginEvents(State& state, const std::string& clan);
constexpr const char* EventsUntil = "clanevents/";  // before its id: up to when that is done

void WeighAllianceOf(State& state, const std::string& number);  // his robots have changed

Json ClanRoleDetails(const std::string& name);  // what its members may do
std::vector<std::string> ClanRoleNames();

}  // namespace localservice
