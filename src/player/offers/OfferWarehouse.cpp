#include "player/offers/OfferWarehouse.h"

#include "player/items/Warehouse.h"

static OfferWarehouse& Offers() {
    static OfferWarehouse offers;
    return offers;
}

static void Load() {
    Offers() = {};
    Offers().m_DailyOfferCollection->Init();
    Offers().m_IngameOfferCollection->Init();
    Offers().m_Upgrade_OfferData->Initialize();
    Offers().m_Title_Match_OfferData->Initialize();
}
[[maybe_unused]] static const bool loads = (Warehouse::OnInitialized.Add(&Load), true);

OfferWarehouse& OfferWarehouse::Instance() {
    Warehouse::Instance();  // loads the shipped catalogues if there are none yet
    return Offers();
}
