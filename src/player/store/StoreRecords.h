#pragma once
#include "engine/base/Ptr.h"

class OfferSaveData;
class StoreDataProgression;
class StoreSubscriptionSaveData;

// The player's purchases, subscriptions and offers. `PlayerProgressionData` holds and saves them.
struct StoreRecords {
    static inline StoreRecords* Instance = nullptr;  // of the current player

    Ptr<StoreDataProgression> m_StoreData;
    Ptr<StoreSubscriptionSaveData> m_SubscriptionData;
    Ptr<OfferSaveData> m_OfferData;
};
