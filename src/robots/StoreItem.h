#pragma once
#include "engine/base/Fields.h"
#include "robots/ItemBase.h"

enum class eCurrency : int;

// The base of definitions that can be bought or sold. The store's prices may change while the game runs: see ItemShop.
class StoreItem : public ItemBase {
public:
    explicit StoreItem(eItemCategory category = {});
    int m_CostType = 0;
    int m_CostAmount = 0;
    eCurrency m_SellingCostType;
    int m_SellingCost = 10;
    FIELDS_SOME(m_CostType, m_CostAmount, m_SellingCostType, m_SellingCost)
};
