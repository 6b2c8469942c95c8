#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/Currency.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/SeasonPass.h"
#include "player/items/StashInventory.h"
#include "player/items/Stock.h"
#include "player/items/TimedItems.h"
#include "player/items/Warehouse.h"
#include "ui/PopupManager.h"

namespace {

using Category = eItemCategory;

bool Fits(const ItemInventory& items, const OwnedItem& unit, int count = 1) {
    return unit.m_eCategory == Category::GACHA_REROLL
               ? items.CheckRerollInventoryCountLimit(eSeasonPassType(unit.Info().Subtype1), count)
               : items.Fits(unit.m_Thing, count);
}

void Hold(ItemInventory& items, const Ptr<OwnedGachaReRoll>& reroll) {
    auto& rerolls = items.m_OwnedGachaReRollList;
    auto held = std::ranges::find(rerolls, reroll->m_SeasonPassType, &OwnedGachaReRoll::m_SeasonPassType);
    if (held != rerolls.end()) (*held)->AddQuantity(1);
    else rerolls.push_back(reroll);
}

}  // namespace

bool PlayerInventory::Add(const Thing& thing, int count) {
    while (count > 0 && m_ItemsInventory->Add(thing)) --count;
    if (count < 1) return true;
    if (ItemFamily::Find(thing)) m_StashInventory->AddItemsToStash(std::vector(std::size_t(count), thing));
    else Log::Error("Inventory", "the catalogue lacks {} {} {}", NameOf(thing.category), thing.a, thing.b);
    return false;
}

void PlayerInventory::AddGachaReRoll(eSeasonPassType type) {
    Ptr<SeasonPass> pass = Warehouse::Instance().MySeasonPassCollection->GetSeasonPassReference(type);
    // In the second in which a season pass ends, the next one begins, so the old one no longer gives rerolls.
    std::int64_t now = GameClock::Seconds();
    if (!pass || now < pass->m_StartTime || now >= pass->m_EndTime) return;
    auto reroll = Make<OwnedGachaReRoll>(*pass);
    reroll->SetQuantity(1);
    if (Fits(*m_ItemsInventory, *reroll)) Hold(*m_ItemsInventory, reroll);
    else m_StashInventory->AddItemsToStash(reroll, pass->m_EndTime);
}

void PlayerInventory::AddBadgeToInventory(eBadgeType type) {
    if (Warehouse::Instance().BadgeDataCollection->GetBadgeData(type)) m_ItemsInventory->AddBadge(type);
}

void PlayerInventory::AddIconicPointsToInventory(ePointSource source, int quantity, std::int64_t endTime,
                                                 const std::string& extra) {
    if (source > ePointSource::None && source < ePointSource::Max)
        m_ItemsInventory->AddIconicPoints(source, quantity, endTime, extra);
}

// The item becomes money if the player has no alliance, if there is no room, or if this version doesn't know the item.
void PlayerInventory::AddAlliancePointMultiplierItem(const ItemInfo& item) {
    auto type = eAlliancePointMultiplierItemType(item.Subtype1);
    Ptr<QV_Player> me = QV_SignedIn::Player();
    const bool hasAlliance = !me || me->HasJoinedClan();  // without the service, assume an alliance
    if (hasAlliance && m_ItemsInventory->AddAlliancePointMultiplierItem(type, item.override_id)) return;
    const AllianceMultiplierConversionValue& value = GameVariables::Instance().m_AllianceMultiplierConversionValue;
    eCurrency currency = value.m_AllianceMultiplierCurrencyType;
    int amount = value.m_AllianceMultiplierCurrencyValue;
    if (amount < 1 || !PlayerWallet::Instance) return;
    PlayerWallet::Instance->AttemptCredit(currency, amount);
    std::string money = FormatText("{0:n0} {1}", amount, Localize("k_CURRENCY_" + ToUpper(NameOf(currency))));
    const bool isKnown = bool(OwnedAlliancePointMultiplierItem(type).m_AlliancePointMultiplierItem);
    const std::string why = !isKnown ? "NEW" : hasAlliance ? "FULL" : "ALLIANCE";
    PopupManager::Tell(Localize("k_REWARD_CONVERTED_" + why), Localize("k_REWARD_CONVERTED_" + why + "_INFO", money));
}

void PlayerInventory::RemoveGacha(GachaType type, int quantity) {
    for (int i = std::min(quantity, m_ItemsInventory->GetGachaQuantity(type)); i > 0; --i)
        m_ItemsInventory->RemoveGacha(type);
}

bool PlayerInventory::RemoveGachaReroll(eSeasonPassType type) {
    bool isAny = type == eSeasonPassType::NONE;
    if (isAny) type = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPassType();
    auto& rerolls = m_ItemsInventory->m_OwnedGachaReRollList;
    auto held = std::ranges::find(rerolls, type, &OwnedGachaReRoll::m_SeasonPassType);
    if (held == rerolls.end() && isAny) held = rerolls.begin();
    if (held == rerolls.end()) return false;
    (*held)->ConsumeQuantity(1);
    if ((*held)->Quantity() == 0) rerolls.erase(held);
    return true;
}

std::vector<StashItemInfo> PlayerInventory::GetStashListInfo() const {
    std::vector<StashItemInfo> list;
    for (const auto& item : m_StashInventory->GetStashList()) list.emplace_back(int(list.size()), item);
    return list;
}

int PlayerInventory::CheckSellStashItem(const Ptr<OwnedItem>& item) const {
    if (!item) return 0;
    if (item->m_eCategory == Category::GACHA_REROLL)
        return GameVariables::Instance().m_SeasonPassVariable.m_GachaReRollSellingCostInCash;
    auto definition = ItemFamily::Find(item->m_Thing);
    return definition ? definition->m_SellingCost : 0;
}

static std::vector<int> Descending(std::vector<int> positions, std::size_t count) {
    std::ranges::sort(positions, std::greater());
    positions.erase(std::unique(positions.begin(), positions.end()), positions.end());
    std::erase_if(positions, [&](int position) { return position < 0 || position >= int(count); });
    return positions;
}

int PlayerInventory::CheckSellStashItems(const std::vector<int>& positions) const {
    const auto& stash = m_StashInventory->GetStashList();
    int sum = 0;
    for (int position : Descending(positions, stash.size())) sum += CheckSellStashItem(stash[std::size_t(position)]);
    auto multiplier = m_ItemsInventory->GetActiveBoost(eBoostType::CASH_MULTIPLIER_BOOST);
    return multiplier ? sum + int(multiplier->m_Param1 * float(sum) / 100) : sum;
}

Currency PlayerInventory::SellStashItems(const std::vector<int>& positions) {
    const auto& stash = m_StashInventory->GetStashList();
    int sum = CheckSellStashItems(positions);
    std::vector<Ptr<OwnedItem>> sold;
    for (int position : Descending(positions, stash.size())) {
        sold.push_back(stash[std::size_t(position)]);
        m_StashInventory->RemoveFromStash(position, false);
    }
    if (sum > 0 && PlayerWallet::Instance) PlayerWallet::Instance->AttemptCredit(eCurrency::Cash, sum);
    EconomyEvents::OnStashSold(sold);
    OnStashChangedEvent();
    SaveChanges::Changed(SaveChanges::MY_PLAYER);
    return {eCurrency::Cash, double(sum)};
}

bool PlayerInventory::TryClaim(const Ptr<OwnedItem>& item) {
    if (item->m_eCategory != Category::GACHA_REROLL) return m_ItemsInventory->Add(item->m_Thing);
    bool fits = Fits(*m_ItemsInventory, *item);
    if (fits) Hold(*m_ItemsInventory, item.As<OwnedGachaReRoll>());
    return fits;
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
    SaveChanges::Changed(SaveChanges::MY_PLAYER);
}

void PlayerInventory::TryMoveValidItemsFromStash() {
    std::vector<int> all(m_StashInventory->GetStashList().size());
    for (std::size_t i = 0; i < all.size(); ++i) all[i] = int(i);
    if (!all.empty()) ClaimStashItems(all);
}

std::vector<ItemInfo> PlayerInventory::CheckClaimStashItems(const std::vector<int>& positions) const {
    std::vector<ItemInfo> tooMany;
    const auto& stash = m_StashInventory->GetStashList();
    std::vector<ItemInfo> taken;
    for (int position : Descending(positions, stash.size())) {
        const OwnedItem& unit = *stash[std::size_t(position)];
        taken.push_back(unit.Info());
        int alike = int(std::ranges::count_if(taken, [&](auto& other) { return other.Equals(taken.back()); }));
        if (!Fits(*m_ItemsInventory, unit, alike)) tooMany.push_back(taken.back());
    }
    return tooMany;
}

void PlayerInventory::MoveAllExtraItemsToStash() {
    std::vector<Thing> moved;
    auto things = m_ItemsInventory->Things();
    for (const auto& [thing, count] : things) {
        int most = ItemFamily::Unit(thing).QuantityMax;
        for (int extra = most > 0 ? count - most : 0; extra > 0; --extra) {
            m_ItemsInventory->Take(thing);
            moved.push_back(thing);
        }
    }
    m_StashInventory->AddItemsToStash(moved);
    OnInventoryChangedEvent();
}
