#include "player/store/BundleCollection.h"

#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "player/items/Catalogue.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsBundles =
    Warehouse::Holds<&Warehouse::BundleCollection, &BundleCollection::Init>();

void BundleCollection::Init() { Catalogue::Load("Bundle/bundle_collection.txt", *this, m_BundlePackCollectionList); }

Ptr<BundlePack> BundleCollection::GetBundlePack(int type) const {
    return Catalogue::Find(m_BundlePackCollectionList,
                           [type](auto& pack) { return pack.m_eBundleCollectionType == type; });
}
