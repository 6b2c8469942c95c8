/*
 * Keeps the player's joined leagues and event progress as text maps, and raises LeagueEvents when
 * a change to them has to be saved. A league is encoded into one entry of existingLeagues; when it
 * is removed, the entry moves to pastLeagues and its progress is dropped. Progress is stored under
 * the league's id, so the id is read back from the start of an entry. The alliance has a progress
 * map of its own, with a separate event.
 */
#include <algorithm>

#include "engine/base/Text.h"
#include "online/clan/QV_Clan.h"
#include "online/records/LeagueEvents.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"

namespace {

constexpr const char *EntrySeparator = "|||", *BoardSeparator = "^,^", *GroupSeparator = "^;^";

// Without a separator the whole entry counts as the id, because find then gives npos.
std::string LeagueOf(const std::string& entry) { return entry.substr(0, entry.find(EntrySeparator)); }

// An empty text removes the entry. Returns false if there was none.
bool Put(TextMap& events, const std::string& id, const std::string& data) {
    if (id.empty()) return false;
    if (data.empty()) return events.erase(id);
    events[id] = data;
    return true;
}
bool EraseAll(TextMap& events, const std::vector<std::string>& ids) {
    // Counts rather than uses any_of, which would stop at the first erased id and leave the others
    // in the map.
    return std::ranges::count_if(ids, [&](auto& id) { return events.erase(id); }) > 0;
}

}  // namespace

std::string QV_Player::GetLeagueKey(const QV_League& league) { return league.type_id + "_" + league.id; }

// Begins with the league's id, even without leaderboards, because an empty entry could never be found or ended.
std::string QV_Player::GetLeagueEncoded(const QV_League& league) const {
    std::string entry = league.id + EntrySeparator;
    for (auto& board : league.leaderboardConfigs) {
        std::string group;
        // With groups, a board that isn't based on a user attribute takes the league's group:
        // board B1 in group G2 of league L7 gives "L7|||B1^;^G2^,^".
        if (league.bIsGroupingBased && !board->IsUserAttribBased())
            group = league.groupInfo ? league.groupInfo->id : "";
        else if (board->IsBasedOn_event_group_id()) group = event_group_id;
        entry += board->id + GroupSeparator + group + BoardSeparator;
    }
    return entry;
}

void QV_Player::GetLeagueDecoded(const std::string& entry, std::string& leagueId, TextMap& groupsByBoard) {
    if (entry.empty()) return;
    std::vector<std::string> parts = Split(entry, EntrySeparator);
    leagueId = parts[0];
    if (parts.size() < 2) return;
    for (const std::string& board : Split(parts[1], BoardSeparator))
        if (std::vector<std::string> pair = Split(board, GroupSeparator); pair.size() >= 2)
            groupsByBoard[pair[0]] = pair[1];
}

bool QV_Player::AddExistingLeague(const QV_League& league) {
    // An eligible league without a type is accepted, but not stored below, since its key would
    // lack the type.
    if (league.id.empty() || (league.type_id.empty() && !league.IsEligible())) return false;
    std::string entry = GetLeagueEncoded(league);
    // The exchange stores the new entry and yields the former one. That is empty for a new key and
    // so differs from the encoded text, which has at least the separator. Adding the same league
    // twice raises the event once.
    if (!league.type_id.empty() && std::exchange(existingLeagues[GetLeagueKey(league)], entry) != entry)
        LeagueEvents::OnLeaguesUnsavedEvent(false);
    return true;
}

bool QV_Player::RemoveExistingLeagues(const std::vector<std::string>& leagueIds) {
    // Taken before the removal, so it still has the ids of the leagues that end. Their own
    // progress is erased in the loop, and the second loop then drops only ids that no stored
    // league had.
    std::vector<std::string> known;
    for (auto& [key, entry] : existingLeagues) known.push_back(LeagueOf(entry));
    bool isAny = false, eventsChanged = false;
    for (auto at = existingLeagues.begin(); at != existingLeagues.end();) {
        auto& [key, entry] = *at;
        const std::string id = LeagueOf(entry);
        if (id.empty() || !std::ranges::count(leagueIds, id)) {
            ++at;
            continue;
        }
        std::string past = key.substr(0, key.find('_')) + "_" + id;
        if (!pastLeagues.contains(past)) pastLeagues[past] = entry;  // the player may still get a reward for the league
        eventsChanged |= existingEventsData.erase(id);
        at = existingLeagues.erase(at), isAny = true;
    }
    if (!isAny) return false;
    for (auto at = existingEventsData.begin(); at != existingEventsData.end();) {
        if (std::ranges::count(known, at->first)) ++at;
        else at = existingEventsData.erase(at), eventsChanged = true;
    }
    // The flag tells listeners whether progress has changed along with the leagues.
    LeagueEvents::OnLeaguesUnsavedEvent(eventsChanged);
    return true;
}

bool QV_Player::UpdateExistingEventsData(const std::string& eventId, const std::string& data, Callback<bool> saved) {
    // If nothing was changed, `saved` isn't passed on, so the caller has to go by the returned
    // false.
    if (!Put(existingEventsData, eventId, data)) return false;
    LeagueEvents::OnEventsUnsavedEvent(saved);
    return true;
}
bool QV_Player::RemoveExistingEventsData(const std::vector<std::string>& eventIds) {
    const bool isAny = EraseAll(existingEventsData, eventIds);
    if (isAny) LeagueEvents::OnEventsUnsavedEvent({});
    if (HasJoinedClan() && EraseAll(clan->existingEventsData, eventIds)) LeagueEvents::OnClanEventsUnsavedEvent();
    // Tells only of the player's own entries, even if some of the alliance's were erased.
    return isAny;
}
bool QV_Player::UpdateClanExistingEventsData(const std::string& eventId, const std::string& data) {
    if (!HasJoinedClan() || !Put(clan->existingEventsData, eventId, data)) return false;
    LeagueEvents::OnClanEventsUnsavedEvent();
    return true;
}
