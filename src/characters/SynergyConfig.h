#pragma once
#include <vector>

#include "app/GameTypes.h"
#include "characters/CharacterTypes.h"
#include "engine/base/Fields.h"

class CharacterDetails;

// What a synergy gives, and to whom.
struct SynergyData {
    eSynergyID m_eSynergyID = eSynergyID::None;
    eCharStatTypeID m_eStatType = eCharStatTypeID::None;
    eShowType m_eReqShowType = eShowType::NONE;
    eCharacterColors m_eReqClassType = eCharacterColors::TRANSPERENT;
    eGameMode m_eReqGameMode = eGameMode::NONE;
    std::vector<eCharacterNames> m_eAffectedCharacters;  // empty: all
    float m_fStatBoost = 0, m_fStatBoostMax = 0;         // percent, at the lowest and at the highest rarity
    float m_fRatingBoost = 0, m_fRatingBoostMax = 0;
    FIELDS(m_eSynergyID, m_eStatType, m_eReqShowType, m_eReqClassType, m_eReqGameMode, m_eAffectedCharacters,
           m_fStatBoost, m_fStatBoostMax, m_fRatingBoost, m_fRatingBoostMax)
};

struct SynergyRequirements {
    std::vector<eCharacterNames> m_eEnablingCharName;
    FIELDS(m_eEnablingCharName)
};

// One synergy of one robot: the teammates that enable it, and how many of them stand in the team now.
struct SynergyConfig {
    eSynergyID m_eSynergyID = eSynergyID::None;
    SynergyRequirements m_Requirements;
    Ptr<SynergyData> m_SynergyData;  // the catalogue's
    int m_ActiveCount = 0;
    FIELDS(m_eSynergyID, m_Requirements, m_SynergyData, m_ActiveCount)

    bool Valid(eGameMode mode) const;                    // MAX: in any mode
    bool Valid(const CharacterDetails& receiver) const;  // this robot profits from it
};
