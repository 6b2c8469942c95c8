#pragma once
#include "engine/base/Fields.h"
#include "robots/ItemBase.h"

enum class eCurrency : int;

class StoreItem : public ItemBase {
public:
    explicit StoreItem(eItemCategory category = {});
    int m_CostType = 0;
    int m_CostAmount = 0;
    eCurrency m_SellingCostType;
    int m_SellingCost = 10;
    FIELDS_SOME(m_CostType, m_CostAmount, m_SellingCostType, m_SellingCost)
};
