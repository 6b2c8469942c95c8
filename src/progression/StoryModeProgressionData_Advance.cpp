#include "core/SaveChanges.h"
#include "engine/base/Log.h"
#include "player/AccountLevel.h"
#include "player/AchievementEvents.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "ui/events/TutorialEvents.h"

bool StoryModeProgressionData::HandleStoryModeProgression() {
    EpisodeNode* node = GetCurrentNode();
    DifficultyProgressionData* map = GetDifficultyData();
    if (!node || !map || !map->GetNode(m_currentNodeIndex)) {
        Log::Error("Story", "there is no node {} to go on from", m_currentNodeIndex);
        return true;
    }
    WinBelt();
    auto episode = GetCurrentEpisode();
    bool goesOn = story_ < 0                 ? UnlockNextNodeForDefaultStory() != 0
                  : !episode->GetBranching() ? UnlockNextNodeNormalExtendedStory() != 0
                                             : !UnlockNextNodeBranchingExtendedStory();
    SaveProgress();
    if (!goesOn) RepairRobots();
    return goesOn;
}

void StoryModeProgressionData::SaveProgress() {
    SaveChanges::Changed(SaveChanges::STORY_MODE | SaveChanges::PROGRESSION);
}

void StoryModeProgressionData::HandleCurrentActiveNodes() {
    GetDifficultyData()->GetNode(m_currentNodeIndex)->m_status = eStatus::COMPLETED;
}

bool StoryModeProgressionData::OpenNextNode() {
    NodeProgressionData* next = GetDifficultyData()->GetNode(m_currentNodeIndex + 1);
    if (!next) return false;
    ++m_currentNodeIndex;
    next->m_status = eStatus::UNLOCKED;
    return true;
}

int StoryModeProgressionData::UnlockNextNodeForDefaultStory() {
    auto episode = GetCurrentEpisode();
    HandleCurrentActiveNodes();
    HandleNodeReward();
    if (OpenNextNode()) return m_currentNodeIndex;
    HandleDifficultyReward();
    EndEpisode(true);
    OpenNextEpisode();
    KeepDifficultyValid();
    // Fixes the next opponents' strength now, so that it doesn't grow when the player upgrades robots.
    OpponentMultiplier();
    episode->ResetUserChosenEnhancement();
    return 0;
}

void StoryModeProgressionData::EndEpisode(bool countsAsAchievement) {
    m_prevDifficultyIndex = m_currentDifficultyIndex, m_prevSeasonIndex = m_currentSeasonIndex;
    m_currentNodeIndex = 0;
    GetSeasonData(-1)->m_titleOfferItem.clear();
    GetEpisodeData(m_currentSeasonIndex, m_currentEpisodeIndex)->SetStatus(eStatus::COMPLETED);
    QuestCallbackManager& quests = QuestCallbackManager::Instance();
    quests.m_onEpisodeComplete(MapPosition::Mode());
    if (countsAsAchievement) AchievementEvents::m_onEpisodeComplete(MapPosition::Mode());
    quests.m_StoryEpisodeCompleted(story_, m_currentSeasonIndex, m_currentEpisodeIndex);
    m_prevEpisodeIndex = m_currentEpisodeIndex++;
}

void StoryModeProgressionData::OpenNextEpisode() {
    m_totalEpisodesPlayed += !TutorialEvents::Active();
    if (IsDynamicEpisodeGenerationStarted()) {
        if (m_currentEpisodeIndex < m_currentSeasonLength)
            return LoadNewEpisode(m_currentEpisodeIndex + 1 == m_currentSeasonLength, false);
    } else {
        if (auto* next = GetEpisodeData(m_currentSeasonIndex, m_currentEpisodeIndex)) {
            next->SetStatus(eStatus::UNLOCKED);
            m_currentSeasonLength = int(GetSeasonData(-1)->m_episodes.size());
            return;
        }
    }
    BeginNextSeason();
}

void StoryModeProgressionData::BeginNextSeason() {
    GetSeasonData(-1)->SetStatus(eStatus::COMPLETED);
    m_prevSeasonIndex = m_currentSeasonIndex++;
    m_currentEpisodeIndex = 0;
    SeasonProgressionData* next = GetSeasonData(-1);
    if (IsDynamicEpisodeGenerationStarted() || !next || next->m_episodes.empty()) {
        GenerateNewSeason();
    } else {
        ShowSeason();
        GenerateRivalsForNewSeason();
        m_currentSeasonLength = int(next->m_episodes.size());
    }
    GetSeasonData(-1)->SetStatus(eStatus::UNLOCKED);
}

void StoryModeProgressionData::KeepDifficultyValid() {
    auto episode = GetCurrentEpisode();
    int count = episode ? episode->GetValidDifficultyCount() : 0;
    m_currentDifficultyIndex = std::clamp(m_currentDifficultyIndex, 0, std::max(0, count - 1));
}

void StoryModeProgressionData::RecordFinishedPath(DifficultyProgressionData& difficulty) {
    difficulty.UpdateTraversedNode();
    difficulty.AddNodesCaptured(difficulty.m_CurrentTraversingPath);
    difficulty.m_CurrentTraversingPath.clear();
    difficulty.m_status = eStatus::COMPLETED;
    CountRun(difficulty);
}

int StoryModeProgressionData::UnlockNextNodeNormalExtendedStory() {
    DifficultyProgressionData& difficulty = *GetDifficultyData();
    HandleCurrentActiveNodes();
    HandleNodeReward();
    difficulty.UpdateCurrentPath(GetCurrentNode()->m_id);
    if (OpenNextNode()) return m_currentNodeIndex;
    if (difficulty.m_replayIterationIndex == 0) HandleDifficultyReward();
    else MapEvents::OnEndReached(*this, MapEnd::Episode, {});
    HandleRewardBoxRewards(difficulty.NodesCount(), difficulty);
    // On a map without branches, the player passes all nodes at the first time. This check comes before
    // RecordFinishedPath, so only finishing the map again earns the reward for all nodes.
    if (difficulty.IsAllNodesCaptured()) HandleEpisode100CompletionReward();
    RecordFinishedPath(difficulty);
    EndEpisode(true);
    m_totalEpisodesPlayed += !TutorialEvents::Active();
    OpenNextExtendedEpisode();
    EnterDifficulty(m_currentDifficultyIndex);
    return 0;
}

bool StoryModeProgressionData::UnlockNextNodeBranchingExtendedStory() {
    auto episode = GetCurrentEpisode();
    EpisodeNode& node = *GetCurrentNode();
    DifficultyProgressionData& difficulty = *GetDifficultyData();
    HandleCurrentActiveNodes();
    HandleNodeReward();
    for (int child : node.m_childrenID)
        if (auto* next = difficulty.GetNode(child)) next->m_status = eStatus::UNLOCKED;
    difficulty.UpdateCurrentPath(node.m_id);
    m_prevSeasonIndex = m_currentSeasonIndex;
    bool ends = node.m_eBranchNodeType == eBranchNodeType::END_NODE;
    MapEvents::OnWayExtended(*this, difficulty.m_CurrentTraversingPath, ends);
    if (!ends) {
        m_currentNodeIndex = node.m_childrenID.front();  // the first branch, unless the player chooses another
        return false;
    }
    bool first = difficulty.m_replayIterationIndex == 0;
    if (first) HandleDifficultyReward();
    else MapEvents::OnEndReached(*this, MapEnd::Episode, {});
    HandleRewardBoxRewards(m_currentNodeIndex, difficulty);
    RecordFinishedPath(difficulty);
    if (difficulty.IsAllNodesCaptured()) HandleEpisode100CompletionReward();
    EndEpisode(first);
    OpenNextExtendedEpisode();
    EnterDifficulty(m_currentDifficultyIndex);
    episode->ResetUserChosenEnhancement();
    return true;
}

void StoryModeProgressionData::OpenNextExtendedEpisode() {
    SeasonProgressionData& season = *GetSeasonData(-1);
    if (season.IsAllNodesCaptured()) HandleSeason100CompletionReward();
    if (IsAllNodesCaptured()) HandleStory100CompletionRewards();
    if (auto* next = season.GetEpisodeData(m_currentEpisodeIndex)) {
        next->SetStatus(eStatus::UNLOCKED);
        m_currentSeasonLength = int(season.m_episodes.size());
        ResumeRun();
        auto episode = GetCurrentEpisode();
        for (std::size_t d = 0; episode && d < next->m_difficultyProgressionData.size(); ++d) {
            DifficultyProgressionData& map = next->m_difficultyProgressionData[d];
            if (map.m_status == eStatus::ACTIVE) continue;
            for (std::size_t i = 0; i < map.m_nodes.size(); ++i)
                map.m_nodes[i].InitFromSO(*episode, int(d), int(i), eGameMode::STORY_MODE, story_);
            map.ResetOpponentData(*episode, int(d), map.m_opponentMultiplier);
        }
        return;
    }
    season.SetStatus(eStatus::COMPLETED);
    HandleSeasonCompletionReward();
    m_prevSeasonIndex = m_currentSeasonIndex;
    m_currentEpisodeIndex = 0;
    const bool isLast = !GetSeasonData(m_currentSeasonIndex + 1);
    StoryModeManager::Instance().m_isTourOver = !EnterNextSeason();
    ResumeRun();
    if (!isLast) return;
    HandleStoryCompletionRewards();
    StoryModeManager::Instance().UnlockNextStory();
}

bool StoryModeProgressionData::EnterNextSeason() {
    OpenDueSeasons();
    auto* next = GetSeasonData(m_currentSeasonIndex + 1);
    if (!next || next->m_status == eStatus::LOCKED) return false;
    ++m_currentSeasonIndex;
    m_currentSeasonLength = int(next->m_episodes.size());
    ShowSeason();
    KeepDifficultyValid();
    return true;
}

bool StoryModeProgressionData::WaitsForSeason() {
    auto* next = GetSeasonData(m_currentSeasonIndex + 1);
    return next && next->m_status == eStatus::LOCKED && IsSeasonOver();
}

void StoryModeProgressionData::OpenDueSeasons() {
    for (int i = 1; i < int(m_seasonProgressionData.size()); ++i) {
        bool isDue = GetSeasonStatus(i - 1) == eStatus::COMPLETED && GetSeasonStatus(i) == eStatus::LOCKED;
        if (isDue && AccountLevel::OfPlayer() >= StoryModeManager::Instance().LevelOf(story_, i))
            GetSeasonData(i)->SetStatus(eStatus::UNLOCKED);
    }
    // Unlocks episodes that an update has added behind finished ones.
    for (SeasonProgressionData& season : m_seasonProgressionData)
        for (std::size_t i = 1; i < season.m_episodes.size(); ++i)
            if (season.m_episodes[i - 1].WasFinished() && season.m_episodes[i].m_status == eStatus::LOCKED)
                season.m_episodes[i].SetStatus(eStatus::UNLOCKED);
}

void StoryModeProgressionData::EnterEpisode(int season, int episode) {
    if (season != m_currentSeasonIndex || episode != m_currentEpisodeIndex) {
        m_currentSeasonIndex = m_prevSeasonIndex = season;
        m_currentEpisodeIndex = m_prevEpisodeIndex = episode;
        ResumeRun();
    }
    EnterDifficulty(m_currentDifficultyIndex);
}

void StoryModeProgressionData::EnterDifficulty(int difficulty) {
    m_currentDifficultyIndex = difficulty;
    KeepDifficultyValid();
    DifficultyProgressionData* map = GetDifficultyData();
    if (story_ < 0 || !map || !map->WasFinished() || map->IsBegun()) return;
    m_currentNodeIndex = map->StartNode();
    BeginRun(*map);
}

void StoryModeProgressionData::BeginRun(DifficultyProgressionData& map) {
    map.ResetDifficultyProgression();
    map.m_CurrentTraversingPath.clear();
    if (story_ >= 0) ArrangeReplay(m_currentSeasonIndex, m_currentEpisodeIndex);
    map.ResetOpponentData(*GetCurrentEpisode(), m_currentDifficultyIndex, map.m_opponentMultiplier);
}

void StoryModeProgressionData::ResumeRun() {
    m_currentNodeIndex = 0;
    EpisodeProgressionData* episode = GetEpisodeData(m_currentSeasonIndex, m_currentEpisodeIndex);
    for (int i = 0; DifficultyProgressionData* map = episode ? episode->GetDifficulty(i) : nullptr; ++i) {
        if (!map->IsBegun()) continue;
        auto isNext = [](const NodeProgressionData& node) {
            return node.m_status == eStatus::ACTIVE || node.m_status == eStatus::UNLOCKED;
        };
        auto next = std::ranges::find_if(map->m_nodes, isNext);
        if (next == map->m_nodes.end()) continue;
        m_currentDifficultyIndex = i, m_currentNodeIndex = next->m_id;
        return;
    }
}

void StoryModeProgressionData::ResetProgression() {
    if (DifficultyProgressionData* map = GetDifficultyData()) BeginRun(*map);
    m_currentNodeIndex = m_prevDifficultyIndex = 0;
    EnterDifficulty(0);
}
