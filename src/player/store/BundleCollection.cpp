#include "player/store/BundleCollection.h"

#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "player/items/Catalogue.h"
#include "player/items/PrizeWorth.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsBundles =
    Warehouse::Holds<&Warehouse::BundleCollection, &BundleCollection::Init>();

GachaItems BundlePack::GetBundleItemList() const {
    GachaItems parts = m_BundleItems;
    for (Ptr<GachaItem>& part : parts) {
        if (!part->isRecursive || !part->IsMoney()) continue;
        part = engine::Make<GachaItem>(*part);
        part->m_quantity = MoneyFor(eCurrency(part->m_subType1), part->m_quantity, PrizeMinutes::Small);
    }
    return parts;
}

void BundleCollection::Init() { Catalogue::Load("Bundle/bundle_collection.txt", *this, m_BundlePackCollectionList); }

Ptr<BundlePack> BundleCollection::GetBundlePack(int type) const {
    return Catalogue::Find(m_BundlePackCollectionList,
                           [type](auto& pack) { return pack.m_eBundleCollectionType == type; });
}
