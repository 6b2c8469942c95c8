#include "fight/fighter/RobotSpeedInfo.h"

#include <algorithm>

#include "config/GameVariableAPI.h"
#include "core/CharacterTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

int RobotSpeedInfo::GetSpeedPercentage(eRarity rarity, int rank) const {
    auto found = std::ranges::find(RobotSpeedDataList, rarity, &RaritySpeedData::m_selectedRarity);
    if (found == RobotSpeedDataList.end() || rank < 0) return 0;
    auto& percentages = found->m_rankBasedPercentage;
    return std::size_t(rank) < percentages.size() ? percentages[std::size_t(rank)] : 0;
}

Ptr<RobotSpeedInfo> RobotSpeedInfo::Load() {
    RobotSpeedInfoSO file;
    if (auto read = ReadJson(GameVariableAPI::GetLocalFileData("RobotSpeedData/RobotSpeedInfo.txt"), file); !read)
        Log::Error("Content", "RobotSpeedInfo.txt: {}", read.Error());
    return Make<RobotSpeedInfo>(std::move(file.RobotSpeedData));
}
