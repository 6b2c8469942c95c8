#pragma once
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/Warehouse.h"

// What the loot screens show of the player. Include it in sources only, while there is a player.
inline PlayerInventory& Inventory() { return *PlayerData::Instance->m_PlayerInventory; }
inline ItemInventory& Items() { return *Inventory().m_ItemsInventory; }
inline Ptr<Gacha> CaseOf(GachaType type) { return Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type); }
