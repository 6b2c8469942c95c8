#pragma once
#include <string>
#include <vector>

#include "core/CharacterTypes.h"
#include "player/store/StoreDataItem.h"

// The store's catalogue: its sections are the tabs, their groups the rows of tiles. The first section is the featured
// one, which lists what the others feature.
class StoreSectionGroup {
public:
    StoreSectionGroup() = default;
    explicit StoreSectionGroup(std::vector<Ptr<StoreDataItem>> items) : m_StoreDataItemList(std::move(items)) {}

    std::string m_StoreGroupID;  // the key of its title
    std::vector<Ptr<StoreDataItem>> m_StoreDataItemList;
    FIELDS(m_StoreGroupID, m_StoreDataItemList)
};

class StoreSection {
public:
    std::string m_StoreSectionID;  // the key of its title
    bool m_StoreSectionDefault = false;
    bool m_StoreSectionOffer = false;  // offers stand here
    eStoreDisplay m_StoreSectionDisplay = eStoreDisplay::ALL;
    eCharacterNames m_StoreSectionCharacter = eCharacterNames::None;  // for players who own that robot
    std::string m_StoreSectionNPC;                                    // who says so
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
    bool m_WithBoosts = false;  // also sold is each boost that names a group; the service lists all that it sells
    FIELDS(m_StoreSectionList, m_WithBoosts)
    bool IsUsable() const { return !m_StoreSectionList.empty(); }
    void Load();  // an unreadable file leaves what is there
};
