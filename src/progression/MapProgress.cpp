#include "progression/MapProgress.h"

#include <algorithm>
#include <cmath>

#include "core/GameTypes.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "robots/CharacterDetails.h"

std::string MapProgress::Title() const {
    auto episode = GetCurrentEpisode();
    return episode ? episode->GetTitle() : "";
}

EpisodeNode* MapProgress::GetCurrentNode() const {
    auto episode = GetCurrentEpisode();
    return episode ? episode->GetNode(m_currentDifficultyIndex, m_currentNodeIndex) : nullptr;
}

NodeProgressionData* MapProgress::GetNodeData(int node) {
    DifficultyProgressionData* map = GetDifficultyData();
    return map ? map->GetNode(node) : nullptr;
}

void MapProgress::ResetWinStreak() {
    Streaks streaks = GetStreaks();
    streaks.wins = 0;
    streaks.highestLosses = std::max(streaks.highestLosses, ++streaks.losses);
}

float MapProgress::OpponentMultiplier(int difficulty) {
    DifficultyProgressionData* map = GetDifficultyData(difficulty);
    if (!map) return 1;
    if (map->m_opponentMultiplier <= 0) SettleOpponents();
    return map->m_opponentMultiplier;
}

// Settles the strength of the opponents on all difficulties at once.
void MapProgress::SettleOpponents() {
    auto episode = GetCurrentEpisode();
    for (int i = 0; DifficultyProgressionData* map = GetDifficultyData(i); ++i) {
        if (map->m_opponentMultiplier > 0) continue;
        bool isThere = episode && episode->IsDifficultyValid(i);
        map->m_opponentMultiplier = isThere ? OpponentMultiplierNow(i) : 1;
        if (isThere) map->ResetOpponentData(*episode, i, map->m_opponentMultiplier);
    }
}

void MapProgress::CountRun(DifficultyProgressionData& finished) {
    finished.CountRun();
    for (int i = 0; DifficultyProgressionData* map = GetDifficultyData(i); ++i)
        if (map->m_CurrentTraversingPath.empty()) map->m_opponentMultiplier = 0;
}

bool MapProgress::SetNodeActive(int node) {
    NodeProgressionData* at = GetNodeData(node);
    if (!at) return false;
    at->m_status = eStatus::ACTIVE;
    auto path = DifficultyProgressionData::GetNodeListFromString(GetDifficultyData()->m_CurrentTraversingPath);
    if (auto episode = GetCurrentEpisode(); episode && episode->GetBranching() && !path.empty())
        SetBranchNodeActiveStatus(path.back(), node);
    return true;
}

bool MapProgress::GetNodeActive(int node) {
    const NodeProgressionData* at = GetNodeData(node);
    return at && at->m_status == eStatus::ACTIVE;
}

bool MapProgress::GetNodePlayable(int node) {
    const NodeProgressionData* at = GetNodeData(node);
    return at && (at->m_status == eStatus::UNLOCKED || at->m_status == eStatus::ACTIVE);
}

bool MapProgress::IsNodeBeaten(int node) {
    const NodeProgressionData* at = GetNodeData(node);
    return at && at->m_status == eStatus::COMPLETED;
}

bool MapProgress::MayChooseEnhancement(int node) {
    const EpisodeNode* at = GetCurrentEpisode()->GetNode(m_currentDifficultyIndex, node);
    if (!at || !at->GetEnhancementChoicesValid() || at->GetUserChosenEnhancementValid()) return false;
    const NodeProgressionData* record = GetNodeData(node);
    return !record || !record->m_userChosenEnhancement.IsValid();
}

void MapProgress::KeepChosenEnhancement() {
    const EpisodeNode* node = GetCurrentNode();
    NodeProgressionData* record = GetNodeData(m_currentNodeIndex);
    if (node && record && node->GetUserChosenEnhancementValid())
        record->SetUserEnhancementChosen(node->m_UserChosenEnhancement);
}
void MapProgress::RecallChosenEnhancement() {
    EpisodeNode* node = GetCurrentNode();
    const NodeProgressionData* record = GetNodeData(m_currentNodeIndex);
    if (node && record && !node->GetUserChosenEnhancementValid())
        node->SetUserChosenEnhancement(record->m_userChosenEnhancement);
}

void MapProgress::SetBranchNodeActiveStatus(int from, int to) {
    auto episode = GetCurrentEpisode();
    if (!episode || !GetDifficultyData() || !episode->GetNode(m_currentDifficultyIndex, from)) return;
    for (int node : episode->GetDifficulty(m_currentDifficultyIndex).GetInvalidChildren(from, to))
        if (auto* at = node == to ? nullptr : GetNodeData(node)) at->m_status = eStatus::INVALID;
}

void MapProgress::RepairRobots(eGameMode mode) {
    PlayerData* player = PlayerData::Instance;
    Team* team = player ? player->m_teamSystem->GetTeam(mode) : nullptr;
    if (!team) return;
    FreeRobots(mode);
    team->ResetCharacters(mode);
}

static bool IsHurtBy(eGameMode mode, const CharacterDetails& robot) {
    if (CharacterDetails::HasOwnHealth(mode)) return true;
    const TeamSystem& teams = *PlayerData::Instance->m_teamSystem;
    bool isAtRival = teams.BusyIn(robot.Info(), eGameMode::STORY_MODE) == eGameMode::PVP_RIVAL;
    return isAtRival == (mode == eGameMode::PVP_RIVAL);
}

const char* MapProgress::NewsOfRobots() const {
    PlayerData* player = PlayerData::Instance;
    bool isAnyHurt = player && std::ranges::any_of(player->AllCharacters(), [&](auto& robot) {
                         return robot->IsHurt() && IsHurtBy(Mode(), *robot);
                     });
    const char* news = CharacterDetails::HasOwnHealth(Mode()) ? "k_UI_ROBOTS_WHOLE_HERE" : "k_UI_ROBOTS_WHOLE";
    return isAnyHurt ? news : nullptr;
}

void MapProgress::FreeRobots(eGameMode mode) {
    if (!PlayerData::Instance) return;
    for (auto& [key, owned] : PlayerData::Instance->m_ownedCharacters) {
        CharacterDetails& robot = *owned->m_character;
        if (IsHurtBy(mode, robot)) robot.SetHealthFactor(1, mode);
        if (robot.m_ActiveMode == mode) robot.m_ActiveMode = eGameMode::NONE;
    }
}

static FightSaveData* SavedFight(DifficultyProgressionData* map, int node, int fight) {
    NodeProgressionData* at = map ? map->GetNode(node) : nullptr;
    bool there = at && fight >= 0 && std::size_t(fight) < at->m_fightDataList.size();
    return there ? &at->m_fightDataList[std::size_t(fight)] : nullptr;
}

void MapProgress::SetOpponentHealthAfterFight(int difficulty, int node, int fight, int opponent, float health) {
    FightSaveData* saved = SavedFight(GetDifficultyData(difficulty), node, fight);
    // An opponent keeps at least 10 points of health, to be able to fight again.
    if (saved && opponent >= 0 && std::size_t(opponent) < saved->m_opponentDataList.size())
        saved->m_opponentDataList[std::size_t(opponent)].m_health = int(std::ceil(std::max(health, 10.0f)));
}

int MapProgress::GetOpponentHealth(int node, int fight, int opponent) {
    FightSaveData* saved = SavedFight(GetDifficultyData(), node, fight);
    if (saved && opponent >= 0 && std::size_t(opponent) < saved->m_opponentDataList.size())
        return saved->m_opponentDataList[std::size_t(opponent)].m_health;
    auto episode = GetCurrentEpisode();
    const EpisodeNode* at = episode ? episode->GetNode(m_currentDifficultyIndex, node) : nullptr;
    auto fresh = at ? at->GetOpponent(fight, opponent) : Ptr<OpponentData>();
    if (!fresh) return 0;
    if (saved && saved->m_opponentDataList.size() == std::size_t(opponent))
        saved->m_opponentDataList.emplace_back(*fresh, fresh->m_health);
    return fresh->m_health;
}
