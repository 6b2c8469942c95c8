#include "progression/versus/PvPOpponentUserData.h"

#include "core/TextRecord.h"
#include "engine/base/Text.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_User.h"
#include "online/service/KeptCalls.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "progression/OpponentData.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharMasterCollection.h"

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
    // The other player's game may send more robots than exist, or than the line has places.
    const std::size_t kinds = CharMasterCollection::Instance().m_CharCollection.size(),
                      places = PlayerData::Instance->RivalDefenseTeam().m_characterSlots.size();
    auto read = [](std::string_view text, std::vector<CharacterDataSummary>& robots, std::size_t most) {
        TextRecord::ForEachPiece(text, "92;", [&](std::string_view piece) {
            if (!piece.empty() && robots.size() < most) robots.emplace_back().Load(piece);
        });
    };
    read(sections[0], m_OpponetUserAllCharacter, kinds);
    read(sections[1], m_OpponetUserDefenceCharacter, places);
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
