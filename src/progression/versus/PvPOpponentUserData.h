#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "progression/versus/EventSpecificData.h"
#include "progression/versus/PvPStatsData.h"
#include "progression/versus/VersusRecord.h"
#include "robots/CharacterDataSummary.h"

class CharacterDetails;
class OpponentData;
class QV_User;

// A versus opponent: what the service knows of this player, and the team for the fight.
class PvPOpponentUserData {
public:
    std::string m_username, m_oppDisplayName, country, alliance;
    bool m_bIsBot = false, hasSeasonPass = false;
    int XpLevel = 1;
    std::vector<CharacterDataSummary> m_OpponetUserAllCharacter, m_OpponetUserDefenceCharacter;
    PvPStatsData m_OppPvPStatsData;
    EventSpecificDataHandler m_OppEventSpecificDataHandler;
    std::vector<Ptr<OpponentData>> m_OpponentTeam;
    VersusRecord record;
    std::int64_t respect = 0;  // respect that the opponent has won in this season

    std::string ShownName() const;

    void InitOpponent(const QV_User& user);
    void LoadData(std::string_view summary);
    std::vector<Ptr<CharacterDetails>> GetTeamDetails() const;
    void TellTeam() const;  // tells the service which robots a bot has brought
};
