#pragma once
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

enum class eRarity : int;

// How soon robots can act again after a move, by rarity and rank: from 0 percent
// (`AnimationInfo::animOverFrame_normal`) to 100 (`animOverFrame_fast`).
class RobotSpeedInfo {
public:
    struct RaritySpeedData {
        eRarity m_selectedRarity{};
        std::vector<int> m_rankBasedPercentage;
        FIELDS(m_selectedRarity, m_rankBasedPercentage)
    };

    std::vector<RaritySpeedData> RobotSpeedDataList;
    FIELDS(RobotSpeedDataList)

    int GetSpeedPercentage(eRarity rarity, int rank) const;  // 0 if the table has no entry
    static Ptr<RobotSpeedInfo> Load();                       // never null
};

struct RobotSpeedInfoSO {
    RobotSpeedInfo RobotSpeedData;
    FIELDS(RobotSpeedData)
};
