#include "player/items/RewardTables.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "player/AccountLevel.h"
#include "player/items/Stock.h"
#include "player/items/Warehouse.h"
#include "robots/CharMasterCollection.h"

[[maybe_unused]] static const bool holdsRewards =
    (Warehouse::Holds<&Warehouse::MyStoryModeRewardData, &PvERewardData::Load>(),
     Warehouse::Holds<&Warehouse::MyPvEEvntRewardData, &PvEEventRewardData::Load>(),
     Warehouse::Holds<&Warehouse::MyAllianceEventRewardData, &AllianceEventRewardData::Load>(),
     Warehouse::Holds<&Warehouse::My_XpLevelUp_RewardData, &XpLevelUpRewardData::Load>(),
     Warehouse::Holds<&Warehouse::MyRewardBoxData, &RewardBoxData::Initialize>(),
     Warehouse::Holds<&Warehouse::MyRewardPools, &RewardPoolCollection::Init>(),
     Warehouse::Holds<&Warehouse::MyOverDriveRwdData, &OverDriveRwdData::Initialize>());

namespace {

// Draws by weight. The share of an entry includes its upper end, so that every draw finds an entry.
template <class T, class Weight>
const T* Draw(const std::vector<T>& list, float total, Weight weight) {
    float draw = Random::Game.Range(0.0f, total), sum = 0;
    for (const T& entry : list)
        if (draw <= (sum += std::invoke(weight, entry))) return &entry;
    return nullptr;
}

template <class T, class Weight>
float Total(const std::vector<T>& list, Weight weight) {
    float total = 0;
    for (const T& entry : list) total += std::invoke(weight, entry);
    return total;
}

bool Holds(const std::vector<RewardItem>& list, const RewardItem& item) {
    return std::ranges::any_of(list, [&](const RewardItem& held) { return held.Equals(item); });
}

template <class T>
const RewardList& ListAt(const std::vector<RewardList>& lists, T type) {
    static const RewardList none;
    auto index = std::size_t(Number(type));
    return index < lists.size() ? lists[index] : none;
}

template <class Band>
int BandForLevel(const std::vector<Band>& bands, int level) {
    auto fits = [level](const Band& band) { return band.m_startXPLevel <= level && level <= band.m_endXPLevel; };
    auto found = std::ranges::find_if(bands, fits);
    return found == bands.end() ? 0 : int(found - bands.begin());
}

template <class Band>
const Band& BandAt(const std::vector<Band>& bands, int index) {
    static const Band none;
    return bands.empty() ? none : bands[std::size_t(index)];
}

constexpr int MaxDraws = 9999;  // ends the search for different items if the table has too few

}  // namespace

void RewardBoxData::Initialize() { iCDNZuvioJSON::ReadInto("ItemCollections/RewardBox/RewardBoxData.txt", *this); }

std::vector<RewardItem> RewardBoxData::GetRewardOfTier(eRewardBoxTier tier, int qty) const {
    std::vector<RewardItem> certain, candidates;
    for (const RewardBox& box : m_rewardBoxList) {
        if (box.m_rewardTier != tier) continue;
        float chance = box.m_reward.m_probability;
        if (chance == 1) certain.push_back(box.m_reward);
        else if (chance > 0 && chance < 1) candidates.push_back(box.m_reward);
    }
    auto drawn = GetXpLevelUpRewards(qty - int(certain.size()), candidates);
    certain.insert(certain.end(), drawn.begin(), drawn.end());
    return certain;
}

std::vector<RewardItem> RewardBoxData::GetXpLevelUpRewards(int count, const std::vector<RewardItem>& list) {
    std::vector<RewardItem> left = list, picked;
    while (int(picked.size()) < count) {
        const RewardItem* item = GetRandomReward(Total(left, &RewardItem::m_probability), left);
        if (!item) break;
        picked.push_back(*item);
        picked.back().m_probability = 1;
        std::erase_if(left, [&](const RewardItem& other) { return other.Equals(picked.back()); });
    }
    return picked;
}

const RewardItem* RewardBoxData::GetRandomReward(float totalWeight, const std::vector<RewardItem>& list) {
    return Draw(list, totalWeight, &RewardItem::m_probability);
}

RewardItem RewardPool::GetRewardItem() const {
    auto reached = m_RewardItem;
    std::erase_if(reached, [](const RewardItem& item) { return item.XpLevelRequired > AccountLevel::OfPlayer(); });
    const RewardItem* drawn = Draw(reached, Total(reached, &RewardItem::m_Weight), &RewardItem::m_Weight);
    return drawn ? *drawn : RewardItem();
}

// Whether the chances add up to 1. With a tolerance, because ten chances of 0.1 don't add up to exactly 1.
bool RewardPoolItemList::ValidateReward() const {
    return std::abs(Total(m_rewardPoolItemList, &RewardPoolItem::m_probability) - 1) < 0.001f;
}

const RewardPoolItem* RewardPoolItemList::GetRandomPoolItem() const {
    float total = Total(m_rewardPoolItemList, &RewardPoolItem::m_probability);
    return Draw(m_rewardPoolItemList, total, &RewardPoolItem::m_probability);
}

void RewardPoolCollection::Init() { iCDNZuvioJSON::ReadInto("Reward/RewardPoolCollection.txt", *this); }

RewardItem RewardPoolCollection::GetRewardItem(eRewardItemPoolType type) const {
    auto pool = std::ranges::find(m_RewardPoolCollectionList, type, &RewardPool::m_eRewardPoolType);
    return pool == m_RewardPoolCollectionList.end() ? RewardItem() : pool->GetRewardItem();
}

Reward RewardGenerator::GetReward(int rewardItemCount) {
    Reward reward;
    while (rewardItemCount-- > 0) reward.AddRewardToList(GetRandomRewardItem());
    return reward;
}

RewardItem RewardGenerator::GetRandomRewardItem() {
    auto draw = [](int least, int most) { return Random::Game.Range(least, most + 1); };
    auto kind = eItemCategory(draw(1, Number(eItemCategory::MAX) - 1));
    using enum eItemCategory;
    if (kind == CHARACTERS) {
        const auto rarity = eRarity(draw(Number(eRarity::STAR_1), Number(eRarity::STAR_2)));
        if (auto robot = CharMasterCollection::Instance().GetRandomCharacterByRarity(rarity))
            return {robot->m_eNames, rarity};
    }
    if (kind == CHAR_LEVELUP_MATERIAL) return {kind, 1, 1, 1};
    if (kind == CHAR_RANKUP_MATERIAL) return {kind, 1, 2, 1};
    if (kind == CURRENCY) return {kind, Number(eCurrency::Cash), 0, draw(10, 29)};
    if (kind == HEAL_REVIVE_KIT || kind == ALLIANCE_HEAL_REVIVE_KIT || kind == GACHA) return {kind, 0, 0, 1};
    if (kind == BOOSTS) return {kind, 1, 0, 1};
    if (kind == GACHA_SHARDS) return {kind, 0, 0, draw(20, 39)};
    if (kind == ENERGY_REFILLS) return {kind, 0, 0, draw(1, 4)};
    if (kind == VERSUS_BOOST) return {kind, draw(1, 9), 0, 1};
    const RewardPoolCollection& pools = *Warehouse::Instance().MyRewardPools;
    const RewardPoolItem* pool = pools.GetRandomPoolItem();
    return pool ? pools.GetRewardItem(pool->m_eRewardPoolType) : RewardItem();
}

const RewardList& RewardDifficulty::Of(eRewardTypes type) const { return ListAt(m_rewardTypes, type); }
const RewardList& RewardDifficulty_PvE::Of(ePvERewardTypes type) const { return ListAt(m_rewardTypes, type); }
const RewardList& RewardDifficulty_Alliance::Of(eAllianceRewardTypes type) const { return ListAt(m_rewardTypes, type); }

std::vector<RewardItem> XPLevelRewardData::GetStoryModeRivalRewardList(int count) const {
    std::vector<RewardItem> items;
    float total = Total(m_storyModeRivalRewardList, &RewardItemOption::m_probability);
    for (int i = 0; i < count; ++i)
        if (auto option = Draw(m_storyModeRivalRewardList, total, &RewardItemOption::m_probability))
            items.push_back(option->GetRewardItem());
    std::erase_if(items, [](const RewardItem& item) { return item.m_ItemCategory == eItemCategory::NONE; });
    return items;
}

void PvERewardData::Load() { iCDNZuvioJSON::ReadInto("Reward/StoryModeRewardCollection.txt", *this); }
int PvERewardData::GetRewardIndexForCurrentXpLevel() const {
    return BandForLevel(m_RewardList, AccountLevel::OfPlayer());
}
const XPLevelRewardData& PvERewardData::ForCurrentLevel() const {
    return BandAt(m_RewardList, GetRewardIndexForCurrentXpLevel());
}
std::vector<RewardItem> PvERewardData::GetStoryRivalRewards(int count) const {
    return ForCurrentLevel().GetStoryModeRivalRewardList(count);
}

void PvEEventRewardData::Load() { iCDNZuvioJSON::ReadInto("Reward/PvEEventRewardCollection.txt", *this); }
int PvEEventRewardData::GetRewardIndexForCurrentXpLevel() const {
    return BandForLevel(m_RewardList, AccountLevel::OfPlayer());
}
const XPLevelRewardData_PvE& PvEEventRewardData::ForCurrentLevel() const {
    return BandAt(m_RewardList, GetRewardIndexForCurrentXpLevel());
}

void AllianceEventRewardData::Load() { iCDNZuvioJSON::ReadInto("Reward/AllianceEventRewardCollection.txt", *this); }
int AllianceEventRewardData::GetRewardIndexForCurrentXpLevel() const {
    return BandForLevel(m_RewardList, AccountLevel::OfPlayer());
}
const XPLevelRewardData_Alliance& AllianceEventRewardData::ForCurrentLevel() const {
    return BandAt(m_RewardList, GetRewardIndexForCurrentXpLevel());
}

void XpLevelUpRewardData::Load() {
    iCDNZuvioJSON::ReadInto("Reward/XpLevelUpRewards.txt", *this);
    for (XpLevelUpRewardGroup& group : m_ListOfLevelUpRewardGroup)
        for (RewardItemOption& option : group.m_RewardList.m_rewardItemOptionList) {
            RewardItem& item = option.m_rewardItem;
            if (item.IsRobot() && !IsDefined(eCharacterNames(item.m_subType1)))
                item.m_subType1 = Number(eCharacterNames::Platzhalter);
        }
}

std::vector<RewardItem> XpLevelUpRewardData::GetXpLevelUpRewards(int level, int count) const {
    std::vector<RewardItem> rewards;
    const XpLevelUpRewardGroup* group = GetRewardGroup(level);
    if (!group) return rewards;
    const auto& options = group->m_RewardList.m_rewardItemOptionList;
    float total = Total(options, &RewardItemOption::m_probability);
    for (int draws = 0; int(rewards.size()) < count && draws < MaxDraws; ++draws) {
        const RewardItemOption* option = GetRandomReward(total, options);
        if (!option) break;
        RewardItem item = option->GetRewardItem();
        if (item.m_ItemCategory == eItemCategory::NONE || Holds(rewards, item)) continue;
        item.m_probability = 1;
        rewards.push_back(std::move(item));
    }
    return rewards;
}

const XpLevelUpRewardGroup* XpLevelUpRewardData::GetRewardGroup(int level) const {
    for (const XpLevelUpRewardGroup& group : m_ListOfLevelUpRewardGroup)
        if (group.m_minLevel <= level && level <= group.m_maxLevel) return &group;
    return m_ListOfLevelUpRewardGroup.empty() ? nullptr : &m_ListOfLevelUpRewardGroup.back();
}

const RewardItemOption* XpLevelUpRewardData::GetRandomReward(float totalWeight,
                                                             const std::vector<RewardItemOption>& list) {
    return Draw(list, totalWeight, &RewardItemOption::m_probability);
}

void OverDriveRwdData::Initialize() { iCDNZuvioJSON::ReadInto("OverDriveRewards/OverDriveRewards.txt", *this); }

template <class T>
static const Reward* RewardAt(const std::vector<Reward>& table, T type) {
    auto index = std::size_t(Number(type));
    return index < table.size() ? &table[index] : nullptr;
}
const Reward* OverDriveRwdData::GetRewardForRarity(eRarity rarity) const { return RewardAt(m_CharRarityRwds, rarity); }
const Reward* OverDriveRwdData::GetRewardForShowType_TeamWin(eShowType show) const {
    return RewardAt(m_TeamSystemRwds, show);
}
const Reward* OverDriveRwdData::GetRewardForShowType_TeamParticipate(eShowType show) const {
    return RewardAt(m_TeamSystemRwds_Participate, show);
}
const Reward* OverDriveRwdData::GetRewardForShowType_TeamLose(eShowType show) const {
    return RewardAt(m_TeamSystemRwds_Lose, show);
}
