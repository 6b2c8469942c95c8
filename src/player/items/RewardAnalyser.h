#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/CharacterTypes.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "player/items/RewardItem.h"
#include "ui/PopupManager.h"

class GachaItem;
class StoreDataItem;
struct StoreCustomer;
enum class eGameMode : int;

// Rewards that were given already, or are promised, and wait for a screen to show them.
struct CachedReward {
    eGameMode Mode{};
    std::string Title, Info;
    std::vector<RewardItem> Rewards;
    std::vector<RewardItem> Boxes{};  // that held them
    bool IsPromise = false;           // they come later
    FIELDS(Mode, Title, Info, Rewards, Boxes, IsPromise)
    bool IsByItself() const { return IsPromise || !Boxes.empty(); }  // shares no window with others
};
struct OverdriveInfo {
    eCharacterNames ID = eCharacterNames::None;
    eRarity Rarity = eRarity::NONE;
    int Count = 0;                  // copies beyond the first
    std::vector<RewardItem> Items;  // what they have brought, with the boosts of that moment
    FIELDS(ID, Rarity, Count, Items)
};

// The one door through which anything reaches the player: rewards of every mode, loot, level-ups and purchases.
// Where they come from tell those who give them (MapEvents, GoalEvents): the wallet would have no use for it.
class RewardAnalyser {
public:
    static int WithBoosts(const ItemInfo& item, int count);  // what he gets while boosts work
    static void ProcessItem(const ItemInfo& item, int count);
    static void ProcessItem(const GachaItem& item);
    // For telling him later: by then other boosts may run than those that have added to it.
    static std::vector<RewardItem> AsGivenNow(std::vector<RewardItem> rewards);
    // Only what is certain by now.
    static void ProcessRewardList(const std::vector<RewardItem>& rewards, float multiplier = 1);

    // What was bought: so many packs, counted for the product's limit. `choice`: which bundle of a container. Returns
    // what has come of it, one by one.
    static std::vector<RewardItem> ProcessStoreItem(const StoreDataItem& storeItem, int count, int choice,
                                                    const StoreCustomer& customer);

    // Takes back what a second try replaces.
    static void RerollItem(const ItemInfo& item, int count);
    static void RerollRewardList(const std::vector<Ptr<GachaItem>>& items);

    // For the player to collect there, until `endTimeStamp` (milliseconds since 1970, 0: for ever). With an id it comes
    // once. False when there is nothing to give.
    static bool AddRewardToInbox(const std::vector<RewardItem>& rewards, const std::string& rewardName,
                                 const std::string& msg, const std::string& inboxID, std::int64_t endTimeStamp);

    static const RewardItem* GetAllianceMultiplierReward(const std::vector<RewardItem>& rewards);

    // --- shown later. The rewards themselves are given at once; who closes the game meanwhile hears of them at the
    // next start (UntoldRewards).
    static void CacheRewards(eGameMode mode, const std::string& title, const std::string& info,
                             const std::vector<RewardItem>& rewards);
    // What comes later; `info` says when.
    static void CachePromise(const std::string& title, const std::string& info, const std::vector<RewardItem>& rewards);
    static void CacheBoxes(const std::string& title, const std::vector<RewardItem>& contents,
                           const std::vector<RewardItem>& boxes);
    static bool IsCached() { return !cachedRewards.empty(); }
    static bool IsCached(eGameMode mode);
    static bool DisplayCachedRewards(eGameMode mode, const PopupCallback& callback);
    static void ProcessOverdrive(eCharacterNames id, eRarity rarity, int count);  // before the robots are added
    static void TakeBackOverdrive(eCharacterNames id, eRarity rarity, int count);
    static void CacheOverdrive(eCharacterNames id, eRarity rarity, int count);
    static bool DisplayOverdriveRewards(const PopupCallback& callback);
    static void ClearQueues();  // another player
    // The popups that show them.
    static Event<const CachedReward&, const PopupCallback&> OnShowCachedReward;
    static Event<const OverdriveInfo&, const std::vector<ItemInfo>&, const PopupCallback&> OnShowOverdriveReward;

    static std::vector<CachedReward> cachedRewards;
    static std::vector<OverdriveInfo> overdriveRewards;
};
