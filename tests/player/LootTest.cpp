#include <map>
#include <set>

#include "Test.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Random.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/RewardTables.h"
#include "player/items/ShardCompletionManager.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"

namespace {

const GachaWarehouse& Cases() { return *Warehouse::Instance().MyGachaWarehouse; }

// Each option of a loot case must be drawn as often as stated, within five standard deviations.
TEST(Loot, DrawsAgreeWithTheStatedChances) {
    Random::Game.Seed(11);
    ItemInventory items;
    const int draws = std::getenv("TEST_LONG") ? 1000000 : 20000;
    for (const Ptr<Gacha>& gacha : Cases().m_GachaCollectionList) {
        std::unordered_map<const GachaItem*, int> drawn;
        for (int i = 0; i < draws; ++i) {
            LootRoll roll = items.ProcessGacha(*gacha, -1, {});
            ASSERT_TRUE(roll) << gacha->m_ItemKey;
            ++drawn[roll.item.Get()];
        }
        for (const GachaItemOption& option : gacha->m_GachaOption) {
            int count = 0;
            for (const Ptr<GachaItem>& item : option.Items()) count += drawn[item.Get()];
            double share = option.m_probablity / 100.0, deviation = std::sqrt(draws * share * (1 - share));
            EXPECT_NEAR(count, draws * share, 5 * deviation + 1) << gacha->m_ItemKey << " " << option.m_probablity;
        }
    }
}

TEST(Loot, EveryShardCaseOnTheLootScreenCanBeFilled) {
    // Loot cases that the player can get; this one comes from the events called Grand Night.
    std::set<int> given = {Number(GachaType::PPV_MAIN)};
    for (eGameMode mode :
         {eGameMode::STORY_MODE, eGameMode::PVE_EVENT, eGameMode::PVP_EVENT, eGameMode::ALLIANCE_EVENT})
        given.insert(Number(Gacha::GetGachaType(mode)));
    const auto shown = ItemInventory().GetGachaList(eGachaTabType::SHARDS);
    std::set<int> begun;  // shard cases that rewards of lower levels have begun to fill
    for (auto& band : Warehouse::Instance().MyStoryModeRewardData->m_RewardList) {
        std::set<int> here;
        for (auto& difficulty : band.m_difficulty)
            for (auto& option : difficulty.Of(eRewardTypes::EPISODE_REWARD).m_rewardItemOptionList)
                if (option.m_rewardItem.m_ItemCategory == eItemCategory::GACHA_SHARDS)
                    here.insert(option.m_rewardItem.m_subType1);
        for (const Ptr<Gacha>& gacha : shown) {
            int type = Number(gacha->m_eGachaCollectionType);
            EXPECT_TRUE(here.contains(type) || !begun.contains(type))
                << gacha->m_ItemKey << " can't be completed from level " << band.m_startXPLevel;
        }
        begun.merge(here);
    }
    given.merge(begun);
    for (const Ptr<Gacha>& gacha : shown)
        EXPECT_TRUE(given.contains(Number(gacha->m_eGachaCollectionType))) << gacha->m_ItemKey;
}

TEST(Loot, ALootCaseIsUsedUpOnlyIfItGivesSomething) {
    ItemInventory items;
    items.AddGacha(GachaType::PREMIUM, 1);
    EXPECT_TRUE(items.ClaimGacha(items.GetGacha(GachaType::PREMIUM)));
    EXPECT_FALSE(items.GetGacha(GachaType::PREMIUM));

    // The drawn item is saved until it is handed over.
    ItemInventory next;
    next.LoadData(items.Pack());
    EXPECT_NE(next.Pack().find("~1_"), std::string::npos);

    Gacha broken;
    broken.m_eGachaCollectionType = GachaType::PREMIUM;
    auto held = Make<OwnedGacha>(GachaType::PREMIUM);
    held->m_GachaRef = Make<Gacha>(broken);
    held->SetQuantity(1);
    ExpectError("BAD ITEM OPTION");
    EXPECT_FALSE(items.ClaimGacha(held));
    EXPECT_EQ(held->Quantity(), 1);
}

TEST(Loot, ShardsAndCaseKeysBecomeLootCases) {
    ItemInventory items;
    items.AddGachaShards(GachaType::STORY_SHARDS, 2500);
    items.AddGacha(GachaType::STORY_SHARDS, 2);
    auto held = items.GetGacha(GachaType::STORY_SHARDS);
    EXPECT_EQ(held->Quantity(), 4);
    EXPECT_EQ(held->Shards(), 500);
    EXPECT_TRUE(items.ClaimGacha(held));
    EXPECT_EQ(held->TotalShards(), 3500);
    items.AddGachaShards(GachaType::PREMIUM, 100);
    EXPECT_FALSE(items.GetGacha(GachaType::PREMIUM)) << "this case isn't made of shards";

    auto keyCase = Cases().GetGachaReference(GachaType::STAR5_SHARED);
    items.AddGachaSharedKeys(eGachaSharedKeysType::STAR5_S_KEYS, 25);
    EXPECT_EQ(items.CalculateQtySharedKeysTypeGacha(*keyCase), 2);
    EXPECT_TRUE(items.GetGachaQuantityDisplay(GachaType::STAR5_SHARED))
        << "the case is shown when the player has keys for it";
    for (int i = 0; i < 3; ++i) EXPECT_EQ(bool(items.ClaimGacha(items.GetGacha(GachaType::STAR5_SHARED))), i < 2);
    EXPECT_EQ(items.GetGachaSharedKeysCount(eGachaSharedKeysType::STAR5_S_KEYS), 5);

    ItemInventory older;  // a save that is older than this loot case
    older.LoadData("~~~~~~~~~~~~~~~~~~~~0_0|12~");
    EXPECT_TRUE(older.ClaimGacha(older.GetGacha(GachaType::STAR5_SHARED)));
}

TEST(Loot, AfterACopyACaseOfStrongRobotsHoldsANewOne) {
    PlayerData player;
    ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    const Gacha& keyCase = *Cases().GetGachaReference(GachaType::STAR5_SHARED);
    const std::vector<ItemInfo> robots = keyCase.GetGachaInfo();
    constexpr std::size_t Missing = 4;
    for (std::size_t i = Missing; i < robots.size(); ++i)
        player.AddedCharactersToOwnedList(eCharacterNames(robots[i].Subtype1), eRarity::STAR_5, 1);
    // Opens several cases before their robots are handed over, as the player can.
    items.AddGachaSharedKeys(eGachaSharedKeysType::STAR5_S_KEYS, int(2 * Missing) * keyCase.ShardLimit());
    std::set<int> found;
    bool wasCopy = false;
    for (std::size_t i = 0; i < 2 * Missing; ++i) {
        const bool isCertain = items.IsNewRobotCertain(keyCase);
        EXPECT_EQ(isCertain, wasCopy && found.size() < Missing);
        const int drawn = items.ClaimGacha(items.GetGacha(GachaType::STAR5_SHARED)).item->m_subType1;
        const bool isNew =
            std::ranges::count(robots.begin(), robots.begin() + Missing, drawn, &ItemInfo::Subtype1) > 0 &&
            found.insert(drawn).second;
        EXPECT_TRUE(isNew || !isCertain);
        wasCopy = !isNew;
    }
    EXPECT_EQ(found.size(), Missing);
}

TEST(Loot, ALootCaseIsReadyFromItsOpeningTime) {
    ItemInventory items;
    items.AddGacha(GachaType::PREMIUM, 1);
    auto held = items.GetGacha(GachaType::PREMIUM);
    held->m_GachaRef = Make<Gacha>(*held->m_GachaRef);
    for (auto [opens, ready] : {std::pair(0L, 1), {-1L, 0}, {1L, 1}, {1L << 40, 0}}) {
        held->m_GachaRef->m_OpenEpocTime = opens;
        EXPECT_EQ(items.GetAllGachaClaimStateQuantity(eGachaTabType::ALL), ready) << opens;
        EXPECT_EQ(items.GetGachaClaimList(eGachaTabType::ALL, false).size(), ready) << opens;
        EXPECT_EQ(items.GetOwnedGacha(5, eGachaTabType::ALL, false).size(), ready) << opens;
    }
}

TEST(Loot, AShardCaseIsCompletedBeforeItIsPhasedOut) {
    PlayerData player;
    ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    ShardCompletionManager& completion = *player.m_shardCompletionManager;
    items.AddGachaShards(GachaType::VERSUS_SHARDS, 1300);
    completion.LoadData("4_0%&"), items.CompleteShards(completion);
    EXPECT_EQ(items.GetGachaShards(GachaType::VERSUS_SHARDS), 1300)
        << "cases are only phased out if the developers switch it on";

    completion.m_MaxShardCompletionCount = 1;
    completion.LoadData("4_0%&"), items.CompleteShards(completion);
    EXPECT_EQ(items.GetGachaShards(GachaType::VERSUS_SHARDS), 2000);
    items.AddGachaShards(GachaType::VERSUS_SHARDS, 300);
    EXPECT_EQ(items.GetGachaShards(GachaType::VERSUS_SHARDS), 2000);
    EXPECT_EQ(completion.Pack(), "4_1%&");
}

TEST(Loot, ARerollGivesAnotherItemThatIsWorthAtLeastAsMuch) {
    Random::Game.Seed(3);
    ItemInventory items;
    const Gacha& gacha = *Cases().GetGachaReference(GachaType::PREMIUM);
    for (int i = 0; i < 500; ++i) {
        LootRoll first = items.ProcessGacha(gacha, -1, {}), second = items.RerollGacha(gacha, first);
        ASSERT_GE(second.value, first.value);
        ASSERT_NE(second.item, first.item);
    }
}

// Featured items are listed twice: in a group of their own, and among the others.
TEST(Loot, TheListedChancesOfALootCaseAddUpToAHundredPercent) {
    for (bool isFeatured : {true, false})
        for (const Ptr<Gacha>& gacha : Cases().m_GachaCollectionList) {
            EXPECT_FALSE(gacha->GetGachaInfo().empty()) << gacha->m_ItemKey;
            float featured = 0, percent = 0, own = 0;
            for (const GachaItemOption& option : gacha->m_GachaOption) {
                own += option.IsPool() ? 0 : float(option.m_probablity);
                for (const Ptr<GachaItem>& item : option.m_GachaItem) item->m_featured = isFeatured;
            }
            for (const GachaItemInfoGroup& group : gacha->GetGachaProbabilityInfo()) {
                EXPECT_FALSE(group.Info.empty());
                for (const GachaItemInfo& line : group.Info) (group.Featured ? featured : percent) += line.Probability;
            }
            EXPECT_NEAR(percent, 100, 0.01) << gacha->m_ItemKey;
            EXPECT_NEAR(featured, isFeatured ? own : 0, 0.01) << gacha->m_ItemKey;
        }
    Gacha hidden = *Cases().GetGachaReference(GachaType::PREMIUM);
    hidden.HideItems = true;
    EXPECT_EQ(hidden.GetGachaInfo().size(), 6u);
}

// The premium case draws robots of four stars from two lists.
TEST(Loot, TheListedChancesCountRobotsAndCoresByStars) {
    PlayerData player;
    player.m_XpLevels->m_CurrentXpLevel = 40;
    std::map<eRarity, int> percent;
    for (const GachaItemInfoGroup& group : Cases().GetGachaReference(GachaType::PREMIUM)->GetGachaProbabilityInfo()) {
        EXPECT_GE(group.Subtype2Shared(), 0) << "robots of different stars in one group";
        percent[eRarity(group.Subtype2Shared())] += group.Probability;
    }
    EXPECT_EQ(percent, (std::map<eRarity, int>{{eRarity::STAR_3, 84}, {eRarity::STAR_4, 16}}));
    std::vector<int> cores;
    for (const GachaItemInfoGroup& group : Cases().GetGachaReference(GachaType::OVERDRIVE)->GetGachaProbabilityInfo())
        if (group.Item == eItemCategory::OVERDRIVE_MATERIAL) cores.push_back(group.Probability);
    EXPECT_EQ(cores, (std::vector{76, 4}));
}

TEST(Loot, CasesOfOneClassHaveNoWeakRobotsForStrongPlayers) {
    PlayerData player;
    for (const auto& [level, least] : {std::pair(24, eRarity::STAR_2), std::pair(25, eRarity::STAR_3)}) {
        player.m_XpLevels->m_CurrentXpLevel = level;
        for (int type = Number(GachaType::CLASS_ZADUZOD); type <= Number(GachaType::CLASS_UNDERGROUND); ++type) {
            int weakest = Number(eRarity::MAX);
            for (const ItemInfo& robot : Cases().GetGachaReference(GachaType(type))->GetGachaInfo())
                weakest = std::min(weakest, robot.Subtype2);
            EXPECT_EQ(weakest, Number(least)) << "case " << type << " at level " << level;
        }
    }
}

}  // namespace
