#include "OnService.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "engine/render/Window.h"
#include "engine/scene/Time.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "online/service/AsyncErrorHandler.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/SquadUpgrade.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardItem.h"
#include "player/items/UpgradeMaterials.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/NodeFight.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "screens/fight/DefeatText.h"
#include "screens/fight/PanelGamePauseNew.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/story/NextStoryFight.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"

class InFight : public InMenu {
protected:
    bool StartFight() { return Start() && EnterRing(); }
    static std::pair<int, int> StoryPlace() {
        const auto& story = *StoryModeProgressionData::Current();
        return {story.m_currentEpisodeIndex, story.m_currentNodeIndex};
    }
    bool EnterRing() {
        if (NextStoryFight().Prepare() != NextStoryFight::Outcome::Ready) return false;
        GameManager::Instance->AttemptChangeState(eGameState::GAME);
        bool fights = RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60);
        engine::RunFrames(60);
        return fights;
    }
    bool EnterRingWithTeam() {
        PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
        auto& story = *StoryModeProgressionData::Current();
        auto isOfTeams = [](const EpisodeNode& node) {
            return node.HasFight() && node.m_nodeFightList[0]->m_fightType == eFightType::FIGHT_TAG;
        };
        while (!isOfTeams(*story.GetCurrentNode())) story.HandleStoryModeProgression();
        return EnterRing();
    }
};
using GivingUp = InFight;
using Controls = InFight;
using AfterFight = InFight;

TEST_F(Controls, ASpecialMoveFollowsTheAttackDuringWhichItWasPressed) {
    ASSERT_TRUE(StartFight());
    auto* robot = Fight::Current().teams.GetCurrentPlayer();
    auto* opponent = Fight::Current().teams.GetCurrentOpponent();
    opponent->AIHandler()->SetEnabled(false);
    opponent->SetState(CharacterState::Stance, 0);
    Walkthrough::Hold(Key::D, 40);
    engine::RunFrames(60);
    robot->battleGauge->IncreamentBattleGaugeOnAttack(120);
    ASSERT_TRUE(RunUntil([&] { return robot->IsReadyToAct(); }, 3)) << "an attack may have been under way";
    Walkthrough::Hold(Key::J, 2);
    ASSERT_FALSE(robot->IsReadyToAct());
    Walkthrough::Hold(Key::Space, 2);
    // Rarely, the attack throws the opponent out of reach, and the special move misses.
    EXPECT_TRUE(RunUntil([&] { return robot->IsInSpecialMoveSuccess() || robot->IsInSpecialMoveFail(); }, 1));
}

// The text that explains this kind of match promises that the robot keeps its health.
TEST_F(Controls, ARobotOutsideTheRingKeepsItsHealth) {
    ASSERT_TRUE(Start() && EnterRingWithTeam());
    ZELTTagManager& teams = Fight::Current().teams;
    ZELTHealthManager& first = *teams.GetCurrentPlayer()->m_HealthManager;
    first.SetCurrentHealth(first.FullHealth() / 2);
    teams.SwapRobot(eRobotType::USER_ROBOT, 1, CharacterState::GetOut);
    ASSERT_TRUE(RunUntil([&] { return teams.PlayerTagTeam()->GetPlayerIndex() == 1; }, 10));
    const float left = first.CurrentHealth();
    engine::RunFrames(600);
    EXPECT_EQ(first.CurrentHealth(), left);
}

TEST_F(AfterFight, ContinuedTapsPressNoButton) {
    ASSERT_TRUE(StartFight());
    Fight::Current().teams.GetCurrentOpponent()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(Walkthrough::Fight(120));
    for (int taps = 0; taps < 8; ++taps)  // one tap a second
        Walkthrough::Hold(taps % 2 ? Key::PadEast : Key::Space), engine::RunFrames(54);
    EXPECT_TRUE(ui.CanPress("PanelGameResults", "OnButton_Continue"));
    engine::RunFrames(90);
    Walkthrough::Hold(Key::Space);
    EXPECT_TRUE(RunUntil([&] { return !ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 3));
}

TEST_F(AfterFight, AllPrizesAreShown) {
    ASSERT_TRUE(StartFight());
    auto& prize = MapPosition::Current().m_episodeNode->m_nodeFightList[0]->m_reward.m_ItemList;
    for (int kit = 0; kit < 10; ++kit) prize.emplace_back(eItemCategory::HEAL_REVIVE_KIT, kit, 0, 1);
    Fight::Current().teams.GetCurrentOpponent()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(Walkthrough::Fight(120));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 30));
    EXPECT_TRUE(engine::FindObject("Reward_9"));
}

// If the player continues before the notification could be read, it comes again in the menu.
TEST_F(AfterFight, ACompletedGoalIsShownWithTheResult) {
    ASSERT_TRUE(StartFight());
    PanelNotificationEvents::ForgetAll();
    PanelNotificationEvents::AddMessage("others", "Ada has joined", 1, 100);
    PanelNotificationEvents::AddQuestTask("goal", "Win a fight", "1/1", 0);
    Fight::Current().teams.GetCurrentOpponent()->m_HealthManager->SetCurrentHealth(1);
    auto tells = [](eNotificationType type) {
        auto& banner = PanelNotification::Instance;
        return banner && banner->Active() && banner->Shown() == type;
    };
    ASSERT_TRUE(Walkthrough::Fight(120));
    ASSERT_TRUE(RunUntil([&] { return tells(eNotificationType::QUEST); }, 30));
    EXPECT_EQ(UIManager::State(), UIManager::UIState::GAME);
    EXPECT_TRUE(ui.CanPress("PanelGameResults", "OnButton_Continue")) << "all prizes are visible";
    EXPECT_FALSE(ui.CanPress("PanelNotification", "OnButton_Open")) << "here the notification leads nowhere";
    ASSERT_TRUE(ui.Press("PanelGameResults", "OnButton_Continue"));
    for (auto type : {eNotificationType::DEFAULT, eNotificationType::QUEST}) {
        auto isTold = [&] {
            PopupManager::Instance->AttemptClosePopup();
            return UIManager::State() == UIManager::UIState::MENU && tells(type);
        };
        EXPECT_TRUE(RunUntil(isTold, 60)) << NameOf(type);
    }
}

TEST_F(AfterFight, ADefeatLeadsToAnUpgrade) {
    ASSERT_TRUE(StartFight());
    PlayerData::Instance->m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1});
    PlayedMap::Progress()->GetStreaks().losses = 2;
    auto* robot = Fight::Current().teams.GetCurrentPlayer();
    eCharacterNames name = robot->CharacterDetailsRef()->m_eNames;
    robot->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Upgrade"); }, 120));
    ASSERT_FALSE(Fight::Current().hasPlayerWon);
    EXPECT_NE(ui.Text("PanelGameResults", "labelDefeat").find(" again. "), std::string::npos) << "the third defeat";
    ui.Press("PanelGameResults", "OnButton_Upgrade");
    auto screen = [] {
        return UIManager::Instance ? dynamic_cast<PanelMenuSquadInfo*>(UIManager::Instance->_pnlMenuSquadInfo.Get())
                                   : nullptr;
    };
    ASSERT_TRUE(RunUntil([&] { return screen() && screen()->State() == eSquadInfoState::DETAILS; }, 30));
    EXPECT_EQ(screen()->Details().Character()->m_eNames, name);
}

TEST_F(AfterFight, AfterADefeatWithoutDamageTheTextDoesNotMentionAny) {
    ASSERT_TRUE(StartFight());
    PlayedMap::Progress()->GetStreaks().losses = 0;
    Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 120));
    EXPECT_EQ(ui.Text("PanelGameResults", "labelDefeat"), Localize("k_RESULT_DEFEAT_GUARD"));
}

TEST_F(AfterFight, AfterADefeatTheTextMentionsTheDamageDone) {
    ASSERT_TRUE(StartFight());
    PlayedMap::Progress()->GetStreaks().losses = 0;
    ZELTHealthManager& opponent = *Fight::Current().teams.GetCurrentOpponent()->m_HealthManager;
    opponent.SetCurrentHealth(opponent.FullHealth() / 2);
    Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 120));
    const std::string name = opponent.m_MyContender->robot->GetNameDisplay();
    EXPECT_EQ(ui.Text("PanelGameResults", "labelDefeat"), Localize("k_RESULT_DEFEAT_STORY", name, 70));
    EXPECT_EQ(ui.Text("PanelGameResults", "labelHealthLeft"), "") << "two different numbers would seem to disagree";
}

TEST_F(AfterFight, AfterADefeatTheTextNamesItsReason) {
    ASSERT_TRUE(StartFight());
    PlayedMap::Progress()->GetStreaks().losses = 0;
    MapPosition::Current().m_episodeNode->m_nodeFightList[0]->m_fightType = eFightType::FIGHT_1v1_TITLE;
    ZELTHealthManager& opponent = *Fight::Current().teams.GetCurrentOpponent()->m_HealthManager;
    const std::string name = opponent.m_MyContender->robot->GetNameDisplay();
    opponent.SetCurrentHealth(opponent.FullHealth());
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_TITLE"));
    opponent.SetCurrentHealth(opponent.FullHealth() / 2);
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_TITLE_DENTS", name, 70));

    auto own = Fight::Current().teams.PlayerTagTeam()->OnFloor();
    auto winner = Fight::Current().teams.OpponentTagTeam()->OnFloor();
    PlayedMap::Progress()->GetStreaks().losses = 3;
    const auto& fighter = Fight::Current().teams.OpponentTagTeam()->FightsOnFloor();
    fighter->classBonus = 0, winner->m_CharRating = 1;
    const auto edge = eCharacterColors((Number(winner->m_characterColors) + 4) % 6 + 1);
    for (auto& robot : PlayerData::Instance->AllCharacters()) robot->m_characterColors = edge;
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_CLASS", name, RobotTexts::GetClassName(edge)));
    for (auto& robot : PlayerData::Instance->AllCharacters()) robot->SetCurrentHealth(0);
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_AGAIN", name)) << "no other robot can fight";

    PlayedMap::Progress()->m_currentDifficultyIndex = 1;
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_HARD", Localize("k_DIFF_MEDIUM")));
    PlayedMap::Progress()->m_currentDifficultyIndex = 0;

    fighter->rating = 100'000;
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_TOO_WEAK", name));
    SquadUpgrade::NextLevels(*own, 1'000'000);
    PlayerInventory& things = *PlayerData::Instance->m_PlayerInventory;
    for (const CharacterRankUp& need : own->CurrentRank()->m_rankUpReq) {
        const Thing gear(eItemCategory::CHAR_RANKUP_MATERIAL, need.m_tier, need.MaterialFor(own->m_characterColors));
        if (int won = things.Count(gear)) things.Use(gear, won);  // earlier tests may have won some by chance
        EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_GEAR", name));
        for (int i = 0; i < need.m_quantity; ++i) things.Add(gear);
    }
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_TOO_WEAK", name));
    Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Upgrade"); }, 120));
}

TEST_F(AfterFight, AfterADefeatTheTextSuggestsToRepairAStrongRobotInsteadOfUpgradingAWeakOne) {
    ASSERT_TRUE(StartFight());
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::Karvanth, eCharacterNames::Ruzude})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
    player.m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1});
    auto strong = player.GetOwnedCharacterDetails(eCharacterNames::Karvanth, eRarity::STAR_4);
    auto winner = Fight::Current().teams.OpponentTagTeam()->OnFloor();
    const auto beaten = Fight::Current().teams.PlayerTagTeam()->FightsOnFloor(),
               stronger = Fight::Current().teams.OpponentTagTeam()->FightsOnFloor();
    beaten->rating = 1, stronger->rating = strong->m_CharRating;
    const std::string name = winner->GetNameDisplay();
    EXPECT_FALSE(DefeatText::WhomToRepair()) << "this robot could have fought";
    strong->SetCurrentHealth(0.1f * strong->m_Health);
    Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 120));
    EXPECT_EQ(ui.Text("PanelGameResults", "labelDefeat"),
              Localize("k_RESULT_DEFEAT_HURT", name, strong->GetNameDisplay()));
    EXPECT_FALSE(ui.CanPress("PanelGameResults", "OnButton_Upgrade"));
    FightSetup inEvent = Fight::Current().setup;
    inEvent.mode = eGameMode::PVE_EVENT;
    Fight::Prepare(inEvent, {beaten}, {stronger});
    EXPECT_EQ(DefeatText::Reason(), Localize("k_RESULT_DEFEAT_HURT_EVENT", name, strong->GetNameDisplay()))
        << "outside the event it isn't damaged";
}

TEST_F(AfterFight, AfterADefeatTheTextNamesTheOpponentThatHasWon) {
    ASSERT_TRUE(Start() && EnterRingWithTeam());
    ZELTTagManager& teams = Fight::Current().teams;
    teams.SwapRobot(eRobotType::OPPONENT_ROBOT, 1, CharacterState::GetOut);
    ASSERT_TRUE(RunUntil([&] { return teams.GetActiveOpponentIndex() == 1; }, 10));
    teams.opponentSwapLockTime = 1000;
    for (auto& robot : teams.OpponentTagTeam()->InFight()) robot->rating = 10'000;
    for (auto& robot : teams.PlayerTagTeam()->PlayerList()) robot->HealthMgr()->SetCurrentHealth(1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 180));
    const std::string winner = teams.OpponentTagTeam()->GetPlayerDetails(1)->GetNameDisplay();
    EXPECT_EQ(ui.Text("PanelGameResults", "labelDefeat"), Localize("k_RESULT_DEFEAT_TOO_WEAK", winner));
}

// Fights of several rounds leave no damage, and in an automatic fight the player can't have defended badly.
TEST_F(AfterFight, AfterADefeatTheTextSuggestsNoUselessRepairsAndNoBetterPlayInAutomaticFights) {
    ASSERT_TRUE(Start());
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    PlayedMap::Progress()->GetStreaks().losses = 0;
    FightSetup setup = Fight::Current().setup;
    setup.mode = eGameMode::PVE_EVENT, setup.matchType = eMatchType::BestOf3Rounds;
    const auto own = Fight::Current().teams.PlayerTagTeam()->PlayerDetails(),
               others = Fight::Current().teams.OpponentTagTeam()->PlayerDetails();
    own[0]->m_CharRating = others[0]->m_CharRating;  // an even fight
    for (bool isByItself : {true, false}) {
        Fight::Prepare(setup, own, others);
        Fight::Current().isByItself = isByItself;
        EXPECT_EQ(DefeatText::Reason(), Localize(isByItself ? "k_RESULT_DEFEAT_ALONE" : "k_RESULT_DEFEAT_GUARD"));
    }
}

// Another try after a defeat is free, so it must not bring the bonus again.
TEST_F(AfterFight, ATeamFromOneShowGetsItsBonusForOneDefeatUntilItWins) {
    ASSERT_TRUE(Start());
    const auto& all = CharMasterCollection::Instance().m_CharCollection;
    auto isMate = [&](auto& robot) {
        return robot->m_ShowType == all[0]->m_ShowType && robot->m_eNames != all[0]->m_eNames;
    };
    auto mate = std::ranges::find_if(all, isMate);
    ASSERT_NE(mate, all.end());
    std::vector<Ptr<CharacterDetails>> team;
    for (auto& robot : {all[0], *mate}) {
        PlayerData::Instance->AddedCharactersToOwnedList(robot->m_eNames, robot->m_characterRarity, 1);
        team.push_back(PlayerData::Instance->GetOwnedCharacterDetails(robot->m_eNames, robot->m_characterRarity));
    }
    auto paidFor = [&](bool won) {
        EXPECT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
        MapFight::SetFighters(team);
        std::int64_t before = PlayerData::Instance->m_wallet->Cash();
        Fight::Current().End(won);
        return PlayerData::Instance->m_wallet->Cash() - before;
    };
    PlayedMap::Progress()->GetStreaks().losses = 0;
    EXPECT_GT(paidFor(false), 0);
    EXPECT_EQ(paidFor(false), 0);
    EXPECT_GT(paidFor(true), 0);
    EXPECT_GT(paidFor(false), 0);
}

TEST_F(Controls, TheBackKeyOpensNothingDuringTheCountdown) {
    ASSERT_TRUE(Start() && NextStoryFight().Prepare() == NextStoryFight::Outcome::Ready);
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
    ASSERT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::Opening; }, 60));
    engine::RunFrames(60);
    ASSERT_EQ(Fight::Current().stage, Fight::Stage::Opening);
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(10);
    EXPECT_FALSE(ui.Find("PanelNotificationTextObject") || ui.Find("PanelGamePauseNew"));
    ASSERT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::On; }, 60));
    engine::RunFrames(30);
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(ShownWithin("PanelGamePauseNew", 2));
}

TEST_F(Controls, AFightWaitsWhileAPopupIsOpen) {
    auto tell = [this] {
        PopupManager::Tell("News", "The account plays elsewhere.");
        return ComesIn("PanelPopupOk");
    };
    ASSERT_TRUE(Start() && NextStoryFight().Prepare() == NextStoryFight::Outcome::Ready);
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
    engine::RunFrames(5);
    ASSERT_TRUE(tell());
    EXPECT_FALSE(RunUntil([] { return Fight::Current().IsGoingOn(); }, 20)) << "the fight is still being loaded";
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    ASSERT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::On; }, 60));
    ASSERT_TRUE(tell());
    EXPECT_EQ(Time::Scale(), 0);
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(ShownWithin("PanelGamePauseNew", 1));
}

TEST_F(Controls, AFightWaitsIfThePlayerCannotSteerYet) {
    ASSERT_TRUE(Start());
    struct {
        const char* what;
        std::function<void()> leave, comeBack;
    } cases[] = {
        {"another window", [] { Loop::Focus(false); }, [] { Loop::Focus(true); }},
        {"a hidden one", [] { Loop::Pause(true); }, [] { Loop::Pause(false); }},
        {"a game pad without power", [] { Input::FeedKey(Key::PadLeft, true), engine::Frame(), Input::LosePad(); },
         [] {}},
        {"a machine that has slept", [] { engine::Window::OnWake(); }, [] {}},
        {"a popup", [] { PopupManager::Tell("News", "It lies over the robots."); },
         [this] { Press("PanelPopupOk", "OnButton_Center"); }},
    };
    for (auto& [what, leave, comeBack] : cases) {
        ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
        GameManager::Instance->AttemptChangeState(eGameState::GAME);
        ASSERT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::Opening; }, 60));
        leave();
        engine::RunFrames(30);
        EXPECT_FALSE(ui.Find("PanelGamePauseNew")) << what;
        ASSERT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::On; }, 60));
        engine::RunFrames(5);
        EXPECT_EQ(Time::Scale(), 0) << what;
        comeBack();
        EXPECT_TRUE(ComesIn("PanelGamePauseNew")) << what;
        ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu") && Press("PanelPopupYesNo", "OnButton_Right"));
        ASSERT_TRUE(RunUntil([] { return UIManager::State() == UIManager::UIState::MENU; }, 20));
        engine::RunFrames(60);
    }
}

// Nobody pays for the repair of an undamaged robot.
TEST_F(Controls, BetweenRoundsThePlayerBuysWhatHelpsInTheNextOne) {
    ASSERT_TRUE(Start() && NextStoryFight().Prepare() == NextStoryFight::Outcome::Ready);
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    auto money = [&] { return wallet.Cash() + wallet.Gold(); };
    for (eCurrency currency : {eCurrency::Cash, eCurrency::Gold}) wallet.AttemptCredit(currency, 10'000);
    PlayerData::Instance->m_PlayerInventory->Add(Thing{eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT});
    MapPosition::Current().m_currentFight->m_matchType = eMatchType::RoundBaseFights;
    MapFight::SetFighters({PlayerData::Instance->GetTopCharacters(1)});
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
    float usual = 0;
    for (int round = 1; round <= 4; ++round) {
        ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
        ZELTTagManager& teams = Fight::Current().teams;
        teams.GetCurrentOpponent()->AIHandler()->SetEnabled(false);
        ZELTHealthManager& health = *teams.GetCurrentPlayer()->m_HealthManager;
        const float damage = teams.GetCurrentPlayer()->ContenderRef()->damage;
        if (round == 1) usual = damage;
        const bool hasBought = round == 3, isHurt = round > 1;
        EXPECT_EQ(damage > usual, hasBought) << round;
        EXPECT_TRUE(health.FactorHealth() == 1 || !hasBought);
        health.SetCurrentHealth(health.FullHealth() * (isHurt ? 0.5f : 1));
        Fight::Current().rounds.m_currentTime = 30;
        ASSERT_TRUE(ComesIn("PanelGameRoundEnd"));
        EXPECT_TRUE(ui.CanPress("PanelGameRoundEnd", "OnButton_Boost"));
        EXPECT_EQ(ui.CanPress("PanelGameRoundEnd", "OnButton_Health"), isHurt);
        EXPECT_EQ(ui.CanPress("PanelGameRoundEnd", "OnButton_Kits"), isHurt);
        for (const char* offer : {"OnButton_Boost", "OnButton_Health"}) {
            if (round != 2) continue;
            const auto before = money();
            ASSERT_TRUE(Press("PanelGameRoundEnd", offer));
            EXPECT_LT(money(), before) << offer;
            EXPECT_FALSE(ui.CanPress("PanelGameRoundEnd", offer));
        }
        if (round == 4) {
            ASSERT_TRUE(Press("PanelGameRoundEnd", "OnButton_Kits") && Press("PanelPopupRepair", "OnButton_Use"));
            engine::RunFrames(900);
            EXPECT_TRUE(ui.Find("PanelPopupRepair")) << "the next round waits for the player";
            EXPECT_GT(health.FactorHealth(), 0.5f);
            ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
        }
        ASSERT_TRUE(Press("PanelGameRoundEnd", "OnButton_Next"));
    }
}

TEST_F(Controls, AKeyPressedInThePauseSwapsNoRobots) {
    ASSERT_TRUE(Start() && EnterRingWithTeam());
    ZELTTagManager& teams = Fight::Current().teams;
    teams.GetCurrentOpponent()->AIHandler()->SetEnabled(false);
    ASSERT_TRUE(RunUntil([&] { return teams.CanTagNow(eRobotType::USER_ROBOT, 1); }, 20));
    for (Key key : {Key::Escape, Key::Tab, Key::Escape}) Walkthrough::Hold(key), engine::RunFrames(60);
    engine::RunFrames(120);
    ASSERT_EQ(GameStateMachine::State, ZELTGameState::Fight_With_AI);
    EXPECT_EQ(teams.GetActivePlayerIndex(), 0);
    Walkthrough::Hold(Key::Tab);
    EXPECT_TRUE(RunUntil([&] { return teams.GetActivePlayerIndex() == 1; }, 5));
}

TEST_F(GivingUp, ClosingTheProgramCostsHealthOnlyAfterTheFirstHit) {
    ASSERT_TRUE(Start());
    for (bool isStruck : {false, true}) {
        const UnFinishedFightData& cutOff = *PlayerProgressionData::Instance->m_unFinishedFightData;
        ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
        const SquadInfo fighter = Fight::Current().teams.PlayerTagTeam()->GetPlayerDetails(0)->Info();
        GameManager::Instance->AttemptChangeState(eGameState::GAME);
        ASSERT_TRUE(RunUntil([&] { return !cutOff.m_squad.empty(); }, 60));
        ASSERT_TRUE(RunUntil([&] { return !cutOff.m_isBeforeFirstBlow || !isStruck; }, 120));
        EXPECT_EQ(!PlayedFight::PriceOfClosing().empty(), isStruck) << "the player is told so";
        ASSERT_TRUE(StartAgain());
        auto robot = PlayerData::Instance->GetOwnedCharacterDetails(fighter.ID, fighter.Rarity);
        ASSERT_TRUE(robot);
        EXPECT_EQ(robot->IsHurt(), isStruck);
    }
}

// If too few robots could fight after that, the game repairs all of them for the next try.
TEST_F(GivingUp, IsOnlySaidToCostHealthIfThatIsNotRepairedForFree) {
    ASSERT_TRUE(StartFight());
    const UnFinishedFightData& cutOff = *PlayerProgressionData::Instance->m_unFinishedFightData;
    ASSERT_TRUE(RunUntil([&] { return !cutOff.m_isBeforeFirstBlow; }, 120));
    for (bool isRepaired : {false, true}) {
        for (auto& robot : PlayerData::Instance->AllCharacters())
            robot->SetHealthFactor(isRepaired ? 0 : 1, eGameMode::STORY_MODE);
        Walkthrough::Hold(Key::Escape);
        ASSERT_TRUE(ComesIn("PanelGamePauseNew"));
        EXPECT_EQ(ui.Text("PanelGamePauseNew", "labelPrice") == Localize("k_PAUSE_CLOSED_REPAIRED"), isRepaired);
        ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu"));
        EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelInfo"),
                  Localize(isRepaired ? "k_POP_QUIT_GAME_INFO_REPAIRED" : "k_POP_QUIT_GAME_INFO"));
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left") && Press("PanelGamePauseNew", "OnButton_Resume"));
        engine::RunFrames(60);
    }
}

TEST_F(GivingUp, WorksWithKeysAlone) {
    ASSERT_TRUE(StartFight());
    // Opens the pause, shows the frame around "Fight on", goes from there to "Leave", and presses that.
    for (Key key : {Key::Escape, Key::Left, Key::Left, Key::Left, Key::Return}) {
        Walkthrough::Hold(key);
        engine::RunFrames(30);
    }
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5));
    engine::RunFrames(30);
    Walkthrough::Hold(Key::Return);  // in this question, Return alone keeps the player in the fight
    EXPECT_TRUE(ShownWithin("PanelGamePauseNew", 1) && InitBaseGame::Instance());
    for (Key key : {Key::Return, Key::Right, Key::Return}) {
        engine::RunFrames(30);
        Walkthrough::Hold(key);
    }
    EXPECT_TRUE(RunUntil([] { return !InitBaseGame::Instance(); }, 20));
}

TEST_F(AfterFight, AWonFightIsSavedEvenIfTheProgramEndsAtOnce) {
    ASSERT_TRUE(StartFight());
    const auto place = StoryPlace();
    ZELTTagManager& teams = Fight::Current().teams;
    InitBaseGame::OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 5);
    engine::RunFrames(5);
    ASSERT_TRUE(StartAgain());
    EXPECT_NE(StoryPlace(), place);
}

TEST_F(AfterFight, AWonFightCannotBePausedOrGivenUp) {
    ASSERT_TRUE(StartFight());
    const auto place = StoryPlace();
    auto back = [] { UIManager::Instance->OnInput_Back(), engine::RunFrames(5); };
    back();
    EXPECT_EQ(UIManager::StateGame(), UIManager::GameState::PAUSE);
    back();
    Fight::Current().teams.GetCurrentOpponent()->m_HealthManager->SetCurrentHealth(0);
    back();
    EXPECT_NE(UIManager::StateGame(), UIManager::GameState::PAUSE);
    ASSERT_TRUE(StartAgain());  // the player closes and restarts the program
    EXPECT_NE(StoryPlace(), place);
}

TEST_F(AfterFight, ThePlayerCanPauseWhileTearingAPartOff) {
    ASSERT_TRUE(StartFight());
    Fight::Current().teams.GetCurrentOpponent()->m_HealthManager->SetCurrentHealth(0);
    PanelGameZeltQTEEvents::OnStartRipOffQteEvent();
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameZeltQTE", "BubbleTapAction"); }, 10));
    Walkthrough::Hold(Key::Escape);
    ASSERT_TRUE(ShownWithin("PanelGamePauseNew", 1));
    EXPECT_FALSE(ui.CanPress("PanelGamePauseNew", "OnButton_Menu")) << "the fight is won";
    engine::RunFrames(300);
    Walkthrough::Hold(Key::Escape);
    engine::RunFrames(30);
    EXPECT_TRUE(ui.CanPress("PanelGameZeltQTE", "BubbleTapAction"));
}

TEST_F(GivingUp, EndsTheFightOnceAndTimeRunsNormallyInTheMenu) {
    ASSERT_TRUE(StartFight());

    auto* player = Fight::Current().teams.GetCurrentPlayer();
    player->Get<AnimationEvents>()->SlowMotionEffectFor("5");  // as during a special move
    UIManager::OnGameUITransitionEvent(UIManager::GameState::PAUSE);
    engine::RunFrames(60);
    EXPECT_EQ(Time::Scale(), 0);
    ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(RunUntil([] { return !InitBaseGame::Instance(); }, 20));
    engine::RunFrames(30);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Controls, TheBackKeyLeadsFromARobotsAbilitiesToItsCard) {
    ASSERT_TRUE(StartFight());
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelGamePauseNew", 2));
    PanelGamePauseNew::OnTeamInfoEvent(false, 0);
    for (auto [button, list] : {std::pair("OnButton_Left", "PanelPopupSynergy"),
                                {"OnButton_Center", "PanelPopUpAbility"},
                                {"OnButton_Right", "PanelPopupMoves"}}) {
        ASSERT_TRUE(ComesIn("PanelPopupTeamInfo")) << list;
        ASSERT_TRUE(Press("PanelPopupTeamInfo", button));
        ASSERT_TRUE(ComesIn(list));
        Walkthrough::Hold(Key::Escape);
    }
    ASSERT_TRUE(ComesIn("PanelPopupTeamInfo"));
    Walkthrough::Hold(Key::Escape);
    EXPECT_TRUE(RunUntil([] { return !PopupManager::Instance->PopupActive(); }, 2));
    EXPECT_TRUE(ui.Find("PanelGamePauseNew"));
}

TEST_F(Controls, InARingTheListOfMovesShowsTheDamageOfTheRobotsCards) {
    ASSERT_TRUE(Start());
    StoryModeProgressionData::Current()->GetCurrentNode()->m_nodeFightList.at(0)->m_matchType = eMatchType::ELIMINATION;
    ASSERT_TRUE(EnterRing());
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelGamePauseNew", 2));
    PanelGamePauseNew::OnTeamInfoEvent(true, 0);
    ASSERT_TRUE(ComesIn("PanelPopupTeamInfo") && Press("PanelPopupTeamInfo", "OnButton_Right"));
    ASSERT_TRUE(ComesIn("PanelPopupMoves"));
    const std::string shown = ui.Text("PanelPopupMoves", "labelDamage");
    Walkthrough::Hold(Key::Escape);
    ASSERT_TRUE(Press("PanelPopupTeamInfo", "OnButton_Close") && Press("PanelGamePauseNew", "OnButton_Resume"));

    ControlsScript &robot = RingMatch::Current()->Player(), &other = robot.Other();
    const ZELTHealthManager& health = *other.Robot().m_HealthManager;
    Destroy(other.Get<BrakkaRandomAI>());
    robot.Energy().fillEnergy();
    robot.Robot().ContenderRef()->critPercent = 0;
    for (auto* side : {&robot, &other}) {  // removes their abilities, which work by chance
        side->Robot().ContenderRef()->m_MyAbilities.clear();
        side->Robot().ContenderRef()->m_MySigMoveAbilities.clear();
    }
    ASSERT_TRUE(RunUntil([&] { return robot.Press(eButton::MOVE_1), robot.Role() == eRingRole::Performing; }, 20));
    const float before = health.CurrentHealth();
    ASSERT_TRUE(RunUntil([&] { return robot.Role() != eRingRole::Performing; }, 20));
    EXPECT_EQ(shown, std::to_string(int(before - health.CurrentHealth())));
}

using WithoutNetwork = OnService;
TEST_F(WithoutNetwork, AFightStillBeginsIfTheConnectionIsLostWhileItLoads) {
    ASSERT_TRUE(OpenEvents());  // on the way, the player signs in
    const_cast<GameSwitches&>(GameSwitches::Now()).m_checkInternetInGame = true;
    // `isTold`: whether a popup tells of the lost connection while the fight is still loading.
    for (bool isTold : {true, false}) {
        // Prepares the fight twice: then its arena counts as known, and the camera doesn't show it first.
        for (int time : {1, 2}) ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready) << time;
        GameManager::Instance->AttemptChangeState(eGameState::GAME);
        ASSERT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::FIGHT; }, 20));
        SetOnlineForTests(false);
        if (isTold) AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::Offline, "");
        engine::RunFrames(60);
        SetOnlineForTests({});
        if (isTold) {
            EXPECT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
        }
        EXPECT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::On; }, 60)) << isTold;
        EXPECT_TRUE(ComesIn("PanelGamePauseNew") && Press("PanelGamePauseNew", "OnButton_Resume"));
        EXPECT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 5)) << isTold;
        PlayedFight::Leave();
        ASSERT_TRUE(RunUntil([] { return UIManager::State() == UIManager::UIState::MENU; }, 20));
        engine::RunFrames(60);
    }
}
