#pragma once
#include "engine/base/Ptr.h"

class OfferSaveData;
class StoreDataProgression;
class StoreSubscriptionSaveData;

struct StoreRecords {
    static inline StoreRecords* Instance = nullptr;

    Ptr<StoreDataProgression> m_StoreData;
    Ptr<StoreSubscriptionSaveData> m_SubscriptionData;
    Ptr<OfferSaveData> m_OfferData;
};
