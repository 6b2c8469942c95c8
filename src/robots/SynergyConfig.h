#pragma once
#include <vector>

#include "engine/base/Fields.h"

class CharacterDefinition;
enum class eCharStatTypeID : int;
enum class eCharacterColors : int;
enum class eCharacterNames : int;
enum class eGameMode : int;
enum class eShowType : int;
enum class eSynergyID : int;

struct SynergyData {
    SynergyData();

    eSynergyID m_eSynergyID;
    eCharStatTypeID m_eStatType;
    eShowType m_eReqShowType;
    eCharacterColors m_eReqClassType{};
    eGameMode m_eReqGameMode{};
    std::vector<eCharacterNames> m_eAffectedCharacters;  // empty: all robots
    float m_fStatBoost = 0, m_fStatBoostMax = 0;         // percent, for robots with one star and with five
    float m_fRatingBoost = 0, m_fRatingBoostMax = 0;
    FIELDS(m_eSynergyID, m_eStatType, m_eReqShowType, m_eReqClassType, m_eReqGameMode, m_eAffectedCharacters,
           m_fStatBoost, m_fStatBoostMax, m_fRatingBoost, m_fRatingBoostMax)
};

struct SynergyRequirements {
    std::vector<eCharacterNames> m_eEnablingCharName;
    FIELDS(m_eEnablingCharName)
};

// A synergy of one robot, and the teammates that enable it.
struct SynergyConfig {
    SynergyConfig();

    eSynergyID m_eSynergyID;
    SynergyRequirements m_Requirements;
    Ptr<SynergyData> m_SynergyData;
    FIELDS(m_eSynergyID, m_Requirements, m_SynergyData)

    bool Valid(eGameMode mode) const;  // MAX: any mode
    bool Valid(const CharacterDefinition& receiver) const;
};
