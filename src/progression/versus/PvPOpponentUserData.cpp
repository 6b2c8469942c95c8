#include "progression/versus/PvPOpponentUserData.h"

#include "core/TextRecord.h"
#include "engine/base/Text.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_User.h"
#include "online/service/KeptCalls.h"
#include "progression/OpponentData.h"
#include "progression/PlayerProfileData.h"

std::string PvPOpponentUserData::ShownName() const { return MachineSign::Name(m_oppDisplayName, m_bIsBot); }

void PvPOpponentUserData::InitOpponent(const QV_User& user) {
    m_username = user.userName;
    m_oppDisplayName = PlayerNames::GetUserName(user);
    m_bIsBot = user.bIsBot;
    country = ToLower(user.country);
    alliance = user.clanName;
    hasSeasonPass = PlayerProfileData::HasSeasonPass(user.extras);
}

// The sections are separated by "93;": all robots, the defending ones, an empty one, the counters, another empty one,
// and the records of events.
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

// Sends a bot's robots to the service, with the result of a fight that counts nowhere.
void PvPOpponentUserData::TellTeam() const {
    auto opponent = QV_User::Create(m_username, QV_Login_Type::UserName);
    Ptr<QV_Session> session = m_bIsBot && opponent ? QV_Session::Create(*opponent, nullptr, nullptr) : nullptr;
    if (!session) return;
    session->to.customData = PlayerProfileData::Pack(GetTeamDetails());
    session->result = QV_Result_Type::Tie, session->bTempSession = true;
    KeptCalls::Own().Ask(SendSession::Of(*session));
}
