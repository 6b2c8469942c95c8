#include <map>
#include <set>

#include "OnService.h"
#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "config/inbox/Reward.h"
#include "core/BoostTypes.h"
#include "core/CharacterTypes.h"
#include "core/GachaTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Dates.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIGrid.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISprite.h"
#include "hub/LocalPushNotificationManager.h"
#include "hub/LocalRewardPush.h"
#include "platform/prefs/QVPlayerPref.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/TutorialProgressionData.h"
#include "player/items/BeltBonus.h"
#include "player/items/Boosts.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/XpLevels.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "progression/PlayerProfileData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/daily/QV_DailyReward.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupDailyRewards.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/home/SessionStart.h"
#include "screens/home/UIFeed.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "screens/menu/PanelMenuHome.h"
#include "screens/menu/PanelMenuNavigation.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/StoreLook.h"
#include "screens/story/NextStoryFight.h"
#include "tester/Walkthrough.h"
#include "ui/PanelBase.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenOrder.h"

class Home : public InMenu {
protected:
    ~Home() override { GameClock::SetTest(0); }
};
class NewSession : public Home {  // as a suite of its own, it begins with a new player
protected:
    // Begins a new session with a gift in the inbox, and closes all popups until the game asks about the gift.
    void BeginWithAGift() {
        ASSERT_TRUE(Start());
        InboxMessage::Push("A gift", "Well done", {{eItemCategory::CURRENCY, 0, -1, 50}}, 0, "");
        PanelMenuHome::ResetSessionInitFlag();
        for (const char* tab : {"Nav_1", "Nav_0"}) Press("PanelMenuNavigation", tab), engine::RunFrames(60);
        while (!ui.Find("PanelPopupYesNo") && PopupManager::Instance->PopupActive()) PutAway(), engine::RunFrames(60);
    }
};
class FirstRobot : public Home {};
class LateLesson : public Home {};
class NewLevel : public Home {};

TEST_F(Home, TheDailyRewardIsGivenOnceADay) {
    ASSERT_TRUE(Start());
    auto cash = PlayerData::Instance->m_wallet->Cash();
    int claimed = QV_DailyReward::Instance().DailyRewardManager.at(0)->CurrentReward();
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_DailyRewards"));
    ASSERT_TRUE(Press("PanelMenuDailyRewardObject", "OnButton_Select"));
    EXPECT_EQ(ui.Text("PanelPopupDailyRewardsStatus", "labelStatus"), "Ready!");
    ASSERT_TRUE(Press("PanelPopupDailyRewardsStatus", "OnButton_Close"));
    ASSERT_TRUE(ShownWithin("PanelPopupDailyRewards", 2));
    ASSERT_TRUE(Press("PanelPopupDailyRewards", "OnButton_Claim"));
    EXPECT_GT(PlayerData::Instance->m_wallet->Cash(), cash);
    engine::RunFrames(120);
    EXPECT_FALSE(PopupManager::Instance->PopupActive()) << "the popup closes once the reward was collected";
    ASSERT_TRUE(StartAgain());
    for (auto& calendar : QV_DailyReward::Instance().DailyRewardManager) {
        EXPECT_EQ(calendar->CurrentReward(), claimed + 1) << calendar->key;
        EXPECT_EQ(calendar->ResetsInSeconds(), QV_DailyReward::Instance().DailyRewardManager[0]->ResetsInSeconds())
            << "the rewards of a day are renewed at the same time";
    }
    EXPECT_FALSE(QV_DailyReward::Instance().CurrentRewardUnlocked());
}

TEST_F(Home, ANewDailyRewardIsAnnouncedOnOtherPages) {
    ASSERT_TRUE(Start());
    for (auto& [type, free] : PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_TimedGachaInventory)
        free->SetQuantity(0), free->StartClock();
    QV_DailyReward::Instance().ClaimRewards();
    UIManager::Instance->OnMenuUITransition(UIManager::MenuState::SQUAD);
    engine::RunFrames(12 * 60);  // until the page knows that no reward is left
    GameClock::SetTest(GameClock::Seconds() + 86400);
    auto* text = PanelNotification::Instance->Object().FindChild("labelMessageDefault")->Get<engine::UILabel>();
    EXPECT_TRUE(RunUntil([&] { return text->Text() == Localize("k_DUE_DAY"); }, 15)) << text->Text();
}

TEST_F(Home, TheCardsMoveTogetherWhenOneDisappears) {
    ASSERT_TRUE(Start());
    auto* row = ui.Find("PanelMenuHome")->Object().FindChild("gridWidgets");
    SceneObject* free = row->FindChild("widgetHomeTimedGacha");
    ASSERT_TRUE(row->FindChild("widgetHomeDailyReward")->IsActive());
    const float before = free->transform.LocalPosition().x;
    QV_DailyReward::Instance().DailyRewardManager.clear();
    EXPECT_TRUE(RunUntil([&] { return free->transform.LocalPosition().x != before; }, 2));
    EXPECT_FALSE(row->FindChild("widgetHomeDailyReward")->IsActive());
    QV_DailyReward::Reset();
}

// While the popup is open, the next day begins, the streak of days is broken, or the month ends.
TEST_F(Home, AnOpenPopupGivesTheDailyRewardThatItShows) {
    ASSERT_TRUE(Start());
    constexpr std::int64_t Day = 86400;
    std::int64_t now = GameClock::Seconds() / Day * Day + Day / 2;
    QV_DailyReward& calendars = QV_DailyReward::Instance();
    auto pass = [&](int days) { GameClock::SetTest(now += days * Day), calendars.Update(); };
    auto clear = [] {
        while (PopupManager::Instance->PopupActive()) PopupManager::Instance->DeactivatePopup(), engine::RunFrames(30);
    };
    for (int days : {0, 1, 3, 31}) {
        for (int i = 0; i < 3; ++i) pass(1), calendars.ClaimRewards(), clear();
        pass(1);
        PanelPopupDailyRewardsClaim::Open();
        ASSERT_TRUE(ComesIn("PanelPopupDailyRewardsClaim"));
        pass(days);
        engine::RunFrames(90);
        std::vector<std::string> shown, given;
        for (auto* tile : ui.Find("PanelPopupDailyRewardsClaim")->Object().GetAllInChildren<PanelMenuItemObject>())
            shown.push_back(tile->Info().ToString());
        for (const RewardItem& reward : calendars.ClaimRewards()) given.push_back(ItemInfo(reward).ToString());
        EXPECT_EQ(shown.size(), 2u) << days;
        EXPECT_EQ(shown, given) << "after " << days << " days";
        clear();
    }
}

TEST_F(Home, AGiftInTheInboxIsCollectedOnce) {
    ASSERT_TRUE(Start());
    auto gold = PlayerData::Instance->m_wallet->Gold();
    InboxMessage::Push("A gift", "Well done", {{eItemCategory::CURRENCY, 0, -1, 50}}, 0, "");
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Collect"));
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 50);
    ASSERT_TRUE(TakeRewards());
    EXPECT_FALSE(ui.CanPress("PanelMenuSocial", "OnButton_Collect"));
    EXPECT_EQ(InboxMessage::All().size(), 1u) << "the message can still be read";
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 5));
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(InboxMessage::All().empty());
}

TEST_F(NewLevel, IsAnnouncedOnThePageWhereItWasReached) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    const ModeSpecificEnergy& energy =
        *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    const int before = energy.GetMaxEnergy();
    while (energy.GetMaxEnergy() == before) levels.AddXp(int(levels.GetXpLimit(levels.m_CurrentXpLevel)));
    EXPECT_TRUE(ShownWithin("PanelPopupLevelUp", 5));
    EXPECT_EQ(ui.Text("PanelPopupLevelUp", "labelGains"), Localize("k_LEVEL_UP_ENERGY", energy.GetMaxEnergy()));
}

// The player has closed the game before the new level was announced.
TEST_F(NewLevel, IsAnnouncedOnceAfterTheNextStart) {
    ASSERT_TRUE(Start());
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpLimit(levels.m_CurrentXpLevel)));
    RewardAnalyser::CacheRewards(eGameMode::MAX, "Box", "", {RewardItem(eCurrency::Cash, 10)});
    engine::RunFrames(2);
    engine::Reset();
    Scenes::Load("_Intro");
    for (const char* popup : {"PanelPopupItemReward", "PanelPopupLevelUp"})
        EXPECT_TRUE(RunUntil(
            [&] {
                if (!ui.Find(popup)) Walkthrough::Hold(engine::Key::Return);
                return ui.Find(popup) != nullptr;
            },
            30))
            << popup;
    engine::RunFrames(2);
    ASSERT_TRUE(StartAgain());
    EXPECT_FALSE(PlayerData::Instance->m_XpLevels->GetXpLevelUp());
    EXPECT_TRUE(RewardAnalyser::cachedRewards.empty());
}

TEST_F(Home, APrizeThatArrivesOnTheHomePageIsShown) {
    ASSERT_TRUE(Start());
    RewardAnalyser::CacheRewards(eGameMode::MAX, "Night League", "Milestone", {RewardItem(eCurrency::Gold, 10)});
    EXPECT_TRUE(ShownWithin("PanelPopupItemReward", 5));
}

TEST_F(Home, TheMoneyBarAdvertisesTheStoreWhileThereIsAnOffer) {
    ASSERT_TRUE(Start());
    const StoreDataManager& store = *StoreDataManager::Instance;
    Ptr<StoreDataItem> product;
    store.ForEachItem([&](const auto& item) {
        item->m_VARDO_IsOfferItem = false;
        if (!product && item->GetItemValid()) product = item;
    });
    ASSERT_TRUE(product);
    for (bool isOn : {true, false, true}) {
        product->m_VARDO_IsOfferItem = product->m_VARDO_IsOfferItemVisible = isOn;
        EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuPlayer", "OnButton_Offer") == isOn; }, 5)) << isOn;
    }
    product->m_PurchaseLimitCount = 0;
    EXPECT_TRUE(RunUntil([&] { return !ui.CanPress("PanelMenuPlayer", "OnButton_Offer"); }, 5))
        << "the advertisement disappears when the offer is sold out";
}

TEST_F(Home, AnOfferWithoutItsPictureShowsTheProduct) {
    ASSERT_TRUE(Start());
    Ptr<StoreDataItem> product;
    StoreDataManager::Instance->ForEachItem([&](const auto& item) {
        if (!product && item->GetItemValid() && !item->IsRobot()) product = item;
    });
    ASSERT_TRUE(product);
    product->m_Icon = "http://127.0.0.1:1/a.png";
    product->m_VARDO_IsOfferItem = product->m_VARDO_IsOfferItemVisible = true;
    auto picture = [this] {
        return ui.Find("PanelMenuHomeOffer")->Object().FindChild("spriteOffer")->Get<engine::UISprite>()->SpriteName();
    };
    const std::string title = StoreLook::GetTitle(*product);
    ASSERT_TRUE(RunUntil([&] { return ui.Text("PanelMenuHomeOffer", "labelOffer") == title; }, 30)) << title;
    EXPECT_TRUE(engine::Theme::HasSprite(picture())) << picture();
}

TEST_F(Home, NewsAboutAProductOpensItsPopupOnTheSamePage) {
    ASSERT_TRUE(Start());
    auto news = Make<UIFeed>();
    StoreDataManager::Instance->ForEachItem([&](const auto& item) {
        if (news->packname.empty() && item->GetItemValid() && !item->IsContainer()) news->packname = item->m_ItemID;
    });
    PanelMenuHomeEvents::OnFeedSelectEvent(news);
    engine::RunFrames(60);
    EXPECT_TRUE(PopupManager::Instance->PopupActive()) << news->packname;
    EXPECT_EQ(UIManager::StateMenu(), UIManager::MenuState::HOME);
}

TEST_F(Home, TwoCountdownsOfOneOfferAgree) {
    ASSERT_TRUE(Start());
    HearOfLevels();
    int seen = 0;
    for (int frames = 0; frames < 3000 && seen < 200; ++frames, engine::RunFrames(1)) {
        if (ui.Text("PanelMenuHomeNewsObject", "labelTitle") != ui.Text("PanelMenuHomeOffer", "labelOffer")) continue;
        ++seen;
        ASSERT_EQ(ui.Text("PanelMenuHomeNewsObject", "labelTimer"), ui.Text("PanelMenuHomeOffer", "labelTimer"));
    }
    EXPECT_EQ(seen, 200);
}

TEST_F(Home, TheReturnKeyLeadsThroughAllMessages) {
    ASSERT_TRUE(Start());
    auto gold = PlayerData::Instance->m_wallet->Gold();
    for (const char* name : {"First", "Second"}) {
        InboxMessage::Push(name, "Well done", {{eItemCategory::CURRENCY, 0, -1, 50}}, 0, "");
        InboxMessage::Push(name, "Only news", {}, 0, "");
    }
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    for (int i = 0; i < 12 && InboxMessage::CountUnread() > 0; ++i)
        engine::RunFrames(60), Walkthrough::Hold(engine::Key::Return);
    EXPECT_EQ(InboxMessage::CountUnread(), 0);
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 100);
    EXPECT_EQ(InboxMessage::All().size(), 4u) << "no message is deleted by itself";
    for (int i = 0; i < 4; ++i) ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Delete"));
    EXPECT_TRUE(InboxMessage::All().empty());
}

TEST_F(Home, AMessageThatArrivesInTheOpenInboxIsShownAtOnce) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox") && ComesIn("PanelMenuSocial"));
    auto count = [this] { return ui.Badge("PanelMenuPlayer", "badgeInbox"); };
    InboxMessage::Push("A letter", "Only news");
    EXPECT_EQ(ui.Text("PanelMenuSocialInboxObject", "labelName"), "A letter");
    EXPECT_EQ(ui.Text("PanelMenuSocial", "labelTitle"), "A letter");
    EXPECT_EQ(count(), 0) << "the player is reading it";
    const RewardItem gold(eCurrency::Gold, 50);
    InboxMessage::Push("A gift", "Well done", {gold});
    PanelNotificationEvents::AddGift("A gift", "", gold);
    EXPECT_EQ(ui.Text("PanelMenuSocialInboxObject", "labelName"), "A gift");
    EXPECT_EQ(count(), 1) << "the gift hasn't been collected";
    EXPECT_FALSE(RunUntil([] { return PanelNotification::Instance->Active(); }, 3));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back") && ShownWithin("PanelMenuHome", 5));
    EXPECT_FALSE(RunUntil([] { return PanelNotification::Instance->Active(); }, 3));
    for (auto& message : InboxMessage::All()) message.m_RefRewardMsg->SetIsRewardCollected(true);
}

TEST_F(Home, TheInboxOpensWithAnUncollectedGift) {
    ASSERT_TRUE(Start());
    InboxMessage::Push("Waits", "Well done", {{eItemCategory::CURRENCY, 0, -1, 50}}, 0, "");
    InboxMessage::Push("Read", "Only news", {}, 0, "");
    for (auto& message : InboxMessage::All())
        if (!message.CanClaim()) message.m_RefRewardMsg->SetIsRewardVisited(true);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Collect"));
    ASSERT_TRUE(TakeRewards());
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Delete"));
}

TEST_F(Home, ANotificationOpensItsMessageEvenIfThatArrivesLater) {
    ASSERT_TRUE(Start());
    InboxMessage::Push("Prize", "", {}, 0, "Duel:RR");
    InboxMessage::Push("Newer", "");
    auto isRead = [this](const char* title) {
        return RunUntil([&] { return ui.Text("PanelMenuSocial", "labelTitle") == title; }, 5);
    };
    UIManager::Instance->ShowSocial(eSocialState::INBOX, "Duel");
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    EXPECT_TRUE(isRead("Prize"));
    UIManager::Instance->ShowSocial(eSocialState::INBOX, "Next");
    engine::RunFrames(90);
    InboxMessage::Push("Late", "", {}, 0, "Next:RR");
    EXPECT_TRUE(isRead("Late"));
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Delete"));
}

TEST_F(Home, AMessageBehindAnotherPageStaysUnread) {
    ASSERT_TRUE(Start());
    InboxMessage::Push("News", "Only news", {}, 0, "");
    UIManager::Instance->ShowSocial(eSocialState::FRIENDS);
    ASSERT_TRUE(ShownWithin("PanelMenuSocialFriends", 5));
    engine::RunFrames(120);
    EXPECT_EQ(InboxMessage::CountUnread(), 1);
    UIManager::Instance->ShowSocial(eSocialState::INBOX);
    EXPECT_TRUE(RunUntil([] { return InboxMessage::CountUnread() == 0; }, 5));
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Delete"));
}

TEST_F(Home, AMessageHasRoomForAllItsGiftsAndButtons) {
    ASSERT_TRUE(Start());
    InboxMessage::Push("Another one", "");
    auto message = engine::Make<InboxSystem::Reward>();
    message->rewardName = "Much at once";
    message->rwdUrl = "http://127.0.0.1:1/a.png";
    message->rewardData = "YES,,https://example.org,More,";
    for (int i = 1; i <= 10; ++i) message->rewardData += fmt::format("{}CURRENCY;Cash;;{}", i > 1 ? "~" : "", i);
    message->rewardData += ",3,In plain words";
    ASSERT_TRUE(Inbox::PushLocalRewardToInbox(message));
    UIManager::Instance->ShowSocial(eSocialState::INBOX, "");
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    engine::RunFrames(60);
    // Heights of the upper edges of the items in this grid (side 1), or of their lower edges (-1).
    auto heights = [this](const char* name, float side) {
        auto* grid = ui.Find("PanelMenuSocial")->Object().FindChild(name)->Get<UIGrid>();
        std::vector<float> edges;
        for (SceneObject* item : grid->Items())
            edges.push_back(item->transform.ToWorld({0, side * item->Get<UIWidget>()->Size().y / 2, 0}).y);
        std::ranges::sort(edges);
        return edges;
    };
    auto* picture = ui.Find("PanelMenuSocial")->Object().FindChild("textureMessage")->Get<UITexture>();
    EXPECT_EQ(picture->Picture(), message->rwdUrl);
    const std::string told = Files::Read(Files::DataFolder() + "/analytics.txt").Or({});
    EXPECT_EQ(told.find("\tInbox_Open\t"), told.rfind("\tInbox_Open\t")) << "the inbox was opened once";
    EXPECT_NE(told.find("\tInbox_Open\t"), told.npos);
    EXPECT_EQ(heights("gridItems", -1).size(), 10u);
    EXPECT_GT(heights("gridItems", -1).front(), heights("gridButtons", 1).back());
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Collect"));
    ASSERT_TRUE(TakeRewards());
    auto buttons = heights("gridButtons", 1);
    EXPECT_EQ(buttons.size(), 4u);
    EXPECT_EQ(buttons.front(), buttons.back()) << "all buttons in one line";
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Delete"));
    EXPECT_EQ(picture->Picture(), "");
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Delete"));
}

// The save is written first. After that the service's message is marked as collected, in other files. The game may
// crash in between.
TEST_F(OnService, AGiftInTheSaveIsNotGivenAgainAfterACrash) {
    Json gift = Json::Object({{"rwd_id", 77},
                              {"rwd_name", "A gift"},
                              {"rwd_data", "YES,,,,CURRENCY;Gold;;50"},
                              {"create_ts", (now - 60) * 1000},
                              {"expire_ts", (now + 86400) * 1000}});
    ASSERT_TRUE(
        Files::WriteWhole(offered + "/inbox.json", Json::Object({{"rewardResponseList", Json::List({gift})}}).Print()));
    ASSERT_TRUE(Start());
    auto gold = PlayerData::Instance->m_wallet->Gold();
    engine::FileWriter::Flush();
    std::map<std::string, std::string> before;
    for (const std::string& file : Files::List(Files::DataFolder(), true))
        if (!file.starts_with("player.save")) before[file] = Files::Read(Files::DataFolder() + "/" + file).Or({});
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(RunUntil([] { return InboxMessage::CountUnread() == 1; }, 20));
        ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
        ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
        engine::RunFrames(30);
        ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Collect"));
        EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 50);
        if (visit == 1) break;
        engine::Reset();
        engine::FileWriter::Flush();
        for (auto& [file, content] : before) EXPECT_TRUE(Files::WriteWhole(Files::DataFolder() + "/" + file, content));
        Settings::Reload();
        QVPlayerPref::Reload();
        ASSERT_TRUE(StartAgain());
    }
}

TEST_F(Home, ThePortraitOpensThePlayersProfile) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_PlayerProfile"));
    ASSERT_TRUE(ShownWithin("PanelPopupPlayerProfile", 2));
    EXPECT_EQ(ui.Text("PanelPopupPlayerProfile", "labelPlayerNameAndAllianceTag"), UIManager::GetUserName());
    const std::size_t owned = PlayerData::Instance->GetOwnedCharacters().size();
    EXPECT_EQ(ui.Text("PanelPopupPlayerProfile", "labelTotalHeadliners"),
              fmt::format("{}/{}", owned, owned + PlayerData::Instance->GetUnownedCharacters().size()));
    auto portrait = [this] {
        return ui.Find("PanelMenuPlayer")->Object().FindChild("textureCharacter")->Get<UITexture>()->Picture();
    };
    std::string best = portrait();
    ASSERT_TRUE(Press("PanelPopupPlayerProfileCharacterObject", "OnButton_Select"));
    EXPECT_NE(portrait(), best) << "the portrait shows the robot that the player has chosen";
    EXPECT_EQ(portrait(), SquadLook::Portrait(PlayerProfileData::Mine->FirstRobot()->m_character->Info()));
}

TEST_F(Home, ALeaderboardOpensTheProfilesOfOtherPlayers) {
    ASSERT_TRUE(Start());
    PanelPopupLeaderboard::Open("Night league", {{.Rank = 1, .Name = "Mina K.", .Score = "90", .UserName = "Bot_01"},
                                                 {.Rank = 2, .Name = "Nobody", .Score = "80", .UserName = "nobody"}});
    ASSERT_TRUE(Press("PanelPopupLeaderboardObject", "OnButton_Profile"));
    ASSERT_TRUE(ShownWithin("PanelPopupPlayerProfileCharacterObject", 5));
    std::string level = ui.Text("PanelPopupPlayerProfile", "labelPlayerLevel");
    EXPECT_GE(engine::ParseInt(engine::Split(level, ' ').at(1)), 6) << level << ": players of the game rise in level";
    EXPECT_NE(level.find(Localize("k_MACHINE_TITLE")), std::string::npos) << "the profile says that the game plays her";
    EXPECT_EQ(ui.Text("PanelPopupPlayerProfile", "labelPlayerNameAndAllianceTag"), "Mina K.");
    const std::string owned = engine::Split(ui.Text("PanelPopupPlayerProfile", "labelTotalHeadliners"), '/').at(0);
    EXPECT_GE(engine::ParseInt(owned), 5) << "she still has an alliance, though it may be another one";
    EXPECT_TRUE(ui.Find("PanelPopupPlayerProfileCharacterObject"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Close"));
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupLeaderboardObject", "OnButton_Profile"); }, 5));
    PanelPopupPlayerProfile::Open("nobody");
    EXPECT_TRUE(ShownWithin("PanelPopupOk", 5)) << "the service doesn't know this name";
}

TEST_F(Home, ALeaderboardScrollsToThePlayersOwnRow) {
    ASSERT_TRUE(Start());
    for (auto [own, place] : {std::pair{3, 0.0f}, {10, 10 * 88 - 128.0f}, {39, 40 * 88 - 482.0f}}) {
        std::vector<LeaderboardPlayer> players;
        for (int i = 0; i < 40; ++i) players.push_back({.Rank = i + 1, .Name = "Somebody", .Player = i == own});
        PanelPopupLeaderboard::Open("Night league", players);
        ASSERT_TRUE(ComesIn("PanelPopupLeaderboard"));
        auto* list = ui.Find("PanelPopupLeaderboard")->Object().FindChild("panelPlayers")->Get<engine::UIScrollView>();
        const float top = list->Panel().Place().y;
        auto isAt = [&](float wanted) {
            return RunUntil([&] { return std::abs(list->Panel().Place().y - top - wanted) < 2; }, 3);
        };
        ASSERT_TRUE(Press("PanelPopupLeaderboard", "OnButton_You"));
        EXPECT_TRUE(isAt(place)) << own << ": " << list->Panel().Place().y - top;
        ASSERT_TRUE(Press("PanelPopupLeaderboard", "OnButton_Top"));
        EXPECT_TRUE(isAt(0)) << own;
        ASSERT_TRUE(Press("PanelPopupLeaderboard", "OnButton_Close"));
    }
}

TEST_F(FirstRobot, UnlocksTheTabOfLootCases) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2"));
    engine::RunFrames(60);
    PlayerData::Instance->m_ownedCharacters.clear();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    engine::RunFrames(60);
    EXPECT_FALSE(ui.CanPress("PanelMenuNavigation", "Nav_6"));
    RewardAnalyser::ProcessItem({eItemCategory::CHARACTERS, 10, 2}, 1);
    engine::RunFrames(10);
    EXPECT_TRUE(ui.CanPress("PanelMenuNavigation", "Nav_6"));
}

TEST_F(Home, AFreeLootCaseCanBeOpenedFromTheHomePage) {
    ASSERT_TRUE(Start());
    std::string freeCase = Localize("k_LOOT_HOURLY");
    ASSERT_TRUE(RunUntil([&] { return ui.Text("PanelMenuHomeTimedGacha", "labelName") == freeCase; }, 8));
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_ClaimGacha"));
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 5));
    EXPECT_EQ(ui.Text("PanelMenuLoot", "labelClaimName"), freeCase);
}

TEST_F(LateLesson, AFreeLootCaseWaitsForTheTutorialAndIsCountedOnOtherPagesAfterIt) {
    ASSERT_TRUE(Start());
    auto& lessons = *PlayerProgressionData::Instance->m_tutorial;
    lessons.ResetTutorial(eTutorial::UPGRADE_1);
    PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_TimedGachaInventory.clear();
    TimedGachaManager::Initialize();
    engine::RunFrames(90);
    EXPECT_EQ(ui.Text("PanelMenuHomeTimedGacha", "labelTimer"), Localize("k_LOOT_STORY_FIRST"));

    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1"));
    engine::RunFrames(60);
    int before = PanelMenuNavigation::CountOpenCases();
    lessons.SetTutorialComplete(eTutorial::UPGRADE_1);
    EXPECT_TRUE(RunUntil([&] { return PanelMenuNavigation::CountOpenCases() == before + 2; }, 12))
        << "the first free cases need no waiting time";
}

TEST_F(Home, TwoQuickRequestsOpenOneScreen) {
    ASSERT_TRUE(Start());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SETTINGS);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SETTINGS);
    ASSERT_TRUE(ShownWithin("PanelMenuSettings", 5));
    engine::RunFrames(10);
    int count = 0;
    for (SceneObject* child : UIRoot::Get().Object().Children()) count += child->name == "PanelMenuSettings";
    EXPECT_EQ(count, 1);
}

TEST_F(Home, ARobotShownForANewsItemDisappearsWithIt) {
    ASSERT_TRUE(Start());
    std::string own = ui.Text("PanelMenuHome", "labelName");
    PanelMenuHomeEvents::OnCharacterFeatureEvent(eCharacterNames::Zada, eRarity::STAR_4, Make<UIFeed>());
    ASSERT_NE(ui.Text("PanelMenuHome", "labelName"), own);
    for (const char* screen : {"Nav_1", "Nav_0"}) {  // goes to another page and back; the news item has expired by then
        ASSERT_TRUE(Press("PanelMenuNavigation", screen));
        engine::RunFrames(60);
    }
    EXPECT_EQ(ui.Text("PanelMenuHome", "labelName"), own);
}

TEST_F(Home, OnePageDotIsBrightEvenForTwelveBanners) {
    ASSERT_TRUE(Start());
    std::vector<Ptr<UIFeed>> many;
    while (many.size() < 12) many.push_back(Make<UIFeed>());
    PanelMenuHomeEvents::OnFeedRefreshEvent(many);
    for (int banner = 12; banner > 8; --banner) {
        PanelMenuHomeEvents::OnFeedNextEvent(-1, false);
        engine::RunFrames(40);
        auto marks = ui.Find("PanelMenuHomeNewsFeed")->Object().GetAllInChildren<engine::UISprite>();
        auto isBright = [](auto* mark) {
            return mark->Object().name.starts_with("spriteMarker") && mark->Alpha() > 0.9f;
        };
        EXPECT_EQ(std::ranges::count_if(marks, isBright), 1) << banner;
    }
}

// Below level 3 the news asks the player to follow a page. From then on it asks for an account, until the reward for
// linking one was given.
TEST_F(Home, TheNewsAsksThePlayerEitherToFollowAPageOrToLinkAnAccount) {
    ASSERT_TRUE(Start());
    std::set<std::string> asked;
    PanelMenuHomeEvents::OnFeedRefreshEvent.Add(&UIRoot::Get(), [&](const std::vector<Ptr<UIFeed>>& feeds) {
        asked.clear();
        for (auto& feed : feeds)
            if (feed->tag == "account" || feed->tag == "follow") asked.insert(feed->tag);
    });
    struct {
        int level;
        bool hasReward;
        std::set<std::string> asks;
    } cases[] = {{3, false, {"account"}}, {3, true, {}}, {1, false, {"follow"}}};
    for (auto& c : cases) {
        PlayerData::Instance->m_XpLevels->m_CurrentXpLevel = c.level;
        PlayerData::Instance->m_isFBLoginRewarded = c.hasReward;
        EXPECT_TRUE(RunUntil([&] { return asked == c.asks; }, 5)) << "level " << c.level;
    }
}

// The question is about the gift in the inbox. A player who closes both popups can still open the daily reward and the
// inbox from the home page.
TEST_F(NewSession, ShowsTheDailyRewardAndThenAsksOneQuestion) {
    ASSERT_TRUE(Start());
    InboxMessage::Push("A gift", "Well done", {{eItemCategory::CURRENCY, 0, -1, 50}}, 0, "");
    PanelMenuHome::ResetSessionInitFlag();
    auto comeHome = [&] {
        for (const char* tab : {"Nav_1", "Nav_0"}) {
            Press("PanelMenuNavigation", tab);
            engine::RunFrames(60);
        }
    };
    comeHome();
    ASSERT_TRUE(Press("PanelPopupDailyRewardsClaim", "OnButton_Calendar"));
    ASSERT_TRUE(Press("PanelPopupDailyRewards", "OnButton_Back")) << "the calendar has a back button, too";
    for (const char* popup : {"PanelPopupDailyRewardsClaim", "PanelPopupYesNo"}) {
        ASSERT_TRUE(ShownWithin(popup, 5)) << popup;
        engine::RunFrames(30);
        PutAway();
    }
    engine::RunFrames(120);
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
    comeHome();
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
    EXPECT_TRUE(ui.CanPress("PanelMenuHome", "OnButton_DailyRewards"));
    EXPECT_TRUE(ui.CanPress("PanelMenuPlayer", "OnButton_Inbox"));
}

TEST_F(NewSession, NoOtherPopupComesBetweenTheQuestionAndTheInbox) {
    ASSERT_NO_FATAL_FAILURE(BeginWithAGift());
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    engine::RunFrames(120);
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
}

TEST_F(NewSession, GiftsThatThePlayerHasJustSeenAreNotMentionedAgain) {
    ASSERT_TRUE(Start());
    while (PopupManager::Instance->PopupActive()) PutAway(), engine::RunFrames(60);
    for (bool looksHimself : {true, false}) {
        InboxMessage::Push("A gift", "Well done", {{eItemCategory::CURRENCY, 0, -1, 50}}, 0, "");
        looksHimself ? UIManager::Instance->ShowSocial(eSocialState::INBOX)
                     : UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SQUAD);
        engine::RunFrames(120);
        UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
        auto isAsked = [this] {
            if (!ui.Find("PanelPopupYesNo") && PopupManager::Instance->PopupActive()) PutAway();
            return ui.Find("PanelPopupYesNo") != nullptr;
        };
        EXPECT_EQ(RunUntil(isAsked, 20), !looksHimself);
        SessionStart::Begin();
    }
}

// The player comes back from another window, and the game loads itself again with new rules from the service. The
// popups of the session were shown before that.
TEST_F(NewSession, DoesNotBeginWhenTheServiceSendsNewRules) {
    ASSERT_NO_FATAL_FAILURE(BeginWithAGift());
    ASSERT_TRUE(ui.Find("PanelPopupYesNo")) << "the question about the gift";
    PutAway();

    const std::string rules = Files::DataFolder() + "/offered/Alliance/_ClanRulesDataList.txt";
    ASSERT_TRUE(Files::WriteWhole(rules, R"({"cost": 2000})"));
    engine::RunFrames(120);
    engine::Loop::Focus(false);
    using Type = LocalPushNotificationManager::LP_TYPE;
    EXPECT_TRUE(LocalPushNotificationManager::Instance->scheduled.contains(Type::PLAYER_IDLE_1_DAY));
    DateTime::MoveNowForTests(engine::TimeSpan::FromSeconds(100));
    engine::Loop::Focus(true);
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    ASSERT_TRUE(ShownWithin("PanelMenuIntro", 30));
    engine::RunFrames(60);
    ASSERT_TRUE(ui.Press("PanelMenuIntro", "OnButton_Skip") && ShownWithin("PanelMenuHome", 10));
    EXPECT_EQ(ClanRulesData::Instance().cost, 2000);
    EXPECT_FALSE(RunUntil([] { return PopupManager::Instance->PopupActive(); }, 10))
        << "all popups of this session were already shown";
    Files::Remove(rules);
}

// On other pages the hint would cover tabs and lists.
TEST_F(NewSession, AHintAboutTheUserNameWaitsForTheHomePage) {
    ASSERT_TRUE(Start());
    while (PopupManager::Instance->PopupActive()) PutAway(), engine::RunFrames(60);
    UIManager::Instance->ShowSocial(eSocialState::INBOX);
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    PanelNotificationEvents::AddMessage("NoName", "Choose a name", 3, 100);
    auto isTold = [&] {
        return ui.Find("PanelNotification") && ui.Text("PanelNotification", "labelMessageDefault") == "Choose a name";
    };
    EXPECT_FALSE(RunUntil(isTold, 5));
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(RunUntil(isTold, 20));
}

TEST_F(OnService, AGiftThatTheGameAsksAboutIsNotAnnouncedAsWell) {
    ASSERT_TRUE(OpenEvents());
    PanelMenuHome::ResetSessionInitFlag();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    ASSERT_TRUE(ShownWithin("PanelPopupDailyRewardsClaim", 10));
    InboxMessage::Push("Night League", "Well done", {{eItemCategory::CURRENCY, 0, -1, 50}}, 0, "");
    const std::string news = "Rewards of Night League are in your inbox";
    PanelNotificationEvents::AddMessage("InboxReward", news, 3, 0);
    engine::RunFrames(30);
    PutAway();
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    engine::RunFrames(30);
    PutAway();
    auto isTold = [&] {
        return ui.Find("PanelNotification") && ui.Text("PanelNotification", "labelMessageDefault") == news;
    };
    EXPECT_FALSE(RunUntil(isTold, 5));
}

TEST_F(Home, EnergyIsBoughtWhereItIsMissing) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    auto& energy = *player.m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    ASSERT_TRUE(energy.AttemptConsumeEnergy(energy.EnergyLevel()));
    player.m_wallet->AttemptCredit(eCurrency::Gold, 100);
    auto gold = player.m_wallet->Gold();
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Energy"));
    ASSERT_TRUE(Press("unitObj", "OnButton_Select"));
    EXPECT_LT(player.m_wallet->Gold(), gold);
    EXPECT_EQ(energy.EnergyLevel(), 0);
    ASSERT_TRUE(Press("unitObj", "OnButton_Select"));
    EXPECT_EQ(energy.EnergyLevel(), 5) << "the bought energy can be used";
    gold = player.m_wallet->Gold();
    ASSERT_TRUE(Press("unitObj", "OnButton_Add"));
    std::string price = ui.Text("unitObj", "labelDo");
    ASSERT_TRUE(Press("unitObj", "OnButton_Select"));
    EXPECT_EQ(std::to_string(gold - player.m_wallet->Gold()), price) << "the price of both";
    ASSERT_TRUE(Press("unitObj", "OnButton_Select"));
    EXPECT_EQ(energy.EnergyLevel(), 15) << "two packs at once";
}

TEST_F(Home, TheEnergyForAllianceEventsIsShownBesideThatForTheStory) {
    ASSERT_TRUE(Start());
    auto& energies = *PlayerData::Instance->m_PlayerModeEnergy;
    energies.GetModeSpecificEnergy(eEnergyMode::DEFAULT)->SetEnergyLevel(3);
    energies.GetModeSpecificEnergy(eEnergyMode::ALLIANCE_EVENTS)->SetEnergyLevel(2);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Energy"));
    ASSERT_TRUE(ShownWithin("PanelPopupEnergyInfo", 3));
    auto count = [this] { return ui.Text("PanelPopupEnergyInfo", "LabelDefaultEnergyCount"); };
    std::string other = ui.Text("PanelPopupEnergyInfo", "labelOther");
    EXPECT_EQ(count()[0], '3');
    EXPECT_EQ(other[0], '2');
    ASSERT_TRUE(Press("PanelPopupEnergyInfo", "OnButton_Other"));
    EXPECT_EQ(count(), other);
}

TEST_F(Home, ACampaignGivesItsGiftOnceToTheRightPlayers) {
    ASSERT_TRUE(Start());
    GameClock::SetTest(1'800'000'000);
    const_cast<GameSwitches&>(GameSwitches::Now()).m_LocalRewardPush =
        "9,0,1900000000,-1,-1,-1,-1,ALL,-1,-1,,CURRENCY;Gold;;20,k_NEW,k_NEW";
    LocalRewardPush::CheckForRewardAvailability();
    EXPECT_TRUE(InboxMessage::All().empty()) << "campaigns are checked at the start of the game, not after each fight";
    struct Case {
        const char* campaign;
        int messages;  // number in the inbox afterwards
    };
    for (Case c : {Case{"1,0,1900000000,-1,-1,5,-1,ALL,-1,-1,,CURRENCY;Gold;;20,k_NEW,k_NEW", 0},  // from level 5 on
                   {"1,0,1700000000,-1,-1,-1,-1,ALL,-1,-1,,CURRENCY;Gold;;20,k_NEW,k_NEW", 0},  // this campaign is over
                   // Only for players who have spent real money.
                   {"1,0,1900000000,-1,-1,-1,-1,PU,1,-1,,CURRENCY;Gold;;20,k_NEW,k_NEW", 0},
                   {"1,0,1900000000,-1,-1,-1,-1,ALL,-1,-1, TIER1 ,CURRENCY;Gold;;20,k_NEW,k_NEW", 0},
                   // Has no gift; the same campaign comes again below, with one.
                   {"1,0,1900000000,-1,-1,-1,-1,ALL,-1,-1,,,k_NEW,k_NEW", 0},
                   {"1,0,1900000000,-1,-1,1,1,NPU,-1,-1,;,CURRENCY;Gold;;20,k_NEW,k_NEW", 1},
                   {"1,0,1900000000,-1,-1,1,1,NPU,-1,-1,;,CURRENCY;Gold;;20,k_NEW,k_NEW", 1},
                   {"2,0,1900000000,-1,-1,1,1,NPU,-1,-1,;,CURRENCY;Gold;;20,k_NEW,k_NEW", 2},
                   // Campaign 1 once more, after another one.
                   {"1,0,1900000000,-1,-1,1,1,NPU,-1,-1,;,CURRENCY;Gold;;20,k_NEW,k_NEW", 3}}) {
        LocalRewardPush::Offer(c.campaign);
        EXPECT_EQ(int(InboxMessage::All().size()), c.messages) << c.campaign;
    }
    EXPECT_EQ(ui.Badge("PanelMenuPlayer", "badgeInbox"), 3) << "the bar shows the new messages at once";
}

TEST_F(Home, TheNextFightShowsItsRealPrizeWhenABeltEnds) {
    ASSERT_TRUE(Start());
    auto prize = [] {
        int money = 0;
        for (auto* tile : FindAll<PanelMenuItemObject>())
            if (tile->Info().IsMoney()) money += tile->Info().Value;
        return money;
    };
    auto comeBack = [this] {
        for (const char* tab : {"Nav_1", "Nav_0"}) ui.Press("PanelMenuNavigation", tab), engine::RunFrames(60);
        return ui.Find("PanelMenuHome") != nullptr;
    };
    const int usual = prize();
    BeltBonusList& belts = *PlayerData::Instance->m_activeBeltBonusList;
    for (eGameMode mode : {eGameMode::STORY_MODE, eGameMode::PVE_EVENT}) belts.Win(mode, 3, 600);
    ASSERT_TRUE(comeBack());
    EXPECT_GT(prize(), usual);
    const std::string kept = belts.Pack();
    GameClock::SetTest(GameClock::Seconds() + 700);
    belts = {}, belts.Load(kept);  // as if the game had been closed when the belt ended
    EXPECT_TRUE(RunUntil([&] { return prize() == usual; }, 3)) << prize();
    auto isTold = [&] {  // asked repeatedly, because other notifications may come first
        return ui.Find("PanelNotification") &&
               ui.Text("PanelNotification", "labelMessageDefault") == Localize("k_BELT_OVER_STORY");
    };
    EXPECT_TRUE(RunUntil(isTold, 20));
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("Belt").empty())
        << "the player didn't know about the other belt";
}

TEST_F(Home, ABoostForCashRaisesThePrizeShownForTheNextFight) {
    ASSERT_TRUE(Start());
    PlayerInventory& own = *PlayerData::Instance->m_PlayerInventory;
    own.Add({eItemCategory::BOOSTS, Number(eBoostID::CASH_MULTIPLIER_5)});
    auto isBoosted = [] {
        return std::ranges::any_of(FindAll<PanelMenuItemObject>(), [](PanelMenuItemObject* tile) {
            auto* label = tile->Object().FindChild("labelInfo");
            return tile->Info().IsMoney() && label->Get<UILabel>()->Text().find(" + ") != std::string::npos;
        });
    };
    EXPECT_FALSE(isBoosted());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_CurrencySoft"));
    ASSERT_TRUE(Press("PanelPopupCurrencyInfo", "OnButton_Boosts"));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    engine::RunFrames(30);
    PutAway();
    engine::RunFrames(60);
    EXPECT_TRUE(isBoosted());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_CurrencySoft"));
    EXPECT_TRUE(Press("PanelPopupCurrencyInfo", "OnButton_Boosts"))
        << "the page shows the remaining time of the last boost";
    PutAway();
    GameClock::SetTest(GameClock::Seconds() + 7200);
    EXPECT_TRUE(RunUntil([&] { return !isBoosted(); }, 3));
}

TEST_F(Home, TheWalletLeadsToTheBoostsThatMatchChipsBuy) {
    ASSERT_TRUE(Start());
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    wallet.AttemptCredit(eCurrency::MatchChips, 1000);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_CurrencySoft"));
    ASSERT_TRUE(Press("PanelPopupCurrencyInfo", "OnButton_Boosts"));
    const auto boosts = FindAll<PanelPopupRepairObject>();
    ASSERT_FALSE(boosts.empty());
    boosts.back()->OnButton_Select();
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Buy"));
    EXPECT_TRUE(RunUntil([&] { return wallet.Balance(eCurrency::MatchChips) < 1000; }, 3));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    EXPECT_TRUE(PlayerData::Instance->m_PlayerInventory->GetActiveVersusBoost());
}

TEST_F(Home, ARewardWithoutAFightIsShownOnlyInItsPopup) {
    ASSERT_TRUE(Start());
    while (!NextStoryFight().IsReward()) StoryModeProgressionData::Current()->HandleStoryModeProgression();
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    engine::RunFrames(5);
    EXPECT_TRUE(PopupManager::Instance->PopupActive());
    for (const char* sum : {"objCashTween", "objGoldTween"})
        EXPECT_FALSE(ui.Find("PanelMenuPlayer")->Object().FindChild(sum)->IsActive()) << sum;
}

// Each time two popups are open, and a button of the front one leads to a page.
TEST_F(Home, APopupThatLeadsToAPageDoesNotCoverIt) {
    ASSERT_TRUE(Start());
    auto isFree = [] { return !PopupManager::Instance->PopupActive(); };
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Energy") && ComesIn("PanelPopupEnergyInfo"));
    wallet.AttemptDebit(eCurrency::Gold, int(wallet.Gold()) + 1, "test", {&UIRoot::Get(), [](bool) {}});
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right") && ComesIn("PanelMenuObjectives"));
    EXPECT_TRUE(isFree()) << "the page says where gold comes from";

    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back") && ComesIn("PanelMenuHome"));
    PanelPopupLeaderboard::Open("Night League", {});
    ASSERT_TRUE(ComesIn("PanelPopupLeaderboard"));
    PanelPopupPlayerProfile::Open();
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Achievements") && ComesIn("PanelMenuObjectives"));
    EXPECT_TRUE(isFree()) << "opened from the player's profile";

    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back") && ComesIn("PanelMenuHome"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1") && Press("PanelMenuPlayer", "OnButton_CurrencySoft"));
    ASSERT_TRUE(Press("PanelPopupCurrencyInfoObject", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Store") && ComesIn("PanelMenuStore"));
    EXPECT_FALSE(ui.Find("PanelPopupCurrencyInfo"));
    EXPECT_LE(PopupManager::Instance->Queue().size(), 1u) << "only the popup of the store";
}

// After a fight, the boost that worked in it has often ended before the player reads the result.
TEST_F(Home, TheMoneyShownForAPrizeIncludesABoostThatHasEndedSince) {
    ASSERT_TRUE(Start());
    PlayerInventory& own = *PlayerData::Instance->m_PlayerInventory;
    own.AddBoostToActiveCollection(BoostCollection::GetBoostByKey(eBoostID::CASH_MULTIPLIER_5)->Copy());
    const std::int64_t before = PlayerData::Instance->m_wallet->Cash();
    const std::vector<RewardItem> prize{RewardItem(eCurrency::Cash, 100)};
    RewardAnalyser::ProcessRewardList(prize);
    RewardAnalyser::CacheRewards(eGameMode::MAX, "Night League", "Milestone", prize);
    own.m_ItemsInventory->m_ActiveBoostCollection.at(std::size_t(eBoostType::CASH_MULTIPLIER_BOOST)).Reset();
    const ItemInfo told(RewardAnalyser::cachedRewards.back().Rewards.at(0));
    EXPECT_EQ(RewardAnalyser::WithBoosts(told, told.Value), 150);
    EXPECT_EQ(PlayerData::Instance->m_wallet->Cash() - before, 150);
}

// Locks versus and live events again, which the player's first rewards may have unlocked.
static void LockTabs() {
    PlayerData::Instance->m_XpLevels->m_CurrentXpLevel = 1;
    AccountLevel::Instance->ModesUnlocked.clear();
}

TEST_F(Home, AScreenKeepsItsButtonsAfterALookAtAnotherOne) {
    using enum UIManager::MenuState;
    ASSERT_TRUE(Start());
    LockTabs();
    for (auto tab : {HOME, VERSUS, EVENTS, ALLIANCE, LOOT}) {
        SCOPED_TRACE(int(tab));
        UIManager::OnMenuUITransitionEvent(tab);
        for (bool isBack : {false, true}) {
            engine::RunFrames(90);
            ASSERT_EQ(UIManager::StateMenu(), tab);
            EXPECT_TRUE(ui.CanPress("PanelMenuPlayer", "OnButton_Settings")) << isBack;
            if (isBack) break;
            UIManager::OnMenuUITransitionEvent(OBJECTIVES);
            engine::RunFrames(90);
            UIManager::OnMenuUITransitionEvent(UIManager::StateMenuPrev());
        }
    }
}

// Otherwise the texts of both pages overlap for some frames.
TEST_F(Home, APageIsGoneBeforeTheNextOneIsVisible) {
    using enum UIManager::MenuState;
    ASSERT_TRUE(Start());
    LockTabs();
    auto seen = [] {
        std::string pages;
        for (auto* page : FindAll<PanelBase>())
            if (auto* panel = page->Get<engine::UIPanel>(); panel && panel->Depth() == DepthOf(eLayer::SCREEN))
                pages += page->Object().name + " ";
        return pages;
    };
    for (auto page : {STORY, SQUAD, LOOT, OBJECTIVES, STORE, SETTINGS, VERSUS, SOCIAL, EVENTS, ALLIANCE, HOME}) {
        const std::string before = seen();
        UIManager::OnMenuUITransitionEvent(page);
        ASSERT_TRUE(RunUntil([&] { return seen() != before; }, 3)) << before;
        EXPECT_EQ(std::ranges::count(seen(), ' '), 1) << seen();
        engine::RunFrames(90);
    }
}

TEST_F(Home, TheBackButtonLeavesNestedPagesOneByOne) {
    using enum UIManager::MenuState;
    ASSERT_TRUE(Start());
    auto goTo = [](auto page) {
        UIManager::OnMenuUITransitionEvent(page);
        engine::RunFrames(90);
    };
    auto back = [] {
        UIManager::Instance->OnInput_Back();
        engine::RunFrames(90);
        return UIManager::StateMenu();
    };
    for (auto page : {LOOT, STORE, OBJECTIVES}) goTo(page);
    EXPECT_EQ(back(), STORE);
    goTo(SOCIAL);
    EXPECT_EQ(back(), STORE);
    EXPECT_EQ(back(), LOOT);
    for (auto page : {OBJECTIVES, STORE, OBJECTIVES}) goTo(page);
    EXPECT_EQ(back(), LOOT);
}
