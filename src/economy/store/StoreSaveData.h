#pragma once
#include "save/KeptRecord.h"

// What the player has bought. It comes with the store; the saved records are kept as they are.
class StoreSaveData : public KeptRecord {};
class SubscriptionSaveData : public KeptRecord {};
class OfferSaveData : public KeptRecord {};
