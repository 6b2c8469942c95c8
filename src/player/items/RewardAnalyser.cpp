#include "player/items/RewardAnalyser.h"

#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardTables.h"
#include "player/items/TimedItems.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "player/store/BundleCollection.h"
#include "ui/events/FightSoundEvents.h"

std::vector<CachedReward> RewardAnalyser::cachedRewards;
std::vector<OverdriveInfo> RewardAnalyser::overdriveRewards;
Event<const CachedReward&, const PopupCallback&> RewardAnalyser::OnShowCachedReward;
Event<const OverdriveInfo&, const std::vector<ItemInfo>&, const PopupCallback&> RewardAnalyser::OnShowOverdriveReward;

namespace {

int Raised(int count, float percent) { return count + int(percent * float(count) / 100); }
int Boosted(eBoostType type, int count) {
    Ptr<BoostBase> boost = PlayerData::Instance->m_PlayerInventory->GetActiveBoostOfType(type);
    return boost ? Raised(count, boost->m_Param1) : count;
}
int BoostedXp(int count) {
    count = Boosted(eBoostType::XP_BOOST, count);
    for (auto& boost : AllianceBoostBase::InFights())
        if (boost->m_eAllianceBoostType == eAllianceBoostType::ALLIANCE_XP_BOOST)
            count = Raised(count, boost->m_Param1);
    return count;
}

void Changed(int sections) { SaveChanges::Changed(sections); }

void AddRobots(PlayerData& player, const ItemInfo& item, int count) {
    auto name = eCharacterNames(item.Subtype1);
    auto rarity = eRarity(item.Subtype2);
    RewardAnalyser::ProcessOverdrive(name, rarity, count);
    player.AddedCharactersToOwnedList(name, rarity, count);
    SaveChanges::ProfileChanged();
    Changed(SaveChanges::MY_CHARACTERS);
}

bool AddBundle(int bundle, int count) {
    Ptr<BundlePack> pack = Warehouse::Instance().BundleCollection->GetBundlePack(bundle);
    for (; pack && count > 0; --count)
        for (const Ptr<GachaItem>& item : pack->GetBundleItemList()) RewardAnalyser::ProcessItem(*item);
    return bool(pack);
}

void CountGain(const ItemInfo& item, int count) {
    EconomyEvents::OnItemGiven(item, count);
    switch (item.Item) {
        case eItemCategory::XP:
        case eItemCategory::GACHA_SHARDS:
        case eItemCategory::GACHA_SHARED_KEYS:
        case eItemCategory::ALLIANCE_POINT_MULTIPLIER:
        case eItemCategory::SEASON_PASS:
            return;
        case eItemCategory::CHARACTERS:
            return EconomyEvents::OnProgress(item.Item, item.Subtype2, float(count));
        case eItemCategory::BADGE:
            return EconomyEvents::OnProgress(item.Item, item.Subtype1, 1);
        default:
            return EconomyEvents::OnProgress(item.Item, item.Subtype1, float(count));
    }
}

bool AddUnits(PlayerInventory& items, const ItemInfo& item, int count) {
    if (item.Item == eItemCategory::GACHA_REROLL)
        for (int i = 0; i < count; ++i) items.AddGachaReRoll(eSeasonPassType(item.Subtype1));
    else if (ItemFamily::Of(item.Item)) items.Add(item, count);
    else return false;
    return true;
}

// Skill chips and outfits stay with the player even after a reroll.
bool StaysWithPlayer(eItemCategory category) {
    using enum eItemCategory;
    constexpr eItemCategory kept[] = {SKILL_MATERIAL_STYLE, SKILL_MATERIAL_SMASH, SKILL_MATERIAL_STEAL, CHAR_OUTFIT};
    return std::ranges::count(kept, category) > 0;
}

bool TakeUnit(PlayerInventory& items, const ItemInfo& item) {
    if (item.Item == eItemCategory::GACHA) items.RemoveGacha(GachaType(item.Subtype1), 1);
    else if (ItemFamily::Of(item.Item) && !StaysWithPlayer(item.Item)) items.m_ItemsInventory->Take(item);
    else return false;
    return true;
}

}  // namespace

int RewardAnalyser::WithBoosts(const ItemInfo& item, int count) {
    if (item.boost >= 0) return count + item.boost;
    if (!PlayerData::Instance) return count;
    if (item.Item == eItemCategory::XP) return BoostedXp(count);
    bool isCash = item.Item == eItemCategory::CURRENCY && eCurrency(item.Subtype1) == eCurrency::Cash;
    return isCash ? Boosted(eBoostType::CASH_MULTIPLIER_BOOST, count) : count;
}

std::vector<RewardItem> RewardAnalyser::AsGivenNow(std::vector<RewardItem> rewards) {
    for (RewardItem& item : rewards) item.m_boost = WithBoosts(ItemInfo(item), item.m_quantity) - item.m_quantity;
    return rewards;
}

void RewardAnalyser::ProcessItem(const ItemInfo& item, int count) {
    PlayerData* player = PlayerData::Instance;
    if (!player) return;
    PlayerInventory& items = *player->m_PlayerInventory;
    switch (item.Item) {
        case eItemCategory::CHARACTERS:
            if (count > 0) AddRobots(*player, item, count);
            break;
        case eItemCategory::CURRENCY:
            player->m_wallet->AttemptCredit(eCurrency(item.Subtype1), WithBoosts(item, count));
            return CountGain(item, count);
        case eItemCategory::XP:
            player->m_XpLevels->AddXp(WithBoosts(item, count));
            return;
        case eItemCategory::GACHA:
            if (count > 0) items.m_ItemsInventory->AddGacha(GachaType(item.Subtype1), count);
            break;
        case eItemCategory::GACHA_SHARDS:
            items.m_ItemsInventory->AddGachaShards(GachaType(item.Subtype1), count);
            break;
        case eItemCategory::GACHA_SHARED_KEYS:
            if (count > 0) items.m_ItemsInventory->AddGachaSharedKeys(eGachaSharedKeysType(item.Subtype1), count);
            break;
        case eItemCategory::ITEM_BUNDLE:
            if (AddBundle(item.Subtype1, count)) CountGain(item, count);
            return;
        case eItemCategory::CONTAINER:
            if (AddBundle(item.Value, count)) CountGain(item, count);
            return;
        case eItemCategory::ALLIANCE_POINT_MULTIPLIER:
            items.AddAlliancePointMultiplierItem(item);
            break;
        case eItemCategory::BADGE:
            items.AddBadgeToInventory(eBadgeType(item.Subtype1));
            break;
        case eItemCategory::ICONIC_POINT: {
            std::int64_t end = item.Subtype2 > 0 ? GameClock::Seconds() + item.Subtype2 : -1;
            items.AddIconicPointsToInventory(ePointSource(item.Subtype1), count, end, {});
            break;
        }
        case eItemCategory::SEASON_PASS:
            items.AllotSeasonPass(eSeasonPassType(item.Subtype1));
            break;
        default:
            if (!AddUnits(items, item, count)) return;
    }
    CountGain(item, count);
    Changed(SaveChanges::MY_PLAYER);
}

void RewardAnalyser::ProcessItem(const GachaItem& item) { ProcessItem(ItemInfo(item), item.m_quantity); }

void RewardAnalyser::ProcessRewardList(const std::vector<RewardItem>& rewards, float multiplier) {
    for (const RewardItem& item : rewards)
        if (item.m_probability >= 1) ProcessItem(ItemInfo(item), int(float(item.m_quantity) * multiplier));
    PlayerInventory::OnInventoryChangedEvent();
}

void RewardAnalyser::RerollItem(const ItemInfo& item, int count) {
    PlayerData* player = PlayerData::Instance;
    if (!player || count < 1) return;
    PlayerInventory& items = *player->m_PlayerInventory;
    if (item.IsRobot()) {
        TakeBackOverdrive(eCharacterNames(item.Subtype1), eRarity(item.Subtype2), count);
        player->RemoveCharacterFromOwnedList(eCharacterNames(item.Subtype1), eRarity(item.Subtype2), count);
        SaveChanges::ProfileChanged();
        Changed(SaveChanges::MY_CHARACTERS);
    } else if (item.IsMoney()) {
        player->m_wallet->TakeBack(eCurrency(item.Subtype1), WithBoosts(item, count));
    } else if (item.Item == eItemCategory::GACHA_SHARDS) {
        items.m_ItemsInventory->RemoveGachaShards(GachaType(item.Subtype1), count);
    } else {
        while (count-- > 0 && TakeUnit(items, item)) {
        }
    }
    Changed(SaveChanges::MY_PLAYER);
}

void RewardAnalyser::RerollRewardList(const std::vector<Ptr<GachaItem>>& items) {
    for (const Ptr<GachaItem>& item : items) RerollItem(ItemInfo(*item), item->m_quantity);
}

const RewardItem* RewardAnalyser::GetAllianceMultiplierReward(const std::vector<RewardItem>& rewards) {
    auto found = std::ranges::find(rewards, eItemCategory::ALLIANCE_POINT_MULTIPLIER, &RewardItem::m_ItemCategory);
    return found == rewards.end() ? nullptr : &*found;
}

bool RewardAnalyser::AddRewardToInbox(const std::vector<RewardItem>& rewards, const std::string& rewardName,
                                      const std::string& msg, const std::string& inboxID, std::int64_t endTimeStamp) {
    if (rewards.empty()) return false;
    InboxMessage::Push(rewardName, msg, rewards, endTimeStamp, inboxID);
    EconomyEvents::OnRewardMailed(rewardName, inboxID);
    return true;
}

void RewardAnalyser::CacheRewards(eGameMode mode, const std::string& title, const std::string& info,
                                  const std::vector<RewardItem>& rewards) {
    if (mode != eGameMode::QUEST && mode != eGameMode::MAX) return;
    cachedRewards.push_back({mode, title, info, AsGivenNow(rewards)});
    Changed(SaveChanges::XP_LEVEL);
}

void RewardAnalyser::CachePromise(const std::string& title, const std::string& info,
                                  const std::vector<RewardItem>& rewards) {
    cachedRewards.push_back(
        {.Mode = eGameMode::MAX, .Title = title, .Info = info, .Rewards = rewards, .IsPromise = true});
    Changed(SaveChanges::XP_LEVEL);
}

// Reward boxes come first, so that the player opens them before reading about other rewards.
void RewardAnalyser::CacheBoxes(const std::string& title, const std::vector<RewardItem>& contents,
                                const std::vector<RewardItem>& boxes) {
    auto others = std::ranges::find_if(cachedRewards, [](auto& one) { return one.Boxes.empty(); });
    cachedRewards.insert(others, {eGameMode::MAX, title, "", AsGivenNow(contents), boxes});
    Changed(SaveChanges::XP_LEVEL);
}

static std::string ReasonFor(const CachedReward& one) {
    bool isSentence = one.Info.empty() || one.Title.ends_with('!') || one.Title.ends_with('.');
    return "\n" + Localize("k_REWARDS_FOR", one.Title + (isSentence ? "" : ":"), one.Info);
}

// Combines the rewards that wait for the same screen into one window. The reward with the most items gives the title,
// and the others add lines that say what they are for.
static CachedReward TakeTogether(std::vector<CachedReward>& cached, eGameMode mode) {
    std::vector<CachedReward> together;
    std::erase_if(cached, [&](CachedReward& one) {
        bool isMeant = mode == eGameMode::MAX || one.Mode == mode;
        if (!isMeant || (!together.empty() && (one.IsByItself() || together[0].IsByItself()))) return false;
        together.push_back(std::move(one));
        return true;
    });
    auto main = std::ranges::max_element(together, {}, [](auto& one) { return one.Rewards.size(); });
    CachedReward all = *main;
    for (auto one = together.begin(); one != together.end(); ++one) {
        if (one == main) continue;
        bool isSaid = (one->Title == main->Title && main->Info.starts_with(one->Info)) ||
                      all.Info.find(ReasonFor(*one)) != std::string::npos;
        if (!all.Info.empty() && one->Info.starts_with(all.Info)) all.Info = one->Info;
        if (all.Info.find(one->Info) != std::string::npos) one->Info.clear();
        std::string reason = ReasonFor(*one);
        if (!isSaid && all.Info.find(reason) == std::string::npos) all.Info += reason;
        all.Rewards.insert(all.Rewards.end(), one->Rewards.begin(), one->Rewards.end());
    }
    return all;
}

bool RewardAnalyser::IsCached(eGameMode mode) {
    return std::ranges::find(cachedRewards, mode, &CachedReward::Mode) != cachedRewards.end();
}

bool RewardAnalyser::DisplayCachedRewards(eGameMode mode, const PopupCallback& callback) {
    std::erase_if(cachedRewards, [](const CachedReward& cached) { return cached.Rewards.empty(); });
    auto found = std::ranges::find(cachedRewards, mode, &CachedReward::Mode);
    if (found == cachedRewards.end()) found = std::ranges::find(cachedRewards, eGameMode::MAX, &CachedReward::Mode);
    if (found == cachedRewards.end()) return false;
    OnShowCachedReward(TakeTogether(cachedRewards, found->Mode), callback);
    Changed(SaveChanges::XP_LEVEL);
    return true;
}

static std::vector<RewardItem> RewardsForCopies(int copies, const Reward& each) {
    std::vector<RewardItem> given = each.CertainItems();
    for (RewardItem& item : given) item = GrownPrize(item), item.m_quantity *= copies;
    return given;
}

void RewardAnalyser::ProcessOverdrive(eCharacterNames id, eRarity rarity, int count) {
    PlayerData* player = PlayerData::Instance;
    Ptr<COwnedCharacter> owned = player ? player->GetOwnedCharacter(id, rarity) : Ptr<COwnedCharacter>();
    if (!owned || owned->Quantity() < 1) --count;
    const Reward* reward = Warehouse::Instance().MyOverDriveRwdData->GetRewardForRarity(rarity);
    if (count < 1 || !reward) return;
    const std::vector<RewardItem> given = RewardsForCopies(count, *reward);
    ProcessRewardList(given);
    if (owned) EconomyEvents::OnRobotDoubled(*owned->m_character, given);
    CacheOverdrive(id, rarity, count);
}

// Takes back what copies of a robot gave, if the player hasn't been told of that yet. For a reroll that removes the
// copies.
void RewardAnalyser::TakeBackOverdrive(eCharacterNames id, eRarity rarity, int count) {
    auto info = std::ranges::find_if(overdriveRewards, [=](auto& one) { return one.ID == id && one.Rarity == rarity; });
    const Reward* reward = Warehouse::Instance().MyOverDriveRwdData->GetRewardForRarity(rarity);
    if (info == overdriveRewards.end() || !reward) return;
    count = std::min(count, info->Count);
    for (RewardItem& item : info->Items) {
        const int part = item.m_quantity * count / info->Count, boost = item.m_boost * count / info->Count;
        if (item.IsMoney()) PlayerData::Instance->m_wallet->TakeBack(eCurrency(item.m_subType1), part + boost);
        else RerollItem(ItemInfo(item), part);
        item.m_quantity -= part, item.m_boost -= boost;
    }
    if ((info->Count -= count) < 1) overdriveRewards.erase(info);
    Changed(SaveChanges::XP_LEVEL);
}

void RewardAnalyser::CacheOverdrive(eCharacterNames id, eRarity rarity, int count) {
    const Reward* reward = Warehouse::Instance().MyOverDriveRwdData->GetRewardForRarity(rarity);
    if (!reward) return;
    Changed(SaveChanges::XP_LEVEL);
    const std::vector<RewardItem> given = AsGivenNow(RewardsForCopies(count, *reward));
    auto known =
        std::ranges::find_if(overdriveRewards, [=](auto& one) { return one.ID == id && one.Rarity == rarity; });
    if (known == overdriveRewards.end()) return overdriveRewards.push_back({id, rarity, count, given});
    known->Count += count;
    for (const RewardItem& item : given) {
        auto same = std::ranges::find_if(known->Items, [&](const RewardItem& one) { return one.Equals(item); });
        if (same == known->Items.end()) known->Items.push_back(item);
        else same->m_quantity += item.m_quantity, same->m_boost += item.m_boost;
    }
}

bool RewardAnalyser::DisplayOverdriveRewards(const PopupCallback& callback) {
    while (!overdriveRewards.empty()) {
        OverdriveInfo info = overdriveRewards.front();
        overdriveRewards.erase(overdriveRewards.begin());
        Changed(SaveChanges::XP_LEVEL);
        const Reward* reward = Warehouse::Instance().MyOverDriveRwdData->GetRewardForRarity(info.Rarity);
        // A save of an older version has only the number of copies, so the rewards are calculated again.
        if (info.Items.empty() && reward) info.Items = RewardsForCopies(info.Count, *reward);
        if (info.Items.empty()) continue;
        OnShowOverdriveReward(info, {info.Items.begin(), info.Items.end()}, callback);
        FightSoundEvents::OnPlayVO("Overdrive", 0.4f);
        return true;
    }
    return false;
}

void RewardAnalyser::ClearQueues() { cachedRewards.clear(), overdriveRewards.clear(); }
