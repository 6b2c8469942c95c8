#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class COwnedCharacter;
class GachaItem;
class ItemInfo;
class LevelUpMaterial;
class OwnedItem;
class RewardItem;
class SavedSubscription;
class StorePurchase;
struct SquadInfo;
enum class GachaType : int;
enum class eCurrency : int;
enum class eItemCategory : int;

// What the player gains and spends. Most events are raised after the change.
struct EconomyEvents {
    using Rewards = std::vector<RewardItem>;

    static inline Event<const ItemInfo&, int /*count*/> OnItemGiven;
    static inline Event<const CharacterDetails&, bool /*not the first copy*/> OnRobotGiven;
    // The player got further copies of a robot, and these rewards for them.
    static inline Event<const CharacterDetails&, const Rewards&> OnRobotDoubled;
    static inline Event<const Rewards&> OnLevelReached;
    struct LootDraw {
        GachaType type{};
        bool all = false, again = false;  // `all`: the player opened all cases at once; `again`: the draw was a reroll
        int count = 1;                    // how often this one case was drawn: 1, and one more for each reroll
    };
    static inline Event<const GachaItem&, const LootDraw&> OnLootOpened;
    static inline Event<GachaType> OnCaseEmptied;
    static inline Event<const SavedSubscription&, const GachaItem&> OnSubscriptionCollected;
    static inline Event<const StorePurchase&> OnPurchase;  // a purchase has ended, successfully or not

    static inline Event<const SquadInfo&> OnRobotFound;
    // The player did or got something that counts towards the overall progress.
    static inline Event<eItemCategory, int /*type*/, float /*count*/> OnProgress;
    static inline Event<GachaType, std::int64_t /*seconds*/> OnFreeCaseRuns;
    static inline Event<std::int64_t /*seconds since 1970*/> OnSeasonPassEnds;

    static inline Event<const std::string& /*title*/, const std::string& /*id*/> OnRewardMailed;
    struct Upgrade {
        bool isRank = false;
        int materials = 0, experience = 0, cost = 0;
        const LevelUpMaterial* first = nullptr;  // the first material; null for a rank
    };
    static inline Event<const CharacterDetails&, const Upgrade&> OnRobotUpgraded;
    static inline Event<const CharacterDetails&, const ItemInfo& /*material*/> OnRobotOverdriven;
    static inline Event<const CharacterDetails&, const ItemInfo& /*kit*/, int /*held*/, int /*used*/> OnKitUsed;
    // The player paid to end the robot's cooldown.
    static inline Event<const COwnedCharacter&, eCurrency, int /*price*/> OnRestPaid;
    static inline Event<> OnRested;
    // Given currency and amount, received currency and amount.
    static inline Event<eCurrency, int, eCurrency, int> OnMoneyExchanged;
    static inline Event<eCurrency, int /*including what had no room; below 0: paid*/> OnMoneyMoved;
    // Shards of one loot case became shards of another, or keys for several cases.
    struct Conversion {
        GachaType from{};
        int given = 0;
        std::string into;
        int got = 0;
        bool isKey = false;
    };
    static inline Event<const Conversion&> OnShardsConverted;

    static inline Event<eCurrency, int /*amount*/, bool /*the player takes it all the same*/> OnOverflowAnswered;
    static inline Event<const std::vector<Ptr<OwnedItem>>&> OnStashSold;
    static inline Event<const OwnedItem&, bool /*taken; false: expired*/> OnStashLeft;
    // The stash was cleared, because the save had too many things in it.
    static inline Event<int /*things*/> OnStashCleared;
};
