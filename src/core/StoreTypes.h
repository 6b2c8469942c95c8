#pragma once
#include "engine/base/Enum.h"

// Types for the store. Some of the numbers are stored in files and saves.
ENUM(eStoreDisplay, NONE = -1, ITEMS, IAP, ALL)
ENUM(eItemTimerType, NONE, VISIBILITY, QUANTITY_BONUS, PRICE_DISCOUNT)
ENUM(ePlayerSpendingType, ALL, NPU, PU)  // all players, those who have paid no real money, and those who have
ENUM(WeekDays, None = -1, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)
// No subscription runs, something can be collected now, or the next thing can be collected later.
ENUM(eSubscriptionState, INACTIVE, COLLECT, UPDATE_TIMER)
ENUM(eItemInfoExtraType, NONE, GACHA, GACHA_ALT, SEASON_PASS)
ENUM(QVPurchaseType, NONE, CONSUMABLE, NON_CONSUMABLE, SUBSCRIPTION)
