#include "robots/SynergyCollection.h"

#include "config/KeptFile.h"
#include "config/iCDNZuvioJSON.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "core/ShowTypes.h"
#include "core/SynergyTypes.h"
#include "robots/CharacterDefinition.h"

SynergyData::SynergyData()
    : m_eSynergyID(eSynergyID::None), m_eStatType(eCharStatTypeID::None), m_eReqShowType(eShowType::NONE) {}

SynergyConfig::SynergyConfig() : m_eSynergyID(eSynergyID::None) {}

SynergyCollection& SynergyCollection::Instance() {
    static SynergyCollection collection;
    static KeptFile kept;
    if (kept.IsOld()) collection.Initlialize();
    return collection;
}

void SynergyCollection::Initlialize() {
    const std::string path = "SynergyFiles/SynergyCollection.txt";
    m_SynergyList.clear();
    iCDNZuvioJSON::ReadInto(path, *this, AssetPath);
}

Ptr<SynergyData> SynergyCollection::GetSynergy(eSynergyID id, bool copy) const {
    if (id == eSynergyID::None) return {};
    for (const Ptr<SynergyData>& synergy : m_SynergyList)
        if (synergy->m_eSynergyID == id) return copy ? Clone(synergy) : synergy;
    return {};
}

int SynergyCollection::GetSynergyOrder(eSynergyID id) { return id == eSynergyID::PastPartner ? 10 : Number(id); }

bool SynergyCollection::IsThisCharacterClassSpecificSynergy(eSynergyID id) {
    return id >= eSynergyID::Zaduzod && id <= eSynergyID::Underground;
}

bool SynergyConfig::Valid(eGameMode mode) const {
    if (!m_SynergyData || m_Requirements.m_eEnablingCharName.empty()) return false;
    eGameMode required = m_SynergyData->m_eReqGameMode;
    return mode == eGameMode::MAX || required == eGameMode::NONE || required == eGameMode::MAX || required == mode;
}

bool SynergyConfig::Valid(const CharacterDefinition& receiver) const {
    if (!m_SynergyData) return false;
    const SynergyData& data = *m_SynergyData;
    if (data.m_eReqShowType != eShowType::NONE && receiver.m_ShowType != eShowType::FREE_AGENTS &&
        receiver.m_ShowType != data.m_eReqShowType)
        return false;
    if (data.m_eReqClassType != eCharacterColors::TRANSPERENT && receiver.m_characterColors != data.m_eReqClassType)
        return false;
    const auto& affected = data.m_eAffectedCharacters;
    return affected.empty() || std::ranges::count(affected, receiver.m_IsActualChar);
}
