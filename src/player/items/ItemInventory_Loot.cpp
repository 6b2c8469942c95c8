#include <ranges>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/services/QVTickerSystem.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/frontend/PlayerNames.h"
#include "player/AccountLevel.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/CaseContent.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/HeldItems.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/ShardCompletionManager.h"
#include "player/items/Warehouse.h"
#include "robots/CharMasterCollection.h"
#include "ui/events/PanelMenuNavigationEvents.h"

namespace {

// After this many weak robots in a row, the next case with a `PityTimer` has a strong one.
int PityThreshold() { return GameSwitches::Now().m_GachaPityCount; }

void TellLootBadge() {
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::LOOT);
}

bool OnTab(const Ptr<Gacha>& gacha, eGachaTabType tab) { return gacha && gacha->ValidTab(tab); }

}  // namespace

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
    const ShardCompletionManager* completion = ShardCompletionManager::Instance;
    bool full = completion && completion->CheckIfShardsFillMaxIterationsDone(type);
    if (!gacha || !gacha->m_IsShardGacha || shards < 1 || full) return;
    EconomyEvents::OnProgress(eItemCategory::GACHA_SHARDS, Number(type), float(shards));
    if (auto entry = GetGacha(type)) {
        int before = entry->Quantity();
        entry->AddShards(shards);
        if (entry->Quantity() > before) EconomyEvents::OnProgress(eItemCategory::GACHA, Number(type), 1);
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

int ItemInventory::GetTotalGachaShards(eGameMode mode) const {
    return Gacha::GetMaxGachaShardLimit(mode) < 0 ? -1 : GetGachaShards(Gacha::GetGachaType(mode));
}

std::vector<Ptr<Gacha>> ItemInventory::GetGachaList(eGachaTabType tab) const {
    std::vector<Ptr<Gacha>> list = Warehouse::Instance().MyGachaWarehouse->m_GachaCollectionList;
    std::erase_if(list, [&](const Ptr<Gacha>& gacha) {
        return !gacha->ValidTab(tab) || (gacha->HideInMenu && !GetGachaQuantityDisplay(gacha->m_eGachaCollectionType));
    });
    StableSort(list, [this](auto& a, auto& b) { return IsBefore(*a, *b); });
    return list;
}

bool ItemInventory::IsBefore(const Gacha& a, const Gacha& b) const {
    auto isHeld = [this](const Gacha& gacha) {
        const GachaType type = gacha.m_eGachaCollectionType;
        const bool isTimed = gacha.m_eGachaCategory == eGachaCategory::TIME_BASED;
        return (isTimed ? GetTimedGachaQuantity(type) : GetGachaQuantity(type)) > 0;
    };
    if (a.IsOpenable() != b.IsOpenable()) return a.IsOpenable();
    if (a.IsOpenable() && isHeld(a) != isHeld(b)) return isHeld(a);
    return ItemInfo::GetCaseOrder(a.m_eGachaCollectionType) > ItemInfo::GetCaseOrder(b.m_eGachaCollectionType);
}

// Counts only cases that can be opened. Keys count as the cases that they open.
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
    return {AsFound(gacha, CalculateGachaItem(*option, gacha, previous)), option->m_value};
}

Ptr<GachaItem> ItemInventory::CalculateGachaItem(const GachaItemOption& option, const Gacha& gacha,
                                                 const Ptr<GachaItem>& previous) const {
    if (!previous && gacha.PityTimer && m_GachaPityCount >= PityThreshold())
        if (Ptr<GachaItem> robot = PityItem(gacha)) return robot;

    const GachaItems& all = option.Items();
    GachaItems candidates = CandidatesOf(option, gacha);
    if (previous && candidates.size() > 1) std::erase(candidates, previous);
    Ptr<GachaItem> item =
        GachaItem::Pick(candidates, option.IsPool() ? &GachaItem::m_Weight : &GachaItem::m_probability);
    return item || all.empty() ? item : all.front();
}

GachaItems ItemInventory::CandidatesOf(const GachaItemOption& option, const Gacha& gacha) const {
    const GachaItems& all = option.Items();
    GachaItems candidates = option.IsPool() ? GachaItem::ForLevel(all, AccountLevel::OfPlayer()) : all;
    if (!gacha.AvoidDuplicates) return candidates;
    auto leaveOut = [&](auto isUnwanted) {
        GachaItems wanted = candidates;
        std::erase_if(wanted, isUnwanted);
        if (!wanted.empty()) candidates = std::move(wanted);
    };
    leaveOut([&](auto& item) { return CheckInRecievedGachaItems(*item, gacha.m_eGachaContentType); });
    if (!gacha.SaysStars() || candidates.empty()) return candidates;
    const auto latest = std::ranges::find(m_RecievedGachaItems | std::views::reverse,
                                          eRarity(candidates.front()->m_subType2), &SquadInfo::Rarity);
    if (latest != m_RecievedGachaItems.rend() && Has(*latest, 2))
        leaveOut([&](auto& item) { return Has({eCharacterNames(item->m_subType1), eRarity(item->m_subType2)}, 1); });
    return candidates;
}

// Counts robots that were drawn but not given to the player yet, too.
bool ItemInventory::Has(const SquadInfo& robot, int copies) const {
    const auto owned = PlayerData::Instance ? PlayerData::Instance->GetOwnedCharacter(robot.ID, robot.Rarity) : nullptr;
    const auto drawn = std::ranges::count_if(drawn_, [&](const Ptr<GachaItem>& item) {
        return item->IsRobot() && SquadInfo(eCharacterNames(item->m_subType1), eRarity(item->m_subType2)) == robot;
    });
    return HeldItems::Count(owned) + int(drawn) >= copies;
}

bool ItemInventory::IsNewRobotCertain(const Gacha& gacha) const {
    if (!gacha.SaysStars()) return false;
    const GachaItems robots = CandidatesOf(gacha.m_GachaOption.front(), gacha);
    return !robots.empty() && std::ranges::none_of(robots, [&](const Ptr<GachaItem>& item) {
        return Has({eCharacterNames(item->m_subType1), eRarity(item->m_subType2)}, 1);
    });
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
    return std::ranges::any_of(m_RecievedGachaItems, [&](const SquadInfo& other) {
        return other.ID == robot.ID && other.Rarity == robot.Rarity;
    });
}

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
    if (!item->IsRobot()) return;
    AddRecievedGachaItems(*item);
    if (gacha.PityTimer) ManageGachaPityCount(*item);
}

// Remembers the latest robots from loot cases, a fixed number for each rarity.
void ItemInventory::AddRecievedGachaItems(const GachaItem& item) {
    SquadInfo robot(eCharacterNames(item.m_subType1), eRarity(item.m_subType2));
    const auto& windows = GameVariables::Instance().GachaCharacterReceivedStarRatingIndex;
    int index = Number(robot.Rarity);
    int size = index >= 0 && index < int(windows.size()) ? windows[std::size_t(index)] : 0;
    m_RecievedGachaItems.push_back(robot);
    int count = int(std::ranges::count(m_RecievedGachaItems, robot.Rarity, &SquadInfo::Rarity));
    while (count-- > size)
        m_RecievedGachaItems.erase(std::ranges::find(m_RecievedGachaItems, robot.Rarity, &SquadInfo::Rarity));
}

void ItemInventory::ManageGachaPityCount(const GachaItem& item) {
    m_GachaPityCount = item.m_subType2 < Number(eRarity::STAR_3) ? m_GachaPityCount + 1 : 0;
    Settings::SetInt(PitySetting, m_GachaPityCount);
}
void ItemInventory::ForgetLuck() { Settings::Delete(PitySetting); }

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

void ItemInventory::HasGiven(const Ptr<GachaItem>& item, GachaType type) {
    if (item->IsRobot()) found_.emplace_back(item, type);
    if (auto drawn = std::ranges::find(drawn_, item); drawn != drawn_.end()) drawn_.erase(drawn);
}

void ItemInventory::TellOfFinds() {
    for (auto& [robot, type] : std::exchange(found_, {})) {
        TellNews(*robot, type);
        EconomyEvents::OnRobotFound({eCharacterNames(robot->m_subType1), eRarity(robot->m_subType2)});
    }
}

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
