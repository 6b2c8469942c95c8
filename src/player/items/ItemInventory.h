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

// One kind of loot case and how many of it to open.
struct LootSelectData {
    GachaType Type = GachaType::MAX;
    int Count = 0;
    bool operator==(const LootSelectData&) const = default;
};

// What opening a case gave. No item: nothing was given, and the case is still there.
struct LootRoll {
    Ptr<GachaItem> item;
    int value = -1;  // of the option that it came from
    explicit operator bool() const { return bool(item); }
};

// All that the player holds but robots and currencies. Most of it is held by the unit, as a stock of things. Beside it
// stand what has a life of its own: the boosts that run, the loot cases, and what ends by itself.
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
    void LoadData(std::string_view text);  // what can't be read is kept as it is, and harms nothing else

    // By slot: one for each type, and the last for those of versus. A running boost is a copy, which has its time.
    List<TimedBoost> m_ActiveBoostCollection;
    Held<GachaType, OwnedGacha> m_OwnedGachaInventory;
    Held<GachaType, TimedGacha> m_TimedGachaInventory;
    OrderedMap<eGachaSharedKeysType, int> m_SharedKeys;  // how many of each: they open several kinds of cases
    TimedList<OwnedAlliancePointMultiplierItem> m_OwnedAlliancePointMultiplierItem;  // an entry a unit
    TimedList<OwnedBadgeItem> m_OwnedBadgeItem;
    TimedList<OwnedIconicPoints> m_OwnedIconicPoints;  // an entry for each source and end
    TimedList<OwnedGachaReRoll> m_OwnedGachaReRollList;

    bool Use(const Thing& thing, int count = 1);  // takes that many, if there are, and tells the quests
    static std::vector<Thing> CoresFor(const CharacterDetails& robot);     // those that drive it
    int GetValidCharacterItems(const Ptr<CharacterDetails>& robot) const;  // overdrives that it can still take

    // --- running boosts. Equipping takes a unit out; the boost it gives goes into its slot.
    Ptr<TimedBoost> Equip(const Thing& boost);
    void AddBoostToActiveCollection(const Ptr<TimedBoost>& boost);
    static std::vector<eBoostType> GetBoostTypesOverridden(eBoostType type);  // the slots that such a boost empties
    List<BoostBase> GetActiveBoostsOfTypes(const std::vector<eBoostType>& types) const;
    Ptr<BoostBase> GetActiveBoost(eBoostType type) const;
    Ptr<VersusBoostBase> GetActiveVersusBoost() const;

    // --- what is held for a time
    // With its reward's own id the alliance takes it once, however often that was given.
    bool AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type, const std::string& id = "");
    int GetAlliancePointMultiplierCount(eAlliancePointMultiplierItemType type) const;

    bool AddBadge(eBadgeType type);  // a second one of a kind lasts anew
    Ptr<OwnedBadgeItem> GetBadge(eBadgeType type) const;

    bool AddIconicPoints(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    std::int64_t GetIconicPoints() const;
    void UpdateIconicPoints();  // tells how many are valid, for the player's public profile
    void UpdateTimers();        // lets go of what is over, running boosts too; the menus ask for it every 0.75 s

    // --- loot cases: what there is
    void AddGacha(GachaType type, int quantity);
    void AddGachaShards(GachaType type, int shards);
    void AddGachaSharedKeys(eGachaSharedKeysType type, int quantity);
    Ptr<OwnedGacha> GetGacha(GachaType type) const;
    Ptr<TimedGacha> GetTimedGacha(GachaType type) const;
    int GetGachaQuantity(GachaType type) const;
    int GetTimedGachaQuantity(GachaType type) const;
    bool GetGachaQuantityDisplay(GachaType type) const;  // a case, some shards of one, or keys for it
    int GetGachaShards(GachaType type) const;
    int GetGachaSharedKeysCount(eGachaSharedKeysType type) const;
    int CalculateQtySharedKeysTypeGacha(const Gacha& gacha) const;  // how many the keys pay for
    int GetAllGachaClaimStateQuantity(eGachaTabType tab) const;
    std::vector<LootSelectData> GetGachaClaimList(eGachaTabType tab, bool all) const;
    std::vector<GachaType> GetOwnedGacha(int amount, eGachaTabType tab, bool all) const;
    void RemoveGacha(GachaType type);
    void RemoveGachaShards(GachaType type, int shards);  // -1: all
    void ConvertGachaShardsToPremiuimShards();           // those beyond a case's last full set
    void ConvertGachaShardsToGachaSharedKeys();

    // --- loot cases: opening them. The claim draws and takes the case, DelayedClaimGacha hands the content over. In
    // between the content is saved with the inventory, so that a run which ends there loses nothing.
    LootRoll ClaimGacha(const Ptr<OwnedGacha>& gacha);
    LootRoll ClaimTimedGacha(const Ptr<TimedGacha>& gacha);
    LootRoll RerollGacha(const Gacha& gacha, const LootRoll& previous);  // never of less value
    void DelayedClaimGacha(const List<GachaItem>& items, GachaType type, bool claimAll, bool rerolled, int openCount);
    void DelayClaimTimedGacha(const List<GachaItem>& items, GachaType type, bool claimAll);
    void TellOfFinds();       // to others: of the robots that he has kept
    void HandOverLeftLoot();  // what an earlier run drew and did not hand over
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
    void HoldCasesOf(eGachaSharedKeysType type);  // that these keys open

    std::vector<std::pair<Ptr<GachaItem>, GachaType>> found_;  // robots that nobody has heard of yet
    List<GachaItem> drawn_, left_;  // not handed over yet: of this run, and of an earlier one
    // Entries of the save; false when this version can't read one.
    bool ReadEntry(int section, std::string_view entry);
    bool ReadSlot(eItemCategory family, std::string_view text);
    std::array<std::string, 23> unread_;  // such entries, by section
};
