#include <algorithm>

#include "config/Localization.h"
#include "player/items/Reward.h"
#include "player/items/RwdData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"

const RwdData* ChainProgressionData::RewardOf(const EventData& event, int fight) {
    const List<RwdData>& rewards = event.Role(EventBoard::Fight).rewards;
    for (int i = 0; i < int(rewards.size()); ++i)
        if (const RwdData& reward = *rewards[std::size_t(i)]; reward.Fight(i) == fight) return &reward;
    return nullptr;
}

bool ChainProgressionData::HasWon(int fight) const {
    // Looks at all difficulties, because the player may have won this fight on another one.
    for (int i = 0; const DifficultyProgressionData* map = GetDifficultyData(i); ++i)
        if (std::ranges::count(map->m_CapturedNodes, fight) > 0) return true;
    return false;
}

void ChainProgressionData::EnterDifficulty(int difficulty) {
    hasLostRun_ = false;
    PvEProgressionData::EnterDifficulty(difficulty);
}

bool ChainProgressionData::FinishNode() {
    int fight = m_currentNodeIndex;
    const RwdData* prize = GetNodePlayable(fight) && !HasWon(fight) ? RewardOf(_eventData, fight) : nullptr;
    if (prize) {
        Reward reward;
        for (const RewardItem& item : prize->rewards) reward.AddRewardToList(item);
        GetDifficultyData()->m_CapturedNodes.push_back(fight);
        Give(reward);
        bool isLast = !RewardOf(_eventData, fight + 1);
        Tell(reward, Localize("k_CHAIN_FIGHT_WON", fight + 1),
             isLast ? "k_CHAIN_LAST_WON_INFO" : "k_CHAIN_FIGHT_WON_INFO");
    }
    return PvEProgressionData::FinishNode();
}

void ChainProgressionData::ResetWinStreak() {
    PvEProgressionData::ResetWinStreak();
    hasLostRun_ = true;
    m_currentNodeIndex = 0;
    ResetDifficulty(*GetDifficultyData());
    RepairRobots();
    SaveProgress();
}
