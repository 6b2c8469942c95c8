#include <fstream>

#include "GameScenes.h"
#include "Test.h"
#include "Ui.h"
#include "config/Localization.h"
#include "core/ProgressionTypes.h"
#include "engine/base/Dates.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/net/Http.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"
#include "fight/audio/AudioManager.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "hub/Permission.h"
#include "hub/ShortcutManager.h"
#include "platform/internet/Online.h"
#include "platform/manager/QVZuvioManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/story/NextStoryFight.h"
#include "tester/Walkthrough.h"
#include "ui/events/TutorialEvents.h"

namespace {

Ui ui;

bool ShownWithin(std::string_view panel, float seconds) {
    return RunUntil([&] { return ui.Find(panel) != nullptr; }, seconds);
}

void Start() {
    // Lets each frame wait for the service, which answers in real time, while frames are faster.
    engine::Http::SetFrameWait(5);
    GameScenes::Register();
    Scenes::Load("_Intro");
}

// As if the player had closed the game and started it again.
void StartAgain() {
    engine::Reset();
    Scenes::Load("_Intro");
}

// Finishes the lessons up to this one by pressing only the Return key. Returns true if that works.
bool LearnsTo(eTutorial step) {
    auto& steps = *PlayerProgressionData::Instance->m_tutorial;
    for (int left = 120; left-- && !steps.GetTutorialComplete(step); engine::RunFrames(45))
        Walkthrough::Hold(engine::Key::Return);
    return steps.GetTutorialComplete(step);
}

struct Belongings {
    std::int64_t cash;
    int xp;
    std::size_t robots;
    eStatus nextNode;  // status of the first node in the second episode
    bool operator==(const Belongings&) const = default;

    static Belongings Now() {
        PlayerData& player = *PlayerData::Instance;
        auto story = PlayerProgressionData::Instance->GetStoryModeData(-1);
        return {player.m_wallet->Cash(), int(player.m_XpLevels->m_CurrentTotalXp), player.m_ownedCharacters.size(),
                story->GetNodeStatus(-1, 0, 1, 0, 0)};
    }
};

TEST(Road, ANewPlayerWinsTheFirstFightAndKeepsTheProgress) {
    Start();
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
    engine::RunFrames(30);
    ASSERT_TRUE(ui.Press("PanelMenuEula", "OnButton_Accept"));
    ASSERT_TRUE(RunUntil([] { return GameManager::State() == eGameState::GAME; }, 20))
        << "the first fight must come before the menu";
    ASSERT_TRUE(Walkthrough::Fight(300));
    engine::RunFrames(120);
    ASSERT_TRUE(ui.Press("PanelGameResults", "OnButton_Continue"));
    ASSERT_TRUE(ShownWithin("PanelPopupItemReward", 20)) << "the episode must give a reward";
    engine::RunFrames(60);
    ASSERT_TRUE(ui.Press("PanelPopupItemReward", "OnButton_Center"));
    ASSERT_TRUE(LearnsTo(eTutorial::LOOT_1));
    EXPECT_TRUE(ShownWithin("PanelMenuStory", 10)) << "the tutorial must lead to the next fight";
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::STORY_1);

    Belongings before = Belongings::Now();
    EXPECT_GT(before.cash, 0);
    EXPECT_GT(before.xp, 0);
    EXPECT_EQ(before.robots, 2u);
    EXPECT_EQ(before.nextNode, eStatus::ACTIVE);

    auto& silent = AudioManager::Instance()->MissingSounds();
    EXPECT_TRUE(silent.empty()) << *silent.begin();

    StartAgain();
    ASSERT_TRUE(ShownWithin("PanelMenuIntro", 20)) << "a player between two lessons must start in the menu";
    EXPECT_EQ(Belongings::Now(), before);

    PlayerProgressionData::Instance->m_tutorial->SetTutorialCompleteAll();
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    StartAgain();
    ASSERT_TRUE(ShownWithin("PanelMenuIntro", 20)) << "after the tutorial the game must start in the menu";
    EXPECT_EQ(Belongings::Now(), before);

    // An opponent that has lost a fifth of its health begins the next fight without it.
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    auto opponent = MapPosition::Current().m_currentFight->GetAllOpponents()[0];
    float left = std::trunc(0.8f * opponent->m_Health);
    EXPECT_GT(opponent->CurrentHealth(), left);
    PlayerProgressionData::Instance->GetStoryModeData(-1)->SetOpponentHealthAfterFight(0, 0, 0, 0, left);
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    EXPECT_EQ(MapPosition::Current().m_currentFight->GetAllOpponents()[0]->CurrentHealth(), left);

    // A robot deals more damage when its class beats that of the opponent.
    PlayerData& player = *PlayerData::Instance;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (CharacterDetails::checkClassBonus(robot->m_characterColors, opponent->m_characterColors) != 1) continue;
        player.AddedCharactersToOwnedList(robot->m_eNames, robot->m_characterRarity, 1);
        auto own = player.GetOwnedCharacterDetails(robot->m_eNames, robot->m_characterRarity);
        for (auto& other : player.GetTopCharacters(10))
            if (other != own) other->SetCurrentHealth(0.3f * other->m_Health);
        break;
    }
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    const auto& fighter = Fight::Current().teams.PlayerTagTeam()->InFight()[0];
    EXPECT_GT(fighter->damage, PlayedMap::StatsOfOwn(*fighter->robot).damage);
    EXPECT_LT(Fight::Current().teams.OpponentTagTeam()->InFight()[0]->classBonus, 0);

    ShortcutManager::SetLaunchScreen("STORY");
    StartAgain();
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 20)) << "a start from a shortcut must not wait for a touch";

    // The menu shows the oldest news first. This news gets a time one minute ahead, so that it isn't too old when its
    // turn comes.
    const COwnedCharacter& robot = *PlayerData::Instance->m_ownedCharacters.begin()->second;
    Json news = Json::Object({{"PlayerName", "Ann"},
                              {"GachaType", "PREMIUM"},
                              {"eCharacterNames", std::string(NameOf(robot.m_CharacterName))},
                              {"eRarity", std::string(NameOf(robot.m_RarityType))}});
    Json posted = Json::Object(), message = Json::Object(), messages = Json::Object(), store = Json::Object();
    posted.Set("data", news.Print());
    message.Set("data", posted.Print());
    message.Set("timestamp", std::to_string(DateTime::Now().UnixSeconds() + 60));
    messages.Set("x", message);
    store.Set("messages", messages);
    ASSERT_TRUE(Files::Keep(QVZuvioManager::GetQVPluginsDataFolderPath() + "/TickerSystem/ticker.json", store.Print()));
    auto isTold = [] {
        return ui.Find("PanelNotification") &&
               ui.Text("PanelNotification", "labelMessageAnnouncement").starts_with("Ann found");
    };
    EXPECT_TRUE(RunUntil(isTold, 120)) << "the news about Ann didn't come";
}

TEST(Alone, ANewPlayerCanStartWithoutTheService) {
    setenv("GAME_SERVICE", "http://127.0.0.1:9", 1);  // no service answers there
    Start();
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
    EXPECT_TRUE(Walkthrough::EnterFight(60));
}

TEST(Offline, TheStartContinuesWhenTheNetworkReturns) {
    SetOnlineForTests(false);
    Start();
    ASSERT_TRUE(RunUntil([] { return ui.CanPress("PanelPopupOk", "OnButton_Center"); }, 20));
    engine::RunFrames(30);
    auto says = [](const char* key) { return ui.Text("PanelPopupOk", "labelInfo") == Localize(key); };
    ASSERT_TRUE(ui.Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(says("k_POP_NETWORK_CONNECT")) << "the popup must say that the game tries again";
    EXPECT_TRUE(RunUntil([&] { return says("k_POP_NETWORK_INACTIVE"); }, 2));
    SetOnlineForTests({});
    EXPECT_TRUE(ShownWithin("PanelMenuEula", 20));
}

TEST(Offline, TwoRetriesAtTheSameTimeCountAsOne) {
    Start();
    auto starts = [] { return GameManager::Instance && GameManager::Instance->IsRoutineRunning("EveryTimeExecution"); };
    ASSERT_TRUE(RunUntil(starts, 20));
    SetOnlineForTests(false);
    ASSERT_TRUE(RunUntil([] { return ui.CanPress("PanelPopupOk", "OnButton_Center"); }, 5));
    auto says = [](const char* key) { return ui.Text("PanelPopupOk", "labelInfo") == Localize(key); };
    ui.Press("PanelPopupOk", "OnButton_Center");
    engine::RunFrames(45);
    EXPECT_TRUE(says("k_POP_NETWORK_CONNECT"));
    ui.Press("PanelPopupOk", "OnButton_Center");
    EXPECT_TRUE(RunUntil([&] { return says("k_POP_NETWORK_INACTIVE"); }, 0.5));
    SetOnlineForTests({});
}

TEST(Offline, QuittingDuringTheStartKeepsTheReminders) {
    const std::string list = Files::DataFolder() + "/reminders.json";
    ASSERT_TRUE(Files::WriteWhole(list, R"({"reminders": []})"));
    Permission::Set(Permission::Kind::Reminders, true);
    SetOnlineForTests(false);
    Start();
    ASSERT_TRUE(RunUntil([] { return ui.CanPress("PanelPopupOk", "OnButton_Center"); }, 20));
    GameManager::Instance->Quitting();
    EXPECT_TRUE(Files::Exists(list));
    SetOnlineForTests({});
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
    EXPECT_FALSE(Files::Exists(list)) << "a running game must replace the old reminders";
}

TEST(Updates, OnlyTheFirstStartOfANewVersionCountsAsAnUpdate) {
    Start();
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
    PlayerData::Instance->m_buildVersion = "0.9.0";
    PlayerSaveData::Instance->Save(SaveTo::Service);
    for (bool updated : {true, false}) {
        StartAgain();
        ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
        EXPECT_EQ(GameManager::Instance->m_updateVersionLaunch, updated);
        EXPECT_EQ(PlayerData::Instance->m_prevBuildVersion, "0.9.0");
    }
}

TEST(FirstFight, AtMostADozenBlowsChargeTheSpecialMove) {
    Start();
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
    engine::RunFrames(30);
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_TRUE(ShownWithin("PanelPopupYesNo", 1)) << "Escape must ask whether to leave the game";
    Walkthrough::Hold(engine::Key::Escape);
    ASSERT_TRUE(Walkthrough::EnterFight(60));
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_TRUE(ShownWithin("PanelGamePauseNew", 1)) << "the player must be able to pause a lesson";
    engine::RunFrames(30);
    Walkthrough::Hold(engine::Key::Escape);
    auto charges = [] { return TutorialEvents::TutorialControlState() == eTutorialControlState::FILL_SP1; };
    for (int left = 300; left-- && !charges();) Walkthrough::Fight(0.01f);
    ASSERT_TRUE(charges());
    int blows = 0;
    for (; blows < 40 && charges(); ++blows) Walkthrough::Hold(engine::Key::J, 40);
    EXPECT_GE(blows, 5);
    EXPECT_LE(blows, 12) << "the partner must return fast enough for the next blow";

    auto share = [] {
        return Fight::Current().teams.GetActiveOpponentControlScript()->m_HealthManager->FactorHealth();
    };
    auto isToBeFinished = [] { return TutorialEvents::TutorialControlState() == eTutorialControlState::FINISH; };
    for (int left = 300; left-- && !isToBeFinished();) Walkthrough::Fight(0.01f);
    ASSERT_TRUE(isToBeFinished());
    EXPECT_GT(share(), 0.9f) << "the partner must be healthy before the special move";
    auto isAsked = [] {
        return ui.Text("PanelIngameTutorial", "m_tutorialLabel") == Localize("K_TutorialControlState_FINISH");
    };
    auto isInMove = [] { return Fight::Current().teams.GetActivePlayerControlScript()->IsInSpecialMoveSuccess(); };
    for (int left = 600; left-- && isInMove(); engine::RunFrames(1))
        ASSERT_FALSE(isAsked()) << "the text came before the end of the special move";
    engine::RunFrames(200);
    EXPECT_TRUE(isAsked());
    EXPECT_LT(share(), 0.25f) << "the special move must leave the partner almost beaten";
    EXPECT_GT(share(), 0.1f);
}

// Plays with the keyboard only: the guided fights, the one after them, and the rewards between them.
TEST(StoryRoad, TheKeyboardLeadsFromFightToFight) {
    Start();
    Random::Game.Seed(2), Random::Show.Seed(1);  // keys are pressed at random, which loses a fight with some seeds
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
    eTutorial steps[] = {eTutorial::GAMEPLAY_1, eTutorial::GAMEPLAY_2, eTutorial::GAMEPLAY_3, eTutorial::NONE};
    for (eTutorial step : steps) {
        ASSERT_TRUE(Walkthrough::EnterFight(90));
        EXPECT_EQ(TutorialEvents::Tutorial(), step);
        EXPECT_TRUE(Walkthrough::Find("PanelGameNotification")) << "the fight doesn't show the effect of blows";
        ASSERT_TRUE(Walkthrough::Fight(300)) << NameOf(step);
    }
}

std::size_t MemoryInUse() {
    std::ifstream file("/proc/self/statm");
    std::size_t total = 0, resident = 0;
    file >> total >> resident;
    return resident * 4096;
}

#ifdef __SANITIZE_ADDRESS__
constexpr double Room = 256e6;  // bytes; the address sanitizer keeps freed memory for a while
#else
constexpr double Room = 8e6;
#endif

TEST(Restarts, RestartsDoNotLeakMemory) {
    Start();
    int restarts = std::getenv("TEST_LONG") ? 100 : 12;
    std::size_t early = 0;
    for (int i = 0; i < restarts; ++i) {
        ASSERT_TRUE(ShownWithin("PanelMenuEula", 20)) << "start " << i;
        StartAgain();
        if (i == restarts / 3) early = MemoryInUse();
    }
    EXPECT_LT(double(MemoryInUse()), double(early) + Room) << "bytes more than after a third of the starts";
}

}  // namespace
