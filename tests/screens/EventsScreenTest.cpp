#include <fmt/format.h>

#include <algorithm>

#include "OnService.h"
#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameVersion.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/input/Input.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "hub/Permission.h"
#include "online/Asked.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/BoardCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/QuestCallbackManager.h"
#include "player/TeamSystem.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapPosition.h"
#include "progression/NightlyRepair.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/events/ModeData.h"
#include "progression/events/PromotionEvent.h"
#include "progression/events/ScoreSubmission.h"
#include "progression/mapfight/ProposedTeam.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/home/SessionStart.h"
#include "screens/home/UIFeed.h"
#include "screens/liveevents/EntryFee.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/liveevents/PanelMenuEventsObject.h"
#include "screens/liveevents/UIEvent.h"
#include "screens/nodemap/MapFight.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "screens/nodemap/PanelPopUpEnhancementChoices.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/story/StoryTitles.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/widgets/NewsBadge.h"

namespace {

class EventsScreen : public OnService {
protected:
    static EventData& Played() { return *MapPosition::Current().m_PvEEvent; }
    static eStatus Shown(int node) {
        auto* map = PanelMenuNodeSelect::Instance();
        auto* tile = map ? map->GetNodeObject(node) : nullptr;
        return tile ? tile->Status() : eStatus::INVALID;
    }
    void TearDown() override {
        Files::Remove(offered + "/events.json");
        OnService::TearDown();
    }

    bool IsToldAtHome() {
        if (!Press("PanelMenuNavigation", "Nav_0") || !ComesIn("PanelMenuHome")) return false;
        SessionStart::Begin();
        for (int told = 0; !ui.Find("PanelPopupNewsEvent"); ++told) {
            if (told == 2 || !SessionStart::ShowNext()) return false;
            engine::RunFrames(60);
            if (!ui.Find("PanelPopupNewsEvent")) PutAway();
        }
        return true;
    }
    // Starts a service with these events only.
    std::unique_ptr<LocalService> Planning(const Json& events) {
        Files::MakeFolder(offered);
        EXPECT_TRUE(Files::WriteWhole(offered + "/events.json", Json::Object({{"events", events}}).Print()));
        auto own = std::make_unique<LocalService>(LocalService::Options{
            .gameName = ProjectManager::GetInstance().gameName, .offered = offered, .clock = [this] {
                return now.load();
            }});
        setenv("GAME_SERVICE", own->Address().c_str(), 1);
        return own;
    }
    std::unique_ptr<LocalService> PlanningOnly(const char* name, int everyDays) {
        Json events = Plans();
        std::erase_if(events.ChangeItems(), [=](const Json& plan) { return plan["name"].Text() != name; });
        events.ChangeItems()[0].Set("every_days", everyDays);
        return Planning(events);
    }
    // Starts a service whose only event is for players near one place. A new round begins each day, and lasts two days.
    std::unique_ptr<LocalService> PlanningHomeCrowd() { return PlanningOnly("Home Crowd", 1); }
    void ChooseSide() {  // opens the first event, and chooses one of its sides with the Return key
        auto sides = [this] { return ui.Find("PanelPopupSideChoice"); };
        ASSERT_TRUE(Press("PanelMenuEventsObject", "OnButton_Select") && ComesIn("PanelPopupSideChoice"));
        for (int i = 0; i < 3 && sides(); ++i) Walkthrough::Hold(engine::Key::Return), engine::RunFrames(60);
        ASSERT_FALSE(sides());
    }
    static Json Plans() {
        return Json::Parse(Files::Read(Files::ContentFolder() + "/localservice/events.json").Or({})).Or({})["events"];
    }
};

struct Whereabouts {  // sets the machine's time zone, from which the service guesses where the player is
    ~Whereabouts() { Move("UTC"); }
    static void Move(const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    }
};

}  // namespace

// On this Sunday evening, all running events are for higher levels. The one that begins on Monday is not, but the
// player's first robots couldn't win it.
TEST_F(EventsScreen, EventsAreAnnouncedWhenThePlayerCanWinOne) {
    constexpr std::int64_t SundayEvening = 1'798'401'600;
    now = SundayEvening;
    Json events = Plans();
    std::erase_if(events.ChangeItems(), [](const Json& plan) { return plan["name"].Text() == "One Good Run"; });
    auto own = Planning(events);
    ASSERT_TRUE(OpenEvents(3));
    PlayerData::Instance->m_XpLevels->levelUpModes = {eGameMode::PVE_EVENT, eGameMode::PVP_EVENT};
    ASSERT_TRUE(ShownWithin("PanelPopupModeUnlocked", 20)) << "announces the versus mode";
    ASSERT_TRUE(Press("PanelPopupModeUnlocked", "OnButton_Close"));
    engine::RunFrames(200);
    EXPECT_FALSE(ui.Find("PanelPopupModeUnlocked"));

    now += 5 * 3600;
    GameManager::Instance->CheckForNewEvents(true);
    engine::RunFrames(200);
    EXPECT_FALSE(ui.Find("PanelPopupModeUnlocked"));
    for (eCharacterNames robot : {eCharacterNames::Cudgel, eCharacterNames::Bulwark})
        PlayerData::Instance->AddedCharactersToOwnedList(robot, eRarity::STAR_2, 1);
    ASSERT_TRUE(ShownWithin("PanelPopupModeUnlocked", 30));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(ShownWithin("Tab_1", 20));
    EXPECT_EQ(ui.Badge("Tab_0"), 0);
    EXPECT_EQ(ui.Badge("Tab_1"), NewsBadge::Dot);
}

// Another event has a higher priority, but few of the player's robots are allowed in it.
TEST_F(EventsScreen, AnEventThatThePlayerCanWinIsListedFirst) {
    Json events = Plans();
    std::erase_if(events.ChangeItems(), [](const Json& plan) {
        return plan["name"].Text() != "Show Weekend" && plan["name"].Text() != "Home Crowd";
    });
    for (Json& plan : events.ChangeItems()) {
        Json turns = plan["turns"];
        std::erase_if(turns.ChangeItems(), [](const Json& turn) {
            return turn["name"].Text() != "Headliners" && turn["name"].Text() != "The Night Ferry";
        });
        plan.Set("turns", turns), plan.Set("every_days", 1), plan.Set("days", 1);
    }
    auto own = Planning(events);
    ASSERT_TRUE(OpenEvents(3));
    for (eCharacterNames robot : {eCharacterNames::Cudgel, eCharacterNames::Tavro})
        PlayerData::Instance->AddedCharactersToOwnedList(robot, eRarity::STAR_2, 1);
    PanelMenuEventsEvents::OnEventsRefreshEvent();
    EXPECT_EQ(ui.Text("PanelMenuEventsObject", "labelName"), "The Night Ferry");
    engine::Reset();  // the game must end before its service
}

TEST_F(EventsScreen, OfFutureEventsTheNextOneIsListedFirst) {
    constexpr std::int64_t Day = 86400;
    Json events = Plans();
    std::erase_if(events.ChangeItems(), [](const Json& plan) {
        // The Grand Night has a higher priority, but begins a day later.
        return plan["name"].Text() != "The Giant" && plan["name"].Text() != "Grand Night";
    });
    for (int i = 0; i < 2; ++i) {
        events.ChangeItems()[std::size_t(i)].Set("every_days", 7);
        events.ChangeItems()[std::size_t(i)].Set("days", 1);
        events.ChangeItems()[std::size_t(i)].Set("offset_days", int((now / Day + 1 + i) % 7));
    }
    auto own = Planning(events);
    ASSERT_TRUE(OpenEvents());
    std::vector<std::int64_t> begins;
    for (auto* label : FindAll<UILabel>())
        for (auto& event : EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::UpComing))
            if (label->Text() == event->league->name) begins.push_back(event->league->startTimeStamp);
    ASSERT_EQ(begins.size(), 2u);
    EXPECT_LT(begins[0], begins[1]);
    engine::Reset();  // the game must end before its service
}

TEST_F(EventsScreen, AnEventForOneLocationOnlyAdmitsPlayersNearIt) {
    Whereabouts home;
    auto own = PlanningHomeCrowd();
    home.Move("Europe/Berlin");
    ASSERT_TRUE(OpenEvents());
    auto answer = [&](const char* button) {
        engine::RunFrames(40);
        return Press("PanelPopupYesNo", button);
    };
    engine::RunFrames(60);
    ASSERT_TRUE(ui.Press("PanelMenuEventsObject", "OnButton_Select"));
    ASSERT_TRUE(answer("OnButton_Right"));
    ASSERT_TRUE(answer("OnButton_Left")) << "the player doesn't want to tell where he is";
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));

    Permission::Set(Permission::Kind::Place, true);
    home.Move("Asia/Tokyo");
    ASSERT_TRUE(Press("PanelMenuEventsObject", "OnButton_Select") && answer("OnButton_Right"));
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 20));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), Localize("k_EVENT_ELIGIBILITY_TITLE"));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));

    home.Move("Europe/Prague");
    ASSERT_TRUE(Press("PanelMenuEventsObject", "OnButton_Select") && answer("OnButton_Right"));
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelMenuEventsObject"); }, 20)) << "the player can enter the event";
    engine::Reset();  // the game must end before its service
}

// Two rounds of the event run at the same time, and each has a card of its own.
TEST_F(EventsScreen, AnEventThatEndsWhileThePlayerIsAskedAboutItLeadsIntoNoOther) {
    Whereabouts home;
    auto own = PlanningHomeCrowd();
    home.Move("Europe/Berlin");
    Permission::Set(Permission::Kind::Place, true);
    ASSERT_TRUE(OpenEvents());
    engine::RunFrames(60);
    auto running = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    ASSERT_EQ(running.size(), 2u);
    ASSERT_TRUE(Press("PanelMenuEventsObject", "OnButton_Select") && ComesIn("PanelPopupYesNo"));
    now = running[0]->league->endTimeStamp + QV_League::timeOffsetSec + 1;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(RunUntil([&] { return running[0]->Status() == QV_LeagueStatus::Completed; }, 10));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(ShownWithin("PanelPopupOk", 20));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), Localize("k_EVENT_ENDED"));
    EXPECT_FALSE(running[1]->bIsSelected);
    engine::Reset();  // the game must end before its service
}

TEST_F(EventsScreen, AnEventsCardLeadsToItsMapAndToAFightAndTheMapReturnsAfterwards) {
    struct Ear : engine::Tracked {
        ~Ear() { ExpireMark(); }
        std::string music;
    } ear;
    UISounds::OnMusic.Add(&ear, [&ear](const std::string& set) { ear.music = set; });
    ASSERT_TRUE(OpenEvents());
    EXPECT_EQ(ear.music, "");
    ASSERT_TRUE(OpenMap(true));
    EXPECT_TRUE(Files::Exists(Files::ContentFolder() + "/14_AudioAssets/" + ear.music + ".json")) << ear.music;
    EXPECT_TRUE(RunUntil([] { return Shown(1) == eStatus::LOCKED; }, 5));
    engine::RunFrames(60);
    ASSERT_TRUE(EnterFight("00_Node"));
    EXPECT_EQ(MapPosition::Mode(), eGameMode::PVE_EVENT);
    Played().m_PvEMode->FinishNode();
    Played().category = "CLASS";
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 30));
    EXPECT_EQ(UIManager::StateMenu(), UIManager::MenuState::EVENTS);
    EXPECT_TRUE(MapStays());
    EXPECT_TRUE(RunUntil([] { return Shown(0) == eStatus::COMPLETED && Shown(1) == eStatus::UNLOCKED; }, 10));
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 10)) << "the player can go on";
    for (int i = 0; i < 9 && !ui.Find("PanelMenuEventsObject"); ++i, engine::RunFrames(60))
        ScreenBackEvents::OnEventsBackEvent();
    auto names = FindAll<UILabel>();
    EXPECT_TRUE(std::ranges::any_of(names, [](auto* name) { return name->Text() == Played().league->name; }))
        << "the tab with the event's card is open";
}

TEST_F(EventsScreen, ABannerForARunningEventDoesNotSayThatItComesSoon) {
    ASSERT_TRUE(OpenEvents());
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    ASSERT_FALSE(events.empty());
    UIFeed banner;
    banner.leagueID = events[0]->LeagueID(), banner.subtext = "soon", banner.changeState = true;
    EXPECT_TRUE(banner.InitFromLeague());
    EXPECT_EQ(banner.subtext, "") << "there is no text for a running event";
}

TEST_F(EventsScreen, AnEventWithOneDifficultyOpensItsMapAtOnce) {
    ASSERT_TRUE(OpenEvents());
    engine::RunFrames(60);
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    auto event =
        std::ranges::find_if(events, [](auto& one) { return one->IsPlayerLevelEligible() && one->m_episodeData; });
    ASSERT_NE(event, events.end());
    (*event)->m_episodeData->m_difficulty.resize(1);
    (*event)->bIsSelected = false;
    SetOnlineForTests(false);
    PanelMenuEventsEvents::OnSelectEventEvent(*event);
    EXPECT_FALSE((*event)->bIsSelected) << "without a connection, the service would not hear of it";
    SetOnlineForTests(true);
    engine::RunFrames(60);
    PanelMenuEventsEvents::OnSelectEventEvent(*event);
    EXPECT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
}

TEST_F(EventsScreen, FromTheMapOfAnEventWithOneDifficultyTheBackKeyLeadsToTheListOfEvents) {
    ASSERT_TRUE(OpenEvents());
    engine::RunFrames(60);
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    auto event = std::ranges::find_if(events, [](auto& one) {
        return one->IsPlayerLevelEligible() && one->m_episodeData && one->m_episodeData->GetValidDifficultyCount() > 1;
    });
    ASSERT_NE(event, events.end());
    (*event)->pveModeObjective = ePvEEventMode::SINGLE_DIFFICULTY;
    PanelMenuEventsEvents::OnSelectEventEvent(*event);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    engine::RunFrames(60);
    ScreenBackEvents::OnEventsBackEvent();
    EXPECT_TRUE(ShownWithin("PanelMenuEventsObject", 5));
    EXPECT_FALSE(ui.Find("PanelMenuEpisodeSelect"));
    (*event)->m_episodeData->m_IsBranchNode = true;
    DifficultyProgressionData& map = *(*event)->m_PvEMode->GetDifficultyData(0);
    for (auto& node : map.m_nodes) map.m_CapturedNodes.push_back(node.m_id);
    EXPECT_EQ(UIEvent(**event).percentTxt, "100%") << "the other difficulties can't be played";
}

TEST_F(EventsScreen, ASideOfAnEventCanBeChosenByKeyboard) {
    auto own = PlanningOnly("Crosstown", 3);
    ASSERT_TRUE(OpenEvents());
    ASSERT_NO_FATAL_FAILURE(ChooseSide());
    auto running = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    ASSERT_EQ(running.size(), 1u);
    const std::string side = running[0]->selectedGroup;
    EXPECT_NE(side, "");
    auto isKept = [&side](auto& entry) { return entry.second.find(side) != std::string::npos; };
    auto& kept = QV_SignedIn::Player()->existingLeagues;
    EXPECT_TRUE(RunUntil([&] { return std::ranges::any_of(kept, isKept); }, 10))
        << "otherwise the player would get no prize";
    auto standing = [&] { return ui.Text("PanelMenuEpisodeSelect", "labelSides"); };
    EXPECT_TRUE(RunUntil([&] { return standing().find("(yours)") != std::string::npos; }, 10)) << standing();
    engine::Reset();  // the game must end before its service
}

TEST_F(EventsScreen, TheCardShowsThePictureThatTheEventNames) {
    ASSERT_TRUE(OpenEvents() && Press("PanelMenuNavigation", "Nav_4") && ShownWithin("PanelMenuEventsObject", 10));
    const Ptr<EventData> event =
        EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started).at(0);
    auto& card = ui.Find("PanelMenuEventsObject")->Object();
    auto& ground = *card.FindChild("textureBkg")->Get<engine::UITexture>();
    auto& robot = *card.FindChild("textureCharacter")->Get<engine::UITexture>();
    for (const char* icon : {"", "PveBannerCommonBg", "NobodyHasDrawnIt"}) {
        event->modeData->iconName = icon;
        PanelMenuEventsObject::ShowPicture(*event, ground, robot);
        EXPECT_EQ(robot.Picture().ends_with("Events/PveBannerCommonBg"), icon == std::string("PveBannerCommonBg"))
            << icon;
    }
    event->modeData->bgName = "http://127.0.0.1:9/banner.png";
    ground.Clear();
    StoryTitles::ShowGround(*event, event->m_episodeData.Get(), ground);
    EXPECT_EQ(ground.Picture(), event->modeData->bgName);
    EXPECT_TRUE(ground.HasPicture()) << "until that picture is loaded, the map's arena is shown";
}

TEST_F(EventsScreen, TheCardShowsEveryRuleOfTheEvent) {
    ASSERT_TRUE(OpenEvents() && Press("PanelMenuNavigation", "Nav_4") && ShownWithin("PanelMenuEventsObject", 10));
    for (auto& event : EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started)) {
        event->modeData->rarityList = {eRarity::STAR_1, eRarity::STAR_2};
        event->modeData->moveGender = {eMoveGender::FEMALE_ONLY};
    }
    PanelMenuEventsEvents::OnEventsRefreshEvent();
    engine::RunFrames(5);
    engine::SceneObject& signs = *ui.Find("PanelMenuEventsObject")->Object().FindChild("gridReq");
    EXPECT_TRUE(signs.ChildCount() == 3 && signs.Child(2)->IsActiveInScene())
        << "two rarities, and the rule about female robots";
    ASSERT_TRUE(Press("PanelMenuEventsObject", "OnButton_Requirements"));
    const std::string told = ui.Text("PanelTooltip", "labelTooltip");
    EXPECT_TRUE(told.ends_with("\n" + Localize("k_NODE_REQ_FEMALE"))) << told;
}

TEST_F(EventsScreen, NewsOfAnEventOpensItsCardEvenWhileAnotherIsPlayed) {
    ASSERT_TRUE(OpenEvents() && OpenMap(true));
    engine::RunFrames(60);
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    auto other = std::ranges::find_if(events, [](auto& event) { return event.Get() != &Played(); });
    ASSERT_TRUE(other != events.end());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    auto news = Make<UIFeed>();
    news->navigate = UIFeedNavigation::EVENTS;
    news->leagueID = (*other)->LeagueID();
    PanelMenuHomeEvents::OnFeedSelectEvent(news);
    ASSERT_TRUE(ShownWithin("PanelMenuEventsObject", 5));
    EXPECT_EQ(ui.Text("PanelMenuEventsObject", "labelName"), (*other)->league->name);
}

TEST_F(EventsScreen, NewsOfThePlayedEventOpensTheTabWithItsCard) {
    ASSERT_TRUE(OpenEvents() && OpenMap(true));
    engine::RunFrames(60);
    for (int i = 0; i < 9 && !ui.Find("PanelMenuEventsObject"); ++i, engine::RunFrames(60))
        ScreenBackEvents::OnEventsBackEvent();
    auto hasCard = [] {
        return std::ranges::any_of(FindAll<UILabel>(),
                                   [](auto* name) { return name->Text() == Played().league->name; });
    };
    ASSERT_TRUE(hasCard());
    for (const char* tab : {"Tab_0", "Tab_1"}) ASSERT_TRUE(!hasCard() || Press("PanelMenuSubNavigation", tab));
    ASSERT_FALSE(hasCard());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    auto news = Make<UIFeed>();
    news->navigate = UIFeedNavigation::EVENTS;
    news->leagueID = Played().LeagueID();
    PanelMenuHomeEvents::OnFeedSelectEvent(news);
    ASSERT_TRUE(ShownWithin("PanelMenuEventsObject", 5));
    EXPECT_TRUE(hasCard());
}

TEST_F(EventsScreen, AnEventWithNothingLeftToPlayIsNoLongerAdvertised) {
    ASSERT_TRUE(OpenEvents());
    auto isClosed = [](const EventData& event, int way) {
        return !PanelMenuEpisodeSelect::LockReason(event, way).empty();
    };
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    auto found = std::ranges::find_if(events, [&](auto& event) {
        const int ways = event->m_episodeData ? event->m_episodeData->GetValidDifficultyCount() : 0;
        return ways > 1 && !isClosed(*event, 0) && isClosed(*event, ways - 1);
    });
    ASSERT_TRUE(found != events.end());
    EventData& event = **found;
    UIFeed news;
    news.leagueID = event.LeagueID();
    auto button = [&] {
        if (!Press("PanelMenuNavigation", "Nav_0") || !ComesIn("PanelMenuHome")) return std::string();
        PanelMenuEventsEvents::eventToShow = event.LeagueID();
        EXPECT_TRUE(PressEvents() && ShownWithin("PanelMenuEventsObject", 10));
        EXPECT_EQ(ui.Text("PanelMenuEventsObject", "labelName"), event.league->name);
        return ui.Text("PanelMenuEventsObject", "labelButtonEnter");
    };
    EXPECT_NE(button(), Localize("k_BG_LOOK"));
    EXPECT_TRUE(news.InitFromLeague());
    for (int way = 0; way < event.m_episodeData->GetValidDifficultyCount(); ++way)
        if (!isClosed(event, way)) event.m_PvEMode->GetDifficultyData(way)->m_status = eStatus::COMPLETED;
    EXPECT_EQ(button(), Localize("k_BG_LOOK"));
    EXPECT_FALSE(news.InitFromLeague());
}

TEST_F(EventsScreen, TheAnnouncementOnTheHomeScreenLeadsIntoTheEvent) {
    ASSERT_TRUE(OpenEvents() && IsToldAtHome());
    const std::string event = ui.Text("PanelPopupNewsEvent", "labelEvent");
    engine::RunFrames(60);
    Walkthrough::Hold(engine::Key::Return);
    ASSERT_TRUE(ShownWithin("PanelMenuEpisodeSelect", 10))
        << "shows the event's difficulties, and not the list of all events";
    EXPECT_EQ(ui.Text("PanelMenuEpisodeSelect", "labelEvent"), event);
    auto clock = [&] { return ui.Text("PanelMenuEpisodeSelect", "labelEventTimer"); };
    EXPECT_NE(clock(), "");
    for (auto& running : EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started))
        running->IsEndlessEvent = true;
    EXPECT_TRUE(RunUntil([&] { return clock().empty(); }, 3))
        << "an event without an end has no countdown: " << clock();
}

TEST_F(EventsScreen, TheAnnouncementOnTheHomeScreenClosesWithItsEvent) {
    ASSERT_TRUE(OpenEvents() && IsToldAtHome());
    engine::RunFrames(120);
    ASSERT_TRUE(ui.Find("PanelPopupNewsEvent")) << "the event still runs";
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    auto event = std::ranges::find(events, ui.Text("PanelPopupNewsEvent", "labelEvent"),
                                   [](auto& one) { return one->league->name; });
    ASSERT_TRUE(event != events.end());
    GameVariableAPI::Current()->gameVariables["EVENT_PROMO_PAYLOAD"] = "it;" + (*event)->LeagueID() + ";9;0;-1;-1;;1";
    PromotionEvent::Instance->LoadAndInit();
    const_cast<GameVariables&>(GameVariables::Instance()).m_SeasonPassVariable.m_AlwaysShowEvent = false;
    for (bool isForHolders : {true, false}) {
        (*event)->modeData->season_pass = isForHolders;
        EXPECT_EQ(bool(PromotionEvent::Instance->TakePriority()), !isForHolders)
            << "the player's list would not show this event";
    }
    now += 30 * 86400;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(RunUntil([&] { return (*event)->Status() == QV_LeagueStatus::Completed; }, 10));
    // The popup may not have noticed yet that the event has ended.
    if (ui.CanPress("PanelPopupNewsEvent", "OnButton_Go")) {
        ui.Press("PanelPopupNewsEvent", "OnButton_Go");
        EXPECT_TRUE(ComesIn("PanelPopupOk"));
    }
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelPopupNewsEvent"); }, 10));
    EXPECT_FALSE(PromotionEvent::Instance->TakePriority()) << "an ended event isn't announced later either";
}

TEST_F(EventsScreen, AVersusEventThatThePlayerHasJoinedIsNotAnnounced) {
    ASSERT_TRUE(OpenEvents());
    auto versus = EventManager::Instance->GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started);
    ASSERT_FALSE(versus.empty());
    versus[0]->modeData->unlockLevel = 0;
    GameVariableAPI::Current()->gameVariables["EVENT_PROMO_PAYLOAD"] = "it;" + versus[0]->LeagueID() + ";9;0;-1;-1;;1";
    PromotionEvent::Instance->LoadAndInit();
    for (bool takesPart : {true, false}) {
        versus[0]->bIsSelected = takesPart;
        EXPECT_EQ(bool(PromotionEvent::Instance->TakePriority()), !takesPart);
    }
}

TEST_F(EventsScreen, TwoAnnouncementsWithTheSameNameShareTheirLimit) {
    ASSERT_TRUE(OpenEvents());
    const std::string once = fmt::format("fair;{};1;0;-1;-1;k_WHATS_NEW;1", GameVersion);
    GameVariableAPI::Current()->gameVariables["WHATSNEW_PROMO_PAYLOAD"] = once + "~" + once;
    for (bool isNews : {true, false}) {
        PromotionEvent::Instance->LoadAndInit();  // as at each start of the game
        EXPECT_EQ(bool(PromotionEvent::Instance->TakeNews()), isNews);
    }
}

TEST_F(EventsScreen, TheCardsScrollSidewaysOnlyAndTheGamepadGoesBack) {
    ASSERT_TRUE(OpenEvents());
    engine::RunFrames(60);
    auto views = FindAll<UIScrollView>();
    auto row = std::ranges::find(views, engine::ScrollMovement::Horizontal, &UIScrollView::movement);
    ASSERT_TRUE(row != views.end());
    float height = (*row)->Panel().Place().y;
    for (engine::Key key : {engine::Key::Down, engine::Key::Down, engine::Key::Up, engine::Key::Up, engine::Key::Up}) {
        Walkthrough::Hold(key);
        engine::RunFrames(20);
        EXPECT_FLOAT_EQ((*row)->Panel().Place().y, height);
    }
    ASSERT_TRUE(OpenMap(true));
    engine::RunFrames(60);
    Walkthrough::Hold(engine::Key::PadEast);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelMenuNodeSelect"); }, 3));
}

TEST_F(EventsScreen, TheCardsStayWhereThePlayerHasScrolledThemWhenTheyAreLoadedAgain) {
    Json events = Plans();
    std::erase_if(events.ChangeItems(), [](const Json& plan) { return plan["name"].Text() != "The Giant"; });
    Json giant = events.Items().front();
    giant.Set("every_days", 1), giant.Set("days", 1), giant.Set("offset_days", 0);
    events.ChangeItems().clear();
    for (int i = 0; i < 8; ++i) {
        giant.Set("type_id", std::to_string(91 + i));
        events.ChangeItems().push_back(giant);
    }
    auto own = Planning(events);
    ASSERT_TRUE(OpenEvents());
    engine::RunFrames(60);
    auto views = FindAll<UIScrollView>();
    auto row = std::ranges::find(views, engine::ScrollMovement::Horizontal, &UIScrollView::movement);
    ASSERT_TRUE(row != views.end());
    auto place = [&] { return (*row)->Panel().Place().x; };
    const float first = place();
    (*row)->SetDragAmount(1, 0);
    const float last = place();
    ASSERT_LT(last, first);
    PanelMenuEventsEvents::OnEventsRefreshEvent();
    EXPECT_FLOAT_EQ(place(), last);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    ASSERT_TRUE(PressEvents());
    EXPECT_FLOAT_EQ(place(), first);
    engine::Reset();  // the game must end before its service
}

TEST_F(EventsScreen, ANodeGivesTheAdvantageThatThePlayerChooses) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    PvEProgressionData& map = *Played().m_PvEMode;
    while (!map.GetCurrentNode()->GetEnhancementChoicesValid()) ASSERT_TRUE(map.FinishNode());
    engine::RunFrames(60);
    PanelMenuEventsEvents::OnSelectEventEvent(MapPosition::Current().m_PvEEvent);
    engine::RunFrames(60);
    std::string node = fmt::format("{:02}_Node", map.m_currentNodeIndex);
    ASSERT_TRUE(Press(node, "OnButton_Select"));
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(60);
    ASSERT_TRUE(Press(node, "OnButton_Select")) << "the player has closed the choice before";
    ASSERT_TRUE(Press("PanelPopUpEnhancementChoices", "OnButton_Close"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10)) << "the player can fight without an advantage";
    engine::RunFrames(60);
    PopupManager::Instance->AttemptClosePopup();  // closes the popup that introduces automatic fights
    engine::RunFrames(30);
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    ASSERT_TRUE(Press(node, "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopUpEnhancementChoicesObject", "OnButton_Select"));
    for (int i = 0; i < 3 && ui.Find("PanelPopUpEnhancementChoices"); ++i)
        Walkthrough::Hold(engine::Key::Return), engine::RunFrames(60);
    ASSERT_FALSE(ui.Find("PanelPopUpEnhancementChoices")) << "Return doesn't replace the choice by another";
    auto isFixed = [&] { return PanelPopUpEnhancementChoices::SavedChoice(*map.GetCurrentNode()) != nullptr; };
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10));
    EXPECT_FALSE(isFixed()) << "the player can change his choice until the fight begins";
    ASSERT_TRUE(EnterFight());
    auto damage = [] {
        auto* fighter = Fight::Current().teams.GetActivePlayerControlScript();
        return fighter ? fighter->ContenderRef()->m_enhanceDamageAll : 0;
    };
    EXPECT_TRUE(RunUntil([&] { return damage() == 1.2f; }, 20)) << damage();

    ASSERT_TRUE(RunUntil([] { return Fight::Current().IsGoingOn(); }, 60));
    EXPECT_TRUE(isFixed());
    auto& teams = Fight::Current().teams;
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    ASSERT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::RESULTS; }, 20));
    const int difficulty = map.m_currentDifficultyIndex;
    map.ResetProgression();
    map.EnterDifficulty(difficulty);
    map.GetDifficultyData()->m_status = eStatus::ACTIVE;
    while (!map.GetCurrentNode()->GetEnhancementChoicesValid()) ASSERT_TRUE(map.FinishNode());
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 60));
    EXPECT_TRUE(RunUntil(
        [&] {
            PopupManager::Instance->AttemptClosePopup();
            return ui.CanPress(node, "OnButton_Select") && ui.Press(node, "OnButton_Select") &&
                   ShownWithin("PanelPopUpEnhancementChoices", 2);
        },
        20))
        << "after a victory, the next run asks again";
}

TEST_F(EventsScreen, ChangingTheDifficultyNeedsAConfirmation) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    PvEProgressionData& map = *Played().m_PvEMode;
    map.EnterDifficulty(1);
    map.GetDifficultyData()->m_status = eStatus::ACTIVE;
    ASSERT_TRUE(map.FinishNode());
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuEvents", "OnButton_Difficulties"));
    engine::RunFrames(60);
    auto chooseEasy = [this] {
        return Press("PanelMenuDifficultyObject", "OnButton_Select") && ShownWithin("PanelPopupYesNo", 5);
    };
    ASSERT_TRUE(chooseEasy());
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
    EXPECT_EQ(map.m_currentNodeIndex, 1) << "nothing has changed";
    engine::RunFrames(60);
    ASSERT_TRUE(chooseEasy());
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    EXPECT_EQ(map.m_currentDifficultyIndex, 0);
}

TEST_F(EventsScreen, TheAdvisedStrengthIsComparedWithAllowedRobotsOnly) {
    ASSERT_TRUE(OpenEvents());
    PlayerData& player = *PlayerData::Instance;
    const eCharacterNames weakest = player.AllCharacters().back()->m_eNames;
    for (eCharacterNames strong : {eCharacterNames::Cudgel, eCharacterNames::Bulwark, eCharacterNames::Krillo})
        if (strong != weakest) player.AddedCharactersToOwnedList(strong, eRarity::STAR_6, 1);
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    auto event = std::ranges::find_if(events, [](auto& one) {
        return one->m_episodeData && one->m_episodeData->GetValidDifficultyCount() > 1 &&
               !one->modeData->GetEligibilityActive();
    });
    ASSERT_TRUE(event != events.end());
    auto color = [&] {
        engine::RunFrames(60);
        PanelMenuEventsEvents::OnSelectEventEvent(*event);
        EXPECT_TRUE(ComesIn("PanelMenuDifficultyObject"));
        return ui.Find("PanelMenuDifficultyObject")->Object().FindChild("labelRating")->Get<UILabel>()->GetColor();
    };
    EXPECT_EQ(color(), engine::Theme::GetColor("white"));
    ScreenBackEvents::OnEventsBackEvent();
    (*event)->modeData->characterList = {weakest};
    EXPECT_EQ(color(), engine::Theme::GetColor("red"));
}

TEST_F(EventsScreen, TheChosenTeamStaysCompleteFromMapToMap) {
    ASSERT_TRUE(OpenEvents());
    PlayerData& player = *PlayerData::Instance;
    for (eCharacterNames name : {eCharacterNames::Cudgel, eCharacterNames::Bulwark, eCharacterNames::Krillo})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_3, 1);
    ASSERT_TRUE(OpenMap(true));
    Team& team = *player.m_teamSystem->GetTeam(eGameMode::PVE_EVENT);
    MapFight map(Played().m_PvEMode.Get());
    const std::size_t places = std::size_t(team.GetUnlockedSlotCount());
    const auto all = player.AllCharacters();
    ASSERT_TRUE(places > 1 && all.size() > places);
    for (std::size_t i = 0; i < places; ++i) team.SetCharacterForSlot(all[i], int(i));
    team.m_id = Team::PlayersChoice;
    Played().modeData->characterList = {all[1]->m_eNames, all[places]->m_eNames};
    ProposedTeam::Gather(map);
    EXPECT_TRUE(team.Holds(all[1]->Info()) && team.Holds(all[places]->Info()));
    EXPECT_EQ(team.GetNonEmptySlotCount(), 2);
    Played().modeData->characterList.clear();
    ProposedTeam::Gather(map);
    EXPECT_TRUE(team.Holds(all[1]->Info()));
    Played().ConfigSlotCount = 1;  // in this event, a team now has one robot only
    ProposedTeam::Gather(map);
    EXPECT_EQ(team.GetNonEmptySlotCount(), 1);
}

TEST_F(EventsScreen, APaidEntryStaysValidAfterARestart) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    const std::string id = Played().LeagueID();
    auto isEntered = [&] {
        for (auto& event : EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started))
            if (event->LeagueID() == id && event->m_PvEMode)
                return event->m_PvEMode->GetDifficultyStatus(0) == eStatus::ACTIVE;
        return false;
    };
    ASSERT_TRUE(isEntered());
    engine::RunFrames(2);
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(RunUntil(isEntered, 30));
}

TEST_F(EventsScreen, ThePlayerIsToldWhenTheEventEndsBeforeHisFight) {
    ASSERT_TRUE(OpenEvents());
    // Otherwise the popup that introduces automatic fights would open before the fight.
    PlayerData::Instance->UnlockAutoFight();
    ASSERT_TRUE(OpenMap(true));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    auto event = std::exchange(MapPosition::Current().m_PvEEvent, {});
    NightlyRepair::OnRepaired();  // the open page updates itself although its event is gone
    MapPosition::Current().m_PvEEvent = event;
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Rewards") && ComesIn("PanelPopupRewards"));
    now = event->league->endTimeStamp + 3600;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10)) << "even while a popup with the fight's prizes is open";
    EXPECT_EQ(UIManager::State(), UIManager::UIState::MENU);
}

TEST_F(EventsScreen, TheAnnouncementOfAutomaticFightsClosesWithItsPageAndComesAgain) {
    ASSERT_TRUE(OpenEvents(20));
    for (bool ends : {true, false}) {
        ASSERT_TRUE(OpenMap(true));
        engine::RunFrames(60);
        for (auto& robot : PlayerData::Instance->AllCharacters()) robot->m_Damage = 1e6f;
        ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
        ASSERT_TRUE(ShownWithin("PanelPopupEpisodeUnlocked", 10));
        if (ends) {
            now = MapPosition::Current().m_PvEEvent->league->endTimeStamp + 3600;
            QV_AsyncMultiplayer::Instance->GetCurrentTime();
            ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
            EXPECT_FALSE(ui.Find("PanelPopupEpisodeUnlocked"));
        }
        engine::RunFrames(60);
        PopupManager::Instance->AttemptClosePopup();
        EXPECT_NE(PlayerData::Instance->m_autoFightUnlockActivityCompleted, ends);
    }
}

TEST_F(EventsScreen, AFightAndAListOfPrizesOutlastTheirEvent) {
    ASSERT_TRUE(OpenEvents());
    auto endAll = [this] {
        now += 30 * 86400;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        engine::RunFrames(180);
    };
    ASSERT_TRUE(OpenMap(true));
    engine::RunFrames(60);
    ASSERT_TRUE(EnterFight("00_Node"));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    endAll();
    ASSERT_EQ(UIManager::State(), UIManager::UIState::GAME);
    auto& teams = Fight::Current().teams;
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    ASSERT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::RESULTS; }, 20));
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    int told = 0;
    auto isBack = [&] {
        told += ui.Find("PanelPopupOk") && ui.Text("PanelPopupOk", "labelTitle") == Localize("k_EVENT_ENDED");
        PopupManager::Instance->AttemptClosePopup();
        return ui.CanPress("PanelMenuEventsObject", "OnButton_Rewards");
    };
    ASSERT_TRUE(RunUntil(isBack, 60)) << "shows the list of running events";
    EXPECT_GT(told, 0) << "the player is told that his event has ended";
    ASSERT_TRUE(Press("PanelMenuEventsObject", "OnButton_Rewards"));
    ASSERT_TRUE(ShownWithin("PanelPopupEventRewards", 5));
    endAll();
    EXPECT_TRUE(Press("PanelPopupEventRewards", "OnButton_Close"));
    EXPECT_TRUE(RunUntil(isBack, 20));
}

TEST_F(EventsScreen, PrizesOfAMapAreShownEvenIfTheEventHasEnded) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    PvEProgressionData& map = *Played().m_PvEMode;
    const int last = map.GetDifficultyData()->NodesCount() - 1;
    while (map.m_currentNodeIndex < last) map.FinishNode();
    map.m_titleOfferItem = "seen";
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    RewardAnalyser::ClearQueues();
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(EnterFight(fmt::format("{:02}_Node", last)));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    now = Played().league->endTimeStamp + 10;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    engine::RunFrames(120);
    auto& teams = Fight::Current().teams;
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    ASSERT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::RESULTS; }, 20));
    const std::string name = map.GetCurrentEpisode()->GetDifficulty(0).Name(0);
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    auto isTold = [this] {
        if (ui.Find("PanelPopupLevelUp")) PopupManager::Instance->AttemptClosePopup();
        return ui.Find("PanelPopupItemReward") != nullptr;
    };
    ASSERT_TRUE(RunUntil(isTold, 60));
    engine::RunFrames(180);
    ASSERT_TRUE(ui.Find("PanelPopupItemReward")) << "nothing covers the prizes";
    EXPECT_EQ(ui.Text("PanelPopupItemReward", "labelTitle"), Localize("k_EVENT_COMPLETE_EPISODE", name));
    ASSERT_TRUE(TakeRewards());
    auto hasHeard = [this] {
        if (ui.Find("PanelPopupOk")) return true;
        PopupManager::Instance->AttemptClosePopup();
        return false;
    };
    ASSERT_TRUE(RunUntil(hasHeard, 20));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), Localize("k_EVENT_ENDED"));
}

// With one of the developers' switches on, a victory counts only when the service has confirmed it.
class UnconfirmedVictory : public EventsScreen {
protected:
    void FightWithoutService() {
        ASSERT_TRUE(OpenEvents());
        ASSERT_TRUE(OpenMap(true));
        engine::RunFrames(60);
        ASSERT_TRUE(EnterFight("00_Node"));
        ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
        GameManager::Instance->IsCompletionRewardCallback = true;
        SetOnlineForTests(false);
    }
};

TEST_F(UnconfirmedVictory, CountsAsSoonAsTheServiceConfirmsIt) {
    ASSERT_NO_FATAL_FAILURE(FightWithoutService());
    auto& teams = Fight::Current().teams;
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 20));
    EXPECT_TRUE(Played().m_PvEMode->GetNodeActive(0)) << "the victory doesn't count yet";
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"))
            << "the player can try again until there is a connection";
        engine::RunFrames(30);
    }
    SetOnlineForTests(true);
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
    EXPECT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::RESULTS; }, 20));
    EXPECT_EQ(Played().m_PvEMode->GetDifficultyData()->GetNode(0)->m_status, eStatus::COMPLETED);
}

TEST_F(UnconfirmedVictory, LeavesTheRobotsUnchangedIfItIsGivenUp) {
    ASSERT_NO_FATAL_FAILURE(FightWithoutService());
    auto& teams = Fight::Current().teams;
    Ptr<CharacterDetails> robot = teams.PlayerTagTeam()->GetPlayerDetails(0);
    teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
    teams.PlayerTagTeam()->KeepHealth();  // as at the end of a round
    EXPECT_TRUE(robot->IsHurt());
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 20));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(ShownWithin("PanelMenuNodeSelect", 60)) << "the player can leave without a connection";
    SetOnlineForTests(true);
    EXPECT_FALSE(robot->IsHurt());
    EXPECT_FALSE(Played().m_PvEMode->IsNodeBeaten(0));
}

TEST_F(EventsScreen, AVictoryCountsEvenIfTheRankingCannotBeLoaded) {
    auto own = PlanningOnly("Crosstown", 3);
    ASSERT_TRUE(OpenEvents());
    ASSERT_NO_FATAL_FAILURE(ChooseSide());
    ASSERT_TRUE(Press("PanelMenuDifficultyObject", "OnButton_Select") && ComesIn("PanelMenuNodeSelect"));
    engine::RunFrames(60);
    ASSERT_TRUE(EnterFight("00_Node"));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    GameManager::Instance->IsCompletionRewardCallback = true;
    for (auto& board : Played().league->leaderboardConfigs) board->id = "unknown";
    auto& teams = Fight::Current().teams;
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 20));
    EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelTitle"), Localize("k_LB_FETCHING_ERR_HEADING"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::RESULTS; }, 20));
    EXPECT_EQ(Played().m_PvEMode->GetDifficultyData()->GetNode(0)->m_status, eStatus::COMPLETED);
    engine::Reset();  // the game must end before its service
}

TEST_F(EventsScreen, ANodeWithoutAFightGivesItsPrizeOnlyWithAConnection) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    engine::RunFrames(60);
    PvEProgressionData& map = *Played().m_PvEMode;
    map.GetCurrentNode()->m_nodeType = eNodeType::REWARD_ONLY;
    GameManager::Instance->IsCompletionRewardCallback = true;
    SetOnlineForTests(false);
    ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 20));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    SetOnlineForTests(true);
    engine::RunFrames(60);
    EXPECT_FALSE(map.IsNodeBeaten(0));
    ASSERT_TRUE(Press("00_Node", "OnButton_Select")) << "the place can be tried again";
    EXPECT_TRUE(RunUntil([&] { return map.IsNodeBeaten(0); }, 20));
}

TEST_F(EventsScreen, AnAutomaticFightCountsOnlyWithAConnection) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    engine::RunFrames(60);
    // Otherwise the popup that introduces automatic fights would open before the fight.
    PlayerData::Instance->UnlockAutoFight();
    for (auto& robot : PlayerData::Instance->GetTopCharacters(9)) robot->m_Damage *= 50;
    ASSERT_TRUE(Press("00_Node", "OnButton_Select") && ComesIn("PanelMenuSquadSelect"));
    GameManager::Instance->IsCompletionRewardCallback = true;
    SetOnlineForTests(false);
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_AutoFight"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 20));
    EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelTitle"), Localize("k_SCORE_SUBMISSION_ERR_HEADING"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    SetOnlineForTests(true);
    engine::RunFrames(60);
    EXPECT_FALSE(Played().m_PvEMode->IsNodeBeaten(0));
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_AutoFight"));
    EXPECT_TRUE(ShownWithin("PanelGameResults", 20));
    EXPECT_TRUE(Played().m_PvEMode->IsNodeBeaten(0));
}

TEST_F(EventsScreen, PointsWonWithoutAConnectionAreSentLater) {
    auto own = PlanningOnly("Crosstown", 3);
    ASSERT_TRUE(OpenEvents());
    ASSERT_NO_FATAL_FAILURE(ChooseSide());
    ASSERT_TRUE(Press("PanelMenuDifficultyObject", "OnButton_Select") && ComesIn("PanelMenuNodeSelect"));
    engine::RunFrames(60);
    ASSERT_TRUE(EnterFight("00_Node"));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    const Ptr<EventData> event = MapPosition::Current().m_PvEEvent;
    const std::string board = event->league->leaderboardConfigs.at(0)->id;
    GameManager::Instance->WaitForScoreResponse = true;
    SetOnlineForTests(false);
    auto& teams = Fight::Current().teams;
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    auto isTold = [this] {
        return ui.Find("PanelNotificationText") &&
               ui.Text("PanelNotificationText", "labelText") == Localize("k_SCORE_NOT_SENT");
    };
    EXPECT_TRUE(RunUntil(isTold, 20));
    const auto kept = KeptCalls::Own().Waiting<SendSession>();
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(*kept[0].custom.Find("gameType"), "PVE_EVENT");
    ASSERT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::RESULTS; }, 20));
    SetOnlineForTests(true);
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 60));
    EXPECT_TRUE(RunUntil([] { return KeptCalls::Own().Waiting<SendSession>().empty(); }, 90));
    auto shown = Asked(GetBoardAround::Own(board, 10, 5, {{"user.attrib.event_group_id", event->selectedGroup}}));
    ASSERT_TRUE(shown);
    EXPECT_EQ((*shown)->you->score, 100);
    engine::Reset();  // the game must end before its service
}

TEST_F(EventsScreen, AScoreWhoseAnswerWasLostCountsOnce) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    Ptr<EventData> event = MapPosition::Current().m_PvEEvent;
    auto board = event->league->leaderboardConfigs.at(0);
    SetOnlineForTests(false);
    ScoreSubmission submission(event, 100);
    ASSERT_TRUE(RunUntil([&] { return submission.Response() != ScoreSubmission::eScoreResponse::None; }, 5));
    EXPECT_EQ(submission.Status(), ScoreSubmission::eScoreStatus::Submission);
    SetOnlineForTests(true);
    bool isThere = false;
    // As if the first try had reached the service, and only its answer had been lost.
    PostBoardScore(event->league, *board, 100, [&](bool) { isThere = true; });
    ASSERT_TRUE(RunUntil([&] { return isThere; }, 5));
    event->bIsPlayed = false;
    submission.Retry();
    EXPECT_TRUE(RunUntil([&] { return submission.Response() == ScoreSubmission::eScoreResponse::Success; }, 20));
    EXPECT_EQ(event->GetLeaderboard(board->id)->you->score, 100);
    EXPECT_TRUE(event->bIsPlayed);
}

TEST_F(EventsScreen, AfterAFailureALowerScoreStillReplacesTheEarlierOne) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(false));
    Ptr<EventData> event = MapPosition::Current().m_PvEEvent;
    auto board = event->league->leaderboardConfigs.at(0);
    board->scoreSaveType = QV_Score_Save_Type::Replace;
    ASSERT_TRUE(board->bIsLeagueBased);
    bool isThere = false;
    PostBoardScore(event->league, *board, 300, [&](bool) { isThere = true; });
    ASSERT_TRUE(RunUntil([&] { return isThere; }, 5));
    SetOnlineForTests(false);
    ScoreSubmission submission(event, 100);
    SetOnlineForTests(true);
    submission.Retry();
    EXPECT_TRUE(RunUntil([&] { return submission.Response() == ScoreSubmission::eScoreResponse::Success; }, 20));
    EXPECT_EQ(event->GetLeaderboard(board->id)->you->score, 100);
}

TEST_F(EventsScreen, TheEndOfAnEventIsReportedOnce) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(false));
    engine::RunFrames(60);
    Ptr<EventData> event = MapPosition::Current().m_PvEEvent;
    now += 30 * 86400;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_FALSE(EventManager::Instance->SubmitFight(event, true)) << "the event accepts no more scores";
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_FALSE(ShownWithin("PanelPopupOk", 3));
    EXPECT_TRUE(ShownWithin("PanelMenuEvents", 1));
    EXPECT_FALSE(ui.Find("PanelMenuNodeSelect"));
    EXPECT_FALSE(MapPosition::Current().m_PvEEvent);
}

TEST_F(EventsScreen, TheEntryFeeOfAFightStaysPaidAfterARestart) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    ASSERT_TRUE(Played().m_PvEMode->FinishNode());
    PanelMenuEventsEvents::OnSelectEventEvent(MapPosition::Current().m_PvEEvent);
    engine::RunFrames(60);
    ASSERT_GT(MapFight().EnergyCost(), 0);
    ASSERT_TRUE(MapFight().PayEntry());
    ASSERT_EQ(MapFight().EnergyCost(), 0);
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 30)) << "returns to the map";
    EXPECT_EQ(Played().m_PvEMode->m_currentNodeIndex, 1);
    EXPECT_EQ(MapFight().EnergyCost(), 0);
}

// While the clock was an hour ahead, the service got an older state of the map, in which the fee isn't paid. So that
// state has the later time stamp.
TEST_F(EventsScreen, TheEntryFeeOfAFightStaysPaidAfterTheClockWasAhead) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    auto goBy = [&](int seconds) {
        now += seconds;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        engine::RunFrames(60);
    };
    goBy(3600);
    bool isKept = false;
    // The game also does this when it sends the points of a fight.
    Played().SaveProgress(true, [&](bool isSaved) { isKept = isSaved; });
    ASSERT_TRUE(RunUntil([&] { return isKept; }, 10));
    goBy(-3600);
    ASSERT_TRUE(Played().m_PvEMode->FinishNode());
    PanelMenuEventsEvents::OnSelectEventEvent(MapPosition::Current().m_PvEEvent);
    engine::RunFrames(60);
    ASSERT_TRUE(MapFight().PayEntry());
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 30)) << "returns to the map";
    EXPECT_EQ(Played().m_PvEMode->m_currentNodeIndex, 1);
    EXPECT_EQ(MapFight().EnergyCost(), 0);
}

TEST_F(EventsScreen, ProgressOnAMapSurvivesAClockThatWasAhead) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    const std::string event = Played().LeagueID();
    ASSERT_TRUE(Played().m_PvEMode->FinishNode());
    engine::RunFrames(60);
    now += 30 * 86400;
    ASSERT_TRUE(StartAgain());
    auto takesPart = [&] {
        now += 1;
        return std::ranges::any_of(QV_SignedIn::Player()->existingLeagues,
                                   [&](auto& entry) { return entry.second.starts_with(event); });
    };
    ASSERT_TRUE(RunUntil([&] { return !takesPart(); }, 30)) << "with this clock, the event is over";
    EventManager::Instance->ClearCachedExpiredEventSaveData();  // the game does this at each start
    now -= 30 * 86400;
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(OpenMap(true));
    EXPECT_EQ(Played().LeagueID(), event);
    EXPECT_EQ(Played().m_PvEMode->m_currentNodeIndex, 1);
}

TEST_F(EventsScreen, AfterARestartTheGameRemembersAtMostTwentyOldEvents) {
    ASSERT_TRUE(OpenEvents());
    auto known = [] {
        return std::ranges::count_if(EventManager::Instance->CachedData,
                                     [](auto& record) { return record.first.starts_with("Old"); });
    };
    for (int i = 0; i < 100; ++i) {
        const std::string id = "Old" + std::to_string(i);
        EventManager::Instance->CachedData[id] = "2~1~{}";
        EventManager::Instance->ExpireCachedData[id] = std::to_string(now - 90 * 86400 + i);
    }
    PlayerSaveData::Changed(PlayerSaveData::EXISTING_EVENT_DATA);
    engine::RunFrames(60);
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(RunUntil([&] { return known() <= 20; }, 30)) << known();
    EXPECT_GT(known(), 0) << "recent ones are kept, because the clock may have been ahead";
}

TEST_F(EventsScreen, DamageToRobotsFromAnEventIsGoneWhenItEnds) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    auto robot = PlayerData::Instance->AllCharacters().at(0);
    PlayerData::Instance->m_launchDate.clear();  // prevents the repair overnight
    PlayerData::Instance->m_teamSystem->m_pveEventTeam.SetCharacterForSlot(robot, 0);
    robot->SetCurrentHealth(robot->m_Health / 2);
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadInfoSelect", 10));
    auto isHurtThere = [&] { return robot->HealthFactor(eGameMode::PVE_EVENT) < 1; };
    EXPECT_TRUE(isHurtThere());
    now += 30 * 86400;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    EXPECT_TRUE(RunUntil([&] { return !isHurtThere(); }, 10)) << "also while another screen is open";
    robot->SetCurrentHealth(robot->m_Health / 2);
    engine::RunFrames(60);
    EXPECT_TRUE(robot->IsHurt()) << "damage from the story stays";
}

TEST_F(EventsScreen, DamageCountsOnlyInTheModeThatCausedIt) {
    ASSERT_TRUE(OpenEvents());
    PlayerData::Instance->m_launchDate.clear();  // prevents the repair overnight
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    for (auto& robot : PlayerData::Instance->AllCharacters()) robot->SetCurrentHealth(0.6f * robot->m_Health);
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(OpenMap(true));
    ASSERT_TRUE(EnterFight("00_Node"));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    const SquadInfo fighter = MapPosition::Current().fighters.at(0);
    auto robot = [&] { return PlayerData::Instance->GetOwnedCharacterDetails(fighter.ID, fighter.Rarity); };
    EXPECT_EQ(robot()->HealthFactor(), 1) << "damage from the story doesn't count in the event";
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 60));
    EXPECT_EQ(robot()->HealthFactor(), 0);

    auto healthOnPage = [&] {
        PanelMenuSquadInfo::ShowSquad(robot());
        EXPECT_TRUE(ComesIn("PanelMenuSquadInfoDetails"));
        auto& page = ui.Find("PanelMenuSquadInfoDetails")->Object();
        return page.FindChild("barRepair")->Get<engine::UIProgressBar>()->Value();
    };
    EXPECT_EQ(healthOnPage(), 0) << "the robot's page was opened from the event's map";
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    EXPECT_NEAR(healthOnPage(), 0.6f, 0.001f);
    auto isFree = [this] {
        PopupManager::Instance->AttemptClosePopup();  // an offer may be open
        return ui.CanPress("PanelMenuSquadInfoDetails", "OnButton_Repair");
    };
    ASSERT_TRUE(RunUntil(isFree, 10));
    for (auto& other : PlayerData::Instance->AllCharacters())
        if (other != robot()) other->MakeWhole();
    PlayerData::Instance->m_PlayerInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT});
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Repair"));
    ASSERT_TRUE(ComesIn("PanelPopupRepair"));
    auto tellsOfEvent = [this](const char* label) {
        return ui.Text("PanelPopupRepair", label).find(Localize("k_REPAIR_ELSEWHERE")) != std::string::npos;
    };
    EXPECT_TRUE(tellsOfEvent("labelWait"));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    EXPECT_EQ(robot()->HealthFactor(), 1);
    EXPECT_TRUE(tellsOfEvent("labelEmpty")) << "the text mentions the damage in the event";

    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(robot()->HealthFactor(), 1);
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(ComesIn("PanelMenuEvents"));
    EXPECT_EQ(robot()->HealthFactor(), 0) << "a kit that was used at home doesn't help in the event";
}

TEST_F(EventsScreen, EachEventBeginsWithUndamagedRobots) {
    ASSERT_TRUE(OpenEvents(20));
    PlayerData::Instance->m_launchDate.clear();  // prevents the repair overnight
    PlayerData::Instance->m_lastPvELeagueId = "another";
    auto robot = PlayerData::Instance->AllCharacters().at(0);
    robot->SetHealthFactor(0.5f, eGameMode::PVE_EVENT);
    ASSERT_TRUE(OpenMap(true));
    EXPECT_EQ(robot->HealthFactor(eGameMode::PVE_EVENT), 1);
    robot->SetHealthFactor(0.5f, eGameMode::PVE_EVENT);
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuEvents", "OnButton_Difficulties"));
    engine::RunFrames(60);
    FindAll<PanelMenuDifficultyObject>().at(1)->Object().name = "Harder";
    ASSERT_TRUE(Press("Harder", "OnButton_Select") && Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    EXPECT_EQ(robot->HealthFactor(eGameMode::PVE_EVENT), 0.5f)
        << "another difficulty of the same event repairs nothing";
}

TEST_F(EventsScreen, AQuestionAboutAnEventClosesWithIt) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("panelNodes", "OnButton_Quit"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5));
    now += 30 * 86400;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10)) << "the player is told that the event has ended";
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(ShownWithin("PanelMenuEventsObject", 5)) << "shows the list of running events";
}

// The player lacks cash for the entry. The question whether to exchange gold for it stays open until the event is over.
TEST_F(EventsScreen, TheEntryToAnEndedEventIsNotPaid) {
    ASSERT_TRUE(OpenEvents());
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    ASSERT_TRUE(wallet.AttemptDebit(eCurrency::Cash, int(wallet.Cash()), "test", {}));
    auto event = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started).at(0);
    std::optional<bool> hasPaid;
    EntryFee::Ask(event, 100, "test", [&](bool paid) { hasPaid = paid; });
    ASSERT_TRUE(ComesIn("PanelPopupYesNo") && Press("PanelPopupYesNo", "OnButton_Right"));
    engine::RunFrames(60);
    ASSERT_EQ(ui.Text("PanelPopupYesNo", "labelTitle"), ToUpper(Localize("k_POP_ST_ERROR_BALANCE")));
    now = event->league->endTimeStamp + QV_League::timeOffsetSec + 1;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(RunUntil([&] { return event->Status() == QV_LeagueStatus::Completed; }, 10));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_EQ(hasPaid, false);
    EXPECT_EQ(wallet.Cash(), 100) << "the exchanged cash stays";
}

TEST_F(EventsScreen, LeavingAMapBeforeAFightReturnsItsEnergy) {
    ASSERT_TRUE(OpenEvents());
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::PVE_EVENT);
    const int before = energy->EnergyLevel();
    // Opens the story first, whose map must stay as it is.
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY);
    ASSERT_TRUE(ShownWithin("PanelMenuStory", 5));
    ASSERT_TRUE(PressEvents() && ShownWithin("PanelMenuEventsObject", 5));
    ASSERT_TRUE(OpenMap(true));
    ASSERT_LT(energy->EnergyLevel(), before);
    engine::RunFrames(60);
    ASSERT_TRUE(Press("panelNodes", "OnButton_Quit"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(RunUntil([&] { return energy->EnergyLevel() == before; }, 5));
    EXPECT_EQ(MapPosition::Mode(), eGameMode::PVE_EVENT) << "the story's map has not changed";
}

TEST_F(EventsScreen, ChangingTheDifficultyBeforeTheFirstFightCostsOnlyOneEntry) {
    ASSERT_TRUE(OpenEvents(20));
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::PVE_EVENT);
    ASSERT_TRUE(OpenMap(true));
    const EpisodeData& episode = *Played().m_episodeData;
    // This is only enough for the harder difficulty if the energy of the first entry is returned.
    energy->SetEnergyLevel(episode.GetEnergyInit(1) - episode.GetEnergyInit(0));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuEvents", "OnButton_Difficulties"));
    engine::RunFrames(60);
    FindAll<PanelMenuDifficultyObject>().at(1)->Object().name = "Harder";
    EXPECT_EQ(ui.Text("Harder", "labelEntry"), std::to_string(Played().m_episodeData->GetEnergyInit(1)))
        << "the button shows the price";
    ASSERT_TRUE(Press("Harder", "OnButton_Select") && ShownWithin("PanelPopupYesNo", 5));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right") && ShownWithin("PanelMenuNodeSelect", 10));
    ASSERT_EQ(Played().m_PvEMode->m_currentDifficultyIndex, 1);
    EXPECT_EQ(energy->EnergyLevel(), 0);
    EXPECT_TRUE(ui.Find("00_Node")->Object().FindChild("spritePaid")->IsActiveInScene())
        << "the first fight is marked as paid";
}

TEST_F(EventsScreen, EnergyIsReturnedIfTheEventEndsBeforeTheFirstFight) {
    constexpr std::int64_t Midnight = 1'800'057'600;
    now = Midnight - 90;
    ASSERT_TRUE(OpenEvents());
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::PVE_EVENT);
    const int before = energy->EnergyLevel();
    ASSERT_TRUE(OpenMap(true));
    ASSERT_EQ(Played().league->endTimeStamp, Midnight);
    ASSERT_LT(energy->EnergyLevel(), before);
    engine::RunFrames(60);
    now = Midnight + QV_League::timeOffsetSec + 1;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10)) << "the player is told";
    EXPECT_GE(energy->EnergyLevel(), before);
}

TEST_F(EventsScreen, AfterALongAbsenceTheListShowsTheRunningEvents) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    now += 30 * 86400;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(RunUntil([] { return Played().Status() != QV_LeagueStatus::Started; }, 10));
    ASSERT_TRUE(PressEvents());
    EXPECT_TRUE(ShownWithin("PanelMenuEventsObject", 20));
    engine::RunFrames(180);
    EXPECT_FALSE(ui.Find("PanelPopupOk")) << "the prizes have been in the inbox for a long time";
}

TEST_F(EventsScreen, BoostsCanBeChosenInAnEventWithoutRepairs) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    Played().m_isHealReviveDisabled = true;
    PlayerData::Instance->m_autoFightUnlockActivityCompleted = true;  // otherwise a popup introduces automatic fights
    ASSERT_TRUE(MapFight(Played().m_PvEMode.Get()).Begin(0, {}));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadSelect", "OnButton_Heal"));
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_VersusBoosts") && ComesIn("PanelPopupRepair"));
    EXPECT_EQ(ui.Text("PanelPopupRepair", "labelTitle"), Localize("k_REPAIR_BOOSTS"));
    EXPECT_FALSE(ui.CanPress("PanelPopupRepair", "OnButton_Page")) << "there is no button for repair kits";
}

// The last fight is for a belt, so its rule is shown higher up than those of other fights.
TEST_F(EventsScreen, TheRuleOfATitleFightDoesNotCoverThePagesButtons) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(OpenMap(true));
    const int last = int(Played().m_episodeData->GetDifficulty(0).Nodes.size()) - 1;
    for (int node = 0; node < last; ++node) Played().m_PvEMode->FinishNode();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    ASSERT_TRUE(PressEvents() && ShownWithin("PanelMenuNodeSelect", 10));
    ASSERT_TRUE(RunUntil([&] { return Shown(last) == eStatus::UNLOCKED; }, 5));
    engine::RunFrames(60);
    SceneObject& fight = PanelMenuNodeSelect::Instance()->GetNodeObject(last)->Object();
    ASSERT_TRUE(fight.FindChild("spriteFightTitle")->IsActive());
    auto box = [](SceneObject* object) { return object->Get<UIWidget>()->RectIn(UIRoot::Get().Object()); };
    EXPECT_LT(box(fight.FindChild("widgetAbility")).top,
              box(ui.Find("PanelMenuEvents")->Object().FindChild("objNodeButtons")->FindChild("_rewards")).bottom);
}

TEST_F(EventsScreen, SeasonGoalsGiveTheirRewardOnceOnTheirPage) {
    Json events = Plans();
    for (Json& plan : events.ChangeItems()) {
        if (plan["name"].Text() != "Today") continue;
        Json goals = plan["turns"];  // will keep only the daily goal that victories count for
        std::erase_if(goals.ChangeItems(), [](const Json& goal) { return goal["name"].Text() != "Combat Practice"; });
        plan.Set("turns", goals);
    }
    auto own = Planning(events);
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    ASSERT_TRUE(ShownWithin("PanelMenuObjectivesSeasonObject", 5)) << "opens the page on which a reward waits";
    engine::RunFrames(60);
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(Number(eObjectivesState::QUEST));
    ASSERT_TRUE(ComesIn("PanelMenuObjectivesQuest"));
    std::string first = ui.Text("PanelMenuObjectivesQuest", "labelTitle");
    ASSERT_TRUE(Press("PanelMenuObjectivesQuest", "OnButton_Next"));
    EXPECT_NE(ui.Text("PanelMenuObjectivesQuest", "labelTitle"), first);

    // Five victories reach the season's first daily goal.
    for (int i = 0; i < 5; ++i)
        QuestCallbackManager::Instance().m_OnP1Win({}, {}, {}, eGameMode::STORY_MODE, {}, {}, {});
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(Number(eObjectivesState::SEASON));
    ASSERT_TRUE(ShownWithin("PanelMenuObjectivesSeasonObject", 5));
    engine::RunFrames(90);
    ASSERT_TRUE(TakeRewards()) << "the reward of the daily goal, which also counts fights";
    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    ASSERT_TRUE(Press("PanelMenuObjectivesSeasonObject", "OnButton_Claim"));
    EXPECT_TRUE(RunUntil([&] { return PlayerData::Instance->m_wallet->Gold() == gold + 5; }, 5));
    ASSERT_TRUE(TakeRewards());
    EXPECT_FALSE(ui.CanPress("PanelMenuObjectivesSeasonObject", "OnButton_Claim")) << "pays only once";
}

TEST_F(EventsScreen, TheListOfAQuestsPrizesClosesWithIt) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    ASSERT_TRUE(ComesIn("PanelMenuObjectivesSeasonObject"));
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(Number(eObjectivesState::QUEST));
    ASSERT_TRUE(ComesIn("PanelMenuObjectivesQuest"));
    while (!ui.CanPress("PanelMenuObjectivesQuest", "OnButton_Rewards"))
        ASSERT_TRUE(Press("PanelMenuObjectivesQuest", "OnButton_Next"));
    ASSERT_TRUE(Press("PanelMenuObjectivesQuest", "OnButton_Rewards"));
    engine::RunFrames(600);
    ASSERT_TRUE(ui.Find("PanelPopupEventRewards"));
    now += 8 * 86400;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupEventRewards"); }, 20)) << "the quest has been replaced";
}
