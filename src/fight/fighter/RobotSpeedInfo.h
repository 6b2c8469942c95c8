#pragma once
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

enum class eRarity : int;

// How much sooner robots can act again after a move, in percent from 0 to 100, by rarity and rank.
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
