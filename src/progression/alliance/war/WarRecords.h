#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "robots/CharacterDataSummary.h"

// What the members of an alliance at war share. Each record stands as JSON in the alliance's saved data.

// A robot that stands on guard, and where on the alliance's map.
class DefendingCharacterData : public CharacterDataSummary {
public:
    using CharacterDataSummary::CharacterDataSummary;
    int m_NodeID = -1;  // below 0: in reserve
    FIELDS_SOME_OF(CharacterDataSummary, m_NodeID, m_classBonusMultiplier)
};

// What one member brings to a war.
struct ActiveMemberInfo {
    std::string UserName;
    std::vector<CharacterDataSummary> m_ListOfAttackingCharaters;
    std::vector<DefendingCharacterData> m_ListOfDefendingCharacters;
    int KitsUsed = 0;  // on the robots that attack
    FIELDS(UserName, m_ListOfAttackingCharaters, m_ListOfDefendingCharacters, KitsUsed)
};

// A place of the other alliance, as this one's attacks have left it.
struct WarPlace {
    std::string CapturedBy;  // a member's user name; empty: it holds out
    int Attempts = 0;        // fights for it so far
    int Health = -1;         // of its robot; -1: nobody has hurt it yet
    FIELDS(CapturedBy, Attempts, Health)

    bool IsTaken() const { return !CapturedBy.empty(); }
    void Merge(const WarPlace& other);  // what either knows: progress only grows
};

// Who fights for a place of the other alliance at this moment.
struct WarFighter {
    std::string UserName;
    std::int64_t Until = 0;  // by then he has told how it ended, or is gone
    FIELDS(UserName, Until)
};

// How a war or a duel of two alliances ends. Texts are named like this.
ENUM(eWarResult, LOST, DRAWN, WON)
inline eWarResult WarResultOf(int points, int rivalPoints) {
    return points > rivalPoints ? eWarResult::WON : points < rivalPoints ? eWarResult::LOST : eWarResult::DRAWN;
}

// An alliance's war that is over, or a duel.
struct PastWar {
    std::string LeagueID, RivalName, RivalTag;
    std::int64_t Time = 0;  // when it ended
    int Points = 0, RivalPoints = 0;
    double WarRating = 0;                  // of the alliance before it
    OrderedMap<std::string, int> Members;  // what each brought, the best first
    bool IsDuel = false;
    eWarResult Result() const { return WarResultOf(Points, RivalPoints); }
    FIELDS(LeagueID, RivalName, RivalTag, Time, Points, RivalPoints, WarRating, Members, IsDuel)
};
constexpr const char* PastDuelsKey = "|<DUEL>|-History";  // a list of them that the service keeps, the newest first

// What stays from war to war.
constexpr const char* PersistantDataKey = "|<WAR>|-Data";
struct WarPersistentData {
    double LastCompletedRating = 0;  // the alliance's rating after its last war
    std::vector<PastWar> History;    // the newest first
    FIELDS(LastCompletedRating, History)
};

// The other alliance of a war.
struct RivalInfo {
    std::string EventID, ClanID, ClanName, ClanTag, ClanOwner, ClanData;  // the last holds its badge
    double WarRating = 0;
    // --- from the battle on
    std::vector<ActiveMemberInfo> m_ActiveMemberInfoList;  // whom our members meet there
    std::vector<WarPlace> Places;                          // of our map, as the rival's attacks have left them
    FIELDS(EventID, ClanID, ClanName, ClanTag, ClanOwner, ClanData, WarRating, m_ActiveMemberInfoList, Places)

    bool IsValid() const { return !EventID.empty() && !ClanID.empty(); }
};
