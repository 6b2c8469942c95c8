#include "analytics/Fights.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/ShowTypes.h"
#include "player/AchievementEvents.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedItem.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/StashInventory.h"
#include "player/items/UpgradeMaterials.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "progression/GoalEvents.h"
#include "progression/tutorial/LessonEvents.h"
#include "screens/films/FilmReward.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelPopupRepair.h"

namespace QVA {

static PlayerInventory& Inventory() { return *PlayerData::Instance->m_PlayerInventory; }

int GetItemQuantity(const ItemInfo& item) {
    const ItemInventory& items = *Inventory().m_ItemsInventory;
    const auto& stash = Inventory().m_StashInventory->GetStashList();
    auto isSame = [&](auto& entry) { return Thing(entry->Info()) == Thing(item); };
    return (item.Item == eItemCategory::GACHA_REROLL ? items.GetGachaRerollCountTotal() : items.Count(item)) +
           int(std::ranges::count_if(stash, isSame));
}

namespace {

using I = eItemCategory;

void OnWalletUpdate(eCurrency currency, int change) {
    Money money = change > 0 ? Source(currency, change) : Sink(currency, -change);
    Send("Wallet_Update",
         {{0, "Wallet_Update"},
          {1, GetCurrentScreen()},
          {3, PlayerData::Instance->m_wallet->GetCurrencyLimit(currency)},
          {4, GetXPLevel()},
          {5, GetXPBalance()}},
         money);
}

void Currency_Conversion(const Money& money) {
    Send("Currency_Conversion", {{0, "Insufficient_Coin"}, {6, GetXPLevel()}, {8, GetSourceScreen()}}, money);
}

void On_Ad_Clicked(const RewardItem& item, FilmReward::Kind kind) {
    Value label = kind == FilmReward::Kind::Time      ? Value("Skip Timer")
                  : kind == FilmReward::Kind::Doubled ? Value("Double_Rewards")
                                                      : Value(item.m_ItemCategory);
    Places places{{0, GetCurrentScreen()}, {1, label}, {2, GetItemNameQtyFull(item)}, {6, GetXPLevel()}};
    if (!item.IsMoney()) return Send("Ad_Clicked", places);
    Send("Ad_Clicked", places, Source(eCurrency(item.m_subType1), item.m_quantity));
}

void OnAdded_To_Inventory(const ItemInfo& item, int count) {
    static constexpr I told[] = {I::HEAL_REVIVE_KIT, I::BOOSTS, I::ENERGY_REFILLS, I::ALLIANCE_HEAL_REVIVE_KIT};
    if (!std::ranges::count(told, item.Item)) return;
    Send("Added_To_Inventory", {{0, item.Item},
                                {1, GetSubTypeName(1, item.Item, item.Subtype1, item.Subtype2)},
                                {2, GetSubTypeName(2, item.Item, item.Subtype1, item.Subtype2)},
                                {3, count},
                                {6, GetXPLevel()}});
}

void Cash_Multiplier_Bonus(const ItemInfo& item, int count) {
    auto boost = Inventory().GetActiveBoostOfType(eBoostType::CASH_MULTIPLIER_BOOST);
    bool isCash = item.IsMoney() && eCurrency(item.Subtype1) == eCurrency::Cash;
    int bonus = boost && isCash ? RewardAnalyser::WithBoosts(item, count) - count : 0;
    if (bonus > 0)
        Send("Cash_Bonus", Places({{0, bonus},
                                   {1, count},
                                   {2, boost->m_eBoostID},
                                   {3, boost->m_Param1},
                                   {4, boost->m_ActiveDuration},
                                   {5, GetCurrentScreen()}},
                                  Places::Record));
}

void On_Lootcase_Open(const GachaItem& item, const EconomyEvents::LootDraw& draw) {
    TellLessonCase(item, draw.type);
    I category = item.m_ItemCategory;
    Places places(
        {{0, draw.all ? "OpenAll" : "Opened"},
         {1, draw.type},
         {3, category},
         {4, IsNamed(category) || category == I::GACHA_REROLL ? GetItemNames(category, item.m_subType1, item.m_subType2)
                                                              : ""},
         {5, item.m_quantity},
         {6, GetXPLevel()},
         {21, Inventory().m_ItemsInventory->GetGachaRerollCountTotal()},
         {22, YesNo(draw.again)},
         {23, draw.count}},
        Places::Record);
    if (category == I::CURRENCY) {
        places.Set(25, "Source");
        return Send("Lootcase", places, Source(eCurrency(item.m_subType1), item.m_quantity));
    }
    if (category == I::CHAR_LEVELUP_MATERIAL) {
        auto material = ItemFamily::Find({category, item.m_subType1, item.m_subType2}).As<LevelUpMaterial>();
        if (material) places.Set(4, Bars(material->m_tier, material->m_color, material->m_xp));
    }
    if (category == I::CHARACTERS) {
        auto owned =
            PlayerData::Instance->GetOwnedCharacter(eCharacterNames(item.m_subType1), eRarity(item.m_subType2));
        places.Set(7, owned && owned->Quantity() > 1 ? "Owned" : "UnOwned");
        places.Set(4, owned ? Value(owned->m_CharacterName) : "");
        if (owned) {
            const CharacterDetails& robot = *owned->m_character;
            places.Set(15, robot.m_characterRarity).Set(16, robot.m_CharRating).Set(17, robot.m_currentRank);
            places.Set(18, robot.m_currentLevel).Set(19, robot.m_ShowType).Set(20, robot.m_characterColors);
        }
    }
    Send("Lootcase", places);
}

void OnSubscriptionRewardCollected(const SavedSubscription& subscription, const GachaItem& item) {
    if (!IsNamed(item.m_ItemCategory) && item.m_ItemCategory != I::ITEM_BUNDLE)
        return SendText("Subscribed_Reward_Collected", "");
    Places places{{0, fmt::format("{}_{}", subscription.productId, subscription.purchasedTimeInSec)},
                  {1, int(float(GameClock::Seconds() - subscription.purchasedTimeInSec) /
                          subscription.collectionDuration / 3600)},
                  {2, subscription.productId},
                  {3, GetItemNames(item.m_ItemCategory, item.m_subType1, item.m_subType2)},
                  {4, item.m_quantity},
                  {6, GetXPLevel()}};
    if (item.IsRobot())
        places.Set(3, GetCharacterInfo(
                          PlayerData::Instance
                              ->GetOwnedCharacterDetails(eCharacterNames(item.m_subType1), eRarity(item.m_subType2))
                              .Get()));
    const I kind = item.m_ItemCategory;
    if (kind == I::OVERDRIVE_MATERIAL || kind == I::SKILL_MATERIAL_SMASH || kind == I::SKILL_MATERIAL_STYLE ||
        kind == I::SKILL_MATERIAL_STEAL)
        places.Set(3, Bars(kind, GetItemNames(kind, item.m_subType1, item.m_subType2)));
    if (item.m_ItemCategory == I::BOOSTS)
        if (auto boost = BoostCollection::GetBoostByKey(eBoostID(item.m_subType1))) places.Set(5, boost->m_Param1);
    if (!item.IsMoney()) return Send("Subscribed_Reward_Collected", places);
    if (eCurrency(item.m_subType1) > eCurrency::Cash) places.Set(3, "");
    Send("Subscribed_Reward_Collected", places, Source(eCurrency(item.m_subType1), item.m_quantity));
}

void Loot_Keys_Conversion(const EconomyEvents::Conversion& made) {
    std::string from(NameOf(made.from));
    Send(made.isKey ? "Shared_Loot_Keys_Conv" : "Loot_Keys_Conv",
         Places({{0, from},
                 {1, made.given},
                 {2, "k_LOOT_" + from},
                 {3, made.into},
                 {4, made.got},
                 {5, (made.isKey ? "k_SHARED_KEYS_" : "k_LOOT_") + made.into}},
                Places::Record));
}

// The places of a report about a used item. `held`: units at hand, without those in the stash.
Places Used(Robot robot, Value what, int held, int used) {
    return {{0, GetCharacterInfo(robot)},
            {1, "Use"},
            {2, Bars(GetSourceScreen(true), GetModePlace())},
            {3, std::move(what)},
            {4, Bars(held, used)},
            {6, GetXPLevel()}};
}

// Reports a used repair kit, but not one of the alliance's own kits.
void OnHeal_ReviveUse(const CharacterDetails& robot, const ItemInfo& kit, int held, int used) {
    if (kit.Item != I::HEAL_REVIVE_KIT) return;
    std::string name = GetItemNames(kit.Item, kit.Subtype1, -1);
    Send(name.find("HEAL") != name.npos ? "Heal" : "Revive", Used(&robot, name, held, used));
}

void OnLessonKit(eHealKitType kit) {
    bool revives = kit >= eHealKitType::REVIVE_KIT;
    Places places{{1, "Buy"}, {2, Bars(GetSourceScreen(true), GetModePlace())}, {3, kit}};
    places.Set(4, "0|1").Set(5, "FTUE").Set(6, GetXPLevel());
    SendText(revives ? "Revive" : "Heal", places.Text(), Money::Free());
}

// The robot that is chosen in the repair popup. Null if that popup isn't open, as when a boost is started in the
// inventory.
Robot ChosenRobot() {
    if (PopupManager::Instance)
        for (const Ref<PopUpBase>& popup : PopupManager::Instance->Queue())
            if (auto* repair = dynamic_cast<const PanelPopupRepair*>(popup.Get())) return repair->ChosenRobot();
    return nullptr;
}

void OnBoostUse(const BoostBase& boost) {
    int left = Inventory().Count({I::BOOSTS, boost.m_eBoostID});
    Send("Boost", Used(ChosenRobot(), boost.m_eBoostID, left + 1, 1));
    if (boost.m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST)
        Send("Cash_Mult_Apply",
             Places({{0, boost.m_eBoostID},
                     {1, boost.m_Param1},
                     {2, boost.m_ActiveDuration},
                     {3, YesNo(bool(Inventory().GetActiveBoostOfType(eBoostType::CASH_MULTIPLIER_BOOST)))}},
                    Places::Record));
}

// Sends one report for each kind of sold item, if its category is one of `told`.
void OnStashSell(const std::vector<Ptr<OwnedItem>>& sold) {
    static constexpr I told[] = {
        I::CHAR_LEVELUP_MATERIAL, I::CHAR_RANKUP_MATERIAL, I::HEAL_REVIVE_KIT,      I::BOOSTS,
        I::ENERGY_REFILLS,        I::OVERDRIVE_MATERIAL,   I::SKILL_MATERIAL_SMASH, I::SKILL_MATERIAL_STYLE,
        I::SKILL_MATERIAL_STEAL,  I::AUTO_WIN_TICKET};
    struct Kind {
        ItemInfo item;
        int count, price;
    };
    std::vector<Kind> kinds;
    for (const auto& entry : sold) {
        ItemInfo item = entry->Info();
        if (!std::ranges::count(told, item.Item)) continue;
        auto known = std::ranges::find_if(kinds, [&](const Kind& kind) {
            return kind.item.Item == item.Item && kind.item.Subtype1 == item.Subtype1 &&
                   kind.item.Subtype2 == item.Subtype2;
        });
        if (known != kinds.end()) ++known->count;
        else kinds.push_back({item, 1, Inventory().CheckSellStashItem(entry)});
    }
    auto nameOf = [](const ItemInfo& item) {
        const std::string name = GetItemNames(item.Item, item.Subtype1, item.Subtype2);
        if (item.Item == I::CHAR_LEVELUP_MATERIAL || item.Item == I::CHAR_RANKUP_MATERIAL) {
            const std::size_t bar = name.find('|');  // in this report, the class stands before the tier
            return bar == name.npos ? name : name.substr(bar + 1) + "|" + name.substr(0, bar);
        }
        return IsMaterial(item.Item) ? Bars(item.Item, name) : name;
    };
    for (const Kind& kind : kinds)
        Send("Stash_Sell", {{0, Bars(kind.item.Item, nameOf(kind.item))}, {1, kind.count}, {6, GetXPLevel()}},
             Source(eCurrency::Cash, kind.count * kind.price));
}

void OnStashItemLeft(const OwnedItem& item, bool isTaken) {
    Send("Inventory",
         {{0, isTaken ? "Stash_Claimed" : "Stash_Expired"}, {1, Bars(item.m_eCategory, GetItemQuantity(item.Info()))}});
}

const Topic items([] {
    When(EconomyEvents::OnMoneyMoved, OnWalletUpdate);
    When(EconomyEvents::OnMoneyExchanged, [](eCurrency paid, int price, eCurrency got, int amount) {
        Currency_Conversion(Sink(paid, price));
        Currency_Conversion(Source(got, amount));
    });
    When(EconomyEvents::OnItemGiven, [](const ItemInfo& item, int count) {
        OnAdded_To_Inventory(item, count);
        Cash_Multiplier_Bonus(item, count);
    });
    When(FilmReward::OnGiven, On_Ad_Clicked);
    When(GoalEvents::OnDayMultiplied, [](const RewardItem& item) { On_Ad_Clicked(item, FilmReward::Kind::Doubled); });
    When(EconomyEvents::OnLootOpened, On_Lootcase_Open);
    When(EconomyEvents::OnSubscriptionCollected, OnSubscriptionRewardCollected, true);
    When(EconomyEvents::OnShardsConverted, Loot_Keys_Conversion);
    When(EconomyEvents::OnKitUsed, OnHeal_ReviveUse);
    When(LessonEvents::OnKitGiven, OnLessonKit);
    When(AchievementEvents::m_BoostUsed, OnBoostUse);
    When(EconomyEvents::OnStashSold, OnStashSell);
    When(EconomyEvents::OnStashLeft, OnStashItemLeft);
    When(EconomyEvents::OnStashCleared, [](int things) {
        SendText("Stash_Cleared", fmt::format("{};{}", PlayerData::Instance->m_sessionCount, things));
    });
});

}  // namespace
}  // namespace QVA
