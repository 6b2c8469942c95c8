#include "player/items/Gacha.h"

#include <array>

#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Catalogue.h"
#include "player/items/ItemInventory.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "robots/CharMasterCollection.h"

namespace {

ItemInventory* HeldItemsOfPlayer() {
    PlayerData* player = PlayerData::Instance;
    return player ? player->m_PlayerInventory->m_ItemsInventory.get() : nullptr;
}

// Removes robots that the catalogue of robots lacks.
void DropUnknownRobots(GachaItems& items) {
    const CharMasterCollection& robots = CharMasterCollection::Instance();
    std::erase_if(items, [&](const Ptr<GachaItem>& item) {
        return !item || (item->IsRobot() &&
                         !robots.GetCharacterValid(eCharacterNames(item->m_subType1), eRarity(item->m_subType2)));
    });
}

// Calls visit(item) for each item that the player can get at the present account level.
template <class F>
void ForEachItem(const Gacha& gacha, F visit) {
    int level = XpLevels::OfPlayer();
    for (const GachaItemOption& option : gacha.m_GachaOption)
        for (const Ptr<GachaItem>& item : option.Items())
            if (item->ForLevel(level)) visit(item);
}

// Sorts the case types from `first` to `last`: the first one gets `order`, and each further one `step` more.
struct OrderRow {
    GachaType first, last;
    int order, step;
};
constexpr OrderRow orders[] = {
    {GachaType::HOURLY, GachaType::STORY_SHARDS, 59, -1},
    {GachaType::EVENT_SHARDS, GachaType::EVENT_SHARDS, 55, 0},
    {GachaType::VERSUS_SHARDS, GachaType::VERSUS_SHARDS, 56, 0},
    {GachaType::ALLIANCE_SHARDS, GachaType::ALLIANCE_SHARDS, 54, 0},
    {GachaType::STAR1_SHARDS, GachaType::STAR5_SHARDS, 11, -1},
    {GachaType::PREMIUM_SHARDS, GachaType::PREMIUM_SUPER_SHARDS, 5, -1},
    {GachaType::PPV_MAIN, GachaType::PPV_VEDEZADUZ, 1, 0},
    {GachaType::DUVIZIRUD, GachaType::ZURERARIDUZ, 3, 0},
    {GachaType::CLASS_ZADUZOD, GachaType::CLASS_UNDERGROUND, 2, 0},
    {GachaType::RANK_UP_WEIGHTS, GachaType::RANK_UP_WEIGHTS_SUPER, 25, -1},
    {GachaType::OVERDRIVE, GachaType::OVERDRIVE_STAR4, 49, -1},
    {GachaType::RANKUP_T2_BASIC, GachaType::RANKUP_T2_BASIC, 23, 0},
    {GachaType::RANKUP_T2_ZADUZOD, GachaType::RANKUP_T2_UNDERGROUND, 22, 0},
    {GachaType::RANKUP_T3_BASIC, GachaType::RANKUP_T3_BASIC, 21, 0},
    {GachaType::RANKUP_T3_ZADUZOD, GachaType::RANKUP_T3_UNDERGROUND, 20, 0},
    {GachaType::RANKUP_T4_BASIC, GachaType::RANKUP_T4_BASIC, 19, 0},
    {GachaType::RANKUP_T4_ZADUZOD, GachaType::RANKUP_T4_UNDERGROUND, 18, 0},
    {GachaType::RANKUP_T1_ADVANCED, GachaType::RANKUP_T2_ADVANCED, 17, -1},
    {GachaType::STAR6_SHARDS, GachaType::STAR6_SHARDS, 6, 0},
    {GachaType::OVERDRIVE_STAR5, GachaType::OVERDRIVE_STAR6, 44, -1},
};

}  // namespace

// ---- the content of a case ----

Gacha::Gacha() : StoreItem(eItemCategory::GACHA) {}

bool GachaItem::ForLevel(int level) const {
    // an upper level below the lower one is a mistake and counts as the lower one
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

// ---- a case ----

void Gacha::InitItem() { SetKey(NameOf(m_eGachaCollectionType)); }

bool Gacha::ValidTab(eGachaTabType tab) const {
    return m_eGachaTab == eGachaTabType::ALL || tab == eGachaTabType::ALL || m_eGachaTab == tab;
}

bool Gacha::IsOpenable() const { return m_OpenEpocTime >= 0 && m_OpenEpocTime <= GameClock::Seconds(); }

std::vector<ItemInfo> Gacha::GetGachaInfo() const {
    if (HideItems) return std::vector<ItemInfo>(6, ItemInfo(eItemCategory::NONE, 0, 0));
    std::vector<ItemInfo> list;
    ForEachItem(*this, [&](const Ptr<GachaItem>& item) {
        ItemInfo info(*item);
        bool known = std::ranges::any_of(list, [&](const ItemInfo& other) {
            bool sameValue = !info.IsMoney() || info.Value == other.Value;
            return info.Equals(other) && info.Quantity == other.Quantity && sameValue;
        });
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

// The item's chance in percent, whatever the weights add up to. `items` are those that the draw picks from.
GachaItemInfo LineOf(const GachaItemOption& option, const GachaItem& item, const GachaItems& items) {
    auto weight = option.IsPool() ? &GachaItem::m_Weight : &GachaItem::m_probability;
    int total = 0;
    for (const Ptr<GachaItem>& other : items) total += (*other).*weight;
    return {ItemInfo(item), float(option.m_probablity) * float(item.*weight) / float(std::max(total, 1))};
}

void AddPool(Groups& groups, const GachaItemOption& option, int level) {
    const GachaPool* pool = Warehouse::Instance().MyGachaWarehouse->GetGachaPoolReference(option.m_eGachaItemPoolType);
    if (!pool) return;
    GachaItemInfoGroup group = GroupOf(option, pool->m_ePoolItemCategoryType, -2, -1);
    GachaItems items = GachaItem::ForLevel(pool->m_GachaItem, level);
    for (const Ptr<GachaItem>& item : items) group.Info.push_back(LineOf(option, *item, items));
    if (!group.Info.empty()) groups.push_back(std::move(group));
}

// Groups robots by rarity, puts all money into one group, and groups other items by option. Featured items also form a
// group of their own. Pools have separate groups.
void AddItem(Groups& groups, const GachaItemOption& option, int index, const GachaItem& item) {
    bool robot = item.IsRobot(), money = item.IsMoney();
    GachaItemInfoGroup fresh = GroupOf(option, item.m_ItemCategory, robot ? item.m_subType2 : item.m_subType1, index);
    auto add = [&](auto fits) -> GachaItemInfoGroup& {
        auto found = std::ranges::find_if(groups, fits);
        GachaItemInfoGroup& group = found == groups.end() ? groups.emplace_back(fresh) : *found;
        group.Info.push_back(LineOf(option, item, option.Items()));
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
    int level = XpLevels::OfPlayer();
    for (std::size_t i = 0; i < m_GachaOption.size(); ++i) {
        const GachaItemOption& option = m_GachaOption[i];
        if (option.IsPool()) AddPool(groups, option, level);
        else
            for (const Ptr<GachaItem>& item : GachaItem::ForLevel(option.Items(), level))
                AddItem(groups, option, int(i), *item);
    }
    for (GachaItemInfoGroup& group : groups)
        StableSort(group.Info, [](auto& a, auto& b) { return ItemInfo::Compare(a.Info, b.Info) < 0; });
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

// ---- order on the loot screen ----

int Gacha::GetOrder(GachaType type) {
    for (const OrderRow& row : orders)
        if (row.first <= type && type <= row.last) return row.order + row.step * (Number(type) - Number(row.first));
    return Number(type);
}

int Gacha::CompareTo(const Gacha& other) const {
    auto held = [](const Gacha& gacha) {
        ItemInventory* items = HeldItemsOfPlayer();
        if (!items) return false;
        if (gacha.m_eGachaCategory != eGachaCategory::TIME_BASED)
            return items->GetGachaQuantity(gacha.m_eGachaCollectionType) > 0;
        return items->GetTimedGachaQuantity(gacha.m_eGachaCollectionType) > 0;
    };
    if (IsOpenable() != other.IsOpenable()) return IsOpenable() ? -1 : 1;
    if (IsOpenable() && held(*this) != held(other)) return held(*this) ? -1 : 1;
    return GetOrder(other.m_eGachaCollectionType) - GetOrder(m_eGachaCollectionType);
}

// ---- shards from fights ----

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

int Gacha::GetTotalGachaShards(eGameMode mode) {
    if (!HasShardCase(mode)) return -1;
    return HeldItemsOfPlayer() ? HeldItemsOfPlayer()->GetGachaShards(GetGachaType(mode)) : 0;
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
        case eGameMode::PVE_EVENT:  // beyond the four difficulties, as many as in an easy story fight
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
        default:  // alliance wars give no shards
            return -1;
    }
}

// ---- catalogues ----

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

std::vector<Ptr<Gacha>> GachaWarehouse::GetGachaList(eGachaTabType tab) const {
    std::vector<Ptr<Gacha>> list;
    for (const Ptr<Gacha>& gacha : m_GachaCollectionList) {
        bool held = HeldItemsOfPlayer() && HeldItemsOfPlayer()->GetGachaQuantityDisplay(gacha->m_eGachaCollectionType);
        if (gacha->ValidTab(tab) && (held || !gacha->HideInMenu)) list.push_back(gacha);
    }
    StableSort(list, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
    return list;
}
