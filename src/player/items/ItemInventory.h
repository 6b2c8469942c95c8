#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/GachaTypes.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "player/items/Stock.h"
#include "player/items/TimedList.h"
#include "robots/SquadInfo.h"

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
class ShardCompletionManager;
class TimedBoost;
class TimedGacha;
class VersusBoostBase;
enum class eAlliancePointMultiplierItemType : int;
enum class eBadgeType : int;
enum class eBoostType : int;
enum class eGameMode : int;
enum class ePointSource : int;
enum class eSeasonPassType : int;

struct LootSelectData {
    GachaType Type = GachaType::MAX;
    int Count = 0;
    bool operator==(const LootSelectData&) const = default;
};

// What opening a loot case gave. If `item` is null, no case was opened or used up.
struct LootRoll {
    Ptr<GachaItem> item;
    int value = -1;
    explicit operator bool() const { return bool(item); }
};

// The player's items, without robots, currencies and what is in the stash. Most of them are only counted, in `Stock`.
class ItemInventory : public Stock {
public:
    template <class Key, class Entry>
    using Held = OrderedMap<Key, Ptr<Entry>>;
    template <class Entry>
    using List = std::vector<Ptr<Entry>>;

    ItemInventory();
    ~ItemInventory();
    // Deletes the stored `m_GachaPityCount`, so that another player on this machine doesn't inherit it.
    static void ForgetLuck();
    void Clear();
    std::string Pack() const;
    void LoadData(std::string_view text);  // keeps entries that it can't read

    // One slot for each type of boost; the last one is for versus boosts.
    List<TimedBoost> m_ActiveBoostCollection;
    Held<GachaType, OwnedGacha> m_OwnedGachaInventory;
    Held<GachaType, TimedGacha> m_TimedGachaInventory;
    OrderedMap<eGachaSharedKeysType, int> m_SharedKeys;  // number of keys; each type opens several kinds of cases
    TimedList<OwnedAlliancePointMultiplierItem> m_OwnedAlliancePointMultiplierItem;  // one entry for each unit
    TimedList<OwnedBadgeItem> m_OwnedBadgeItem;
    TimedList<OwnedIconicPoints> m_OwnedIconicPoints;  // one entry for all points that have the same source and end
    TimedList<OwnedGachaReRoll> m_OwnedGachaReRollList;

    std::vector<SquadInfo> m_RecievedGachaItems;
    int m_GachaPityCount = 0;  // weak robots since the last one of 3 stars or more; only some loot cases count

    bool Use(const Thing& thing, int count = 1);  // false if the player has fewer
    static std::vector<Thing> CoresFor(const CharacterDetails& robot);
    int GetValidCharacterItems(const Ptr<CharacterDetails>& robot) const;

    Ptr<TimedBoost> Equip(const Thing& boost);
    void AddBoostToActiveCollection(const Ptr<TimedBoost>& boost);
    // Running boosts of these types end when a boost of `type` starts.
    static std::vector<eBoostType> GetBoostTypesOverridden(eBoostType type);
    List<BoostBase> GetActiveBoostsOfTypes(const std::vector<eBoostType>& types) const;
    Ptr<BoostBase> GetActiveBoost(eBoostType type) const;
    Ptr<VersusBoostBase> GetActiveVersusBoost() const;

    bool AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type, const std::string& id = "");
    int GetAlliancePointMultiplierCount(eAlliancePointMultiplierItemType type) const;

    bool AddBadge(eBadgeType type);  // a second badge of the same type restarts the time
    Ptr<OwnedBadgeItem> GetBadge(eBadgeType type) const;

    bool AddIconicPoints(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra);
    std::int64_t GetIconicPoints() const;
    void UpdateIconicPoints();
    void UpdateTimers();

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
    int CalculateQtySharedKeysTypeGacha(const Gacha& gacha) const;
    // The player's shards in the loot case that fights of this mode fill; -1 if the mode has no such case.
    int GetTotalGachaShards(eGameMode mode) const;
    std::vector<Ptr<Gacha>> GetGachaList(eGachaTabType tab) const;
    int GetAllGachaClaimStateQuantity(eGachaTabType tab) const;
    std::vector<LootSelectData> GetGachaClaimList(eGachaTabType tab, bool all) const;
    std::vector<GachaType> GetOwnedGacha(int amount, eGachaTabType tab, bool all) const;
    void RemoveGacha(GachaType type);
    void CompleteShards(ShardCompletionManager& completion);
    void RemoveGachaShards(GachaType type, int shards);  // `shards`: -1 for all
    void ConvertGachaShardsToPremiuimShards();
    void ConvertGachaShardsToGachaSharedKeys();

    // `ClaimGacha` draws the content and removes the case. `RewardAnalyser` then gives the content to the player. Until
    // then, the content is saved with the inventory.
    LootRoll ClaimGacha(const Ptr<OwnedGacha>& gacha);
    LootRoll ClaimTimedGacha(const Ptr<TimedGacha>& gacha);
    LootRoll RerollGacha(const Gacha& gacha, const LootRoll& previous);  // the new item never has a lower value
    void TellOfFinds();  // tells other players of good robots that this player got and kept
    void HasGiven(const Ptr<GachaItem>& item, GachaType type);
    // Loot that was drawn before this start of the program, but not given to the player yet.
    List<GachaItem> TakeLeft() { return std::exchange(left_, {}); }
    LootRoll ProcessGacha(const Gacha& gacha, int minValue, const Ptr<GachaItem>& previous) const;
    // Cases whose names say the stars of their robots hold a new one after a copy, as long as the player misses one.
    bool IsNewRobotCertain(const Gacha& gacha) const;
    bool CheckInRecievedGachaItems(const GachaItem& item, eGachaContentType content) const;

    int GetOwnedRerollCount(eSeasonPassType type) const;
    bool CheckRerollInventoryCountLimit(eSeasonPassType type, int count) const;
    int GetGachaRerollCountTotal() const;
    std::vector<ItemInfo> GetRerollItems() const;
    void ValidateFromSeasonPassCollection();

protected:
    void Changed(const Thing& thing, int before, int now) override;

private:
    static constexpr const char* PitySetting = "gachaPityTimerCnt";
    bool IsBefore(const Gacha& a, const Gacha& b) const;
    const GachaItemOption* CalculateGachaOptions(const Gacha& gacha) const;
    Ptr<GachaItem> CalculateGachaItem(const GachaItemOption& option, const Gacha& gacha,
                                      const Ptr<GachaItem>& previous) const;
    List<GachaItem> CandidatesOf(const GachaItemOption& option, const Gacha& gacha) const;
    bool Has(const SquadInfo& robot, int copies) const;
    Ptr<GachaItem> PityItem(const Gacha& gacha) const;
    void NoteRobot(const Gacha& gacha, const Ptr<GachaItem>& item);
    void AddRecievedGachaItems(const GachaItem& item);
    void ManageGachaPityCount(const GachaItem& item);
    void ConsumeGacha(const Ptr<OwnedGacha>& gacha);
    void ConsumeGachaSharedKeys(eGachaSharedKeysType type, int quantity);
    void HoldCasesOf(eGachaSharedKeysType type);

    std::vector<std::pair<Ptr<GachaItem>, GachaType>> found_;
    List<GachaItem> drawn_, left_;
    bool ReadEntry(int section, std::string_view entry);
    bool ReadSlot(eItemCategory family, std::string_view text);
    // Entries of the save that this version can't read, by section. They are saved again.
    std::array<std::string, 23> unread_;
};
