#pragma once
#include <vector>

#include "player/items/Reward.h"

class EventData;
enum class eVersusMode : int;

ENUM(ePVPRewardsType, PVP_1v1_Rewards, PVP_Tag_Rewards)

// What a won versus fight gives.
class PvPRewardData {
public:
    ePVPRewardsType m_ePVPRewardsType = ePVPRewardsType::PVP_1v1_Rewards;
    RewardList m_RewardList;
    FIELDS(m_ePVPRewardsType, m_RewardList)

    static Reward Draw(eVersusMode mode);  // all of it certain
};

// What the way through a rival's line gives.
class PvPRivalsRewardData {
public:
    enum Part { Fight, Run };                    // each fight, and all of them
    std::vector<RewardList> m_ListOfRewardList;  // one for each part
    FIELDS(m_ListOfRewardList)

    static Reward Draw(Part part);  // all of it certain
};

// Respect, the points of versus.
namespace VersusRespect {

int OfSingle(float own, float opponent);  // more for a stronger opponent
int OfRival(float own, float opponent);   // the mean of both sides
// More for a stronger squad, a longer streak, and a boost of so many percent.
int OfTag(const Ptr<EventData>& event, float squad, int winStreak, int isDeathSquad, float boost);

}  // namespace VersusRespect
