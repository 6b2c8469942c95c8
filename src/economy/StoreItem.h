#pragma once
#include "economy/ItemBase.h"
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

class PricingItem;
enum class eCurrency : int;

// A definition that can be bought or sold.
class StoreItem : public ItemBase {
public:
    explicit StoreItem(eItemCategory category = {});
    void ClearItem() override {
        ItemBase::ClearItem();
        m_StoreItemRef.Reset();
    }

    int m_CostType = 0;
    int m_CostAmount = 0;
    eCurrency m_SellingCostType;
    int m_SellingCost = 10;
    Ptr<PricingItem> m_StoreItemRef;  // none until the store binds it
    FIELDS_SOME(m_CostType, m_CostAmount, m_SellingCostType, m_SellingCost)
};
