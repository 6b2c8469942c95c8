#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "Test.h"
#include "core/Currency.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "engine/base/Random.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/OwnedItem.h"
#include "player/items/PlayerWallet.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "player/items/StashInventory.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"

namespace {

using Category = eItemCategory;

// The player's items, robots, loot cases and money, by kind.
using Holdings = std::map<std::string, std::int64_t>;

std::string KindOf(const Thing& thing) { return fmt::format("{} {} {}", NameOf(thing.category), thing.a, thing.b); }

std::vector<ItemInfo> AllKinds() {
    std::vector<ItemInfo> kinds;
    for (const auto& [thing, definition] : Warehouse::Instance().Things)
        kinds.emplace_back(thing.category, thing.a, thing.b);
    return kinds;
}

class Economy : public testing::Test {
protected:
    Economy() {
        GameClock::SetTest(1000000);
        Random::Game.Seed(7);
        Start();
    }
    ~Economy() override { GameClock::SetTest(0); }

    void Start() {
        player.reset();
        player.emplace();
        player->InitialiazeTeamSystem();
        player->m_wallet->Initialize();
    }
    void Restart() {
        std::string record = player->Pack(), robots = player->PackCharacters(), wallet = player->m_wallet->Pack(),
                    xp = player->m_XpLevels->Pack();
        Start();
        player->Load(record);
        player->LoadCharacters(robots);
        player->m_XpLevels->LoadData(xp);
        player->m_wallet->LoadData(wallet);
    }

    ItemInventory& Items() { return *player->m_PlayerInventory->m_ItemsInventory; }

    Holdings Held() {
        Holdings held;
        auto add = [&](const std::vector<ItemInfo>& items) {
            for (const ItemInfo& item : items) held[KindOf(item)] += item.Quantity;
        };
        ItemInventory& items = Items();
        for (const ItemFamily& family : ItemFamily::All()) add(items.Of(family.category));
        for (const StashItemInfo& entry : player->m_PlayerInventory->GetStashListInfo()) ++held[KindOf(entry.Info)];
        for (const auto& [key, owned] : player->m_ownedCharacters)
            held[KindOf({Category::CHARACTERS, Number(owned->m_CharacterName), Number(owned->m_RarityType)})] +=
                owned->Quantity();
        for (GachaType type : {GachaType::HOURLY, GachaType::DAILY, GachaType::PREMIUM})
            held[KindOf({Category::GACHA, Number(type)})] = items.GetGachaQuantity(type);
        held["gold"] = player->m_wallet->Gold();
        held["cash"] = player->m_wallet->Cash();
        std::erase_if(held, [](const auto& entry) { return entry.second == 0; });
        return held;
    }

    // Adds what this gift must give to the expected belongings.
    void Expect(Holdings& held, const ItemInfo& item, int quantity) {
        if (item.Item == Category::XP || item.Item == Category::GACHA_SHARDS) return;
        if (item.IsMoney()) {
            if (item.Subtype1 <= 1) held[item.Subtype1 == 0 ? "gold" : "cash"] += quantity;
            return;
        }
        std::int64_t& now = held[KindOf(item)];
        now += quantity;
        if (!item.IsRobot()) return;
        int copies = int(std::min<std::int64_t>(quantity, now - 1));
        const Reward* more = Warehouse::Instance().MyOverDriveRwdData->GetRewardForRarity(eRarity(item.Subtype2));
        for (const RewardItem& each : more->m_ItemList) {
            const RewardItem reward = GrownPrize(each);
            if (copies > 0) Expect(held, ItemInfo(reward), reward.m_quantity * copies);
        }
    }

    std::optional<PlayerData> player;
};

}  // namespace

TEST_F(Economy, EveryItemCanBeGivenStashedSoldAndSaved) {
    for (const ItemInfo& kind : AllKinds()) {
        SCOPED_TRACE(KindOf(kind));
        Start();
        Holdings empty = Held();
        const int many = 70;  // more than the player has room for
        RewardAnalyser::ProcessItem(kind, many);
        EXPECT_EQ(Held()[KindOf(kind)], many);
        std::size_t stashed = player->m_PlayerInventory->GetStashListInfo().size();
        EXPECT_GT(stashed, 0);
        Restart();
        EXPECT_EQ(Held()[KindOf(kind)], many);
        EXPECT_EQ(player->m_PlayerInventory->GetStashListInfo().size(), stashed);

        Currency paid = player->m_PlayerInventory->SellStashItems({0});
        EXPECT_GT(paid.Amount, 0);
        EXPECT_EQ(Held()["cash"], empty["cash"] + std::int64_t(paid.Amount));
        EXPECT_EQ(Held()[KindOf(kind)], many - 1);
        Items().Take(kind);
        player->m_PlayerInventory->ClaimStashItems({0});
        EXPECT_EQ(Held()[KindOf(kind)], many - 2);
        EXPECT_EQ(player->m_PlayerInventory->GetStashListInfo().size(), stashed - 2);
    }
}

TEST_F(Economy, TenThousandRandomStepsNeverLoseOrCreateItems) {
    const std::vector<ItemInfo> kinds = AllKinds();
    const GachaType cases[] = {GachaType::HOURLY, GachaType::DAILY, GachaType::PREMIUM};
    Random chance(23);
    Holdings held = Held();
    PlayerInventory* items = nullptr;
    for (int step = 0; step < 10000; ++step) {
        items = &*player->m_PlayerInventory;
        int stashed = int(items->GetStashListInfo().size()), position = chance.Range(0, std::max(1, stashed));
        const ItemInfo& kind = chance.Pick(kinds);
        GachaType type = cases[chance.Range(0, 3)];
        int amount = chance.Range(1, 6), what = chance.Range(0, 9);
        if (what == 0) {  // a gift
            RewardAnalyser::ProcessItem(kind, amount);
            Expect(held, kind, amount);
        } else if (what == 1) {  // a purchase, which may fail for lack of money
            auto currency = chance.Chance(0.5f) ? eCurrency::Gold : eCurrency::Cash;
            int price = chance.Range(1, 4000);
            bool paid = player->m_wallet->AttemptDebit(currency, price, "TEST");
            EXPECT_EQ(paid, held[currency == eCurrency::Gold ? "gold" : "cash"] >= price);
            if (paid) {
                held[currency == eCurrency::Gold ? "gold" : "cash"] -= price;
                RewardAnalyser::ProcessItem(kind, 1);
                Expect(held, kind, 1);
            }
        } else if (what == 2) {
            RewardAnalyser::ProcessItem({Category::GACHA, Number(type)}, 1);
            Expect(held, {Category::GACHA, Number(type)}, 1);
        } else if (what <= 4) {  // a loot case; the game may be restarted before its content is handed over
            if (LootRoll roll = Items().ClaimGacha(Items().GetGacha(type))) {
                --held[KindOf({Category::GACHA, Number(type)})];
                Expect(held, ItemInfo(*roll.item), roll.item->m_quantity);
                if (chance.Chance(0.3f)) {
                    Restart();
                    RewardAnalyser::HandOverLeftLoot();
                } else {
                    RewardAnalyser::DelayedClaimGacha({roll.item}, type, false, false, 1);
                }
            }
        } else if (what == 5) {  // the player uses an item
            std::int64_t inStash = std::ranges::count_if(items->GetStashListInfo(), [&](const StashItemInfo& entry) {
                return KindOf(entry.Info) == KindOf(kind);
            });
            if (held[KindOf(kind)] > inStash) --held[KindOf(kind)];
            Items().Take(kind);
        } else if (what == 6 && stashed > 0) {
            std::string sold = KindOf(items->GetStashListInfo()[std::size_t(position)].Info);
            held["cash"] += std::int64_t(items->SellStashItems({position, position, -1, 99999}).Amount);
            --held[sold];
        } else if (what == 7) {
            items->ClaimStashItems({position, position + 1, 99999});
        } else if (chance.Chance(0.2f)) {
            Restart();
        }
        std::erase_if(held, [](const auto& entry) { return entry.second == 0; });
        ASSERT_EQ(Held(), held) << "step " << step << ", " << what << " " << KindOf(kind);
    }
}

TEST_F(Economy, ARerollTakesBackEverythingExceptSkillChipsAndOutfits) {
    using enum eItemCategory;
    const std::set kept{SKILL_MATERIAL_STYLE, SKILL_MATERIAL_SMASH, SKILL_MATERIAL_STEAL, CHAR_OUTFIT};
    for (const ItemInfo& kind : AllKinds()) {
        RewardAnalyser::ProcessItem(kind, 1);
        RewardAnalyser::RerollItem(kind, 1);
        EXPECT_EQ(Held()[KindOf(kind)], kept.contains(kind.Item) ? 1 : 0) << KindOf(kind);
    }
}

TEST_F(Economy, ARerollTakesBackOnlyTheMoneyForWhichThePlayerHadRoom) {
    PlayerWallet& wallet = *player->m_wallet;
    const ItemInfo gold(Category::CURRENCY, Number(eCurrency::Gold), -1);
    const std::int64_t limit = wallet.GetCurrencyLimit(eCurrency::Gold);
    for (int room : {0, 3, 10, 1000}) {
        wallet.m_Currencies[eCurrency::Gold] = limit - room;
        RewardAnalyser::ProcessItem(gold, 10);
        RewardAnalyser::RerollItem(gold, 10);
        EXPECT_EQ(wallet.Gold(), limit - room);
    }
}

TEST_F(Economy, ARerolledRobotAlsoTakesBackTheRewardsForItsCopies) {
    const ItemInfo robot(Category::CHARACTERS, Number(eCharacterNames::Tavro), Number(eRarity::STAR_2));
    RewardAnalyser::ProcessItem(robot, 1);
    const Holdings before = Held();
    RewardAnalyser::ClearQueues();
    RewardAnalyser::ProcessItem(robot, 1);
    RewardAnalyser::RerollItem(robot, 1);
    EXPECT_EQ(Held(), before);
    EXPECT_FALSE(RewardAnalyser::DisplayOverdriveRewards({})) << "the player was told about rewards that are gone";
}

// The game saves which rewards the player hasn't seen yet. If it missed a change, the player would not be told about a
// gift after a restart, or would be told about one that is gone.
TEST_F(Economy, EveryChangeOfUnshownRewardsIsSaved) {
    struct Saves : SaveChanges {
        Saves() { std::swap(saves_, before); }
        ~Saves() { std::swap(saves_, before); }
        void SetDirty(int dirty, bool, bool) override { changed |= dirty; }
        int changed = 0;
        SaveChanges* before = this;
    } saves;
    const std::vector<RewardItem> gift{{eCurrency::Gold, 5}}, boxes{{Category::REWARD_BOX, 1, -1, 1}};
    const auto robot = eCharacterNames::Tavro;
    const std::function<void()> changes[] = {
        [&] { RewardAnalyser::CacheRewards(eGameMode::MAX, "Map", "", gift); },
        [&] { RewardAnalyser::CachePromise("Season", "", gift); },
        [&] { RewardAnalyser::CacheBoxes("Boxes", gift, boxes); },
        [&] { RewardAnalyser::CacheOverdrive(robot, eRarity::STAR_2, 2); },
        [&] { RewardAnalyser::TakeBackOverdrive(robot, eRarity::STAR_2, 1); },
    };
    for (const auto& change : changes) {
        saves.changed = 0;
        change();
        EXPECT_TRUE(saves.changed & SaveChanges::XP_LEVEL) << &change - changes;
    }
    RewardAnalyser::ClearQueues();
}

TEST_F(Economy, ALootCaseWithAPityTimerGivesAtMostTenWeakRobotsInARow) {
    for (const Ptr<Gacha>& gacha : Warehouse::Instance().MyGachaWarehouse->m_GachaCollectionList) {
        if (!gacha->PityTimer) continue;
        SCOPED_TRACE(NameOf(gacha->m_eGachaCollectionType));
        int weak = 0, worst = 0, strong = 0;
        for (int i = 0; i < 20000; ++i) {
            Items().AddGacha(gacha->m_eGachaCollectionType, 1);
            LootRoll roll = Items().ClaimGacha(Items().GetGacha(gacha->m_eGachaCollectionType));
            ASSERT_TRUE(roll);
            if (!roll.item->IsRobot()) continue;
            bool isWeak = eRarity(roll.item->m_subType2) < eRarity::STAR_3;
            weak = isWeak ? weak + 1 : 0;
            strong += !isWeak;
            worst = std::max(worst, weak);
        }
        EXPECT_LE(worst, 10);
        EXPECT_GT(strong, 0);
    }
}
