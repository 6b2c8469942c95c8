#pragma once
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

enum class eRarity : int;

// How much sooner robots act again after a move, by rarity and rank: from 0 to 100 percent.
class RobotSpeedInfo {
public:
    struct RaritySpeedData {
        eRarity m_selectedRarity{};
        std::vector<int> m_rankBasedPercentage;
        FIELDS(m_selectedRarity, m_rankBasedPercentage)
    };

    std::vector<RaritySpeedData> RobotSpeedDataList;
    FIELDS(RobotSpeedDataList)

    int GetSpeedPercentage(eRarity rarity, int rank) const;  // 0 where the table has nothing
    static Ptr<RobotSpeedInfo> Load();                       // never empty
};

struct RobotSpeedInfoSO {
    RobotSpeedInfo RobotSpeedData;
    FIELDS(RobotSpeedData)
};
