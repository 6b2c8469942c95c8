#include "localservice/SharedRecords.h"

#include <algorithm>
#include <map>

#include "alliance/AllianceMessage.h"
#include "alliance/events/EventSetData.h"
#include "alliance/war/WarRecords.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Calendar.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanWars.h"
#include "localservice/Clans.h"

namespace localservice {
namespace {

constexpr std::size_t KB = 1024;

// If several forms fit, the first one counts.
constexpr SharedForm Forms[] = {
    // Running boosts and multipliers of points. Only leaders may start and end boosts.
    {"BoostItems", SharedForm::Member, SharedForm::Always, 128 * KB},
    // A multiplier that a member has given to the alliance, until somebody starts it.
    {"PERFRWD::*", SharedForm::Member, SharedForm::Always, 2 * KB, true},
    // Which news about events the members have been told.
    {EventPhases::Key, SharedForm::Member, SharedForm::Always, 8 * KB},
    // Past wars and duels. The service counts them itself.
    {PersistantDataKey, SharedForm::Member, SharedForm::Always, 64 * KB},
    {"|<WAR>|-Data-Unread", SharedForm::Member, SharedForm::Always, 64 * KB},
    {PastDuelsKey, SharedForm::Service, SharedForm::Always, 0},
    // When an event ends, so that its records are deleted later.
    {"ClearData_:#:", SharedForm::Member, SharedForm::Event, KB, true},
    // The sets of an event. Then for a set and a battle group: what a member has done, and the opponent at a place.
    {"#:", SharedForm::Leader, SharedForm::Event, 512 * KB},
    {"#:#:#:@*", SharedForm::Owner, SharedForm::BattleGroup, 16 * KB},
    {"#:#:#:#", SharedForm::Member, SharedForm::BattleGroup, 64 * KB},
    // An opponent of the whole alliance, by difficulty, place and round.
    {"#:target:#:#:#", SharedForm::Member, SharedForm::Event, 64 * KB, true},
    // Wars: whether the alliance takes part, the map, each member's robots, and who fights at a place.
    {"#:_Status", SharedForm::Member, SharedForm::War, 2 * KB},
    {"#:_WarMap", SharedForm::Member, SharedForm::War, 64 * KB},
    {"#:_MemInfo-*", SharedForm::Owner, SharedForm::War, 16 * KB},
    {"#:_Fighter-#", SharedForm::Member, SharedForm::War, KB},
};

std::size_t DigitsOf(std::string_view text) {
    constexpr std::size_t Most = 9;
    const std::size_t count = std::min(text.find_first_not_of("0123456789"), text.size());
    const bool isNumber = count > 0 && count <= Most && (count == 1 || text[0] != '0');
    return isNumber ? count : 0;
}

std::optional<std::vector<std::string>> Fit(std::string_view form, std::string_view key) {
    std::vector<std::string> parts;
    for (; !form.empty(); form.remove_prefix(1)) {
        const bool isAny = form == "*";
        const std::size_t size = isAny ? key.size() : form[0] == '#' ? DigitsOf(key) : key.starts_with(form[0]);
        if (size == 0 || (isAny && size > LongestName)) return std::nullopt;
        if (isAny || form[0] == '#') parts.emplace_back(key.substr(0, size));
        key.remove_prefix(size);
    }
    return key.empty() ? std::optional(parts) : std::nullopt;
}

std::string FolderOf(const Clan& clan) { return "clandata/" + clan.id + "/"; }

// False before the event, and from a week after its end. True if the service doesn't know the event, because the
// calendar may have changed since the event began.
bool MayBeOn(const State& state, const std::string& league) try {
    const Turn turn = FindTurn(state, league);
    return turn.start <= state.now() && state.now() < turn.end + 7 * Day;
} catch (const Refusal&) {
    return true;
}

std::optional<EventSetData> SetOf(const State& state, const Clan& clan, const SharedKey& key) {
    const std::string text = state.store.Get(FolderOf(clan) + EventSets::Key(key.parts[0]))["value"].Text();
    const EventSets all = engine::FromJson<EventSets>(text).Or({});
    const auto set = std::ranges::find(all.sets, ParseInt(key.parts[1]), &EventSetData::id);
    return set == all.sets.end() ? std::nullopt : std::optional(*set);
}

// Members fight in one battle group of a set, and only if they were in the alliance before the set began.
bool MayFightIn(const State& state, const Clan& clan, const SharedKey& key, const EventSetData& set,
                const std::string& member) {
    const std::string name = state.Record(member).UserName(), &group = key.parts[2];
    const bool isTooLate = clan.Members()[member]["since"].Long() >= set.m_StartTimeStamp && set.openedBy != name &&
                           !clan.Role(member).empty();
    for (std::size_t other = 0; other < set.m_BattleGroupList.size(); ++other)
        if (const std::string stats = EventSets::StatsKey(key.parts[0], set.id, int(other), name);
            state.store.Find(FolderOf(clan) + stats))
            return std::to_string(other) == group;
    return !isTooLate;
}

bool IsInBattleGroup(const State& state, const Clan& clan, const SharedKey& key, const std::string& owner) {
    constexpr int MostPlaces = 40;  // of a battle group's map; the largest one has 7
    const std::optional<EventSetData> set = SetOf(state, clan, key);
    if (!set || set->isSettled || std::size_t(ParseInt(key.parts[2])) >= set->m_BattleGroupList.size()) return false;
    return (!key.Owner().empty() || ParseInt(key.parts[3]) < MostPlaces) && MayFightIn(state, clan, key, *set, owner);
}

}  // namespace

std::optional<SharedKey> ReadSharedKey(std::string_view key) {
    for (const SharedForm& form : Forms)
        if (auto parts = Fit(form.key, key)) return SharedKey{&form, std::move(*parts)};
    return std::nullopt;
}

bool SharedKey::IsOpponents() const {
    return form->writer == SharedForm::Member &&
           (form->open == SharedForm::BattleGroup || form->key.starts_with("#:t"));
}

double HealthOf(const State& state, const Clan& clan, const SharedKey& key) try {
    int difficulty = ParseInt(key.parts[1]), place = ParseInt(key.parts[2]);
    if (key.form->open == SharedForm::BattleGroup) {
        const std::optional<EventSetData> set = SetOf(state, clan, key);
        const std::size_t group = std::size_t(place);
        if (!set || group >= set->m_BattleGroupList.size()) return 0;
        difficulty = set->m_BattleGroupList[group].m_mapIndex, place = ParseInt(key.parts[3]);
    }
    const Turn turn = FindTurn(state, key.parts[0]);
    for (const Json& block : turn.plan["config"].Items()) {
        const Json& plan = block["config_data"][0];
        if (plan["mode"].Text() != "ALLIANCE_EVENT") continue;
        const std::vector<BattleMap>& maps = MapsOf(state, plan["missionData"].Text());
        if (std::size_t(difficulty) < maps.size() && std::size_t(place) < maps[std::size_t(difficulty)].places.size())
            return maps[std::size_t(difficulty)].places[std::size_t(place)].health;
    }
    return 0;
} catch (const Refusal&) {
    return 0;
}

bool IsOpen(const State& state, const Clan& clan, const SharedKey& key, const std::string& owner) {
    if (key.form->open == SharedForm::Always) return true;
    if (!MayBeOn(state, key.parts[0])) return false;
    return key.form->open == SharedForm::War           ? EndOfWar(state, key.parts[0]) > 0
           : key.form->open == SharedForm::BattleGroup ? IsInBattleGroup(state, clan, key, owner)
                                                       : true;
}

// The member who has written the most loses the oldest record. All players who aren't members count as one, because a
// cheat can let any number of them come and go.
void LimitShared(State& state, const Clan& clan) {
    constexpr std::size_t Most = 300;
    std::map<std::string, std::vector<std::pair<std::string, const Json*>>> ofEach;
    std::size_t count = 0;
    for (auto& [path, record] : state.store.Below(FolderOf(clan)))
        if (const auto key = ReadSharedKey(std::string_view(path).substr(FolderOf(clan).size()));
            key && key->form->isCounted) {
            const std::string writer = (*record)["by"].Text();
            ofEach[clan.Members().Has(writer) ? writer : ""].emplace_back(path, record);
            ++count;
        }
    for (auto& [writer, records] : ofEach)
        StableSort(records, std::greater(), [](auto& one) { return (*one.second)["time"].Long(); });
    for (; count > Most; --count) {
        auto& most = std::ranges::max_element(ofEach, {}, [](auto& one) { return one.second.size(); })->second;
        state.store.Remove(most.back().first);
        most.pop_back();
    }
}

void LeaveBattleGroups(State& state, const Clan& clan, const std::string& member) {
    const std::string name = state.Record(member).UserName();
    for (auto& [path, record] : state.store.Below(FolderOf(clan))) {
        const auto key = ReadSharedKey(std::string_view(path).substr(FolderOf(clan).size()));
        if (key && key->form->open == SharedForm::BattleGroup && key->Owner() == name &&
            engine::FromJson<UserStats>((*record)["value"].Text()).Or({}).Points < 1)
            state.store.Remove(path);
    }
}

void RemoveUnknownShared(State& state) {
    for (const std::string& id : Clan::All(state)) {
        const Clan clan = Clan::Find(state, id);
        for (auto& [path, record] : state.store.Below(FolderOf(clan))) {
            const auto key = ReadSharedKey(std::string_view(path).substr(FolderOf(clan).size()));
            const bool isOfNobody = key && !key->Owner().empty() && state.FindOther({"username", key->Owner()}).empty();
            if (!key || isOfNobody || (key->form->open == SharedForm::BattleGroup && !SetOf(state, clan, *key)))
                state.store.Remove(path);
        }
        LimitShared(state, clan);
    }
}

}  // namespace localservice
