// An event in which a group of players takes down one opponent after another, as one of the players sees it.
#include <set>

#include "OnService.h"
#include "config/Localization.h"
#include "engine/widgets/UIRoot.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagManager.h"
#include "hub/GameManager.h"
#include "online/Asked.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/records/CoopCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/OpponentData.h"
#include "progression/PlayedMap.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/EventRewards.h"
#include "screens/alliance/events/PanelPopupNodePlayers.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/MapFight.h"
#include "screens/nodemap/PanelMenuNodeSelectEvents.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuEventsEvents.h"

class Together : public OnService {
protected:
    static constexpr std::int64_t Day = 86400, Monday = 1'800'230'400;
    static EventData& Played() { return *MapPosition::Current().m_PvEEvent; }
    static const CooperativeTarget& Target(std::size_t i) { return Played().coopTargets->Targets().at(i); }
    static int Place() { return Played().m_PvEMode->m_currentNodeIndex; }

    bool OpenTogether(std::int64_t since = 900) {
        now = Monday + 2 * Day + since;
        if (!OpenEvents()) return false;
        // Otherwise the popup that introduces automatic fights would open before the fight.
        PlayerData::Instance->UnlockAutoFight();
        Ptr<EventData> chosen;
        for (auto& event : EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started))
            if (event->IsCoopBased()) chosen = event;
        if (!chosen) return false;
        engine::RunFrames(60);
        PanelMenuEventsEvents::OnSelectEventEvent(chosen);
        return ShownWithin("PanelMenuNodeSelect", 10);
    }
    // Tells the service at which fight of the event another player is, and how much damage he has done to an opponent.
    ServiceAnswer<CoopGroup> TellFor(const std::string& name, int fight = 0, const char* target = "", int damage = 0) {
        if (bool isNew = joined.insert(name).second; isNew && !Asked(CreateProfile{{"username", name}, {}}))
            ADD_FAILURE() << name;
        PlayTogether call{Played().LeagueID(), {"username", name}, fight};
        if (damage > 0) call.damage[target] = damage;
        return Asked(call);
    }
    std::set<std::string> joined;

    bool IsTold(const std::string& news) {
        return ui.Find("PanelNotification") && ui.Text("PanelNotification", "labelMessageDefault") == news;
    }
    std::string WhoIsGone(std::size_t i) const {
        return Localize("k_COOP_TARGET_GONE", Played().coopTargets->NameOf(Target(i)), Played().league->name);
    }

    // Presses a button until the panel `shows` appears, because presses have no effect while the map shows an
    // animation. Closes popups that are in the way.
    bool PressUntil(std::string_view panel, std::string_view button, std::string_view shows) {
        for (int attempt = 0; attempt < 15; ++attempt) {
            engine::RunFrames(60);
            PopupManager::Instance->AttemptClosePopup();
            if (ui.CanPress(panel, button) && ui.Press(panel, button) && ShownWithin(std::string(shows), 2))
                return true;
        }
        return ADD_FAILURE() << Walkthrough::Press(panel, button), false;
    }
    void FightAt(const char* node, bool wins) {
        SCOPED_TRACE(node);
        ASSERT_TRUE(PressUntil(node, "OnButton_Select", "PanelMenuSquadSelect"));
        ASSERT_TRUE(EnterFight());
        ASSERT_TRUE(RunUntil([] { return Fight::Current().IsGoingOn(); }, 60));
        auto& teams = Fight::Current().teams;
        AnimationController *player = teams.GetCurrentPlayer(), *opponent = teams.GetCurrentOpponent();
        opponent->m_HealthManager->m_CurrentHealth *= 0.9f;
        ZELTLevelManager::Instance()->OnRoundEnds(wins ? player : opponent, wins ? opponent : player, 0);
        ASSERT_TRUE(RunUntil([] { return UIManager::StateGame() == UIManager::GameState::RESULTS; }, 20));
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 60));
    }
};

TEST_F(Together, AHelperIsRewardedAndFollowsTheOtherPlayersOnTheMap) {
    ASSERT_TRUE(OpenTogether());
    ASSERT_TRUE(TellFor("ben") && TellFor("ann"));
    ASSERT_NO_FATAL_FAILURE(FightAt("00_Node", true));
    ASSERT_EQ(Place(), 1);
    EXPECT_EQ(ui.Text("PanelMenuNodeSelect", "labelStoryEpisode"), "Fight 2 of 10") << "as the card counts the fights";
    ASSERT_NO_FATAL_FAILURE(FightAt("01_Node", false));
    EXPECT_EQ(Place(), 1) << "the opponent still stands";
    EXPECT_GE(Target(0).yourScore, 1);
    EXPECT_FALSE(Target(0).IsAchieved());
    const EventPrize row = EventPrizeList::OfTargets(Played()).at(0);
    EXPECT_NEAR(std::stoi(row.note), 100 * row.progress, 1) << row.note;
    EXPECT_LT(row.progress, 1);

    std::int64_t cash = PlayerData::Instance->m_wallet->Cash();
    ASSERT_NO_FATAL_FAILURE(FightAt("01_Node", true));
    EXPECT_TRUE(RunUntil([] { return !Played().CurrentRewards->HasReward(Played().LeagueID() + ":target:1"); }, 10));
    EXPECT_GE(PlayerData::Instance->m_wallet->Cash(), cash + 500);
    EXPECT_TRUE(Target(0).IsAchieved());
    EXPECT_EQ(Place(), 2);

    // Another player of the event defeats the next opponent while the player is on the way to it.
    Played().m_episodeData->GetNode(0, 3)->m_nodeReward = Reward({RewardItem(eCurrency::Gold, 700)});
    ASSERT_TRUE(TellFor("ben", 3, "2", 1000));
    auto isAt = [](int place) {
        return [place] {  // the map goes on once the popup about the prize has been closed
            PopupManager::Instance->AttemptClosePopup();
            Played().coopTargets->Refresh();
            return Target(1).IsAchieved() && Place() == place;
        };
    };
    EXPECT_TRUE(RunUntil(isAt(2), 30)) << "the fight before that one is the player's own";
    EXPECT_EQ(Target(1).group.capturedBy, "ben");
    const std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    Played().m_PvEMode->FinishNode();
    EXPECT_TRUE(RunUntil(isAt(4), 30));
    EXPECT_GE(PlayerData::Instance->m_wallet->Gold(), gold + 700) << "everybody who comes by gets the reward there";
    EXPECT_TRUE(PressUntil("PanelMenuEvents", "OnButton_Players", "PanelPopupNodePlayers"));
    auto whoHelped = [this] {
        auto rows = ui.Find("PanelPopupNodePlayers")->Object().GetAllInChildren<PanelPopupNodePlayerObject>();
        return std::ranges::count_if(rows, [](auto* row) {
            return row->Object().FindChild("labelDamage")->template Get<engine::UILabel>()->Text() != "0%";
        });
    };
    const auto before = whoHelped();
    ASSERT_TRUE(TellFor("ann", 3, "4", 1000));
    Played().coopTargets->Refresh();
    EXPECT_TRUE(RunUntil([&] { return whoHelped() == before + 1; }, 10)) << "the number grows while the popup is open";

    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    EXPECT_EQ(Place(), 4) << "a defeated opponent doesn't come back after a restart";

    OpponentData& last = *Played().m_episodeData->GetNode(0, Target(4).fightIndex)->GetOpponent(0, 0);
    last.m_scaledStatMultiplier = 9;
    Played().m_PvEMode->EnterDifficulty(0);
    EXPECT_NEAR(Played().m_PvEMode->GetOpponentHealth(Target(4).fightIndex, 0, 0), last.m_health, 1)
        << "nobody has hit this opponent yet, however strong the event has made it";
}

TEST_F(Together, ThePlayerFollowsTheOthersOnTheMapAfterAKeyHasClosedThePopup) {
    ASSERT_TRUE(OpenTogether());
    Played().m_PvEMode->FinishNode();
    ASSERT_EQ(Place(), Target(0).fightIndex);
    ASSERT_TRUE(MapFight(Played().m_PvEMode.Get()).Begin(0, {}));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_TRUE(TellFor("ben", Place(), "1", 1000));
    ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelPopupOk", "OnButton_Center"); }, 10));
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelMenuSquadSelect"); }, 2));
}

TEST_F(Together, TheListOfTheEventsPlayersShowsWhoIsOnline) {
    ASSERT_TRUE(OpenTogether());
    ASSERT_TRUE(TellFor("ben", 1, "1", 5));
    Played().coopTargets->Refresh();
    ASSERT_TRUE(PressUntil("PanelMenuEvents", "OnButton_Players", "PanelPopupNodePlayers"));
    QV_ChatHandler his("");
    auto isHere = [&](bool is) {
        return RunUntil(
            [&] {
                his.Update();
                auto* dot = ui.Find("PanelPopupNodePlayerObject")->Object().FindChild("objOnline");
                return dot->IsActiveInScene() == is;
            },
            10);
    };
    ASSERT_EQ(ui.Text("PanelPopupNodePlayerObject", "labelName"), "ben");
    EXPECT_TRUE(isHere(false));
    his.Connect(*Asked(JoinChat{{"username", "ben"}}));
    EXPECT_TRUE(isHere(true));
}

TEST_F(Together, ANodeListsThePlayersWhoAreThere) {
    ASSERT_TRUE(OpenTogether());
    ASSERT_TRUE(TellFor("ben", 3, "1", 5) && TellFor("ann", 3) && TellFor("joe", 4, "1", 15));
    Played().coopTargets->Refresh();
    ASSERT_TRUE(RunUntil([] { return Played().coopTargets->GetPlayersAt(3).size() == 2; }, 10));
    engine::RunFrames(120);
    ASSERT_TRUE(PlayedMap::GetAbility(*Played().m_episodeData->GetNode(0, 3)));
    // This node is beyond the edge of the screen, so it can't be pressed.
    PanelMenuNodeSelectEvents::OnSelectNodeEvent(3);
    ASSERT_TRUE(ShownWithin("PanelPopupNodePlayers", 5));
    std::vector<std::string> told;
    for (auto* row : ui.Find("PanelPopupNodePlayers")->Object().GetAllInChildren<PanelPopupNodePlayerObject>())
        for (const char* part : {"labelName", "labelDamage"})
            told.push_back(row->Object().FindChild(part)->Get<UILabel>()->Text());
    EXPECT_EQ(told, (std::vector<std::string>{"ben", "25%", "ann", "0%"})) << "as a share of the group's damage";
    ASSERT_TRUE(Press("PanelPopupNodePlayers", "OnButton_Close"));
    engine::RunFrames(60);
    EXPECT_FALSE(PopupManager::Instance->PopupActive()) << "one press opens one popup";
}

// When the opponent is defeated, the game may not know yet what the other players have done.
TEST_F(Together, ADefeatedOpponentIsReportedInTheSameWordsWithAndWithoutHelp) {
    ASSERT_TRUE(OpenTogether() && TellFor("ben"));
    std::vector<std::string> told;
    CooperativeTargets::OnChanged.Add(&UIRoot::Get(), [&](auto&) {
        for (auto& prize : RewardAnalyser::cachedRewards) told.push_back(prize.Info);
        RewardAnalyser::cachedRewards.clear();
    });
    for (std::size_t i : {0, 1}) {
        ASSERT_TRUE(i == 0 || TellFor("ben", 3, "2", 5));
        Played().coopTargets->UpdateScore(Target(i).fightIndex, 1000);
        Played().coopTargets->Refresh();
        ASSERT_TRUE(RunUntil([&] { return told.size() == i + 1; }, 10));
    }
    CooperativeTargets::OnChanged.RemoveAll(&UIRoot::Get());
    EXPECT_EQ(told[0], told[1]) << "the same text for one opponent and for two";
}

// Another player beats the opponent while the player fights it again. The player is rewarded for the earlier fight.
TEST_F(Together, AnOpponentThatOthersBeatDuringThePlayersFightIsRewardedOnce) {
    ASSERT_TRUE(OpenTogether() && TellFor("ben"));
    ASSERT_NO_FATAL_FAILURE(FightAt("00_Node", true));
    ASSERT_NO_FATAL_FAILURE(FightAt("01_Node", false));
    ASSERT_TRUE(PressUntil("01_Node", "OnButton_Select", "PanelMenuSquadSelect"));
    ASSERT_TRUE(EnterFight());
    ASSERT_TRUE(RunUntil([] { return Fight::Current().IsGoingOn(); }, 60));
    auto isDue = [] { return Played().CurrentRewards->HasReward(Played().LeagueID() + ":target:1"); };
    ASSERT_TRUE(isDue());
    ASSERT_TRUE(TellFor("ben", 1, "1", 1000));
    Played().coopTargets->Refresh();
    ASSERT_TRUE(RunUntil([&] { return !isDue(); }, 10));
    auto& teams = Fight::Current().teams;
    ZELTLevelManager::Instance()->OnRoundEnds(teams.GetCurrentPlayer(), teams.GetCurrentOpponent(), 0);
    EXPECT_FALSE(RunUntil(isDue, 20));
}

TEST_F(Together, AHelperGetsTheFightsRewardEvenAfterADefeat) {
    ASSERT_TRUE(OpenTogether());
    ASSERT_TRUE(TellFor("ben"));
    ASSERT_NO_FATAL_FAILURE(FightAt("00_Node", true));
    ASSERT_NO_FATAL_FAILURE(FightAt("01_Node", false));
    const GachaType loot = Gacha::GetGachaType(eGameMode::PVE_EVENT);
    auto shards = [loot] { return PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->GetGachaShards(loot); };
    const int before = shards();
    ASSERT_TRUE(TellFor("ben", 1, "1", 1000));
    Played().coopTargets->Refresh();
    EXPECT_TRUE(RunUntil([&] { return shards() > before; }, 10));
    EXPECT_EQ(shards(), before + Played().m_PvEMode->ShardsOfWin().m_quantity);
}

TEST_F(Together, NoPrizeIsAnnouncedAfterTheEndOfTheEvent) {
    ASSERT_TRUE(OpenTogether());
    ASSERT_TRUE(TellFor("ben"));
    ASSERT_NO_FATAL_FAILURE(FightAt("00_Node", true));
    ASSERT_TRUE(RunUntil([] { return Played().Score() > 0; }, 10));
    const std::string over = Localize("k_EVENT_ENDED_NOTHING", Played().league->name);
    now = Played().league->endTimeStamp + 60;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    auto isToldOver = [this] {
        if (ui.Find("PanelPopupOk")) return true;
        PopupManager::Instance->AttemptClosePopup();  // closes popups about the fight, which come first
        return false;
    };
    ASSERT_TRUE(RunUntil(isToldOver, 20));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), over);
}

TEST_F(Together, ThePlayerIsToldBeforeTheFightThatOthersHaveWonIt) {
    ASSERT_TRUE(OpenTogether());
    ASSERT_TRUE(TellFor("ben"));
    ASSERT_NO_FATAL_FAILURE(FightAt("00_Node", true));
    ASSERT_TRUE(PressUntil("01_Node", "OnButton_Select", "PanelMenuSquadSelect"));
    engine::RunFrames(5 * 60);
    ASSERT_TRUE(TellFor("ben", 2, "1", 1000));
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5)) << "before a fight for nothing";
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 5));
    EXPECT_FALSE(RunUntil([&] { return IsTold(WhoIsGone(0)); }, 10)) << "the player is told once";
    EXPECT_EQ(Place(), 2);
    EXPECT_EQ(Played().m_PvEMode->PaidShards(), 0) << "a victory of the others brings no shards";
}

// The notification must come even if a popup comes first.
TEST_F(Together, AVictoryOfTheOthersIsAnnouncedOnceOnTheMap) {
    ASSERT_TRUE(OpenTogether() && TellFor("ben"));
    ASSERT_NO_FATAL_FAILURE(FightAt("00_Node", true));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 5));
    ASSERT_TRUE(TellFor("ben", 2, "1", 1000));
    ASSERT_TRUE(PressEvents());
    ASSERT_TRUE(RunUntil([] { return Place() == 2; }, 10));
    PopupManager::Tell("News", "He reads them at his leisure");
    engine::RunFrames(12 * 60);
    PopupManager::Instance->AttemptClosePopup();
    const std::string news = WhoIsGone(0);
    EXPECT_TRUE(RunUntil([&] { return IsTold(news); }, 5));
    EXPECT_TRUE(RunUntil([&] { return !IsTold(news); }, 10));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 5));
    ASSERT_TRUE(PressEvents());
    EXPECT_FALSE(RunUntil([&] { return IsTold(news); }, 10)) << "the player knows already";
}

TEST_F(Together, TheEntryFeeIncludesTheFirstFightHoweverFarTheOthersAre) {
    ASSERT_TRUE(OpenTogether());
    auto energy = [] {
        return PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::PVE_EVENT)->EnergyLevel();
    };
    const int paid = energy();
    ASSERT_TRUE(TellFor("ben", 1, "1", 1000));
    ASSERT_TRUE(MapFight().PayEntry());
    EXPECT_EQ(energy(), paid);
    ASSERT_TRUE(Played().m_PvEMode->FinishNode());
    ASSERT_TRUE(RunUntil([] { return Place() == 2; }, 20));
    ASSERT_TRUE(MapFight().PayEntry());
    EXPECT_EQ(energy(), paid - 1) << "the next fight has its own price";
}

TEST_F(Together, APlayerWhoJoinsAnEventLateCanStillWinAllPrizesOnItsCard) {
    ASSERT_TRUE(OpenTogether(Day + Day / 2));
    ASSERT_TRUE(RunUntil([] { return Played().coopTargets->IsKnown(); }, 10));
    auto isStanding = [](auto& target) { return !target.IsAchieved(); };
    EXPECT_TRUE(std::ranges::all_of(Played().coopTargets->Targets(), isStanding));
    EXPECT_EQ(Place(), 0);

    ASSERT_TRUE(TellFor("ben", 1, "1", 1000));
    CoopGroup hers = *TellFor("ann");
    EXPECT_FALSE(hers.targets["1"].IsCaptured()) << "a player who joins later still has all opponents left";

    Played().m_PvEMode->FinishNode();
    ASSERT_TRUE(RunUntil([] { return Place() == 2; }, 20));
    // At level 8, the prizes for the remaining shared opponents are 350, 600, 750 and 1000, each times 2.4. The 300 for
    // the first opponent no longer count.
    EXPECT_EQ(std::ranges::count(EventPrizeList::Best(Played()), 6480, &RewardItem::m_quantity), 1);
}
