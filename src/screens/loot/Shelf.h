#pragma once
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/Warehouse.h"

// Short names for the player's items. Include them only in source files, and call them only while a player is loaded.
inline PlayerInventory& Inventory() { return *PlayerData::Instance->m_PlayerInventory; }
inline ItemInventory& Items() { return *Inventory().m_ItemsInventory; }
inline Ptr<Gacha> CaseOf(GachaType type) { return Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type); }
