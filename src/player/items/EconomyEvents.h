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

// What comes to the player, and what he makes of it. Each is told when it is done.
struct EconomyEvents {
    using Rewards = std::vector<RewardItem>;

    // --- it comes
    static inline Event<const ItemInfo&, int /*count*/> OnItemGiven;
    static inline Event<const CharacterDetails&, bool /*he had one*/> OnRobotGiven;
    static inline Event<const CharacterDetails&, const Rewards&> OnRobotDoubled;  // what further copies bring
    static inline Event<const Rewards&> OnLevelReached;
    struct LootDraw {
        GachaType type{};
        bool all = false, again = false;  // of all his cases; a second try
        int count = 1;                    // tries with this case
    };
    static inline Event<const GachaItem&, const LootDraw&> OnLootOpened;
    static inline Event<GachaType> OnCaseEmptied;  // what was in it comes next
    static inline Event<const SavedSubscription&, const GachaItem&> OnSubscriptionCollected;
    static inline Event<const StorePurchase&> OnPurchase;  // an attempt that has come to its end, whatever that was

    static inline Event<const SquadInfo&> OnRobotFound;                            // in a case
    static inline Event<eItemCategory, int /*type*/, float /*count*/> OnProgress;  // it counts for how far he is
    static inline Event<GachaType, std::int64_t /*seconds*/> OnFreeCaseRuns;       // until there is another one
    static inline Event<std::int64_t /*seconds since 1970*/> OnSeasonPassEnds;     // at that time

    // --- it changes
    static inline Event<const std::string& /*title*/, const std::string& /*id*/> OnRewardMailed;  // into the inbox
    struct Upgrade {
        bool isRank = false;
        int materials = 0, experience = 0, cost = 0;
        const LevelUpMaterial* first = nullptr;  // of the materials; null for a rank
    };
    static inline Event<const CharacterDetails&, const Upgrade&> OnRobotUpgraded;
    static inline Event<const CharacterDetails&, const ItemInfo& /*material*/> OnRobotOverdriven;
    static inline Event<const CharacterDetails&, const ItemInfo& /*kit*/, int /*held*/, int /*used*/> OnKitUsed;
    static inline Event<const COwnedCharacter&, eCurrency, int /*price*/> OnRestPaid;  // it need not rest any more
    static inline Event<> OnRested;                                                    // a robot may fight others again
    static inline Event<eCurrency, int, eCurrency, int> OnMoneyExchanged;              // what he gave, what he got
    static inline Event<eCurrency, int /*also what found no room; below 0: paid*/> OnMoneyMoved;
    struct Conversion {  // shards of one loot case became those of another, or keys for several
        GachaType from{};
        int given = 0;
        std::string into;
        int got = 0;
        bool isKey = false;
    };
    static inline Event<const Conversion&> OnShardsConverted;

    // --- what had no room
    static inline Event<eCurrency, int /*amount*/, bool /*he takes it*/> OnOverflowAnswered;  // part of it is lost
    static inline Event<const std::vector<Ptr<OwnedItem>>&> OnStashSold;
    static inline Event<const OwnedItem&, bool /*taken, else its time was over*/> OnStashLeft;
    static inline Event<int /*things*/> OnStashCleared;  // there were far too many
};
