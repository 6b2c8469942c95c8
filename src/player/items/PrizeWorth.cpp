#include "player/items/PrizeWorth.h"

#include <algorithm>
#include <cmath>

#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "player/AccountLevel.h"
#include "player/COwnedCharacter.h"
#include "player/MaterialNeed.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/CaseContent.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/RewardTables.h"
#include "player/items/StockItem.h"
#include "player/items/TimedItems.h"
#include "player/items/Warehouse.h"
#include "robots/CharMasterCollection.h"

namespace {

// What one unit sells for; 0 if it can't be sold.
int PriceOf(const RewardItem& item) {
    auto definition = ItemFamily::Find({item.m_ItemCategory, item.m_subType1, item.m_subType2});
    return definition ? definition->m_SellingCost : 0;
}

// How many sizes of such items players need: tiers of gear, and sizes of kits. 0 for items without sizes.
int SizesOf(eItemCategory category) {
    if (category == eItemCategory::CHAR_LEVELUP_MATERIAL) return Number(eTierType::TIER_5);
    if (category == eItemCategory::CHAR_RANKUP_MATERIAL) return Number(eTierType::TIER_4);
    return category == eItemCategory::HEAL_REVIVE_KIT ? Number(eHealKitType::REVIVE_KIT) : 0;
}

RewardItem Larger(RewardItem item) {
    const int sizes = SizesOf(item.m_ItemCategory);
    const int size =
        item.m_ItemCategory == eItemCategory::HEAL_REVIVE_KIT ? item.m_subType1 % sizes + 1 : item.m_subType1;
    if (size >= sizes) return item;
    ++item.m_subType1;
    // Robots of all classes need basic gear of tiers 1 and 3, and advanced gear of tiers 2 and 4.
    if (item.m_ItemCategory == eItemCategory::CHAR_RANKUP_MATERIAL &&
        item.m_subType2 <= Number(eRankUpMaterialTypes::ADVANCED))
        item.m_subType2 = Number(size % 2 ? eRankUpMaterialTypes::ADVANCED : eRankUpMaterialTypes::BASIC);
    return item;
}

// The fewest stars of robots that are strong enough for the player's squad. It needs no robots of three stars once it
// has enough of five stars.
int FewestUsefulStars() {
    constexpr int LevelOfThreeStars = 15, Squad = 3;
    if (AccountLevel::OfPlayer() < LevelOfThreeStars) return Number(eRarity::STAR_1);
    int best = 0;
    if (PlayerData::Instance)
        for (const auto& [key, robot] : PlayerData::Instance->m_ownedCharacters)
            best += robot->m_RarityType == eRarity::STAR_5 || robot->m_RarityType == eRarity::STAR_6;
    return Number(best < Squad ? eRarity::STAR_3 : eRarity::STAR_4);
}

// Prizes stop growing at account level 44. The cash from fights on maps stops growing already at level 35.
int LevelForPrizes() { return std::min(AccountLevel::OfPlayer(), 44); }

// The cash that the player earns in so many minutes at the present account level. For beginners it is 0: their prizes
// are large enough.
double EarnedIn(double minutes) {
    constexpr int ByLevel = 90, Beginner = 4;
    return minutes * ByLevel * std::max(0, LevelForPrizes() - Beginner);
}

int RoundedCash(double amount) {
    const int step = amount < 1000 ? 10 : 100;
    return int(std::ceil(amount / step)) * step;
}

}  // namespace

// How many shards the player still needs for a case of this type that is only half full; 0 if there is none.
static int LackingShards(GachaType type) {
    const PlayerData* player = PlayerData::Instance;
    const Ptr<OwnedGacha> held = player ? player->m_PlayerInventory->m_ItemsInventory->GetGacha(type) : nullptr;
    return held && held->Shards() > 0 ? held->m_GachaRef->ShardLimit() - held->Shards() : 0;
}

RewardItem UsefulPrize(RewardItem prize) {
    constexpr int FirstCase = Number(GachaType::STAR1_SHARDS);  // the cases for two to five stars follow it
    const bool isCase =
        prize.m_ItemCategory == eItemCategory::GACHA || prize.m_ItemCategory == eItemCategory::GACHA_SHARDS;
    const bool isCore = prize.m_ItemCategory == eItemCategory::OVERDRIVE_MATERIAL;
    if (!prize.IsRobot() && !isCase && !isCore) return prize;
    int& type = prize.IsRobot() ? prize.m_subType2 : prize.m_subType1;
    const int first = isCase ? FirstCase : 0, own = type - first;
    if (own < Number(eRarity::STAR_1) || own >= Number(eRarity::STAR_4)) return prize;
    auto exists = [&](int stars) {
        return !prize.IsRobot() ||
               CharMasterCollection::Instance().GetCharacterValid(eCharacterNames(prize.m_subType1), eRarity(stars));
    };
    int stars = FewestUsefulStars();
    while (stars > own && !exists(stars)) --stars;
    if (stars <= own) return prize;
    // Fills the last case of weak robots first, because the player will get no more shards for it.
    const bool isOfShards = prize.m_ItemCategory == eItemCategory::GACHA_SHARDS;
    if (const int lacking = isOfShards ? LackingShards(GachaType(type)) : 0) prize.m_quantity = lacking;
    else type = first + stars;
    return prize;
}

RewardItem GrownPrize(RewardItem prize) {
    const int levels = LevelForPrizes() - 1;
    prize = UsefulPrize(prize);
    if (prize.IsMoney(eCurrency::Cash) || prize.IsMoney(eCurrency::MatchChips))
        prize.m_quantity += prize.m_quantity * levels / 5;
    if (prize.IsMoney(eCurrency::Gold)) prize.m_quantity += prize.m_quantity * levels / 100;
    if (SizesOf(prize.m_ItemCategory) == 0 || PriceOf(prize) == 0) return prize;
    const int count = prize.m_quantity, worth = count * PriceOf(prize) * (5 + levels) / 5;
    for (RewardItem next = Larger(prize); !next.Equals(prize) && count * PriceOf(next) <= worth; next = Larger(prize))
        prize = next;
    prize.m_quantity = worth / PriceOf(prize);
    return prize;
}

namespace {

double WorthOfCase(const Gacha& gacha) {
    double worth = 0;
    for (const GachaItemOption& option : gacha.m_GachaOption) {
        const auto weight = option.IsPool() ? &GachaItem::m_Weight : &GachaItem::m_probability;
        double total = 0, sum = 0;
        for (const Ptr<GachaItem>& item : GachaItem::ForLevel(option.Items(), AccountLevel::OfPlayer())) {
            const Ptr<GachaItem> found = AsFound(gacha, item);
            total += (*item).*weight;
            sum += (*item).*weight *
                   WorthToPlayer({found->m_ItemCategory, found->m_subType1, found->m_subType2, found->m_quantity});
        }
        if (total > 0) worth += option.m_probablity / 100.0 * sum / total;
    }
    return worth;
}

// `robot` is one that the player owns already.
double WorthOfCopy(const RewardItem& robot) {
    double worth = 0;
    if (auto given = Warehouse::Instance().MyOverDriveRwdData->GetRewardForRarity(eRarity(robot.m_subType2)))
        for (const RewardItem& item : given->CertainItems()) worth += WorthToPlayer(GrownPrize(item));
    return worth;
}

bool Owns(const PlayerData& player, const RewardItem& item) {
    const ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    if (item.m_ItemCategory == eItemCategory::BADGE) return bool(items.GetBadge(eBadgeType(item.m_subType1)));
    if (item.m_ItemCategory == eItemCategory::CHAR_OUTFIT)
        return player.m_PlayerInventory->Count({item.m_ItemCategory, item.m_subType1}) > 0;
    return bool(player.GetOwnedCharacter(eCharacterNames(item.m_subType1), eRarity(item.m_subType2)));
}

// True for an outfit or badge that the player has already.
bool IsOfNoUse(const RewardItem& item) {
    const bool isOutfitOrBadge =
        item.m_ItemCategory == eItemCategory::BADGE || item.m_ItemCategory == eItemCategory::CHAR_OUTFIT;
    return isOutfitOrBadge && PlayerData::Instance && Owns(*PlayerData::Instance, item);
}

double WorthOfOne(const RewardItem& item) {
    constexpr double Gold = 200, MatchChip = 2, Key = 30000;
    // Gear is worth so many times the price for which players sell it. The store asks 6 to 12 times that price.
    constexpr double ForLevels = 4, ForRanks = 6;
    const GachaWarehouse& cases = *Warehouse::Instance().MyGachaWarehouse;
    switch (item.m_ItemCategory) {
        case eItemCategory::CURRENCY:
            return item.IsMoney(eCurrency::Gold)         ? Gold
                   : item.IsMoney(eCurrency::Cash)       ? 1
                   : item.IsMoney(eCurrency::MatchChips) ? MatchChip
                                                         : 0;
        case eItemCategory::GACHA:
        case eItemCategory::GACHA_SHARDS: {
            const Ptr<Gacha> gacha = cases.GetGachaReference(GachaType(item.m_subType1));
            if (!gacha) return 0;
            const double parts = item.m_ItemCategory == eItemCategory::GACHA ? 1 : std::max(1, gacha->ShardLimit());
            return WorthOfCase(*gacha) / parts;
        }
        case eItemCategory::GACHA_SHARED_KEYS:
            return Key;
        case eItemCategory::CHARACTERS:
        case eItemCategory::BADGE:
        case eItemCategory::CHAR_OUTFIT:
            if (PlayerData::Instance && !Owns(*PlayerData::Instance, item)) return EarnedIn(PrizeMinutes::OfEvent);
            return item.IsRobot() ? WorthOfCopy(item) : 0;
        case eItemCategory::CHAR_LEVELUP_MATERIAL:
            return ForLevels * PriceOf(item);
        case eItemCategory::CHAR_RANKUP_MATERIAL:
            return ForRanks * PriceOf(item);
        default:
            return PriceOf(item);
    }
}

}  // namespace

static bool OwnsAllOf(GachaType type) {
    const Ptr<Gacha> gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type);
    return gacha && std::ranges::all_of(gacha->m_GachaOption, [](const GachaItemOption& option) {
               return std::ranges::all_of(option.Items(), [](const Ptr<GachaItem>& item) {
                   return Owns(*PlayerData::Instance, {item->m_ItemCategory, item->m_subType1, item->m_subType2, 1});
               });
           });
}

// True for gear, chips and cores that the player has no room for. Also for gear and chips that no robot needs, if the
// player keeps half of what there is room for, which is enough for new robots.
static bool IsSpare(const RewardItem& item) {
    const bool isCore = item.m_ItemCategory == eItemCategory::OVERDRIVE_MATERIAL;
    const bool isMaterial = isCore || item.m_ItemCategory == eItemCategory::CHAR_LEVELUP_MATERIAL ||
                            item.m_ItemCategory == eItemCategory::CHAR_RANKUP_MATERIAL;
    if (!isMaterial || PriceOf(item) == 0 || !PlayerData::Instance) return false;
    const ItemInventory& held = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    const Thing thing(item.m_ItemCategory, item.m_subType1, item.m_subType2);
    if (isCore) return !held.Fits(thing);
    const int half = ItemFamily::Unit(thing).QuantityMax / 2;
    return !held.Fits(thing) || (!held.Fits(thing, half) && !MaterialNeed::Of(ItemInfo(item)).robot);
}

// Shards that replace an item worth so much cash. A whole 4-Star Case of 6,000 shards replaces 180,000. A player who
// has all its robots gets a third as many shards, but of the 5-Star Case.
static RewardItem ShardsFor(const RewardItem& item, double worth) {
    constexpr int PriceOfShard = 30, Fewest = 50;
    const int shards = std::max(Fewest, int(worth / PriceOfShard));
    const bool isForFive = OwnsAllOf(GachaType::STAR4_SHARDS);
    return {eItemCategory::GACHA_SHARDS, Number(isForFive ? GachaType::STAR5_SHARDS : GachaType::STAR4_SHARDS), -1,
            isForFive ? shards / 3 : shards, item.m_probability};
}

static void ReplaceSpare(std::vector<RewardItem>& prize, double (*worth)(const RewardItem&)) {
    std::vector<RewardItem> useful;
    for (const RewardItem& old : prize) {
        const RewardItem item = UsefulPrize(old);
        const RewardItem next = IsSpare(item) ? ShardsFor(item, worth(item)) : item;
        auto same = std::ranges::find_if(useful, [&](const RewardItem& other) {
            return other.Equals(next) && other.m_probability == next.m_probability;
        });
        if (next.Equals(old) || same == useful.end()) useful.push_back(next);
        else same->m_quantity += next.m_quantity;
    }
    prize = std::move(useful);
}

void ReplaceSpareDrops(std::vector<RewardItem>& drops) {
    ReplaceSpare(drops, [](const RewardItem& item) { return double(item.m_quantity) * PriceOf(item); });
}

double WorthToPlayer(const RewardItem& prize) { return prize.m_quantity * WorthOfOne(prize); }

static void AddCashUpTo(double wanted, std::vector<RewardItem>& prize) {
    constexpr double Least = 0.3;
    const auto useless = std::erase_if(prize, [](auto& item) { return item.IsCertain() && IsOfNoUse(item); });
    double lacking = wanted;
    for (const RewardItem& item : prize) lacking -= WorthToPlayer(item);
    if (useless > 0) lacking = wanted * double(useless);
    if (lacking <= 0) return;
    auto cash = std::ranges::find_if(prize, [](const RewardItem& item) { return item.IsMoney(eCurrency::Cash); });
    if (cash != prize.end()) cash->m_quantity = RoundedCash(cash->m_quantity + lacking);
    // Doesn't add a little cash to a prize without any: beside something far more valuable, it would look like a joke.
    else if (lacking > Least * wanted) prize.emplace_back(eCurrency::Cash, RoundedCash(lacking));
}

void AddCashFor(std::vector<RewardItem>& prize, double minutes) {
    std::ranges::transform(prize, prize.begin(), UsefulPrize);
    if (const double wanted = EarnedIn(minutes); wanted > 0 && !prize.empty()) AddCashUpTo(wanted, prize);
    ReplaceSpare(prize, &WorthToPlayer);
}

void AddMoneyOf(const std::vector<RewardItem>& easier, std::vector<RewardItem>& harder) {
    for (const RewardItem& money : easier) {
        if (!money.IsMoney()) continue;
        auto same = std::ranges::find_if(
            harder, [&](const RewardItem& item) { return item.IsMoney(eCurrency(money.m_subType1)); });
        if (same == harder.end()) harder.push_back(money);
        else same->m_quantity = std::max(same->m_quantity, money.m_quantity);
    }
}

void AddCashAbove(const std::vector<RewardItem>& easier, std::vector<RewardItem>& harder) {
    auto worthOf = [](const std::vector<RewardItem>& prize) {
        double worth = 0;
        for (const RewardItem& item : prize) worth += WorthToPlayer(item);
        return worth;
    };
    const double least = worthOf(easier), more = least / 3;
    if (worthOf(harder) > least || more < 1) return;
    auto cash = std::ranges::find_if(harder, [](const RewardItem& item) { return item.IsMoney(eCurrency::Cash); });
    if (cash != harder.end()) cash->m_quantity = RoundedCash(cash->m_quantity + more);
    else harder.emplace_back(eCurrency::Cash, RoundedCash(more));
}

RewardItem PrizeFor(RewardItem prize, double minutes) {
    constexpr double MostTimes = 3, PriceOfXp = 5;
    const bool isXp = prize.m_ItemCategory == eItemCategory::XP;
    const double wanted = EarnedIn(minutes), worth = isXp ? prize.m_quantity * PriceOfXp : WorthToPlayer(prize);
    if (IsSpare(prize)) return ShardsFor(prize, std::max(wanted, worth));
    if (worth >= wanted || prize.m_ItemCategory == eItemCategory::NONE || prize.IsRobot()) return prize;
    if (worth * MostTimes < wanted) return {eCurrency::Cash, RoundedCash(wanted)};
    prize.m_quantity = int(std::ceil(prize.m_quantity * wanted / worth));
    return prize;
}

int MoneyFor(eCurrency currency, int amount, double minutes) {
    const double one = WorthToPlayer({currency, 1});
    return one > 0 ? std::max(amount, int(std::ceil(EarnedIn(minutes) / one))) : amount;
}
