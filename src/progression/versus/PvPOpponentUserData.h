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

// A player's wins and defeats in one versus mode, or in one event.
struct VersusRecord {
    int best = 0, streak = 0, won = 0, lost = 0;
    FIELDS(best, streak, won, lost)

    void Count(bool isWon);
    std::string Fights() const;  // wins and defeats, as labels show them
    static VersusRecord Of(eVersusMode mode, const PvPStatsData& stats, const EventSpecificDataHandler& events,
                           const EventData* event);
};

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
    VersusRecord record;       // shown to the player
    std::int64_t respect = 0;  // respect won in this season

    std::string ShownName() const;  // the name with a sign for bots

    void InitOpponent(const QV_User& user);
    void LoadData(std::string_view summary);  // `summary`: uploaded by every player's game
    std::vector<Ptr<CharacterDetails>> GetTeamDetails() const;
};
