#include "economy/BriskoRwdCollection.h"

#include "core/StringIdentifier.h"
#include "economy/Catalogue.h"

void BriskoRwdCollection::Init() {
    Catalogue::Load(StringIdentifier::CDN_PATH_BRISKO_RWD_COLLECTION, *this, m_BriskoRwdItemCollection);
}
Ptr<BriskoRwdItem> BriskoRwdCollection::GetBriskoRwdItem(int kind, int id) const {
    if (kind != Partner) return {};
    return Catalogue::Find(m_BriskoRwdItemCollection, [id](auto& item) { return item.m_eItemID == id; });
}
