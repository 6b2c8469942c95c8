#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "characters/SquadInfo.h"
#include "economy/ItemInfo.h"
#include "engine/base/Event.h"

class AllianceOwnedHealReviveKit;
class BoostBase;
class CharacterDetails;
class GachaItem;
class ItemInventory;
class OwnedBoostInfo;
class OwnedEnergyRefills;
class OwnedHealReviveKit;
class OwnedItem;
class OwnedLevelUpMaterial;
class OwnedOverDriveMaterial;
class OwnedRankUpMaterial;
class OwnedSeasonPass;
class OwnedStyleSkillMaterial;
class OwnedVersusBoostInfo;
class StashInventory;
class VersusBoostBase;
struct Currency;
struct StashItemInfo;
enum class eAllianceBoostID : int;
enum class eAllianceHealKitType : int;
enum class eBadgeType : int;
enum class eBoostID : int;
enum class eBoostType : int;
enum class eDifficulty : int;
enum class eEnergyRefillsTypes : int;
enum class eHealKitType : int;
enum class ePointSource : int;
enum class eSeasonPassType : int;
enum class eVSBoostID : int;
enum class eVSBoostType : int;
enum class GachaType : int;

// Everything that the player owns but robots and currencies. What the inventory has no room for goes to the stash.
// Its events are raised when the new state is complete.
class PlayerInventory : public engine::Tracked {
public:
    PlayerInventory();
    ~PlayerInventory();

    std::unique_ptr<ItemInventory> m_ItemsInventory;
    std::unique_ptr<StashInventory> m_StashInventory;
    Ptr<OwnedSeasonPass> m_OwnedSeasonPass;
    std::vector<SquadInfo> m_RecievedGachaItems;  // the robots that loot cases gave lately
    int m_GachaPityCount = 0;                     // loot cases since the last strong robot

    static Event<> OnBoostExpireEvent, OnAllianceBoostExpireEvent, OnVSBoostExpireEvent;
    static Event<> OnInventoryChangedEvent, OnStashChangedEvent;
    static Event<bool, bool> OnSeasonPassChangedEvent;  // a pass is on offer, the player owns it

    std::string Pack() const;
    void LoadData(std::string_view text);
    void Clear();

    // --- one unit each
    bool AddLevelUpMaterial(eTierType tier, eCharacterColors color);
    bool AddHealReviveKitToInventory(eHealKitType type);
    bool AddAllianceHealReviveKitToInventory(eAllianceHealKitType type);
    bool AddBoost(eBoostID id);
    void AddGachaReRoll(eSeasonPassType pass);
    void AddBadgeToInventory(eBadgeType type);
    void AddIconicPointsToInventory(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    void AddAlliancePointMultiplierItem(const ItemInfo& item);

    void RemoveRankUpFromInventory(eTierType tier, eRankUpMaterialTypes type);
    void RemoveAllianceHealReviveKitFromInventory(eAllianceHealKitType type, int quantity);
    void RemoveGacha(GachaType type, int quantity);
    void RemoveGachaShards(GachaType type, int quantity);  // -1: all
    bool RemoveGachaReroll(eSeasonPassType pass);          // NONE: of the running pass

    // --- use
    bool ConsumeHealKit(eHealKitType type);
    bool ConsumeAllianceHealKit(eAllianceHealKitType type);
    bool ConsumeEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode);
    void ConsumeLevelUpMaterials(const std::vector<Ptr<OwnedLevelUpMaterial>>& list);
    Ptr<OwnedBoostInfo> EquipBoost(eBoostID id);
    Ptr<OwnedVersusBoostInfo> EquipVSBoost(eVSBoostID id);

    // --- active boosts
    void AddBoostToActiveCollection(const Ptr<OwnedBoostInfo>& boost);
    void AddVSBoostToActiveCollection(const Ptr<OwnedVersusBoostInfo>& boost);
    void RemoveActiveBoost(eBoostID id);
    void RemoveActiveVSBoost(eVSBoostID id);
    void RemoveActiveAllianceBoost(eAllianceBoostID id);
    Ptr<BoostBase> GetActiveBoostOfType(eBoostType type) const;
    Ptr<VersusBoostBase> GetActiveBoostOfType(eVSBoostType type) const;
    Ptr<BoostBase> GetActiveClassBoost(const CharacterDetails& robot) const;
    Ptr<BoostBase> GetActiveSuperBoost(const CharacterDetails& robot) const;

    // --- what there is
    Ptr<OwnedOverDriveMaterial> GetOverDriveMaterial(eRarity rarity, eCharacterColors color) const;
    std::vector<Ptr<OwnedLevelUpMaterial>> GetOwnedLevelUpMaterial() const;
    int GetOwnedRankUpMaterialCount(eTierType tier, eRankUpMaterialTypes type) const;
    int GetOwnedOverDriveMaterialCount(eRarity rarity, eCharacterColors color) const;
    Ptr<OwnedEnergyRefills> GetEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode) const;
    int GetEnergyRefillsCount(eEnergyRefillsTypes type, eEnergyMode mode) const;
    int GetHealReviveKitCount(eHealKitType type) const;
    int GetAllianceHealReviveKitCount(eAllianceHealKitType type) const;
    const OrderedMap<eHealKitType, Ptr<OwnedHealReviveKit>>& GetOwnedHealReviveKits() const;
    const OrderedMap<eBoostID, Ptr<OwnedBoostInfo>>& GetOwnedBoostCollection() const;
    int GetOwnedBoostCount(eBoostID id) const;
    int GetOwnedCurrencyBoostCount() const;

    // --- whatever runs out; called every second
    void UpdateActiveBoostsTimers();
    void UpdateActiveVSBoostsTimers();
    void UpdateAlliancePointMultiplierItemTimer();
    void UpdateBadgeItemTimer();
    void UpdateIconicPointsTimer();
    void UpdateStashItems();

    // --- season pass
    bool GetSeasonPassOwned() const;
    bool GetSeasonPassOwned(bool passActive) const;
    static int GetSeasonPassInventoryMaxCount(int max);  // more room while the player's pass runs
    void ValidateSeasonItems(std::int64_t time);
    void ValidateFromSeasonPassCollection();
    void MoveAllExtraItemsToStash();
    void TryMoveValidItemsFromStash();

    // --- stash
    std::vector<StashItemInfo> GetStashListInfo() const;
    int CheckSellStashItem(const Ptr<OwnedItem>& item) const;  // what it brings
    Currency SellStashItems(const std::vector<int>& positions);
    void ClaimStashItems(const std::vector<int>& positions);
    std::vector<ItemInfo> CheckClaimStashItems(const std::vector<int>& positions) const;  // what does not fit

    // --- loot
    void AddRecievedGachaItems(const Ptr<GachaItem>& item);
    void ManageGachaPityCount(const Ptr<GachaItem>& item);

private:
    bool AddUnit(eItemCategory category, int subtype1, int subtype2 = -1);
    bool TryClaim(const Ptr<OwnedItem>& item);
    void MoveExtraUnits(OwnedItem& held);
};
