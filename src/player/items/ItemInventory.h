#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/GachaTypes.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "player/items/Stock.h"
#include "player/items/TimedList.h"

class BoostBase;
class CharacterDetails;
class Gacha;
class GachaItem;
class GachaItemOption;
class OwnedAlliancePointMultiplierItem;
class OwnedBadgeItem;
class OwnedGacha;
class OwnedGachaReRoll;
class OwnedIconicPoints;
class TimedBoost;
class TimedGacha;
class VersusBoostBase;
enum class eAlliancePointMultiplierItemType : int;
enum class eBadgeType : int;
enum class eBoostType : int;
enum class ePointSource : int;
enum class eSeasonPassType : int;

// A type of loot case and how many of them to open.
struct LootSelectData {
    GachaType Type = GachaType::MAX;
    int Count = 0;
    bool operator==(const LootSelectData&) const = default;
};

// What opening a case gave. If `item` is null, nothing was given, and the player still has the case.
struct LootRoll {
    Ptr<GachaItem> item;
    int value = -1;  // value of the option that the item came from
    explicit operator bool() const { return bool(item); }
};

// The player's items, without robots, currencies and what is in the stash. Most of them are only counted, in `Stock`.
// Running boosts, loot cases and items that expire have collections of their own.
class ItemInventory : public Stock {
public:
    template <class Key, class Entry>
    using Held = OrderedMap<Key, Ptr<Entry>>;
    template <class Entry>
    using List = std::vector<Ptr<Entry>>;

    ItemInventory();
    ~ItemInventory();
    void Clear();
    std::string Pack() const;
    void LoadData(std::string_view text);  // keeps entries that it can't read

    // One slot for each type of boost; the last one is for versus boosts. A running boost is a copy with its own timer.
    List<TimedBoost> m_ActiveBoostCollection;
    Held<GachaType, OwnedGacha> m_OwnedGachaInventory;
    Held<GachaType, TimedGacha> m_TimedGachaInventory;
    OrderedMap<eGachaSharedKeysType, int> m_SharedKeys;  // number of keys; each type opens several kinds of cases
    TimedList<OwnedAlliancePointMultiplierItem> m_OwnedAlliancePointMultiplierItem;  // one entry for each unit
    TimedList<OwnedBadgeItem> m_OwnedBadgeItem;
    TimedList<OwnedIconicPoints> m_OwnedIconicPoints;  // one entry for each source and end
    TimedList<OwnedGachaReRoll> m_OwnedGachaReRollList;

    bool Use(const Thing& thing, int count = 1);                        // uses up that many; false if there are fewer
    static std::vector<Thing> CoresFor(const CharacterDetails& robot);  // overdrive cores that fit the robot
    // Cores that the player has and the robot can take.
    int GetValidCharacterItems(const Ptr<CharacterDetails>& robot) const;

    // --- running boosts. `Equip` takes a boost out of the stock; the caller then puts it into its slot.
    Ptr<TimedBoost> Equip(const Thing& boost);
    void AddBoostToActiveCollection(const Ptr<TimedBoost>& boost);
    // Running boosts of these types end when a boost of `type` starts.
    static std::vector<eBoostType> GetBoostTypesOverridden(eBoostType type);
    List<BoostBase> GetActiveBoostsOfTypes(const std::vector<eBoostType>& types) const;
    Ptr<BoostBase> GetActiveBoost(eBoostType type) const;
    Ptr<VersusBoostBase> GetActiveVersusBoost() const;

    // --- items that expire
    // `id` is the id of the reward that gives the multiplier. The alliance accepts it only once.
    bool AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type, const std::string& id = "");
    int GetAlliancePointMultiplierCount(eAlliancePointMultiplierItemType type) const;

    bool AddBadge(eBadgeType type);  // a second badge of the same type restarts the time
    Ptr<OwnedBadgeItem> GetBadge(eBadgeType type) const;

    bool AddIconicPoints(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    std::int64_t GetIconicPoints() const;
    void UpdateIconicPoints();  // sends the number of valid points to the player's public profile
    void UpdateTimers();        // removes what has expired, running boosts too; menus call it every 0.75 s

    // --- loot cases: what the player has
    void AddGacha(GachaType type, int quantity);
    void AddGachaShards(GachaType type, int shards);
    void AddGachaSharedKeys(eGachaSharedKeysType type, int quantity);
    Ptr<OwnedGacha> GetGacha(GachaType type) const;
    Ptr<TimedGacha> GetTimedGacha(GachaType type) const;
    int GetGachaQuantity(GachaType type) const;
    int GetTimedGachaQuantity(GachaType type) const;
    // The player has a case of this type, shards of one, or keys for it.
    bool GetGachaQuantityDisplay(GachaType type) const;
    int GetGachaShards(GachaType type) const;
    int GetGachaSharedKeysCount(eGachaSharedKeysType type) const;
    int CalculateQtySharedKeysTypeGacha(const Gacha& gacha) const;  // how many cases the player's keys can open
    int GetAllGachaClaimStateQuantity(eGachaTabType tab) const;
    std::vector<LootSelectData> GetGachaClaimList(eGachaTabType tab, bool all) const;
    std::vector<GachaType> GetOwnedGacha(int amount, eGachaTabType tab, bool all) const;
    void RemoveGacha(GachaType type);
    void RemoveGachaShards(GachaType type, int shards);  // -1: all
    void ConvertGachaShardsToPremiuimShards();           // turns the shards beyond a full case into premium shards
    void ConvertGachaShardsToGachaSharedKeys();

    // --- loot cases: opening them. `ClaimGacha` draws the content and removes the case. `DelayedClaimGacha` then gives
    // the content to the player. Until then, the content is saved with the inventory, so that nothing is lost if the
    // game closes.
    LootRoll ClaimGacha(const Ptr<OwnedGacha>& gacha);
    LootRoll ClaimTimedGacha(const Ptr<TimedGacha>& gacha);
    LootRoll RerollGacha(const Gacha& gacha, const LootRoll& previous);  // the new item never has a lower value
    void DelayedClaimGacha(const List<GachaItem>& items, GachaType type, bool claimAll, bool rerolled, int openCount);
    void DelayClaimTimedGacha(const List<GachaItem>& items, GachaType type, bool claimAll);
    void TellOfFinds();       // tells other players of good robots that this player got and kept
    void HandOverLeftLoot();  // gives what an earlier run drew but didn't hand over
    LootRoll ProcessGacha(const Gacha& gacha, int minValue, const Ptr<GachaItem>& previous) const;
    bool CheckInRecievedGachaItems(const GachaItem& item, eGachaContentType content) const;

    int GetOwnedRerollCount(eSeasonPassType type) const;
    bool CheckRerollInventoryCountLimit(eSeasonPassType type, int count) const;
    int GetGachaRerollCountTotal() const;
    std::vector<ItemInfo> GetRerollItems() const;
    void ValidateFromSeasonPassCollection();

protected:
    void Changed(const Thing& thing, int before, int now) override;

private:
    const GachaItemOption* CalculateGachaOptions(const Gacha& gacha) const;
    Ptr<GachaItem> CalculateGachaItem(const GachaItemOption& option, const Gacha& gacha,
                                      const Ptr<GachaItem>& previous) const;
    Ptr<GachaItem> PityItem(const Gacha& gacha) const;
    void NoteRobot(const Gacha& gacha, const Ptr<GachaItem>& item);
    void HandOver(const List<GachaItem>& items, GachaType type);
    void ConsumeGacha(const Ptr<OwnedGacha>& gacha);
    void ConsumeGachaSharedKeys(eGachaSharedKeysType type, int quantity);
    void HoldCasesOf(eGachaSharedKeysType type);  // adds an entry for each case that opens only with these keys

    // Robots for `TellOfFinds`, with the cases that they came from.
    std::vector<std::pair<Ptr<GachaItem>, GachaType>> found_;
    // Items that were drawn but not given to the player: in this run, and in an earlier one.
    List<GachaItem> drawn_, left_;
    // These read an entry of the save. They return false if this version doesn't know the entry.
    bool ReadEntry(int section, std::string_view entry);
    bool ReadSlot(eItemCategory family, std::string_view text);
    // Entries that this version doesn't know, by section; saved again for a newer version.
    std::array<std::string, 23> unread_;
};
