#pragma once
#include "player/offers/OfferCollections.h"
#include "player/offers/UpgradeOffer.h"

struct OfferWarehouse {
    static OfferWarehouse& Instance();

    Ptr<DailyOfferCollection> m_DailyOfferCollection = Make<DailyOfferCollection>();
    Ptr<IngameOfferCollection> m_IngameOfferCollection = Make<IngameOfferCollection>();
    Ptr<UpgradeOfferData> m_Upgrade_OfferData = Make<UpgradeOfferData>();
    Ptr<TitleOfferData> m_Title_Match_OfferData = Make<TitleOfferData>();
};
