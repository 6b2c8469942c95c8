// What the members of an alliance share: data and locks, scores.
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanTreasury.h"
#include "localservice/ClanWars.h"

namespace localservice {
namespace {

constexpr std::int64_t LocksLast = 60, LongestLock = 3600;

Clan ClanOfMember(State& state, const Call& call, const std::string& number) {
    Clan clan = Clan::Find(state, call.parts[0]);
    if (clan.Role(number).empty()) throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only members may do this"};
    return clan;
}
std::string Caller(const State& state, const Call& call) {
    std::string number = state.FindAccount(call.Field("mode"), call.Field("id"));
    if (number.empty()) throw Refusal{-110001, "E_NO_PROFILE", "there is no such profile"};
    return number;
}

// ---- Data ----

Json SharedEntry(const State& state, const std::string& key, const Json& stored) {
    return Json::Object(
        {{"key", key}, {"value", stored["value"]}, {"last_modified", state.Date(stored["time"].Long())}});
}

Json ReadShared(State& state, const Call& call) {
    std::string id = ClanOfMember(state, call, Caller(state, call)).id;
    PlayEvents(state, id), LiveWars(state, id);
    Clan clan = Clan::Find(state, id);  // with what has happened by now
    std::string folder = "clandata/" + clan.id + "/";
    if (!clan.record["saved"].Bool()) throw Refusal{-130001, "E_STORAGE_NO_STATE", "nothing was saved yet"};
    Json states = Json::List(), keys = call.Find("keys") ? call.Object("keys") : Json();
    for (auto& [path, entry] : state.store.Below(folder)) {
        std::string key = path.substr(folder.size());
        if (keys && std::ranges::find(keys.Items(), Json(key)) == keys.Items().end()) continue;
        states.Add(SharedEntry(state, key, *entry));
    }
    return Json::Object({{"version", call.parts[1]}, {"states", states}});
}

// An event's own record: which sets there are. Who leads the alliance opens them.
bool IsLeadersKey(const std::string& key) { return key.size() > 1 && key.find(':') == key.size() - 1; }

// "-key" with an empty value deletes the key. "cost" is what the treasury pays for the change.
Json WriteShared(State& state, const Call& call) {
    std::string member = Caller(state, call);
    Clan clan = ClanOfMember(state, call, member);
    std::string folder = "clandata/" + clan.id + "/";
    std::string text = call.Field("states");
    if (call.Field("checksum") != Crypto::Hex(Crypto::Sha1(text)))
        throw Refusal{-130004, "E_STORAGE_CHECKSUM", "the data arrived damaged"};
    if (text.size() > (1u << 20)) throw Refusal{-130005, "E_STORAGE_SIZE", "too much data"};
    Json updated = Json::List(), deleted = Json::List(), states = call.Object("states");
    for (const Json& entry : states.Items())
        if (IsLeadersKey(entry["key"].Text()) && !clan.May(member, "initiate_event"))
            throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "the role does not allow it"};
    if (!clan.record["saved"].Bool()) clan.record.Set("saved", true), clan.Keep();
    for (const Json& entry : states.Items()) {
        std::string key = entry["key"].Text();
        if (key.starts_with("-") && entry["value"].Text().empty()) {
            state.store.Remove(folder + key.substr(1));
            deleted.Add(key.substr(1));
            continue;
        }
        Json stored = Json::Object({{"value", entry["value"]}, {"time", state.now()}});
        state.store.Put(folder + key, stored);
        updated.Add(SharedEntry(state, key, stored));
    }
    Json answer = Json::Object({{"version", call.parts[1]}, {"updated_states", updated}, {"deleted_keys", deleted}});
    if (!call.Find("cost")) return answer;
    const Json prices = call.Object("cost");
    HttpFields cost;
    for (auto& [currency, amount] : prices.Members()) cost.emplace_back(currency, NumberText(amount.Double()));
    BookTreasury(state, clan, member, cost, -1);
    answer.Set("updated_wallet", DescribeTreasury(state, clan));
    return answer;
}

// ---- Locks ----

Json LockTimes(const State& state, const Json& lock) {
    std::int64_t now = state.now(), end = lock["end"].Long();
    return Json::Object({{"start_time", lock["start"]},
                         {"end_time", end},
                         {"current_time", now},
                         {"timeout", end - lock["start"].Long()},
                         {"remaining_time", end - now}});
}

// Who holds it already gets it for longer.
Json TakeLock(State& state, const std::string& path, const std::string& key, const std::string& user,
              const Call& call) {
    const Json* held = state.store.Find(path);
    bool runs = held && (*held)["end"].Long() > state.now();
    if (runs && (*held)["holder"].Text() != user) {
        Json times = LockTimes(state, *held);
        times.Set("new_lock", 0);
        Json holder = Json::Object({{"attribs", state.Record((*held)["holder"].Text())["attribs"]}});
        throw Refusal{-140011, "E_GROUP_STATE_LOCK_FAILED", "another member holds the lock",
                      Json::Object({{"key", key}, {"lock_time", times}, {"cur_owner", holder}})};
    }
    std::int64_t seconds = std::max<std::int64_t>(call.Number("timeout", LocksLast, LongestLock), 1);
    Json lock = Json::Object({{"holder", user}, {"start", state.now()}, {"end", state.now() + seconds}});
    state.store.Put(path, lock);
    return Json::Object({{"lock_time", LockTimes(state, lock)}, {"new_lock", !runs}});
}
Json GiveLockBack(State& state, const std::string& path, const std::string& user) {
    const Json* held = state.store.Find(path);
    if (!held || (*held)["end"].Long() <= state.now())
        throw Refusal{-140012, "E_GROUP_STATE_UNLOCK_FAILED", "Lock already removed"};
    if ((*held)["holder"].Text() != user)
        throw Refusal{-140012, "E_GROUP_STATE_UNLOCK_FAILED", "another member holds the lock"};
    state.store.Remove(path);
    return Ok();
}

Json LockKey(State& state, const Call& call) {
    std::string user = Caller(state, call), key = call.Field("key");
    if (key.empty() || key.size() > 500) throw Refusal{-40, "E_BAD_FIELD", "a lock needs a key"};
    return TakeLock(state, "clanlock/" + ClanOfMember(state, call, user).id + "/key/" + key, key, user, call);
}
Json UnlockKey(State& state, const Call& call) {
    std::string user = Caller(state, call);
    return GiveLockBack(state, "clanlock/" + ClanOfMember(state, call, user).id + "/key/" + call.Field("key"), user);
}

// ---- Scores ----

Json ClanScores(State& state, const Call& call) {
    return Json::Object({{"profile_scores", Clan::Find(state, call.parts[0]).Describe()["profile_scores"]}});
}
// "+0" reads the scores of any alliance; a change is for members.
Json SetClanScores(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string user = state.Account(call, 1), league = call.Field("league_id");
    Json scores = clan.record["scores"] ? clan.record["scores"] : Json::Object(), before = scores;
    Json inLeague = state.store.Get("clanleague/" + league + "/" + clan.id);
    for (auto& [name, value] : call.fields) {
        if (name == "league_id") continue;
        scores.Set(name, ChangedScore(scores[name].Double(), value));
        if (!league.empty()) inLeague.Set(name, ChangedScore(inLeague[name].Double(), value));
    }
    bool reads = call.fields.size() == 1 && call.fields[0].second == "+0";
    if (!reads) {
        if (clan.Role(user).empty())
            throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only members may do this"};
        clan.record.Set("scores", scores);
        clan.Keep();
        if (!league.empty()) state.store.Put("clanleague/" + league + "/" + clan.id, inLeague);
    }
    return Json::Object({{"profile_scores", scores}});
}

}  // namespace

const std::vector<Route>& ClanDataRoutes() {
    static const std::vector<Route> routes{
        {"GET", "storage/groups/clan/*/*", ReadShared},
        {"POST", "storage/groups/clan/*/lock", LockKey},
        {"POST", "storage/groups/clan/*/unlock", UnlockKey},
        {"POST", "storage/groups/clan/*/*", WriteShared},
        {"GET", "scores/groups/clan/*/user/*/*", ClanScores},
        {"POST", "scores/groups/clan/*/user/*/*/set", SetClanScores},
    };
    return routes;
}

}  // namespace localservice
