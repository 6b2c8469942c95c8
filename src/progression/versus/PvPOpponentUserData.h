#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "progression/versus/EventSpecificData.h"
#include "progression/versus/PvPStatsData.h"
#include "robots/CharacterDataSummary.h"

class CharacterDetails;
class OpponentData;
class QV_User;
enum class eVersusMode : int;

// How somebody has fared in one variant of versus, or in one event.
struct VersusRecord {
    int best = 0, streak = 0, won = 0, lost = 0;
    FIELDS(best, streak, won, lost)

    void Count(bool isWon);
    std::string Fights() const;  // won and lost, as labels show them
    static VersusRecord Of(eVersusMode mode, const PvPStatsData& stats, const EventSpecificDataHandler& events,
                           const EventData* event);
};

// Somebody whose team the player meets: what the service tells of him, and the robots that he sends into the ring.
class PvPOpponentUserData {
public:
    std::string m_username, m_oppDisplayName, country, alliance;
    bool m_bIsBot = false, hasSeasonPass = false;
    int XpLevel = 1;
    std::vector<CharacterDataSummary> m_OpponetUserAllCharacter, m_OpponetUserDefenceCharacter;
    PvPStatsData m_OppPvPStatsData;
    EventSpecificDataHandler m_OppEventSpecificDataHandler;
    std::vector<Ptr<OpponentData>> m_OpponentTeam;
    VersusRecord record;       // as it is shown
    std::int64_t respect = 0;  // in this season

    std::string ShownName() const;  // as labels show it

    void InitOpponent(const QV_User& user);
    void LoadData(std::string_view summary);  // that every player's game leaves with the service
    std::vector<Ptr<CharacterDetails>> GetTeamDetails() const;
};
