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

// Everything that the player owns, except robots and currencies. Most items for which there is no room go to the stash.
class PlayerInventory : public engine::Tracked {
public:
    PlayerInventory();
    ~PlayerInventory();
    static void ForgetLuck();  // resets the pity count, for another player on this machine

    std::unique_ptr<ItemInventory> m_ItemsInventory;
    std::unique_ptr<StashInventory> m_StashInventory;
    Ptr<OwnedSeasonPass> m_OwnedSeasonPass;
    std::vector<SquadInfo> m_RecievedGachaItems;  // robots that loot cases gave recently
    int m_GachaPityCount = 0;  // weak robots since the last one of 3 stars or more; only some loot cases count

    static Event<> OnBoostsChangedEvent;  // a boost has started or ended, or a belt has ended
    static Event<> OnInventoryChangedEvent, OnStashChangedEvent;
    static Event<bool, bool> OnSeasonPassChangedEvent;  // arguments: a season pass is on offer; the player owns it

    std::string Pack() const;
    void LoadData(std::string_view text);
    void Clear();

    // --- items that are only counted
    int Count(const Thing& thing) const;
    // Adds one unit. Returns false if the item is unknown, or if it was put into the stash because there was no room.
    bool Add(const Thing& thing);
    bool Use(const Thing& thing, int count = 1);

    // --- other items
    void AddGachaReRoll(eSeasonPassType pass);
    void AddBadgeToInventory(eBadgeType type);
    void AddIconicPointsToInventory(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    void AddAlliancePointMultiplierItem(const ItemInfo& item);
    void RemoveGacha(GachaType type, int quantity);
    bool RemoveGachaReroll(eSeasonPassType pass);  // NONE: one of the running season pass, or else of any pass

    // --- active boosts
    void AddBoostToActiveCollection(const Ptr<TimedBoost>& boost);
    void RemoveActiveBoost(int slot);
    Ptr<BoostBase> GetActiveBoostOfType(eBoostType type) const;
    Ptr<VersusBoostBase> GetActiveVersusBoost() const;

    int GetOwnedCurrencyBoostCount() const;
    std::vector<Ptr<LevelUpMaterial>> GetOwnedLevelUpMaterial() const;  // one entry for each unit

    // --- season pass
    bool GetSeasonPassOwned() const;
    bool GetSeasonPassOwned(bool passActive) const;
    static int GetSeasonPassInventoryMaxCount(int max);  // `max`, or more while the player owns the running season pass
    void ValidateSeasonItems(std::int64_t time);
    void ValidateFromSeasonPassCollection();
    void MoveAllExtraItemsToStash();
    void TryMoveValidItemsFromStash();

    // --- stash
    std::vector<StashItemInfo> GetStashListInfo() const;
    int CheckSellStashItem(const Ptr<OwnedItem>& item) const;  // the price in cash
    // The price in cash for all these items, higher while a cash boost runs.
    int CheckSellStashItems(const std::vector<int>& positions) const;
    Currency SellStashItems(const std::vector<int>& positions);
    void ClaimStashItems(const std::vector<int>& positions);
    // Those of the chosen items for which the player has no room.
    std::vector<ItemInfo> CheckClaimStashItems(const std::vector<int>& positions) const;

    // --- loot
    void AddRecievedGachaItems(const Ptr<GachaItem>& item);
    void ManageGachaPityCount(const Ptr<GachaItem>& item);

private:
    bool TryClaim(const Ptr<OwnedItem>& item);
};
