// The whole game with its own service: started, played, and restarted.
#include <algorithm>
#include <atomic>
#include <set>
#include <thread>

#include "Asked.h"
#include "ForeignFolder.h"
#include "GameScenes.h"
#include "Test.h"
#include "config/inbox/Inbox.h"
#include "config/inbox/PluginsCloudPref.h"
#include "config/inbox/Reward.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/net/Tcp.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/UIInput.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "localservice/LocalService.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/ItemCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "platform/manager/PlayerKey.h"
#include "platform/manager/ProjectManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TutorialProgressionData.h"
#include "player/items/Gacha.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "progression/OpponentData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusSearch.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelNotificationEvents.h"

using S = QV_AsyncMultiplayer;

namespace {

struct GameStart : testing::Test {
    void SetUp() override {
        engine::Reset();
        engine::FileWriter::Flush();
        for (const std::string& file : Files::List(Files::DataFolder(), true))
            Files::Remove(Files::DataFolder() + "/" + file);
        Settings::Reload();
        engine::Http::SetFrameWait(5);
        if (std::getenv("LOGALL")) Log::SetConsoleLevel(Log::Level::Info);
        GameScenes::Register();
        Scenes::Load("_Intro");
        ASSERT_TRUE(Started());
    }
    void TearDown() override { engine::Reset(); }

    static bool Started() {
        return RunUntil([] { return UIManager::InitializationComplete && GameManager::Instance; }, 30);
    }
    static bool HasMail(const std::string& title) {
        return std::ranges::any_of(InboxMessage::All(),
                                   [&](auto& message) { return message.m_RefRewardMsg->rewardName == title; });
    }
    static PlayerWallet& Wallet() { return *PlayerData::Instance->m_wallet; }
    static void SaveAndSend() {
        PlayerSaveData& save = *PlayerSaveData::Instance;
        save.Save(SaveTo::ServiceNow);
        EXPECT_TRUE(RunUntil([&] { return !save.IsSending(); }, 30));
    }
    static void EndAndLoseTheSave() {
        engine::Reset();
        engine::FileWriter::Flush();
        for (const std::string& file : Files::List(Files::DataFolder()))
            if (file.starts_with("player.save")) Files::Remove(Files::DataFolder() + "/" + file);
    }
    // Restarts the game as on a new machine, which only knows the name of the account.
    static void MoveToAnotherMachine(const std::string& name) {
        EndAndLoseTheSave();
        Settings::DeleteAll();
        if (!name.empty()) S::SaveLogin(name, "", QV_Login_Type::UserName);
        Scenes::Load("_Intro");
        ASSERT_TRUE(Started());
    }
    static bool Press(const char* popup, const char* button) {
        return RunUntil([=] { return Walkthrough::Press(popup, button).empty(); }, 30);
    }
    static void BecomeAnAccount(const std::string& name) {
        AsyncGameManager::Instance->ShowLoginPopUp(false);
        engine::RunFrames(30);
        UIInput::Selected()->Type("R!");
        EXPECT_EQ(Walkthrough::Press("PanelPopupLogin", "OnButton_Create"),
                  "OnButton_Create of PanelPopupLogin is disabled");
        UIInput::Selected()->Erase();
        UIInput::Selected()->Type(name);
        ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
        ASSERT_TRUE(RunUntil([] { return S::IsInitialized() && !S::IsBusy(); }, 30));
    }
    static void ChangeTo(const std::string& name) {
        Ref<GameManager> before = GameManager::Instance;
        AsyncGameManager::Instance->RestartGame(name);
        ASSERT_TRUE(RunUntil([&] { return !before; }, 30));
        ASSERT_TRUE(Started());
        EXPECT_EQ(S::userName, name);
    }
};

TEST_F(GameStart, ALocalGameBecomesAnAccountThatOtherMachinesFind) {
    EXPECT_TRUE(GameManager::IsLocalProfile);
    Wallet().AttemptCredit(eCurrency::Gold, 77);
    std::int64_t gold = Wallet().Gold();

    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    BecomeAnAccount("Rusty");
    EXPECT_FALSE(GameManager::IsLocalProfile);
    EXPECT_EQ(AsyncGameManager::GetUserName(), "Rusty");
    EXPECT_EQ(Wallet().Gold(), gold);
    Wallet().AttemptCredit(eCurrency::Gold, 5);
    SaveAndSend();

    MoveToAnotherMachine("Rusty");
    EXPECT_EQ(AsyncGameManager::GetUserName(), "Rusty");
    EXPECT_EQ(Wallet().Gold(), gold + 5);
}

TEST_F(GameStart, AnotherMachineGetsThePlayersLevelAndProgress) {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    BecomeAnAccount("Cog");
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, 6)));
    EXPECT_EQ(levels.m_CurrentXpLevel, 6);
    double gained = PlayerSaveData::Instance->m_fOverAllGameProgressionCount;
    EXPECT_GT(gained, 5);
    SaveAndSend();

    MoveToAnotherMachine("Cog");
    EXPECT_EQ(S::Instance->player->profileScores->level, 6);
    EXPECT_NEAR(PlayerSaveData::Instance->m_fOverAllGameProgressionCount, gained, 1e-5);
}

TEST_F(GameStart, MoneyFromALootCaseArrivesOnceIfTheProgramEndsAfterTheDraw) {
    ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    items.AddGacha(GachaType::CASH, 1);
    std::int64_t cash = Wallet().Cash();
    LootRoll drawn = items.ClaimGacha(items.GetGacha(GachaType::CASH));
    ASSERT_TRUE(drawn);
    SaveAndSend();
    EXPECT_EQ(Wallet().Cash(), cash) << "the money is paid after the player has seen it";

    for (int run = 0; run < 2; ++run) {
        engine::Reset();
        Scenes::Load("_Intro");
        ASSERT_TRUE(Started());
        EXPECT_EQ(Wallet().Cash(), cash + drawn.item->m_quantity) << "in run " << run;
    }
}

TEST_F(GameStart, TheGameStartsEvenIfTheServiceCannotReadItsFile) {
    engine::Reset();
    Files::Remove(Files::DataFolder() + "/service.jsonl");
    ASSERT_TRUE(Files::MakeFolder(Files::DataFolder() + "/service.jsonl"));
    ExpectError("it remembers nothing");
    Scenes::Load("_Intro");
    EXPECT_TRUE(Started());
    engine::Reset();
    Files::Remove(Files::DataFolder() + "/service.jsonl");
}

TEST_F(GameStart, ANewGameKeepsNothingOfTheOldOne) {
    std::int64_t atFirst = Wallet().Gold();
    Wallet().AttemptCredit(eCurrency::Gold, 77);
    Ref<GameManager> before = GameManager::Instance;
    AsyncGameManager::Instance->RestartGame("");
    ASSERT_TRUE(RunUntil([&] { return !before; }, 30));
    ASSERT_TRUE(Started());
    EXPECT_EQ(Wallet().Gold(), atFirst);
}

TEST_F(GameStart, UnsentProgressIsSentAfterTheNextStart) {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    BecomeAnAccount("Volt");
    SaveAndSend();
    Wallet().AttemptCredit(eCurrency::Gold, 7);
    std::int64_t gold = Wallet().Gold();
    PlayerSaveData::Instance->m_fOverAllGameProgressionCount += 1;
    PlayerSaveData::Instance->Save(SaveTo::Disk);

    engine::Reset();
    Scenes::Load("_Intro");
    ASSERT_TRUE(Started());
    EXPECT_EQ(Wallet().Gold(), gold);
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    engine::RunFrames(2);
    ASSERT_TRUE(RunUntil([] { return !PlayerSaveData::Instance->IsSending(); }, 30));
    MoveToAnotherMachine("Volt");
    EXPECT_EQ(Wallet().Gold(), gold);
}

// A player who signs in plays his own game, and the other player's save is kept.
TEST_F(GameStart, TwoAccountsOnOneMachineStaySeparate) {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    std::int64_t atFirst = Wallet().Gold();
    Wallet().AttemptCredit(eCurrency::Gold, 77);
    PlayerProgressionData::Instance->m_storyMode->m_totalEpisodesPlayed = 5;
    BecomeAnAccount("Ana");
    PluginsCloudPref::SetStringInCloud("17_isCollected", "yes");
    InboxMessage::Push("For Ana", "", {});
    SaveAndSend();
    ChangeTo("Bot_07");  // this account has never saved
    EXPECT_FALSE(HasMail("For Ana"));
    InboxMessage::Push("For the other", "", {});
    EXPECT_EQ(PluginsCloudPref::GetStringFromCloud("17_isCollected"), "");
    EXPECT_EQ(Wallet().Gold(), atFirst);
    EXPECT_EQ(PlayerProgressionData::Instance->m_storyMode->m_totalEpisodesPlayed, 0);
    // Only saved on this machine, because a beginner's progress isn't sent to the service yet.
    Wallet().AttemptCredit(eCurrency::Gold, 5);
    ChangeTo("Ana");
    EXPECT_EQ(Wallet().Gold(), atFirst + 77);
    EXPECT_TRUE(HasMail("For Ana"));
    EXPECT_FALSE(HasMail("For the other"));
    EXPECT_EQ(PlayerProgressionData::Instance->m_storyMode->m_totalEpisodesPlayed, 5);
    EXPECT_EQ(PluginsCloudPref::GetStringFromCloud("17_isCollected"), "yes");
    ChangeTo("Bot_07");
    EXPECT_EQ(Wallet().Gold(), atFirst + 5);
    EXPECT_TRUE(HasMail("For the other"));
    EXPECT_FALSE(HasMail("For Ana"));
}

TEST_F(GameStart, ARefusedStartShowsAnErrorAndCanBeRepeated) {
    for (const char* account : {"", "Bot_07"}) {
        EndAndLoseTheSave();
        Settings::DeleteAll();
        S::SaveLogin(account, "", QV_Login_Type::UserName);
        Scenes::Load("_Intro");
        QV_ServerLayer::SecretKey = "another";
        ASSERT_TRUE(RunUntil([] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }, 30));
        EXPECT_FALSE(UIManager::InitializationComplete);
        Ref<GameManager> before = GameManager::Instance;
        PopupManager::Instance->ActivePopup()->OnButton_Center();
        ASSERT_TRUE(RunUntil([&] { return !before; }, 30));
        EXPECT_TRUE(Started());
        EXPECT_EQ(S::userName, account);
    }
}

// On a shared service, each game has a key that identifies its player. The service may not know a player who has played
// alone before.
TEST_F(GameStart, ProgressIsKeptOnAFriendsServiceAndAfterALostKey) {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    BecomeAnAccount("Rusty");
    Wallet().AttemptCredit(eCurrency::Gold, 77);
    std::int64_t gold = Wallet().Gold();
    SaveAndSend();
    engine::Reset();
    LocalService shared(LocalService::Options{.appId = QV_ServerLayer::AppId,
                                              .secretKey = QV_ServerLayer::SecretKey,
                                              .gameName = ProjectManager::GetInstance().gameName,
                                              .isShared = true});
    setenv("GAME_SERVICE", shared.Address().c_str(), 1);
    // The settings name another player, but the save still has the right name.
    Settings::SetText("QV_AM_userName", "Gone");
    Scenes::Load("_Intro");
    ASSERT_TRUE(Started());
    EXPECT_NE(Files::Read(Files::DataFolder() + "/analytics.txt").Or({}).find("Gone;Rusty;OldProfile"),
              std::string::npos);
    EXPECT_TRUE(S::IsInitialized());
    EXPECT_EQ(AsyncGameManager::GetUserName(), "Rusty");
    EXPECT_EQ(Wallet().Gold(), gold);
    EXPECT_EQ(PanelNotificationEvents::GetNotificationsWithTag("Report").size(), 1u) << "the alliance isn't there";
    SaveAndSend();

    engine::Reset();
    PlayerKey::SetForTests("another");
    Scenes::Load("_Intro");
    ASSERT_TRUE(RunUntil([] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }, 30));
    Ref<GameManager> before = GameManager::Instance;
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(RunUntil([&] { return !before; }, 30));
    ASSERT_TRUE(Started());
    EXPECT_EQ(Wallet().Gold(), gold);
    EXPECT_EQ(S::userName, "");
    BecomeAnAccount("Rusty2");
    EXPECT_EQ(Wallet().Gold(), gold);
    PlayerKey::SetForTests("");
    engine::Reset();
    unsetenv("GAME_SERVICE");
    Scenes::Load("_Intro");
    ASSERT_TRUE(Started());
    EXPECT_EQ(PanelNotificationEvents::GetNotificationsWithTag("Report").size(), 1u) << "the friends aren't lost";
}

TEST_F(GameStart, ADamagedSaveIsOnlyReplacedAfterAQuestion) {
    engine::Reset();
    std::string save = Files::DataFolder() + "/player.save";
    for (std::string path : {save, save + ".previous"}) ASSERT_TRUE(Files::WriteWhole(path, "rubbish"));
    ExpectError("kept as");
    for (bool begins : {false, true}) {
        Scenes::Load("_Intro");
        ASSERT_TRUE(RunUntil([] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }, 30));
        EXPECT_FALSE(UIManager::InitializationComplete);
        ASSERT_TRUE(RunUntil([] { return MainButton::Find(); }, 2));
        EXPECT_EQ(MainButton::Find()->handler, "OnButton_Right") << "no key may start a new game";
        if (begins) {
            EXPECT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
        }
        EXPECT_EQ(RunUntil([] { return UIManager::InitializationComplete; }, begins ? 10 : 1), begins);
        engine::Reset();
        EXPECT_EQ(Files::Exists(save), begins) << "the player may still restore a copy";
    }
}

// The save can't be read, like a file of another user. The test uses folders in place of the files, because it may run
// as a user who can open every file.
TEST_F(GameStart, AnUnreadableSaveIsNotReplacedByANewGame) {
    Wallet().AttemptCredit(eCurrency::Gold, 77);
    std::int64_t gold = Wallet().Gold();
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    engine::Reset();
    PlayerSaveData::Flush();
    std::string save = Files::DataFolder() + "/player.save", whole = *Files::Read(save);
    for (std::string path : {save, save + ".previous"}) Files::Remove(path), Files::MakeFolder(path);
    ExpectError("kept as");
    Scenes::Load("_Intro");
    ASSERT_TRUE(RunUntil([] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }, 30));
    EXPECT_FALSE(UIManager::InitializationComplete);
    engine::Reset();

    // An unreadable save that the game has put aside; the player makes it readable again.
    std::string aside = save + ".damaged-2";
    ASSERT_TRUE(Files::IsFolder(aside));
    Files::Remove(aside);
    ASSERT_TRUE(Files::WriteWhole(aside, whole));
    Scenes::Load("_Intro");
    ASSERT_TRUE(Started());
    EXPECT_EQ(Wallet().Gold(), gold);
    Files::Remove(save + ".damaged-1");
}

TEST_F(GameStart, AnInaccessibleFolderIsNotTreatedAsANewGame) {
    Wallet().AttemptCredit(eCurrency::Gold, 77);
    const std::int64_t gold = Wallet().Gold();
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    engine::Reset();
    PlayerSaveData::Flush();
    const std::string save = Files::DataFolder() + "/player.save", whole = *Files::Read(save),
                      settings = *Files::Read(Files::DataFolder() + "/settings.json");
    AllowErrors("");
    {
        ForeignFolder foreign(Files::DataFolder());
        if (!Files::Exists(Files::ContentFolder() + "/text/menu.csv"))
            GTEST_SKIP() << "the content can't be read as another user";
        Settings::Reload();
        Scenes::Load("_Intro");
        ASSERT_TRUE(RunUntil([] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }, 30));
        EXPECT_FALSE(UIManager::InitializationComplete);
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));  // starts a new game
        ASSERT_TRUE(Started());
        EXPECT_LT(Wallet().Gold(), gold);
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        PlayerSaveData::Flush();
        EXPECT_NE(PlayerSaveData::Instance->Trouble(), "");
    }
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    PlayerSaveData::Flush();
    EXPECT_EQ(PlayerSaveData::Instance->Trouble(), "");
    engine::Reset();
    PlayerSaveData::Flush();
    EXPECT_EQ(Files::Read(save + ".damaged-1").Or({}), whole);
    EXPECT_EQ(Files::Read(Files::DataFolder() + "/settings.json.damaged-1").Or({}), settings);
}

TEST_F(GameStart, AnAccountSurvivesTheLossOfTheSettings) {
    BecomeAnAccount("Rusty");
    for (const char* left : {"", "{\"volume"}) {
        engine::Reset();
        PlayerSaveData::Flush();
        Files::Remove(Files::DataFolder() + "/settings.json");
        if (*left) ExpectError("settings.json"), (void)Files::WriteWhole(Files::DataFolder() + "/settings.json", left);
        Scenes::Load("_Intro");
        ASSERT_TRUE(Started());
        EXPECT_TRUE(S::IsInitialized());
        EXPECT_EQ(AsyncGameManager::GetUserName(), "Rusty");
    }
}

// Companies and schools may set a proxy in the environment. It must neither block the game nor get the player's key.
TEST_F(GameStart, TheGamesOwnServiceIsNotReachedThroughAProxy) {
    BecomeAnAccount("Rusty");
    engine::Reset();
    auto proxy = engine::TcpListener::Open(0);
    ASSERT_TRUE(proxy);
    std::atomic<int> heard = 0;
    std::thread listens([&] {
        while (auto guest = proxy->Accept()) ++heard;
    });
    setenv("http_proxy", ("http://127.0.0.1:" + std::to_string(proxy->Port())).c_str(), 1);
    Scenes::Load("_Intro");
    EXPECT_TRUE(Started());
    EXPECT_TRUE(S::IsInitialized());
    unsetenv("http_proxy");
    proxy->Close();
    listens.join();
    EXPECT_EQ(heard, 0);
}

TEST_F(GameStart, APlayerCanPlayLocallyAndSignInLater) {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    BecomeAnAccount("Rusty");
    SaveAndSend();
    std::int64_t gold = Wallet().Gold();
    engine::Reset();
    setenv("GAME_SERVICE", "http://127.0.0.1:1", 1);
    Scenes::Load("_Intro");
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(Started());
    EXPECT_EQ(Wallet().Gold(), gold);
    Wallet().AttemptCredit(eCurrency::Gold, 7);
    PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
    unsetenv("GAME_SERVICE");

    AsyncGameManager::Instance->SocialLogin().Begin();  // as from the settings page
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
    AsyncGameManager::Instance->ShowLoginPopUp(false);  // as if the player opened the events page
    Ref<GameManager> before = GameManager::Instance;
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(RunUntil([&] { return !before; }, 30));
    ASSERT_TRUE(Started());
    EXPECT_TRUE(S::IsInitialized());
    EXPECT_EQ(AsyncGameManager::GetUserName(), "Rusty");
    EXPECT_EQ(Wallet().Gold(), gold + 7);
}

// The program ends while the player reads that the service can't be reached, or after he has played on.
TEST_F(GameStart, InboxMessagesAreNotDoubledByAnOfflineStart) {
    BecomeAnAccount("Rusty");
    InboxMessage::Push("For Rusty", "");
    SaveAndSend();
    auto copies = [] {
        return std::ranges::count(InboxMessage::All(), "For Rusty",
                                  [](auto& message) { return message.m_RefRewardMsg->rewardName; });
    };
    for (bool playsOn : {false, true}) {
        engine::Reset();
        setenv("GAME_SERVICE", "http://127.0.0.1:1", 1);
        Scenes::Load("_Intro");
        ASSERT_TRUE(RunUntil([] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }, 30));
        if (playsOn) {
            ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right") && Started());
            for (int save = 0; save < 2; ++save) PlayerSaveData::Instance->Save(SaveTo::Disk);
            EXPECT_EQ(copies(), 1);
        }
        engine::Reset();
        unsetenv("GAME_SERVICE");
        Scenes::Load("_Intro");
        ASSERT_TRUE(Started());
        EXPECT_EQ(copies(), 1) << (playsOn ? "he has played" : "he has not played");
    }
}

// If the save is lost, the game offers the profile that was used on this machine. If the player starts a new game
// instead, he isn't asked again at the next start.
TEST_F(GameStart, ANewGameIsNotOfferedTheOldProfileAgain) {
    BecomeAnAccount("Rusty");
    EndAndLoseTheSave();
    for (const char* key : {"QV_AM_userName", "QV_AM_loginType"}) Settings::Delete(key);
    Settings::SetInt("EulaAccepted", 1);
    Scenes::Load("_Intro");
    auto answer = [](auto button) {
        ASSERT_TRUE(RunUntil([] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }, 30));
        (PopupManager::Instance->ActivePopup()->*button)();
        engine::RunFrames(5);
    };
    answer(&PopUpBase::OnButton_Left);
    const Ref<PopUpBase> asked = PopupManager::Instance->ActivePopup();
    PopupManager::Instance->AttemptClosePopup();  // closes the question, so the profile is offered again
    engine::RunFrames(5);
    EXPECT_FALSE(asked);
    answer(&PopUpBase::OnButton_Left), answer(&PopUpBase::OnButton_Right);
    ASSERT_TRUE(Started());
    PlayerData::Instance->m_intallDate = "1700000000";
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    engine::Reset();
    Scenes::Load("_Intro");
    ASSERT_TRUE(Started());
    EXPECT_TRUE(GameManager::IsLocalProfile);
    EXPECT_EQ(PlayerData::Instance->m_intallDate, "1700000000");
}

TEST_F(GameStart, TheDateOfTheFirstStartIsKeptWithoutAnAccount) {
    std::string day = PlayerData::Instance->m_intallDate;
    engine::RunFrames(5);
    engine::Reset();
    GameClock::SetTest(ParseLong(day) + 3 * 86400);
    Scenes::Load("_Intro");
    EXPECT_TRUE(Started());
    EXPECT_EQ(PlayerData::Instance->m_intallDate, day);
    GameClock::SetTest(0);
}

TEST_F(GameStart, CollectedRewardsStayCollectedAfterAnUpdate) {
    PluginsCloudPref::SetStringInCloud("17_isCollected", "yes");
    QVPlayerPref::SetString("qv_plugin_build_version", "0.9");
    for (int start = 0; start < 2; ++start) {
        engine::Reset();
        Scenes::Load("_Intro");
        ASSERT_TRUE(Started());
        EXPECT_EQ(PluginsCloudPref::GetStringFromCloud("17_isCollected"), "yes");
    }
}

// The search for opponents finds players and bots whose robots are about as strong as the player's own.
TEST_F(GameStart, PlayersOfOneServiceFindEachOther) {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    double strength = PlayerData::Instance->GetAverageCharacterRating(eRarity::STAR_1, true);
    BecomeAnAccount("Ana");
    SaveAndSend();
    ChangeTo("Bot_07");
    std::string range = fmt::format(R"(["{}","{}"])", strength * 0.9, strength * 1.1);
    auto answer = Asked(GetOpponents{.user = QV_SignedIn::Me(),
                                     .query = {{"src_field", "x1"}, {"target_field", "x1"}, {"target_range", range}}});
    std::set<std::string> found;
    for (auto& user : answer->data) {
        found.insert(user->userName);
        if (user->bIsBot) {
            EXPECT_NEAR(user->profileScores->level, 18, 9) << "opponents must have about his level";
        }
    }
    EXPECT_EQ(found.size(), 5u);
    EXPECT_TRUE(found.contains("Ana"));

    // The search for a versus fight finds Ana, too, with her robots.
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    VersusBout& bout = VersusBout::Current();
    bout.Choose(eVersusMode::SINGLE, {});
    bout.FillTeam();
    VersusSearch search;
    auto isAna = [&] {
        search.Begin(bout, false);
        EXPECT_TRUE(RunUntil([&] { return search.Now() != VersusSearch::State::Running; }, 30));
        return search.User() && search.User()->userName == "Ana";
    };
    for (int tries = 0; tries < 10 && !isAna();) ++tries;
    ASSERT_EQ(search.User()->userName, "Ana");
    bout.Meet(*search.User(), search.Summary());
    EXPECT_EQ(bout.opponent->m_OpponetUserAllCharacter.size(), bout.opponent->m_OpponentTeam.size());
    EXPECT_EQ(bout.opponent->m_OpponentTeam.at(0)->m_eName, eCharacterNames::UNIT_K7R);
}

TEST_F(GameStart, GiftsAppearInTheInboxExactlyOnce) {
    BecomeAnAccount("Ana");
    ASSERT_TRUE(Asked(GetCatalogue()));
    std::string refill = QV_GlobalInventory::GetItemID("ENERGY_REFILLS`0`0");
    for (int units : {20, 4, 1})
        ASSERT_TRUE(Asked(AcquireItem{{"username", "Ana"}, refill, units == 4 ? "Cleo" : "Ben", units}));
    std::size_t before = Inbox::GetAllRewardList().size();
    QV_AsyncInventory::Instance->LoadUserInventory();
    ASSERT_TRUE(RunUntil([&] { return Inbox::GetAllRewardList().size() > before; }, 20));
    std::vector<RewardItem> gift = InboxMessage::ReadRewards(Inbox::GetAllRewardList().back()->rewardData);
    ASSERT_EQ(gift.size(), 1u);
    EXPECT_EQ(gift[0].m_ItemCategory, eItemCategory::ENERGY_REFILLS);
    EXPECT_EQ(gift[0].m_quantity, 25);
    EXPECT_NE(Inbox::GetAllRewardList().back()->description.find("Ben, Cleo"), std::string::npos)
        << "the message must name both senders";
    QV_AsyncInventory::Instance->LoadUserInventory();
    engine::RunFrames(600);
    EXPECT_EQ(Inbox::GetAllRewardList().size(), before + 1);

    // A gift arrives, but the connection breaks before the game has fetched it.
    ASSERT_TRUE(Asked(AcquireItem{{"username", "Ana"}, refill, "Ben", 2}));
    SetOnlineForTests(false);
    QV_AsyncInventory::Instance->LoadUserInventory();
    engine::RunFrames(30);
    SetOnlineForTests({});
    EXPECT_TRUE(RunUntil([&] { return Inbox::GetAllRewardList().size() == before + 2; }, 70));
    ++before;

    // An item that only a newer version knows must stay on the service.
    EXPECT_FALSE(QV_AsyncInventory::Knows({"1", "JETPACK`0`0", 1}));
    auto knows = std::exchange(QV_AsyncInventory::Knows, [](const QV_Item&) { return false; });
    ASSERT_TRUE(Asked(AcquireItem{{"username", "Ana"}, refill, "Ben", 2}));
    QV_AsyncInventory::Instance->LoadUserInventory();
    engine::RunFrames(600);
    EXPECT_EQ(Inbox::GetAllRewardList().size(), before + 1);
    QV_AsyncInventory::Knows = knows;
    QV_AsyncInventory::Instance->LoadUserInventory();
    EXPECT_TRUE(RunUntil([&] { return Inbox::GetAllRewardList().size() == before + 2; }, 20));
    ++before;

    // More units of the same item arrive while the game is still taking earlier ones over from the service.
    ASSERT_TRUE(Asked(AcquireItem{{"username", "Ana"}, refill, "Ben", 3}));
    KeptCalls::Own().Hold(DebitItem{{"username", "Ana"}, refill, 1, "ENERGY_REFILLS`0`0", "Ben"});
    KeptCalls::Own().Load(KeptCalls::Own().Pack());
    QV_AsyncInventory::Instance->LoadUserInventory();
    engine::RunFrames(60);
    KeptCalls::Own().Update();
    EXPECT_TRUE(RunUntil([&] { return Inbox::GetAllRewardList().size() == before + 3; }, 20));
    before += 2;

    // The program ends after the service has handed over the item, and before the game has heard of it.
    ASSERT_TRUE(Asked(AcquireItem{{"username", "Ana"}, refill, "Ben", 7}));
    QV_AsyncInventory::Instance->LoadUserInventory();
    ASSERT_TRUE(RunUntil([] { return !KeptCalls::Own().Waiting<DebitItem>().empty(); }, 20));
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    PlayerSaveData::Flush();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    engine::Reset();
    Scenes::Load("_Intro");
    ASSERT_TRUE(Started());
    auto isThere = [&] {
        KeptCalls::Own().Update();  // sends waiting calls, as the game does in the menu
        return Inbox::GetAllRewardList().size() == before + 2;
    };
    EXPECT_TRUE(RunUntil(isThere, 30));
    engine::RunFrames(600);
    EXPECT_EQ(Inbox::GetAllRewardList().size(), before + 2);
}

// If the clock stood still, events and energy would do so, too, until the next start of the game.
TEST_F(GameStart, TheClockRunsAfterALostAccountWasReplaced) {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    SaveAndSend();
    MoveToAnotherMachine("Gone");
    ASSERT_TRUE(GameManager::IsLocalProfile);
    BecomeAnAccount("Rusty");
    EXPECT_EQ(S::userName, "Rusty");
    EXPECT_TRUE(RunUntil([] { return S::IsTimerInitialized; }, 5));
}

TEST_F(GameStart, AReturningServiceDoesNotInterruptALocalGame) {
    ASSERT_TRUE(GameManager::IsLocalProfile);
    S::Init();
    EXPECT_FALSE(S::IsBusy());
    engine::RunFrames(60);
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
}

}  // namespace
