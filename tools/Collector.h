#pragma once
#include <algorithm>

#include "config/GameVariables.h"
#include "core/ItemCategory.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/QuestCallbackManager.h"
#include "player/SquadUpgrade.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/XpLevels.h"
#include "player/store/StoreDataManager.h"
#include "robots/CharacterDetails.h"
#include "shop/StorePurchase.h"
#include "shop/Subscriptions.h"

// Spends what a simulated player wins: opens loot cases, upgrades the best robots, and buys what they need.
struct Collector {
    PlayerData& data;
    StoreDataManager* store = nullptr;
    int bought = 0, wishes = 0, ranks = 0;
    int cases = 0, withRobots = 0;  // opened loot cases; loot cases bought to get robots

    ItemInventory& Items() { return *data.m_PlayerInventory->m_ItemsInventory; }
    PlayerWallet& Purse() { return *data.m_wallet; }

    // The three robots that can become the strongest, without those that are fully upgraded.
    PlayerData::Robots Favourites() const {
        auto best = data.AllCharacters();
        std::ranges::stable_sort(best, std::greater(), &CharacterDetails::m_MaxCharRating);
        std::erase_if(best, [](const auto& robot) { return robot->IsMaxedOut(); });
        best.resize(std::min<std::size_t>(3, best.size()));
        return best;
    }

    void OpenCases() {
        for (GachaType type : EnumValues<GachaType>())
            while (LootRoll roll = Items().ClaimGacha(Items().GetGacha(type))) {
                RewardAnalyser::DelayedClaimGacha({roll.item}, type, false, false, 1);
                QuestCallbackManager::Instance().m_OnUseItem(eItemCategory::GACHA, 1);
                QuestCallbackManager::Instance().m_OnGachaOpen({type});
                ++cases;
            }
    }

    static bool Suits(const LevelUpMaterial& material, const CharacterDetails& robot) {
        return material.m_color == robot.m_characterColors || material.m_color == eCharacterColors::TRANSPERENT;
    }
    // True if the robot has all parts for its next rank, and only the money is missing.
    bool SavesForRankOf(const CharacterDetails& robot) {
        int cost = robot.CurrentRank()->m_rankUpCost;
        return SquadUpgrade::HasParts(robot) && Purse().Cash() < cost;
    }
    bool Saves() {
        return std::ranges::any_of(Favourites(), [this](const auto& robot) { return SavesForRankOf(*robot); });
    }
    void Upgrade() {
        for (const auto& robot : Favourites()) {
            int cost = robot->CurrentRank()->m_rankUpCost;
            if (SavesForRankOf(*robot)) break;
            if (Purse().Cash() >= cost && SquadUpgrade::NextRank(*robot)) {
                Purse().AttemptDebit(eCurrency::Cash, cost, "RANK"), ++ranks;
                EconomyEvents::OnRobotUpgraded(*robot, {.isRank = true, .cost = cost});
            }
            for (const auto& unit : data.m_PlayerInventory->GetOwnedLevelUpMaterial()) {
                const LevelUpMaterial& material = *unit;
                bool same = material.m_color == robot->m_characterColors;
                if (robot->m_currentLevel == robot->CurrentRank()->MaxLevel()) break;
                if (!Suits(material, *robot)) continue;
                int price = GameVariables::Instance().GetCharacterUpgradeCost(material.m_tier, material.m_xp, same);
                if (!Purse().isValidAmount(eCurrency::Cash, price)) break;
                Purse().AttemptDebit(eCurrency::Cash, price, "LEVEL");
                int xp = material.GetXP(robot->m_characterColors);
                SquadUpgrade::NextLevels(*robot, xp);
                EconomyEvents::OnRobotUpgraded(*robot,
                                               {.materials = 1, .experience = xp, .cost = price, .first = &material});
                data.m_PlayerInventory->Use(unit->Unit());
            }
        }
        data.CalculateTopCharactersAverage();
    }

    bool Buy(const Ptr<StoreDataItem>& item) {
        bool done = false;
        if (item && Purse().isValidAmount(item->GetTotalCost(1)))
            StorePurchase::Attempt({item}, [&](const StorePurchase& purchase) { done = purchase.Bought(); });
        bought += done;
        return done;
    }
    // Buys the thing, or else counts it as something that the player wanted but couldn't get.
    bool Want(const ItemInfo& thing) {
        bool got = Buy(store->GetStoreDataItem(thing));
        wishes += !got;
        return got;
    }

    void TakeGift() {
        store->ForEachItem([&](const Ptr<StoreDataItem>& item) {
            if (item->GetItemCost().Type == eCurrency::Reward && item->GetItemValid())
                StorePurchase::Attempt({item}, [](const StorePurchase&) {});
        });
        SubscriptionShare::Collect(*store);
    }

    void BuyForRobots() {
        for (const auto& robot : Favourites()) {
            if (SavesForRankOf(*robot)) break;
            if (robot->m_currentLevel < robot->CurrentRank()->MaxLevel()) {
                if (!std::ranges::any_of(data.m_PlayerInventory->GetOwnedLevelUpMaterial(),
                                         [&](const auto& unit) { return Suits(*unit, *robot); }))
                    for (int tier : {4, 3, 2, 1})
                        if (Want({eItemCategory::CHAR_LEVELUP_MATERIAL, tier, 0})) break;
                continue;
            }
            for (const CharacterRankUp& need : robot->CurrentRank()->m_rankUpReq) {
                auto kind = need.MaterialFor(robot->m_characterColors);
                while (data.m_PlayerInventory->Count({eItemCategory::CHAR_RANKUP_MATERIAL, need.m_tier, kind}) <
                       need.m_quantity)
                    if (!Want({eItemCategory::CHAR_RANKUP_MATERIAL, Number(need.m_tier), Number(kind)})) break;
            }
        }
        Upgrade();
    }

    void BuyCases() {
        auto next = [this] {
            bool super = data.m_XpLevels->m_CurrentXpLevel >= 8 && withRobots % 4 == 3;
            return store->GetStoreDataItem(super ? "zelt2.gacha.premium_super" : "zelt2.gacha.premium");
        };
        while (Buy(next())) ++withRobots;
        for (auto item = store->GetStoreDataItem("zelt2.gacha.respect"); item && Buy(item);) {
        }
        for (const char* id : {"zelt2.star5_key.cash", "zelt2.gacha.premium.cash", "zelt2.gacha.overdrive.cash",
                               "zelt2.star5_keys_5.cash"})
            for (auto item = store->GetStoreDataItem(id);
                 item && !Saves() && Purse().Cash() > 2 * item->GetTotalCost(1).Amount;)
                if (!Buy(item)) break;
        OpenCases();
    }

    // Buys outfits that cost less than half of the remaining cash, unless a robot's next rank needs the money.
    void BuyOutfits() {
        if (Saves()) return;
        store->ForEachItem([this](const Ptr<StoreDataItem>& item) {
            bool isOutfit = item->m_ItemCategory == eItemCategory::CHAR_OUTFIT && item->GetItemValid();
            if (isOutfit && Purse().Cash() > 2 * item->GetTotalCost(1).Amount) Buy(item);
        });
    }
};
