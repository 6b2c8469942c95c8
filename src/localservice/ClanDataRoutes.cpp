#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "alliance/economy/AllianceBoostItem.h"
#include "alliance/events/EventSetData.h"
#include "alliance/war/WarRecords.h"
#include "core/BoostTypes.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Calendar.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanTreasury.h"
#include "localservice/ClanWars.h"
#include "localservice/SharedRecords.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_ClanPerformanceRewards.h"

namespace localservice {
namespace {

constexpr std::int64_t LongestLock = 300, LongestOwnLock = 3600, LongestKept = 60;
constexpr std::int64_t LongestAtNode = 300;  // seconds for which a node of an event's map stays locked
constexpr int MostLocks = 12;                // locks that one member can hold at a time

Clan ClanOfMember(State& state, const std::string& id, const std::string& number) {
    Clan clan = Clan::Find(state, id);
    if (clan.Role(number).empty()) throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only members may do this"};
    return clan;
}

OBAppStateEntry SharedEntry(const State& state, const std::string& key, const Json& stored) {
    return {key, stored["value"].Text(), state.Date(stored["time"].Long())};
}

// Former members may read how the alliance's wars have ended, too.
bool AsksForPastWars(const State& state, const std::string& clan, const GetClanSavedData& call) {
    const Json trail = Clan::Trail(state, state.Account(call.user));
    return call.keys == std::vector<std::string>{PersistantDataKey} &&
           std::ranges::any_of(trail.Items(), [&](const Json& step) { return step["group_id"].Text() == clan; });
}

std::vector<OBAppStateEntry> ReadShared(State& state, const GetClanSavedData& call) {
    const std::string id = Clan::Find(state, call.clanId).id;
    if (!AsksForPastWars(state, id, call)) ClanOfMember(state, id, state.Account(call.user));
    PlayEvents(state, id);
    Clan clan = Clan::Find(state, id);  // read again, because PlayEvents may have changed it
    std::string folder = "clandata/" + clan.id + "/";
    if (!clan.record["saved"].Bool()) throw Refusal{call.Nothing, "E_STORAGE_NO_STATE", "nothing was saved yet"};
    std::vector<OBAppStateEntry> entries;
    for (auto& [path, entry] : state.store.Below(folder)) {
        std::string key = path.substr(folder.size());
        if (call.keys.empty() || std::ranges::count(call.keys, key)) entries.push_back(SharedEntry(state, key, *entry));
    }
    return entries;
}

// `told` is what a member's game says. It only counts if the service doesn't know the event any more, and never in the
// past, because the event's data would be deleted too early.
std::int64_t EndOf(const State& state, const std::string& league, const std::string& told) try {
    return FindTurn(state, league).end;
} catch (const Refusal&) {
    return std::max(ParseLong(told), state.now());
}
bool IsOver(const State& state, const std::string& league) { return EndOf(state, league, "") < state.now(); }

// "-key" with an empty value deletes the key.
bool IsDeletion(const OBAppStateEntry& entry) { return entry.key.starts_with('-') && entry.value.empty(); }

// Others may delete the record only if its owner has left the alliance, or if the event is over.
bool IsStillNeeded(const State& state, const Clan& clan, const SharedKey& key) {
    return !clan.Role(state.FindAccount("username", key.Owner())).empty() && !IsOver(state, key.parts[0]);
}

// True if only the nodes of the member's defenders have changed: every member may arrange the map for a war.
bool OnlyMovesGuards(const std::string& before, const std::string& now) {
    auto withoutPlaces = [](const std::string& text) {
        auto member = engine::FromJson<ActiveMemberInfo>(text);
        if (!member) return text;
        for (DefendingCharacterData& guard : member->m_ListOfDefendingCharacters) guard.m_NodeID = -1;
        return engine::PrintJson(*member);
    };
    return withoutPlaces(before) == withoutPlaces(now);
}

// Whether the robots of others that defend the map of a war would be replaced by weaker ones, or by none, because the
// member moves them into reserve. A member's own robots may leave.
bool WeakensDefence(const State& state, const std::string& folder, const std::string& member,
                    const std::vector<OBAppStateEntry>& entries) {
    constexpr std::string_view Sign = ":_MemInfo-";
    std::set<std::string> maps;
    for (const OBAppStateEntry& entry : entries)
        if (std::size_t at = entry.key.rfind(Sign); at != entry.key.npos && !entry.key.starts_with('-'))
            maps.insert(entry.key.substr(0, at + Sign.size()));
    return std::ranges::any_of(maps, [&](const std::string& map) {
        std::map<int, float> others, all;  // rating of the strongest robot at each place
        auto note = [](std::map<int, float>& places, const std::string& text) {
            for (const auto& guard : engine::FromJson<ActiveMemberInfo>(text).Or({}).m_ListOfDefendingCharacters)
                if (guard.m_NodeID >= 0)
                    places[guard.m_NodeID] = std::max(places.try_emplace(guard.m_NodeID).first->second, guard.m_rating);
        };
        TextMap now;
        for (auto& [key, stored] : state.store.Below(folder + map)) {
            now[key] = (*stored)["value"].Text();
            if (state.FindOther({"username", key.substr(folder.size() + map.size())}) != member) note(others, now[key]);
        }
        for (const OBAppStateEntry& entry : entries)
            if (entry.key.starts_with(map)) now[folder + entry.key] = entry.value;
        for (auto& [key, text] : now) note(all, text);
        auto strongestFirst = [](const std::map<int, float>& places) {
            std::vector<float> ratings;
            for (auto& [place, rating] : places) ratings.push_back(rating);
            std::ranges::sort(ratings, std::greater());
            return ratings;
        };
        const std::vector<float> before = strongestFirst(others), after = strongestFirst(all);
        return after.size() < before.size() ||
               !std::equal(before.begin(), before.end(), after.begin(), std::less_equal());
    });
}

// True for changes that only leaders may make. Other members may only start boosts that multiply points, and no more
// than may run together. Else their boosts could fill the record, and others couldn't start any.
bool EndsOrTakesBoost(const State& state, const std::string& before, const std::string& now) {
    constexpr std::int64_t Tolerance = 60;  // seconds between the clocks of a game and of the service
    constexpr std::size_t Longest = 600;    // bytes of one boost
    static const std::size_t most = std::size_t(
        GameFile(state, "GameBalancing/_GameVariables")["m_allianceData"]["m_AlliancePointMultiplierMaxLimit"].Int(
            100));
    using Items = std::vector<AllianceBoostItem>;
    const Items old = engine::FromJson<Items>(before).Or({}), next = engine::FromJson<Items>(now).Or({});
    auto isIn = [](const Items& items, const AllianceBoostItem& item) {
        return std::ranges::any_of(items,
                                   [&](auto& other) { return engine::PrintJson(other) == engine::PrintJson(item); });
    };
    return std::ranges::any_of(
               old, [&](auto& item) { return item.m_EndTimeStamp > state.now() + Tolerance && !isIn(next, item); }) ||
           std::ranges::any_of(next, [&](auto& item) {
               const bool isStarted = !isIn(old, item);
               return isStarted && (item.m_Boost != eAllianceBoostID::NONE || next.size() > most ||
                                    engine::PrintJson(item).size() > Longest);
           });
}

// Whether the member would take away a multiplier that another member has given to the alliance.
bool TakesMultiplier(const State& state, const std::string& folder, const std::string& member, const std::string& key) {
    constexpr std::int64_t Tolerance = 60;  // seconds between the clocks of a game and of the service
    const Json* stored = state.store.Find(folder + key);
    if (!stored || !key.starts_with(QV_ClanPerformanceRewards::KeyPrefix)) return false;
    const std::string giver = (*stored)["by"].Text();
    const std::int64_t end = QV_ClanReward((*stored)["value"].Text()).expireOn;
    return !giver.empty() && giver != member && (end < 1 || end > state.now() + Tolerance);
}

// The damage that members have done to an opponent can't be taken back. Only leaders may delete a record with damage.
// An opponent is beaten when the damage by all members reaches its health. Returns false if the entry must be left out.
bool KeepDamage(const State& state, const Clan& clan, const std::string& member, bool isLeader,
                OBAppStateEntry& entry) {
    constexpr double Rounding = 0.999;  // the parts of the damage may add up to slightly less than the health
    const std::string folder = "clandata/" + clan.id + "/";
    const bool isDeleted = IsDeletion(entry);
    const std::string key = entry.key.substr(isDeleted);
    const auto shared = ReadSharedKey(key);
    if (!shared || !shared->IsOpponents()) return true;
    const auto before = engine::FromJson<BattleGroupNodeData>(state.store.Get(folder + key)["value"].Text()).Or({});
    if (isDeleted) return isLeader || (before.userContribution.empty() && !before.IsCaptured());
    auto now = engine::FromJson<BattleGroupNodeData>(entry.value).Or({});
    auto maySpeakOf = [&](const std::string& name) {
        return isLeader || state.FindOther({"username", name}) == member;
    };
    for (auto& [name, damage] : std::exchange(now.userContribution, {}))
        if (maySpeakOf(name) && damage >= 0) now.userContribution[name] = damage;
    if (before.IsCaptured() || !maySpeakOf(now.capturedBy)) now.capturedBy = before.capturedBy;
    // Members can keep an opponent for themselves only as long as a fight may last.
    if (!now.activeUserName.empty() && !maySpeakOf(now.activeUserName))
        now.activeUserName = before.activeUserName, now.activeUserEndTime = before.activeUserEndTime;
    now.activeUserEndTime = std::min(now.activeUserEndTime, state.now() + LongestAtNode);
    now.Merge(before);
    if (!isLeader && !before.IsCaptured() && now.TotalScore() < HealthOf(state, clan, *shared) * Rounding)
        now.capturedBy.clear();
    entry.value = engine::PrintJson(now);
    return true;
}

// Refuses records that games don't write. Returns false if the record comes too late, and must be left out.
bool CheckForm(const State& state, const Clan& clan, const std::string& member, OBAppStateEntry& entry) {
    const auto key = ReadSharedKey(entry.key);
    if (!key) throw Refusal{-130006, "E_STORAGE_KEY", "games write no such record"};
    if (entry.value.size() > key->form->largest) throw Refusal{-130005, "E_STORAGE_SIZE", "too much data"};
    const std::string owner = key->Owner().empty() ? member : state.FindAccount("username", key->Owner());
    if (!IsOpen(state, clan, *key, owner)) return false;
    const bool isFighters = key->form->open == SharedForm::BattleGroup && !key->Owner().empty();
    if (isFighters && engine::FromJson<UserStats>(entry.value).Or({}).Points < 0) return false;
    if (entry.key.starts_with("ClearData_:")) entry.value = std::to_string(EndOf(state, key->parts[0], entry.value));
    return true;
}

// Whether only leaders may make this change.
bool NeedsLeader(const State& state, const Clan& clan, const std::string& folder, const std::string& member,
                 const OBAppStateEntry& entry) {
    const bool isDeleted = IsDeletion(entry);
    const std::string name = entry.key.substr(isDeleted), before = state.store.Get(folder + name)["value"].Text();
    const auto key = ReadSharedKey(name);
    if (!key) return false;
    if (name == "BoostItems") return EndsOrTakesBoost(state, before, entry.value);
    if (key->form->writer == SharedForm::Leader || TakesMultiplier(state, folder, member, name)) return true;
    if (key->Owner().empty() || key->Owner() == state.Record(member).UserName()) return false;
    if (isDeleted) return IsStillNeeded(state, clan, *key);
    return key->form->open != SharedForm::War || !OnlyMovesGuards(before, entry.value);
}

UpdateClanSavedData::Reply WriteShared(State& state, const UpdateClanSavedData& call) {
    std::string member = state.Account(call.user);
    const std::string id = ClanOfMember(state, call.clanId, member).id;
    std::string folder = "clandata/" + id + "/";
    if (call.data.states.size() > (1u << 20)) throw Refusal{-130005, "E_STORAGE_SIZE", "too much data"};
    auto states = EntriesOf(call.data);
    std::erase_if(states, [&](OBAppStateEntry& entry) {
        return (!IsDeletion(entry) && !CheckForm(state, Clan::Find(state, id), member, entry)) ||
               !CheckWarRecord(state, id, member, entry);
    });
    Clan clan = Clan::Find(state, id);  // read after the checks, because these may add to the alliance's feed
    const bool isLeader = clan.May(member, "initiate_event");
    std::erase_if(states, [&](OBAppStateEntry& entry) { return !KeepDamage(state, clan, member, isLeader, entry); });
    for (auto& entry : states)
        if (!isLeader && NeedsLeader(state, clan, folder, member, entry))
            throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "the role does not allow it"};
    if (!isLeader && WeakensDefence(state, folder, member, states))
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "the defence would get weaker"};
    if (states.empty() && !call.cost.empty()) throw Refusal{-130007, "E_STORAGE_LATE", "nothing is left to pay for"};
    if (!clan.record["saved"].Bool()) clan.record.Set("saved", true), clan.Keep();
    UpdateClanSavedData::Reply answer;
    for (auto& entry : states) {
        if (IsDeletion(entry)) {
            state.store.Remove(folder + entry.key.substr(1));
            answer.deleted_keys.push_back(entry.key.substr(1));
            continue;
        }
        Json stored = Json::Object({{"value", entry.value}, {"time", state.now()}, {"by", member}});
        state.store.Put(folder + entry.key, stored);
        answer.updated_states.push_back(SharedEntry(state, entry.key, stored));
    }
    LimitShared(state, clan);
    if (call.cost.empty()) return answer;
    BookTreasury(state, clan, member, call.cost, -1);
    answer.updated_wallet = DescribeTreasury(state, clan);
    return answer;
}

void RenameIn(Json& shared, const std::string& from, const std::string& to, bool isByName = false) {
    constexpr std::string_view names[] = {"UserName",   "m_UserName",     "CapturedBy",
                                          "capturedBy", "activeUserName", "openedBy"},
                               lists[] = {"Members", "userContribution", "userStatsData", "UserPointsContribution"};
    if (shared.IsList())
        for (Json& item : shared.ChangeItems()) RenameIn(item, from, to);
    if (!shared.IsObject()) return;
    for (auto& [key, value] : shared.ChangeMembers()) {
        if (isByName && key == from) key = to;
        if (std::ranges::count(names, key) && value.Text() == from) value = to;
        else RenameIn(value, from, to, std::ranges::count(lists, key) > 0);
    }
}

// A value may consist of several JSON records with separators.
std::string RenamedText(const std::string& text, const std::string& from, const std::string& to) {
    constexpr const char* Between = "|<|";
    std::vector<std::string> parts = Split(text, Between);
    for (std::string& part : parts) {
        const Json before = Json::Parse(part).Or({});
        Json now = before;
        RenameIn(now, from, to);
        if (now != before) part = now.Print();
    }
    return Join(parts, Between);
}

// Replaces a member's old name in `told`, an entry of the alliance's feed.
void RenamePersons(Json& told, const std::string& from, const std::string& to) {
    if (!told.IsObject()) return;
    for (auto& [key, value] : told.ChangeMembers())
        if ((key == "id" || key == "username") && value.Text() == from) value = to;
        else RenamePersons(value, from, to);
}

std::string RenamedKey(const std::string& key, const std::string& from, const std::string& to) {
    const auto shared = ReadSharedKey(key);
    return shared && shared->Owner() == from ? key.substr(0, key.size() - from.size()) + to : key;
}

OBClanLock LockTimes(const State& state, const Json& lock) {
    std::int64_t now = state.now(), start = lock["start"].Long(), end = lock["end"].Long();
    return {now, start, end, end - start, double(end - now)};
}

LockUse& UseOf(State& state, const std::string& path) {
    constexpr double Fading = 1500;  // seconds in which earlier use shrinks to a third
    constexpr std::int64_t Kept = 3600;
    std::erase_if(state.lockUses, [&](auto& use) { return use.second.time + Kept < state.now(); });
    LockUse& use = state.lockUses[path];
    const double fades = std::exp(-double(std::max<std::int64_t>(0, state.now() - use.time)) / Fading);
    for (auto& [number, member] : use.members) member.seconds *= fades;
    use.time = state.now();
    return use;
}

// For how many seconds a member gets a lock. While others wait for it, all members together may hold it for five
// minutes. Then those who have had it must let others in, and these get it for a minute. So members can't keep it
// for themselves by taking turns.
std::int64_t FairSeconds(const State& state, const LockUse& use, const std::string& user, std::int64_t wanted,
                         bool isNew) {
    constexpr double Most = 300, Short = 60;
    constexpr std::int64_t OthersWait = 900;
    double left = Most, own = 0;
    bool isAwaited = false;
    for (auto& [number, member] : use.members) {
        left -= member.seconds;
        if (number == user) own = member.seconds;
        else isAwaited |= state.now() < member.refused + OthersWait;
    }
    if (!isAwaited) return wanted;
    // A fight may last a while after its beginning, so the lock is extended for longer than it is granted again.
    if (isNew ? own > Short / 2 && left < Short : own > Most / 2 && left < 1)
        throw Refusal{-140011, "E_GROUP_STATE_LOCK_FAILED", "other members wait for the lock"};
    return std::min(wanted, std::int64_t(std::max(left, Short)));
}

// A member who holds the lock already extends it with a request for a short time. A request for a longer time doesn't
// extend it, because another device of the same player may hold the lock.
AcquireClanLock::Reply TakeLock(State& state, const AcquireClanLock& call) {
    std::string user = state.Account(call.user);
    if (call.key.empty() || call.key.size() > 500) throw Refusal{-40, "E_BAD_FIELD", "a lock needs a key"};
    // With this lock, a game makes sure that its player fights only on one machine.
    constexpr std::string_view Fighting = "Gameplay::";
    const bool isToFight = call.key.starts_with(Fighting);
    if (isToFight && state.FindOther({"username", call.key.substr(Fighting.size())}) != user)
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "this lock is another member's"};
    std::string path = "clanlock/" + ClanOfMember(state, call.clanId, user).id + "/key/" + call.key;
    const Json* held = state.store.Find(path);
    bool runs = held && (*held)["end"].Long() > state.now();
    if (runs && (*held)["holder"].Text() != user) {
        UseOf(state, path).members[user].refused = state.now();
        Json holder = Json::Object({{"attribs", state.Shown((*held)["holder"].Text())}});
        throw Refusal{
            -140011, "E_GROUP_STATE_LOCK_FAILED", "another member holds the lock",
            Json::Object(
                {{"key", call.key}, {"lock_time", engine::ToJson(LockTimes(state, *held))}, {"cur_owner", holder}})};
    }
    if (runs && call.timeout > LongestKept) return {LockTimes(state, *held), false};
    auto isHis = [&](auto& other) {
        return (*other.second)["holder"].Text() == user && (*other.second)["end"].Long() > state.now();
    };
    if (!runs &&
        std::ranges::count_if(state.store.Below(path.substr(0, path.size() - call.key.size())), isHis) >= MostLocks)
        throw Refusal{-140013, "E_GROUP_STATE_LOCKS", "holds too many locks"};
    LockUse& use = UseOf(state, path);
    std::int64_t seconds = std::clamp<std::int64_t>(call.timeout, 1, isToFight ? LongestOwnLock : LongestLock);
    seconds = FairSeconds(state, use, user, seconds, !runs);
    Json lock = Json::Object({{"holder", user}, {"start", state.now()}, {"end", state.now() + seconds}});
    use.members[user].seconds += double(seconds - (runs ? (*held)["end"].Long() - state.now() : 0));
    state.store.Put(path, lock);
    BeginWarFight(state, Clan::Find(state, call.clanId).id, user, call.key, !runs);
    return {LockTimes(state, lock), !runs};
}
Done GiveLockBack(State& state, const ReleaseClanLock& call) {
    std::string user = state.Account(call.user);
    std::string path = "clanlock/" + ClanOfMember(state, call.clanId, user).id + "/key/" + call.key;
    const Json* held = state.store.Find(path);
    if (!held || (*held)["end"].Long() <= state.now())
        throw Refusal{-140012, "E_GROUP_STATE_UNLOCK_FAILED", "Lock already removed"};
    if ((*held)["holder"].Text() != user)
        throw Refusal{-140012, "E_GROUP_STATE_UNLOCK_FAILED", "another member holds the lock"};
    auto& members = UseOf(state, path).members;
    members[user].seconds -= double((*held)["end"].Long() - state.now());
    std::erase_if(members, [](auto& member) { return member.second.seconds < 1 && member.second.refused == 0; });
    if (members.empty()) state.lockUses.erase(path);
    state.store.Remove(path);
    return {};
}

Json ClanScores(State& state, const Call& call) {
    return Json::Object({{"profile_scores", Clan::Find(state, call.parts[0]).Describe()["profile_scores"]}});
}
// Games can read an alliance's scores with "+0". The service calculates the alliance's strength itself.
UpdateClanProfileScores::Reply SetClanScores(State& state, const UpdateClanProfileScores& call) {
    Clan clan = Clan::Find(state, call.clanId);
    Json scores = clan.record["scores"] ? clan.record["scores"] : Json::Object();
    bool reads = call.scores.size() == 1 && call.scores.begin()->second == "+0";
    if (!reads) {
        if (clan.Role(state.Account(call.user)).empty() || !call.league_id.empty())
            throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only members may do this, and not in a league"};
        for (auto& [name, value] : call.scores)
            if (name != "level") scores.Set(name, ChangedScore(scores[name].Double(), value));
        if (scores.Print().size() > 20'000) throw Refusal{-40, "E_BAD_FIELD", "too many scores"};
        scores.Set("x13", clan.Prestige());
        clan.record.Set("scores", scores);
        clan.UpdateStrength(), clan.Keep();
        scores = clan.record["scores"];
    }
    return {engine::FromJson<ScoreValues>(scores).Or({})};
}

}  // namespace

void FollowNewName(State& state, const std::string& number, const std::string& from, const std::string& to) {
    std::string alliance = AllianceOf(state, number);
    if (alliance.empty()) return;
    const std::string folder = "clandata/" + alliance + "/";
    for (auto& [key, entry] : state.store.Below(folder)) {
        Json stored = *entry;
        std::string before = stored["value"].Text(), now = RenamedText(before, from, to),
                    newKey = folder + RenamedKey(key.substr(folder.size()), from, to);
        if (now == before && newKey == key) continue;
        stored.Set("value", now);
        state.store.Remove(key), state.store.Put(newKey, stored);
    }
    for (auto& [key, report] : state.store.Below("clanfeed/" + alliance + "/")) {
        Json now = *report;
        RenamePersons(now, from, to);
        if (now != *report) state.store.Put(key, now);
    }
}

const std::vector<Route>& ClanDataRoutes() {
    static const std::vector<Route> routes{
        On<ReadShared>(),
        On<WriteShared>(),
        On<TakeLock>(),
        On<GiveLockBack>(),
        {"GET", "scores/groups/clan/*/user/*/*", ClanScores},
        On<SetClanScores>(),
    };
    return routes;
}

}  // namespace localservice
