// In co-operative events, the players of a group defeat one opponent after another. Bots help them every few hours.
#include <algorithm>

#include "engine/base/Sort.h"
#include "localservice/Answers.h"
#include "localservice/Calendar.h"
#include "localservice/Groups.h"
#include "online/records/CoopCalls.h"
#include "online/records/RwdCondition.h"
#include "player/items/RwdData.h"

namespace localservice {
namespace {

constexpr double SecondsAnHour = 3600;

struct Target {
    std::string id;
    double health = 0;
    int place = 0;  // the opponent's node on the map
};

// The rewards say at which place on the map each opponent is.
std::vector<Target> TargetsOf(const Turn& turn) {
    std::vector<Target> targets;
    for (const Json& block : turn.plan["config"].Items())
        for (const Json& target : block["config_data"][0]["cooperativeTargets"].Items())
            targets.push_back({CoopGroup::TargetId(target, targets.size()), RwdCondition(target["cond"].Text()).limit});
    for (const Json& block : turn.plan["config"].Items())
        for (const Json& table : block["config_data"].Items())
            for (int i = 0; const Json& entry : table["fightRewards"].Items()) {
                const RwdData prize(entry);
                for (Target& target : targets)
                    if (target.id == prize.coop_id) target.place = prize.Fight(i);
                ++i;
            }
    return targets;
}

struct Visit {
    double time;
    std::string name;
    double damage;
};

std::vector<Visit> Visits(const State& state, const Turn& turn, const Group& group, std::int64_t since) {
    std::vector<Visit> visits;
    double until = double(std::min(state.now(), turn.end));
    for (const std::string& bot : group.bots) {
        Random chance = ChanceOf(turn.Id() + "/together/" + bot);
        double gap = double(chance.Range(3.0f, 7.0f)) * SecondsAnHour;
        std::string name = state.Record(bot).UserName();
        for (double time = double(turn.start) + double(chance.Value()) * gap; time <= until; time += gap)
            if (int damage = chance.Range(8, 20); time > double(since)) visits.push_back({time, name, double(damage)});
    }
    StableSort(visits, {}, &Visit::time);
    return visits;
}

void Play(CoopGroup& group, const std::vector<Target>& targets, const std::vector<Visit>& visits) {
    for (const Visit& visit : visits) {
        auto met = std::ranges::find_if(targets, [&](auto& target) { return !group.targets[target.id].IsCaptured(); });
        if (met == targets.end()) return;
        SharedOpponent& opponent = group.targets[met->id];
        const double* before = opponent.userContribution.Find(visit.name);
        opponent.Strike(visit.name, (before ? *before : 0) + visit.damage, met->health);
        group.fights[visit.name] = met->place;
    }
}

std::string KeyOf(const Turn& turn, const std::string& group) { return "together/" + turn.Id() + "/" + group; }

void ForgetOldGroups(State& state) {
    constexpr std::int64_t Kept = 30 * 86400;  // long enough for players to get their rewards
    for (auto& [key, stored] : state.store.Below("together/"))
        if ((*stored)["played"].Long() < state.now() - Kept) state.store.Remove(key);
}

CoopGroup Together(State& state, const PlayTogether& call) {
    std::string number = state.Account(call.user);
    Turn turn = FindTurn(state, call.league);
    std::vector<Target> targets = TargetsOf(turn);
    if (targets.empty()) throw Refusal{-60002, "E_NO_TARGETS", "nothing is done together in this event"};
    Group players = turn.end > state.now() ? JoinGroup(state, turn, number) : GroupOf(state, turn, number);
    if (players.id.empty()) throw Refusal{-60002, "E_NO_TARGETS", "this player took no part in the event"};
    std::string key = KeyOf(turn, players.id);
    Json stored = state.store.Get(key);  // null if nobody of the group has looked at the event yet
    if (!stored) ForgetOldGroups(state);
    CoopGroup group = engine::FromJson<CoopGroup>(stored["group"]).Or({});
    group.id = "COOP_" + players.id;
    Play(group, targets, Visits(state, turn, players, stored["played"].Long(state.now())));
    std::string name = state.Record(number).UserName();
    for (const Target& target : targets)
        if (const double* damage = call.damage.Find(target.id))
            group.targets[target.id].Strike(name, *damage, target.health);
    group.fights[name] = call.fight;
    state.store.Put(key, Json::Object({{"since", stored["since"].Long(stored ? 0 : state.now())},
                                       {"played", state.now()},
                                       {"group", engine::ToJson(group)}}));
    return group;
}

template <class Value>
void RenameIn(engine::OrderedMap<std::string, Value>& players, const std::string& from, const std::string& to) {
    if (!players.contains(from)) return;
    players[to] = players[from];
    players.erase(from);
}

}  // namespace

std::int64_t BeginsTogether(const State& state, const Turn& turn, const std::string& group) {
    if (TargetsOf(turn).empty()) return turn.start;
    const Json* stored = state.store.Find(KeyOf(turn, group));
    return std::max(turn.start, stored ? (*stored)["since"].Long() : state.now());
}

bool HasBeatenTogether(const State& state, const Turn& turn, const std::string& group) {
    const Json* stored = state.store.Find(KeyOf(turn, group));
    CoopGroup known = stored ? engine::FromJson<CoopGroup>((*stored)["group"]).Or({}) : CoopGroup();
    return std::ranges::any_of(known.targets, [](auto& target) { return target.second.IsCaptured(); });
}

void RenameTogether(State& state, const std::string& from, const std::string& to) {
    for (auto& [key, stored] : state.store.Below("together/")) {
        Json record = *stored;
        CoopGroup group = engine::FromJson<CoopGroup>(record["group"]).Or({});
        if (!group.fights.contains(from)) continue;
        RenameIn(group.fights, from, to);
        for (auto& [id, opponent] : group.targets) {
            RenameIn(opponent.userContribution, from, to);
            if (opponent.capturedBy == from) opponent.capturedBy = to;
        }
        record.Set("group", engine::ToJson(group));
        state.store.Put(key, record);
    }
}

const std::vector<Route>& CoopRoutes() {
    static const std::vector<Route> routes{On<Together>()};
    return routes;
}

}  // namespace localservice
