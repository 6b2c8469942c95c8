#include "robots/CharacterDataSummary.h"

#include "engine/base/Text.h"
#include "robots/CharacterDetails.h"
#include "robots/OutfitIds.h"

CharacterDataSummary::CharacterDataSummary(eCharacterNames name, eRarity rarity, int rank, int level, float rating,
                                           float classBonusMultiplier, float statsMultiplier, int overDriveLevel)
    : m_eName(name),
      m_eRarityType(rarity),
      m_rank(rank),
      m_level(level),
      m_rating(rating),
      m_statsMultiplier(statsMultiplier),
      m_classBonusMultiplier(classBonusMultiplier),
      m_OverDriveLevel(overDriveLevel) {}

CharacterDataSummary::CharacterDataSummary(const CharacterDetails& robot)
    : CharacterDataSummary(robot.m_eNames, robot.m_characterRarity, robot.m_currentRank, robot.m_currentLevel,
                           robot.m_CharRating, 0, robot.m_statMultiplier, robot.m_OverDriveLevel) {
    m_eOutFit = robot.m_eAppliedOutFit;
}

std::string CharacterDataSummary::Pack() const {
    return fmt::format("{}91;{}91;{}91;{}91;{}91;{}91;{}91;{}91;", Number(m_eName), Number(m_eRarityType), m_rank,
                       m_level, NumberText(m_rating), NumberText(m_classBonusMultiplier), m_OverDriveLevel,
                       Number(m_eOutFit));
}

void CharacterDataSummary::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, "91;");
    if (fields.size() < 7) return;
    m_eName = ParseEnum(fields[0], m_eName);
    m_eRarityType = ParseEnum(fields[1], m_eRarityType);
    m_rank = ParseInt(fields[2]);
    m_level = ParseInt(fields[3]);
    m_rating = ParseFloat(fields[4]);
    m_classBonusMultiplier = ParseFloat(fields[5]);
    m_OverDriveLevel = ParseInt(fields[6]);
    if (fields.size() > 7) m_eOutFit = ParseEnum(fields[7], eCharOutFitIDs::None);
}
