#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/services/QVTickerSystem.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "online/frontend/PlayerNames.h"
#include "player/GameParts.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TutorialProgressionData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/HeldItems.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/ShardCompletionManager.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "robots/CharMasterCollection.h"
#include "ui/events/PanelMenuNavigationEvents.h"

// Loot cases: which ones the player has, and what they give.

namespace {

// After this many weak robots in a row, the next case with a `PityTimer` has a strong one.
int PityThreshold() { return GameSwitches::Now().m_GachaPityCount; }

void TellLootBadge() {
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::LOOT);
}

bool OnTab(const Ptr<Gacha>& gacha, eGachaTabType tab) { return gacha && gacha->ValidTab(tab); }

}  // namespace

// ---- what the player has ----

void ItemInventory::AddGacha(GachaType type, int quantity) {
    Log::Debug("Loot", "type : {}", engine::NameOf(type));
    auto entry = GetGacha(type);
    if (!entry) entry = m_OwnedGachaInventory[type] = Make<OwnedGacha>(type);
    if (entry->m_GachaRef && entry->m_GachaRef->m_IsShardGacha)
        entry->AddShards(quantity * entry->m_GachaRef->ShardLimit());
    else entry->AddQuantity(quantity);
    TellLootBadge();
}

void ItemInventory::AddGachaShards(GachaType type, int shards) {
    auto gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type);
    PlayerData* player = PlayerData::Instance;
    bool full = player && player->m_shardCompletionManager &&
                player->m_shardCompletionManager->CheckIfShardsFillMaxIterationsDone(type);
    if (!gacha || !gacha->m_IsShardGacha || shards < 1 || full) return;
    GameParts::UpdateProgression(eItemCategory::GACHA_SHARDS, Number(type), float(shards));
    if (auto entry = GetGacha(type)) {
        int before = entry->Quantity();
        entry->AddShards(shards);
        if (entry->Quantity() > before) GameParts::UpdateProgression(eItemCategory::GACHA, Number(type), 1);
    } else {
        m_OwnedGachaInventory[type] = Make<OwnedGacha>(type, shards);
    }
    TellLootBadge();
}

void ItemInventory::AddGachaSharedKeys(eGachaSharedKeysType type, int quantity) {
    m_SharedKeys[type] += quantity;
    HoldCasesOf(type);
    TellLootBadge();
}

void ItemInventory::HoldCasesOf(eGachaSharedKeysType type) {
    const GachaWarehouse& all = *Warehouse::Instance().MyGachaWarehouse;
    const GachaSharedKeys* keys = all.GetGachaSharedKeysReference(type);
    if (!keys || GetGachaSharedKeysCount(type) < 1) return;
    for (GachaType gacha : keys->CompatibleGachas)
        if (auto known = all.GetGachaReference(gacha); !GetGacha(gacha) && known && known->m_UsesOnlySharedKeys)
            m_OwnedGachaInventory[gacha] = Make<OwnedGacha>(gacha);
}

Ptr<OwnedGacha> ItemInventory::GetGacha(GachaType type) const { return HeldItems::Find(m_OwnedGachaInventory, type); }
Ptr<TimedGacha> ItemInventory::GetTimedGacha(GachaType type) const {
    return HeldItems::Find(m_TimedGachaInventory, type);
}
int ItemInventory::GetGachaQuantity(GachaType type) const { return HeldItems::Count(GetGacha(type)); }
int ItemInventory::GetTimedGachaQuantity(GachaType type) const { return HeldItems::Count(GetTimedGacha(type)); }
bool ItemInventory::GetGachaQuantityDisplay(GachaType type) const {
    auto entry = GetGacha(type);
    if (!entry) return false;
    const Gacha& gacha = *entry->m_GachaRef;
    return entry->Quantity() > 0 || entry->Shards() > 0 ||
           (gacha.m_UsesOnlySharedKeys && GetGachaSharedKeysCount(gacha.m_UsesSharedKeyType) > 0);
}
int ItemInventory::GetGachaShards(GachaType type) const {
    auto entry = GetGacha(type);
    return entry ? entry->TotalShards() : 0;
}
int ItemInventory::GetGachaSharedKeysCount(eGachaSharedKeysType type) const {
    const int* count = m_SharedKeys.Find(type);
    return count ? *count : 0;
}
int ItemInventory::CalculateQtySharedKeysTypeGacha(const Gacha& gacha) const {
    return gacha.m_UsesOnlySharedKeys ? GetGachaSharedKeysCount(gacha.m_UsesSharedKeyType) / gacha.ShardLimit() : 0;
}

// Counts only cases that can be opened, for the badge. Keys count as the cases that they open.
int ItemInventory::GetAllGachaClaimStateQuantity(eGachaTabType tab) const {
    int sum = 0;
    for (const auto& [type, entry] : m_OwnedGachaInventory) {
        const Ptr<Gacha>& gacha = entry->m_GachaRef;
        if (OnTab(gacha, tab) && gacha->m_UpgradesLeft < 1 && gacha->IsOpenable())
            sum += entry->Quantity() + CalculateQtySharedKeysTypeGacha(*gacha);
    }
    for (const auto& [type, entry] : m_TimedGachaInventory)
        if (OnTab(entry->m_GachaRef, tab)) sum += entry->Quantity();
    return sum;
}

std::vector<LootSelectData> ItemInventory::GetGachaClaimList(eGachaTabType tab, bool all) const {
    std::vector<LootSelectData> list;
    for (const auto& [type, entry] : m_OwnedGachaInventory) {
        const Ptr<Gacha>& gacha = entry->m_GachaRef;
        bool claimable = OnTab(gacha, tab) && !gacha->m_UsesOnlySharedKeys && gacha->IsOpenable() &&
                         (all || gacha->m_UpgradesLeft < 1);
        if (claimable && entry->Quantity() > 0) list.push_back({type, entry->Quantity()});
    }
    for (const auto& [type, entry] : m_TimedGachaInventory)
        if (OnTab(entry->m_GachaRef, tab) && entry->Quantity() > 0) list.push_back({type, entry->Quantity()});
    return list;
}

std::vector<GachaType> ItemInventory::GetOwnedGacha(int amount, eGachaTabType tab, bool all) const {
    std::vector<GachaType> cases;
    auto add = [&](GachaType type, int count) {
        for (; count > 0 && int(cases.size()) < amount; --count) cases.push_back(type);
    };
    for (const auto& [type, entry] : m_TimedGachaInventory)
        if (OnTab(entry->m_GachaRef, tab)) add(type, entry->Quantity());
    for (const auto& [type, entry] : m_OwnedGachaInventory) {
        const Ptr<Gacha>& gacha = entry->m_GachaRef;
        bool hidden = !OnTab(gacha, tab) || gacha->HideItems || (gacha->m_UpgradesLeft > 0 && !all);
        if (!hidden && gacha->IsOpenable()) add(type, entry->Quantity());
    }
    return cases;
}

void ItemInventory::RemoveGacha(GachaType type) {
    if (auto entry = GetGacha(type)) ConsumeGacha(entry);
}

void ItemInventory::RemoveGachaShards(GachaType type, int shards) {
    if (auto entry = GetGacha(type)) entry->AddShards(shards < 0 ? -entry->TotalShards() : -shards);
}

// ---- the draw ----

const GachaItemOption* ItemInventory::CalculateGachaOptions(const Gacha& gacha) const {
    int draw = Random::Game.Range(1, 101), sum = 0;
    for (const GachaItemOption& option : gacha.m_GachaOption)
        if ((sum += option.m_probablity) >= draw) return &option;
    return nullptr;
}

LootRoll ItemInventory::ProcessGacha(const Gacha& gacha, int minValue, const Ptr<GachaItem>& previous) const {
    const GachaItemOption* option = CalculateGachaOptions(gacha);
    if (minValue >= 0 && option && option->m_value < minValue) {
        auto better = std::ranges::find(gacha.m_GachaOption, minValue, &GachaItemOption::m_value);
        if (better != gacha.m_GachaOption.end()) option = &*better;
    }
    if (!option) {
        Log::Error("Loot", "BAD ITEM OPTION! GO YELL AT WHOEVER SETUP GACHA CONFIGS! ({})",
                   NameOf(gacha.m_eGachaCollectionType));
        return {};
    }
    return {CalculateGachaItem(*option, gacha, previous), option->m_value};
}

Ptr<GachaItem> ItemInventory::CalculateGachaItem(const GachaItemOption& option, const Gacha& gacha,
                                                 const Ptr<GachaItem>& previous) const {
    PlayerInventory* player = GameParts::Inventory();
    if (!previous && gacha.PityTimer && player && player->m_GachaPityCount >= PityThreshold())
        if (Ptr<GachaItem> robot = PityItem(gacha)) return robot;

    const GachaItems& all = option.Items();
    GachaItems candidates = option.IsPool() ? GachaItem::ForLevel(all, XpLevels::OfPlayer()) : all;
    if (gacha.AvoidDuplicates) {
        GachaItems fresh = candidates;
        std::erase_if(fresh, [&](auto& item) { return CheckInRecievedGachaItems(*item, gacha.m_eGachaContentType); });
        if (!fresh.empty()) candidates = std::move(fresh);
    }
    if (previous && candidates.size() > 1) std::erase(candidates, previous);
    Ptr<GachaItem> item =
        GachaItem::Pick(candidates, option.IsPool() ? &GachaItem::m_Weight : &GachaItem::m_probability);
    return item || all.empty() ? item : all.front();
}

Ptr<GachaItem> ItemInventory::PityItem(const Gacha& gacha) const {
    GachaItems robots = gacha.GetGacha3StarCharactersItems(), fresh = robots;
    std::erase_if(fresh, [&](auto& item) { return CheckInRecievedGachaItems(*item, gacha.m_eGachaContentType); });
    if (!fresh.empty()) robots = std::move(fresh);
    return robots.empty() ? Ptr<GachaItem>() : Random::Game.Pick(robots);
}

bool ItemInventory::CheckInRecievedGachaItems(const GachaItem& item, eGachaContentType content) const {
    if (content != eGachaContentType::NOT_APPLICABLE || !item.IsRobot()) return false;
    SquadInfo robot(eCharacterNames(item.m_subType1), eRarity(item.m_subType2));
    return GameParts::Inventory() &&
           std::ranges::any_of(GameParts::Inventory()->m_RecievedGachaItems, [&](const SquadInfo& other) {
               return other.ID == robot.ID && other.Rarity == robot.Rarity;
           });
}

// ---- opening a case ----

LootRoll ItemInventory::ClaimGacha(const Ptr<OwnedGacha>& gacha) {
    if (!gacha || !gacha->m_GachaRef) return {};
    const Gacha& definition = *gacha->m_GachaRef;
    bool byKeys = definition.m_UsesOnlySharedKeys;
    if ((byKeys ? CalculateQtySharedKeysTypeGacha(definition) : gacha->Quantity()) < 1) return {};
    LootRoll roll = ProcessGacha(definition, -1, {});
    if (!roll) return {};
    if (byKeys) ConsumeGachaSharedKeys(definition.m_UsesSharedKeyType, definition.ShardLimit());
    else ConsumeGacha(gacha);
    drawn_.push_back(roll.item);
    NoteRobot(definition, roll.item);
    TellLootBadge();
    return roll;
}

LootRoll ItemInventory::ClaimTimedGacha(const Ptr<TimedGacha>& gacha) {
    if (!gacha || gacha->Quantity() < 1) return {};
    LootRoll roll = ProcessGacha(*gacha->m_GachaRef, -1, {});
    if (!roll) return {};
    gacha->ConsumeQuantity(1);
    gacha->StartClock();
    drawn_.push_back(roll.item);
    return roll;
}

LootRoll ItemInventory::RerollGacha(const Gacha& gacha, const LootRoll& previous) {
    LootRoll roll = ProcessGacha(gacha, previous.value, previous.item);
    if (!roll) return {};
    std::erase_if(found_, [&](auto& found) { return found.first == previous.item; });
    drawn_.push_back(roll.item);
    NoteRobot(gacha, roll.item);
    return roll;
}

void ItemInventory::NoteRobot(const Gacha& gacha, const Ptr<GachaItem>& item) {
    if (!item->IsRobot() || !GameParts::Inventory()) return;
    GameParts::Inventory()->AddRecievedGachaItems(item);
    if (gacha.PityTimer) GameParts::Inventory()->ManageGachaPityCount(item);
}

void ItemInventory::ConsumeGacha(const Ptr<OwnedGacha>& gacha) {
    if (gacha->m_GachaRef && gacha->m_GachaRef->m_IsShardGacha) {
        gacha->ConsumeShards();
        return;
    }
    gacha->ConsumeQuantity(1);
    if (gacha->Quantity() < 1) m_OwnedGachaInventory.erase(gacha->m_GachaType);
}

void ItemInventory::ConsumeGachaSharedKeys(eGachaSharedKeysType type, int quantity) {
    const GachaSharedKeys* keys = Warehouse::Instance().MyGachaWarehouse->GetGachaSharedKeysReference(type);
    if ((m_SharedKeys[type] -= quantity) > 0 || !keys) return;
    for (GachaType gacha : keys->CompatibleGachas) {
        auto entry = GetGacha(gacha);
        if (entry && entry->m_GachaRef && entry->m_GachaRef->m_UsesOnlySharedKeys) m_OwnedGachaInventory.erase(gacha);
    }
}

namespace {

// Tells other players about a good robot from a good case. The developers decide which cases count, even free ones.
void TellNews(const GachaItem& item, GachaType type) {
    auto gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type);
    if (!item.IsRobot() || !gacha || !gacha->m_ShowTicker) return;
    if (!GameSwitches::Now().m_tickerEnabled || !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)) return;
    auto name = eCharacterNames(item.m_subType1);
    auto rarity = eRarity(item.m_subType2);
    auto robot = CharMasterCollection::Instance().GetCharacter(name, rarity);
    if (!robot || !robot->m_ShowTicker) return;
    QVTickerSystem::PostUserDataToServer(Json::Object({{"PlayerName", PlayerNames::GetUserName()},
                                                       {"GachaType", std::string(NameOf(type))},
                                                       {"eCharacterNames", std::string(NameOf(name))},
                                                       {"eRarity", std::string(NameOf(rarity))}})
                                             .Print());
}

}  // namespace

void ItemInventory::HandOver(const List<GachaItem>& items, GachaType type) {
    EconomyEvents::OnCaseEmptied(type);
    for (const Ptr<GachaItem>& item : items) {
        RewardAnalyser::ProcessItem(*item);
        if (item->IsRobot()) found_.emplace_back(item, type);
        if (auto drawn = std::ranges::find(drawn_, item); drawn != drawn_.end()) drawn_.erase(drawn);
    }
}

void ItemInventory::TellOfFinds() {
    for (auto& [robot, type] : std::exchange(found_, {})) {
        TellNews(*robot, type);
        EconomyEvents::OnRobotFound({eCharacterNames(robot->m_subType1), eRarity(robot->m_subType2)});
    }
}

void ItemInventory::DelayedClaimGacha(const List<GachaItem>& items, GachaType type, bool all, bool again, int count) {
    HandOver(items, type);
    for (auto& item : items) EconomyEvents::OnLootOpened(*item, {type, all, again, count});
}

void ItemInventory::DelayClaimTimedGacha(const List<GachaItem>& items, GachaType type, bool all) {
    HandOver(items, type);
    for (auto& item : items) EconomyEvents::OnLootOpened(*item, {type, all});
    TellLootBadge();
}

// Gives the player what an earlier run has drawn from loot cases. A message shows it, because the player may have seen
// none of it.
void ItemInventory::HandOverLeftLoot() {
    const List<GachaItem> left = std::exchange(left_, {});
    if (left.empty()) return;
    HandOver(left, GachaType::MAX);
    TellOfFinds();
    std::vector<RewardItem> told;
    for (auto& item : left)
        told.emplace_back(item->m_ItemCategory, item->m_subType1, item->m_subType2, item->m_quantity);
    RewardAnalyser::CacheRewards(eGameMode::MAX, Localize("k_LOOT_LEFT"), Localize("k_LOOT_LEFT_INFO"), told);
}

// ---- rerolls ----

int ItemInventory::GetOwnedRerollCount(eSeasonPassType type) const {
    return HeldItems::Count(
        HeldItems::FindIf(m_OwnedGachaReRollList, [type](auto& entry) { return entry.m_SeasonPassType == type; }));
}
bool ItemInventory::CheckRerollInventoryCountLimit(eSeasonPassType type, int count) const {
    return count + GetOwnedRerollCount(type) <= OwnedGachaReRoll().MaxQuantity();
}
int ItemInventory::GetGachaRerollCountTotal() const {
    int sum = 0;
    for (const auto& entry : m_OwnedGachaReRollList) sum += entry->Quantity();
    return sum;
}
std::vector<ItemInfo> ItemInventory::GetRerollItems() const {
    std::vector<ItemInfo> list;
    for (const auto& entry : m_OwnedGachaReRollList)
        if (entry->Quantity() > 0) list.emplace_back(entry->Info()).Quantity = entry->Quantity();
    return list;
}
// Includes rerolls that had expired before the season was extended.
void ItemInventory::ValidateFromSeasonPassCollection() {
    for (const auto& entry : m_OwnedGachaReRollList.All()) entry->ValidateFromSeasonPassCollection(false);
}
