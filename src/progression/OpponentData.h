#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/ProgressionTypes.h"
#include "core/Saved.h"
#include "engine/base/Fields.h"

class CharacterDataSummary;
class CharacterDetails;
class TemplateOpponent;
enum class eAiBalanceInfo : int;
enum class eCharacterNames : int;
enum class eDifficulty : int;
enum class eOpponentOverride : int;
enum class eRarity : int;

class OpponentData {
public:
    OpponentData();
    OpponentData(const CharacterDataSummary& summary, bool canEstimateRankAndLevel, eAiBalanceInfo ai, int difficulty);

    eCharacterNames m_eName;
    eRarity m_eRarityType{};
    int m_rank = 0, m_level = 0;
    int m_health = 0;
    eAiBalanceInfo m_aiBehaviour{};
    int m_aiDifficulty = 0;
    float m_statMultiplier = 1;
    eAIDifficultyArc m_aiDifficultyArc = eAIDifficultyArc::Classic;
    float m_overridenHealth = 0, m_overridenDamage = 0;
    eOpponentOverride m_overrideType{};
    int m_OverDrivelevel = 0;
    bool m_bRandomForEvents = false;
    FIELDS_SOME(m_eName, m_eRarityType, m_rank, m_level, m_health, m_aiBehaviour, m_aiDifficulty, m_statMultiplier,
                m_aiDifficultyArc, m_overridenHealth, m_overridenDamage, m_overrideType, m_OverDrivelevel,
                m_bRandomForEvents)

    Ptr<CharacterDetails> m_characterDetails;
    float m_scaledStatMultiplier = 1;

    // Puts another robot in this one's place, at the lowest rank and level.
    void Replace(eCharacterNames id, eRarity rarity);
    void MatchRating(float rating);  // sets the rank and level that come nearest to this rating
    void InitDetails();
    // Makes a new robot from this data. Leaves out the factor by which a map's opponents grow with the player.
    Ptr<CharacterDetails> MakeDetails() const;

    std::string Pack() const;
    void Load(std::string_view data);
    void Saved(TextRecord::Fields& text);
    std::string Pack_ExtendedStory() const;  // the text has only the AI's difficulty
    void Load_ExtendedStory(std::string_view data);
};

class OpponentSaveData {
public:
    OpponentSaveData() = default;
    OpponentSaveData(const OpponentData& opponent, int health);

    eCharacterNames m_charIndex{};
    eRarity m_rarity{};
    int m_health = 0;
    float m_statMultiplier = 1, m_scaledStatMultiplier = 1;
    int m_rank = 0, m_level = 0, m_OverDrivelevel = 0;
    eOpponentOverride m_OverrideType{};

    void SetOpponent(const OpponentData& opponent);
    FIELDS_SOME(m_charIndex, m_rarity, m_health, m_statMultiplier, m_rank, m_level, m_OverDrivelevel, m_OverrideType)
    std::string Pack() const;
    void Load(std::string_view data);
};

class OpponentDataGenerator {
public:
    // Makes an opponent with one star, at the lowest rank and level.
    static Ptr<OpponentData> GetOpponentData(int fightId, eDifficulty difficulty);
    static Ptr<OpponentData> ClosestTo(float rating, const TemplateOpponent& wanted, eRarity baseRarity,
                                       eRarity maxRarity, bool isTitleFight,
                                       const std::vector<eCharacterNames>& exclude, bool maleOnly);
    static eAiBalanceInfo GetBehaviour();
};
