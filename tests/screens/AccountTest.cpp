// How a player gets a name and an account, and uses them on several machines.
#include <filesystem>
#include <functional>

#include "WithAccount.h"
#include "alliance/AllianceManager.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/resources/Seats.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/UIInput.h"
#include "hub/AsyncGameManager.h"
#include "hub/LastProgress.h"
#include "online/Asked.h"
#include "online/backend/Ask.h"
#include "online/backend/ChatConnectionInfo.h"
#include "online/backend/OBManager.h"
#include "online/chat/IrcClient.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/frontend/SocialBridge.h"
#include "online/records/FactionCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/manager/PlayerKey.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/items/InboxMessage.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupFactions.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "tester/Walkthrough.h"
#include "ui/events/PanelMenuNavigationEvents.h"

using Tabs = PanelMenuNavigationEvents;

TEST_F(InMenu, TheFirstOnlineModeAsksForANameAndThenOpens) {
    ASSERT_TRUE(Start());
    Reach(3);
    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::EVENTS);
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    EXPECT_EQ(Tabs::State(), Tabs::NavigationState::HOME);
    engine::RunFrames(30);
    UIInput::Selected()->Type("Sh1t_Bot");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_EQ(QV_AsyncMultiplayer::userName, "");
    engine::RunFrames(30);
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::EVENTS);
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    engine::RunFrames(30);
    UIInput::Selected()->Type("Rusty");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    ASSERT_TRUE(RunUntil([] { return Tabs::State() == Tabs::NavigationState::EVENTS; }, 10));
    EXPECT_FALSE(ui.Find("PanelPopupLogin"));
    EXPECT_EQ(QV_AsyncMultiplayer::userName, "Rusty");
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold);

    engine::RunFrames(120);
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::HOME);
    engine::RunFrames(120);
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::EVENTS);
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelPopupLogin"));
}

class Guest : public InMenu {};  // a suite of its own, so that the player has no name yet

// When the player wants to choose a faction, the game asks for his name, and he closes the question. Later he gives his
// name on the profile. Then the profile must open again, and not the factions.
TEST_F(Guest, ProfileAsksForANameAndOpensAgainAfterwards) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_PlayerProfile"));
    engine::RunFrames(60);
    EXPECT_FALSE(ui.CanPress("PanelPopupPlayerProfile", "OnButton_NavToAlliance"))
        << "level " << AccountLevel::OfPlayer();
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Faction"));
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Close"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Name"));
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    engine::RunFrames(30);
    UIInput::Selected()->Type("Sprocket");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    ASSERT_TRUE(ShownWithin("PanelPopupPlayerProfile", 10));
    engine::RunFrames(120);
    EXPECT_FALSE(ui.Find("PanelPopupFactions"));
    EXPECT_EQ(ui.Text("PanelPopupPlayerProfile", "labelPlayerNameAndAllianceTag"), "Sprocket");
}

TEST_F(Guest, LeavingAFactionWorksEvenIfItWasLeftOnAnotherMachine) {
    const char* part = "PanelPopupFactionObject";
    ASSERT_TRUE(Start());
    ASSERT_TRUE(RunUntil([] { return QV_AsyncMultiplayer::IsInitialized(); }, 20));
    PanelPopupFactions::Open();
    ASSERT_TRUE(Press(part, "buttonJoin"));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress(part, "buttonLeave"); }, 10));
    int left = 0;
    for (auto& each : *Asked(GetFactions{})) left += bool(Asked(LeaveFaction{each->id, QV_AsyncMultiplayer::Me()}));
    ASSERT_EQ(left, 1);
    ASSERT_TRUE(Press(part, "buttonLeave"));
    EXPECT_TRUE(RunUntil([&] { return !ui.CanPress(part, "buttonLeave"); }, 10));
}

TEST_F(OnService, ALoginThatTheServiceHasLostDoesNotLockThePlayerOut) {
    ASSERT_TRUE(Start());
    Settings::SetText("QV_AM_userName", "Nobody");
    Settings::SetInt("QV_AM_loginType", 1);
    Settings::Save();
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(IsTold("PROFILE_NOT_FOUND"));
}

TEST_F(WithAccount, AccountLoginOpensFromThePlayersProfile) {
    ASSERT_TRUE(Start());
    PanelPopupPlayerProfile::Open();
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Name"));
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Social"));
    EXPECT_TRUE(ShownWithin("PanelPopupSocialLogin", 5));
}

// An account has a name. So a screen that has asked for a name opens when the player signs in with an account.
TEST_F(WithAccount, SigningInWithAnAccountOpensTheScreenThatAskedForAName) {
    ASSERT_TRUE(Start());
    Reach(8);
    PutAway(), engine::RunFrames(60), PutAway(), engine::RunFrames(60);
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::EVENTS);
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Social"));
    Register("OnButton_Create");
    ASSERT_TRUE(RunUntil([] { return AsyncSocialLogin::IsLinked(); }, 20));
    EXPECT_TRUE(RunUntil([] { return Tabs::State() == Tabs::NavigationState::EVENTS; }, 10));
    EXPECT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(TakeRewards());
}

TEST_F(WithAccount, SigningInRestoresThePlayersProgress) {
    MakeAccount();
    End();
    GoOnElsewhere();
    EXPECT_EQ(PlayerData::Instance->m_XpLevels->m_CurrentXpLevel, 8);
    EXPECT_TRUE(PlayerData::Instance->m_isFBLoginRewarded);
}

TEST_F(WithAccount, SigningOutOnAFriendsMachineLeavesTheFriendsProgressThere) {
    MakeAccount();
    End();
    ForgetEverything();
    ASSERT_TRUE(Start());
    Reach(20);
    SignIn("OnButton_Create", "BenBolt");
    ASSERT_TRUE(RunUntil([] { return AsyncSocialLogin::IsLinked(); }, 20));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    ASSERT_TRUE(TakeRewards());
    auto signOut = [this] {
        for (int i = 0; i < 6; ++i) engine::RunFrames(60), PutAway();
        AsyncGameManager::Instance->SocialLogin().Begin();
        ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5));
        engine::RunFrames(30);
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    };
    signOut();
    EXPECT_EQ(PlayerData::Instance->m_XpLevels->m_CurrentXpLevel, 20) << "the friend's own progress stays";
    auto goHomeAndPlayThere = [this] {
        QV_AsyncChat::OnChatMultipleConnectionFound();
        ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
        engine::RunFrames(30);
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
    };
    for (std::function<void()> leave : {std::function<void()>(signOut), std::function<void()>(goHomeAndPlayThere)}) {
        SignIn("OnButton_Login");
        ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left"));
        ASSERT_TRUE(RunUntil([] { return AsyncGameManager::Instance && AsyncSocialLogin::IsLinked(); }, 60));
        ASSERT_TRUE(ShownWithin("PanelMenuIntro", 30));
        ASSERT_TRUE(Press("PanelMenuIntro", "OnButton_Skip") && ShownWithin("PanelMenuHome", 30));
        EXPECT_EQ(PlayerData::Instance->m_XpLevels->m_CurrentXpLevel, 8);
        leave();
        ASSERT_TRUE(ShownWithin("PanelMenuIntro", 60));
        EXPECT_EQ(AsyncGameManager::GetUserName(), "BenBolt");
        EXPECT_EQ(PlayerData::Instance->m_XpLevels->m_CurrentXpLevel, 20);
        ASSERT_TRUE(Press("PanelMenuIntro", "OnButton_Skip") && ShownWithin("PanelMenuHome", 30));
    }
}

TEST_F(WithAccount, AnotherMachineHasWhatThePlayerDidJustBeforeClosingTheGame) {
    MakeAccount();
    AskService(UpdateProfile::Own({{"device_id", "the first machine"}}));
    ASSERT_TRUE(Send());
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 77);
    const std::int64_t cash = PlayerData::Instance->m_wallet->Cash();
    engine::RunFrames(60);
    SendLastProgress();
    engine::Reset();
    GoOnElsewhere();
    EXPECT_EQ(PlayerData::Instance->m_wallet->Cash(), cash);
}

// Two players share a machine. The second one makes an account after the first one has signed out.
TEST_F(WithAccount, ANewAccountGetsAGameOfItsOwnBesideThatOfAnotherAccount) {
    MakeAccount();
    ASSERT_TRUE(Send());
    auto level = [] { return PlayerData::Instance ? PlayerData::Instance->m_XpLevels->m_CurrentXpLevel : 0; };
    AsyncGameManager::Instance->SocialLogin().SignOut();
    ASSERT_TRUE(RunUntil([] { return !SocialBridge::IsSignedIn(); }, 10));
    SignIn("OnButton_Create", "Benno");
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left")) << "to begin his own game";
    ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left"));
    auto plays = [](const char* name) {
        return RunUntil([=] { return AsyncSocialLogin::IsLinked() && QV_AsyncMultiplayer::userName == name; }, 60);
    };
    ASSERT_TRUE(plays("Benno"));
    EXPECT_EQ(level(), 1);
    AsyncGameManager::Instance->SocialLogin().SignOut();
    ASSERT_TRUE(ShownWithin("PanelMenuIntro", 60));
    EXPECT_EQ(level(), 8);
    ASSERT_TRUE(Press("PanelMenuIntro", "OnButton_Skip") && ShownWithin("PanelMenuHome", 30));
    SignIn("OnButton_Login");
    EXPECT_TRUE(plays("AnaVolt")) << "the first account still leads to its progress";
}

TEST_F(WithAccount, ANameWithoutLatinLettersCanBeginAGameOfItsOwn) {
    MakeAccount();
    ASSERT_TRUE(Send());
    AsyncGameManager::Instance->SocialLogin().SignOut();
    ASSERT_TRUE(RunUntil([] { return !SocialBridge::IsSignedIn(); }, 10));
    SignIn("OnButton_Create", "Анна");
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left")) << "to begin her own game";
    ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left"));
    ASSERT_TRUE(RunUntil([] { return AsyncSocialLogin::IsLinked() && Seats::IsVisitor(); }, 60));
    EXPECT_EQ(AsyncGameManager::GetUserName(), "Анна");
}

TEST_F(WithAccount, AVisitorKeepsTheProgressIfTheServiceHasLostTheAccount) {
    MakeAccount();
    End();
    for (const char* name : {"AnaVolt", "AnaStorm"}) {
        SCOPED_TRACE(name);
        // Whether another player has taken the name since the service lost the account.
        const bool isNameTaken = name != std::string("AnaVolt");
        setenv("GAME_SERVICE", service.Address().c_str(), 1);
        GoOnElsewhere();
        ASSERT_TRUE(Press("PanelMenuIntro", "OnButton_Skip") && ShownWithin("PanelMenuHome", 30));
        PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Gold, 77);
        ASSERT_TRUE(Send());
        const std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
        auto level = [] { return PlayerData::Instance->m_XpLevels->m_CurrentXpLevel; };

        LocalService restored{{.gameName = ProjectManager::GetInstance().gameName, .isShared = true, .clock = [this] {
                                   return now.load();
                               }}};
        if (isNameTaken) {
            OBManager::SetBaseUrl(ENVIRONMENT::PRODUCTION, restored.BackendUrl());
            PlayerKey::SetForTests("somebody else");
            ASSERT_TRUE(Asked(CreateProfile{{"username", "AnaVolt"}, {}}));
            PlayerKey::SetForTests("");
        }
        setenv("GAME_SERVICE", restored.Address().c_str(), 1);
        engine::Reset();
        Scenes::Load("_Intro");
        if (isNameTaken) {
            ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right")) << "to go on with a new account";
        }
        ASSERT_TRUE(ShownWithin("PanelMenuIntro", 60) && Press("PanelMenuIntro", "OnButton_Skip"));
        ASSERT_TRUE(ShownWithin("PanelMenuHome", 30));
        EXPECT_EQ(level(), 8);
        EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold);

        for (int i = 0; i < 6 && !ui.Find("PanelPopupYesNo"); ++i) PutAway(), engine::RunFrames(60);
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right")) << "to make a new account";
        Register("OnButton_Create", name);
        ASSERT_TRUE(RunUntil([] { return AsyncSocialLogin::IsLinked(); }, 20));
        for (int i = 0; i < 6; ++i) engine::RunFrames(60), PutAway();
        AsyncGameManager::Instance->SocialLogin().Begin();
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right")) << "to sign out";
        ASSERT_TRUE(ShownWithin("PanelMenuIntro", 60));
        EXPECT_EQ(level(), 20) << "the owner's progress";
        ASSERT_TRUE(Press("PanelMenuIntro", "OnButton_Skip") && ShownWithin("PanelMenuHome", 30));
        SignIn("OnButton_Login", name);
        ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left"));
        ASSERT_TRUE(RunUntil([] { return AsyncGameManager::Instance && AsyncSocialLogin::IsLinked(); }, 60));
        EXPECT_EQ(level(), 8);
        EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold);
        engine::Reset();
    }
}

TEST_F(WithAccount, APlayerCanSignInOnTheTitlePageOfANewMachine) {
    MakeAccount();
    End();
    ForgetEverything();
    engine::Scenes::Load("_Intro");
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuEula", "OnButton_Social"));
    Register("OnButton_Login");
    ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left"));
    ASSERT_TRUE(RunUntil([] { return AsyncGameManager::Instance && AsyncSocialLogin::IsLinked(); }, 60));
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 30) && Press("PanelMenuEula", "OnButton_Accept"));
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 30)) << "without the newcomers' fight";
    EXPECT_EQ(AsyncGameManager::GetUserName(), "AnaVolt");
}

// The player uses two machines, and has just said on the second one that he goes on there. The first one hasn't heard
// of that yet, so what it says is ignored. A later choice on the first one is followed again.
TEST_F(WithAccount, OnlyTheMachineThatThePlayerChoseLastKeepsPlaying) {
    MakeAccount();
    ChatConnectionInfo chat = *Asked(JoinChat{QV_SignedIn::Me()});
    End();
    IrcClient first(chat.server, {"user-AnaVolt_alias_0-", chat.auth.username, ""}, chat.auth.password);
    const std::string room = chat.channels.at(0);
    auto say = [&](std::int64_t since) { first.SendMessage(fmt::format("<<::>>-<+><:>{}<:>7", since), room); };
    const std::int64_t hourAgo = now - 3600;
    std::int64_t second = 0;  // when the player began to play on the second machine, as the first one has heard
    first.MessageReceived.Add(&first, [&](const IrcUser&, const std::string&, const std::string& text) {
        if (text.starts_with("<<::>>-<+|->")) say(hourAgo);
        if (text.starts_with("<<::>>-<+><:>")) second = ParseLong(Split(text, "<:>").at(1));
    });
    first.ConnectAsync();
    ASSERT_TRUE(Soon([&] { return first.IsConnected(); }));
    first.JoinChannel(room);
    ASSERT_TRUE(Soon([&] { return first.Channel(room); }));

    GoOnElsewhere();
    auto plays = [] { return !AllianceManager::IsMultipleConnectionDetected; };
    ASSERT_TRUE(Soon([&] { return second > hourAgo && plays(); })) << "the first machine stops";
    second = 0;
    say(hourAgo);
    ASSERT_TRUE(Soon([&] { return second > hourAgo; }));
    engine::RunFrames(60);
    EXPECT_TRUE(plays());
    EXPECT_FALSE(ui.Find("PanelPopupYesNo"));

    for (bool hasAlliances : {true, false}) {
        GameSwitches::AllowAlliance = hasAlliances;
        now += 60;
        say(now);
        ASSERT_TRUE(Soon([&] { return !plays(); }));
        ASSERT_TRUE(ComesIn("PanelPopupYesNo") && RunUntil([] { return MainButton::Find(); }, 2));
        EXPECT_EQ(MainButton::Find()->handler, "OnButton_Right") << "no key may sign the player out by accident";
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right")) << hasAlliances;
        EXPECT_TRUE(Soon([&] { return second > now && plays(); }));
    }
    GameSwitches::AllowAlliance = true;
}

// A gift that the player takes on one machine is gone on the other.
TEST_F(WithAccount, AllMachinesShareOneInbox) {
    auto gifts = [] {
        std::string titles;
        for (const InboxMessage& message : InboxMessage::All())
            if (message.CanClaim()) titles += message.m_RefRewardMsg->rewardName + ";";
        return titles;
    };
    auto find = [](const std::string& title) {
        auto all = InboxMessage::All();
        auto found = std::ranges::find(all, title, [](auto& message) { return message.m_RefRewardMsg->rewardName; });
        return found == all.end() ? nullptr : found->m_RefRewardMsg;
    };
    MakeAccount();
    for (const char* title : {"Waits", "Is taken", "Is thrown away"})
        InboxMessage::Push(title, "", {RewardItem(eCurrency::Gold, 5)});
    find("Is taken")->SetIsRewardVisited(true);
    find("Is thrown away")->SetIsRewardCollected(true);
    End();
    const std::string first = TestFolder() + "/first machine";
    std::filesystem::remove_all(first);
    std::filesystem::copy(Files::DataFolder(), first, std::filesystem::copy_options::recursive);

    GoOnElsewhere();
    EXPECT_EQ(gifts(), "Waits;");
    EXPECT_FALSE(find("Is thrown away"));
    ASSERT_TRUE(find("Waits"));
    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    ASSERT_TRUE(StartAgain() && Press("PanelMenuPlayer", "OnButton_Inbox") && ComesIn("PanelMenuSocial"));
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Collect"));
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 5);
    End();

    ForgetEverything();
    std::filesystem::copy(first, Files::DataFolder(),
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    Settings::Reload(), QVPlayerPref::Reload();
    ASSERT_TRUE(Start());
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 5);
    EXPECT_EQ(gifts(), "");
}

TEST_F(WithAccount, TheAccountNeverGetsTheNameOfAnotherPlayer) {
    ASSERT_TRUE(Start());
    PlayerKey::SetForTests("a friend's game");
    ASSERT_TRUE(Asked(CreateProfile{{"username", "anavolt"}, {}}));
    PlayerKey::SetForTests("");
    Reach(8);
    SignIn("OnButton_Create");
    auto isTold = [this] { return ui.Text("PanelPopupSocialLogin", "labelAnswer") == Localize("k_SOCIAL_TAKEN"); };
    ASSERT_TRUE(RunUntil(isTold, 10));
    EXPECT_FALSE(SocialBridge::IsSignedIn());
    ASSERT_TRUE(Press("PanelPopupSocialLogin", "OnButton_Close"));
    SignIn("OnButton_Create", "AnaVolt2");
    ASSERT_TRUE(RunUntil([] { return AsyncSocialLogin::IsLinked(); }, 20));
    EXPECT_EQ(SocialBridge::Account().name, "AnaVolt2");
    EXPECT_EQ(AsyncGameManager::GetUserName(), "AnaVolt2");
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    ASSERT_TRUE(TakeRewards());
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelPopupYesNo")) << "the player already has a name";
}

TEST_F(WithAccount, APlayerWithANumberForANameChoosesOneBeforeHeCanUseAlliances) {
    MakeAccount();
    ASSERT_TRUE(Asked(UpdateUserName("4711")) && Asked(CreateProfile{{"username", "ben"}, {}}));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5") && ShownWithin("PanelPopupLogin", 5));
    engine::RunFrames(30);
    UIInput::Selected()->Type("ben");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    auto isTaken = [this] { return ui.Text("PanelPopupLogin", "labelInfo") == Localize("k_POP_LOGIN_FAIL_N"); };
    EXPECT_TRUE(RunUntil(isTaken, 10));
    UIInput::Selected()->Type("2");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create") && ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(QV_AsyncMultiplayer::userName, "ben2");
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(ComesIn("PanelMenuAllianceClanObject"));
}

TEST_F(WithAccount, OtherPlayersSeeTheAccountsNameOrTheOneThatThePlayerChose) {
    MakeAccount();
    ASSERT_TRUE(Asked(UpdateUserName("Rusty")));
    auto isCalled = [](const char* name) {
        return RunUntil([=] { return AsyncGameManager::GetUserName() == name; }, 10);
    };
    ASSERT_TRUE(isCalled("Rusty"));
    AsyncGameManager::Instance->ShowLoginPopUp(true);
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Social"));
    EXPECT_TRUE(isCalled("AnaVolt"));
    EXPECT_EQ(QV_AsyncMultiplayer::userName, "Rusty");
    engine::RunFrames(60);
    AsyncGameManager::Instance->ShowLoginPopUp(true);
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    engine::RunFrames(30);
    EXPECT_FALSE(ui.CanPress("PanelPopupLogin", "OnButton_Social")) << "others already see the account's name";
    UIInput::Selected()->Type("Rusty");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    EXPECT_TRUE(isCalled("Rusty"));
}

TEST_F(WithAccount, AnAccountThatTheServiceNoLongerKnowsMustSignInAgain) {
    ASSERT_TRUE(Start());
    const SocialAccount old{.id = "7000000099", .name = "AnaVolt", .token = "old", .expires = now + 86400};
    Settings::SetText("QV_FB_ID", engine::PrintJson(old));
    AsyncGameManager::Instance->SocialLogin().Begin();
    EXPECT_TRUE(ShownWithin("PanelPopupSocialLogin", 5));
    EXPECT_TRUE(RunUntil([] { return !SocialBridge::IsSignedIn(); }, 5));
}

// After a hundred days, the account's token has expired.
TEST_F(WithAccount, APlayerKeepsHisProfileAfterALongBreak) {
    MakeAccount();
    ASSERT_TRUE(Send());
    now += 100 * 86400;
    for (int start = 0; start < 3; ++start) {
        ASSERT_TRUE(StartAgain());
        ASSERT_TRUE(RunUntil([] { return QV_AsyncMultiplayer::IsInitialized(); }, 10)) << start;
        EXPECT_FALSE(AsyncSocialLogin::IsLinked());
        AsyncGameManager::Instance->SocialLogin().Begin();  // asks for the password, which the player doesn't type
        EXPECT_TRUE(ShownWithin("PanelPopupSocialLogin", 5));
        engine::RunFrames(60);
    }
}

TEST_F(WithAccount, TheServiceLearnsTheAddressOfANewAccountPicture) {
    MakeAccount();
    SocialAccount account = SocialBridge::Account();
    account.email = "ana@example.org", account.picture_url = "https://example.org/ana.png";
    Settings::SetText("QV_FB_ID", engine::PrintJson(account));
    AsyncGameManager::Instance->SocialLogin().OnLoggedIn();
    ASSERT_TRUE(RunUntil([] { return !QV_AsyncMultiplayer::IsBusy(); }, 10));
    Ptr<QV_User> profile = *Asked(GetProfile::Own());
    EXPECT_EQ(profile->picUrl, account.picture_url);
    EXPECT_EQ(profile->email, account.email);
    AsyncGameManager::Instance->SocialLogin().OnLoggedIn();
    EXPECT_FALSE(QV_AsyncMultiplayer::IsBusy()) << "nothing has changed, so nothing is sent";
}

TEST_F(OnService, ATakenNameIsRefusedInTheSamePopup) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Asked(CreateProfile{{"username", "Rusty"}, {}}));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_PlayerProfile"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Name"));
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    engine::RunFrames(30);
    UIInput::Selected()->Type("rusty");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    auto isTold = [this] { return ui.Text("PanelPopupLogin", "labelInfo") == Localize("k_POP_LOGIN_FAIL_N"); };
    EXPECT_TRUE(RunUntil(isTold, 10));
    engine::RunFrames(60);
    ASSERT_TRUE(UIInput::Selected());
    EXPECT_EQ(UIInput::Selected()->Text(), "rusty");
    UIInput::Selected()->Type("2");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    EXPECT_TRUE(RunUntil([] { return QV_AsyncMultiplayer::userName == "rusty2"; }, 10));
}

// Enter only confirms the typed text, however often it is pressed.
TEST_F(OnService, ARefusedNameOrPasswordCanBeCorrectedByKeyboardAlone) {
    ASSERT_TRUE(Start());
    auto enter = [](int times) {
        for (int i = 0; i < times; ++i) Walkthrough::Hold(engine::Key::Return), engine::RunFrames(60);
    };
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_PlayerProfile"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Name"));
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    engine::RunFrames(30);
    UIInput::Selected()->Type("bot_Rusty");
    enter(1);
    EXPECT_EQ(ui.Text("PanelPopupLogin", "labelInfo"), Localize("k_POP_LOGIN_FAIL_BOT"));
    enter(4);
    ASSERT_TRUE(ui.Find("PanelPopupLogin") && UIInput::Selected());
    UIInput::Selected()->SetText("Rusty");
    enter(1);
    EXPECT_TRUE(RunUntil([] { return QV_AsyncMultiplayer::userName == "Rusty"; }, 10));

    PutAway(), engine::RunFrames(60), PutAway(), engine::RunFrames(60);
    AsyncGameManager::Instance->SocialLogin().Begin();
    ASSERT_TRUE(ShownWithin("PanelPopupSocialLogin", 5));
    engine::RunFrames(30);
    UIInput::Selected()->Type("Nobody");
    enter(1);  // confirms the name; the password comes next
    UIInput::Selected()->Type("a wrong one");
    enter(4);
    ASSERT_TRUE(ui.Find("PanelPopupSocialLogin") && UIInput::Selected());
    EXPECT_EQ(ui.Text("PanelPopupSocialLogin", "labelAnswer"), Localize("k_SOCIAL_WRONG"));
}
