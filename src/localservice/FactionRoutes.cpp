// Factions are the parts of town that players can join.
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Friends.h"
#include "online/records/FactionCalls.h"

namespace localservice {
namespace {

const std::vector<QV_Faction>& Factions() {
    static const std::vector<QV_Faction> all = engine::FromJson<std::vector<QV_Faction>>(OwnContent("factions")).Or({});
    return all;
}
const QV_Faction& FindFaction(const std::string& id) {
    auto found = std::ranges::find(Factions(), id, &QV_Faction::id);
    if (found == Factions().end()) throw Refusal{-150001, "E_GROUP_NOT_FOUND", "there is no such faction"};
    return *found;
}

std::vector<std::string> MembersOf(const State& state, const QV_Faction& faction) {
    std::vector<std::string> members = state.Accounts();
    std::erase_if(members, [&](const std::string& number) { return FactionOf(state, number) != faction.name; });
    return members;
}

List<QV_Faction> ListFactions(State& state, const GetFactions&) {
    List<QV_Faction> all;
    for (const QV_Faction& faction : Factions()) {
        all.push_back(Make<QV_Faction>(faction));
        all.back()->member_count = int(MembersOf(state, faction).size());
    }
    return all;
}

Done SetFaction(State& state, const UserId& user, const std::string& name) {
    std::string number = state.Account(user);
    PlayerRecord record = state.Record(number);
    record.attribs.Set("faction", name);
    state.Keep(number, record);
    return {};
}
Done EnterFaction(State& state, const JoinFaction& call) {
    return SetFaction(state, call.user, FindFaction(call.faction).name);
}
Done QuitFaction(State& state, const LeaveFaction& call) {
    if (FactionOf(state, state.Account(call.user)) != FindFaction(call.faction).name)
        throw Refusal{-150002, "E_GROUP_MEMBERSHIP_INVALID", "is no member"};
    return SetFaction(state, call.user, "");
}

Json DeedsOfMembers(State& state, const GetFactionActivities& call) {
    return ActivitiesOf(state, MembersOf(state, FindFaction(call.faction)), call.start, call.limit, "app");
}

}  // namespace

std::string FactionOf(const State& state, const std::string& number) {
    const PlayerRecord record = state.Record(number);
    if (!record.is_bot || Factions().empty()) return record.attribs["faction"].Text();
    return Random(std::uint32_t(ParseLong(number))).Pick(Factions()).name;
}

const std::vector<Route>& FactionRoutes() {
    static const std::vector<Route> routes{On<ListFactions>(), On<EnterFaction>(), On<QuitFaction>(),
                                           On<DeedsOfMembers>()};
    return routes;
}

}  // namespace localservice
