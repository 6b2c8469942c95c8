#include "progression/UnFinishedFightData.h"

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"

void UnFinishedFightData::AddSquad(SquadInfo robot, eGameMode mode) {
    m_squad.push_back(robot);
    m_gameMode = mode;
    m_relaunchFromForceQuit = true;
}

bool UnFinishedFightData::IsVersus() const { return IsAgainstPlayer(m_gameMode); }

std::vector<Ptr<COwnedCharacter>> UnFinishedFightData::Fighters() const {
    std::vector<Ptr<COwnedCharacter>> fighters;
    const PlayerData* player = PlayerData::Instance;
    for (const SquadInfo& robot : m_squad)
        if (auto owned = player ? player->GetOwnedCharacter(robot.ID, robot.Rarity) : nullptr;
            owned && owned->m_character)
            fighters.push_back(owned);
    return fighters;
}

float UnFinishedFightData::HealthLeft(const CharacterDetails& robot) const {
    return std::min(robot.HealthFactor(m_gameMode), float(GameSwitches::Now().ForceQuitHealthPercentage) / 100);
}

std::string UnFinishedFightData::TextOfHealth(std::string key) const {
    const auto fighters = Fighters();
    float most = 0;
    for (const auto& robot : fighters) most = std::max(most, HealthLeft(*robot->m_character));
    if (fighters.empty() || most >= 1) return "";
    if (fighters.size() > 1) key += "_TEAM";
    return Localize(key, fighters[0]->m_character->GetNameDisplay(), CharacterDetails::WholeHealth(most * 100));
}

void UnFinishedFightData::UpdateCharactersForUnFinishedFights() {
    if (std::string text = TextOfHealth("k_FIGHT_CUT_OFF"); !text.empty()) m_untold = text;
    for (const auto& owned : Fighters())
        owned->m_character->SetHealthFactor(HealthLeft(*owned->m_character), m_gameMode);
    Reset();
}

std::string UnFinishedFightData::Pack() const {
    std::string text = fmt::format("{}|{}", Number(m_gameMode), int(m_relaunchFromForceQuit));
    for (const SquadInfo& robot : m_squad) text += fmt::format("|{},{}", NameOf(robot.ID), NameOf(robot.Rarity));
    if (m_restsSince > 0) text += fmt::format("|@{}", m_restsSince);
    if (m_paidWarEnergy > 0) text += fmt::format("|+{}", m_paidWarEnergy);
    if (m_isBeforeFirstBlow) text += "|~";
    if (!m_untold.empty()) text += "|?" + m_untold;
    return m_eventID.empty() ? text : text + "|" + m_eventID;
}

void UnFinishedFightData::Load(std::string_view text) {
    *this = {};
    std::vector<std::string> fields = Split(text, '|');
    if (fields.size() < 2) return;
    m_gameMode = ParseEnum(fields[0], eGameMode::NONE);
    m_relaunchFromForceQuit = fields[1] == "1";
    for (std::size_t i = 2; i < fields.size(); ++i) {
        std::vector<std::string> robot = Split(fields[i], ',');
        if (fields[i].starts_with('?')) m_untold = fields[i].substr(1);
        else if (robot.size() == 2)
            m_squad.emplace_back(ParseEnum(robot[0], eCharacterNames::None), ParseEnum(robot[1], eRarity::NONE));
        else if (fields[i].starts_with('@')) m_restsSince = ParseLong(fields[i].substr(1));
        else if (fields[i].starts_with('+')) m_paidWarEnergy = ParseInt(fields[i].substr(1));
        else if (fields[i] == "~") m_isBeforeFirstBlow = true;
        else m_eventID = fields[i];
    }
}
