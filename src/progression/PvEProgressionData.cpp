#include "progression/PvEProgressionData.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Log.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/OpponentGrowth.h"
#include "progression/events/EventChance.h"
#include "progression/events/EventCommonData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventRecords.h"
#include "progression/events/ModeData.h"

void PvEProgressionData::InitFromSO() {
    EventChance chance(_eventData.league);
    m_status = eStatus::UNLOCKED;
    m_currentDifficultyIndex = -1, m_currentNodeIndex = difficultyCostData = 0;
    m_titleOfferItem.clear();
    m_episodes.assign(1, {});
    m_episodes[0].m_status = eStatus::ACTIVE;
    m_episodes[0].InitFromSO(*_eventData.m_episodeData, Mode());
    _eventData.m_episodeData->ReplaceDisabledOpponents();
    CalculateOpponentStats();
}

void PvEProgressionData::FollowLevel() {
    EventChance chance(_eventData.league);
    if (auto map = GetCurrentEpisode()) EpisodeProgressionData::FollowLevel(*map, Mode());
}

// Whether the saved opponents are those of the map, which may have changed.
static bool HasSameOpponents(const NodeProgressionData& saved, const EpisodeNode& on) {
    std::vector<eCharacterNames> before, now;
    for (const FightSaveData& fight : saved.m_fightDataList)
        for (const OpponentSaveData& one : fight.m_opponentDataList) before.push_back(one.m_charIndex);
    for (const auto& opponent : on.GetAllOpponentsList()) now.push_back(opponent->m_eName);
    return before == now;
}

// The opponents of the node that the player is fighting at keep the health that was saved for them.
void PvEProgressionData::CalculateOpponentStats() {
    for (DifficultyProgressionData& difficulty : m_episodes[0].m_difficultyProgressionData) {
        float settled = difficulty.m_opponentMultiplier;
        float multiplier = settled > 0 ? settled : OpponentMultiplierNow(difficulty.m_id);
        for (NodeProgressionData& node : difficulty.m_nodes) {
            bool isFought =
                IsUnderWay() && difficulty.m_id == m_currentDifficultyIndex && node.m_id == m_currentNodeIndex;
            const EpisodeNode* on = _eventData.m_episodeData->GetNode(difficulty.m_id, node.m_id);
            if (on && !(isFought && HasSameOpponents(node, *on))) node.CalculateOpponentStats(*on, multiplier);
        }
    }
}

std::string PvEProgressionData::Pack() const {
    TextRecord::Part episodes;
    for (const EpisodeProgressionData& episode : m_episodes)
        episodes += episode.Pack(m_currentDifficultyIndex, Mode(), m_currentNodeIndex) + "3;";
    return TextRecord::Pack(*this, "33;", episodes);
}
void PvEProgressionData::Saved(TextRecord::Fields& text, TextRecord::Part& episodes) {
    text(m_id, m_status, m_currentEpisodeIndex, m_currentDifficultyIndex, m_currentNodeIndex, m_currentWinStreak,
         m_highestWinStreak, m_currentLosingStreak, m_highestLosingStreak, episodes, m_titleOfferItem,
         difficultyCostData);
}

void PvEProgressionData::Load(std::string_view data) {
    if (data.empty()) return;
    TextRecord::Part episodes;
    TextRecord::Load(data, *this, "33;", episodes);
    std::size_t index = 0;
    if (m_status > eStatus::LOCKED)
        TextRecord::ForEachPiece(episodes, "3;", [&](std::string_view piece) {
            if (index < m_episodes.size() && !piece.empty())
                m_episodes[index].Load(piece, Mode(), -1, *_eventData.m_episodeData);
            ++index;
        });
    const DifficultyProgressionData* map = GetDifficultyData();
    if (!map || m_currentNodeIndex < 0 || m_currentNodeIndex >= map->NodesCount()) m_currentNodeIndex = 0;
    if (!map) m_currentDifficultyIndex = -1;
    for (int i = 0; GetDifficultyData(i); ++i)
        if (GetCompletions(i) > 0) ResetTitleFight(i);
    ReopenDifficulties();
    CalculateOpponentStats();
}

void PvEProgressionData::ReopenDifficulties() {
    if (_eventData.IsAllianceEventSet()) return;  // the maps of such an event belong to the alliance's battle groups
    for (DifficultyProgressionData& map : m_episodes[0].m_difficultyProgressionData) {
        if (map.m_status != eStatus::COMPLETED || !MayBePlayedAgain(map)) continue;
        map.m_status = eStatus::UNLOCKED;
        m_episodes[0].SetStatus(eStatus::ACTIVE);
    }
}

Ptr<EpisodeData> PvEProgressionData::GetCurrentEpisode() const { return _eventData.m_episodeData; }
std::int64_t PvEProgressionData::TimeRemaining() const {
    return std::max<std::int64_t>(0, std::int64_t(_eventData.league->timeRemaining));
}

double PvEProgressionData::PointsOfFight(bool) { return 100 * (std::max(0, m_currentDifficultyIndex) + 1); }

std::vector<RewardItem> PvEProgressionData::BestRewards() const { return {}; }

std::string PvEProgressionData::Title() const { return _eventData.league ? _eventData.league->name : ""; }

DifficultyProgressionData* PvEProgressionData::GetDifficultyData(int difficulty) {
    return m_episodes.empty() ? nullptr : m_episodes[0].GetDifficulty(difficulty);
}

const DifficultyProgressionData* PvEProgressionData::GetDifficultyData(int difficulty) const {
    return const_cast<PvEProgressionData*>(this)->GetDifficultyData(difficulty);
}

eStatus PvEProgressionData::GetDifficultyStatus(int difficulty) const {
    const DifficultyProgressionData* map = GetDifficultyData(difficulty);
    return map ? map->m_status : eStatus::LOCKED;
}

bool PvEProgressionData::IsCompleted() const {
    return !m_episodes.empty() && m_episodes[0].m_status == eStatus::COMPLETED;
}

int PvEProgressionData::GetCompletions(int difficulty) const {
    const DifficultyProgressionData* map = GetDifficultyData(difficulty);
    return map ? map->m_replayIterationIndex : 0;
}

int PvEProgressionData::GetTotalCompletions() const {
    int total = 0;
    for (int i = 0; GetDifficultyData(i); ++i) total += GetCompletions(i);
    return total;
}

bool PvEProgressionData::GetCompletionRewardsClaimed(int difficulty) const {
    const DifficultyProgressionData* map = GetDifficultyData(difficulty);
    return map && map->m_Completion100RwdGiven;
}

MapProgress::Streaks PvEProgressionData::GetStreaks() {
    const EventRecords* player = EventRecords::Instance;
    if (!player) return {m_currentWinStreak, m_highestWinStreak, m_currentLosingStreak, m_highestLosingStreak};
    EventCommonData& all = *player->m_pveCommonData;
    return {all.m_pveEventWinStreak, all.m_pveEventHighestWinStreak, all.m_pveEventLosingStreak,
            all.m_pveEventHighestLosingStreak};
}

const EntryEligibilty* PvEProgressionData::EntryRules() const { return EntryEligibilty::Of(_eventData.modeData.Get()); }

int PvEProgressionData::TeamPlaces() const { return std::max(0, _eventData.ConfigSlotCount); }

float PvEProgressionData::CalculateOpponentMultiplier(int difficulty) const {
    if (!GetDifficultyData(difficulty)) return -1;
    return OpponentGrowth(GameVariables::Instance().PvEModeConfig, difficulty, GetCompletions(difficulty));
}

// The factor with which the easiest way through an event suits a newcomer's best robots. A map with a lent robot keeps
// its strength.
static float ForNewcomer(const EpisodeData& episode) {
    constexpr float Least = 0.35f;
    const int ideal = episode.GetIdealRating(0, 1);
    if (!PlayerData::Instance || ideal < 1 || episode.GetDifficulty(0).GrowthAfter(1, eDifficulty::EASY) <= 0) return 1;
    return std::clamp(PlayerData::Instance->GetTotalTopCharacterRating(3) / float(ideal), Least, 1.0f);
}

// Opponents become stronger when the player has outgrown the map, except in alliance events.
float PvEProgressionData::OpponentMultiplierNow(int difficulty) {
    float grown = _eventData.EnableDifficultyScaling ? CalculateOpponentMultiplier(difficulty) : 1;
    if (Mode() != eGameMode::PVE_EVENT) return grown;
    const EpisodeDifficulty& map = GetCurrentEpisode()->GetDifficulty(difficulty);
    const float first =
        _eventData.EnableDifficultyScaling ? OpponentGrowth(GameVariables::Instance().PvEModeConfig, difficulty, 0) : 1;
    const float own = map.GrowthAfterPlayer(map.GetTargetDifficulty(eDifficulty(difficulty)));
    // If the event's plan says so, the opponents become stronger each time that the player finishes the map.
    return std::max(grown, own * grown / first) * (difficulty == 0 ? ForNewcomer(*GetCurrentEpisode()) : 1);
}

void PvEProgressionData::EnterDifficulty(int difficulty) {
    DifficultyProgressionData* map = GetDifficultyData(difficulty);
    if (!map || (difficulty == m_currentDifficultyIndex && IsUnderWay())) return;
    if (IsUnderWay()) ResetDifficulty(*GetDifficultyData());
    m_currentDifficultyIndex = difficulty;
    m_currentNodeIndex = map->StartNode();
    ResetDifficulty(*map);
    SaveProgress();
}

void PvEProgressionData::ResetDifficulty(DifficultyProgressionData& map) {
    map.ResetDifficultyProgression();
    map.m_CurrentTraversingPath.clear();
    map.ResetOpponentData(*GetCurrentEpisode(), map.m_id, OpponentMultiplier(map.m_id));
    GetCurrentEpisode()->GetDifficulty(map.m_id).ResetUserSelectedEnhancements();
    if (map.WasFinished()) ResetTitleFight(map.m_id);
}

void PvEProgressionData::ResetTitleFight(int difficulty) {
    auto episode = GetCurrentEpisode();
    if (episode->IsDifficultyValid(difficulty))
        episode->GetDifficulty(difficulty).ResetTitleFight(episode->GetBranching());
}

void PvEProgressionData::ResetProgression() {
    if (DifficultyProgressionData* map = GetDifficultyData()) ResetDifficulty(*map);
    m_currentNodeIndex = 0;
    m_currentDifficultyIndex = -1;
    SaveProgress();
}

// Rewards the current node and moves on. A node that isn't open gives nothing, so that none is rewarded twice.
bool PvEProgressionData::HandlePvEModeProgression() {
    const EpisodeNode* node = GetCurrentNode();
    if (!node || !GetNodePlayable(m_currentNodeIndex)) {
        Log::Error("Event", "node {} is not open", m_currentNodeIndex);
        return true;
    }
    WinBelt();
    HandleNodeReward();
    return PassNode();
}

bool PvEProgressionData::PassNode() {
    const EpisodeNode& node = *GetCurrentNode();
    DifficultyProgressionData& map = *GetDifficultyData();
    map.GetNode(m_currentNodeIndex)->m_status = eStatus::COMPLETED;
    map.UpdateCurrentPath(m_currentNodeIndex);
    const std::vector<int> next = OpenNextNodes(node, map);
    MapEvents::OnWayExtended(*this, map.m_CurrentTraversingPath, next.empty());
    if (next.empty()) {
        HandleEpisodeCompletion(map);
        RepairRobots();
    } else {
        m_currentNodeIndex = next.front();
    }
    SaveProgress();
    return !next.empty();
}

std::vector<int> PvEProgressionData::OpenNextNodes(const EpisodeNode& node, DifficultyProgressionData& map) const {
    bool isBranching = GetCurrentEpisode()->m_IsBranchNode;
    std::vector<int> next = isBranching ? node.m_childrenID : std::vector<int>{m_currentNodeIndex + 1};
    std::erase_if(next, [&map](int child) { return !map.GetNode(child); });
    for (int child : next) map.GetNode(child)->m_status = eStatus::UNLOCKED;
    return next;
}

void PvEProgressionData::SaveProgress() { _eventData.SaveProgress(); }

int PvEProgressionData::ReplayMax(int difficulty) const {
    return _eventData.GetEventReplayMax(eDifficulty(difficulty));
}

bool PvEProgressionData::MayBePlayedAgain(const DifficultyProgressionData& map) const {
    bool hasOtherWays = GetCurrentEpisode()->m_IsBranchNode && !map.IsAllNodesCaptured();
    if (_eventData.IsCoopEventInEvents()) return hasOtherWays;
    if (_eventData.pveModeObjective == ePvEEventMode::SINGLE_DIFFICULTY)
        return hasOtherWays || (_eventData.CanReplay && Mode() == eGameMode::PVE_EVENT);
    return _eventData.IsEndlessEvent || hasOtherWays || map.m_replayIterationIndex < ReplayMax(map.m_id);
}

void PvEProgressionData::HandleEpisodeCompletion(DifficultyProgressionData& map) {
    m_titleOfferItem.clear();
    HandleDifficultyReward(map);
    HandleRewardBoxRewards(map.NodesCount(), map);
    map.UpdateTraversedNode();
    map.AddNodesCaptured(map.m_CurrentTraversingPath);
    map.m_CurrentTraversingPath.clear();
    CountRun(map);
    if (map.IsAllNodesCaptured()) HandleCompletionReward(map);
    GetCurrentEpisode()->ResetUserChosenEnhancement();
    QuestCallbackManager::Instance().m_onEpisodeComplete(Mode());
    map.m_status = MayBePlayedAgain(map) ? eStatus::UNLOCKED : eStatus::COMPLETED;
    bool isOneEnough =
        _eventData.pveModeObjective == ePvEEventMode::SINGLE_DIFFICULTY && map.m_status == eStatus::COMPLETED;
    bool isDone = isOneEnough || std::ranges::all_of(m_episodes[0].m_difficultyProgressionData, [](const auto& one) {
                      return one.m_status == eStatus::COMPLETED;
                  });
    if (isDone) m_episodes[0].SetStatus(eStatus::COMPLETED);
}

// The end reward is given once. If the map becomes harder each time, it is given each time, as often as the map may be
// played.
bool PvEProgressionData::HasEndPrize(int difficulty) const {
    int runs = GetCompletions(difficulty);
    return runs == 0 || (_eventData.EnableDifficultyScaling && runs < ReplayMax(difficulty));
}

std::string PvEProgressionData::EndPrizeText() const { return Localize("k_UI_EVENT_REWARD_INFO"); }

void PvEProgressionData::HandleDifficultyReward(const DifficultyProgressionData& map) {
    if (!HasEndPrize(map.m_id)) return;
    const Reward& reward = GetCurrentEpisode()->GetDifficulty(map.m_id).m_difficultyReward;
    if (reward.m_ItemList.empty()) return;
    Give(reward);
    const char* robots = NewsOfRobots();
    // If there are several difficulties, the title names this one, because the player may win the rewards of each.
    const bool isAlone = GetCurrentEpisode()->GetValidDifficultyCount() == 1;
    TellText(reward,
             Localize("k_EVENT_COMPLETE_EPISODE",
                      isAlone ? Title() : GetCurrentEpisode()->GetDifficulty(map.m_id).Name(map.m_id)),
             EndPrizeText() + (robots ? " " + Localize(robots) : ""));
    MapEvents::OnEndReached(*this, MapEnd::Episode, reward.CertainItems());
}

void PvEProgressionData::HandleCompletionReward(DifficultyProgressionData& map) {
    const Reward& reward = GetCurrentEpisode()->GetDifficulty(map.m_id).m_completionReward;
    if (reward.m_ItemList.empty() || std::exchange(map.m_Completion100RwdGiven, true)) return;
    Give(reward);
    Tell(reward, Localize("k_POP_REWARDS_COMPLETION_TITLE"), "k_UI_EVENT_REWARD_INFO");
    MapEvents::OnEndReached(*this, MapEnd::EpisodeAll, reward.CertainItems());
}
