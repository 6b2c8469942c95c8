#include <algorithm>

#include "config/GameVariables.h"
#include "player/PlayerData.h"
#include "progression/quests/TaskDefinition.h"
#include "robots/CharacterDetails.h"

using Kind = eQuestTaskTypes;

static bool CanStill(Kind upgrade, const CharacterDetails& robot) {
    if (upgrade == Kind::CHAR_LVL_UP) return !robot.IsMaxedOut();
    if (upgrade == Kind::CHAR_RANK_UP) return robot.m_currentRank < robot.MaxRank();
    return robot.m_OverDriveLevel < GameVariables::Instance().CharData.MAX_OVERDRIVE_COUNT;
}

bool TaskDefinition::IsUpgrade() const {
    return m_eTaskType == Kind::CHAR_LVL_UP || m_eTaskType == Kind::CHAR_RANK_UP || m_eTaskType == Kind::OVERDRIVE_CHAR;
}

// Three robots must still have room for the upgrade, or all that fit if there are fewer.
bool TaskDefinition::IsWithinReach(bool mayWinRobots) const {
    if (!PlayerData::Instance || PlayerData::Instance->AllCharacters().empty()) return true;
    auto robots = PlayerData::Instance->AllCharacters();
    std::erase_if(robots, [this](auto& robot) { return !TakesRobot(*robot); });
    if (robots.empty()) return mayWinRobots;
    if (!IsUpgrade()) return true;
    constexpr std::ptrdiff_t Enough = 3;
    return std::ranges::count_if(robots, [this](auto& robot) { return CanStill(m_eTaskType, *robot); }) >=
           std::min(Enough, std::ssize(robots));
}
