#include <algorithm>
#include <functional>
#include <utility>

#include "Test.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/ProfileSelectData.h"
#include "player/QuestCallbackManager.h"
#include "player/SquadUpgrade.h"
#include "player/TeamSystem.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/StashInventory.h"
#include "player/items/XpLevels.h"
#include "progression/EntryEligibilty.h"
#include "progression/PlayedSession.h"
#include "progression/PlayerProfileData.h"
#include "progression/UnFinishedFightData.h"
#include "progression/events/ModeData.h"
#include "robots/CharMasterCollection.h"
#include "save/SyncInfo.h"
#include "ui/events/PanelMenuPlayerEvents.h"

namespace {

using Name = eCharacterNames;
using Rarity = eRarity;

struct Listener : engine::Tracked {};

class Player : public testing::Test {
protected:
    Player() {
        GameClock::SetTest(1000000);
        player.InitialiazeTeamSystem();
        player.Initialiaze();
    }
    ~Player() override { GameClock::SetTest(0); }
    Ptr<CharacterDetails> Add(Name name, Rarity rarity, int quantity = 1) {
        player.AddedCharactersToOwnedList(name, rarity, quantity);
        return player.GetOwnedCharacterDetails(name, rarity);
    }

    PlayerData player;
    Listener listener;
};

}  // namespace

TEST_F(Player, CopiesOfARobotGiveOverdrive) {
    std::vector<std::tuple<Name, Rarity, int>> heard;
    QuestCallbackManager::Instance().m_OnCharOverdrive.Add(
        &listener, [&](Name name, Rarity rarity, int steps) { heard.emplace_back(name, rarity, steps); });
    std::string best;
    PanelMenuPlayerEvents::OnCharacterBestEvent.Add(&listener, [&](const std::string& icon, Rarity) { best = icon; });

    Ptr<CharacterDetails> hopsy = Add(Name::Hopsy, Rarity::STAR_2, 3);
    EXPECT_EQ(player.m_ownedCharacters.size(), 1);
    EXPECT_EQ(player.GetOwnedCharacter(Name::Hopsy, Rarity::STAR_2)->Quantity(), 3);
    EXPECT_EQ(hopsy->m_OverDriveLevel, 2);
    EXPECT_EQ(heard, (std::vector<std::tuple<Name, Rarity, int>>{{Name::Hopsy, Rarity::STAR_2, 2}}));
    EXPECT_EQ(best, hopsy->GetCharacterIcon());
    EXPECT_EQ(player.m_newOwnedCharacters, std::vector{hopsy->Info()});

    player.RemoveCharacterFromOwnedList(Name::Hopsy, Rarity::STAR_2, 1);
    EXPECT_EQ(hopsy->m_OverDriveLevel, 1);
}

TEST_F(Player, UnknownRobotsAddUpAsPlaceholders) {
    auto none = eCharacterNames::Platzhalter;
    player.AddedCharactersToOwnedList(none, eRarity::STAR_1, 3);
    player.AddedCharactersToOwnedList(eCharacterNames(9999), eRarity::STAR_1, 1);
    EXPECT_EQ(player.GetOwnedCharacter(none, eRarity::STAR_1)->Quantity(), 4);
}

TEST_F(Player, HugeNumbersInASaveDoNotOverflow) {
    player.LoadCharacters("Hopsy|STAR_2|2147483647|0|0|2147483647|0|2147483647|2147483647");
    Ptr<CharacterDetails> hopsy = Add(Name::Hopsy, Rarity::STAR_2);
    EXPECT_GT(player.GetOwnedCharacter(Name::Hopsy, Rarity::STAR_2)->Quantity(), 0);
    EXPECT_GT(hopsy->m_OverDriveLevel, 0);
    SquadUpgrade::NextLevels(*hopsy, 1000);
    EXPECT_GT(hopsy->m_currentLevel, 0);
    player.m_wallet->LoadData("9223372036854775807|-9223372036854775808");
    EXPECT_GT(player.m_wallet->Gold() + 100, 100);
    EXPECT_EQ(player.m_wallet->Cash(), 0);
}

TEST_F(Player, RerollsLeaveTheStashOnlyWhileThereIsRoom) {
    PlayerInventory& items = *player.m_PlayerInventory;
    const int most = OwnedGachaReRoll().MaxQuantity();
    for (int i = 0; i <= most; ++i) {
        auto reroll = Make<OwnedGachaReRoll>();
        reroll->SetQuantity(1);
        items.m_StashInventory->AddItemsToStash(reroll, 2000000);
    }
    items.TryMoveValidItemsFromStash();
    EXPECT_EQ(items.m_ItemsInventory->GetGachaRerollCountTotal(), most);
    EXPECT_EQ(items.GetStashListInfo().size(), 1);
    EXPECT_EQ(items.CheckClaimStashItems({0}).size(), 1);
}

TEST_F(Player, QuittingAFightHurtsTheSquad) {
    Ptr<CharacterDetails> hopsy = Add(Name::Hopsy, Rarity::STAR_2);
    Team& squad = player.m_teamSystem->m_storyModeTeam;
    squad.SetCharactersForSlots(eGameMode::STORY_MODE, {hopsy->Info()}, "");
    UnFinishedFightData fight;
    fight.AddSquad(hopsy->Info(), eGameMode::STORY_MODE);
    fight.UpdateCharactersForUnFinishedFights();
    ASSERT_EQ(squad.GetCharacters().front(), hopsy);
    EXPECT_FLOAT_EQ(hopsy->HealthFactor(), 0.5f);
}

TEST_F(Player, ARobotThatLeavesATeamLosesItsBonuses) {
    Ptr<CharacterDetails> hopsy = Add(Name::Hopsy, Rarity::STAR_2), bulwark = Add(Name::Bulwark, Rarity::STAR_2);
    Team& squad = player.m_teamSystem->m_storyModeTeam;
    auto health = [&] { return player.m_teamSystem->StatsIn(eGameMode::STORY_MODE, *hopsy).health; };
    const float alone = health();
    squad.SetCharactersForSlots(eGameMode::STORY_MODE, {hopsy->Info(), bulwark->Info()}, "");
    EXPECT_GT(health(), alone);
    squad.SetCharactersForSlots(eGameMode::STORY_MODE, {bulwark->Info()}, "");
    EXPECT_EQ(health(), alone);
}

TEST_F(Player, SettingTheClockBackDoesNotLengthenARobotsRestAfterAVersusFight) {
    Add(Name::Hopsy, Rarity::STAR_2);
    Ptr<COwnedCharacter> hopsy = player.GetOwnedCharacter(Name::Hopsy, Rarity::STAR_2);
    hopsy->StartPVPCoolDown();
    std::int64_t rest = hopsy->m_PVPCoolDownTimer.TimeInSeconds() - GameClock::Seconds();
    GameClock::SetTest(GameClock::Seconds() - 86400);
    player.UpdatePvPCooldowns();
    EXPECT_TRUE(hopsy->OnCoolDown());
    GameClock::SetTest(GameClock::Seconds() + rest);
    player.UpdatePvPCooldowns();
    EXPECT_FALSE(hopsy->OnCoolDown());
}

TEST_F(Player, ARobotsRestAfterAVersusFightGrowsWithTheAccountLevelIfSwitchedOn) {
    Add(Name::Hopsy, Rarity::STAR_2);
    Ptr<COwnedCharacter> hopsy = player.GetOwnedCharacter(Name::Hopsy, Rarity::STAR_2);
    GameVariables values = GameVariables::Shipped();
    PVP_CONFIG& versus = values.m_PvPConfig;
    values.Run();
    versus = {.CoolDownTimeMin = 300, .CoolDownTimeMax = 7200, .CoolDownXPMin = 5, .CoolDownXPMax = 20};
    for (auto [level, rest] : {std::pair(1, 300), {5, 300}, {12, 300 + 6900 * 7 / 15}, {20, 7200}, {40, 7200}}) {
        player.m_XpLevels->m_CurrentXpLevel = level;
        EXPECT_NEAR(hopsy->WholeRest(), rest, 1) << level;
    }
    versus.useCoolDownScaling = false;
    EXPECT_EQ(hopsy->WholeRest(), versus.coolDownCost2Star.CooldownTime);
}

TEST_F(Player, RobotsThatLeaveTheRosterLeaveTheirSquads) {
    Ptr<CharacterDetails> tavro = Add(Name::Tavro, Rarity::STAR_1), krillo = Add(Name::Krillo, Rarity::STAR_1);
    Team& team = player.m_teamSystem->m_storyModeTeam;
    team.SetCharacterForSlot(tavro, 0);
    team.SetCharacterForSlot(krillo, 1);
    tavro->SetCurrentHealth(10);
    EXPECT_EQ(tavro->CurrentHealth(), 10);

    team.ResetCharacters(eGameMode::STORY_MODE);
    EXPECT_EQ(team.GetCharacterListForTeam().size(), 2);
    EXPECT_EQ(tavro->CurrentHealth(), tavro->m_Health);

    player.RemoveCharacterFromOwnedList(Name::Tavro, Rarity::STAR_1, 1);
    EXPECT_EQ(team.GetCharacters().size(), std::size_t(team.Count()));
    EXPECT_FALSE(team.GetCharacterForSlot(0));
    EXPECT_EQ(player.m_bestCharacter, krillo->Info());
    team.Reset();
    EXPECT_EQ(team.GetNonEmptySlotCount(), 0);
}

TEST_F(Player, EnergyRefillsEvenIfTheClockIsSetBack) {
    ModeSpecificEnergy& energy = *player.m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    int full = energy.EnergyLevel();
    EXPECT_EQ(full, energy.GetMaxEnergy());
    EXPECT_TRUE(energy.AttemptConsumeEnergy(3));
    EXPECT_FALSE(energy.AttemptConsumeEnergy(full));
    GameClock::SetTest(1000000 + energy.EnergyFillingSecs());
    energy.Refill();
    EXPECT_EQ(energy.EnergyLevel(), full - 2);
    // The clock is 100 hours behind, as at a start before the service has told the time.
    GameClock::SetTest(1000000 - 360000);
    energy.Refill();
    EXPECT_EQ(energy.EnergyLevel(), full - 2);
    GameClock::SetTest(1000000 + energy.EnergyFillingSecs() + 5);
    energy.Refill();
    EXPECT_EQ(energy.EnergyLevel(), full - 2) << "setting the clock right must not give the point twice";
    GameClock::SetTest(1000000 - 360000);
    energy.Refill();
    RunUntil([] { return false; }, float(energy.EnergyFillingSecs()));
    GameClock::SetTest(1000000 - 360000 + energy.EnergyFillingSecs());
    energy.Refill();
    EXPECT_EQ(energy.EnergyLevel(), full - 1) << "energy must refill while the clock stays behind";
    ModeSpecificEnergy nextStart(eEnergyMode::DEFAULT);
    nextStart.Load(energy.Pack());
    GameClock::SetTest(1000000 - 360000 + 2 * energy.EnergyFillingSecs());
    nextStart.InitializeMaximum();
    EXPECT_EQ(nextStart.EnergyLevel(), full) << "energy must refill while the game is closed";
    GameClock::SetTest(1000000 + 1000000);
    energy.Refill();
    EXPECT_EQ(energy.EnergyLevel(), full);
    EXPECT_EQ(energy.m_waitSec, 0);
    player.m_XpLevels->m_CurrentXpLevel = 20;
    energy.Refill();
    EXPECT_GT(energy.m_MaxEnergyLevel, full);
    EXPECT_EQ(energy.EnergyLevel(), energy.m_MaxEnergyLevel) << "full energy must stay full when the maximum rises";
    std::string saved = energy.Pack();
    player.m_XpLevels->m_CurrentXpLevel = 40;
    energy = ModeSpecificEnergy();
    energy.Load(saved), energy.InitializeMaximum();
    EXPECT_EQ(energy.EnergyLevel(), energy.GetMaxEnergy())
        << "full energy must stay full if the game was closed meanwhile";
}

// Whatever happens, the time until the next point of energy may only become shorter.
TEST_F(Player, TheTimeUntilTheNextEnergyNeverGrows) {
    ModeSpecificEnergy& energy = *player.m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    int& each = const_cast<GameVariables&>(GameVariables::Instance()).EnergyFillingTimeInSec;
    const int usual = each;
    std::int64_t now = 1000000;
    struct {
        const char* what;
        std::function<void()> happens;
    } cases[] = {
        {"the service sets the clock back", [&] { GameClock::SetTest(now -= 59); }},
        {"the service sets the clock forward", [&] { GameClock::SetTest(now += 20); }},
        {"the player pays for another fight", [&] { energy.AttemptConsumeEnergy(1); }},
        {"the player gets the energy back and pays again",
         [&] { energy.GiveBack(energy.GetMaxEnergy()), energy.AttemptConsumeEnergy(1); }},
        {"the developers make points slower", [&] { each += 60; }},
        {"the account level rises", [&] { player.m_XpLevels->m_CurrentXpLevel = 20; }},
        {"the save is loaded again",
         [&] {
             const std::string saved = energy.Pack();
             energy = ModeSpecificEnergy(), energy.Load(saved), energy.InitializeMaximum();
         }},
    };
    energy.AttemptConsumeEnergy(1);
    GameClock::SetTest(now += 61);
    energy.Refill();
    int told = energy.m_waitSec;
    EXPECT_EQ(told, usual - 61);
    for (auto& [what, happens] : cases) {
        happens();
        energy.Refill();
        EXPECT_GT(energy.m_waitSec, 0) << what;
        EXPECT_LE(std::exchange(told, energy.m_waitSec), told) << what;
    }
    each = usual;
}

TEST_F(Player, EqualRatingsKeepTheOrderOfTheRoster) {
    Add(Name::UNIT_K7R, Rarity::STAR_1);
    Add(Name::Zada, Rarity::STAR_1);
    Add(Name::Karvanth, Rarity::STAR_2);
    auto top = player.GetTopCharacters(2);
    ASSERT_EQ(top.size(), 2);
    EXPECT_EQ(top[0]->m_eNames, Name::Karvanth);
    EXPECT_EQ(top[1]->m_eNames, Name::UNIT_K7R);
    EXPECT_EQ(player.GetTotalRating(), 50 + 50 + 104);
    player.CalculateTopCharactersAverage();
    EXPECT_EQ(player.m_averageRatingTopChars, 68);
    EXPECT_EQ(player.GetDeathSquadRarityForEvent({Rarity::STAR_1, Rarity::HERO, Rarity::STAR_3}, true), Rarity::STAR_3);
}

TEST_F(Player, PartsRaiseARobotToTheNextRank) {
    Ptr<CharacterDetails> robot = Add(Name::Ruzude, Rarity::STAR_2);
    SquadUpgrade::NextLevels(*robot, 1000000);
    EXPECT_FALSE(SquadUpgrade::NextRank(*robot));
    for (const CharacterRankUp& need : robot->CurrentRank()->m_rankUpReq)
        for (int i = 0; i < need.m_quantity; ++i)
            EXPECT_TRUE(player.m_PlayerInventory->Add(
                {eItemCategory::CHAR_RANKUP_MATERIAL, need.m_tier, need.MaterialFor(robot->m_characterColors)}));
    float rating = robot->m_CharRating;
    int used = 0, needed = 0;
    for (const CharacterRankUp& need : robot->CurrentRank()->m_rankUpReq) needed += need.m_quantity;
    QuestCallbackManager::Instance().m_OnUseItem.Add(&listener, [&](eItemCategory, int count) { used += count; });
    EXPECT_TRUE(SquadUpgrade::NextRank(*robot));
    EXPECT_EQ(used, needed) << "quests must count all used parts";
    EXPECT_EQ(robot->m_currentRank, 1);
    EXPECT_GE(robot->m_CharRating, rating);
    EXPECT_EQ(player.m_PlayerInventory->Count({eItemCategory::CHAR_RANKUP_MATERIAL, eTierType::TIER_1}), 0);
}

TEST(Profile, CountsTheFinishedEpisodesOfTheStory) {
    PlayedSession game(true);
    while (game.Story().m_currentEpisodeIndex < 2) game.Story().HandleStoryModeProgression();
    PlayerProfileData mine;
    mine.UpdateMyProfileData();
    EXPECT_EQ(mine.storyEpisodes, 2);
}

TEST_F(Player, OtherPlayersReadThePublicProfileAsItWasWritten) {
    for (int copies = 0; copies < 3; ++copies) Add(Name::Karvanth, Rarity::STAR_2);
    Add(Name::Hopsy, Rarity::STAR_1);
    EXPECT_EQ(PlayerData::Instance->m_profileSelectData->m_characterCount, 2)
        << "the popup for choosing between two saves needs the number";
    PlayerProfileData mine, theirs;
    mine.UpdateMyProfileData();
    mine.allianceName = "Iron`Tooth";
    mine.allianceLoyaltyEarnedForAlliance = 17;
    mine.storyEpisodes = 12;  // part of the profile that other players see
    std::string text = mine.Pack();
    EXPECT_EQ(std::ranges::count(text, '`'), 27);
    EXPECT_EQ(Split(text, '`')[17], "17");

    theirs.Load(text);
    EXPECT_EQ(theirs.Pack(), text);
    EXPECT_EQ(theirs.allianceName, "IronTooth");
    EXPECT_EQ(theirs.storyEpisodes, 12);
    auto top = theirs.GetTopCharacters(3);
    ASSERT_EQ(top.size(), 3);
    EXPECT_EQ(top[0]->m_CharacterName, Name::Karvanth);
    EXPECT_EQ(top[0]->m_character->m_OverDriveLevel, 2);
    EXPECT_EQ(top[1]->m_character->m_OverDriveLevel, 0);
    EXPECT_FALSE(top[2]);
    theirs.Load("");
    EXPECT_EQ(theirs.Pack(), text);
}

TEST_F(Player, AnEventNamesTheRuleThatNoRobotMeets) {
    const ModeData rules(*Json::Parse(R"({"eligibility": {"gender": "FEMALE_ONLY"}})"));
    Add(Name::Bulwark, Rarity::STAR_1);
    EXPECT_NE(rules.GetUnmetRule(), "");
    Add(Name::Ruzude, Rarity::STAR_1);
    EXPECT_EQ(rules.GetUnmetRule(), "");
    const ModeData both(*Json::Parse(R"({"eligibility": {"gender": "FEMALE_ONLY", "starRating": ["STAR_2"]}})"));
    Add(Name::Bulwark, Rarity::STAR_2);
    EXPECT_NE(both.GetUnmetRule(), "") << "a single robot must have both the rarity and the gender";
    Add(Name::Ruzude, Rarity::STAR_2);
    EXPECT_EQ(both.GetUnmetRule(), "");
}

TEST_F(Player, AVariantMayTakePartWhereItsBaseRobotMay) {
    Ptr<CharacterDetails> variant = Add(Name::Ruzude, Rarity::STAR_1);
    variant->m_IsActualChar = Name::Hopsy;
    struct {
        Name named;
        bool exactly, mayTakePart;
    } cases[] = {{Name::Ruzude, false, true},
                 {Name::Hopsy, false, true},
                 {Name::Bulwark, false, false},
                 {Name::Ruzude, true, true},
                 {Name::Hopsy, true, false}};
    for (auto& [named, exactly, mayTakePart] : cases) {
        EntryEligibilty rules;
        rules.characterList = {named}, rules.bMatchExactCharacter = exactly;
        EXPECT_EQ(rules.GetEligible(variant), mayTakePart) << NameOf(named) << exactly;
    }
}

TEST_F(Player, TwoRaritiesOfARobotCountAsTwoRobotsInTheProfile) {
    Add(Name::Hopsy, Rarity::STAR_2);
    Add(Name::Hopsy, Rarity::STAR_1);
    PlayerProfileData mine, theirs;
    mine.UpdateMyProfileData();
    ASSERT_EQ(mine.totalNumberOfHeroes, 2);
    // As in the profiles of the service's bots, which lack this sum.
    const auto strength = std::exchange(mine.totalBaseHeroRating, 0);
    theirs.Load(mine.Pack());
    EXPECT_EQ(theirs.totalBaseHeroRating, strength);
}

TEST(SyncInfo, IdentifiesThePlayerByIdOrName) {
    SyncInfo info("u42", "Rex", 600);
    info.progression = 12.5;
    info.bIsCompressed = true;
    info.saves = 7, info.revision = 3, info.device = "d1";
    EXPECT_EQ(info.Pack(), "Rex#600#0#1#12.500000#u42#7#3#d1#-#");
    SyncInfo read(info.Pack()), old("Rex#600"), none("");
    EXPECT_EQ(read.Pack(), info.Pack());
    EXPECT_FALSE(old.bIsCompressed);
    EXPECT_TRUE(old.IsMatched(info.uniqueID, info.userName, ""));
    EXPECT_FALSE(none.IsMatched(info.uniqueID, info.userName, ""));
    EXPECT_TRUE(info.IsMatched("u42", "Max", ""));
    EXPECT_TRUE(old.IsMatched("u7", "Max", "rex"));
    EXPECT_FALSE(old.IsMatched("u7", "rex", ""));
}

TEST(SyncInfo, TellsWhichOfTwoSavesIncludesTheOther) {
    SyncInfo laptop("u42", "Rex", 600);
    laptop.device = "laptop";
    laptop.Play();
    SyncInfo desktop(laptop.Pack());
    desktop.device = "desktop";
    EXPECT_TRUE(laptop.HasAllOf(desktop) && desktop.HasAllOf(laptop));
    desktop.Play(), desktop.Play();
    EXPECT_TRUE(!laptop.HasAllOf(desktop) && desktop.HasAllOf(laptop));
    laptop.Play();
    EXPECT_TRUE(!laptop.HasAllOf(desktop) && !desktop.HasAllOf(laptop));
    laptop.Follow(desktop);
    EXPECT_TRUE(SyncInfo(laptop.Pack()).HasAllOf(desktop));

    SyncInfo before("Rex#600#0#1#12.500000#u42#7#3#laptop#"), after(before.Pack());  // from an older version
    after.device = "another name", after.Play();
    EXPECT_TRUE(after.HasAllOf(before));
}
