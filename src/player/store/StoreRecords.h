#pragma once
#include "engine/base/Ptr.h"

class OfferSaveData;
class StoreDataProgression;
class StoreSubscriptionSaveData;

// What the player has bought, subscribed to and been offered. `PlayerProgressionData` holds and saves it.
struct StoreRecords {
    static inline StoreRecords* Instance = nullptr;  // of this run

    Ptr<StoreDataProgression> m_StoreData;
    Ptr<StoreSubscriptionSaveData> m_SubscriptionData;
    Ptr<OfferSaveData> m_OfferData;
};
