#pragma once
#include "engine/base/Enum.h"

// The store's small words. Files and saves hold their numbers.
ENUM(eStoreDisplay, NONE = -1, ITEMS, IAP, ALL)  // sections for the game's own money, for real money, for both
ENUM(eItemTimerType, NONE, VISIBILITY, QUANTITY_BONUS, PRICE_DISCOUNT)
ENUM(ePlayerSpendingType, ALL, NPU, PU)  // everybody, who has never paid real money, who has
ENUM(WeekDays, None = -1, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)
ENUM(eSubscriptionState, INACTIVE, COLLECT, UPDATE_TIMER)  // over, something is due, the next is due later
ENUM(eItemInfoExtraType, NONE, GACHA, GACHA_ALT, SEASON_PASS)
ENUM(QVPurchaseType, NONE, CONSUMABLE, NON_CONSUMABLE, SUBSCRIPTION)
