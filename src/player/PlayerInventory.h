#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Tracked.h"
#include "player/items/InventoryEvents.h"
#include "player/items/ItemInfo.h"
#include "player/items/Thing.h"

class BoostBase;
class CharacterDetails;
class ItemInventory;
class LevelUpMaterial;
class OwnedItem;
class OwnedSeasonPass;
class RobotBoost;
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

// Everything that the player owns, except robots and currencies.
class PlayerInventory : public engine::Tracked, public InventoryEvents {
public:
    PlayerInventory();
    ~PlayerInventory();
    static inline PlayerInventory* Instance = nullptr;

    std::unique_ptr<ItemInventory> m_ItemsInventory;
    std::unique_ptr<StashInventory> m_StashInventory;
    Ptr<OwnedSeasonPass> m_OwnedSeasonPass;

    std::string Pack() const;
    void LoadData(std::string_view text);
    void Clear();

    int Count(const Thing& thing) const;
    // Returns false if the item is unknown, or if units were put into the stash because there was no room.
    bool Add(const Thing& thing, int count = 1);
    bool Use(const Thing& thing, int count = 1);

    void AddGachaReRoll(eSeasonPassType pass);
    void AddBadgeToInventory(eBadgeType type);
    void AddIconicPointsToInventory(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    void AddAlliancePointMultiplierItem(const ItemInfo& item);
    void RemoveGacha(GachaType type, int quantity);
    // Removes one reroll of loot that came with this season pass. With NONE: with the running season pass, or else with
    // any pass.
    bool RemoveGachaReroll(eSeasonPassType pass);

    void AddBoostToActiveCollection(const Ptr<TimedBoost>& boost);
    Ptr<BoostBase> GetActiveBoostOfType(eBoostType type) const;
    Ptr<VersusBoostBase> GetActiveVersusBoost() const;
    // The running boosts of the player and the alliance that help this robot. None if the robot isn't the player's.
    static std::vector<Ptr<RobotBoost>> BoostsFor(const CharacterDetails& robot);

    int GetOwnedCurrencyBoostCount() const;
    std::vector<Ptr<LevelUpMaterial>> GetOwnedLevelUpMaterial() const;  // one entry for each unit

    bool GetSeasonPassOwned() const;
    void AllotSeasonPass(eSeasonPassType type);
    void ValidateSeasonPass();
    void ValidateSeasonItems(std::int64_t time);
    void ValidateFromSeasonPassCollection();
    void MoveAllExtraItemsToStash();
    void TryMoveValidItemsFromStash();

    std::vector<StashItemInfo> GetStashListInfo() const;
    int CheckSellStashItem(const Ptr<OwnedItem>& item) const;
    // The price in cash for the stash items at these positions, all together. A running cash boost raises it.
    int CheckSellStashItems(const std::vector<int>& positions) const;
    Currency SellStashItems(const std::vector<int>& positions);
    void ClaimStashItems(const std::vector<int>& positions);
    std::vector<ItemInfo> CheckClaimStashItems(const std::vector<int>& positions) const;

private:
    bool TryClaim(const Ptr<OwnedItem>& item);
};
