#include "player/store/StoreData.h"

#include <fmt/format.h>

#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"

void StoreData::Load() {
    iCDNZuvioJSON::ReadInto(fmt::format("{}store_data.txt", AssetPath), *this);
    for (StoreSection& section : m_StoreSectionList)
        for (StoreSectionGroup& group : section.m_StoreSectionGroup) std::erase(group.m_StoreDataItemList, nullptr);
}
