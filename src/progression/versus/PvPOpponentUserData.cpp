#include "progression/versus/PvPOpponentUserData.h"

#include <algorithm>

#include "core/TextRecord.h"
#include "core/VersusMode.h"
#include "engine/base/Text.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_User.h"
#include "progression/OpponentData.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventData.h"

VersusRecord VersusRecord::Of(eVersusMode mode, const PvPStatsData& stats, const EventSpecificDataHandler& events,
                              const EventData* event) {
    if (mode == eVersusMode::RIVALS)
        return {stats.HighestWinsteak_Rivals, stats.Winstreak_Rivals, stats.WinCount_Rivals, stats.LoseCount_Rivals};
    if (mode == eVersusMode::SINGLE)
        return {stats.HighestWinstreak_1v1, stats.Winstreak_1v1, stats.WinCount_1v1, stats.LoseCount_1v1};
    auto kept = event ? events.GetEventSpecificData(event->LeagueID()) : nullptr;
    if (!kept) return {};
    return {kept->m_BestWinSteak, kept->m_Winsteak, kept->m_WinCount, kept->m_LoseCount};
}

void VersusRecord::Count(bool isWon) {
    ++(isWon ? won : lost);
    streak = isWon ? streak + 1 : 0;
    best = std::max(best, streak);
}

std::string VersusRecord::Fights() const { return FormatText("[00FF00]{0:n0}[-] - [FF0000]{1:n0}", won, lost); }

std::string PvPOpponentUserData::ShownName() const { return MachineSign::Name(m_oppDisplayName, m_bIsBot); }

void PvPOpponentUserData::InitOpponent(const QV_User& user) {
    m_username = user.userName;
    m_oppDisplayName = PlayerNames::GetUserName(user);  // the name that leaderboards show, for guests too
    m_bIsBot = user.bIsBot;
    country = ToLower(user.country);
    alliance = user.clanName;
    hasSeasonPass = PlayerProfileData::HasSeasonPass(user.extras);
}

// The sections are separated by "93;": all robots, the defending ones, an empty one, the counters, another empty one,
// and the records of events. Older versions wrote the wallet into the first empty one.
void PvPOpponentUserData::LoadData(std::string_view summary) {
    std::vector<std::string> sections = Split(summary, "93;");
    sections.resize(6);
    auto read = [](std::string_view text, std::vector<CharacterDataSummary>& robots) {
        TextRecord::ForEachPiece(text, "92;", [&](std::string_view piece) {
            if (!piece.empty()) robots.emplace_back().Load(piece);
        });
    };
    read(sections[0], m_OpponetUserAllCharacter);
    read(sections[1], m_OpponetUserDefenceCharacter);
    m_OppPvPStatsData.Load(sections[3]);
    m_OppEventSpecificDataHandler.Load(sections[5]);
}

std::vector<Ptr<CharacterDetails>> PvPOpponentUserData::GetTeamDetails() const {
    std::vector<Ptr<CharacterDetails>> robots;
    for (const auto& opponent : m_OpponentTeam) robots.push_back(opponent->m_characterDetails);
    return robots;
}
