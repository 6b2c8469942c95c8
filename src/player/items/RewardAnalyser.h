#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/CharacterTypes.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "player/items/RewardItem.h"
#include "ui/PopupManager.h"

enum class GachaType : int;
class GachaItem;
enum class eGameMode : int;

struct CachedReward {
    eGameMode Mode{};
    std::string Title, Info;
    std::vector<RewardItem> Rewards;
    std::vector<RewardItem> Boxes{};
    bool IsPromise = false;  // the player will get the rewards later
    FIELDS(Mode, Title, Info, Rewards, Boxes, IsPromise)
    bool IsByItself() const { return IsPromise || !Boxes.empty(); }
};
struct OverdriveInfo {
    eCharacterNames ID = eCharacterNames::None;
    eRarity Rarity = eRarity::NONE;
    int Count = 0;                  // copies beyond the first
    std::vector<RewardItem> Items;  // what the copies gave the player, and what boosts added
    FIELDS(ID, Rarity, Count, Items)
};

// Most of what the player gains goes through here: rewards of all modes, loot, level-ups and purchases.
class RewardAnalyser {
public:
    static int WithBoosts(const ItemInfo& item, int count);  // `count` and what boosts add to it
    static void ProcessItem(const ItemInfo& item, int count);
    static void ProcessItem(const GachaItem& item);
    static std::vector<RewardItem> AsGivenNow(std::vector<RewardItem> rewards);
    static void ProcessRewardList(const std::vector<RewardItem>& rewards, float multiplier = 1);

    // Takes back an item that a reroll replaces.
    static void RerollItem(const ItemInfo& item, int count);
    static void RerollRewardList(const std::vector<Ptr<GachaItem>>& items);

    using Loot = std::vector<Ptr<GachaItem>>;
    static void DelayedClaimGacha(const Loot& items, GachaType type, bool claimAll, bool rerolled, int openCount);
    static void DelayClaimTimedGacha(const Loot& items, GachaType type, bool claimAll);
    // Gives loot that was drawn before this start of the program, but not given to the player yet.
    static void HandOverLeftLoot();

    // Puts the rewards into the inbox until `endTimeStamp` (milliseconds since 1970; 0: for ever). Returns false if
    // there are no rewards.
    static bool AddRewardToInbox(const std::vector<RewardItem>& rewards, const std::string& rewardName,
                                 const std::string& msg, const std::string& inboxID, std::int64_t endTimeStamp);

    static const RewardItem* GetAllianceMultiplierReward(const std::vector<RewardItem>& rewards);

    // For rewards that the player gets at once and is shown later. Modes other than QUEST and MAX are ignored.
    static void CacheRewards(eGameMode mode, const std::string& title, const std::string& info,
                             const std::vector<RewardItem>& rewards);
    // Announces rewards in a popup, but gives nothing: the player gets them later. `info` says when.
    static void CachePromise(const std::string& title, const std::string& info, const std::vector<RewardItem>& rewards);
    static void CacheBoxes(const std::string& title, const std::vector<RewardItem>& contents,
                           const std::vector<RewardItem>& boxes);
    static bool IsCached() { return !cachedRewards.empty(); }
    static bool IsCached(eGameMode mode);
    static bool DisplayCachedRewards(eGameMode mode, const PopupCallback& callback);
    // Gives the rewards for further copies of a robot; call it before adding these copies.
    static void ProcessOverdrive(eCharacterNames id, eRarity rarity, int count);
    static void TakeBackOverdrive(eCharacterNames id, eRarity rarity, int count);
    static void CacheOverdrive(eCharacterNames id, eRarity rarity, int count);
    static bool DisplayOverdriveRewards(const PopupCallback& callback);
    // Drops rewards that the player hasn't been shown, because another save replaces the present one.
    static void ClearQueues();
    static Event<const CachedReward&, const PopupCallback&> OnShowCachedReward;
    static Event<const OverdriveInfo&, const std::vector<ItemInfo>&, const PopupCallback&> OnShowOverdriveReward;

    static std::vector<CachedReward> cachedRewards;
    static std::vector<OverdriveInfo> overdriveRewards;
};
