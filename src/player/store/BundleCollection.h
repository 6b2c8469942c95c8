#pragma once
#include <vector>

#include "player/items/Gacha.h"

// Several items that are given together.
class BundlePack : public StoreItem {
public:
    int m_eBundleCollectionType = 0;
    std::vector<Ptr<GachaItem>> m_BundleItems;
    FIELDS_SOME_OF(StoreItem, m_eBundleCollectionType, m_BundleItems)
    // What the player gets now. Money that comes every day grows with the account level.
    GachaItems GetBundleItemList() const;
};

class BundleCollection {
public:
    std::vector<Ptr<BundlePack>> m_BundlePackCollectionList;
    FIELDS(m_BundlePackCollectionList)
    void Init();
    Ptr<BundlePack> GetBundlePack(int type) const;  // null if there is no such bundle
};
