#include "economy/store/StoreData.h"

#include "config/iCDNZuvioJSON.h"

int StoreSectionGroup::GetItemCount(int index, const StoreDataItem& item) const {
    int count = 0;
    for (int i = 0; i <= index && i < int(m_StoreDataItemList.size()); ++i)
        count += m_StoreDataItemList[std::size_t(i)]->GetItemMatch(item.m_ItemCategory, item.m_subType1);
    return count;
}

void StoreData::Load() {
    iCDNZuvioJSON::ReadInto(std::string(AssetPath) + "store_data.txt", *this);
    for (StoreSection& section : m_StoreSectionList)
        for (StoreSectionGroup& group : section.m_StoreSectionGroup) std::erase(group.m_StoreDataItemList, nullptr);
}
