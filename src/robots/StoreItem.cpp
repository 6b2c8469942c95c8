#include "robots/StoreItem.h"

#include "types/Currency.h"

StoreItem::StoreItem(eItemCategory category) : ItemBase(category), m_SellingCostType(eCurrency::Cash) {}
