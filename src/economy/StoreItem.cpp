#include "economy/StoreItem.h"

#include "economy/Currency.h"

StoreItem::StoreItem(eItemCategory category) : ItemBase(category), m_SellingCostType(eCurrency::Cash) {}
