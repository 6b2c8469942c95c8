#include <limits>
#include <set>

#include "Test.h"
#include "config/GameVariables.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "core/SaveChanges.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/EnhancementData.h"
#include "online/backend/QV_SignedIn.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/BeltBonus.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "player/items/RwdData.h"
#include "player/items/SeasonPass.h"
#include "player/items/StashInventory.h"
#include "player/items/TimedItems.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "progression/quests/TaskDefinition.h"
#include "robots/CharMasterCollection.h"

namespace {

using I = eItemCategory;

const Warehouse& Shipped() { return Warehouse::Instance(); }

// Whether one of the game's catalogues contains the item.
bool IsInCatalogue(const ItemInfo& item) {
    const Warehouse& w = Shipped();
    switch (item.Item) {
        case eItemCategory::CHARACTERS:
            return CharMasterCollection::Instance().GetCharacterValid(eCharacterNames(item.Subtype1),
                                                                      eRarity(item.Subtype2));
        case eItemCategory::CURRENCY:
            return item.Value > 0 && IsDefined(eCurrency(item.Subtype1));
        case eItemCategory::XP:
            return item.Value > 0;
        case eItemCategory::GACHA_REROLL:
            return true;  // there is only one kind of reroll
        case eItemCategory::GACHA:
        case eItemCategory::GACHA_SHARDS:
            return bool(w.MyGachaWarehouse->GetGachaReference(GachaType(item.Subtype1)));
        case eItemCategory::GACHA_SHARED_KEYS:
            return w.MyGachaWarehouse->GetGachaSharedKeysReference(eGachaSharedKeysType(item.Subtype1)) != nullptr;
        default:
            return bool(ItemFamily::Find(item));
    }
}

TEST(Items, AllRewardsExistAndTheirChancesAddUp) {
    const GachaWarehouse& loot = *Shipped().MyGachaWarehouse;
    EXPECT_GE(loot.m_GachaCollectionList.size(), 25u);
    for (const GachaPool& pool : loot.m_GachaPoolCollectionList)
        for (const Ptr<GachaItem>& item : pool.m_GachaItem)
            EXPECT_TRUE(IsInCatalogue(ItemInfo(*item))) << ItemInfo(*item).ToString();
    for (const Ptr<Gacha>& gacha : loot.m_GachaCollectionList) {
        int sum = 0;
        for (const GachaItemOption& option : gacha->m_GachaOption) {
            sum += option.m_probablity;
            EXPECT_FALSE(option.Items().empty()) << gacha->m_ItemKey;
            for (const Ptr<GachaItem>& item : option.Items())
                EXPECT_TRUE(IsInCatalogue(ItemInfo(*item))) << gacha->m_ItemKey;
        }
        EXPECT_EQ(sum, 100) << gacha->m_ItemKey;
    }
    auto checkList = [](const RewardList& list, const char* where) {
        for (const RewardItemOption& option : list.m_rewardItemOptionList)
            EXPECT_TRUE(IsInCatalogue(ItemInfo(option.GetRewardItem()))) << where;
    };
    for (const auto& band : Shipped().MyStoryModeRewardData->m_RewardList)
        for (const auto& difficulty : band.m_difficulty)
            for (eRewardTypes type : {eRewardTypes::FIGHT_REWARD, eRewardTypes::QUEST_NODE_REWARD,
                                      eRewardTypes::EPISODE_REWARD, eRewardTypes::BELT_BONUS_REWARD}) {
                EXPECT_FALSE(difficulty.Of(type).m_rewardItemOptionList.empty());
                checkList(difficulty.Of(type), "story");
            }
    for (int level : {2, 8, 15, 30, 79}) {
        auto rewards = Shipped().My_XpLevelUp_RewardData->GetXpLevelUpRewards(level, 3);
        EXPECT_EQ(rewards.size(), 3u) << level;
        for (const RewardItem& item : rewards) EXPECT_TRUE(IsInCatalogue(ItemInfo(item)));
    }
    for (int tier = 1; tier <= 8; ++tier)
        EXPECT_EQ(Shipped().MyRewardBoxData->GetRewardOfTier(eRewardBoxTier(tier), 4).size(), 4u);
}

TEST(Items, EverySeasonGoalIsCountedAndItsRewardsExist) {
    const Json calendar = *Json::Parse(*Files::Read(Files::ContentFolder() + "/localservice/events.json"));
    std::vector<Json> lists;
    for (const Json& plan : calendar["events"].Items()) {
        if (plan["name"].Text() != "Season Goals") continue;
        lists.push_back(plan["config"][0]["config_data"][0]["missionData"]);
        for (const Json& turn : plan["turns"].Items())
            if (const Json& goals = turn["custom"]["missionData"]) lists.push_back(goals);
    }
    EXPECT_GE(lists.size(), 4u);
    for (const Json& list : lists) {
        int days = 0;
        for (const Json& line : list.Items()) {
            if (line.Text().find('|') == std::string::npos) continue;  // a heading, not a goal
            ++days;
            const TaskDefinition goal(engine::Replace(line.Text(), "<T>", ""), eQuestType::SEASON_PASS_QUEST);
            EXPECT_TRUE(goal.IsCounted() && goal.Target() > 0) << line.Text();
            for (const Reward* reward : {&goal.m_BasicRwds, &goal.m_BonusRwds}) {
                EXPECT_FALSE(reward->m_ItemList.empty()) << line.Text();
                for (const RewardItem& item : reward->m_ItemList)
                    EXPECT_TRUE(IsInCatalogue(ItemInfo(item))) << line.Text();
            }
        }
        EXPECT_EQ(days, 28);
    }
}

// What a prize is worth in cash.
static int WorthOf(const RewardItem& item) {
    if (item.IsMoney()) return item.m_quantity * (item.IsMoney(eCurrency::Gold) ? 200 : 1);
    if (item.m_ItemCategory == I::GACHA)
        return item.m_quantity * (GachaType(item.m_subType1) == GachaType::PREMIUM_SUPER ? 50000 : 16000);
    if (item.m_ItemCategory == I::GACHA_SHARED_KEYS) return item.m_quantity * 30000;
    auto definition = ItemFamily::Find({item.m_ItemCategory, item.m_subType1, item.m_subType2});
    return definition ? item.m_quantity * definition->m_SellingCost : 0;
}

TEST(Items, PrizesOfAllKindsGrowWithThePlayersLevel) {
    PlayerData player;
    const RewardItem prizes[]{{eCurrency::Cash, 500},
                              {I::CHAR_LEVELUP_MATERIAL, Number(eTierType::TIER_2), 0, 5},
                              {I::CHAR_RANKUP_MATERIAL, Number(eTierType::TIER_1), 0, 10},
                              {I::CHAR_RANKUP_MATERIAL, Number(eTierType::TIER_4), 4, 2},
                              {I::HEAL_REVIVE_KIT, Number(eHealKitType::REVIVE_KIT), 0, 9}};
    for (const RewardItem& prize : prizes)
        for (int level : {1, 2, 19, 39, 65, 119}) {
            player.m_XpLevels->m_CurrentXpLevel = level;
            const RewardItem grown = GrownPrize(prize);
            const double growth = double(WorthOf(grown)) / WorthOf(prize), wanted = 1 + (std::min(level, 44) - 1) / 5.0;
            EXPECT_TRUE(growth <= wanted && growth >= 0.8 * wanted) << grown.Pack() << " at level " << level;
        }
    player.m_XpLevels->m_CurrentXpLevel = 19;
    EXPECT_EQ(GrownPrize({I::CHAR_RANKUP_MATERIAL, Number(eTierType::TIER_1), 0, 4}).m_subType2,
              Number(eRankUpMaterialTypes::ADVANCED))
        << "ranks need advanced gear of tier 2";
}

TEST(Items, PrizesThatThePlayerHasNoUseForBecomeCash) {
    PlayerData player;
    player.m_XpLevels->m_CurrentXpLevel = 60;
    player.m_PlayerInventory->m_ItemsInventory->AddBadge(eBadgeType::Badge_02);
    player.m_PlayerInventory->Add({I::CHAR_OUTFIT, 1});
    const RewardItem cash{eCurrency::Cash, 3600};  // what the player earns in a minute at this level
    const std::pair<RewardItem, bool> prizes[]{{{I::BADGE, Number(eBadgeType::Badge_02), -1, 1}, false},
                                               {{I::BADGE, Number(eBadgeType::Badge_03), -1, 1}, true},
                                               {{I::CHAR_OUTFIT, 1, -1, 1}, false},
                                               {{I::CHAR_OUTFIT, 2, -1, 1}, true}};
    for (const auto& [item, isUseful] : prizes) {
        std::vector<RewardItem> prize{{eCurrency::Gold, 500}, item};
        AddCashFor(prize, 1);
        ASSERT_EQ(prize.size(), 2u) << item.Pack();
        EXPECT_EQ(prize[1].Pack(), isUseful ? item.Pack() : cash.Pack());
    }
}

TEST(Items, PrizesForWeakRobotsAreReplacedByThoseThatThePlayersSquadCanUse) {
    PlayerData player;
    ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    auto check = [](int from, int to) {
        const int cases = Number(GachaType::STAR1_SHARDS);
        auto prizes = [=](int stars) -> std::vector<RewardItem> {
            return {{eCharacterNames::Zada, eRarity(stars)},
                    {I::OVERDRIVE_MATERIAL, stars, 0, 2},
                    {I::GACHA, cases + stars, -1, 1},
                    {I::GACHA_SHARDS, cases + stars, -1, 250}};
        };
        std::vector<RewardItem> drops = prizes(from);
        ReplaceSpareDrops(drops);
        for (std::size_t i = 0; i < drops.size(); ++i) {
            EXPECT_EQ(drops[i].Pack(), prizes(to)[i].Pack());
            EXPECT_EQ(GrownPrize(prizes(from)[i]).Pack(), prizes(to)[i].Pack());
        }
    };
    const int two = Number(eRarity::STAR_2), three = Number(eRarity::STAR_3), four = Number(eRarity::STAR_4);
    player.m_XpLevels->m_CurrentXpLevel = 14;
    check(two, two);
    player.m_XpLevels->m_CurrentXpLevel = 60;
    check(two, three), check(three, three);
    const auto strong = Shipped().MyGachaWarehouse->GetGachaReference(GachaType::STAR5_SHARDS)->GetGachaInfo();
    for (int i = 0; i < 3; ++i)
        player.AddedCharactersToOwnedList(eCharacterNames(strong[std::size_t(i)].Subtype1), eRarity::STAR_5, 1);
    check(two, four), check(three, four), check(four, four);

    items.AddGachaShards(GachaType::STAR2_SHARDS, 1300);
    const RewardItem last = GrownPrize({I::GACHA_SHARDS, Number(GachaType::STAR2_SHARDS), -1, 50});
    EXPECT_EQ(last.m_subType1, Number(GachaType::STAR2_SHARDS));
    EXPECT_EQ(last.m_quantity, 700) << "a case that is half full can still be filled";
}

TEST(Items, GearThatThePlayerHasEnoughOfIsReplacedByShardsInPrizes) {
    PlayerData player;
    ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    const RewardItem full{I::CHAR_RANKUP_MATERIAL, Number(eTierType::TIER_4), 1, 6},
        other{I::CHAR_RANKUP_MATERIAL, Number(eTierType::TIER_4), 2, 6}, gold{eCurrency::Gold, 50};
    items.Add({full.m_ItemCategory, full.m_subType1, full.m_subType2}, 16);  // there is room for 30
    items.Add({other.m_ItemCategory, other.m_subType1, other.m_subType2}, 15);
    auto check = [&](auto replace, int cash) {
        std::vector<RewardItem> prize{gold, full, other, full};
        replace(prize);
        const RewardItem shards{I::GACHA_SHARDS, Number(GachaType::STAR4_SHARDS), -1, cash / 30};
        ASSERT_EQ(prize.size(), 3u);
        EXPECT_EQ(prize[0].Pack() + prize[1].Pack() + prize[2].Pack(), gold.Pack() + shards.Pack() + other.Pack());
    };
    const int soldFor = 2 * 6 * 800;
    check(&ReplaceSpareDrops, soldFor);
    check([](auto& prize) { AddCashFor(prize, 1); }, int(WorthToPlayer(full)) * 2);
    EXPECT_GT(WorthToPlayer(full) * 2, soldFor);

    for (const ItemInfo& robot : Shipped().MyGachaWarehouse->GetGachaReference(GachaType::STAR4_SHARDS)->GetGachaInfo())
        player.AddedCharactersToOwnedList(eCharacterNames(robot.Subtype1), eRarity::STAR_4, 1);
    std::vector<RewardItem> prize{full, full};
    ReplaceSpareDrops(prize);
    ASSERT_EQ(prize.size(), 1u);
    EXPECT_EQ(prize[0].Pack(),
              RewardItem(I::GACHA_SHARDS, Number(GachaType::STAR5_SHARDS), -1, 2 * (soldFor / 2 / 30 / 3)).Pack())
        << "the player has all robots of the 4-Star Case";
}

TEST(Items, ThePrizeForABetterRankInAnEventIsNeverWorthLess) {
    PlayerData player;
    const Json calendar = *Json::Parse(*Files::Read(Files::ContentFolder() + "/localservice/events.json"));
    for (int level : {1, 5, 10, 19, 30, 39, 50, 65, 90, 119}) {
        player.m_XpLevels->m_CurrentXpLevel = level;
        for (const Json& event : calendar["events"].Items())
            for (const Json& part : event["config"].Items())
                for (const Json& table : part["config_data"].Items()) {
                    int before = std::numeric_limits<int>::max();
                    for (const Json& place : table["rankRewards"].Items()) {
                        int worth = 0;
                        for (const RewardItem& item : RwdData(place).rewards) worth += WorthOf(item);
                        EXPECT_LE(worth, before)
                            << event["name"].Text() << " " << place["cond"].Text() << ", " << level;
                        before = worth;
                    }
                }
    }
}

TEST(Items, RandomRewardsOfFightsAreInTheCatalogue) {
    const RewardPoolCollection& pools = *Shipped().MyRewardPools;
    EXPECT_TRUE(pools.ValidateReward());
    for (const RewardPool& pool : pools.m_RewardPoolCollectionList)
        for (const RewardItem& item : pool.m_RewardItem) EXPECT_TRUE(IsInCatalogue(ItemInfo(item))) << item.Pack();
    // Each pool of rewards has something even for a player at level 1.
    for (const RewardPoolItem& pool : pools.m_rewardPoolItemList)
        EXPECT_TRUE(IsInCatalogue(ItemInfo(pools.GetRewardItem(pool.m_eRewardPoolType))))
            << NameOf(pool.m_eRewardPoolType);
    for (const RewardItem& item : RewardGenerator::GetReward(500).m_ItemList)
        EXPECT_TRUE(IsInCatalogue(ItemInfo(item)) && item.m_quantity > 0) << item.Pack();
}

// Loot cases name their items by number. So a wrong number would go unnoticed, and the player could never get that
// robot or boost.
TEST(Items, ThePlayerCanGetEveryRobotAndBoost) {
    std::set<std::pair<eItemCategory, int>> given;
    for (const GachaPool& pool : Shipped().MyGachaWarehouse->m_GachaPoolCollectionList)
        for (const Ptr<GachaItem>& item : pool.m_GachaItem) given.insert({item->m_ItemCategory, item->m_subType1});
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection)
        EXPECT_TRUE(robot->m_disableCharacter || robot->m_eNames == eCharacterNames::Platzhalter ||
                    given.contains({eItemCategory::CHARACTERS, Number(robot->m_eNames)}))
            << robot->GetCharacterKey() << " has the number " << Number(robot->m_eNames);
    // The boost for fights with rounds needs no place in the store or in a loot case, because it is sold between the
    // rounds.
    for (const auto& boost : Warehouse::All<BoostBase>())
        EXPECT_TRUE(boost->m_eBoostID == eBoostID::ATK_BOOST_ROUND_BASED_FIGHT_1 || !boost->m_StoreGroup.empty() ||
                    given.contains({eItemCategory::BOOSTS, Number(boost->m_eBoostID)}))
            << NameOf(boost->m_eBoostID) << " has the number " << Number(boost->m_eBoostID);
}

// A robot can use the cores for all robots and those for its class. The placeholder for unknown robots has no class.
TEST(Items, EachCoreForARobotIsListedOnce) {
    const CharMasterCollection& robots = CharMasterCollection::Instance();
    for (auto [name, kinds] : {std::pair(eCharacterNames::Zada, 2u), std::pair(eCharacterNames::Platzhalter, 1u)}) {
        Ptr<CharacterDetails> robot = robots.GetCharacter(name, eRarity::STAR_3, true);
        const std::vector<Thing> cores = ItemInventory::CoresFor(*robot);
        EXPECT_EQ(cores.size(), kinds);
        ItemInventory held;
        for (const Thing& core : cores) held.Add(core);
        EXPECT_EQ(held.GetValidCharacterItems(robot), int(kinds));
    }
}

TEST(Items, CoresAreNotUsedOnARobotWithFullOverdrive) {
    const CHAR_DATA& most = GameVariables::Instance().CharData;
    auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames::Zada, eRarity::STAR_3, true);
    // One copy less than full overdrive needs, because the robot itself is the first.
    COwnedCharacter owned(robot, most.MAX_OVERDRIVE_COUNT);
    owned.UpdateOverDrive();
    const auto core = ItemFamily::Find(ItemInventory::CoresFor(*robot)[0]).As<OverDriveMaterial>();
    for (int use = 0; use < 2; ++use) owned.ApplyOverDriveMatOnOwnedChar(core);
    EXPECT_EQ(robot->m_OverDriveLevel, most.MAX_OVERDRIVE_COUNT);
    EXPECT_EQ(robot->AppliedODMats(), 1);
}

// The page of a robot has a slot for each kind of skill chip, so the player must be able to get them all.
TEST(Items, EverySkillChipIsInSomeLootCase) {
    std::vector<Thing> given;
    for (const Ptr<Gacha>& gacha : Shipped().MyGachaWarehouse->m_GachaCollectionList)
        for (const GachaItemOption& option : gacha->m_GachaOption)
            for (const Ptr<GachaItem>& item : option.Items()) given.push_back(ItemInfo(*item));
    for (const auto& [thing, definition] : Shipped().Things) {
        bool isChip = thing.category == I::SKILL_MATERIAL_SMASH || thing.category == I::SKILL_MATERIAL_STYLE ||
                      thing.category == I::SKILL_MATERIAL_STEAL;
        EXPECT_TRUE(!isChip || std::ranges::count(given, thing)) << definition->m_ItemKey;
    }
}

TEST(Items, AnInvalidSecondSubtypeBecomesTheDefault) {
    const RewardItem gifts[] = {{I::OVERDRIVE_MATERIAL, Number(eRarity::STAR_3), -1, 1},
                                {I::ENERGY_REFILLS, Number(eEnergyRefillsTypes::ENERGY_REFILLS_UNITS), -1, 1},
                                {I::ENERGY_REFILLS, Number(eEnergyRefillsTypes::ENERGY_REFILLS_MAX), 7, 1}};
    for (const RewardItem& gift : gifts) {
        const ItemInfo info(gift);
        EXPECT_EQ(info.Subtype2, 0) << info.ToString();
        EXPECT_TRUE(IsInCatalogue(info)) << info.ToString() << ": the gift would be lost";
    }
}

// Adds items of many kinds.
void Fill(ItemInventory& items) {
    items.Add({I::CHAR_RANKUP_MATERIAL, eTierType::TIER_2, eRankUpMaterialTypes::ZADUZOD});
    items.Add({I::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1, eCharacterColors::HITECH}, 3);
    items.Add({I::OVERDRIVE_MATERIAL, eRarity::STAR_3, eCharacterColors::TRANSPERENT});
    items.Add({I::SKILL_MATERIAL_STYLE, eRarity::STAR_3, eCharacterColors::COMBAT});
    items.Add({I::HEAL_REVIVE_KIT, eHealKitType::TEAM_REVIVE_KIT_XL});
    items.Add({I::ALLIANCE_HEAL_REVIVE_KIT, eAllianceHealKitType::ALLIANCE_HEAL_KIT});
    items.Add({I::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_UNITS, eEnergyMode::ALLIANCE_WAR}, 4);
    items.Add({I::AUTO_WIN_TICKET, eDifficulty::HARD});
    items.Add({I::BOOSTS, eBoostID::HP_BOOST_1});
    items.Add({I::BOOSTS, eBoostID::ATK_BOOST_1});
    auto active = items.Equip({I::BOOSTS, eBoostID::ATK_BOOST_1});
    active->Activate();
    items.AddBoostToActiveCollection(active);
    items.Add({I::VERSUS_BOOST, eVSBoostID::VS_BOOST_4});
    items.AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType::MULTIPLIER_1, "23;0;-1;OB;league_4;0;");
    items.AddBadge(eBadgeType::Badge_02);
    items.AddIconicPoints(ePointSource::Event, 70, -1, "FINALS");
    items.AddGacha(GachaType::PREMIUM, 2);
    items.AddGachaShards(GachaType::STORY_SHARDS, 2450);
    items.AddGachaSharedKeys(eGachaSharedKeysType::STAR5_S_KEYS, 25);
    SeasonPass pass;
    pass.m_eSeasonPassCollectionType = eSeasonPassType::PASS_2, pass.m_EndTime = 2000000000, pass.m_PassUniqueID = 7;
    items.m_OwnedGachaReRollList.push_back(Make<OwnedGachaReRoll>(pass));
    items.m_OwnedGachaReRollList.back()->SetQuantity(2);
}

TEST(Items, TheNextSeasonPassOfATypeFollowsWhenOneEnds) {
    SeasonPassCollection passes;
    for (int turn = 1; turn <= 2; ++turn) {
        auto& pass = passes.m_SeasonPassCollectionList.emplace_back(Make<SeasonPass>());
        pass->m_eSeasonPassCollectionType = eSeasonPassType::PASS_1;
        pass->m_EndTime = turn * 1000, pass->m_PassUniqueID = turn;
    }
    for (auto [now, expected] : {std::pair(500, 1), {1000, 2}, {2500, 1}}) {
        GameClock::SetTest(now);
        EXPECT_EQ(passes.GetSeasonPassReference(eSeasonPassType::PASS_1)->m_PassUniqueID, expected) << now;
    }
    EXPECT_FALSE(passes.GetSeasonPassReference(eSeasonPassType::PASS_2));
}

TEST(Items, AnInventoryKeepsItsItemsAndUnreadableEntriesInTheSave) {
    GameClock::SetTest(1800000000);
    ItemInventory items;
    std::string idle = "NA";  // the saved text if no boost is active: "NA" for each type of boost
    for (int type = 1; type < Number(eBoostType::MAX); ++type) idle += ";NA";
    EXPECT_EQ(items.Pack(), "~~~~~~~" + idle + "~~~~~~~~~~NA~~~~");
    Fill(items);
    std::string saved = items.Pack();

    ItemInventory loaded;
    struct : engine::Tracked {
    } listener;
    bool heard = false;
    OwnedItem::OnItemCreditEvent.Add(&listener, [&](const ItemInfo&, int, int) { heard = true; });
    {
        ReadingSave quiet;
        loaded.LoadData(saved);
    }
    EXPECT_FALSE(heard) << "reading a save raised an event";
    EXPECT_EQ(loaded.Pack(), saved);
    EXPECT_EQ(loaded.Count({I::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1, eCharacterColors::HITECH}), 3);
    EXPECT_EQ(loaded.Count({I::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_UNITS, eEnergyMode::ALLIANCE_WAR}),
              4);
    EXPECT_TRUE(loaded.GetActiveBoost(eBoostType::ATK_BOOST));
    EXPECT_EQ(loaded.GetGachaQuantity(GachaType::STORY_SHARDS), 2);
    EXPECT_EQ(loaded.GetGacha(GachaType::STORY_SHARDS)->Shards(), 450);
    EXPECT_EQ(loaded.GetIconicPoints(), 70);
    EXPECT_EQ(loaded.m_OwnedAlliancePointMultiplierItem.All().at(0)->m_ID, "23;0;-1;OB;league_4;0;");

    // A save from an older version, in which each kind of item had a collection of its own.
    std::string typed =
        "1|5|-1;1|5|-1;1|5|-1~2_2_1|-1~13_1|-1~0_4|-1_2~27_2|0;2_2|2450;417_0|0~~8|1|-1|-1;9|0|-1|-1~"
        "NA;9|1|-1|1800003600" +
        idle.substr(5) +
        "~2_0_1|-1~~1_4_1|-1~0_1|-1~~2_1|-1~~"
        "0_0|1800259200|-1|ba12601b-9b86-4fbc-8ff2-8a3577b3243a~4|1|-1|-1~NA~2_2|1802592000|~2+-1_2|70|-1|FINALS|~"
        "0_0|25~2|-1|1|2000000000|7";
    ItemInventory before;
    before.LoadData(typed);
    auto fields = [](const std::string& text) {  // older versions wrote no separator behind the last field
        return engine::Replace(engine::Replace(text + "~", "|;", ";"), "|~", "~");
    };
    EXPECT_EQ(fields(before.Pack()), fields(typed.replace(typed.find(";9|0|-1|-1"), 10, "")))
        << "something else than an entry with quantity 0 is gone";

    // An unknown kit and a broken number don't harm other entries, and stay in the next save.
    std::string odd = saved;
    odd.replace(odd.find("13_1|-1"), 7, "99_1|-1;x_3|-1;13_1|-1");
    ItemInventory other;
    other.LoadData(odd);
    EXPECT_EQ(other.Count({I::HEAL_REVIVE_KIT, eHealKitType::TEAM_REVIVE_KIT_XL}), 1);
    EXPECT_EQ(other.Count({I::BOOSTS, eBoostID::HP_BOOST_1}), 1);
    EXPECT_NE(other.Pack().find("99_1|-1;x_3|-1"), std::string::npos);

    // A running boost that only a newer version knows stays in the save, too.
    ItemInventory running;
    running.LoadData("~~~~~~~777|1|-1|1800003600;9|1|-1|1800003600");
    EXPECT_TRUE(running.GetActiveBoost(eBoostType::ATK_BOOST));
    EXPECT_NE(running.Pack().find(";777|1|-1|1800003600~"), std::string::npos);

    ItemInventory older;  // a save from an older version, which had only eight sections
    older.LoadData("1|5|-1~2_2_3|-1~0_2|-1~0_3|-1;0_2|-1~27_1|0~~9|2|-1|-1~NA;NA;NA;NA;NA");
    EXPECT_EQ(older.Count({I::CHAR_RANKUP_MATERIAL, eTierType::TIER_2, eRankUpMaterialTypes::ZADUZOD}), 3);
    EXPECT_EQ(older.Count({I::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_UNITS}), 5);
    EXPECT_EQ(older.Count({I::BOOSTS, eBoostID::ATK_BOOST_1}), 2);
    GameClock::SetTest(0);
}

TEST(Items, TheStashKeepsItsItemsInTheSaveAndDropsThemOnTime) {
    GameClock::SetTest(1800000000);
    StashInventory stash;
    for (const Thing& thing : std::initializer_list<Thing>{
             {I::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1, eCharacterColors::COMBAT},
             {I::CHAR_RANKUP_MATERIAL, eTierType::TIER_1, eRankUpMaterialTypes::BASIC},
             {I::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_MAX, eEnergyMode::ALLIANCE_WAR},
             {I::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT},
             {I::BOOSTS, eBoostID::XP_BOOST_1},
             {I::AUTO_WIN_TICKET, eDifficulty::EASY}})
        stash.AddItemsToStash(Make<OwnedItem>(thing), 1800000100);
    std::string saved = stash.Pack();
    EXPECT_EQ(saved,
              "2;1|4|1800000100~3;1;0;1|1800000100~9;1;1|1800000100;2~5;0;1|1800000100~6;7|1|1800000100|-1~"
              "17;0;1|1800000100");

    StashInventory loaded;
    loaded.LoadData(saved + "~77;1;2;3~9;x;1|-1");
    EXPECT_EQ(loaded.GetStashList().size(), 6u);
    EXPECT_EQ(loaded.Pack(), saved + "~77;1;2;3~9;x;1|-1");
    loaded.UpdateStashItems();
    EXPECT_EQ(loaded.GetStashList().size(), 6u);
    GameClock::SetTest(1800000100);
    loaded.UpdateStashItems();
    EXPECT_TRUE(loaded.GetStashList().empty());
    GameClock::SetTest(0);
}

TEST(Items, ExpiredItemsReturnToTheStashWhenTheClockIsSetBack) {
    constexpr std::int64_t Today = 1'800'000'000, Day = 86400;
    std::vector<int> left;
    struct Hears : engine::Tracked {
        ~Hears() { ExpireMark(); }
    } hears;
    const StashInventory* current = nullptr;
    EconomyEvents::OnStashLeft.Add(
        &hears, [&](auto&, bool isTaken) { left.push_back(isTaken ? -1 : int(current->GetStashList().size())); });
    StashInventory stash;
    auto look = [&](std::int64_t time) {
        GameClock::SetTest(time);
        StashInventory loaded;  // as after a restart
        loaded.LoadData(stash.Pack());
        current = &loaded;
        std::size_t count = loaded.GetStashList().size();
        loaded.UpdateStashItems();
        stash = loaded;
        return std::pair(count, stash.GetStashList().size());
    };
    for (std::int64_t end : {Today + Day, Today + 20 * Day})
        stash.AddItemsToStash(Make<OwnedItem>(Thing{I::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT}), end);
    using Counts = std::pair<std::size_t, std::size_t>;
    EXPECT_EQ(look(Today + 9000 * Day), Counts(2, 0));
    EXPECT_EQ(look(Today + 9001 * Day), Counts(0, 0)) << "expired items appeared for a moment";
    EXPECT_EQ(left, std::vector({2, 1})) << "each item must be reported once, before it leaves the stash";
    EXPECT_EQ(look(Today + 2 * Day), Counts(0, 1));
    EXPECT_EQ(look(Today + 20 * Day), Counts(1, 0));
    stash.Clear();
    EXPECT_EQ(stash.Pack(), "");
    constexpr std::size_t Many = 1000;
    for (std::size_t i = 0; i < Many; ++i)
        stash.AddItemsToStash(Make<OwnedItem>(Thing{I::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT}), Today + 30 * Day);
    EXPECT_EQ(look(Today + 40 * Day), Counts(Many, 0));
    EXPECT_EQ(look(Today + 41 * Day), Counts(0, 0));
    EXPECT_EQ(look(Today), Counts(0, Many)) << "the clock was ahead, and the items are gone";
    GameClock::SetTest(0);
}

TEST(Items, RerollsLastUntilTheEndOfAnExtendedSeason) {
    constexpr std::int64_t Today = 1'800'000'000, Day = 86400;
    auto& passes = Warehouse::Instance().MySeasonPassCollection->m_SeasonPassCollectionList;
    auto pass = Make<SeasonPass>();
    pass->m_eSeasonPassCollectionType = eSeasonPassType::PASS_1, pass->m_PassUniqueID = 7;
    pass->m_StartTime = Today - Day, pass->m_EndTime = Today + Day;
    const auto shipped = std::exchange(passes, {pass});
    GameClock::SetTest(Today);
    PlayerInventory owned;
    const int room = OwnedGachaReRoll().MaxQuantity();
    // There is no room for the last reroll, so it goes to the stash.
    for (int i = 0; i < room + 1; ++i) owned.AddGachaReRoll(eSeasonPassType::PASS_1);
    auto look = [&](int day) {
        GameClock::SetTest(Today + day * Day);
        const std::string saved = owned.Pack();  // as after a restart
        owned.Clear();
        owned.LoadData(saved);
        owned.ValidateFromSeasonPassCollection();
        owned.ValidateSeasonItems(GameClock::Seconds());
        owned.m_StashInventory->UpdateStashItems();
        return std::pair(owned.m_ItemsInventory->GetGachaRerollCountTotal(),
                         int(owned.m_StashInventory->GetStashList().size()));
    };
    EXPECT_EQ(look(2), std::pair(0, 0));
    pass->m_EndTime = Today + 5 * Day;
    EXPECT_EQ(look(3), std::pair(room, 1));
    EXPECT_EQ(look(5), std::pair(0, 0));
    passes = shipped;
    GameClock::SetTest(0);
}

TEST(Items, BoostsBeltsAndBadgesSurviveAClockThatWasAhead) {
    constexpr std::int64_t Today = 1'800'000'000, Day = 86400;
    QV_SignedIn::IsTimerInitialized = true;
    PlayerData player;
    ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    BeltBonusList& belts = *player.m_activeBeltBonusList;
    auto look = [&](std::int64_t time) {
        GameClock::SetTest(time);
        items.UpdateTimers();
        belts.LastAtMost(Day);
        belts.JustEnded();
        const std::string saved = items.Pack(), savedBelts = belts.Pack();  // as after a restart
        items.Clear(), belts = {};
        items.LoadData(saved), belts.Load(savedBelts);
        items.UpdateTimers();
        return std::vector<bool>{bool(items.GetActiveBoost(eBoostType::ATK_BOOST)), bool(items.GetActiveVersusBoost()),
                                 belts.HasValidBelt(eGameMode::STORY_MODE)};
    };
    const std::vector<bool> all(3, true), none(3, false);

    GameClock::SetTest(Today + 40 * Day);
    for (const Thing& boost :
         {Thing{I::BOOSTS, eBoostID::ATK_BOOST_1}, Thing{I::VERSUS_BOOST, eVSBoostID::VS_BOOST_1}}) {
        items.Add(boost);
        auto running = items.Equip(boost);
        running->Activate();
        items.AddBoostToActiveCollection(running);
    }
    belts.Win(eGameMode::STORY_MODE, 2, 86400);
    EXPECT_EQ(look(Today), all);
    EXPECT_EQ(look(Today + Day + 60), none) << "no boost or belt lasts longer than a day";
    belts.Win(eGameMode::STORY_MODE, 2, 86400);
    EXPECT_FALSE(look(Today + 30 * Day)[2]);
    EXPECT_TRUE(look(Today + Day + 120)[2]) << "the clock was ahead for one visit";

    // Badges, points of honour and multipliers come back when the clock is set back.
    using Honours = std::tuple<std::size_t, std::int64_t, int>;
    auto honours = [&](int day) {
        look(Today + day * Day);
        return Honours(items.m_OwnedBadgeItem.size(), items.GetIconicPoints(),
                       items.GetAlliancePointMultiplierCount(eAlliancePointMultiplierItemType::MULTIPLIER_1));
    };
    items.AddBadge(eBadgeType::Badge_05);  // lasts a week
    items.AddIconicPoints(ePointSource::Event, 70, Today + 12 * Day, "");
    items.AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType::MULTIPLIER_1);  // can be kept for three days
    EXPECT_EQ(honours(50), Honours(0, 0, 0));
    EXPECT_EQ(honours(51), Honours(0, 0, 0));
    EXPECT_EQ(honours(2), Honours(1, 70, 1));
    EXPECT_EQ(honours(50), Honours(0, 0, 0));
    items.AddBadge(eBadgeType::Badge_05);
    EXPECT_EQ(honours(3), Honours(1, 70, 1)) << "the badge must be there only once";
    EXPECT_EQ(honours(13), Honours(1, 0, 0));
    QV_SignedIn::IsTimerInitialized = false;
    GameClock::SetTest(0);
}

TEST(Items, AnUnknownBadgeIsNotAdded) {
    auto& badges = Warehouse::Instance().BadgeDataCollection->m_BadgeList;
    auto shipped = std::exchange(badges, {});
    PlayerInventory owned;
    const std::string before = owned.Pack();
    owned.AddBadgeToInventory(eBadgeType::Badge_02);
    EXPECT_EQ(owned.Pack(), before);
    badges = std::move(shipped);
}

TEST(Items, ThereIsAlwaysRoomForTheFirstItemOfAKind) {
    ItemInventory items;
    Thing kit(I::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT), boost(I::BOOSTS, eBoostID::HP_BOOST_1);
    auto definition = ItemFamily::Find(kit).As<HealReviveKit>();
    int limit = std::exchange(definition->m_HealReviveKitMaxLimit, 0);
    EXPECT_TRUE(items.Add(kit));
    EXPECT_FALSE(items.Add(kit));
    EXPECT_FALSE(items.Add({I::HEAL_REVIVE_KIT, 99})) << "an unknown kit was added";

    definition->m_HealReviveKitMaxLimit = limit;
    while (items.Add(kit)) {
    }
    EXPECT_EQ(items.Count(kit), limit);
    EXPECT_FALSE(items.Fits(kit));
    EXPECT_TRUE(items.Use(kit));
    EXPECT_TRUE(items.Fits(kit));
    EXPECT_FALSE(items.Use({I::HEAL_REVIVE_KIT, eHealKitType::REVIVE_KIT}));

    items.Add(boost);
    items.Take(boost, 5);
    EXPECT_EQ(items.Count(boost), 0);
}

TEST(Items, ASuperBoostEndsHealthAndAttackBoosts) {
    using T = eBoostType;
    ItemInventory items;
    auto use = [&](eBoostID id) { items.AddBoostToActiveCollection(BoostCollection::GetBoostByKey(id)->Copy()); };
    auto active = [&] {
        std::vector<T> types;
        for (const auto& boost : items.GetActiveBoostsOfTypes(EnumValues<T>())) types.push_back(boost->m_eBoostType);
        return types;
    };
    use(eBoostID::ATK_BOOST_1), use(eBoostID::HP_BOOST_1), use(eBoostID::XP_BOOST_1);
    EXPECT_EQ(active(), (std::vector<T>{T::HP_BOOST, T::ATK_BOOST, T::XP_BOOST}));
    use(eBoostID::SUPER_BOOST_HITECH_1);
    EXPECT_EQ(active(), (std::vector<T>{T::SUPER_BOOST, T::XP_BOOST}));
    use(eBoostID::ATK_BOOST_XL_1), use(eBoostID::CASH_MULTIPLIER_2);
    EXPECT_EQ(active(), (std::vector<T>{T::ATK_BOOST, T::XP_BOOST, T::CASH_MULTIPLIER_BOOST}));
}

// Whether the code asks for this type of boost anywhere. It must do so if the boost's catalogue row names no effect.
bool IsAskedFor(eBoostType type) {
    const std::string sources = Files::ContentFolder() + "/../src/", name = fmt::format("eBoostType::{}", NameOf(type));
    return std::ranges::any_of(Files::List(sources, true), [&](const std::string& file) {
        return file.ends_with(".cpp") && Files::Read(sources + file)->find(name) != std::string::npos;
    });
}

// An effect is a stronger robot, more experience or more cash.
TEST(Items, EveryBoostHasAnEffect) {
    PlayerData player;
    ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    player.m_wallet->Initialize();
    auto effects = [&] {
        std::vector<double> all;
        for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
            robot->InitCharacterDetails(true);
            const RobotStats stats = StatsOf(*robot);
            all.insert(all.end(), {stats.health, stats.damage, stats.critPercent, stats.critDamage, stats.blockPrevent,
                                   stats.healthRegen, stats.energyGain});
        }
        player.m_XpLevels->m_CurrentXp = 0;
        double cash = double(player.m_wallet->Cash());
        RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::XP, 0), 10);
        RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::CURRENCY, Number(eCurrency::Cash)), 100);
        all.insert(all.end(), {double(player.m_XpLevels->m_CurrentXp), double(player.m_wallet->Cash()) - cash});
        return all;
    };
    std::vector<double> without = effects();
    for (const auto& boost : Warehouse::All<BoostBase>()) {
        const bool isOfKnownKind = boost->m_eBoostType <= eBoostType::CASH_MULTIPLIER_BOOST;
        items.AddBoostToActiveCollection(boost->Copy());
        EXPECT_TRUE(effects() != without || !boost->m_Enhancements.empty() ||
                    (!isOfKnownKind && IsAskedFor(boost->m_eBoostType)))
            << NameOf(boost->m_eBoostID);
        items.Clear();
    }
}

TEST(Items, AnAlliancesExperienceBoostLosesNothingToRounding) {
    PlayerData player;
    const auto ofAlliance = std::exchange(AllianceBoostBase::InFights, [] {
        auto boost = Make<AllianceBoostBase>();
        boost->m_eAllianceBoostType = eAllianceBoostType::ALLIANCE_XP_BOOST, boost->m_Param1 = 30;
        return AllianceBoostBase::List{boost};
    });
    for (int xp = 10; xp <= 1000; xp += 10)
        EXPECT_EQ(RewardAnalyser::WithBoosts(ItemInfo(eItemCategory::XP, 0), xp), xp * 13 / 10);
    AllianceBoostBase::InFights = ofAlliance;
}

// Boosts add to the effects of a map node, but only for the player's own robots.
TEST(Items, BoostsCanEnhanceRobotsLikeMapNodes) {
    PlayerData player;
    const Ptr<CharacterDetails> robot = CharMasterCollection::Instance().m_CharCollection.at(0);
    BoostBase boost = *BoostCollection::GetBoostByKey(eBoostID::ATK_BOOST_1);
    boost.m_Enhancements = {eEnhancementType::ENHANCE_DAMAGE_SIGNATURE,
                            robot->m_IsMale ? eEnhancementType::ENHANCE_VS_MALE : eEnhancementType::ENHANCE_VS_FEMALE,
                            eEnhancementType::ENHANCE_ABIL_DURATION};
    boost.m_Param1 = 50;
    player.m_PlayerInventory->m_ItemsInventory->AddBoostToActiveCollection(boost.Copy());
    auto ofNode = Make<EnhancementData>();
    ofNode->enhancementType = eEnhancementType::ENHANCE_DAMAGE_SIGNATURE, ofNode->value = 2;
    for (bool isPlayers : {true, false}) {
        Ptr<CharacterDetails> own = Clone(robot);
        own->InitCharacterDetails(isPlayers);
        Contender fighter(own);
        fighter.EnhanceAbilities(ofNode);
        fighter.Face(*robot);
        EXPECT_EQ(fighter.m_enhanceDamageSignature, isPlayers ? 3 : 2);
        EXPECT_EQ(fighter.m_enhanceDamageCharType, isPlayers ? 1.5f : 1);
        EXPECT_EQ(fighter.m_enhanceDamageSpecial, 1);
    }
    ofNode->enhancementType = eEnhancementType::ENHANCE_ABIL_PARAM;
    Ptr<CharacterDetails> own = Clone(robot);
    own->InitCharacterDetails(true);
    Contender plain(own), fighter(own);
    fighter.EnhanceAbilities(ofNode);
    EXPECT_FLOAT_EQ(fighter.m_TauntAbility->ShareInASecond(), 2 * plain.m_TauntAbility->ShareInASecond())
        << "a longer ability must stay as strong per second";
}

TEST(Items, ProductIdsNameTheItemsCategory) {
    EXPECT_EQ(ItemInfo(eItemCategory::BOOSTS, 7, 3).ProductId(), "zelt2.boosts.xp_boost_1");
    EXPECT_EQ(ItemInfo(eItemCategory::CHARACTERS, 5).ProductId(), "zelt2.characters.zada.none");
    EXPECT_EQ(ItemInfo(eItemCategory::BOOSTS, 555).ProductId(), "zelt2.boosts.555");
    EXPECT_EQ(ItemInfo(eItemCategory::ITEM_BUNDLE, 1).ProductId(), "zelt2.item_bundle.karvanth_3star");
    EXPECT_EQ(ItemInfo(eItemCategory::CURRENCY, 1).ProductId(), "Invalid CURRENCY");
}

}  // namespace
