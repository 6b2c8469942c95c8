#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "robots/CharacterDataSummary.h"

class DefendingCharacterData : public CharacterDataSummary {
public:
    using CharacterDataSummary::CharacterDataSummary;
    int m_NodeID = -1;  // below 0: in reserve
    FIELDS_SOME_OF(CharacterDataSummary, m_NodeID, m_classBonusMultiplier)
};

struct ActiveMemberInfo {
    std::string UserName;
    std::vector<CharacterDataSummary> m_ListOfAttackingCharaters;
    std::vector<DefendingCharacterData> m_ListOfDefendingCharacters;
    int KitsUsed = 0;  // repair kits that the member has used for the attacking robots
    FIELDS(UserName, m_ListOfAttackingCharaters, m_ListOfDefendingCharacters, KitsUsed)
};

// A place on a map of a war, after the attacks so far.
struct WarPlace {
    std::string CapturedBy;  // a member's user name; empty: not taken
    int Attempts = 0;        // number of fights for this place so far
    int Health = -1;         // health of the robot there; -1: undamaged
    FIELDS(CapturedBy, Attempts, Health)

    bool IsTaken() const { return !CapturedBy.empty(); }
    void Merge(const WarPlace& other);  // combines what two members know: progress only grows
};

struct WarMemberScore {
    std::string userName;
    int points = 0, places = 0;  // `places`: number of the rival's places that the member has taken
};

struct WarFighter {
    std::string UserName;
    std::int64_t Until = 0;  // latest end of the fight
    FIELDS(UserName, Until)
};

// The result of a war or a duel between two alliances. Text keys contain these names.
ENUM(eWarResult, LOST, DRAWN, WON)
inline eWarResult WarResultOf(int points, int rivalPoints) {
    return points > rivalPoints ? eWarResult::WON : points < rivalPoints ? eWarResult::LOST : eWarResult::DRAWN;
}

struct PastWar {
    std::string LeagueID, RivalName, RivalTag;
    std::int64_t Time = 0;  // when the war or duel ended
    int Points = 0, RivalPoints = 0;
    double WarRating = 0;                  // war rating of the alliance before the war
    OrderedMap<std::string, int> Members;  // points of each member, the best first
    bool IsDuel = false;
    eWarResult Result() const { return WarResultOf(Points, RivalPoints); }
    FIELDS(LeagueID, RivalName, RivalTag, Time, Points, RivalPoints, WarRating, Members, IsDuel)
};
constexpr const char* PastDuelsKey = "|<DUEL>|-History";  // key of a list that the service keeps, the latest duel first

constexpr const char* PersistantDataKey = "|<WAR>|-Data";
struct WarPersistentData {
    static constexpr int Kept = 10;  // older wars are forgotten
    double LastCompletedRating = 0;  // the alliance's war rating after its latest war
    std::vector<PastWar> History;    // the newest first

    double Rating() const { return LastCompletedRating > 0 ? LastCompletedRating : 1000; }
    bool Has(const std::string& league) const;  // the result of that war is known
    FIELDS(LastCompletedRating, History)
};

struct RivalInfo {
    std::string EventID, ClanID, ClanName, ClanTag, ClanOwner, ClanData;  // ClanData has the alliance's icon
    double WarRating = 0;
    std::vector<ActiveMemberInfo> m_ActiveMemberInfoList;  // has the defenders that the player's alliance meets
    std::vector<WarPlace> Places;  // the map of the player's alliance, after the rival's attacks
    FIELDS(CALLED(leagueId) EventID, CALLED(clanId) ClanID, CALLED(clanName) ClanName, CALLED(clanTag) ClanTag,
           CALLED(clanOwner) ClanOwner, CALLED(clanData) ClanData, CALLED(warRating) WarRating,
           CALLED(members) m_ActiveMemberInfoList, CALLED(places) Places)

    bool IsValid() const { return !EventID.empty() && !ClanID.empty(); }
};
