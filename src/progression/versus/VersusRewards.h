#pragma once
#include <vector>

#include "player/items/Reward.h"

class EventData;
enum class eVersusMode : int;

ENUM(ePVPRewardsType, PVP_1v1_Rewards, PVP_Tag_Rewards)

class PvPRewardData {
public:
    ePVPRewardsType m_ePVPRewardsType = ePVPRewardsType::PVP_1v1_Rewards;
    RewardList m_RewardList;
    FIELDS(m_ePVPRewardsType, m_RewardList)

    static Reward Draw(eVersusMode mode);
};

class PvPRivalsRewardData {
public:
    enum Part { Fight, Run };  // a reward for each fight, and one for the whole run against a rival
    std::vector<RewardList> m_ListOfRewardList;
    FIELDS(m_ListOfRewardList)

    static Reward Draw(Part part);
};

// "Respect" is the name of the points that players win in versus fights.
namespace VersusRespect {

int OfSingle(float own, float opponent);  // respect for a single fight; more for a stronger opponent
int OfRival(float own, float opponent);   // respect for a run against a rival, by the average ratings of both teams
// Respect for a win in a tag event: more for a stronger squad and a longer streak. `boost` is in percent.
int OfTag(const Ptr<EventData>& event, float squad, int winStreak, int isDeathSquad, float boost);

}  // namespace VersusRespect
