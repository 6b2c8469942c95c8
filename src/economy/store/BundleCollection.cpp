#include "economy/store/BundleCollection.h"

#include "economy/Catalogue.h"
#include "economy/Currency.h"
#include "economy/ItemCategory.h"

void BundleCollection::Init() { Catalogue::Load("Bundle/bundle_collection.txt", *this, m_BundlePackCollectionList); }

Ptr<BundlePack> BundleCollection::GetBundlePack(int type) const {
    return Catalogue::Find(m_BundlePackCollectionList,
                           [type](auto& pack) { return pack.m_eBundleCollectionType == type; });
}
