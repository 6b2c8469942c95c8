#include "robots/StoreItem.h"

#include "core/Currency.h"

StoreItem::StoreItem(eItemCategory category) : ItemBase(category), m_SellingCostType(eCurrency::Cash) {}
