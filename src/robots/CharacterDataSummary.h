#pragma once
#include <string>
#include <string_view>

#include "core/CharacterTypes.h"
#include "core/Saved.h"
#include "engine/base/Fields.h"
#include "robots/OutfitIds.h"

class CharacterDetails;

class CharacterDataSummary {
public:
    CharacterDataSummary() = default;
    CharacterDataSummary(eCharacterNames name, eRarity rarity, int rank, int level, float rating,
                         float classBonusMultiplier, float statsMultiplier = 1, int overDriveLevel = 0);
    explicit CharacterDataSummary(const CharacterDetails& robot);
    virtual ~CharacterDataSummary() = default;

    eCharacterNames m_eName = eCharacterNames::None;
    eRarity m_eRarityType = eRarity::NONE;
    int m_rank = 0, m_level = 0;
    float m_rating = 0;
    float m_statsMultiplier = 1;  // not saved
    float m_classBonusMultiplier = 0;
    int m_OverDriveLevel = 0;
    eCharOutFitIDs m_eOutFit{};
    FIELDS_SOME(m_eName, m_eRarityType, m_rank, m_level, m_rating, m_OverDriveLevel, m_eOutFit)

    std::string Pack() const;  // each field with "91;" after it
    void Load(std::string_view text);
    void Saved(TextRecord::Fields& text);
};
