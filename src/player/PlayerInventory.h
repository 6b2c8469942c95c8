#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "player/items/ItemInfo.h"
#include "player/items/Thing.h"
#include "robots/SquadInfo.h"

class BoostBase;
class CharacterDetails;
class GachaItem;
class ItemInventory;
class LevelUpMaterial;
class OwnedItem;
class OwnedSeasonPass;
class StashInventory;
class TimedBoost;
class VersusBoostBase;
struct Currency;
struct StashItemInfo;
enum class eBadgeType : int;
enum class eBoostType : int;
enum class ePointSource : int;
enum class eSeasonPassType : int;
enum class GachaType : int;

// Everything that the player owns but robots and currencies. What the inventory has no room for goes to the stash.
// Its events are raised when the new state is complete.
class PlayerInventory : public engine::Tracked {
public:
    PlayerInventory();
    ~PlayerInventory();
    static void ForgetLuck();  // another one plays on this machine

    std::unique_ptr<ItemInventory> m_ItemsInventory;
    std::unique_ptr<StashInventory> m_StashInventory;
    Ptr<OwnedSeasonPass> m_OwnedSeasonPass;
    std::vector<SquadInfo> m_RecievedGachaItems;  // the robots that loot cases gave lately
    int m_GachaPityCount = 0;                     // loot cases since the last strong robot

    static Event<> OnBoostsChangedEvent;  // one has begun, or ended: fights bring something else now
    static Event<> OnInventoryChangedEvent, OnStashChangedEvent;
    static Event<bool, bool> OnSeasonPassChangedEvent;  // a pass is on offer, the player owns it

    std::string Pack() const;
    void LoadData(std::string_view text);
    void Clear();

    // --- what is held by the unit
    int Count(const Thing& thing) const;
    bool Add(const Thing& thing);  // one; false when it had no room and waits in the stash, or is unknown
    bool Use(const Thing& thing, int count = 1);

    // --- the rest
    void AddGachaReRoll(eSeasonPassType pass);
    void AddBadgeToInventory(eBadgeType type);
    void AddIconicPointsToInventory(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    void AddAlliancePointMultiplierItem(const ItemInfo& item);
    void RemoveGacha(GachaType type, int quantity);
    bool RemoveGachaReroll(eSeasonPassType pass);  // NONE: of the running pass

    // --- active boosts
    void AddBoostToActiveCollection(const Ptr<TimedBoost>& boost);
    void RemoveActiveBoost(int slot);
    Ptr<BoostBase> GetActiveBoostOfType(eBoostType type) const;
    Ptr<VersusBoostBase> GetActiveVersusBoost() const;

    int GetOwnedCurrencyBoostCount() const;
    std::vector<Ptr<LevelUpMaterial>> GetOwnedLevelUpMaterial() const;  // one for each unit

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
    int CheckSellStashItem(const Ptr<OwnedItem>& item) const;          // what it brings
    int CheckSellStashItems(const std::vector<int>& positions) const;  // all of them, more while a cash boost runs
    Currency SellStashItems(const std::vector<int>& positions);
    void ClaimStashItems(const std::vector<int>& positions);
    std::vector<ItemInfo> CheckClaimStashItems(const std::vector<int>& positions) const;  // what does not fit

    // --- loot
    void AddRecievedGachaItems(const Ptr<GachaItem>& item);
    void ManageGachaPityCount(const Ptr<GachaItem>& item);

private:
    bool TryClaim(const Ptr<OwnedItem>& item);
};
