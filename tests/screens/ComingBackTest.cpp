#include "OnService.h"
#include "config/Localization.h"
#include "core/GachaTypes.h"
#include "core/GameTypes.h"
#include "engine/base/Dates.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Widgets.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemInventory.h"
#include "progression/NightlyRepair.h"
#include "progression/PlayerProgressionData.h"
#include "progression/UnFinishedFightData.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelNotificationEvents.h"

class ComingBack : public OnService {
protected:
    static constexpr const char* Banner = "what has happened to him";
    // Restarts the game, and looks at the home screen for ten seconds. Returns the names of the popups that open by
    // themselves, and `Banner` for each second in which a notification tells what has happened to the player.
    std::vector<std::string> ComeHome() {
        engine::Reset();
        Scenes::Load("_Intro");
        if (!ShownWithin("PanelMenuIntro", 30)) return {"no title"};
        engine::RunFrames(60);
        if (!Press("PanelMenuIntro", "OnButton_Skip") || !ShownWithin("PanelMenuHome", 10)) return {"no home"};
        std::vector<std::string> told;
        for (int second = 0; second < 10; ++second) {
            engine::RunFrames(60);
            if (PanelNotificationEvents::TellsAboutPlayer()) told.push_back(Banner);
            if (!PopupManager::Instance->PopupActive()) continue;
            told.push_back(PopupManager::Instance->ActivePopup()->Object().name);
            PutAway();
        }
        return told;
    }
    bool IsOn(std::string_view panel, std::string_view node) {
        SceneObject* found = ui.Find(panel) ? ui.Find(panel)->Object().FindChild(node) : nullptr;
        return found && found->IsActive();
    }
};

TEST_F(ComingBack, ThePlayerSeesNewsAndRewardsWithinTenSeconds) {
    ASSERT_TRUE(OpenEvents());
    for (int days : {1, 7, 60}) {
        now += days * 86400;
        auto told = ComeHome();
        ASSERT_FALSE(told.empty()) << days;
        EXPECT_EQ(told.front(), "PanelPopupDailyRewardsClaim") << days;
        EXPECT_LE(told.size(), 2u) << days;
        EXPECT_TRUE(ui.Find("PanelMenuHomeNewsObject")) << days;
        EXPECT_TRUE(IsOn("PanelMenuHomeNewsObject", "widgetTimer")) << days << ": news of an event comes first";
        EXPECT_TRUE(IsOn("PanelMenuHomeTimedGacha", "objCollect")) << days << ": the free loot case is ready";
        EXPECT_TRUE(IsOn("PanelMenuHomeDailyReward", "objCollect")) << days;
        EXPECT_TRUE(ui.CanPress("PanelMenuHome", "OnButton_Season")) << days;
        EXPECT_TRUE(ui.CanPress("PanelMenuHome", "OnButton_Quests")) << days;
    }
}

// While the machine sleeps, the game's own clock stands still. So the game looks at the machine's clock.
TEST_F(ComingBack, AMachineThatSleptForOverAMinuteOffersTheDevelopersChanges) {
    ASSERT_TRUE(Start());
    engine::Reset();
    Scenes::Load("_Intro");
    engine::RunFrames(10);
    engine::Window::OnWake();  // before the menu is open, waking up has no effect
    ASSERT_TRUE(ShownWithin("PanelMenuIntro", 30));
    ASSERT_TRUE(Files::WriteWhole(offered + "/GameBalancing/changed.json", "{}"));
    auto isOffered = [this] {
        return ui.Find("PanelPopupOk") &&
               ui.Text("PanelPopupOk", "labelTitle") == Localize("k_BALANCING_FILE_DOWNLOAD_TITLE");
    };
    for (int seconds : {30, 90}) {
        DateTime::MoveNowForTests(engine::TimeSpan::FromSeconds(seconds));
        engine::Window::OnWake();
        EXPECT_EQ(RunUntil(isOffered, 5), seconds > 60) << seconds;
    }
}

TEST_F(ComingBack, ItemsOfALootCaseAreShownAfterTheGameWasClosedTooEarly) {
    ASSERT_TRUE(OpenEvents());
    ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    items.AddGacha(GachaType::PREMIUM, 1);
    ASSERT_TRUE(items.ClaimGacha(items.GetGacha(GachaType::PREMIUM)));
    auto told = ComeHome();
    EXPECT_TRUE(std::ranges::count(told, "PanelPopupItemReward")) << fmt::format("{}", fmt::join(told, ", "));
}

TEST_F(ComingBack, LeavingAFightByClosingTheGameDamagesTheRobotUntilTheNextDay) {
    ASSERT_TRUE(OpenEvents());
    const SquadInfo fighter = PlayerData::Instance->AllCharacters().at(0)->Info();
    for (int days : {0, 1}) {
        PlayerProgressionData::Instance->m_unFinishedFightData->AddSquad(fighter, eGameMode::STORY_MODE);
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        now += days * 86400;
        const auto told = ComeHome();
        EXPECT_TRUE(std::ranges::is_partitioned(told, [](auto& name) { return name == Banner; }))
            << "the notification comes first";
        EXPECT_EQ(std::ranges::count(told, Banner) > 0, days == 0);
        EXPECT_TRUE(!told.empty() && told.back() != Banner) << "offers come after it";
        auto robot = PlayerData::Instance->GetOwnedCharacterDetails(fighter.ID, fighter.Rarity);
        ASSERT_TRUE(robot);
        EXPECT_EQ(robot->HealthFactor(eGameMode::STORY_MODE) < 1, days == 0) << days;
    }
}

// Before the player reads the message about the damage, he closes the game again, some minutes pass, and the robots are
// repaired. The message still comes.
TEST_F(ComingBack, DamageFromAClosedFightIsReportedOnce) {
    ASSERT_TRUE(OpenEvents());
    const SquadInfo fighter = PlayerData::Instance->AllCharacters().at(0)->Info();
    PlayerProgressionData::Instance->m_unFinishedFightData->AddSquad(fighter, eGameMode::STORY_MODE);
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    ASSERT_TRUE(StartAgain() && StartAgain());
    auto robot = PlayerData::Instance->GetOwnedCharacterDetails(fighter.ID, fighter.Rarity);
    const std::string price = Localize("k_FIGHT_CUT_OFF", robot->GetNameDisplay(), 20);
    auto isTold = [&] {
        return ui.Find("PanelNotification") && ui.Text("PanelNotification", "labelMessageDefault") == price;
    };
    {
        NotificationPause looksElsewhere;
        now += 600;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        PlayerData::Instance->GetOwnedCharacterDetails(fighter.ID, fighter.Rarity)->MakeWhole();
        engine::RunFrames(120);
    }
    EXPECT_TRUE(RunUntil(isTold, 20));
    EXPECT_TRUE(RunUntil([] { return !PanelNotificationEvents::TellsAboutPlayer(); }, 20));
    ASSERT_TRUE(StartAgain());
    EXPECT_FALSE(RunUntil(isTold, 10));
}

TEST_F(ComingBack, RobotsAreRepairedOvernightWhileTheGameRuns) {
    ASSERT_TRUE(OpenEvents());
    PlayerData& player = *PlayerData::Instance;
    player.UnlockAutoFight();  // otherwise the popup that introduces automatic fights would open before the fight
    auto robot = player.AllCharacters().at(0);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    robot->SetCurrentHealth(0);
    auto pass = [this](std::int64_t hours) {
        now += hours * 3600;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        engine::RunFrames(180);
    };
    std::int64_t night = NightlyRepair::TimeUntil(*robot) / 3600;
    pass(night - 1);
    EXPECT_TRUE(robot->IsHurt());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    auto isBeaten = [](UILabel* label) { return label->Text() == Localize("k_INGAME_KO"); };
    EXPECT_EQ(std::ranges::count_if(FindAll<UILabel>(), isBeaten), 1);
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Heal"));
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 5));
    EXPECT_FALSE(IsOn("PanelPopupRepair", "labelEmpty"));
    pass(2);
    EXPECT_TRUE(IsOn("PanelPopupRepair", "labelEmpty")) << "nothing is left to repair";
    EXPECT_FALSE(robot->IsHurt());
    EXPECT_EQ(std::ranges::count_if(FindAll<UILabel>(), isBeaten), 0)
        << "the page that was open overnight is updated, too";
}

TEST_F(ComingBack, RobotsAreRepairedOvernightAlsoAfterTheClockWasAhead) {
    ASSERT_TRUE(OpenEvents());
    auto robot = PlayerData::Instance->AllCharacters().at(0);
    auto isHurtAfter = [&](int days) {
        now += days * 86400;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        engine::RunFrames(180);
        return robot->IsHurt();
    };
    isHurtAfter(400);
    robot->SetCurrentHealth(0);
    EXPECT_TRUE(isHurtAfter(-400)) << "no night has passed";
    EXPECT_FALSE(isHurtAfter(1));
}

TEST_F(ComingBack, PagesOpenedFromTheHomeScreenLeadBack) {
    ASSERT_TRUE(OpenEvents());
    ComeHome();
    using Menu = UIManager::MenuState;
    auto isHome = [] { return UIManager::StateMenu() == Menu::HOME && !PopupManager::Instance->PopupActive(); };
    for (auto [panel, button] : {std::pair("PanelMenuHome", "OnButton_Character"),
                                 {"PanelMenuHome", "OnButton_ClaimGacha"},
                                 {"PanelMenuHome", "OnButton_DailyRewards"},
                                 {"PanelMenuHome", "OnButton_Offer"},
                                 {"PanelMenuHome", "OnButton_Season"},
                                 {"PanelMenuHome", "OnButton_Quests"},
                                 {"PanelMenuHomeNewsObject", "OnButton_Select"},
                                 {"PanelMenuPlayer", "OnButton_Settings"},
                                 {"PanelMenuPlayer", "OnButton_Objectives"},
                                 {"PanelMenuPlayer", "OnButton_Inbox"},
                                 {"PanelMenuPlayer", "OnButton_Energy"},
                                 {"PanelMenuPlayer", "OnButton_CurrencySoft"},
                                 {"PanelMenuPlayer", "OnButton_CurrencyHard"},
                                 {"PanelMenuPlayer", "OnButton_PlayerProfile"}}) {
        ASSERT_TRUE(Press(panel, button)) << button;
        EXPECT_TRUE(RunUntil([&] { return !isHome(); }, 3)) << button;
        bool isSeason = button == std::string_view("OnButton_Season"),
             isQuest = button == std::string_view("OnButton_Quests");
        EXPECT_TRUE(!isSeason || ShownWithin("PanelMenuObjectivesSeason", 3));
        EXPECT_TRUE(!isQuest || ShownWithin("PanelMenuObjectivesQuest", 3));
        for (int i = 0; i < 5 && !isHome(); ++i) {
            engine::RunFrames(90);
            if (ui.CanPress("PanelMenuNavigation", "Nav_0")) ui.Press("PanelMenuNavigation", "Nav_0");
            else if (ui.CanPress("PanelPopupDailyRewards", "OnButton_Claim"))
                ui.Press("PanelPopupDailyRewards", "OnButton_Claim");
            else if (!isHome()) UIManager::Instance->OnInput_Back();
            engine::RunFrames(60);
        }
        EXPECT_TRUE(isHome()) << button << " left the player on " << NameOf(UIManager::StateMenu());
    }
}

// Checks all pages of most screens, for a player of level 8.
TEST_F(ComingBack, TheArrowKeysReachEverythingOnTheMainPages) {
    ASSERT_TRUE(OpenEvents());
    ComeHome();
    for (auto screen : {"SQUAD", "STORY", "VERSUS", "EVENTS", "LOOT", "STORE", "SETTINGS", "OBJECTIVES", "HOME"}) {
        UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screen));
        engine::RunFrames(120);
        EXPECT_EQ(ui.Unreached(), "") << screen;
        for (int page = 0; page < 8; ++page) {
            std::string tab = "Tab_" + std::to_string(page);
            if (!ui.CanPress("PanelMenuSubNavigation", tab)) continue;
            ui.Press("PanelMenuSubNavigation", tab);
            engine::RunFrames(90);
            EXPECT_EQ(ui.Unreached(), "") << screen << " " << page;
        }
    }
}
