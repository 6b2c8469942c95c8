#include "progression/OpponentData.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "config/GameVariables.h"
#include "core/GameTypes.h"
#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Random.h"
#include "progression/MapPosition.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDataSummary.h"

namespace {

const CharMasterCollection& Robots() { return CharMasterCollection::Instance(); }

bool IsRarity(eRarity rarity) { return rarity >= eRarity::STAR_1 && rarity < eRarity::MAX; }

// Another player's game may claim any bonus and overdrive. The two could cancel out in the rating that the player sees,
// but not in the health. So both are limited to what the game can reach.
float PossibleBonus(float told) {
    constexpr float Least = -0.5f;  // bots' robots may be weaker than others of their rank and level
    constexpr float Most = 1;       // more than the class of a place and all synergies add together
    return std::min(Most, std::max(Least, told));
}
int PossibleOverDrive(int told) { return std::clamp(told, 0, GameVariables::Instance().CharData.MAX_OVERDRIVE_COUNT); }

}  // namespace

OpponentData::OpponentData() : m_eName(eCharacterNames::None) {}

OpponentData::OpponentData(const CharacterDataSummary& summary, bool canEstimateRankAndLevel, eAiBalanceInfo ai,
                           int difficulty)
    : m_eName(summary.m_eName),
      m_eRarityType(summary.m_eRarityType),
      m_rank(summary.m_rank),
      m_level(summary.m_level),
      m_aiBehaviour(ai),
      m_aiDifficulty(difficulty),
      m_statMultiplier(summary.m_statsMultiplier + PossibleBonus(summary.m_classBonusMultiplier)),
      m_OverDrivelevel(PossibleOverDrive(summary.m_OverDriveLevel)),
      m_characterDetails(Robots().GetCharacter(m_eName, m_eRarityType, true)),
      m_scaledStatMultiplier(m_statMultiplier) {
    CharacterDetails& robot = *m_characterDetails;
    if (IsAgainstPlayer(MapPosition::Mode()) && !canEstimateRankAndLevel)
        robot.InitCharacterDetailsForExactRankAndLevel(m_rank, m_level, m_statMultiplier, m_OverDrivelevel);
    else robot.InitCharacterDetailsForRankAndLevel(m_rank, m_level, m_statMultiplier, m_OverDrivelevel);
    robot.SetCurrentHealth(std::trunc(robot.m_Health));
    robot.m_eAppliedOutFit = summary.m_eOutFit;
}

void OpponentData::Replace(eCharacterNames id, eRarity rarity) {
    m_eName = id, m_eRarityType = rarity;
    m_rank = m_level = 0;
    m_statMultiplier = m_scaledStatMultiplier = 1;
    m_characterDetails.Reset();
    InitDetails();
}

void OpponentData::MatchRating(float rating) {
    if (auto robot = Robots().GetCharacter(m_eName, m_eRarityType))
        std::tie(m_rank, m_level) = robot->NearestTo(rating);
    m_statMultiplier = m_scaledStatMultiplier = 1;
    m_characterDetails.Reset();
    InitDetails();
}

Ptr<CharacterDetails> OpponentData::MakeDetails() const {
    auto robot = Robots().GetCharacter(m_eName, m_eRarityType, true);
    robot->InitCharacterDetailsForRankAndLevel(m_rank, m_level, m_statMultiplier, m_OverDrivelevel);
    return robot;
}

void OpponentData::InitDetails() {
    if (!m_characterDetails) m_characterDetails = Robots().GetCharacter(m_eName, m_eRarityType, true);
    CharacterDetails& robot = *m_characterDetails;
    if (m_overrideType > eOpponentOverride::NONE)
        robot.InitCharacterDetailsForRankAndLevel(
            m_rank, m_level, m_overridenHealth * CharacterDetails::StatFactor(m_scaledStatMultiplier),
            m_overridenDamage, m_overrideType, m_scaledStatMultiplier);
    else robot.InitCharacterDetailsForRankAndLevel(m_rank, m_level, m_scaledStatMultiplier, m_OverDrivelevel);
    m_health = int(std::ceil(robot.m_Health));  // rounded up, so that full health doesn't look damaged
    robot.SetCurrentHealth(float(m_health));
}

std::string OpponentData::Pack() const { return TextRecord::Pack(*this, "6;"); }
void OpponentData::Saved(TextRecord::Fields& text) {
    text(m_eName, m_eRarityType, m_rank, m_level, m_health, m_aiBehaviour, m_aiDifficulty, m_statMultiplier,
         m_bRandomForEvents, m_overridenHealth, m_overridenDamage, m_OverDrivelevel, m_overrideType, m_aiDifficultyArc);
}
void OpponentData::Load(std::string_view data) {
    TextRecord::Load(data, *this, "6;");
    if (!IsRarity(m_eRarityType)) m_eRarityType = eRarity::STAR_1;
    m_aiDifficulty = std::max(0, m_aiDifficulty);
    m_scaledStatMultiplier = m_statMultiplier;
}

std::string OpponentData::Pack_ExtendedStory() const { return fmt::format("{}6;", m_aiDifficulty); }
void OpponentData::Load_ExtendedStory(std::string_view data) {
    m_aiDifficulty = std::max(0, ParseInt(data.substr(0, data.find("6;")), m_aiDifficulty));
}

OpponentSaveData::OpponentSaveData(const OpponentData& opponent, int health) {
    SetOpponent(opponent);
    m_health = health;
}

void OpponentSaveData::SetOpponent(const OpponentData& opponent) {
    m_charIndex = opponent.m_eName;
    m_rarity = opponent.m_eRarityType;
    m_health = opponent.m_health;
    m_statMultiplier = m_scaledStatMultiplier = opponent.m_statMultiplier;
    m_rank = opponent.m_rank, m_level = opponent.m_level;
    m_OverDrivelevel = opponent.m_OverDrivelevel;
    m_OverrideType = opponent.m_overrideType;
}

std::string OpponentSaveData::Pack() const { return TextRecord::Pack(*this, "6;"); }

void OpponentSaveData::Load(std::string_view data) {
    if (data.empty()) return;
    TextRecord::Load(data, *this, "6;");
    m_scaledStatMultiplier = m_statMultiplier;
    if (!IsRarity(m_rarity)) m_rarity = eRarity::STAR_1;
    if (!IsDefined(m_charIndex))
        if (auto robot = Robots().GetRandomCharacterByRarity(m_rarity)) m_charIndex = robot->m_eNames;
}

Ptr<OpponentData> OpponentDataGenerator::GetOpponentData(int fightId, eDifficulty difficulty) {
    std::vector<eCharacterNames> names;
    for (const auto& robot : Robots().m_CharCollection)
        if (robot->m_characterRarity == eRarity::STAR_1 && robot->m_eNames != eCharacterNames::Platzhalter)
            names.push_back(robot->m_eNames);
    // Takes this robot if the catalogue has none with one star.
    if (names.empty()) names.push_back(eCharacterNames::UNIT_K7R);
    auto opponent = Make<OpponentData>();
    opponent->Replace(names.at(std::size_t(fightId) % names.size()), eRarity::STAR_1);
    const auto& rows = GameVariables::Instance().StoryModeConfig.EpisodeConfig.DifficultyConfig;
    bool isKnown = difficulty == eDifficulty::MEDIUM || difficulty == eDifficulty::HARD;
    if (const auto row = isKnown ? std::size_t(Number(difficulty)) : 0; row < rows.size())
        opponent->m_aiDifficulty = int(Random::Game.Range(rows[row].DiffMinMultiplier, rows[row].DiffMaxMultiplier));
    opponent->m_aiBehaviour = GetBehaviour();
    return opponent;
}

eAiBalanceInfo OpponentDataGenerator::GetBehaviour() {
    float draw = Random::Game.Range(0.0f, 100.0f);
    return draw < 33 ? eAiBalanceInfo::B1_Normal : draw < 66 ? eAiBalanceInfo::B2_Aggro : eAiBalanceInfo::B3_Defensive;
}
