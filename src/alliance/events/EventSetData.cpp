#include "alliance/events/EventSetData.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeLists.h"

static double Rounded(double value) { return std::nearbyint(value * 100) / 100; }

BattleMap::BattleMap(const EpisodeData& episode, int difficulty) {
    if (!episode.IsDifficultyValid(difficulty)) return;
    const std::vector<Ptr<EpisodeNode>>& nodes = episode.GetDifficulty(difficulty).Nodes;
    baseDifficulty = episode.GetDifficulty(difficulty).m_diffMultiplier;
    completionPoints = double(episode.m_battleGroupCompletionPoint), most = episode.m_usersPerBattleGroup;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        auto opponent = nodes[i]->HasFight() ? nodes[i]->GetOpponent(0, 0) : nullptr;
        Place& place = places.emplace_back();
        place.isTarget = nodes[i]->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
        if (opponent) place.health = opponent->m_overridenHealth > 0 ? opponent->m_overridenHealth : opponent->m_health;
        if (episode.m_IsBranchNode) place.next = nodes[i]->m_childrenID;
        else if (i + 1 < nodes.size()) place.next = {int(i) + 1};
    }
}
bool BattleMap::IsStart(int node) const {
    return std::ranges::none_of(places, [node](auto& place) { return std::ranges::count(place.next, node) > 0; });
}

BattleGroupNodeData BattleGroupNodeData::Read(const TextMap& data, const std::string& key) {
    const std::string* text = data.Find(key);
    return text ? engine::FromJson<BattleGroupNodeData>(*text).Or({}) : BattleGroupNodeData();
}

void UserStats::Merge(const UserStats& other) {
    for (auto& [item, used] : other.ItemsUsed) ItemsUsed[item] = std::max(ItemsUsed[item], used);
    if (other.Points >= Points) CharacterList = other.CharacterList;
    Points = std::max(Points, other.Points), Wins = std::max(Wins, other.Wins);
    if (Joined == 0) Joined = other.Joined;
}

// A path that any member has opened is open to all. A captured place stays captured when another path to it opens.
// Otherwise it would be rewarded twice.
bool BattleGroupData::IsOpen(const BattleMap& map, int node) const {
    if (node < 0 || std::size_t(node) >= nodes.size() || nodes[std::size_t(node)].IsCaptured()) return false;
    if (map.IsStart(node)) return true;
    for (std::size_t i = 0; i < map.places.size() && i < nodes.size(); ++i)
        if (nodes[i].IsCaptured() && std::ranges::count(map.places[i].next, node)) return true;
    return false;
}

// A completely captured map adds to the alliance's prestige. Any other map takes away two thirds of that.
void BattleGroupData::Count(const BattleMap& map) {
    constexpr float Shortfall = -0.667f;
    nodes.resize(map.places.size());
    auto captured = std::ranges::count_if(nodes, &BattleGroupNodeData::IsCaptured);
    PercentageCompletion = nodes.empty() ? 0 : 100 * float(captured) / float(nodes.size());
    IsConquered = !nodes.empty() && nodes.back().IsCaptured();
    NumberUsers = int(userStatsData.size()), MaxUsers = map.most;
    CompletionPoints = map.completionPoints * double(PercentageCompletion >= 100 ? 1 : Shortfall);
    // The sum of the members' points, rounded as they are shown beside the names.
    TotalPoints = 0;
    for (auto& [user, stats] : userStatsData) TotalPoints += std::floor(stats.Points);
}

// Factor on the points for a fight, at least 1. It grows with the alliance's prestige, compared with the map's base
// difficulty.
double EventSetScoring::GetDifficultyMultiplier(double baseDifficulty) const {
    return Rounded(std::max(baseDifficulty > 0 ? EffectivePrestige() / baseDifficulty : 1, 1.0));
}
double EventSetScoring::GetPoints(double diffMultiplier, double fightPoints) {
    return Rounded(diffMultiplier * fightPoints);
}

int EventSetData::GroupOf(const std::string& userName) const {
    for (const BattleGroupData& group : m_BattleGroupList)
        if (group.HasUser(userName)) return group.id;
    return -1;
}

float EventSetData::Explored() const {
    float total = 0;
    for (const BattleGroupData& group : m_BattleGroupList) total += group.PercentageCompletion;
    return m_BattleGroupList.empty() ? 0 : total / float(m_BattleGroupList.size());
}

bool EventSetData::IsOver(std::int64_t now) const {
    auto isFought = [now](auto& node) { return node.IsFought(now); };
    return isSettled || (!IsRunning(now) && std::ranges::none_of(m_BattleGroupList, [&](auto& group) {
               return std::ranges::any_of(group.nodes, isFought);
           }));
}

void EventSetData::Count(const std::vector<BattleMap>& maps) {
    Scoring.UserPointsContribution.clear();
    Scoring.Points = Scoring.Performance = 0;
    for (BattleGroupData& group : m_BattleGroupList) {
        if (std::size_t(group.m_mapIndex) < maps.size()) group.Count(maps[std::size_t(group.m_mapIndex)]);
        for (auto& [user, stats] : group.userStatsData)
            if (stats.Points >= 1) Scoring.UserPointsContribution[user] += std::floor(stats.Points);
        Scoring.Points += group.TotalPoints;
        Scoring.Performance += group.CompletionPoints;
    }
    Scoring.Points = Rounded(Scoring.Points), Scoring.Performance = Rounded(Scoring.Performance);
}

std::string EventSets::NodeKey(const std::string& league, int set, int group, int node) {
    return fmt::format("{}:{}:{}:{}", league, set, group, node);
}
std::string EventSets::StatsKey(const std::string& league, int set, int group, const std::string& userName) {
    return fmt::format("{}:{}:{}:@{}", league, set, group, userName);  // with "@", because a user name may be a number
}

std::string EventSets::TargetKey(const std::string& league, int difficulty, int node, int round) {
    return fmt::format("{}:target:{}:{}:{}", league, difficulty, node, round);
}

static constexpr std::string_view EndKey = "ClearData_:";

void EventSets::NoteEnd(const std::string& league, std::int64_t end, const TextMap& known, TextMap& data) {
    std::string key = std::string(EndKey) + league + ":";
    if (!known.contains(key)) data[key] = std::to_string(end);
}
std::vector<std::string> EventSets::Expired(const TextMap& data, std::int64_t now, std::int64_t claimable) {
    // Seconds after the end of an event for which its data is kept, so that members have time to get their rewards.
    const std::int64_t kept = std::max<std::int64_t>(7 * 86400, claimable);
    std::vector<std::string> keys;
    for (auto& [note, end] : data) {
        if (!note.starts_with(EndKey) || ParseLong(end) + kept >= now) continue;
        keys.push_back(note);
        for (auto& [key, value] : data)
            if (key.starts_with(note.substr(EndKey.size()))) keys.push_back(key);
    }
    return keys;
}

// The data may come from another version of the game. So each group gets its index, and a map that exists.
static void CorrectGroups(std::vector<BattleGroupData>& groups, const std::vector<BattleMap>& maps) {
    for (std::size_t i = 0; i < groups.size(); ++i) {
        groups[i].id = int(i);
        if (!maps.empty()) groups[i].m_mapIndex = std::clamp(groups[i].m_mapIndex, 0, int(maps.size()) - 1);
    }
}

EventSets EventSets::Read(const TextMap& data, const std::string& league, const std::vector<BattleMap>& maps) {
    const std::string* record = data.Find(Key(league));
    EventSets all = record ? engine::FromJson<EventSets>(*record).Or({}) : EventSets();
    for (EventSetData& set : all.sets) {
        CorrectGroups(set.m_BattleGroupList, maps);
        if (set.isSettled) continue;
        for (BattleGroupData& group : set.m_BattleGroupList) {
            std::size_t places =
                std::size_t(group.m_mapIndex) < maps.size() ? maps[std::size_t(group.m_mapIndex)].places.size() : 0;
            for (std::size_t node = 0; node < places; ++node)
                group.nodes.push_back(BattleGroupNodeData::Read(data, NodeKey(league, set.id, group.id, int(node))));
            std::string prefix = StatsKey(league, set.id, group.id, "");
            for (auto& [key, text] : data)
                if (key.starts_with(prefix))
                    group.userStatsData[key.substr(prefix.size())] = engine::FromJson<UserStats>(text).Or({});
        }
        set.Count(maps);
    }
    return all;
}

EventSetScoring EventSets::NextScoring(double prestige) const {
    if (sets.empty()) return {prestige};
    const EventSetScoring& last = sets.back().Scoring;
    return {last.Prestige == 0 ? prestige : last.Prestige, last.Performance};
}

void EventSets::Open(const std::string& league, EventSetData next, double prestige, TextMap& data) {
    next.id = sets.empty() ? 0 : sets.back().id + 1;
    next.Scoring = NextScoring(prestige);
    for (EventSetData& set : sets) {
        if (std::exchange(set.isSettled, true)) continue;
        for (const BattleGroupData& group : set.m_BattleGroupList) {
            for (std::size_t node = 0; node < group.nodes.size(); ++node)
                if (!group.nodes[node].IsUntouched()) data[NodeKey(league, set.id, group.id, int(node))] = "";
            for (auto& [user, stats] : group.userStatsData) data[StatsKey(league, set.id, group.id, user)] = "";
        }
    }
    sets.push_back(std::move(next));
    if (sets.size() > MostKept) sets.erase(sets.begin());
    Write(league, data);
}

void EventSets::Write(const std::string& league, TextMap& data) const { data[Key(league)] = engine::PrintJson(*this); }
