#include "alliance/AllianceManager.h"
#include "characters/PlayerInventory.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "economy/AutoWinTickets.h"
#include "economy/Boosts.h"
#include "economy/Currency.h"
#include "economy/EconomyEvents.h"
#include "economy/EnergyRefills.h"
#include "economy/HealReviveKits.h"
#include "economy/HeldItems.h"
#include "economy/ItemFamily.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedGacha.h"
#include "economy/PlayerWallet.h"
#include "economy/StashInventory.h"
#include "economy/TimedItems.h"
#include "economy/UpgradeMaterials.h"
#include "economy/Warehouse.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"

// What comes into the inventory, what goes out, and the stash that takes what has no room.

namespace {

using Category = eItemCategory;

bool Fits(const ItemInventory& items, const ItemInfo& unit) {
    if (unit.Item == Category::GACHA_REROLL)
        return items.CheckRerollInventoryCountLimit(eSeasonPassType(unit.Subtype1), 1);
    const ItemFamily* family = ItemFamily::Of(unit.Item);
    return family && family->fits(items, unit.Subtype1, unit.Subtype2);
}

void Hold(ItemInventory& items, const Ptr<OwnedGachaReRoll>& reroll) {
    auto& rerolls = items.m_OwnedGachaReRollList;
    auto held = std::ranges::find(rerolls, reroll->m_SeasonPassType, &OwnedGachaReRoll::m_SeasonPassType);
    if (held != rerolls.end()) (*held)->AddQuantity(1);
    else rerolls.push_back(reroll);
}

}  // namespace

bool PlayerInventory::AddUnit(eItemCategory category, int subtype1, int subtype2) {
    const ItemFamily* family = ItemFamily::Of(category);
    return family && family->Give(*this, subtype1, subtype2);
}

bool PlayerInventory::AddLevelUpMaterial(eTierType tier, eCharacterColors color) {
    return AddUnit(Category::CHAR_LEVELUP_MATERIAL, Number(tier), Number(color));
}
bool PlayerInventory::AddHealReviveKitToInventory(eHealKitType type) {
    return AddUnit(Category::HEAL_REVIVE_KIT, Number(type));
}
bool PlayerInventory::AddAllianceHealReviveKitToInventory(eAllianceHealKitType type) {
    return AddUnit(Category::ALLIANCE_HEAL_REVIVE_KIT, Number(type));
}
bool PlayerInventory::AddBoost(eBoostID id) { return AddUnit(Category::BOOSTS, Number(id)); }

void PlayerInventory::AddGachaReRoll(eSeasonPassType type) {
    Ptr<SeasonPass> pass = Warehouse::Instance().MySeasonPassCollection->GetSeasonPassReference(type);
    if (!pass || !pass->GetValid(GameClock::Seconds())) return;
    auto reroll = Make<OwnedGachaReRoll>(*pass);
    reroll->SetQuantity(1);
    if (Fits(*m_ItemsInventory, reroll->Info())) Hold(*m_ItemsInventory, reroll);
    else m_StashInventory->AddItemsToStash(reroll, pass->m_EndTime);
}

void PlayerInventory::AddBadgeToInventory(eBadgeType type) {
    if (type > eBadgeType::None && type < eBadgeType::Max) m_ItemsInventory->AddBadge(type);
}

void PlayerInventory::AddIconicPointsToInventory(ePointSource source, int quantity, std::int64_t endTime,
                                                 const std::string& extra) {
    if (source > ePointSource::None && source < ePointSource::Max)
        m_ItemsInventory->AddIconicPoints(source, quantity, endTime, extra);
}

// Outside an alliance it is worth its price in cash.
void PlayerInventory::AddAlliancePointMultiplierItem(const ItemInfo& item) {
    auto type = eAlliancePointMultiplierItemType(item.Subtype1);
    if (AllianceManager::IsInAlliance()) {
        m_ItemsInventory->AddAlliancePointMultiplierItem(type);
        return;
    }
    auto definition =
        Warehouse::Instance().MyAlliancePointMultiplierCollection->GetAlliancePointMultiplierItemsRef(type);
    if (definition && definition->m_SellingCost > 0 && PlayerData::Instance)
        PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, definition->m_SellingCost);
}

// ---- out ----

void PlayerInventory::RemoveRankUpFromInventory(eTierType tier, eRankUpMaterialTypes type) {
    HeldItems::Consume(m_ItemsInventory->GetRankUpMaterial(tier, type));
}
void PlayerInventory::RemoveAllianceHealReviveKitFromInventory(eAllianceHealKitType type, int quantity) {
    if (auto kit = m_ItemsInventory->GetAllianceHealReviveKit(type)) kit->ConsumeQuantity(quantity);
}
void PlayerInventory::RemoveGacha(GachaType type, int quantity) {
    for (int i = std::min(quantity, m_ItemsInventory->GetGachaQuantity(type)); i > 0; --i)
        m_ItemsInventory->RemoveGacha(type);
}
void PlayerInventory::RemoveGachaShards(GachaType type, int quantity) {
    m_ItemsInventory->RemoveGachaShards(type, quantity);
}

bool PlayerInventory::RemoveGachaReroll(eSeasonPassType type) {
    if (type == eSeasonPassType::NONE) type = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPassType();
    auto& rerolls = m_ItemsInventory->m_OwnedGachaReRollList;
    auto held = std::ranges::find(rerolls, type, &OwnedGachaReRoll::m_SeasonPassType);
    if (held == rerolls.end()) return false;
    (*held)->ConsumeQuantity(1);
    if ((*held)->Quantity() == 0) rerolls.erase(held);
    return true;
}

// ---- stash ----

std::vector<StashItemInfo> PlayerInventory::GetStashListInfo() const {
    std::vector<StashItemInfo> list;
    for (const auto& item : m_StashInventory->GetStashList()) list.emplace_back(int(list.size()), item);
    return list;
}

int PlayerInventory::CheckSellStashItem(const Ptr<OwnedItem>& item) const {
    if (!item) return 0;
    if (item->m_eCategory == Category::GACHA_REROLL)
        return GameVariables::Instance().m_SeasonPassVariable.m_GachaReRollSellingCostInCash;
    ItemInfo info = item->Info();
    const ItemFamily* family = ItemFamily::Of(item->m_eCategory);
    auto definition = family ? family->definition(info.Subtype1, info.Subtype2) : Ptr<StoreItem>();
    return definition ? definition->m_SellingCost : 0;
}

// From the last position to the first, so that the others keep theirs.
static std::vector<int> Descending(std::vector<int> positions, std::size_t count) {
    std::ranges::sort(positions, std::greater());
    positions.erase(std::unique(positions.begin(), positions.end()), positions.end());
    std::erase_if(positions, [&](int position) { return position < 0 || position >= int(count); });
    return positions;
}

Currency PlayerInventory::SellStashItems(const std::vector<int>& positions) {
    const auto& stash = m_StashInventory->GetStashList();
    int sum = 0;
    std::vector<Ptr<OwnedItem>> sold;
    for (int position : Descending(positions, stash.size())) {
        sold.push_back(stash[std::size_t(position)]);
        sum += CheckSellStashItem(sold.back());
        m_StashInventory->RemoveFromStash(position, false);
    }
    if (auto multiplier = m_ItemsInventory->GetActiveCashMultiplier())
        sum = int(float(sum) * (1 + multiplier->m_Param1 / 100));
    if (sum > 0 && PlayerData::Instance) PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, sum);
    EconomyEvents::OnStashSold(sold);
    OnStashChangedEvent();
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER);
    return {eCurrency::Cash, double(sum)};
}

bool PlayerInventory::TryClaim(const Ptr<OwnedItem>& item) {
    ItemInfo info = item->Info();
    if (!Fits(*m_ItemsInventory, info)) return false;
    if (item->m_eCategory != Category::GACHA_REROLL)
        return ItemFamily::Of(item->m_eCategory)->add(*m_ItemsInventory, info.Subtype1, info.Subtype2);
    Hold(*m_ItemsInventory, item.As<OwnedGachaReRoll>());
    return true;
}

void PlayerInventory::ClaimStashItems(const std::vector<int>& positions) {
    const auto& stash = m_StashInventory->GetStashList();
    for (int position : Descending(positions, stash.size())) {
        Ptr<OwnedItem> item = stash[std::size_t(position)];
        if (!TryClaim(item)) continue;
        EconomyEvents::OnStashLeft(*item, true);
        m_StashInventory->RemoveFromStash(position, false);
    }
    OnStashChangedEvent();
    OnInventoryChangedEvent();
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER);
}

void PlayerInventory::TryMoveValidItemsFromStash() {
    std::vector<int> all(m_StashInventory->GetStashList().size());
    for (std::size_t i = 0; i < all.size(); ++i) all[i] = int(i);
    if (!all.empty()) ClaimStashItems(all);
}

std::vector<ItemInfo> PlayerInventory::CheckClaimStashItems(const std::vector<int>& positions) const {
    std::vector<ItemInfo> tooMany;
    const auto& stash = m_StashInventory->GetStashList();
    for (int position : Descending(positions, stash.size())) {
        ItemInfo info = stash[std::size_t(position)]->Info();
        if (!Fits(*m_ItemsInventory, info)) tooMany.push_back(info);
    }
    return tooMany;
}

void PlayerInventory::MoveExtraUnits(OwnedItem& held) {
    int most = held.MaxQuantity();
    ItemInfo info = held.Info();
    const ItemFamily* family = ItemFamily::Of(held.m_eCategory);
    for (int extra = held.Quantity() - most; family && most > 0 && extra > 0; --extra) {
        Ptr<OwnedItem> unit = family->make(info.Subtype1, info.Subtype2);
        if (!unit) break;
        if (unit->Quantity() != 1) unit->SetQuantity(1);
        held.ConsumeQuantity(1);
        m_StashInventory->AddItemsToStash(unit);
    }
}

void PlayerInventory::MoveAllExtraItemsToStash() {
    ItemInventory& items = *m_ItemsInventory;
    auto walk = [this](auto& entries) {
        for (auto& [key, entry] : entries) MoveExtraUnits(*entry);
    };
    walk(items.m_OwnedRankUpMaterial);
    walk(items.m_OwnedHealReviveKits);
    walk(items.m_AllianceOwnedHealReviveKits);
    walk(items.m_OwnedOverDriveMaterial);
    walk(items.m_OwnedStyleSkillMaterial);
    walk(items.m_OwnedBoostCollection);
    walk(items.m_OwnedVsBoostCollection);
    walk(items.m_OwnedAutoWinTicket);
    for (auto& entry : items.m_OwnedEnergyRefills) MoveExtraUnits(*entry);

    // These are one entry a unit: the latest of a kind go.
    auto& levelUps = items.m_OwnedLevelUpMaterial;
    for (std::size_t i = levelUps.size(); i-- > 0;) {
        ItemInfo info = levelUps[i]->Info();
        if (items.GetLevelUpMaterialCount(eTierType(info.Subtype1), eCharacterColors(info.Subtype2)) <=
            levelUps[i]->MaxQuantity())
            continue;
        Ptr<OwnedItem> unit = levelUps[i];
        levelUps.erase(levelUps.begin() + std::ptrdiff_t(i));
        m_StashInventory->AddItemsToStash(unit);
    }
    OnInventoryChangedEvent();
}
