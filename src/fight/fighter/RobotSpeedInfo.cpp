#include "fight/fighter/RobotSpeedInfo.h"

#include <algorithm>

#include "characters/CharacterTypes.h"
#include "config/iCDNZuvioJSON.h"

int RobotSpeedInfo::GetSpeedPercentage(eRarity rarity, int rank) const {
    auto found = std::ranges::find(RobotSpeedDataList, rarity, &RaritySpeedData::m_selectedRarity);
    if (found == RobotSpeedDataList.end() || rank < 0) return 0;
    auto& percentages = found->m_rankBasedPercentage;
    return std::size_t(rank) < percentages.size() ? percentages[std::size_t(rank)] : 0;
}

Ptr<RobotSpeedInfo> RobotSpeedInfo::Load() {
    auto file = iCDNZuvioJSON::GetObject<RobotSpeedInfoSO>("RobotSpeedData/RobotSpeedInfo.txt");
    return file ? Make<RobotSpeedInfo>(file->RobotSpeedData) : Make<RobotSpeedInfo>();
}
