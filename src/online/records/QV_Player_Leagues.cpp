// The player's public lists of leagues and live events.
#include <algorithm>

#include "engine/base/Text.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncLeagues.h"

namespace {

constexpr const char *EntrySeparator = "|||", *BoardSeparator = "^,^", *GroupSeparator = "^;^";

std::string LeagueOf(const std::string& entry) { return entry.substr(0, entry.find(EntrySeparator)); }

// An empty text removes the entry; false when there was none.
bool Put(TextMap& events, const std::string& id, const std::string& data) {
    if (id.empty()) return false;
    if (data.empty()) return events.erase(id);
    events[id] = data;
    return true;
}
std::string EraseAll(TextMap& events, const std::vector<std::string>& ids) {
    std::string tag;
    for (const std::string& id : ids)
        if (events.erase(id)) tag += id + ",";
    return tag;
}

}  // namespace

std::string QV_Player::GetLeagueKey(const QV_League& league) { return league.type_id + "_" + league.id; }

std::string QV_Player::GetLeagueEncoded(const QV_League& league) const {
    std::string entry = league.id + EntrySeparator;
    for (auto& board : league.leaderboardConfigs) {
        std::string group;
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

bool QV_Player::PutExistingLeague(const QV_League& league, bool forced, std::string& tag) {
    std::string key = GetLeagueKey(league), entry = GetLeagueEncoded(league);
    const std::string* known = existingLeagues.Find(key);
    if (known && *known == entry && !forced) return false;
    existingLeagues[key] = entry;
    tag += key + "+";
    return true;
}
bool QV_Player::AddExistingLeagues(const List<QV_League>& leagues, bool forced) {
    std::string tag;
    for (auto& league : leagues)
        if (league && !league->type_id.empty() && !league->id.empty()) PutExistingLeague(*league, forced, tag);
    if (!tag.empty() && QV_AsyncLeagues::Instance) QV_AsyncLeagues::Instance->UpdateExistingLeagues(false, tag);
    return !tag.empty();
}
bool QV_Player::AddExistingLeague(Ptr<QV_League> league, bool forced) {
    if (!league || league->id.empty() || (league->type_id.empty() && !league->IsEligible())) return false;
    AddExistingLeagues({league}, forced);
    return true;
}

// The entry is kept among the past ones: a reward may still be due.
bool QV_Player::MoveToPast(const std::string& leagueId, std::string& tag, bool& eventsChanged) {
    bool found = false;
    for (auto at = existingLeagues.begin(); at != existingLeagues.end();) {
        auto& [key, entry] = *at;
        if (leagueId.empty() || LeagueOf(entry) != leagueId) {
            ++at;
            continue;
        }
        std::string past = key.substr(0, key.find('_')) + "_" + leagueId;
        if (!pastLeagues.contains(past)) pastLeagues[past] = entry;
        tag += past + "-";
        at = existingLeagues.erase(at);
        found = true;
    }
    if (found && existingEventsData.erase(leagueId)) eventsChanged = true;
    return found;
}

bool QV_Player::RemoveExistingLeagues(const std::vector<std::string>& leagueIds) {
    std::vector<std::string> known;
    for (auto& [key, entry] : existingLeagues) known.push_back(LeagueOf(entry));
    std::string tag;
    bool eventsChanged = false;
    for (const std::string& id : leagueIds) MoveToPast(id, tag, eventsChanged);
    if (tag.empty()) return false;
    for (auto at = existingEventsData.begin(); at != existingEventsData.end();) {
        bool keep = std::find(known.begin(), known.end(), at->first) != known.end();
        if (keep) ++at;
        else at = existingEventsData.erase(at), eventsChanged = true;
    }
    if (QV_AsyncLeagues::Instance) QV_AsyncLeagues::Instance->UpdateExistingLeagues(eventsChanged, tag);
    return true;
}

// ---- Live events ----

bool QV_Player::Cache_UpdateClanExistingEventsData(const std::string& eventId, const std::string& data) {
    return HasJoinedClan() && Put(clan->existingEventsData, eventId, data);
}
bool QV_Player::UpdateExistingEventsData(const std::string& eventId, const std::string& data,
                                         const std::string& clanData, const std::string& tag) {
    if (!Put(existingEventsData, eventId, data)) return false;
    if (QV_AsyncLeagues::Instance) QV_AsyncLeagues::Instance->UpdateExistingEventsData(tag.empty() ? eventId : tag);
    if (!clanData.empty()) UpdateClanExistingEventsData(eventId, clanData);
    return true;
}
// The alliance's copy is here only: saving it is the business of the alliance's own calls.
bool QV_Player::UpdateClanExistingEventsData(const std::string& eventId, const std::string& data) {
    return Cache_UpdateClanExistingEventsData(eventId, data);
}
bool QV_Player::RemoveExistingEventsData(const std::vector<std::string>& eventIds) {
    std::string tag = EraseAll(existingEventsData, eventIds);
    if (!tag.empty() && QV_AsyncLeagues::Instance) QV_AsyncLeagues::Instance->UpdateExistingEventsData(tag);
    RemoveClanExistingEventsData(eventIds);
    return !tag.empty();
}
bool QV_Player::RemoveClanExistingEventsData(const std::vector<std::string>& eventIds) {
    return HasJoinedClan() && !EraseAll(clan->existingEventsData, eventIds).empty();
}
