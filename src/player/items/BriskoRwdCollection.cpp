#include "player/items/BriskoRwdCollection.h"

#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "platform/util/QVImageUtil.h"
#include "player/items/Catalogue.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsSponsorsItems =
    Warehouse::Holds<&Warehouse::m_BriskoRwds, &BriskoRwdCollection::Init>();

void BriskoRwdItem::InitItem() {
    m_ItemCategory = eItemCategory::SPONSORED_EV_ITEM;
    SetKey("briskoitem" + std::to_string(m_eItemID));
}

void BriskoRwdCollection::Init() {
    Catalogue::Load("ItemCollections/SponsoredEvents/BriskoEvents/BriskoRwdCollection.txt", *this,
                    m_BriskoRwdItemCollection);
    for (const auto& item : m_BriskoRwdItemCollection) QVImageUtil::FetchAhead({item->m_Icon});
}
Ptr<BriskoRwdItem> BriskoRwdCollection::GetBriskoRwdItem(int kind, int id) const {
    if (kind != Number(eItemSponsoredCategory::Brisko)) return {};
    return Catalogue::Find(m_BriskoRwdItemCollection, [id](auto& item) { return item.m_eItemID == id; });
}
