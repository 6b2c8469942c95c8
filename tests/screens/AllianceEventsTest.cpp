// The events of an alliance and its season, as a member sees them.
#include <algorithm>
#include <optional>
#include <set>

#include "OnService.h"
#include "alliance/AllianceManager.h"
#include "alliance/AllianceMessage.h"
#include "alliance/AllianceSeason.h"
#include "alliance/AllianceTexts.h"
#include "alliance/IngameAccess.h"
#include "alliance/economy/AllianceWallet.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/season/UnconfirmedFight.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Json.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/menu/MenuManagerEvents.h"
#include "fight/tag/ZELTTagManager.h"
#include "hub/GameManager.h"
#include "online/Asked.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/records/BoardCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncRewards.h"
#include "platform/internet/Online.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/BeltBonus.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RwdData.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProgressionData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/EventScores.h"
#include "progression/events/FeaturedCharacters.h"
#include "progression/events/ModeData.h"
#include "progression/events/ScoreSubmission.h"
#include "progression/events/Seasons.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/PanelPopupAllianceLeaderboard.h"
#include "screens/alliance/chat/PanelMenuNodeSelectChat.h"
#include "screens/alliance/events/PanelMenuBattleGroupMapObject.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/UIManager.h"
#include "screens/liveevents/UIEvent.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "screens/nodemap/PanelPopUpEnhancementChoices.h"
#include "screens/squadselect/PanelMenuSquadSelect.h"
#include "screens/squadselect/TeamRequest.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenBackEvents.h"

namespace {

class AllianceEvents : public OnService {
protected:
    static void GoTo(PvEProgressionData& map, int node) {
        map.EnterDifficulty(0);
        map.GetDifficultyData()->m_status = eStatus::ACTIVE;
        for (int i = 0; i < node; ++i) map.FinishNode();
    }
    // The player founds an alliance and opens its events.
    void Enter() {
        ASSERT_TRUE(OpenEvents());
        now += 60;
        ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "invite"}})));
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
        ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 20));
        engine::RunFrames(60);
        ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_3"));
        ASSERT_TRUE(ShownWithin("PanelMenuAllianceSeasonObject", 20));
        engine::RunFrames(60);
    }
    static bool LetZoeLead() {
        const UserId zoe{"username", "Zoe"};
        return Asked(CreateProfile{zoe, {}}) && Asked(UpdateClan::Own({{"membership", "open"}})) &&
               Asked(Elsewhere<JoinClan>{{QV_SignedIn::ClanId(), zoe}}) &&
               Asked(TransferClanOwnership{{ClanCall::Own(), {zoe}}});
    }
    static Ptr<EventData> Running(bool ofSets) {
        auto events = EventManager::Instance->GetEvents(eGameMode::ALLIANCE_EVENT, QV_LeagueStatus::Started);
        auto found = std::ranges::find(events, ofSets, [](auto& event) { return event->IsAllianceEventSet(); });
        return found == events.end() ? nullptr : *found;
    }
    void FightIn(const Ptr<EventData>& event) {
        ASSERT_TRUE(event);
        PanelMenuEventsEvents::OnSelectEventEvent(event);
        engine::RunFrames(60);
        if (ui.Find("PanelMenuDifficultyObject")) Press("PanelMenuDifficultyObject", "OnButton_Select");
        ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
        ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
        ASSERT_TRUE(PressFight());
        ASSERT_TRUE(RunUntil([] { return UIManager::State() == UIManager::UIState::GAME; }, 60));
    }
    void OpenSet() {  // starts a set: some hours in which members take maps together, here a single one
        ASSERT_TRUE(Press("PanelMenuBattleGroupSelect", "OnButton_1"));
        ASSERT_TRUE(Press("PanelMenuMapSelectObject", "OnButton_Select"));
        ASSERT_TRUE(Press("PanelMenuBattleGroupSelect", "OnButton_Next"));
    }
    void OpenSetOf(const Ptr<EventData>& event) {
        PanelMenuEventsEvents::OnSelectEventEvent(event);
        ASSERT_NO_FATAL_FAILURE(OpenSet());
        ASSERT_TRUE(RunUntil([&] { return AllianceEventProgressionData::Of(event)->ActiveEventSet(); }, 10));
    }
    void OpenMapOf(const Ptr<EventData>& event) {
        ASSERT_NO_FATAL_FAILURE(OpenSetOf(event));
        ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Select"));
        ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    }
    void FightInSetOf(const Ptr<EventData>& event) {
        ASSERT_NO_FATAL_FAILURE(OpenMapOf(event));
        ASSERT_TRUE(EnterFight("00_Node"));
    }
    static void LetMemberTake(const Ptr<EventData>& event, int node) {
        int set = AllianceEventProgressionData::Of(event)->ActiveEventSet()->id;
        std::string place = EventSets::NodeKey(event->LeagueID(), set, 0, node);
        QV_AsyncClanData::Instance->Change({.lock = place, .change = [place](const QV_Clan&, TextMap& data) {
                                                data[place] = R"({"capturedBy": "mara"})";
                                            }});
    }
    void ComeBackAsWinner(const Ptr<EventData>& event) {
        MapEvents::OnFightWon(event->m_PvEMode->FinishNode());
        engine::RunFrames(120);  // so that the player sees his prizes, and other members hear of the victory
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        ASSERT_TRUE(ShownWithin("PanelMenuAlliancePointsObject", 30)) << "the points of the fight are shown";
        ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelMenuAllianceProgress", "OnButton_Close"); }, 10));
    }
    // The player's membership in the alliance ends during a fight. Returns the text that he reads after the fight, and
    // checks that it comes only once.
    template <class Call>
    std::string ReadsAfterFightWith(const Call& endOfMembership) {
        FightIn(Running(false));
        now += 60;
        EXPECT_TRUE(Asked(endOfMembership));
        EXPECT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
        Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
        EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 120));
        EXPECT_TRUE(Press("PanelGameResults", "OnButton_Continue"));
        EXPECT_TRUE(ShownWithin("PanelPopupOk", 60));
        const std::string text = ui.Text("PanelPopupOk", "labelInfo");
        engine::RunFrames(30);
        EXPECT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
        auto isToldAgain = [this] {
            return ui.Find("PanelPopupOk") ||
                   (ui.Find("PanelNotification") &&
                    ui.Text("PanelNotification", "labelMessageDefault").find("Night Shift") != std::string::npos);
        };
        engine::RunFrames(60);
        EXPECT_FALSE(RunUntil(isToldAgain, 10));
        return text;
    }
    static std::vector<std::string> News() {  // the news that members' games and the service have posted
        std::vector<std::string> texts;
        for (auto& activity : AllianceTexts::News(QV_AsyncMultiplayer::Instance->Clan()->activities->Activities()))
            if (activity->activityType == ActivityType::CLAN_CUSTOM_MSG)
                texts.push_back(AllianceTexts::Activity(*activity));
        return texts;
    }
    static int Energy() {
        return PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::ALLIANCE_EVENT)
            ->EnergyLevel();
    }
    static AllianceSeasonRecord& Record() { return *PlayerProgressionData::Instance->m_AllianceSeasonData; }
    static double ScoreOf(const char* board) {
        auto config = AllianceSeason::Active()->GetLeaderboardWith_lb_tag(board);
        return config && config->you ? config->you->score : 0;
    }
};

// The player has won points for his alliance. Another member leads it, so that it still exists when he leaves.
class AllianceSieges : public AllianceEvents {
protected:
    void SetUp() override {
        AllianceEvents::SetUp();
        Enter();
        ASSERT_TRUE(LetZoeLead());
        const Ptr<EventData> event = Running(true);
        siege = event->league;
        EventManager::Instance->SelectEvent(event);
        for (int fight = 0; fight < 12; ++fight) AllianceSeason::AddFight(event, false), engine::RunFrames(120);
    }
    bool ReadsBeforeHeLeaves(const std::string& loss) {
        AllianceActions::Leave();
        EXPECT_TRUE(ShownWithin("PanelPopupYesNo", 5));
        const std::string text = ui.Text("PanelPopupYesNo", "labelInfo");
        EXPECT_TRUE(text.ends_with(" " + loss)) << text;
        return Press("PanelPopupYesNo", "OnButton_Left");
    }
    bool ComesBackAfter(int hours) {
        EXPECT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
        now += hours * 3600;
        engine::RunFrames(120);
        const auto found = Asked(SearchClans::Where({{"name", "~=night"}}));
        return found && Asked(JoinClan::Own(*found->clans.at(0))) &&
               RunUntil([] { return AllianceManager::IsInAlliance(); }, 10);
    }
    bool Finds(const std::string& text) {  // whether this text is in the player's inbox after another 90 seconds
        auto isIt = [&](auto& message) {
            return message.m_RefRewardMsg->Description().find(text) != std::string::npos;
        };
        for (int seconds = 0; seconds < 90; ++seconds) now += 1, engine::RunFrames(60);
        return std::ranges::any_of(InboxMessage::All(), isIt);
    }
    Ptr<QV_League> siege;
};

TEST_F(AllianceEvents, AVictoryBringsPointsForTheAlliancesSeason) {
    Enter();
    Ptr<EventData> event = Running(false), season = AllianceSeason::Active();
    ASSERT_TRUE(season);
    ASSERT_NO_FATAL_FAILURE(FightIn(event));
    EXPECT_TRUE(RunUntil([] { return IsTold("Alliance_Event_Fight_Start"); }, 30));
    event->m_episodeData->GetDifficulty(0).m_targetDifficulty = eDifficulty::HARD;
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(event));
    EXPECT_EQ(ui.Text("PanelMenuAlliancePointsObject", "labelTitle"),
              Localize("k_ALLIANCE_AL_POINTS_BASE", Localize("k_DIFF_HARD")))
        << "the number on the event's card";
    std::int64_t won = Record().PointsIn(season->LeagueID());
    EXPECT_GT(won, 0);
    EXPECT_EQ(season->Score(), won) << "the player is the only member";
    ScreenBackEvents::OnAllianceBackEvent();
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelMenuAlliancePointsObject"); }, 5))
        << "the back key closes the points";
    EXPECT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    float faintest = 1;
    auto goesOn = [&] {
        faintest = std::min(faintest, ui.Find("PanelMenuNodeSelect")->Object().Get<engine::UIWidget>()->Alpha());
        return ui.CanPress("PanelMenuAllianceEvents", "OnButton_Rewards");
    };
    EXPECT_TRUE(RunUntil(goesOn, 10));
    EXPECT_EQ(faintest, 1) << "the map stays visible";
    EXPECT_TRUE(RunUntil([&] { return ScoreOf("alliance") == double(won) && ScoreOf("member") == double(won); }, 20))
        << ScoreOf("alliance") << " " << ScoreOf("member");
}

TEST_F(AllianceEvents, TheResultsOfAVictoryShowTheBeltThatThePlayerHolds) {
    Enter();
    PlayerData::Instance->m_activeBeltBonusList->Win(eGameMode::PVE_EVENT, 2, 3600);
    ASSERT_NO_FATAL_FAILURE(FightIn(Running(false)));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    Fight::Current().teams.GetCurrentOpponent()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(Walkthrough::Fight(120));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 30));
    EXPECT_TRUE(ui.Find("PanelGameResults")->Object().FindChild("objBelt")->IsActive());
}

TEST_F(AllianceEvents, LeavingThePageBeforeTheServiceAnswersPreventsTheFight) {
    Enter();
    PanelMenuEventsEvents::OnSelectEventEvent(Running(false));
    ASSERT_TRUE(Press("PanelMenuDifficultyObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect") && Press("00_Node", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    engine::FindAll<PanelMenuSquadSelect>().at(0)->OnButton_Fight();
    UIManager::Instance->HideSquadSelect();  // closes the page, as the game does when the event ends
    bool isHeard = false;
    UISounds::OnPlay.Add(&engine::UIRoot::Get(), [&](auto& sound, bool) { isHeard |= sound == "Fight_Start"; });
    EXPECT_FALSE(RunUntil([&] { return isHeard || UIManager::State() == UIManager::UIState::GAME; }, 5));
    UISounds::OnPlay.RemoveAll(&engine::UIRoot::Get());
    EXPECT_TRUE(ui.Find("PanelMenuNodeSelect"));
    EXPECT_FALSE(Settings::Has("Gameplay::" + QV_AsyncMultiplayer::userName))
        << "another device of the player can fight";
}

TEST_F(AllianceEvents, TheAnalyticsCountEachViewOfTheListOfEvents) {
    auto timesSeen = [] {
        const std::string told = Files::Read(Files::DataFolder() + "/analytics.txt").Or({});
        return int(engine::Split(told, "\tAlliance_Events\t").size()) - 1;
    };
    Enter();
    EXPECT_EQ(timesSeen(), 1);
    PanelMenuEventsEvents::OnSelectEventEvent(Running(false));
    ASSERT_TRUE(ComesIn("PanelMenuDifficultyObject"));
    EXPECT_EQ(timesSeen(), 1);
    ScreenBackEvents::OnAllianceBackEvent();
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceSeasonObject", 5));
    EXPECT_EQ(timesSeen(), 2);
}

TEST_F(AllianceEvents, TheAnalyticsKnowTheAlliancesRankWhileNewPointsAreSent) {
    Enter();
    Ptr<EventData> season = AllianceSeason::Active();
    Seasons::Add(eGameMode::ALLIANCE_SEASONS, 40);
    ASSERT_TRUE(RunUntil([&] { return season->rank > 0; }, 60));
    const std::string place = std::to_string(season->Place());
    Seasons::Add(eGameMode::ALLIANCE_SEASONS, 40);
    PanelMenuEventsEvents::OnEventChosen(*Running(false));
    const std::string told = Files::Read(Files::DataFolder() + "/analytics.txt").Or({});
    const auto values = engine::Split(told.substr(told.rfind("\tAlliance_Event_Enter\t")), ';');
    EXPECT_EQ(values.at(9), place);
    EXPECT_EQ(values.at(10), "80");
}

TEST_F(AllianceEvents, TheMapIsShownAgainAfterThePlayerHasClosedTheResults) {
    Enter();
    Ptr<EventData> event = Running(false);
    ASSERT_NO_FATAL_FAILURE(FightIn(event));
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(event));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SOCIAL);
    engine::RunFrames(120);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::ALLIANCE);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    EXPECT_FALSE(ui.Find("PanelMenuAllianceProgress"));
    EXPECT_TRUE(RunUntil(
        [this] { return PopupManager::Instance->AttemptClosePopup(), ui.CanPress("01_Node", "OnButton_Select"); }, 10));
}

TEST_F(AllianceEvents, ALostMembershipDuringAFightLeadsOutOfTheAlliancesMap) {
    Enter();
    Ptr<EventData> event = Running(false);
    ASSERT_NO_FATAL_FAILURE(FightIn(event));
    MapEvents::OnFightWon(event->m_PvEMode->FinishNode());
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceClanSearch", 60));
    ASSERT_TRUE(RunUntil(
        [this] { return PopupManager::Instance->AttemptClosePopup(), ui.CanPress("PanelMenuNavigation", "Nav_0"); },
        10));
    now += 2 * 86400;
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Day Shift"}, {"tag", "DAY"}, {"membership", "invite"}})));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 20));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_3"));
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceSeasonObject", 20)) << "the list of events, and not the map";
    EXPECT_EQ(Record().PointsIn(AllianceSeason::Active()->LeagueID()), 0) << "the points stay with the former alliance";
}

TEST_F(AllianceEvents, AnAllianceThatIsDissolvedDuringAFightIsReportedOnce) {
    Enter();
    ASSERT_TRUE(LetZoeLead());
    const Elsewhere<DeleteClan> dissolves{{{QV_SignedIn::ClanId(), {"username", "Zoe"}}}};
    EXPECT_EQ(ReadsAfterFightWith(dissolves), Localize("k_DD_ALLIANCE_DISSOLVED_BY", "Night Shift", "Zoe"));
}

TEST_F(AllianceEvents, APlayerRemovedFromTheAllianceDuringAFightIsToldOnce) {
    Enter();
    ASSERT_TRUE(LetZoeLead());
    const Elsewhere<RemoveClanMember> removes{
        {{{QV_SignedIn::ClanId(), {"username", "Zoe"}}, {{"username", QV_SignedIn::userName}}}}};
    EXPECT_EQ(ReadsAfterFightWith(removes), Localize("k_POP_ALLIANCE_AL_REMOVE_YOU"));
}

TEST_F(AllianceEvents, NewsDuringTheChangeOfScreensDoesNotChangeTheNextBackground) {
    Enter();
    eGameMode stage{};
    MenuManagerEvents::OnStageBackgroundEvent.Add(&engine::UIRoot::Get(), [&](eGameMode mode) { stage = mode; });
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_3"));
    for (int i = 0; i < 10; ++i) engine::RunFrames(3), PanelMenuEventsEvents::OnEventsRefreshEvent();
    MenuManagerEvents::OnStageBackgroundEvent.RemoveAll(&engine::UIRoot::Get());
    EXPECT_EQ(stage, eGameMode::PVP_EVENT);
}

TEST_F(AllianceEvents, TheMapHasItsOwnMusicAndTheChoiceOfDifficultyShowsTheAlliancesBackground) {
    struct Eye : engine::Tracked {
        ~Eye() { ExpireMark(); }
        eGameMode stage{};
        std::string music;
    } eye;
    MenuManagerEvents::OnStageBackgroundEvent.Add(&eye, [&eye](eGameMode mode) { eye.stage = mode; });
    UISounds::OnMusic.Add(&eye, [&eye](const std::string& set) { eye.music = set; });
    Enter();
    PanelMenuEventsEvents::OnSelectEventEvent(Running(false));
    ASSERT_TRUE(ComesIn("PanelMenuDifficultyObject"));
    EXPECT_EQ(eye.stage, eGameMode::ALLIANCE_EVENT);
    ASSERT_TRUE(Press("PanelMenuDifficultyObject", "OnButton_Select") && ComesIn("PanelMenuNodeSelect"));
    const std::string music = eye.music;
    EXPECT_NE(music, "");
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SOCIAL);
    engine::RunFrames(60);
    EXPECT_EQ(eye.music, "");
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::ALLIANCE);
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    EXPECT_EQ(eye.music, music);
}

// The event ends while the machine is asleep.
TEST_F(AllianceEvents, TheListOfEventsStaysOpenWhenOneEnds) {
    Enter();
    now = std::int64_t(Running(false)->league->endTimeStamp) + 100;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    engine::RunFrames(300);
    EXPECT_TRUE(ui.Find("PanelMenuAllianceEvents"));
}

TEST_F(AllianceEvents, PointsThatTheGameWaitsForArriveOnce) {
    Enter();
    GameManager::Instance->WaitForScoreResponse = true;
    Seasons::Add(eGameMode::ALLIANCE_SEASONS, 50);
    auto sent = EventManager::Instance->LastSubmission();
    ASSERT_TRUE(sent);
    EventManager::Instance->SubmitPoints(Running(false), 0);  // points for another event may be sent at the same time
    EXPECT_TRUE(RunUntil([&] { return sent->Response() == ScoreSubmission::eScoreResponse::Success; }, 20));
    EXPECT_EQ(ScoreOf("member"), 50);
    EXPECT_EQ(AllianceSeason::Active()->Score(), 50);
}

TEST_F(AllianceEvents, PointsArriveEvenIfASeasonOrAnEventLacksPrizes) {
    Enter();
    Ptr<EventData> season = AllianceSeason::Active(), siege = Running(true);
    season->Role(EventBoard::Progress) = siege->Role(EventBoard::Alliance) = {};
    AllianceSeason::AddFight(siege, false);
    for (auto& event : {season, siege})
        EXPECT_TRUE(RunUntil(
            [&] {
                auto board = event->GetLeaderboardWith_lb_tag("alliance");
                return board->you && board->you->score > 0;
            },
            20))
            << event->league->name;
}

// The points of the first fight were never sent. Those of the second one arrived, and only the answer was lost.
TEST_F(AllianceEvents, UnconfirmedPointsAreSettledBeforeTheNextFight) {
    Enter();
    GameManager::Instance->WaitForScoreResponse = true;
    Ptr<EventData> season = AllianceSeason::Active();
    PanelMenuEventsEvents::OnSelectEventEvent(Running(false));
    engine::RunFrames(60);
    for (bool hasArrived : {false, true}) {
        SCOPED_TRACE(hasArrived);
        double before = std::max(0.0, ScoreOf("member"));
        SetOnlineForTests(false);
        AllianceSeason::AddFight(Running(false), false);
        int won = AllianceSeason::LastFight()->Total();
        EXPECT_EQ(Seasons::Noted(*season).points, won);
        std::optional<bool> answer;
        UnconfirmedFight::Settle([&](bool isSettled) { answer = isSettled; });
        ASSERT_TRUE(RunUntil([&] { return answer.has_value(); }, 20));
        EXPECT_FALSE(*answer) << "it is unknown whether the points arrived";
        SetOnlineForTests(true);
        if (hasArrived) {
            bool isThere = false;
            PostBoardScore(season->league, *Seasons::OwnBoard(*season), won, [&](bool) { isThere = true; });
            ASSERT_TRUE(RunUntil([&] { return isThere; }, 20));
        }
        answer.reset();
        UnconfirmedFight::Settle([&](bool isSettled) { answer = isSettled; });
        ASSERT_TRUE(RunUntil([&] { return answer.has_value(); }, 20));
        EXPECT_TRUE(*answer);
        EXPECT_EQ(Seasons::Noted(*season).points, 0);
        EXPECT_EQ(ScoreOf("member"), before + won);
    }
}

TEST_F(AllianceEvents, PointsWonWithoutAConnectionArriveLaterInDuelAndRanking) {
    now += 3 * 86400 / 2;
    Enter();
    const Ptr<EventData> duel = AllianceSeason::Duel(), sets = Running(true);
    ASSERT_TRUE(duel && sets);
    auto shown = [](const Ptr<EventData>& event) {
        auto board = event->GetLeaderboardWith_lb_tag(event->Role(EventBoard::Alliance).lb_tag);
        auto now = Asked(GetBoard::Own(board->id, 10));
        return now && (*now)->you ? (*now)->you->score : -1;
    };
    for (bool isOnline : {false, true}) {
        SetOnlineForTests(isOnline);
        AllianceSeason::AddFight(sets, false);
        engine::RunFrames(60);
    }
    ASSERT_TRUE(RunUntil([] { return KeptCalls::Own().Waiting<UpdateProfileScores>().empty(); }, 90));
    for (auto& event : {duel, sets}) {
        EXPECT_GT(Record().PointsIn(event->LeagueID()), 0) << event->league->name;
        EXPECT_EQ(shown(event), Record().PointsIn(event->LeagueID())) << event->league->name;
    }
}

TEST_F(AllianceEvents, InADuelWithAPriceFightsCountAfterThePlayerHasPaid) {
    now += 3 * 86400 / 2;
    Enter();
    Ptr<EventData> duel = AllianceSeason::Duel();
    ASSERT_TRUE(duel && duel->modeData);
    duel->modeData->costType = eCurrency::Cash, duel->modeData->cost = 50;
    PanelMenuEventsEvents::OnEventsRefreshEvent();
    auto price = [this] {
        SceneObject* label = ui.Find("PanelMenuEventsObject")->Object().FindChild("labelCost");
        return label->IsActive() ? label->Get<engine::UILabel>()->Text() : "";
    };
    EXPECT_EQ(price(), "50");
    ASSERT_TRUE(RunUntil([&] { return bool(duel->allianceRivalData->RivalClan()); }, 10));
    PanelMenuEventsEvents::OnEventsRefreshEvent();
    ASSERT_TRUE(Press("PanelMenuAllianceRivalObject", "OnButton_Rival"));
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10)) << "the members of the other alliance";
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Close"));
    auto fight = [&] { return AllianceSeason::AddFight(Running(false), false), Record().PointsIn(duel->LeagueID()); };
    EXPECT_EQ(fight(), 0);
    std::int64_t cash = PlayerData::Instance->m_wallet->Cash();
    PanelMenuEventsEvents::OnSelectEventEvent(duel);
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_EQ(PlayerData::Instance->m_wallet->Cash(), cash - 50);
    EXPECT_EQ(price(), "") << "the price is paid";
    std::int64_t won = fight();
    EXPECT_GT(won, 0);
    const Ptr<QV_GameScore>& own = duel->allianceRivalData->Own();
    EXPECT_TRUE(RunUntil([&] { return own && own->score == double(won); }, 20))
        << "the card of the duel shows the points, too";
    AllianceSeason::AddDamage(Running(false), 0.5);
    EXPECT_GT(Record().PointsIn(duel->LeagueID()), won) << "damage in a lost fight also counts";
    PanelMenuEventsEvents::OnSelectEventEvent(duel);
    EXPECT_TRUE(ShownWithin("PanelPopupAllianceLeaderboard", 5)) << "the price is paid only once";
}

TEST_F(AllianceEvents, APlayerWithPointsInADuelCannotChangeHisAllianceBeforeItsEnd) {
    now += 3 * 86400 / 2;
    Enter();
    ASSERT_TRUE(AllianceSeason::Duel());
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}));
    Elsewhere<CreateClan> founds{CreateClan::Own({{"name", "Day Shift"}, {"tag", "DAY"}, {"membership", "open"}})};
    founds.owner = zoe;
    Ptr<QV_Clan> other = *Asked(founds);
    AllianceSeason::AddFight(Running(false), false);
    AllianceActions::Join(other, "");
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5)) << "a popup says why";
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_POP_ALLIANCE_AL_LEAVE_1", "Night Shift", "2d 3h"));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));

    ASSERT_TRUE(Asked(DeleteClan{ClanCall::Own()}) && Asked(JoinClan::Own(*other)));
    ASSERT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));
    engine::RunFrames(120);
    AllianceActions::Leave();
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5)) << "he has won no points for this alliance";
    EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelTitle"), Localize("k_ALLIANCE_POP_CONFIRM_TITLE"));
}

TEST_F(AllianceEvents, NobodyCanBeRemovedDuringADuel) {
    now += 3 * 86400 / 2;
    Enter();
    const Ptr<EventData> duel = AllianceSeason::Duel();
    ASSERT_TRUE(duel);
    EXPECT_EQ(Record().PointsIn(duel->LeagueID()), 0);
    AllianceActions::Kick(QV_SignedIn::Clan()->GetMember(QV_SignedIn::userName));
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_POP_ALLIANCE_AL_REMOVE_1", "2d 3h"));
}

TEST_F(AllianceEvents, OtherMembersHearOfNewPointsInADuelAtOnce) {
    now += 3 * 86400 / 2;
    Enter();
    Ptr<EventData> duel = AllianceSeason::Duel();
    ASSERT_TRUE(duel);
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateClan::Own({{"membership", "open"}})));
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{{QV_SignedIn::ClanId(), zoe}}));
    QV_ChatHandler hers(QV_SignedIn::ClanId());
    hers.Connect(*Asked(JoinChat{zoe}));
    auto runs = [&](auto until) { return Soon([&] { return hers.Update(), until(); }); };
    ASSERT_TRUE(
        runs([&] { return hers.GetChannel(QV_ChatChannel::ChannelType::Clan) && QV_AsyncChat::IsConnected(); }));
    std::set<std::string> heard;
    QV_AsyncChat::OnRefreshLeagueLeaderboard.Add(&engine::UIRoot::Get(),
                                                 [&](Ptr<QV_League> league) { heard.insert(league->id); });
    AllianceSeason::AddFight(Running(false), false);
    EXPECT_TRUE(runs([&] { return heard.contains(duel->LeagueID()); }));
    QV_AsyncChat::OnRefreshLeagueLeaderboard.RemoveAll(&engine::UIRoot::Get());
}

TEST_F(AllianceEvents, ANotificationOpensTheChatOnTheMap) {
    Enter();
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateClan::Own({{"membership", "open"}})));
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{{QV_SignedIn::ClanId(), zoe}}));
    ASSERT_NO_FATAL_FAILURE(OpenMapOf(Running(true)));
    const std::string room = engine::Replace(QV_ChatChannel::EventRoom, "<clan_id>", QV_SignedIn::ClanId());
    QV_ChatHandler hers(QV_SignedIn::ClanId());
    hers.Connect(*Asked(JoinChat{zoe}));
    hers.JoinChatChannel(room);
    auto runs = [&](auto until) { return Soon([&] { return hers.Update(), until(); }); };
    auto sees = [&](QV_ChatHandler& one, const std::string& user) {
        auto channel = one.GetChannel(room);
        return channel && channel->HasUser(user);
    };
    ASSERT_TRUE(
        runs([&] { return sees(hers, QV_SignedIn::userName) && sees(*QV_AsyncChat::Instance->ChatHandler(), "Zoe"); }));
    now += 10;  // a little later, because the map doesn't show chat messages from before the present set began
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(runs([&] { return GameClock::Seconds() >= now; }));
    ASSERT_TRUE(hers.SendMessage(hers.GetChannel(room), "The last one is yours"));
    auto reads = [&] {
        return ui.Find("PanelNotification") &&
               ui.Text("PanelNotification", "labelMessageDefault") == "Zoe: The last one is yours";
    };
    EXPECT_TRUE(runs(reads));
    ASSERT_TRUE(Press("PanelNotification", "OnButton_Open"));
    EXPECT_TRUE(runs([&] { return ui.CanPress("PanelMenuNodeSelectChat", "OnButton_Close"); }));
    EXPECT_FALSE(PanelMenuNodeSelectChat::HasNews()) << "the texts on the map are read";
}

TEST_F(AllianceEvents, AfterARestartTheListOfEventsComesFirst) {
    Enter();
    ASSERT_NO_FATAL_FAILURE(FightIn(Running(false)));
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(Running(false)));
    ASSERT_TRUE(Press("PanelMenuAllianceProgress", "OnButton_Close"));
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceHome"));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_3"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceEvents"));
    EXPECT_TRUE(ui.Find("PanelMenuAllianceSeasonObject"));
}

TEST_F(AllianceEvents, DamageToATitanIsRewardedEvenInALostFight) {
    Enter();
    Ptr<EventData> event = Running(false);
    PanelMenuEventsEvents::OnSelectEventEvent(event);
    engine::RunFrames(60);
    MapPosition::Current().m_AllianceEvent = event;
    PvEProgressionData& map = *event->m_PvEMode;
    GoTo(map, 3);
    EXPECT_EQ(event->m_episodeData->GetDifficulty(0).GetLastFight(), map.GetCurrentNode())
        << "the map still has its current place";
    int titan = map.m_currentNodeIndex, health = map.GetOpponentHealth(titan, 0, 0);
    ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    int shards = items.GetGachaShards(GachaType::ALLIANCE_SHARDS);
    map.SetOpponentHealthAfterFight(0, titan, 0, 0, 0.8f * float(health));
    map.ResetWinStreak();
    EXPECT_NEAR(items.GetGachaShards(GachaType::ALLIANCE_SHARDS) - shards, 200, 1);
    EXPECT_GT(Record().PointsIn(AllianceSeason::Active()->LeagueID()), 0);

    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    map.SetOpponentHealthAfterFight(0, titan, 0, 0, 0.6f * float(health));
    map.ResetWinStreak();
    EXPECT_NEAR(items.GetGachaShards(GachaType::ALLIANCE_SHARDS) - shards, 200, 1) << "no prize from a former alliance";
}

TEST_F(AllianceEvents, DamageToAnOpponentBringsAShareOfItsPoints) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenMapOf(event));
    PvEProgressionData& map = *event->m_PvEMode;
    const int place = map.m_currentNodeIndex, whole = AllianceSeason::PointsOf(*event, false).Total();
    auto points = [] { return Record().PointsIn(AllianceSeason::Active()->LeagueID()); };
    ASSERT_GT(whole, 10);
    const float health = float(map.GetOpponentHealth(place, 0, 0));
    map.ResetWinStreak();
    EXPECT_EQ(points(), 0) << "a fight without any damage brings nothing";
    map.SetOpponentHealthAfterFight(map.m_currentDifficultyIndex, place, 0, 0, health / 4);
    map.ResetWinStreak();
    EXPECT_NEAR(double(points()), 0.75 * whole, 1);
    EXPECT_TRUE(AllianceSeason::LastFight()) << "the points are shown to the player";
    map.m_currentNodeIndex = place;
    MapEvents::OnFightWon(map.FinishNode());
    EXPECT_EQ(points(), whole) << "the last attack brings the remaining points";
}

TEST_F(AllianceEvents, DamageByAMemberLowersThePrizeShownOnTheMapAtOnce) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenMapOf(event));
    auto prize = [] {
        std::string counts;
        const SceneObject& place = PanelMenuNodeSelect::Instance()->GetNodeObject(0)->Object();
        for (auto* label : place.FindChild("gridRewards")->GetAllInChildren<UILabel>()) counts += label->Text() + " ";
        return counts;
    };
    const std::string whole = prize();
    int set = AllianceEventProgressionData::Of(event)->ActiveEventSet()->id;
    std::string place = EventSets::NodeKey(event->LeagueID(), set, 0, 0);
    std::string half =
        fmt::format(R"({{"userContribution": {{"mara": {}}}}})", event->m_PvEMode->GetOpponentHealth(0, 0, 0) / 2);
    QV_AsyncClanData::Instance->Change(
        {.lock = place, .change = [=](const QV_Clan&, TextMap& data) { data[place] = half; }});
    EXPECT_TRUE(RunUntil([&] { return prize() != whole; }, 10)) << whole;
}

TEST_F(AllianceEvents, TheMapShowsThePlayersTeamAfterHeGotAStrongerRobot) {
    Enter();
    Ptr<EventData> event = Running(false);
    auto open = [&] {
        PanelMenuEventsEvents::OnSelectEventEvent(event);
        engine::RunFrames(60);
        if (ui.Find("PanelMenuDifficultyObject")) Press("PanelMenuDifficultyObject", "OnButton_Select");
        return ComesIn("PanelMenuNodeSelect");
    };
    ASSERT_TRUE(open());
    ASSERT_TRUE(Press("00_Node", "OnButton_Select") && ComesIn("PanelMenuSquadSelect"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(RunUntil([this] { return !ui.Find("PanelMenuNodeSelect"); }, 5));
    ASSERT_TRUE(open());
    auto team = PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::ALLIANCE_EVENT)->GetCharacters();
    auto isStrong = [](auto& robot) { return robot && robot->m_eNames == eCharacterNames::Tavro; };
    EXPECT_TRUE(std::ranges::any_of(team, isStrong));
}

TEST_F(AllianceEvents, OnlyTheFirstMemberIsNamedForBeatingATitan) {
    Enter();
    Ptr<EventData> event = Running(false);
    PvEProgressionData& map = *event->m_PvEMode;
    auto told = [&](const std::string& byOther) {
        auto isTold = [](auto& news) {
            return AllianceMessage::Read(news->tag, "").state == eAllianceActivityCustomMessageState::TARGET_BEATEN;
        };
        const auto before = std::ranges::count_if(QV_SignedIn::Clan()->activities->Activities(), isTold);
        GoTo(map, 3);
        std::string titan =
            EventSets::TargetKey(event->LeagueID(), 0, 3, map.GetDifficultyData()->m_replayIterationIndex);
        if (!byOther.empty()) {
            EXPECT_TRUE(Asked(Elsewhere<UpdateClanSavedData>{UpdateClanSavedData::Own({{titan, byOther}})}));
        }
        map.FinishNode();
        engine::RunFrames(10 * 60);
        return std::ranges::count_if(QV_SignedIn::Clan()->activities->Activities(), isTold) - before;
    };
    EXPECT_EQ(told(""), 1);
    EXPECT_EQ(told(R"({"capturedBy": "mara"})"), 0);
}

TEST_F(AllianceEvents, ATitanBeatenByOthersDuringThePlayersChoiceFinishesHisMap) {
    Enter();
    Ptr<EventData> event = Running(false);
    PvEProgressionData& map = *event->m_PvEMode;
    GoTo(map, 3);
    PanelMenuEventsEvents::OnSelectEventEvent(event);
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    const int before = Energy();
    ASSERT_TRUE(Press("03_Node", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_LT(Energy(), before);
    std::string titan = EventSets::TargetKey(event->LeagueID(), 0, 3, 0);
    auto others = [titan](const std::string& did) {
        QV_AsyncClanData::Instance->Change(
            {.lock = titan, .change = [=](const QV_Clan&, TextMap& data) { data[titan] = did; }});
    };
    const float whole = MapPosition::Current().opponentHealth;
    others(R"({"userContribution": {"mara": 500}})");
    EXPECT_TRUE(RunUntil([=] { return MapPosition::Current().opponentHealth < whole - 400; }, 10))
        << "the opponent has only its remaining health";
    std::string told;
    RewardAnalyser::OnShowCachedReward.Add(&UIRoot::Get(), [&](auto& reward, auto&) { told += reward.Info; });
    others(R"({"capturedBy": "mara"})");
    const AllianceMessage blow{
        eAllianceActivityCustomMessageState::TARGET_BEATEN, event->LeagueID(), {"The Titan", "0", "0"}};
    auto news = Make<QV_ClanActivity>();
    news->activityType = ActivityType::CLAN_CUSTOM_MSG, news->creationTimeStamp = GameClock::Seconds() + 1;
    news->tag = blow.Tag(), news->message = blow.Text();
    ClanActivityManager::OnClanActivitiesReceived({.added = {news}});
    auto notices = [] {
        NotificationPause busy;
        PanelNotificationEvents::ShowPendingNotifications();
        return PanelNotificationEvents::GetNotificationsWithTag("AllianceEvent").size();
    };
    EXPECT_EQ(notices(), 1u);
    ASSERT_TRUE(ComesIn("PanelPopupOk"));
    EXPECT_NE(ui.Text("PanelPopupOk", "labelInfo").find(Localize("k_AE_TARGET_COUNTS")), std::string::npos)
        << "the player gets his share";
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    for (int i = 0; i < 4; ++i) {
        AllianceEventProgressionData::OnEventSetsChanged(*event);
        engine::RunFrames(15);
        EXPECT_FALSE(ui.Find("PanelPopupOk")) << "the player is told only once";
    }
    EXPECT_EQ(Energy(), before) << "the energy is returned, since he has not fought";
    EXPECT_EQ(map.GetCompletions(0), 1);
    EXPECT_EQ(AllianceSeason::GetCompletions(0), 1) << "the map counts as completed for him, too";
    EXPECT_EQ(notices(), 0u) << "the player has been told already";
    EXPECT_TRUE(ShownWithin("PanelMenuNodeSelect", 10)) << "the map shows the titan's defeat";
    auto isBack = [this] {
        PopupManager::Instance->AttemptClosePopup();
        return ui.Find("PanelMenuDifficultyObject");
    };
    EXPECT_TRUE(RunUntil(isBack, 30));
    RewardAnalyser::OnShowCachedReward.RemoveAll(&UIRoot::Get());
    EXPECT_NE(told.find("struck the last blow"), told.npos) << told;
    EXPECT_FALSE(map.IsUnderWay());
}

TEST_F(AllianceEvents, CollectingThePrizeOnTheNodeBeforeABeatenTitanFinishesTheMap) {
    Enter();
    Ptr<EventData> event = Running(false);
    PvEProgressionData& map = *event->m_PvEMode;
    GoTo(map, 2);
    map.GetCurrentNode()->m_nodeType = eNodeType::REWARD_ONLY;
    PanelMenuEventsEvents::OnSelectEventEvent(event);
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    std::string titan = EventSets::TargetKey(event->LeagueID(), 0, 3, 0);
    QV_AsyncClanData::Instance->Change({.lock = titan, .change = [titan](const QV_Clan&, TextMap& data) {
                                            data[titan] = R"({"capturedBy": "mara"})";
                                        }});
    engine::RunFrames(60);
    ASSERT_TRUE(Press("02_Node", "OnButton_Select"));
    auto isBack = [this] {
        PopupManager::Instance->AttemptClosePopup();
        return ui.Find("PanelMenuDifficultyObject") != nullptr;
    };
    EXPECT_TRUE(RunUntil(isBack, 10)) << "no opponent is left on the map";
}

TEST_F(AllianceEvents, AFinishedMapOfAnyDifficultyBringsFewerPointsThanTheSeasonAllowsAtOnce) {
    Enter();
    for (bool ofSets : {true, false}) {
        Ptr<EventData> event = Running(ofSets);
        for (std::size_t i = 0; i < event->m_episodeData->m_difficulty.size(); ++i) {
            event->m_PvEMode->m_currentDifficultyIndex = int(i);
            EXPECT_LT(AllianceSeason::PointsOf(*event, true).Total(), AllianceSeason::Active()->maxDeltaScore) << i;
        }
    }
}

TEST_F(AllianceEvents, OnlyMembersWhoHaveHelpedAreRewardedForAMilestone) {
    Enter();
    const List<RwdData> milestones = AllianceSeason::Active()->progressRewards();
    const double first = milestones[0]->Limit(), second = milestones[1]->Limit();
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    for (const Ptr<EventData>& event : {AllianceSeason::Active(), Running(true)}) {
        List<RwdData>& own = event->Role(EventBoard::Progress).rewards;
        own.clear();
        for (auto& milestone : milestones) own.push_back(Make<RwdData>(*milestone));
        std::int64_t cash = wallet.Cash(), gold = wallet.Gold();
        event->UpdateProgress(1, 0);
        event->UpdateProgress(1, first);
        EXPECT_EQ(wallet.Cash(), cash) << event->league->name;
        Record().Load(R"({"points": {")" + event->LeagueID() + R"(": 5}})");
        event->UpdateProgress(1, second);
        for (const RewardItem& item : milestones[1]->rewards)
            cash += item.IsMoney(eCurrency::Cash) ? item.m_quantity : 0;
        EXPECT_EQ(wallet.Cash(), cash) << event->league->name;
        EXPECT_GT(wallet.Gold(), gold) << "the player has helped to reach this one";
    }
}

TEST_F(AllianceEvents, TheEnergyOfAllianceEventsIsShownOnTheAlliancesPagesOnly) {
    auto energy = [this] { return ui.Text("PanelMenuPlayer", "labelEnergy"); };
    Enter();
    const std::string theirs = energy();
    ASSERT_TRUE(Press("PanelMenuAllianceSeasonObject", "OnButton_Multipliers"));
    EXPECT_TRUE(ShownWithin("PanelPopupMultiplier", 5));
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_0"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 5));
    EXPECT_TRUE(RunUntil([&] { return energy() == theirs; }, 5)) << "the first page shows it, too";
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    EXPECT_NE(energy(), theirs) << "the home screen shows the usual energy";
}

TEST_F(AllianceEvents, AWaitingPointMultiplierAndItsStartAreVisibleOnTheSeasonsPage) {
    auto strip = [this](const char* label) { return ui.Text("PanelMenuAllianceSeasonObject", label); };
    Enter();
    RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::ALLIANCE_POINT_MULTIPLIER, 0), 1);
    ASSERT_TRUE(RunUntil([&] { return strip("labelBadge") == "1"; }, 20));
    ASSERT_TRUE(Press("PanelMenuAllianceSeasonObject", "OnButton_Multipliers"));
    ASSERT_TRUE(Press("PanelPopupMultiplierObject", "OnButton_Select"));
    EXPECT_TRUE(RunUntil([&] { return strip("labelMultiplier") == "x1.1"; }, 20));
}

TEST_F(AllianceEvents, APlayerWithoutAFeaturedRobotInTheTeamIsWarned) {
    Enter();
    const auto& stars = AllianceSeason::Active()->featuredCharacter;
    ASSERT_TRUE(stars);
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::ALLIANCE_EVENT);
    for (auto& robot : PlayerData::Instance->GetTopCharacters(5))
        if (!stars->Contains(robot->Info())) team.SetCharacterForSlot(robot, 0);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::ALLIANCE_EVENT});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(ShownWithin("PanelPopupFeaturedHeadliner", 5));
}

TEST_F(AllianceEvents, ARemovedMemberLeavesTheChoiceOfHisTeam) {
    Enter();
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::ALLIANCE_EVENT});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    PanelPopUpEnhancementChoices::Open(Running(false)->m_episodeData->GetDifficulty(0).Nodes[1], false);
    ASSERT_TRUE(ComesIn("PanelPopUpEnhancementChoices"));
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceClanSearch", 10));
    EXPECT_FALSE(ui.Find("PanelPopUpEnhancementChoices"));
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelMenuSquadSelectTeam"); }, 5));
}

TEST_F(AllianceEvents, AnEventsCardShowsThePrizesOfTheCurrentSet) {
    Enter();
    Ptr<EventData> event = Running(true);
    auto gold = [&] {
        int sum = 0;
        for (const RewardItem& item : EventPrizeList::Best(*event))
            if (item.m_ItemCategory == eItemCategory::CURRENCY && item.m_subType1 == 0) sum += item.m_quantity;
        return sum;
    };
    auto saysUpTo = [&] { return ui.Find("PanelMenuEventsObject")->Object().FindChild("labelUpTo")->IsActive(); };
    EXPECT_EQ(gold(), 18) << "the prize of the hardest map";
    EXPECT_TRUE(saysUpTo());
    ASSERT_NO_FATAL_FAILURE(OpenSetOf(event));
    EXPECT_EQ(gold(), 4) << "the prize of the easiest map";
    ScreenBackEvents::OnAllianceBackEvent();
    ASSERT_TRUE(ShownWithin("PanelMenuEventsObject", 5));
    EXPECT_FALSE(saysUpTo());
}

TEST_F(AllianceEvents, EachMapOfASetIsHarderAndGivesMoreThanTheOneBefore) {
    Enter();
    Ptr<EventData> event = Running(true);
    const EpisodeData& maps = *event->m_episodeData;
    auto pays = [&](int map) {
        int sum = 0;
        for (const RewardItem& item : maps.GetNode(map, 0)->m_nodeFightList[0]->m_reward.m_ItemList)
            if (item.m_ItemCategory == eItemCategory::CURRENCY) sum += item.m_quantity;
        return sum;
    };
    auto costs = [](int map) { return AllianceEventProgressionData::GetGroupCost(1, map).at(0).Amount; };
    const int hardest = maps.GetValidDifficultyCount() - 1;
    for (int map = 1; map <= hardest; ++map) {
        std::string name = maps.GetDifficulty(map).Name(map);
        EXPECT_NE(name, maps.GetDifficulty(map - 1).Name(map - 1));
        EXPECT_GT(maps.GetIdealRating(map, 1), maps.GetIdealRating(map - 1, 1)) << name;
        EXPECT_GT(pays(map), pays(map - 1)) << name;
        EXPECT_GT(costs(map), costs(map - 1)) << name;
    }
    EXPECT_GT(maps.GetIdealRating(hardest, 1), 3 * 4000) << "suits players with several months of progress";
}

TEST_F(AllianceEvents, TheAlliancesNewsTellsOnceWhenASetEnded) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenSetOf(event));
    const std::int64_t end = AllianceEventProgressionData::Of(event)->ActiveEventSet()->m_EndTimeStamp;
    std::vector<std::int64_t> told;
    for (int hours : {1, 7, 2}) {  // hours until the next request to the service; nobody is playing when the set ends
        now += hours * 3600;
        ASSERT_TRUE(Asked(GetClanSavedData::Own()));
        auto news = Asked(GetClanActivities{QV_SignedIn::ClanId(), now - 86400, 0, 100});
        ASSERT_TRUE(news);
        told.clear();
        for (auto& activity : *news) {
            if (activity->activityType != ActivityType::CLAN_EVENT_END) continue;
            told.push_back(activity->creationTimeStamp);
            EXPECT_EQ(activity->message, "The Siege: set 1 is over") << "without a prize, since nobody has fought";
        }
    }
    EXPECT_EQ(told, std::vector{end});
}

// The service posts the news of a set's end in the name of the alliance's owner. He must be notified all the same.
TEST_F(AllianceEvents, TheOwnerIsNotifiedOfASetsEndOnOtherScreens) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenSetOf(event));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    now = AllianceEventProgressionData::Of(event)->ActiveEventSet()->m_EndTimeStamp + 60;
    auto* banner = PanelNotification::Instance->Object().FindChild("labelMessageDefault")->Get<UILabel>();
    EXPECT_TRUE(RunUntil([&] { return banner->Text() == "The Siege: set 1 is over"; }, 90));
}

TEST_F(AllianceEvents, APromotedMemberCanOpenASetAtOnce) {
    Enter();
    QV_SignedIn::Player()->clanRole = ClanRole::member;
    auto saysLook = [this] {
        auto cards = ui.Find("PanelMenuAllianceEvents")->Object().GetAllInChildren<UILabel>();
        return std::ranges::any_of(cards, [](auto* label) { return label->Text() == Localize("k_BG_LOOK"); });
    };
    EXPECT_TRUE(RunUntil(saysLook, 3));
    QV_SignedIn::Player()->clanRole = ClanRole::co_leader;
    EXPECT_TRUE(RunUntil([&] { return !saysLook(); }, 3)) << "the event's card has changed, too";
    QV_SignedIn::Player()->clanRole = ClanRole::member;
    PanelMenuEventsEvents::OnSelectEventEvent(Running(true));
    engine::RunFrames(90);
    EXPECT_FALSE(ui.CanPress("PanelMenuBattleGroupSelect", "OnButton_1"));
    QV_SignedIn::Player()->clanRole = ClanRole::co_leader;
    engine::RunFrames(90);
    EXPECT_TRUE(ui.CanPress("PanelMenuBattleGroupSelect", "OnButton_1"));
}

TEST_F(AllianceEvents, NoSetIsOfferedWhenTheEventHasTooLittleTimeLeft) {
    Enter();
    Ptr<EventData> event = Running(true);
    PanelMenuEventsEvents::OnSelectEventEvent(event);
    auto mayOpen = [this] { return ui.CanPress("PanelMenuBattleGroupSelect", "OnButton_1"); };
    ASSERT_TRUE(RunUntil(mayOpen, 10));
    now = event->league->endTimeStamp - 20 * 60;
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    EXPECT_TRUE(RunUntil([&] { return !mayOpen(); }, 10));
    for (ClanRole role : {ClanRole::owner, ClanRole::member}) {
        QV_SignedIn::Player()->clanRole = role;
        engine::RunFrames(90);
        EXPECT_EQ(ui.Text("PanelMenuBattleGroupSelect", "labelEventSetNotStarted"), Localize("k_BG_HAD_LAST_SET"));
    }
}

TEST_F(AllianceEvents, TheListOfPrizesTellsWhetherThePlayerTakesPart) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenMapOf(event));
    auto isSaid = [&](const char* text) {
        EventPrizes prizes = SetRewards::List(event);
        return !prizes.empty() && prizes[0].note == Localize(text);
    };
    LetMemberTake(event, 0);
    EXPECT_TRUE(RunUntil([&] { return isSaid("k_UI_EVENT_TAKE_PART"); }, 10)) << "the player has only joined";
    const auto& sets = *AllianceEventProgressionData::Of(event);
    for (int node = 1; sets.GetNodeData(node); ++node) LetMemberTake(event, node);
    EXPECT_TRUE(RunUntil([&] { return isSaid("k_BG_PAYS_OTHERS"); }, 20)) << "no opponent is left";
}

TEST_F(AllianceEvents, TheFirstFightOfASetCostsTheEnergyShownOnItsCard) {
    Enter();
    PanelMenuEventsEvents::OnSelectEventEvent(Running(true));
    ASSERT_NO_FATAL_FAILURE(OpenSet());
    ASSERT_TRUE(ShownWithin("PanelMenuBattleGroupSelectObject", 10));
    const int price = engine::ParseInt(ui.Text("PanelMenuBattleGroupSelectObject", "labelEnergyRequired"), 0);
    ASSERT_GT(price, 0);
    const int before = Energy();
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    EXPECT_EQ(Energy(), before) << "looking at the map is free";
    for (const char* tries : {"first", "second"}) {
        ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
        EXPECT_EQ(Energy(), before - price) << tries;
        UIManager::Instance->OnInput_Back();
        ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    }
}

TEST_F(AllianceEvents, ThePriceOfASetsMapIsPaidOnce) {
    Enter();
    Ptr<EventData> event = Running(true);
    event->modeData->costType = eCurrency::Cash;
    event->m_episodeData->GetDifficulty(0).m_entyCost_Override = 50;
    const std::int64_t cash = PlayerData::Instance->m_wallet->Cash();
    PanelMenuEventsEvents::OnSelectEventEvent(event);
    ASSERT_NO_FATAL_FAILURE(OpenSet());
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    EXPECT_EQ(PlayerData::Instance->m_wallet->Cash(), cash - 50);
    ScreenBackEvents::OnAllianceBackEvent();
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Select"));
    EXPECT_TRUE(ComesIn("PanelMenuNodeSelect")) << "coming back is free";
}

TEST_F(AllianceEvents, OnSmallMapsNoPathCrossesAName) {
    Enter();
    const EpisodeData& sets = *Running(true)->m_episodeData;
    auto& map = engine::Layout::Make<PanelMenuBattleGroupMapObject>(UIManager::Instance->Object());
    int names = 0;
    for (int i = 0; i < sets.GetValidDifficultyCount(); ++i) {
        BattleGroupData group;
        group.m_mapIndex = i;
        group.nodes.resize(sets.GetDifficulty(i).Nodes.size());
        for (auto& place : group.nodes) place.capturedBy = "Dust Devil 3";
        map.ShowMap(sets, group);
        engine::RunFrames(2);
        for (SceneObject* place : map.Object().FindChild("objPlaces")->Children()) {
            const auto& name = *place->FindChild("labelUserName")->Get<UILabel>();
            const glm::vec2 half = glm::vec2(name.PrintedSize().x, 0.7f * name.FittedLetterSize()) / 2.0f;
            ++names;
            for (SceneObject* way : map.Object().FindChild("objLines")->Children()) {
                const auto& line = *way->FindChild("spriteLineComplete")->Get<UIWidget>();
                const engine::UIRect drawn = line.LocalRect();
                for (float x = drawn.left; x <= drawn.right; x += 5) {
                    const glm::vec2 at(name.transform().ToLocal(line.transform().ToWorld({x, 0, 0})));
                    ASSERT_FALSE(std::abs(at.x) < half.x && std::abs(at.y) < half.y) << i << ", " << place->name;
                }
            }
        }
    }
    EXPECT_GT(names, 20);
}

TEST_F(AllianceEvents, ALeaderOpensASetAndFightsInIt) {
    Enter();
    Ptr<EventData> event = Running(true), other = Running(false);
    ASSERT_TRUE(event && other);
    EXPECT_EQ(AllianceBadges::Events(), 2) << "both events are new";
    AccountLevel::Open(eGameMode::ALLIANCE_EVENT);
    int level = std::exchange(PlayerData::Instance->m_XpLevels->m_CurrentXpLevel, 1);
    EXPECT_EQ(AllianceBadges::Events(), 2) << "an entered event stays open, even if it needs a higher level now";
    PlayerData::Instance->m_XpLevels->m_CurrentXpLevel = level;
    AllianceSeason::BeginEvent(*other);
    AllianceSeason::FinishMap(0);
    {
        auto league = Make<QV_League>();
        league->id = "later";
        EventData later(league);
        other->IsPaidOnce = true;
        AllianceSeason::BeginEvent(later);
        EXPECT_EQ(AllianceSeason::PlayerCompletions(), 0) << "a new event starts at zero";
        AllianceSeason::FinishMap(0);
        AllianceSeason::BeginEvent(*other);
        EXPECT_EQ(AllianceSeason::PlayerCompletions(), 1) << "looking at another event changes nothing";
        other->IsPaidOnce = false;
    }
    PanelMenuEventsEvents::OnSelectEventEvent(event);
    EXPECT_TRUE(IsTold("Alliance_Event_Enter")) << "the analytics report the entry before there is a set";
    EXPECT_EQ(AllianceSeason::PlayerCompletions(), 1) << "maps completed in the other event still count";
    EXPECT_EQ(AllianceBadges::Events(), 2) << "the other event, and a set that the player can open";
    ASSERT_NO_FATAL_FAILURE(OpenSet());
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelect", "OnButton_History"));
    EXPECT_EQ(AllianceBadges::Events(), 2) << "a group has a place for the player";
    AllianceEventProgressionData::OnEventSetsChanged(*event);
    EXPECT_FALSE(ui.Find("PanelMenuBattleGroupSelectObject")) << "the history stays open when others change something";
    ScreenBackEvents::OnAllianceBackEvent();
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Rewards"));
    EXPECT_EQ(ui.Text("PanelPopupRewards", "labelBeltRewards"), Localize("k_BG_REWARD_CONQUERED"));
    ASSERT_TRUE(Press("PanelPopupRewards", "OnButton_Close"));
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    const auto& sets = *AllianceEventProgressionData::Of(event);
    ASSERT_TRUE(sets.CurrentBattleGroup());
    engine::RunFrames(60);
    std::string place = EventSets::NodeKey(event->LeagueID(), sets.ActiveEventSet()->id, 0, 0);
    std::string fighter = EventSets::StatsKey(event->LeagueID(), sets.ActiveEventSet()->id, 0, "mara");
    QV_AsyncClanData::Instance->Change(
        {.lock = place, .change = [place, fighter](const QV_Clan&, TextMap& data) {
             data[place] = R"({"userContribution": {"mara": 12, "pixel": 30}, "capturedBy": "mara"})";
             data[fighter] = engine::PrintJson(UserStats{42, 1, {{{eCharacterNames::Tavro, eRarity::STAR_1}, 0.5f}}});
         }});
    ASSERT_TRUE(RunUntil([&] { return sets.GetNodeData(0)->TotalScore() == 42; }, 10));
    QV_SignedIn::Clan()->AddMember(QV_User::Create("mara", QV_Login_Type::UserName), ClanRole::member);
    std::string deserted = EventSets::NodeKey(event->LeagueID(), sets.ActiveEventSet()->id, 0, 1);
    QV_AsyncClanData::Instance->Change({.lock = deserted, .change = [deserted](const QV_Clan&, TextMap& data) {
                                            data[deserted] = R"({"activeUserName": "mara", "activeUserEndTime": 4e9})";
                                        }});
    ASSERT_TRUE(RunUntil([&] { return sets.GetNodeData(1)->IsFought(); }, 10));
    EXPECT_TRUE(RunUntil([&] { return !sets.GetNodeData(1)->IsFought(); }, 20))
        << "her program has ended during the fight";
    engine::RunFrames(90);
    ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelPopupNodePlayerObject", 5));
    EXPECT_EQ(ui.Text("PanelPopupNodePlayerObject", "labelDamage"), "30")
        << "the player with the most damage comes first";
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(60);
    EXPECT_EQ(ui.Text("PanelMenuAllianceEvents", "labelCompletions"), "2/10") << "the number of fighters includes her";
    ASSERT_TRUE(Press("PanelMenuAllianceEvents", "OnButton_Completions"));
    ASSERT_TRUE(ShownWithin("PanelMenuBattlegroupStatObject", 5)) << "the player is in the list of fighters";
    auto* health = ui.Find("PanelPopupBattlegroupUserStats")->Object().GetInChildren<engine::UIProgressBar>();
    ASSERT_TRUE(health) << "the health of her robot";
    EXPECT_EQ(health->Value(), 0.5f);
    ASSERT_TRUE(ShownWithin("PanelMenuBattleGroupPlaceObject", 5)) << "the small map is shown";
    auto parts = [&](const char* name) { return ui.Find("PanelMenuBattleGroupMapObject")->Object().FindChild(name); };
    std::vector<glm::vec3> places;
    for (auto* stands : parts("objPlaces")->Children()) places.push_back(stands->transform.LocalPosition());
    EXPECT_GE(parts("objLines")->ChildCount(), places.size() - 1);
    for (auto* way : parts("objLines")->Children())
        EXPECT_TRUE(std::ranges::count(places, way->transform.LocalPosition())) << "the path leads to a place";
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(60);
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelMenuBattleGroupSelectObject", 5)) << "the list of groups is open again";
    EXPECT_EQ(UIEvent(*event).percentTxt, FormatText("{0}%", int(sets.ActiveEventSet()->Explored())))
        << "the same number as on all screens";
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    engine::RunFrames(90);
    ASSERT_TRUE(Press("01_Node", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10));
    engine::RunFrames(90);
    EXPECT_FALSE(ui.Find("PanelMenuNodeSelect"));
    QV_AsyncClanData::Instance->Change({.lock = deserted, .change = [deserted](const QV_Clan&, TextMap& data) {
                                            data[deserted] = R"({"activeUserName": "mara", "activeUserEndTime": 4e9})";
                                        }});
    ASSERT_TRUE(RunUntil([&] { return sets.OtherAt(1) == "mara"; }, 10));
    GameClock::SetTest(GameClock::Seconds() + 90);
    EXPECT_TRUE(ShownWithin("PanelMenuNodeSelect", 10)) << "the player loses the place, because others wait for it";
    GameClock::SetTest(0);
    engine::RunFrames(90);
    EXPECT_EQ(ui.Text("PanelNotificationTextObject", "labelText"), Localize("k_BG_PLACE_LOST", "mara"));
    std::string own = EventSets::StatsKey(event->LeagueID(), sets.ActiveEventSet()->id, 0, QV_SignedIn::userName);
    QV_AsyncClanData::Instance->Change(
        {.lock = own, .change = [own](const QV_Clan&, TextMap& data) { data[own] = engine::PrintJson(UserStats{1}); }});
    ASSERT_TRUE(RunUntil([&] { return sets.OwnStats()->Points > 0; }, 10));
    const std::string paid = Localize("k_BG_CAPTURED_INFO", "");
    EXPECT_TRUE(SetRewards::List(event).at(0).note.starts_with(paid)) << "the captured place counts";
    now = sets.ActiveEventSet()->m_EndTimeStamp + 1;
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5)) << "the set is over";
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(ShownWithin("PanelMenuSocial", 5)) << "the inbox has the prize";
}

TEST_F(AllianceEvents, EnergyIsReturnedIfTheSetEndsBeforeTheFightBegins) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenMapOf(event));
    const auto& sets = *AllianceEventProgressionData::Of(event);
    const std::int64_t end = sets.ActiveEventSet()->m_EndTimeStamp;
    now = end - 20;  // 20 seconds before the set ends; by now the player's energy is full again
    LetMemberTake(event, 0);
    ASSERT_TRUE(RunUntil([&] { return sets.GetNodeData(0)->IsCaptured(); }, 10));
    engine::RunFrames(120);
    auto energy = [] {
        return PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::ALLIANCE_EVENT)
            ->EnergyLevel();
    };
    const int before = energy();
    ASSERT_TRUE(Press("01_Node", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    EXPECT_EQ(energy(), before - 1);
    const auto holdsLock = [] { return Settings::Has("Gameplay::" + QV_SignedIn::userName); };
    // Takes the lock that keeps the player's other devices from fighting, as the game does after a press on "Fight".
    IngameAccess::Instance().GetAccess([](bool) {});
    ASSERT_TRUE(RunUntil(holdsLock, 10));
    now = end + 1;
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    if (ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight")) ui.Press("PanelMenuSquadSelect", "OnButton_Fight");
    EXPECT_TRUE(ShownWithin("PanelMenuBattleGroupSelect", 10));
    EXPECT_EQ(UIManager::State(), UIManager::UIState::MENU) << "the fight doesn't begin, since it would not count";
    engine::RunFrames(60);
    EXPECT_EQ(energy(), before);
    EXPECT_TRUE(RunUntil([&] { return !holdsLock(); }, 10)) << "another device of the player can fight";
    ScreenBackEvents::OnAllianceBackEvent();
    ASSERT_TRUE(RunUntil([this] { return !ui.Find("PanelMenuBattleGroupSelect"); }, 10));
    for (auto* label : engine::FindAll<UILabel>())
        EXPECT_NE(label->Text(), Localize("k_UI_EVENT_CONTINUE")) << "the set is over";
}

TEST_F(AllianceEvents, PointsForTheLastOpponentAreShownWithoutTabs) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenMapOf(event));
    const auto& sets = *AllianceEventProgressionData::Of(event);
    int last = 0;
    while (sets.GetNodeData(last + 1)) LetMemberTake(event, last++);
    ASSERT_TRUE(RunUntil([&] { return sets.GetNodeData(last - 1)->IsCaptured(); }, 20));
    ASSERT_TRUE(EnterFight(fmt::format("{:02}_Node", last)));
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(event));
    EXPECT_FALSE(ui.CanPress("PanelMenuSubNavigation", "Tab_3"));
}

TEST_F(AllianceEvents, PointsAfterTheEndOfTheEventAreShownWithoutTabs) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(FightInSetOf(event));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    now = std::int64_t(event->league->endTimeStamp) + 60;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(RunUntil([&] { return event->Status() != QV_LeagueStatus::Started; }, 30));
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(event));
    EXPECT_FALSE(ui.CanPress("PanelMenuSubNavigation", "Tab_3"));
    EXPECT_FALSE(PopupManager::Instance->PopupActive()) << "the end of the event is reported afterwards";
    ASSERT_TRUE(Press("PanelMenuAllianceProgress", "OnButton_Close"));
    EXPECT_TRUE(RunUntil([this] { return ui.CanPress("PanelPopupOk", "OnButton_Center"); }, 10));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(RunUntil([this] { return ui.CanPress("PanelMenuSubNavigation", "Tab_1"); }, 10));
}

TEST_F(AllianceEvents, NodesCapturedWhileThePlayerReadsTheResultsAppearOnTheMap) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(FightInSetOf(event));
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(event));
    constexpr int further = 3;  // a node beyond those that the player's own fight opens
    LetMemberTake(event, further);
    const auto& sets = *AllianceEventProgressionData::Of(event);
    ASSERT_TRUE(RunUntil([&] { return sets.GetNodeData(further)->IsCaptured(); }, 10));
    ASSERT_TRUE(Press("PanelMenuAllianceProgress", "OnButton_Close"));
    auto place = [](int node) { return PanelMenuNodeSelect::Instance()->GetNodeObject(node); };
    auto isTaken = [&](int node) { return place(node)->Status() == eStatus::COMPLETED; };
    auto isWalked = [&] { return place(further)->Object().FindChild("spriteLineComplete")->IsActive(); };
    EXPECT_TRUE(RunUntil([&] { return isTaken(further); }, 10));
    const int before = place(further)->Data()->m_parentID.at(0);
    EXPECT_FALSE(isWalked()) << "the place before it isn't captured yet";
    LetMemberTake(event, before);
    EXPECT_TRUE(RunUntil([&] { return isTaken(before) && isWalked(); }, 10));
    EXPECT_TRUE(isTaken(0)) << "beaten opponents stay visible";

    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::ALLIANCE_EVENT);
    const auto fighters = team.GetCharacters();
    team.m_id = Team::PlayersChoice;
    ASSERT_TRUE(ui.Find("PanelMenuNodeSelectTeamObject"));
    ASSERT_TRUE(RunUntil(
        [this] { return PopupManager::Instance->AttemptClosePopup(), ui.CanPress("PanelMenuNavigation", "Nav_0"); },
        10));
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(60);
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ComesIn("PanelMenuAllianceSeasonObject"));
    PanelMenuEventsEvents::OnSelectEventEvent(event);
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelectObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    EXPECT_TRUE(ui.Find("PanelMenuNodeSelectTeamObject")) << "the map shows the player's robots and their health";
    EXPECT_EQ(team.GetCharacters(), fighters);
    EXPECT_EQ(team.m_id, Team::PlayersChoice);
}

TEST_F(AllianceEvents, AMemberWhoHasFoughtIsToldOnceThatTheMapIsCaptured) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(FightInSetOf(event));
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(event));
    ASSERT_TRUE(Press("PanelMenuAllianceProgress", "OnButton_Close"));
    const auto& sets = *AllianceEventProgressionData::Of(event);
    auto robot = PlayerData::Instance->m_teamSystem->m_allianceEventTeam.GetCharacterListForTeam().at(0);
    robot->SetCurrentHealth(0);
    engine::RunFrames(600);  // until the player's own prizes have been shown
    RewardAnalyser::CacheRewards(eGameMode::MAX, "Something else", "", {{eItemCategory::CURRENCY, 0, -1, 5}});
    for (int node = 1; sets.GetNodeData(node); ++node) {
        LetMemberTake(event, node);
        ASSERT_TRUE(RunUntil([&] { return sets.GetNodeData(node)->IsCaptured(); }, 10));
    }
    auto isTold = [this] { return ui.Text("PanelPopupItemReward", "labelTitle") == Localize("k_AE_MAP_CAPTURED"); };
    ASSERT_TRUE(RunUntil([&] { return ui.Find("PanelPopupItemReward") && !isTold(); }, 10))
        << "other prizes come first";
    engine::RunFrames(60);  // until the whole popup is visible
    ASSERT_TRUE(PopupManager::Instance->AttemptClosePopup());
    ASSERT_TRUE(RunUntil([&] { return ui.Find("PanelPopupItemReward") && isTold(); }, 10));
    engine::RunFrames(60);
    ASSERT_TRUE(PopupManager::Instance->AttemptClosePopup());
    engine::RunFrames(60);
    EXPECT_FALSE(sets.TellOfCapture());
    int finished = 0;
    for (auto& quest : QuestSystemManager::Instance->GetAllValidQuests())
        for (const TaskBase& goal : quest->m_ThisEventQuest->m_QuestTasks)
            if (goal.TaskDescription() == "Finish a map") finished += goal.Completions();
    EXPECT_EQ(finished, 1) << "the map counts as completed for this player, too";
    EXPECT_FALSE(robot->IsHurt()) << "robots are repaired when the map is completed";
    robot->SetCurrentHealth(0);
    now = sets.ActiveEventSet()->m_EndTimeStamp + 1;
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    EXPECT_TRUE(RunUntil([&] { return !robot->IsHurt(); }, 10)) << "robots are repaired when the set is over";
}

TEST_F(AllianceEvents, MembersReadThatAPlayerHasANewName) {
    Enter();
    const std::string before = QV_SignedIn::userName;
    ASSERT_TRUE(Asked(UpdateUserName("Sparky")));
    auto isTold = [&] { return std::ranges::count(News(), "You had the name " + before + " until now") == 1; };
    EXPECT_TRUE(RunUntil(isTold, 30));
}

TEST_F(AllianceEvents, AfterTheLastOpponentTheSetsPageNamesAnotherEventOfTheAlliance) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(OpenSetOf(event));
    const auto& sets = *AllianceEventProgressionData::Of(event);
    const int places = int(sets.ActiveEventSet()->m_BattleGroupList.at(0).nodes.size());
    ASSERT_GT(places, 0);
    for (int node = 0; node < places; ++node) LetMemberTake(event, node), engine::RunFrames(60);
    auto title = [this] { return ui.Text("PanelMenuBattleGroupSelect", "labelStateTitle"); };
    const std::string other = Running(false)->league->name;
    EXPECT_TRUE(RunUntil([&] { return title().find(other) != std::string::npos; }, 20)) << title();
}

TEST_F(AllianceEvents, TheBattleGroupSeesThatARobotWasRevived) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(FightInSetOf(event));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    const auto& sets = *AllianceEventProgressionData::Of(event);
    std::string key = EventSets::StatsKey(event->LeagueID(), sets.ActiveEventSet()->id, 0, QV_SignedIn::userName);
    auto fallen = [&] {  // index of a beaten robot in the list that all members read, or -1
        auto robots = engine::FromJson<UserStats>(QV_SignedIn::Clan()->savedData[key]).Or({}).CharacterList;
        auto at = std::ranges::find(robots, 0, &MemberRobot::health);
        return at == robots.end() ? -1 : int(at - robots.begin());
    };
    ASSERT_TRUE(RunUntil([&] { return fallen() >= 0; }, 10));
    PlayerData::Instance->m_PlayerInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::REVIVE_KIT});
    auto isFree = [this] {
        PopupManager::Instance->AttemptClosePopup();  // closes an offer that may lie over the page
        return ui.CanPress("PanelMenuNodeSelectTeamObject", "OnButton_Select");
    };
    engine::RunFrames(120);
    ASSERT_TRUE(RunUntil(isFree, 10));
    PanelMenuNodeSelectEvents::OnSelectTeamEvent(fallen());
    ASSERT_TRUE(Press("PanelPopupTeamInfo", "OnButton_Left"));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    EXPECT_TRUE(RunUntil([&] { return fallen() < 0; }, 5));
}

TEST_F(AllianceEvents, AfterADefeatThePlayerIsToldThatAMemberHasBeatenTheSameOpponent) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(FightInSetOf(event));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 120));
    auto says = [&](const char* key) { return ui.Text("PanelGameResults", "labelDefeat") == Localize(key); };
    EXPECT_TRUE(says("k_RESULT_DEFEAT_ALLIANCE"));
    int map = AllianceEventProgressionData::Of(event)->CurrentBattleGroup()->m_mapIndex;
    const std::string opponent =
        event->m_episodeData->GetNode(map, 0)->GetOpponent(0, 0)->m_characterDetails->GetNameDisplay();
    auto isTold = [&] { return std::ranges::count(News(), "You lost to " + opponent + " in The Siege") == 1; };
    EXPECT_TRUE(RunUntil(isTold, 10)) << opponent;
    EXPECT_EQ(std::ranges::count_if(News(), [&](auto& text) { return text.find(opponent) != text.npos; }), 1)
        << "there is no second message about him";
    EXPECT_EQ(std::ranges::count(News(), "You joined Battlegroup 1 of The Siege"), 1)
        << "so that others know who is in which group";
    LetMemberTake(event, 0);
    EXPECT_TRUE(RunUntil([&] { return says("k_RESULT_DEFEAT_TAKEN"); }, 10));
    EXPECT_EQ(ui.Text("PanelGameResults", "labelDefeatTitle"), Localize("k_RESULT_TOGETHER"));
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    EXPECT_TRUE(RunUntil([&] { return says("k_RESULT_DEFEAT_OUT"); }, 10)) << "the player is no longer a member";
}

TEST_F(AllianceEvents, ADefeatAfterTheEndOfASetBringsNoAdvice) {
    Enter();
    Ptr<EventData> event = Running(true);
    ASSERT_NO_FATAL_FAILURE(FightInSetOf(event));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    now = AllianceEventProgressionData::Of(event)->ActiveEventSet()->m_EndTimeStamp + 1;
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->SetCurrentHealth(1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelGameResults", "OnButton_Continue"); }, 120));
    EXPECT_EQ(ui.Text("PanelGameResults", "labelDefeat"), Localize("k_RESULT_DEFEAT_OVER"));
    // From here on, the game could offer the player repair kits.
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::STORY_3);
    ASSERT_TRUE(Press("PanelGameResults", "OnButton_Continue"));
    auto isTold = [this] {
        // Closes the popup about modes that the player's level opens.
        if (ui.Find("PanelPopupModeUnlocked")) PopupManager::Instance->AttemptClosePopup();
        return ui.CanPress("PanelPopupOk", "OnButton_Center");
    };
    ASSERT_TRUE(RunUntil(isTold, 60));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), "The Siege: set 1 is over");
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_FALSE(ShownWithin("PanelPopupUpgradeOffer", 5));
}

TEST_F(AllianceEvents, TheNewsReportsEachStageOfAnEventOnce) {
    Enter();
    auto told = [] {
        std::vector<std::string> texts;
        for (auto& news : QV_AsyncMultiplayer::Instance->Clan()->activities->Activities())
            if (news->activityType == ActivityType::CLAN_CUSTOM_MSG) texts.push_back(AllianceTexts::Activity(*news));
        return texts;
    };
    auto pass = [this](int minutes) {
        for (; minutes > 0; --minutes) now += 60, engine::RunFrames(60 * 60);
    };
    pass(2);
    EXPECT_EQ(told().size(), 0u) << "these events began before the alliance was founded";
    now += 24 * 3600, pass(2);
    EXPECT_EQ(told().size(), 3u) << "one event has begun, and two end soon";
    EXPECT_TRUE(std::ranges::count(told(), "The last quarter of The Siege has begun"));
    for (auto& news : QV_AsyncMultiplayer::Instance->Clan()->activities->Activities()) {
        if (news->activityType != ActivityType::CLAN_CUSTOM_MSG) continue;
        EXPECT_LT(AllianceTexts::When(*news), now - 600)
            << "with the time when it happened, although the player has only just returned";
    }
    pass(2);
    EXPECT_EQ(told().size(), 3u);
    PanelMenuEventsEvents::OnSelectEventEvent(Running(false)), pass(2);
    EXPECT_EQ(told().size(), 3u) << "looking at an event is no news";
    ASSERT_TRUE(Press("PanelMenuDifficultyObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    pass(2);
    EXPECT_EQ(told().size(), 4u) << "joining an event is news";
}

TEST_F(AllianceEvents, ThePrizeOfASeasonIsInTheInboxAfterItsEnd) {
    Enter();
    Ptr<EventData> event = Running(false);
    ASSERT_NO_FATAL_FAILURE(FightIn(event));
    ASSERT_NO_FATAL_FAILURE(ComeBackAsWinner(event));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    engine::RunFrames(120);
    const std::string season = AllianceSeason::Active()->league->name;
    now = AllianceSeason::Active()->league->endTimeStamp + 48 * 3600;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    UIManager::Instance->ShowSocial(eSocialState::INBOX);
    ASSERT_TRUE(ComesIn("PanelMenuSocial"));
    auto hasPrize = [&] {
        return std::ranges::any_of(InboxMessage::All(), [&](auto& message) {
            return message.CanClaim() && message.m_RefRewardMsg->RewardName() == season;
        });
    };
    EXPECT_TRUE(RunUntil(hasPrize, 8));
}

TEST_F(AllianceEvents, AMemberWhoIsRemovedAfterASeasonStillGetsItsPrize) {
    Enter();
    const UserId own = QV_SignedIn::Me();
    const std::string clan = QV_SignedIn::ClanId();
    ASSERT_TRUE(LetZoeLead());
    AllianceSeason::AddFight(Running(false), false);
    ASSERT_TRUE(RunUntil([] { return ScoreOf("member") > 0 && ScoreOf("alliance") > 0; }, 20));
    const Ptr<QV_League> season = AllianceSeason::Active()->league;
    ASSERT_TRUE(Send());
    now = season->endTimeStamp + 3600;
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{{{clan, {"username", "Zoe"}}, {own}}}}));
    ASSERT_TRUE(StartAgain());
    auto hasPrize = [name = season->name] {
        return std::ranges::any_of(InboxMessage::All(), [&](auto& message) {
            return message.CanClaim() && message.m_RefRewardMsg->RewardName() == name;
        });
    };
    for (int seconds = 0; seconds < 60 && !hasPrize(); ++seconds) now += 1, engine::RunFrames(60);
    EXPECT_TRUE(hasPrize());
}

TEST_F(AllianceEvents, BetweenSeasonsTheRankIsThatOfThePlayersCurrentAlliance) {
    ASSERT_TRUE(OpenEvents());
    const auto found = Asked(SearchClans::Where({{"membership", "open"}}));
    ASSERT_TRUE(found && found->clans.size() > 1);
    List<QV_Clan> open = found->clans;
    // The smallest alliances first, because others may be full before the player joins.
    std::ranges::sort(open, {}, [](auto& clan) { return clan->memberCount; });
    auto joins = [&](const QV_Clan& clan) {
        return Asked(JoinClan::Own(clan)) && RunUntil([&] { return QV_SignedIn::ClanId() == clan.id; }, 20);
    };
    ASSERT_TRUE(joins(*open[0]));
    const Ptr<EventData> season = AllianceSeason::Active();
    now = season->league->endTimeStamp + 3600;
    ASSERT_TRUE(StartAgain() &&
                RunUntil([] { return AllianceManager::IsInAlliance() && AllianceSeason::Previous(); }, 60));
    ASSERT_FALSE(AllianceSeason::Active());
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}) && joins(*open[1]));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 20));
    const auto board = Asked(GetBoard::Own(AllianceSeason::Shown()->GetLeaderboardWith_lb_tag("alliance")->id, 50));
    ASSERT_TRUE(board);
    const List<QV_GameScore>& rows = (*board)->global;
    auto row = std::ranges::find(rows, open[1]->id, [](auto& one) { return one->clanId; });
    ASSERT_TRUE(row != rows.end());
    const std::string place = Localize("k_UI_EVENT_RANK", (*row)->rank);
    EXPECT_TRUE(RunUntil([&] { return ui.Text("PanelMenuAllianceHome", "labelSeasonRank") == place; }, 10))
        << ui.Text("PanelMenuAllianceHome", "labelSeasonRank") << " and not " << place;

    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}) && Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NS"}})));
    auto isSaid = [this] {
        return ui.Find("PanelMenuAllianceHome") &&
               ui.Text("PanelMenuAllianceHome", "labelSeasonLoyalty") == Localize("k_ALLIANCE_SEASON_NOT_ACTIVE_TEXT");
    };
    EXPECT_TRUE(RunUntil(isSaid, 20)) << "a new alliance has no rank yet";
}

TEST_F(AllianceEvents, BetweenSeasonsThePageShowsWhenTheNextOneBegins) {
    Enter();
    now = AllianceSeason::Active()->league->endTimeStamp + 3600;
    ASSERT_TRUE(StartAgain() &&
                RunUntil([] { return AllianceManager::IsInAlliance() && AllianceSeason::Previous(); }, 60));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 20));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_3"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceEvents", 20));
    const Ptr<EventData> next = Seasons::Next(eGameMode::ALLIANCE_SEASONS);
    ASSERT_TRUE(next);
    auto isTold = [&] {
        const std::string left = QVAsyncTimer::FormattedTime(next->league->startTimeStamp - now);
        return ui.Text("PanelMenuAllianceEvents", "labelNext") == Localize("k_ALLIANCE_SEASON_NEXT_IN", left);
    };
    EXPECT_TRUE(RunUntil(isTold, 10)) << ui.Text("PanelMenuAllianceEvents", "labelNext");

    const auto events = EventManager::Instance->GetEvents(eGameMode::ALLIANCE_EVENT, QV_LeagueStatus::None);
    ASSERT_FALSE(events.empty());
    PanelMenuEventsEvents::OnSelectEventEvent(events[0]);  // as after a press on a notification about the event
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_NO_SEASON_EVT_DESC"));
}

TEST_F(AllianceEvents, ThePlayerIsWarnedThatLeavingCostsHimAPrize) {
    Enter();
    AllianceSeason::AddFight(Running(false), false);
    for (auto* ends : {&AllianceActions::Leave, &AllianceActions::Dissolve}) {
        ends();
        ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 5));
        EXPECT_TRUE(ui.Text("PanelPopupYesNo", "labelInfo")
                        .ends_with(Localize("k_ALLIANCE_LEAVE_PLACE", AllianceSeason::Active()->league->name)))
            << "the alliance is dissolved when its only member leaves";
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
        engine::RunFrames(60);
    }

    const std::string season = AllianceSeason::Active()->league->name;
    const auto open = Asked(SearchClans::Where({{"membership", "open"}}));
    ASSERT_TRUE(Asked(DeleteClan{ClanCall::Own()}) && Asked(JoinClan::Own(*open->clans.at(0))));
    ASSERT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));
    ASSERT_TRUE(Send());
    now = AllianceSeason::Active()->league->endTimeStamp + 3600;
    ASSERT_TRUE(StartAgain());
    auto isTold = [text = Localize("k_REWARD_MISS_LEFT", season)] {
        return std::ranges::any_of(InboxMessage::All(),
                                   [&](auto& message) { return message.m_RefRewardMsg->Description() == text; });
    };
    EXPECT_TRUE(RunUntil(isTold, 120));
}

TEST_F(AllianceSieges, APlayerWhoRejoinsTheAllianceInTimeGetsThePrize) {
    ASSERT_TRUE(ReadsBeforeHeLeaves(Localize("k_ALLIANCE_LEAVE_PLACE_BACK", siege->name, "20h 10m")));
    ASSERT_TRUE(ComesBackAfter(9));
    now = siege->endTimeStamp + 60;
    EXPECT_TRUE(Finds("Your alliance took place 25 in " + siege->name));
}

TEST_F(AllianceSieges, APlayerWhoCannotRejoinTheAllianceInTimeIsToldThatHeGetsNoPrize) {
    now = siege->endTimeStamp - 2 * 3600;
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    ASSERT_TRUE(ReadsBeforeHeLeaves(Localize("k_ALLIANCE_LEAVE_PLACE", siege->name)));
    ASSERT_TRUE(ComesBackAfter(8));
    EXPECT_TRUE(Finds(Localize("k_REWARD_MISS_LEFT", siege->name)));
}

TEST_F(AllianceEvents, AtTheEndOfASeasonOnlyMembersWhoHaveHelpedAreRewardedForMilestones) {
    Enter();
    const Ptr<EventData> season = AllianceSeason::Active();
    season->milestoneRewardsEventEnd = 1;
    auto letters = [&] {
        std::set<std::string> titles;  // each title names its milestone
        for (auto& message : InboxMessage::All())
            if (std::string title = message.m_RefRewardMsg->RewardName();
                title.starts_with(season->league->name + " -"))
                titles.insert(title);
        return titles.size();
    };
    auto end = [&] {
        season->league->SetStatus(QV_LeagueStatus::Started);
        season->progressRewardIndex = 1;  // the index of the last milestone that was reached, so two are reached
        season->league->SetStatus(QV_LeagueStatus::Completed);
    };
    now = season->league->endTimeStamp + 1;
    end();
    EXPECT_EQ(letters(), 0u) << "other members have reached them";
    season->league->SetStatus(QV_LeagueStatus::Started);
    AllianceSeason::AddFight(Running(false), false);
    EXPECT_EQ(letters(), 0u) << "the season isn't over yet";
    for (int time : {1, 2}) {
        end();
        EXPECT_EQ(letters(), 2u) << time;
    }
}

TEST_F(AllianceEvents, TheAlliancesRankIsRewardedEvenIfTheSeasonHasNoPrizesForPlayers) {
    Enter();
    AllianceSeason::AddFight(Running(false), false);
    const Ptr<EventData> season = AllianceSeason::Active();
    auto board = [&] { return season->GetLeaderboardWith_lb_tag("alliance"); };
    ASSERT_TRUE(RunUntil([&] { return board()->you && board()->you->score > 0; }, 20));
    const RwdData gold(
        *Json::Parse(R"({"cond": "top;>=;1", "rwd": {"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}})"));
    for (const char* ranked : {"", "alliance"}) {
        season->Role(EventBoard::Alliance).rewards = {Make<RwdData>(gold)};
        season->Role(EventBoard::Ranked) = {.lb_tag = ranked};
        season->Rewarded = false;
        QV_AsyncRewards::OnCanProcessLeagueRewards({Make<QV_LeagueRewardData>(season->league, board())});
        EXPECT_TRUE(season->HasPaid(EventBoard::Alliance)) << ranked;
    }
}

TEST_F(AllianceEvents, ThePrizeOfADuelArrivesInTheInboxByItself) {
    now += 3 * 86400 / 2;
    Enter();
    Ptr<EventData> duel = AllianceSeason::Duel();
    ASSERT_TRUE(duel);
    AllianceSeason::AddFight(Running(false), false);
    const Ptr<QV_GameScore>& own = duel->allianceRivalData->Own();
    ASSERT_TRUE(RunUntil([&] { return own && own->score > 0; }, 20));
    now = duel->league->endTimeStamp + 400;
    auto hasPrize = [&] {
        return std::ranges::any_of(InboxMessage::All(), [&](auto& message) {
            return message.CanClaim() && message.m_RefRewardMsg->RewardName() == duel->league->name;
        });
    };
    for (int seconds = 0; seconds < 60 && !hasPrize(); ++seconds) now += 1, engine::RunFrames(60);
    EXPECT_TRUE(hasPrize());
    EXPECT_TRUE(RunUntil([&] { return ui.Badge("PanelMenuPlayer", "badgeInbox") == 1; }, 6));
}

TEST_F(AllianceEvents, ADuelThatEndsWhileThePlayerWatchesIsReportedOnce) {
    now += 3 * 86400 / 2;
    Enter();
    Ptr<EventData> duel = AllianceSeason::Duel();
    ASSERT_TRUE(duel);
    ASSERT_TRUE(LetZoeLead());  // the game of the alliance's leader posts the news, which here must not be the player's
    AllianceSeason::AddFight(Running(false), false);
    now = duel->league->endTimeStamp - 5;
    PanelMenuEventsEvents::OnSelectEventEvent(duel);
    ASSERT_TRUE(ShownWithin("PanelPopupAllianceLeaderboard", 5));
    now += 7;
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10)) << "also in front of the ranking";
    EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelTitle"), "The Alliance Duel is over");
    const std::string result = ui.Text("PanelPopupYesNo", "labelInfo");
    EXPECT_NE(result.find(" against "), result.npos) << result;
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left") && Press("PanelPopupAllianceLeaderboard", "OnButton_Close"));
    bool isToldAgain = false;
    for (int i = 0; i < 40 * 60; ++i) {
        engine::RunFrames(1);
        isToldAgain |= ui.Find("PanelPopupYesNo") ||
                       (ui.Find("PanelNotification") && ui.Text("PanelNotification", "labelMessageDefault") == result);
    }
    EXPECT_FALSE(isToldAgain);
    EXPECT_TRUE(std::ranges::count(News(), result)) << "the news contains the result, too";
}

TEST_F(AllianceEvents, MembersWithLockedProfilesAreRedInASeasonsRanking) {
    Enter();
    AllianceSeason::AddFight(Running(false), false);
    PanelPopupAllianceLeaderboard::Open(AllianceSeason::Active());
    ASSERT_TRUE(Press("PanelPopupAllianceLeaderboard", "OnButton_Local"));
    auto isRed = [this] {
        QV_SignedIn::Clan()->GetMember(QV_SignedIn::userName)->bLocked = true;
        engine::UIView* row = ui.Find("PanelPopupAllianceLeaderboardObject");
        return row &&
               row->Object().FindChild("labelName")->Get<UILabel>()->GetColor() == engine::Theme::GetColor("red");
    };
    EXPECT_TRUE(RunUntil(isRed, 20));
}

TEST_F(AllianceEvents, AnEmptyRankingIsOnlyReportedAfterTheServicesAnswer) {
    Enter();
    const Ptr<EventData> season = AllianceSeason::Active();
    auto reads = [this](const std::string& text) {
        auto* empty = ui.Find("PanelPopupAllianceLeaderboard")->Object().FindChild("objEmpty");
        return empty->IsActive() && ui.Text("PanelPopupAllianceLeaderboard", "objEmpty") == text;
    };
    for (auto& board : season->league->leaderboardConfigs) board->gameScores = nullptr;
    SetOnlineForTests(false);
    PanelPopupAllianceLeaderboard::Open(season);
    EXPECT_TRUE(reads(""));
    EXPECT_TRUE(RunUntil([&] { return reads(Localize("k_ALLIANCE_AL_GLOBAL_ALLIANCE_LB_F")); }, 20));
    SetOnlineForTests(true);
    ASSERT_TRUE(Press("PanelPopupAllianceLeaderboard", "OnButton_Local"));
    EXPECT_TRUE(RunUntil([&] { return reads(Localize("k_ALLIANCE_AL_MEMBERS_LB_EMPTY")); }, 20));
}

TEST_F(AllianceEvents, EveryVictoryOfAMemberIsInTheNews) {
    Enter();
    const std::string league = Running(true)->LeagueID();
    for (const char* place : {"0", "1"})
        AllianceMessage{
            eAllianceActivityCustomMessageState::FIGHT_END, league, {league, "0", "0", place, "1", "2", "1"}}
            .Post();
    auto isVictory = [](auto& news) { return news.starts_with("You beat "); };
    EXPECT_TRUE(RunUntil([&] { return std::ranges::count_if(News(), isVictory) == 2; }, 10));
}

TEST_F(AllianceEvents, NewsOfATemporaryMultiplierDisappearsWhenItEnds) {
    Enter();
    auto isTold = [](const char* text) {
        return std::ranges::any_of(News(), [=](auto& news) { return news.find(text) != news.npos; });
    };
    now += 24 * 3600;
    ASSERT_TRUE(RunUntil([&] { return isTold("The last quarter of The Siege has begun"); }, 60));
    auto* banner = PanelNotification::Instance->Object().FindChild("labelMessageDefault")->Get<UILabel>();
    EXPECT_TRUE(RunUntil([&] { return banner->Text() == "The last quarter of The Siege has begun"; }, 20))
        << "even if the player's own game has posted it";
    AllianceMessage{eAllianceActivityCustomMessageState::MULTIPLIER_STARTED, "", {"60"}}.Post();
    ASSERT_TRUE(RunUntil([&] { return isTold("More points for 60 minutes!"); }, 60));
    now += 3600;
    EXPECT_TRUE(RunUntil([&] { return !isTold("More points"); }, 60));
    EXPECT_TRUE(isTold("The last quarter of The Siege has begun"));
    now += 48 * 3600;
    EXPECT_TRUE(RunUntil([&] { return !isTold("The last quarter of The Siege has begun"); }, 60));
}

TEST_F(AllianceEvents, ALeaderPlansWhatTheTreasuryCanPayAndKeepsThePlanAfterAFailure) {
    Enter();
    PanelMenuEventsEvents::OnSelectEventEvent(Running(true));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelect", "OnButton_2"));
    ASSERT_TRUE(ComesIn("PanelPopupOk")) << "the treasury is empty";
    EXPECT_NE(ui.Text("PanelPopupOk", "labelInfo").find("too little Cash"), std::string::npos);
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    const std::string clan = QV_SignedIn::ClanId();
    auto fill = [&] {
        return bool(Asked(CreditClanWallet{clan, {"username", QV_SignedIn::userName}, {{"currency_2", 500}}}));
    };
    ASSERT_TRUE(fill());
    auto holds = [&] {
        return ui.Text("PanelMenuBattleGroupSelect", "labelTreasury").find("500") != std::string::npos;
    };
    ASSERT_TRUE(RunUntil(holds, 3));

    ASSERT_TRUE(Press("PanelMenuBattleGroupSelect", "OnButton_2"));
    auto tooDear = [] {
        auto labels = engine::UIRoot::Get().Object().GetAllInChildren<UILabel>();
        return std::ranges::count_if(labels, [](UILabel* label) {
            return label->Object().IsActiveInScene() && label->Text().ends_with("too much");
        });
    };
    EXPECT_EQ(tooDear(), 0) << "the first group is free";
    ASSERT_TRUE(Press("PanelMenuMapSelectObject", "OnButton_Select"));
    EXPECT_EQ(tooDear(), 6) << "only the easiest maps can be paid for";
    ASSERT_TRUE(fill());
    EXPECT_TRUE(RunUntil([&] { return tooDear() < 6; }, 3)) << "a member has given money meanwhile";
    ASSERT_TRUE(Press("PanelMenuMapSelectObject", "OnButton_Select"));

    QV_AsyncClanData::Instance->Change(
        {.lock = "boost",
         .change = [](const QV_Clan&, TextMap& data) { data["PERFRWD::boost"] = "bought"; },
         .cost = {{"currency_2", 900}}});
    ASSERT_TRUE(RunUntil([] { return AllianceWallet::Balance(eCurrency::Cash) == 100; }, 10));
    ASSERT_TRUE(Press("PanelMenuBattleGroupSelect", "OnButton_Next"));
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5));
    EXPECT_NE(ui.Text("PanelPopupOk", "labelInfo").find("too little Cash"), std::string::npos);
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(60);
    EXPECT_TRUE(ui.CanPress("PanelMenuBattleGroupSelect", "OnButton_Next"));

    for (const char* tab : {"Nav_0", "Nav_5"}) {
        ASSERT_TRUE(Press("PanelMenuNavigation", tab));
        engine::RunFrames(120);
    }
    EXPECT_TRUE(ui.CanPress("PanelMenuBattleGroupSelect", "OnButton_Next"))
        << "the plan is kept while the leader looks at another screen";
    PanelMenuEventsEvents::OnSelectEventEvent(Running(true));
    engine::RunFrames(60);
    EXPECT_TRUE(ui.CanPress("PanelMenuBattleGroupSelect", "OnButton_1"))
        << "from the event's card, planning starts again";
}

}  // namespace
