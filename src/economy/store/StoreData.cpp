#include "economy/store/StoreData.h"

#include "config/iCDNZuvioJSON.h"

void StoreData::Load() {
    iCDNZuvioJSON::ReadInto(std::string(AssetPath) + "store_data.txt", *this);
    for (StoreSection& section : m_StoreSectionList)
        for (StoreSectionGroup& group : section.m_StoreSectionGroup) std::erase(group.m_StoreDataItemList, nullptr);
}
