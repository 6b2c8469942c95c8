#pragma once
#include <vector>

#include "characters/CharacterTypes.h"
#include "economy/StoreItem.h"
#include "engine/base/Fields.h"

// Another look for a robot.
class CharOutfit : public StoreItem {
public:
    CharOutfit();
    eCharOutFitIDs m_eOutFitID = eCharOutFitIDs::None;
    FIELDS_SOME(m_eOutFitID, m_CostType, m_CostAmount, m_SellingCostType, m_SellingCost)
    void InitItem() override;
};

class CharOutFitCollection {
public:
    static constexpr const char* AssetPath = "08_CharacterDataAssets/CharOutFits/CharOutFitCollection";

    std::vector<Ptr<CharOutfit>> m_CharOutFitCollection;
    FIELDS(m_CharOutFitCollection)
};
