#pragma once
#include <string>
#include <vector>

#include "core/CharacterTypes.h"
#include "player/store/StoreDataItem.h"

// The store's catalogue. Its sections are the tabs of the store, and the groups of a section are rows of tiles.
class StoreSectionGroup {
public:
    StoreSectionGroup() = default;
    explicit StoreSectionGroup(std::vector<Ptr<StoreDataItem>> items) : m_StoreDataItemList(std::move(items)) {}

    std::string m_StoreGroupID;  // text key of the group's title
    std::vector<Ptr<StoreDataItem>> m_StoreDataItemList;
    FIELDS(m_StoreGroupID, m_StoreDataItemList)
};

class StoreSection {
public:
    std::string m_StoreSectionID;  // text key of the section's title
    bool m_StoreSectionDefault = false;
    bool m_StoreSectionOffer = false;  // the section also shows the current offers
    eStoreDisplay m_StoreSectionDisplay = eStoreDisplay::ALL;
    eCharacterNames m_StoreSectionCharacter =
        eCharacterNames::None;      // players without this robot see the section locked
    std::string m_StoreSectionNPC;  // sprite of the character who tells players why the section is locked
    std::vector<StoreSectionGroup> m_StoreSectionGroup;
    FIELDS(m_StoreSectionID, m_StoreSectionDefault, m_StoreSectionOffer, m_StoreSectionDisplay, m_StoreSectionCharacter,
           m_StoreSectionNPC, m_StoreSectionGroup)
    bool ValidDisplay(eStoreDisplay display) const {
        return display == eStoreDisplay::ALL || m_StoreSectionDisplay == eStoreDisplay::ALL ||
               (m_StoreSectionDisplay != eStoreDisplay::NONE && m_StoreSectionDisplay == display);
    }
};

class StoreData {
public:
    static constexpr const char* AssetPath = "StoreData/";
    std::vector<StoreSection> m_StoreSectionList;
    bool m_WithBoosts = false;  // each boost is also sold in the group that its catalogue row names
    FIELDS(m_StoreSectionList, m_WithBoosts)
    bool IsUsable() const { return !m_StoreSectionList.empty(); }
    void Load();
};
