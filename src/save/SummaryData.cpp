#include "save/SummaryData.h"

#include "engine/base/Text.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/PlayerProgressionData.h"
#include "progression/versus/PvPProgressionData.h"
#include "robots/CharacterDataSummary.h"

static std::string SummaryOf(const CharacterDetails& robot, float bonus = 0) {
    CharacterDataSummary summary(robot);
    summary.m_classBonusMultiplier = bonus;
    return summary.Pack();
}

std::string SummaryData::PackPlayerData() {
    const PlayerData* player = PlayerData::Instance;
    if (!player) return {};
    std::vector<std::string> robots, defenders;
    for (const auto& [key, owned] : player->m_ownedCharacters) robots.push_back(SummaryOf(*owned->m_character));
    for (const CharacterSlot& place : player->RivalDefenseTeam().m_characterSlots)
        if (Ptr<CharacterDetails> robot = place.GetCharacter())
            defenders.push_back(SummaryOf(*robot, place.ClassBonus()));
    const PlayerProgressionData* progress = PlayerProgressionData::Instance;
    std::string versus, eventRecords;
    if (progress) {
        versus = progress->m_PvPProgressionData->m_PvPStatsData.Pack();
        eventRecords = progress->m_PvPProgressionData->m_EventSpecificDataHandler.Pack();
    }
    return engine::Join({engine::Join(robots, "92;"), engine::Join(defenders, "92;"), "", versus, "", eventRecords},
                        "93;");
}
