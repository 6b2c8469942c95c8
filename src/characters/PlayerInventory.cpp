#include "characters/PlayerInventory.h"

#include "economy/Currency.h"
#include "economy/StashInventory.h"

// The items join when their inventory is there; until then the player holds none.

Event<> PlayerInventory::OnBoostExpireEvent, PlayerInventory::OnAllianceBoostExpireEvent,
    PlayerInventory::OnVSBoostExpireEvent, PlayerInventory::OnInventoryChangedEvent,
    PlayerInventory::OnStashChangedEvent;
Event<bool, bool> PlayerInventory::OnSeasonPassChangedEvent;

std::string PlayerInventory::Pack() const { return {}; }
void PlayerInventory::LoadData(std::string_view) {}
void PlayerInventory::Clear() {}
bool PlayerInventory::AddLevelUpMaterial(eTierType, eCharacterColors) { return {}; }
bool PlayerInventory::AddRankUpMaterial(eTierType, eRankUpMaterialTypes) { return {}; }
bool PlayerInventory::AddOverDriveMaterial(eRarity, eCharacterColors) { return {}; }
bool PlayerInventory::AddStyleSkillMaterial(eRarity, eCharacterColors) { return {}; }
bool PlayerInventory::AddHealReviveKitToInventory(eHealKitType) { return {}; }
bool PlayerInventory::AddAllianceHealReviveKitToInventory(eAllianceHealKitType) { return {}; }
bool PlayerInventory::AddEnergyRefills(eEnergyRefillsTypes, eEnergyMode) { return {}; }
bool PlayerInventory::AddAutoWinTicket(eDifficulty) { return {}; }
bool PlayerInventory::AddBoost(eBoostID) { return {}; }
bool PlayerInventory::AddVSBoost(eVSBoostID) { return {}; }
void PlayerInventory::AddGachaReRoll(eSeasonPassType) {}
void PlayerInventory::AddBadgeToInventory(eBadgeType) {}
void PlayerInventory::AddIconicPointsToInventory(ePointSource, int, std::int64_t, const std::string&) {}
void PlayerInventory::AddAlliancePointMultiplierItem(const ItemInfo&) {}
void PlayerInventory::RemoveLevelUpFromInventory(eTierType, eCharacterColors) {}
void PlayerInventory::RemoveRankUpFromInventory(eTierType, eRankUpMaterialTypes) {}
void PlayerInventory::RemoveOverDriveMaterial(eRarity, eCharacterColors) {}
void PlayerInventory::RemoveStyleSkillsMaterial(eRarity, eCharacterColors) {}
void PlayerInventory::RemoveHealReviveKitFromInventory(eHealKitType, int) {}
void PlayerInventory::RemoveAllianceHealReviveKitFromInventory(eAllianceHealKitType, int) {}
void PlayerInventory::RemoveBoost(eBoostID, int) {}
void PlayerInventory::RemoveVSBoost(eVSBoostID, int) {}
void PlayerInventory::RemoveEnergyRefills(eEnergyRefillsTypes, eEnergyMode) {}
void PlayerInventory::RemoveAutoWinTicket(eDifficulty) {}
void PlayerInventory::RemoveGacha(GachaType, int) {}
void PlayerInventory::RemoveGachaShards(GachaType, int) {}
bool PlayerInventory::RemoveGachaReroll(eSeasonPassType) { return {}; }
bool PlayerInventory::ConsumeHealKit(eHealKitType) { return {}; }
bool PlayerInventory::ConsumeAllianceHealKit(eAllianceHealKitType) { return {}; }
bool PlayerInventory::ConsumeEnergyRefills(eEnergyRefillsTypes, eEnergyMode) { return {}; }
void PlayerInventory::ConsumeLevelUpMaterials(const std::vector<Ptr<OwnedLevelUpMaterial>>&) {}
Ptr<OwnedBoostInfo> PlayerInventory::EquipBoost(eBoostID) { return {}; }
Ptr<OwnedVersusBoostInfo> PlayerInventory::EquipVSBoost(eVSBoostID) { return {}; }
void PlayerInventory::AddBoostToActiveCollection(const Ptr<OwnedBoostInfo>&) {}
void PlayerInventory::AddVSBoostToActiveCollection(const Ptr<OwnedVersusBoostInfo>&) {}
void PlayerInventory::RemoveActiveBoost(eBoostID) {}
void PlayerInventory::RemoveActiveVSBoost(eVSBoostID) {}
void PlayerInventory::RemoveActiveAllianceBoost(eAllianceBoostID) {}
Ptr<BoostBase> PlayerInventory::GetActiveBoostOfType(eBoostType) const { return {}; }
Ptr<VersusBoostBase> PlayerInventory::GetActiveBoostOfType(eVSBoostType) const { return {}; }
Ptr<BoostBase> PlayerInventory::GetActiveClassBoost(const CharacterDetails&) const { return {}; }
Ptr<BoostBase> PlayerInventory::GetActiveSuperBoost(const CharacterDetails&) const { return {}; }
Ptr<OwnedLevelUpMaterial> PlayerInventory::GetLevelUpMaterial(eTierType, eCharacterColors) const { return {}; }
Ptr<OwnedRankUpMaterial> PlayerInventory::GetRankUpMaterial(eTierType, eRankUpMaterialTypes) const { return {}; }
Ptr<OwnedOverDriveMaterial> PlayerInventory::GetOverDriveMaterial(eRarity, eCharacterColors) const { return {}; }
Ptr<OwnedStyleSkillMaterial> PlayerInventory::GetStyleSkillMaterial(eRarity, eCharacterColors) const { return {}; }
std::vector<Ptr<OwnedLevelUpMaterial>> PlayerInventory::GetOwnedLevelUpMaterial() const { return {}; }
int PlayerInventory::GetOwnedLevelUpMaterialCount(eTierType, eCharacterColors) const { return {}; }
int PlayerInventory::GetOwnedRankUpMaterialCount(eTierType, eRankUpMaterialTypes) const { return {}; }
int PlayerInventory::GetOwnedOverDriveMaterialCount(eRarity, eCharacterColors) const { return {}; }
Ptr<OwnedEnergyRefills> PlayerInventory::GetEnergyRefills(eEnergyRefillsTypes, eEnergyMode) const { return {}; }
int PlayerInventory::GetEnergyRefillsCount(eEnergyRefillsTypes, eEnergyMode) const { return {}; }
int PlayerInventory::GetHealReviveKitCount(eHealKitType) const { return {}; }
int PlayerInventory::GetAllianceHealReviveKitCount(eAllianceHealKitType) const { return {}; }
const OrderedMap<eHealKitType, Ptr<OwnedHealReviveKit>>& PlayerInventory::GetOwnedHealReviveKits() const {
    static const OrderedMap<eHealKitType, Ptr<OwnedHealReviveKit>> none;
    return none;
}
const OrderedMap<eBoostID, Ptr<OwnedBoostInfo>>& PlayerInventory::GetOwnedBoostCollection() const {
    static const OrderedMap<eBoostID, Ptr<OwnedBoostInfo>> none;
    return none;
}
const OrderedMap<eVSBoostID, Ptr<OwnedVersusBoostInfo>>& PlayerInventory::GetOwnedVsBoostCollection() const {
    static const OrderedMap<eVSBoostID, Ptr<OwnedVersusBoostInfo>> none;
    return none;
}
int PlayerInventory::GetOwnedBoostCount(eBoostID) const { return {}; }
int PlayerInventory::GetOwnedVSBoostCount(eVSBoostID) const { return {}; }
int PlayerInventory::GetOwnedCurrencyBoostCount() const { return {}; }
int PlayerInventory::GetTotalOwnedGachaCount() const { return {}; }
void PlayerInventory::UpdateActiveBoostsTimers() {}
void PlayerInventory::UpdateActiveVSBoostsTimers() {}
void PlayerInventory::UpdateAlliancePointMultiplierItemTimer() {}
void PlayerInventory::UpdateBadgeItemTimer() {}
void PlayerInventory::UpdateIconicPointsTimer() {}
void PlayerInventory::UpdateStashItems() {}
bool PlayerInventory::GetSeasonPassOwned() const { return {}; }
bool PlayerInventory::GetSeasonPassOwned(bool) const { return {}; }
int PlayerInventory::GetSeasonPassInventoryMaxCount(int max) { return max; }
void PlayerInventory::ValidateSeasonItems(std::int64_t) {}
void PlayerInventory::ValidateFromSeasonPassCollection() {}
void PlayerInventory::MoveAllExtraItemsToStash() {}
void PlayerInventory::TryMoveValidItemsFromStash() {}
std::vector<StashItemInfo> PlayerInventory::GetStashListInfo() const { return {}; }
int PlayerInventory::CheckSellStashItem(const Ptr<OwnedItem>&) const { return {}; }
Currency PlayerInventory::SellStashItems(const std::vector<int>&) { return {}; }
void PlayerInventory::ClaimStashItems(const std::vector<int>&) {}
std::vector<ItemInfo> PlayerInventory::CheckClaimStashItems(const std::vector<int>&) const { return {}; }
void PlayerInventory::AddRecievedGachaItems(const Ptr<GachaItem>&) {}
void PlayerInventory::ManageGachaPityCount(const Ptr<GachaItem>&) {}
