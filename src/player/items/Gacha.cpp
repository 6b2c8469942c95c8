#include "player/items/Gacha.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "player/AccountLevel.h"
#include "player/items/CaseContent.h"
#include "player/items/Catalogue.h"
#include "player/items/PrizeWorth.h"
#include "player/items/Warehouse.h"
#include "robots/CharMasterCollection.h"

[[maybe_unused]] static const bool holdsLoot =
    Warehouse::Holds<&Warehouse::MyGachaWarehouse, &GachaWarehouse::Initialize>();

namespace {

void DropUnknownRobots(GachaItems& items) {
    const CharMasterCollection& robots = CharMasterCollection::Instance();
    std::erase_if(items, [&](const Ptr<GachaItem>& item) {
        return !item || (item->IsRobot() &&
                         !robots.GetCharacterValid(eCharacterNames(item->m_subType1), eRarity(item->m_subType2)));
    });
}

template <class F>
void ForEachItem(const Gacha& gacha, F visit) {
    int level = AccountLevel::OfPlayer();
    for (const GachaItemOption& option : gacha.m_GachaOption)
        for (const Ptr<GachaItem>& item : option.Items())
            if (item->ForLevel(level)) visit(AsFound(gacha, item));
}

}  // namespace

Gacha::Gacha() : StoreItem(eItemCategory::GACHA) {}

bool GachaItem::ForLevel(int level) const {
    // An upper level below the lower one is a mistake and counts as the lower one.
    return level >= XpLevelRequired && (XpLevelMaxCap < 0 || level <= std::max(XpLevelMaxCap, XpLevelRequired));
}

GachaItems GachaItem::ForLevel(const GachaItems& items, int level) {
    GachaItems fitting;
    for (const Ptr<GachaItem>& item : items)
        if (item->ForLevel(level)) fitting.push_back(item);
    return fitting;
}

Ptr<GachaItem> GachaItem::Pick(const GachaItems& items, int GachaItem::*weight) {
    int total = 0, sum = 0;
    for (const Ptr<GachaItem>& item : items) total += (*item).*weight;
    int draw = Random::Game.Range(1, total + 1);
    for (const Ptr<GachaItem>& item : items)
        if ((sum += (*item).*weight) >= draw) return item;
    return items.empty() ? Ptr<GachaItem>() : items.front();
}

GachaItem::operator ItemInfo() const {
    ItemInfo info = ItemInfo::Counted(m_ItemCategory, m_subType1, m_subType2, m_quantity);
    info.Recursive = isRecursive;
    return info;
}

VaultItem GachaItem::GetItemLogo(const GachaItem& item) {
    VaultItem logo{item.m_ItemCategory, {}, item.m_subType1, item.m_subType2, item.m_quantity};
    if (item.IsRobot()) {
        auto robot =
            CharMasterCollection::Instance().GetCharacter(eCharacterNames(item.m_subType1), eRarity(item.m_subType2));
        logo.Texture = robot ? robot->m_logoName : "None";
    }
    return logo;
}

const GachaItems& GachaItemOption::Items() const {
    static const GachaItems none;
    if (m_eGachaItemOptionType == eGachaItemOptionType::OPTION_ITEM) return m_GachaItem;
    if (!IsPool()) return none;
    const GachaPool* pool = Warehouse::Instance().MyGachaWarehouse->GetGachaPoolReference(m_eGachaItemPoolType);
    return pool ? pool->m_GachaItem : none;
}

void Gacha::InitItem() { SetKey(NameOf(m_eGachaCollectionType)); }

namespace {

RewardItem PrizeFrom(const Gacha& gacha, const GachaItem& item) {
    const RewardItem drawn(item.m_ItemCategory, item.m_subType1, item.m_subType2, item.m_quantity);
    if (gacha.SaysStars()) return drawn;
    const bool isOfRobots = std::ranges::all_of(
        gacha.m_GachaOption, [](auto& option) { return option.m_ItemCategory == eItemCategory::CHARACTERS; });
    // From this level on, the premium case has no robots of two stars. It costs as much as a case of one class.
    constexpr int LevelOfBetterRobots = 25;
    if (isOfRobots) return AccountLevel::OfPlayer() < LevelOfBetterRobots ? drawn : UsefulPrize(drawn);
    // Players need several fights for the shards or the respect that open such a case.
    if (gacha.m_IsShardGacha || gacha.m_eGachaCollectionType == GachaType::RESPECT_LOOT)
        return PrizeFor(GrownPrize(drawn), PrizeMinutes::OfSession);
    const bool isFree = gacha.m_eGachaCategory == eGachaCategory::TIME_BASED;
    if (isFree) return PrizeFor(GrownPrize(drawn), PrizeMinutes::Small);
    return drawn.IsMoney(eCurrency::Cash) ? GrownPrize(drawn) : UsefulPrize(drawn);
}

}  // namespace

Ptr<GachaItem> AsFound(const Gacha& gacha, const Ptr<GachaItem>& item) {
    if (!item) return item;
    const RewardItem prize = PrizeFrom(gacha, *item);
    const RewardItem drawn(item->m_ItemCategory, item->m_subType1, item->m_subType2, item->m_quantity);
    if (prize.Equals(drawn) && prize.m_quantity == drawn.m_quantity) return item;
    auto found = Make<GachaItem>(*item);
    found->m_ItemCategory = prize.m_ItemCategory;
    found->m_subType1 = prize.m_subType1, found->m_subType2 = prize.m_subType2, found->m_quantity = prize.m_quantity;
    return found;
}

bool Gacha::ValidTab(eGachaTabType tab) const {
    return m_eGachaTab == eGachaTabType::ALL || tab == eGachaTabType::ALL || m_eGachaTab == tab;
}

bool Gacha::SaysStars() const {
    return m_GachaOption.size() == 1 && m_GachaOption.front().m_ItemCategory == eItemCategory::CHARACTERS;
}

bool Gacha::IsOpenable() const { return m_OpenEpocTime >= 0 && m_OpenEpocTime <= GameClock::Seconds(); }

static bool IsSame(const ItemInfo& a, const ItemInfo& b) {
    return a.Equals(b) && a.Quantity == b.Quantity && (!a.IsMoney() || a.Value == b.Value);
}

std::vector<ItemInfo> Gacha::GetGachaInfo() const {
    if (HideItems) return std::vector<ItemInfo>(6, ItemInfo(eItemCategory::NONE, 0, 0));
    std::vector<ItemInfo> list;
    ForEachItem(*this, [&](const Ptr<GachaItem>& item) {
        ItemInfo info(*item);
        bool known = std::ranges::any_of(list, [&](const ItemInfo& other) { return IsSame(info, other); });
        if (!known) list.push_back(std::move(info));
    });
    return list;
}

GachaItems Gacha::GetGacha3StarCharactersItems() const {
    GachaItems robots;
    ForEachItem(*this, [&](const Ptr<GachaItem>& item) {
        if (item->IsRobot() && item->m_subType2 == Number(eRarity::STAR_3)) robots.push_back(item);
    });
    return robots;
}

std::vector<VaultItem> Gacha::GetGachaLogos() const {
    std::vector<VaultItem> logos;
    ForEachItem(*this, [&](const Ptr<GachaItem>& item) { logos.push_back(GachaItem::GetItemLogo(*item)); });
    Random::Show.Shuffle(logos);
    return logos;
}

namespace {

using Groups = std::vector<GachaItemInfoGroup>;

GachaItemInfoGroup GroupOf(const GachaItemOption& option, eItemCategory category, int subtype, int index) {
    GachaItemInfoGroup group;
    group.Item = category, group.Subtype = subtype, group.Index = index;
    group.Probability = option.m_probablity, group.Priority = option.m_priority;
    group.ShowItemProbability = option.m_probabilityShown;
    return group;
}

// `items` are all items that the draw picks from.
GachaItemInfo LineOf(const Gacha& gacha, const GachaItemOption& option, const Ptr<GachaItem>& item,
                     const GachaItems& items) {
    auto weight = option.IsPool() ? &GachaItem::m_Weight : &GachaItem::m_probability;
    int total = 0;
    for (const Ptr<GachaItem>& other : items) total += (*other).*weight;
    float share = float((*item).*weight) / float(std::max(total, 1));
    return {ItemInfo(*AsFound(gacha, item)), float(option.m_probablity) * share};
}

// Groups robots and cores by stars, also those of several pools, and the other items of each pool by category.
void AddPool(Groups& groups, const Gacha& gacha, const GachaItemOption& option, int level) {
    const GachaPool* pool = Warehouse::Instance().MyGachaWarehouse->GetGachaPoolReference(option.m_eGachaItemPoolType);
    if (!pool) return;
    const GachaItemInfoGroup fresh = GroupOf(option, pool->m_ePoolItemCategoryType, -2, -1);
    const std::size_t before = groups.size();
    const GachaItems items = GachaItem::ForLevel(pool->m_GachaItem, level);
    for (const Ptr<GachaItem>& item : items) {
        const GachaItemInfo line = LineOf(gacha, option, item, items);
        auto belongs = [&](const GachaItemInfoGroup& group) {
            const ItemInfo& first = group.Info.front().Info;
            if (group.Subtype != -2 || first.Item != line.Info.Item) return false;
            if (first.Item == eItemCategory::OVERDRIVE_MATERIAL) return first.Subtype1 == line.Info.Subtype1;
            return first.IsRobot() ? first.Subtype2 == line.Info.Subtype2 : &group >= groups.data() + before;
        };
        auto found = std::ranges::find_if(groups, belongs);
        GachaItemInfoGroup& group = found == groups.end() ? groups.emplace_back(fresh) : *found;
        group.Item = line.Info.Item, group.Priority = std::max(group.Priority, option.m_priority);
        auto same = std::ranges::find_if(group.Info, [&](auto& other) { return IsSame(other.Info, line.Info); });
        if (same != group.Info.end()) same->Probability += line.Probability;
        else group.Info.push_back(line);
    }
}

void SumUpPools(GachaItemInfoGroup& group) {
    if (group.Subtype != -2) return;
    float percent = 0;
    for (const GachaItemInfo& line : group.Info) percent += line.Probability;
    group.Probability = int(std::lround(percent));
}

// Groups robots by rarity, puts all money into one group, and groups other items by option. Featured items also form a
// group of their own.
void AddItem(Groups& groups, const Gacha& gacha, const GachaItemOption& option, int index,
             const Ptr<GachaItem>& drawn) {
    const GachaItem& item = *drawn;
    bool robot = item.IsRobot(), money = item.IsMoney();
    GachaItemInfoGroup fresh = GroupOf(option, item.m_ItemCategory, robot ? item.m_subType2 : item.m_subType1, index);
    auto add = [&](auto fits) -> GachaItemInfoGroup& {
        auto found = std::ranges::find_if(groups, fits);
        GachaItemInfoGroup& group = found == groups.end() ? groups.emplace_back(fresh) : *found;
        group.Info.push_back(LineOf(gacha, option, drawn, option.Items()));
        return group;
    };
    if (item.m_featured) {
        GachaItemInfoGroup& group = add([](auto& other) { return other.Featured; });
        group.Featured = true, group.Probability = 0;
    }
    add([&](auto& other) {
        if (other.Featured || other.Item != item.m_ItemCategory || other.Subtype == -2) return false;
        if (robot) return other.Subtype == item.m_subType2;
        return money || other.Index == index;
    });
}

}  // namespace

std::vector<GachaItemInfoGroup> Gacha::GetGachaProbabilityInfo() const {
    Groups groups;
    int level = AccountLevel::OfPlayer();
    for (std::size_t i = 0; i < m_GachaOption.size(); ++i) {
        const GachaItemOption& option = m_GachaOption[i];
        if (option.IsPool()) AddPool(groups, *this, option, level);
        else
            for (const Ptr<GachaItem>& item : GachaItem::ForLevel(option.Items(), level))
                AddItem(groups, *this, option, int(i), item);
    }
    for (GachaItemInfoGroup& group : groups) {
        SumUpPools(group);
        StableSort(group.Info, [](auto& a, auto& b) { return ItemInfo::Compare(a.Info, b.Info) < 0; });
    }
    return groups;
}

int GachaItemInfoGroup::Subtype2Shared() const {
    if (Info.empty()) return -1;
    int first = Info.front().Info.Subtype2;
    bool all = std::ranges::all_of(Info, [first](auto& line) { return line.Info.Subtype2 == first; });
    return all ? first : -1;
}

bool GachaItemInfoGroup::Before(const GachaItemInfoGroup& a, const GachaItemInfoGroup& b) {
    if (a.Featured != b.Featured) return a.Featured;
    if (a.Priority != b.Priority) return a.Priority > b.Priority;
    if (a.Info.empty() || b.Info.empty()) return !a.Info.empty() && b.Info.empty();
    return ItemInfo::Compare(a.Info.front().Info, b.Info.front().Info) < 0;
}

namespace {

bool HasShardCase(eGameMode mode) {
    return mode == eGameMode::STORY_MODE || Gacha::GetGachaType(mode) != GachaType::STORY_SHARDS;
}

}  // namespace

GachaType Gacha::GetGachaType(eGameMode mode) {
    switch (mode) {
        case eGameMode::PVE_EVENT:
            return GachaType::EVENT_SHARDS;
        case eGameMode::PVP_DEFENSE:
        case eGameMode::PVP_EVENT:
        case eGameMode::PVP_RIVAL:
            return GachaType::VERSUS_SHARDS;
        case eGameMode::ALLIANCE_EVENT:
            return GachaType::ALLIANCE_SHARDS;
        default:
            return GachaType::STORY_SHARDS;
    }
}

int Gacha::GetMaxGachaShardLimit(eGameMode mode) {
    auto gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GetGachaType(mode));
    return HasShardCase(mode) && gacha ? gacha->ShardLimit() : -1;
}

int Gacha::GetFightRewardShards(eGameMode mode, eDifficulty difficulty) {
    const ProgressionShardsFightRewards& s = GameVariables::Instance().SecProgressionShardsFightRewards;
    auto pick = [&](std::array<int, 4> shards, int beyond) {
        bool known = difficulty >= eDifficulty::EASY && difficulty <= eDifficulty::INSANE;
        return known ? shards[std::size_t(Number(difficulty))] : beyond;
    };
    switch (mode) {
        case eGameMode::STORY_MODE:
            return pick(
                {s.StoryModeShardsEasy, s.StoryModeShardsMedium, s.StoryModeShardsHard, s.StoryModeShardsInsane},
                s.StoryModeShardsEasy);
        case eGameMode::PVE_EVENT:  // difficulties beyond these four give as many shards as an easy story fight
            return pick(
                {s.EventModeShardsEasy, s.EventModeShardsMedium, s.EventModeShardsHard, s.EventModeShardsInsane},
                s.StoryModeShardsEasy);
        case eGameMode::ALLIANCE_EVENT:
            return pick({s.AllianceModeShardsEasy, s.AllianceModeShardsMedium, s.AllianceModeShardsHard,
                         s.AllianceModeShardsInsane},
                        s.AllianceModeShardsEasy);
        case eGameMode::PVP_DEFENSE:
        case eGameMode::PVP_EVENT:
        case eGameMode::PVP_RIVAL:
            return 0;
        default:
            return -1;
    }
}

void GachaWarehouse::Initialize() {
    iCDNZuvioJSON::ReadInto("Gacha/GachaPoolCollection.txt", *this);
    iCDNZuvioJSON::ReadInto("Gacha/GachaSharedKeysCollection.txt", *this);
    Catalogue::Load("Gacha/GachaCollection.txt", *this, m_GachaCollectionList);
    poolByType_.clear(), byType_.clear();
    for (GachaPool& pool : m_GachaPoolCollectionList) {
        DropUnknownRobots(pool.m_GachaItem);
        poolByType_.try_emplace(pool.m_eGachaPoolType, &pool);
    }
    for (const Ptr<Gacha>& gacha : m_GachaCollectionList) {
        for (GachaItemOption& option : gacha->m_GachaOption) DropUnknownRobots(option.m_GachaItem);
        byType_.try_emplace(gacha->m_eGachaCollectionType, gacha);
    }
}

Ptr<Gacha> GachaWarehouse::GetGachaReference(GachaType type) const {
    auto found = byType_.find(type);
    return found == byType_.end() ? Ptr<Gacha>() : found->second;
}

const GachaPool* GachaWarehouse::GetGachaPoolReference(eGachaItemPoolType type) const {
    auto found = poolByType_.find(type);
    return found == poolByType_.end() ? nullptr : found->second;
}

const GachaSharedKeys* GachaWarehouse::GetGachaSharedKeysReference(eGachaSharedKeysType type) const {
    auto found = std::ranges::find(m_GachaSharedKeysCollectionList, type, &GachaSharedKeys::m_eGachaSharedKeysType);
    return found == m_GachaSharedKeysCollectionList.end() ? nullptr : &*found;
}
