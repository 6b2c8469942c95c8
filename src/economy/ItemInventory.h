#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "characters/CharacterTypes.h"
#include "economy/GachaTypes.h"
#include "economy/ItemInfo.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class ATK_Boost;
class AllianceBoostBase;
class AllianceOwnedHealReviveKit;
class BoostBase;
class Cash_Multiplier;
class CharacterDetails;
class Gacha;
class GachaItem;
class GachaItemOption;
class HP_Boost;
class LevelUpMaterial;
class OverDriveMaterial;
class OwnedAllianceBoostInfo;
class OwnedAlliancePointMultiplierItem;
class OwnedAutoWinTicket;
class OwnedBadgeItem;
class OwnedBoostInfo;
class OwnedEnergyRefills;
class OwnedGacha;
class OwnedGachaReRoll;
class OwnedGachaSharedKey;
class OwnedHealReviveKit;
class OwnedIconicPoints;
class OwnedItem;
class OwnedLevelUpMaterial;
class OwnedOverDriveMaterial;
class OwnedRankUpMaterial;
class OwnedStyleSkillMaterial;
class OwnedVersusBoostInfo;
class RankUpMaterial;
class StyleSkillMaterial;
class SuperBoost;
class TimedGacha;
class VersusBoostBase;
class XP_Boost;
enum class eAllianceBoostID : int;
enum class eAllianceBoostType : int;
enum class eBoostID : int;
enum class eBoostType : int;
enum class eDifficulty : int;
enum class eVSBoostID : int;
enum class eVSBoostType : int;

// One kind of loot case and how many of it to open.
struct LootSelectData {
    GachaType Type = GachaType::MAX;
    int Count = 0;
};

// What opening a case gave. No item: nothing was given, and the case is still there.
struct LootRoll {
    Ptr<GachaItem> item;
    int value = -1;  // of the option that it came from
    explicit operator bool() const { return bool(item); }
};

// All that the player holds but robots and currencies: a collection for each family, the slots of the active boosts,
// and the loot cases. An add says whether there was room for it.
class ItemInventory {
public:
    template <class Key, class Entry>
    using Held = OrderedMap<Key, Ptr<Entry>>;
    template <class Entry>
    using List = std::vector<Ptr<Entry>>;

    ItemInventory();
    ~ItemInventory();
    void Clear();                            // the slots of the boosts too
    void InitializeActiveBoostCollection();  // five empty slots
    std::string Pack() const;
    void LoadData(std::string_view text);  // what can't be read is kept as it is, and harms nothing else

    Held<std::string, OwnedRankUpMaterial> m_OwnedRankUpMaterial;  // "TIER_2_ZADUZOD"
    List<OwnedLevelUpMaterial> m_OwnedLevelUpMaterial;             // an entry a unit
    Held<eHealKitType, OwnedHealReviveKit> m_OwnedHealReviveKits;
    Held<eAllianceHealKitType, AllianceOwnedHealReviveKit> m_AllianceOwnedHealReviveKits;
    List<OwnedEnergyRefills> m_OwnedEnergyRefills;
    Held<std::string, OwnedOverDriveMaterial> m_OwnedOverDriveMaterial;    // "STAR_2_HITECH"
    Held<std::string, OwnedStyleSkillMaterial> m_OwnedStyleSkillMaterial;  // likewise
    Held<eBoostID, OwnedBoostInfo> m_OwnedBoostCollection;
    Held<eBoostType, OwnedBoostInfo> m_ActiveBoostCollection;
    Held<eAllianceBoostID, OwnedAllianceBoostInfo> m_OwnedAllianceBoostCollection;
    Held<eAllianceBoostType, OwnedAllianceBoostInfo> m_ActiveAllianceBoostCollection;
    Held<GachaType, OwnedGacha> m_OwnedGachaInventory;
    Held<GachaType, TimedGacha> m_TimedGachaInventory;
    Held<eGachaSharedKeysType, OwnedGachaSharedKey> m_OwnedGachaSharedKeysInventory;
    Held<eDifficulty, OwnedAutoWinTicket> m_OwnedAutoWinTicket;
    Held<eVSBoostID, OwnedVersusBoostInfo> m_OwnedVsBoostCollection;
    Held<eVSBoostType, OwnedVersusBoostInfo> m_ActiveVsBoostCollection;
    List<OwnedAlliancePointMultiplierItem> m_OwnedAlliancePointMultiplierItem;  // an entry a unit
    List<OwnedBadgeItem> m_OwnedBadgeItem;
    List<OwnedIconicPoints> m_OwnedIconicPoints;  // an entry for each source and end
    List<OwnedGachaReRoll> m_OwnedGachaReRollList;

    // --- materials
    bool AddRankUpMaterial(const Ptr<RankUpMaterial>& material);
    Ptr<OwnedRankUpMaterial> GetRankUpMaterial(eTierType tier, eRankUpMaterialTypes type) const;
    int GetRankUpMaterialCount(eTierType tier, eRankUpMaterialTypes type) const;
    std::vector<ItemInfo> GetRankUpItems() const;
    void RemoveRankUpFromInventory(eTierType tier, eRankUpMaterialTypes type);

    bool AddLevelUpMaterial(const Ptr<LevelUpMaterial>& material);
    bool CheckAddLevelUpMaterial(const Ptr<LevelUpMaterial>& material, int count) const;
    Ptr<OwnedLevelUpMaterial> GetLevelUpMaterial(eTierType tier, eCharacterColors color) const;
    int GetLevelUpMaterialCount(eTierType tier, eCharacterColors color) const;
    std::vector<ItemInfo> GetLevelUpItems() const;
    void ConsumeLevelUpMaterials(const List<OwnedLevelUpMaterial>& list);  // these very entries
    void RemoveLevelUpFromInventory(eTierType tier, eCharacterColors color);

    bool AddOverdriveMaterial(const Ptr<OverDriveMaterial>& material);
    Ptr<OwnedOverDriveMaterial> GetOverDriveMaterial(eRarity rarity, eCharacterColors color) const;
    int GetOverDriveMaterialCount(eRarity rarity, eCharacterColors color) const;
    std::vector<ItemInfo> GetOverDriveMaterialItems() const;
    int GetValidCharacterItems(const Ptr<CharacterDetails>& robot) const;  // how many of them it can still take

    bool AddStyleSkillMaterial(const Ptr<StyleSkillMaterial>& material);
    Ptr<OwnedStyleSkillMaterial> GetStyleSkillMaterial(eRarity rarity, eCharacterColors color) const;
    std::vector<ItemInfo> GetStyleSkillMaterialItems() const;

    // --- kits, refills, tickets. Consuming one tells the quests.
    bool AddHealReviveKitToInventory(eHealKitType type);
    Ptr<OwnedHealReviveKit> GetHealReviveKit(eHealKitType type) const;
    int GetHealReviveKitCount(eHealKitType type) const;
    std::vector<ItemInfo> GetHealReviveItems() const;
    bool ConsumeHealthKit(eHealKitType type);

    bool AddAllianceHealReviveKitToInventory(eAllianceHealKitType type);
    Ptr<AllianceOwnedHealReviveKit> GetAllianceHealReviveKit(eAllianceHealKitType type) const;
    int GetAllianceHealReviveKitCount(eAllianceHealKitType type) const;
    std::vector<ItemInfo> GetAllianceHealReviveItems() const;
    bool ConsumeAllianceHealthKit(eAllianceHealKitType type);

    bool AddEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode, int quantity);  // all of them while there is room
    Ptr<OwnedEnergyRefills> GetEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode) const;
    int GetEnergyRefillsCount(eEnergyRefillsTypes type, eEnergyMode mode) const;
    std::vector<ItemInfo> GetEnergyRefillItems() const;
    bool ConsumeEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode);

    bool AddAutoWinTicketToInventory(eDifficulty difficulty);
    Ptr<OwnedAutoWinTicket> GetAutoWinTicket(eDifficulty difficulty) const;
    std::vector<ItemInfo> GetAutoWinTicketItems() const;

    // --- boosts. Equipping takes a unit out; the entry it gives goes into the slot of its type.
    bool AddBoostToInventory(eBoostID id);
    Ptr<BoostBase> GetBoostFromInventory(eBoostID id) const;
    Ptr<OwnedBoostInfo> GetBoostInfoFromInventory(eBoostID id) const;
    int GetBoostCount(eBoostID id) const;
    std::vector<ItemInfo> GetBoostItems() const;
    Ptr<OwnedBoostInfo> EquipBoostFromInventory(eBoostID id);
    void RemoveBoostFromInventory(eBoostID id, int count = 1);

    void AddBoostToActiveCollection(const Ptr<OwnedBoostInfo>& entry);
    static std::vector<eBoostType> GetBoostTypesOverridden(eBoostType type);  // the slots that such a boost empties
    List<BoostBase> GetActiveBoostsOfTypes(const std::vector<eBoostType>& types) const;
    Ptr<BoostBase> GetActiveBoost(eBoostType type) const;
    Ptr<ATK_Boost> GetActiveATK_Boost() const;
    Ptr<HP_Boost> GetActiveHP_Boost() const;
    Ptr<SuperBoost> GetActiveSuperBoost() const;
    Ptr<Cash_Multiplier> GetActiveCashMultiplier() const;
    void RemoveActiveBoost(eBoostID id);
    void ClearAllActiveBoosts() { m_ActiveBoostCollection.clear(); }
    void UpdateAllActiveBoostTimers();

    bool AddVSBoostToInventory(eVSBoostID id);
    Ptr<OwnedVersusBoostInfo> GetVSBoostInfoFromInventory(eVSBoostID id) const;
    int GetVSBoostCount(eVSBoostID id) const;
    std::vector<ItemInfo> GetVSBoostItems() const;
    Ptr<OwnedVersusBoostInfo> EquipVSBoostFromInventory(eVSBoostID id);
    void AddVSBoostToActiveCollection(const Ptr<OwnedVersusBoostInfo>& entry);
    List<VersusBoostBase> GetActiveVersusBoostsOfTypes(const std::vector<eVSBoostType>& types) const;
    void RemoveActiveVSBoost(eVSBoostID id);
    void UpdateAllActiveVSBoostTimers();

    bool AddAllianceBoostToInventory(eAllianceBoostID id);
    bool CheckAddAllianceBoost(eAllianceBoostID id, int count) const;
    Ptr<AllianceBoostBase> GetAllianceBoostFromInventory(eAllianceBoostID id) const;
    Ptr<OwnedAllianceBoostInfo> GetAllianceBoostInfoFromInventory(eAllianceBoostID id) const;
    int GetAllianceBoostCount(eAllianceBoostID id) const;
    std::vector<ItemInfo> GetAllianceBoostItems() const;
    Ptr<OwnedAllianceBoostInfo> EquipAllianceBoostFromInventory(eAllianceBoostID id);
    void RemoveAllianceBoostFromInventory(eAllianceBoostID id, int count = 1);
    void ClearAllOwnedAllianceBoosts() { m_OwnedAllianceBoostCollection.clear(); }
    void AddAllianceBoostToActiveCollection(const Ptr<OwnedAllianceBoostInfo>& entry);
    static std::vector<eAllianceBoostType> GetAllianceBoostTypesOverridden(eAllianceBoostType type);
    List<AllianceBoostBase> GetActiveAllianceBoostsOfTypes(const std::vector<eAllianceBoostType>& types) const;
    void RemoveActiveAllianceBoost(eAllianceBoostID id);
    void ClearAllActiveAllianceBoosts() { m_ActiveAllianceBoostCollection.clear(); }
    void UpdateAllActiveAllianceBoostTimers();

    // --- what is held for a time
    bool AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type, int quantity = 1);
    bool CheckAddAlliancePointMultiplier(eAlliancePointMultiplierItemType type, int count) const;
    Ptr<OwnedAlliancePointMultiplierItem> GetAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type) const;
    int GetAlliancePointMultiplierCount(eAlliancePointMultiplierItemType type) const;
    std::vector<ItemInfo> GetAlliancePointMultiplierItemInfo() const;
    void RemoveAlliancePointMultiplierItem(const Ptr<OwnedAlliancePointMultiplierItem>& entry);
    void UpdateAlliancePointMultiplierItemTimer();

    bool AddBadge(eBadgeType type, int quantity = 1);  // a second one of a kind lasts anew
    Ptr<OwnedBadgeItem> GetBadge(eBadgeType type) const;
    void UpdateBadgeItemTimer();

    bool AddIconicPoints(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    std::int64_t GetIconicPoints() const;
    void UpdateIconicPoints();  // tells how many are valid, for the player's public profile
    void UpdateIconicPointsTimer();

    // --- loot cases: what there is
    void AddGacha(GachaType type, int quantity);
    void AddGachaShards(GachaType type, int shards);
    void AddGachaSharedKeys(eGachaSharedKeysType type, int quantity);
    Ptr<OwnedGacha> GetGacha(GachaType type) const;
    Ptr<TimedGacha> GetTimedGacha(GachaType type) const;
    int GetGachaQuantity(GachaType type) const;
    int GetTimedGachaQuantity(GachaType type) const;
    bool GetGachaQuantityDisplay(GachaType type) const;  // a case, or some shards of one
    int GetGachaShards(GachaType type) const;
    int GetGachaSharedKeysCount(eGachaSharedKeysType type) const;
    int CalculateQtySharedKeysTypeGacha(const Gacha& gacha) const;  // how many the keys pay for
    int GetAllGachaClaimStateQuantity(eGachaTabType tab) const;
    std::vector<LootSelectData> GetGachaClaimList(eGachaTabType tab, bool all) const;
    std::vector<GachaType> GetOwnedGacha(int amount, eGachaTabType tab, bool all) const;
    void RemoveGacha(GachaType type);
    void RemoveGachaShards(GachaType type, int shards);  // -1: all

    // --- loot cases: opening them. The claim draws and takes the case, DelayedClaimGacha hands the content over. In
    // between the content is saved with the inventory, so that a run which ends there loses nothing.
    LootRoll ClaimGacha(const Ptr<OwnedGacha>& gacha);
    LootRoll ClaimTimedGacha(const Ptr<TimedGacha>& gacha);
    LootRoll RerollGacha(const Gacha& gacha, const LootRoll& previous);  // never of less value
    void DelayedClaimGacha(const List<GachaItem>& items, GachaType type, bool claimAll, bool rerolled, int openCount);
    void DelayClaimTimedGacha(const List<GachaItem>& items, GachaType type, bool claimAll);
    void HandOverLeftLoot();  // what an earlier run drew and did not hand over
    LootRoll ProcessGacha(const Gacha& gacha, int minValue, const Ptr<GachaItem>& previous) const;
    bool CheckInRecievedGachaItems(const GachaItem& item, eGachaContentType content) const;

    int GetOwnedRerollCount(eSeasonPassType type) const;
    bool CheckRerollInventoryCountLimit(eSeasonPassType type, int count) const;
    int GetGachaRerollCountTotal() const;
    std::vector<ItemInfo> GetRerollItems() const;
    void ValidateFromSeasonPassCollection();

private:
    const GachaItemOption* CalculateGachaOptions(const Gacha& gacha) const;
    Ptr<GachaItem> CalculateGachaItem(const GachaItemOption& option, const Gacha& gacha,
                                      const Ptr<GachaItem>& previous) const;
    Ptr<GachaItem> PityItem(const Gacha& gacha) const;
    void NoteRobot(const Gacha& gacha, const Ptr<GachaItem>& item);
    void HandOver(const List<GachaItem>& items, GachaType type);
    void ConsumeGacha(const Ptr<OwnedGacha>& gacha);
    void ConsumeGachaSharedKeys(eGachaSharedKeysType type, int quantity);

    List<GachaItem> drawn_, left_;  // not handed over yet: of this run, and of an earlier one
    // Entries of the save; false when this version can't read one.
    bool ReadEntry(int section, std::string_view entry);
    bool ReadOther(int section, const std::vector<int>& numbers, std::string_view record);
    bool ReadRefill(eEnergyRefillsTypes type, std::string_view record);
    bool ReadSlot(bool versus, int slot, std::string_view text);
    std::array<std::string, 22> unread_;  // such entries, by section
};
