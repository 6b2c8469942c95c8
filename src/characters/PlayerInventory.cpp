#include "characters/PlayerInventory.h"

// The items join when their inventory is there.

Event<> PlayerInventory::OnBoostExpireEvent, PlayerInventory::OnAllianceBoostExpireEvent,
    PlayerInventory::OnVSBoostExpireEvent, PlayerInventory::OnInventoryChangedEvent,
    PlayerInventory::OnStashChangedEvent;
Event<bool, bool> PlayerInventory::OnSeasonPassChangedEvent;

int PlayerInventory::GetOwnedRankUpMaterialCount(eTierType, eRankUpMaterialTypes) const { return 0; }
void PlayerInventory::RemoveRankUpFromInventory(eTierType, eRankUpMaterialTypes) {}
bool PlayerInventory::GetSeasonPassOwned() const { return false; }
int PlayerInventory::GetSeasonPassInventoryMaxCount(int max) { return max; }
void PlayerInventory::RemoveActiveBoost(eBoostID) {}
void PlayerInventory::RemoveActiveVSBoost(eVSBoostID) {}
void PlayerInventory::RemoveActiveAllianceBoost(eAllianceBoostID) {}
