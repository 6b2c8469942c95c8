#include "robots/CharacterDataSummary.h"

#include "core/TextRecord.h"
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

std::string CharacterDataSummary::Pack() const { return TextRecord::Pack(*this, "91;"); }
void CharacterDataSummary::Load(std::string_view text) { TextRecord::Load(text, *this, "91;"); }
void CharacterDataSummary::Saved(TextRecord::Fields& text) {
    text(m_eName, m_eRarityType, m_rank, m_level, m_rating, m_classBonusMultiplier, m_OverDriveLevel, m_eOutFit);
}
