#pragma once
#include "characters/PlayerInventory.h"
#include "economy/Gacha.h"
#include "economy/ItemInventory.h"
#include "economy/Warehouse.h"
#include "save/PlayerData.h"

// What the loot screens show of the player. Include it in sources only, while there is a player.
inline PlayerInventory& Inventory() { return *PlayerData::Instance->m_PlayerInventory; }
inline ItemInventory& Items() { return *Inventory().m_ItemsInventory; }
inline Ptr<Gacha> CaseOf(GachaType type) { return Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type); }
