#pragma once
#include <vector>

#include "robots/SynergyConfig.h"

enum class eSynergyID : int;

class SynergyCollection {
public:
    static constexpr const char* AssetPath = "08_CharacterDataAssets/CharacterSynergies/SynergyCollection";

    static SynergyCollection& Instance();
    void Initlialize();
    Ptr<SynergyData> GetSynergy(eSynergyID id, bool copy = false) const;  // null if unknown
    static int GetSynergyOrder(eSynergyID id);
    static bool IsThisCharacterClassSpecificSynergy(eSynergyID id);

    std::vector<Ptr<SynergyData>> m_SynergyList;
    FIELDS(m_SynergyList)
};
