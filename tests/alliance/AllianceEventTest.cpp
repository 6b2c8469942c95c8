// Tests the events in which the members of an alliance fight on the same maps, each on a device of their own.
#include "alliance/events/AllianceEventProgressionData.h"

#include <optional>

#include "alliance/AllianceMessage.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Json.h"
#include "online/Asked.h"
#include "online/OnlineFixture.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInfo.h"
#include "player/items/PlayerWallet.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/PlayedSession.h"
#include "progression/PlayerProfileData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/SetItems.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventData.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

using Progress = AllianceEventProgressionData;

using namespace std::string_literals;
struct AllianceSets : OnlineService {
    static constexpr std::int64_t Hour = 3600;

    AllianceSets() { PlayerProfileData::Mine = &profile; }
    ~AllianceSets() override { PlayerProfileData::Mine = nullptr; }
    // Signs a player in, as if that player's game had just started.
    void Arrive(const std::string& name) {
        if (event) saved[player] = event->GetSaveProgressData().Print();
        event.Reset(), game.reset();
        Begin();
        bool isKnown = saved.contains(name);
        auto signIn = [&] { S::Instance->Login(name, QV_Login_Type::UserName); };
        ASSERT_TRUE(isKnown ? Comes(S::OnLoginSuccessEvent, signIn) : SignUp(name));
        Settle();
        player = name;
        game.emplace(true);
        LoadEvent();
    }
    void LoadEvent() {
        event = Make<EventData>(Plan());
        event->m_episodeData = EpisodeData::FromAsset(event->missionData);
        event->m_PvEMode = Make<Progress>(*event);
        event->m_PvEMode->InitFromSO();
        event->LoadSaved(Json::Parse(saved[player]).Or({}));
        Settle();
    }
    // Returns the messages in this machine's inbox, and deletes them.
    static List<InboxSystem::Reward> NewLetters() {
        List<InboxSystem::Reward> letters;
        for (auto& message : InboxMessage::All()) letters.push_back(message.m_RefRewardMsg);
        for (auto& letter : letters) letter->DeleteReward();
        return letters;
    }
    Ptr<QV_League> Plan() const {
        Json plan = *Json::Parse(fmt::format(
            R"({{"league_id": "990001", "name": "The Siege", "start_time": "2027-01-01 00:00:00", "start_time_timestamp": 1, "end_time_timestamp": {},
                 "time_remaining": {{"total_seconds": 90000}}, "config": [{{"config_type": "custom", "config_data": [
                    {{"mode": "ALLIANCE_EVENT", "subMode": "{}", "missionData": "{}",
                      "extra": {{"setMinutes": "240"}}}}]}}]}})",
            1'800'000'000 + 90'000, hasSets ? "EVENT_SET" : "COOP",
            hasSets ? "AllianceEvent_Siege" : "AllianceEvent_Titan"));
        Ptr<QV_League> league = *engine::FromJson<Ptr<QV_League>>(plan);
        league->UpdateStatus();
        return league;
    }
    static void Settle() {
        EXPECT_TRUE(RunUntil([] { return !S::IsBusy(); }, 20));
    }
    void Found() {
        ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
        Settle();
    }
    void Join() {
        auto found = Asked(SearchClans::Where({{"name", "~=night"}}));
        ASSERT_TRUE(Asked(JoinClan::Own(*found->clans.at(0))));
        Settle();
    }
    void ReadAgain() { EXPECT_TRUE(Asked(GetClanSavedData::Own())); }
    Progress& Map() { return *Progress::Of(event); }
    template <class Answer, class Ask>
    Answer Says(Ask ask) {
        std::optional<Answer> answer;
        ask([&answer](Answer told) { answer = told; });
        EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }, 20));
        Settle();
        return answer.value_or(Answer::Failed);
    }
    eEventSetRefusal OpenSet(const std::vector<int>& maps) {
        return Says<eEventSetRefusal>([&](auto done) { Map().ActivateNewEventSet(maps, done); });
    }
    eJoinRefusal JoinGroup(int group) {
        return Says<eJoinRefusal>([&](auto done) { Map().JoinBattleGroup(group, done); });
    }
    eNodeRefusal Take(int node) {
        Map().m_currentNodeIndex = node;
        return Says<eNodeRefusal>([&](auto done) { Map().AcquireLockForFight(node, done); });
    }
    eNodeRefusal Fight() {
        return Says<eNodeRefusal>([&](auto done) { Map().BeginFight(done); });
    }
    // Does what the game does at the end of a won fight.
    void Win() {
        Map().FinishNode();
        Settle();
    }
    void Lose(int left) {
        Map().SetOpponentHealthAfterFight(Map().m_currentDifficultyIndex, Map().m_currentNodeIndex, 0, 0, float(left));
        Map().ResetWinStreak();
        Settle();
    }

    const UserId ben{"username", "ben"};
    PlayerProfileData profile;
    OrderedMap<std::string, std::string> saved;  // each player's saved progress in the event
    std::string player;
    bool hasSets = true;
    std::optional<PlayedSession> game;
    Ptr<EventData> event;

    // Ana founds an alliance, and ben joins it. Then ana opens a set with one map in the event, and joins the group of
    // members who fight there.
    void BeginBesideBen() {
        Arrive("ana");
        Found();
        Arrive("ben");
        Join();
        now += 60;
        Arrive("ana");
        ASSERT_EQ(OpenSet({0}), eEventSetRefusal::None);
        ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    }
    void WinAsBen() {  // ben wins a fight on the event's map that ana has opened
        BeginBesideBen();
        Arrive("ben");
        ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
        ASSERT_EQ(Take(0), eNodeRefusal::None);
        Win();
    }
    void ComeBackAsBenForOnePrize() {
        NewLetters();
        for (int letters : {1, 0}) {
            Arrive("ben");
            QV_AsyncNotices::Instance->StartPollingNotifications();
            engine::RunFrames(120);
            Settle();
            auto isPrize = [](auto& letter) { return letter->Description().starts_with("Your alliance has captured"); };
            EXPECT_EQ(std::ranges::count_if(NewLetters(), isPrize), letters);
        }
    }
};

}  // namespace

TEST_F(AllianceSets, MembersFightTheSameOpponentOfASetOneAfterTheOther) {
    Arrive("ana");
    Found();
    Arrive("ben");
    Join();
    EXPECT_EQ(OpenSet({0}), eEventSetRefusal::NotLeader);
    now += 60;
    Arrive("ana");
    EXPECT_EQ(OpenSet({0, 1}), eEventSetRefusal::TooPoor) << "the first group is free, the second is not";
    ASSERT_TRUE(Asked(CreditClanWallet{S::ClanId(), S::Me(), {{"currency_2", 2500}}}));
    Settle();
    std::int64_t end = std::exchange(event->league->endTimeStamp, GameClock::Seconds() + 600);
    EXPECT_EQ(OpenSet({0, 1}), eEventSetRefusal::TooLate) << "there isn't enough time before the event's end";
    event->league->endTimeStamp = end;
    ASSERT_EQ(OpenSet({0, 1}), eEventSetRefusal::None);
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Cash), 2200);
    EXPECT_EQ(OpenSet({0}), eEventSetRefusal::RunsAlready);
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    EXPECT_EQ(JoinGroup(1), eJoinRefusal::OtherGroup);
    int whole = Map().GetOpponentHealth(0, 0, 0);
    EXPECT_EQ(Take(1), eNodeRefusal::Closed) << "the place can't be reached yet";
    ASSERT_EQ(Take(0), eNodeRefusal::None);

    Arrive("ben");
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    EXPECT_EQ(Take(0), eNodeRefusal::Taken);
    EXPECT_EQ(Map().GetNodeData(0)->activeUserName, "ana");
    S::Clan()->savedData.erase(EventSets::NodeKey(event->LeagueID(), Map().ActiveEventSet()->id, 0, 0));
    EXPECT_EQ(Take(0), eNodeRefusal::Taken);
    EXPECT_EQ(Map().GetNodeData(0)->activeUserName, "ana") << "the lock names ana before her game has saved the map";
    GameClock::SetTest(Map().GetNodeData(0)->activeUserEndTime - 2);
    EXPECT_EQ(Take(0), eNodeRefusal::Taken);
    EXPECT_EQ(Map().GetNodeData(0)->activeUserEndTime - GameClock::Seconds(), 2)
        << "her remaining time is the same as on her screen";
    GameClock::SetTest(0);

    Arrive("ana");
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Lose(whole / 4);
    double points = Map().CurrentBattleGroup()->TotalPoints;
    EXPECT_GT(points, 0);

    Arrive("ben");
    EXPECT_EQ(Map().GetOpponentHealth(0, 0, 0), whole / 4);
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Win();
    EXPECT_GT(Map().CurrentBattleGroup()->TotalPoints, points);
    EXPECT_EQ(Map().GetNodeData(0)->capturedBy, "ben");

    Arrive("ana");
    EXPECT_FALSE(Map().GetNodePlayable(0));
    EXPECT_EQ(Take(2), eNodeRefusal::None) << "the path has branched";
    auto shown = [this] { return Map().GetNodeData(2)->activeUserEndTime - GameClock::Seconds(); };
    EXPECT_NEAR(double(*Map().TimeToBegin()), 60, 5);
    EXPECT_NEAR(double(shown()), 60, 5) << "the others see the same minute";
    GameClock::SetTest(GameClock::Seconds() + 60);
    EXPECT_EQ(Map().TimeToBegin(), 0) << "from now on others may take the place";
    GameClock::SetTest(0);
    EXPECT_EQ(Fight(), eNodeRefusal::None);
    EXPECT_NEAR(double(shown()), 210, 5) << "until the fight must be over";
    EXPECT_EQ(Take(2), eNodeRefusal::None) << "the place is still hers";
    Map().ReleaseLock();
    EXPECT_FALSE(Map().TimeToBegin());
    Settle();
    Arrive("ben");
    EXPECT_EQ(Take(2), eNodeRefusal::None) << "she has given the place back";
}

// Every member who has damaged the opponent gets a part of the reward, even if another member beats it.
TEST_F(AllianceSets, EachFightIsRewardedForItsShareOfTheDamage) {
    auto prize = [this] {
        for (auto& item : Map().PrizeOf(*Map().GetCurrentNode()->m_nodeFightList.front()))
            if (item.IsMoney(eCurrency::Cash)) return std::int64_t(item.m_quantity);
        return std::int64_t(0);
    };
    auto earnedBy = [](auto fight) {
        const PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
        const std::int64_t before = wallet.Balance(eCurrency::Cash);
        fight();
        return wallet.Balance(eCurrency::Cash) - before;
    };
    BeginBesideBen();
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    const std::int64_t whole = prize();
    ASSERT_GT(whole, 100);
    const std::int64_t worn = earnedBy([&] { Lose(Map().GetOpponentHealth(0, 0, 0) * 3 / 4); });
    EXPECT_NEAR(double(worn), double(whole) / 4, 1);
    Arrive("ben");
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    EXPECT_EQ(prize(), whole - worn) << "the card shows what is left of the reward";
    EXPECT_EQ(earnedBy([&] { Win(); }), whole - worn);
}

TEST_F(AllianceSets, ANodeReservedForAFightIsFreeOnceTheReservationEnds) {
    BeginBesideBen();
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    const std::int64_t end = Map().GetNodeData(0)->activeUserEndTime;
    const std::string key = EventSets::NodeKey(event->LeagueID(), Map().ActiveEventSet()->id, 0, 0);
    auto isHeld = [&] { return AcquireClanLock::IsTaken(Asked(AcquireClanLock{S::ClanId(), ben, key}).Error()); };
    while (GameClock::Seconds() < end - 2) {
        engine::RunFrames(60), ++now;
        ASSERT_TRUE(isHeld()) << end - GameClock::Seconds() << " s before";
    }
    engine::RunFrames(4 * 60), now += 4;
    EXPECT_FALSE(isHeld());
}

TEST_F(AllianceSets, AFightIsRefusedIfAnotherMemberHasReservedTheNodeMeanwhile) {
    BeginBesideBen();
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Ptr<EventData> hers = event;
    Arrive("ben");
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    now += 600;
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Arrive("ana");
    event = hers;
    EXPECT_EQ(Fight(), eNodeRefusal::Taken);
    EXPECT_FALSE(Map().TimeToBegin());
}

TEST_F(AllianceSets, AWinIsNotRewardedIfAnotherMemberHasAlreadyCapturedTheNode) {
    WinAsBen();
    Arrive("ana");
    Map().m_currentNodeIndex = 0;
    const std::int64_t before = PlayerData::Instance->m_wallet->Balance(eCurrency::Cash);
    Win();
    EXPECT_EQ(PlayerData::Instance->m_wallet->Balance(eCurrency::Cash), before);
    EXPECT_TRUE(Map().TakenPart().IsNothing()) << "the result screen shows no reward either";
    EXPECT_TRUE(Map().GetNodePlayable(Map().m_currentNodeIndex)) << "the player can go on";
}

TEST_F(AllianceSets, TheMapLeadsPastAnOpponentWhomOthersHaveNearlyBeaten) {
    WinAsBen();
    const BattleMap map(*event->m_episodeData, 0);
    const std::vector<int>& ways = map.places[0].next;
    ASSERT_EQ(ways.size(), 2u);
    ASSERT_EQ(Take(ways[0]), eNodeRefusal::None);
    Lose(int(map.places[std::size_t(ways[0])].health * 0.05));
    Arrive("ana");
    Map().EnterDifficulty(0);
    EXPECT_EQ(Map().m_currentNodeIndex, ways[1]);
}

TEST_F(AllianceSets, AMemberWhoJoinedTheAllianceWhileTheClockWasWrongMayJoinABattleGroup) {
    Arrive("ana");
    Found();
    now += 365 * 24 * Hour;
    Arrive("ben");
    Join();
    now -= 365 * 24 * Hour;
    Arrive("ben");
    now += 60;
    Arrive("ana");
    ASSERT_EQ(OpenSet({0}), eEventSetRefusal::None);
    now += 60;
    Arrive("ben");
    EXPECT_EQ(JoinGroup(0), eJoinRefusal::None);
}

TEST_F(AllianceSets, LeavingTheAllianceEndsTheReservationOfANode) {
    BeginBesideBen();
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Arrive("ben");
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    ASSERT_TRUE(Map().GetNodeData(0)->IsFought());
    ASSERT_TRUE(Asked(LeaveClan{{S::ClanId(), {"username", "ana"}}}));
    ASSERT_TRUE(Asked(GetClanMembers{S::ClanId()}));
    EXPECT_FALSE(Map().GetNodeData(0)->IsFought());
    EXPECT_EQ(Take(0), eNodeRefusal::None);
}

TEST_F(AllianceSets, AWinWithoutAConnectionIsAnnouncedToTheAllianceLater) {
    Arrive("ana");
    Found();
    ASSERT_EQ(OpenSet({0}), eEventSetRefusal::None);
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    auto isNews = [] {
        auto told = Asked(GetClanActivities{S::ClanId(), GameClock::Seconds() - 3600, 0, 50});
        return told && std::ranges::count_if(*told, [](auto& one) {
                           return AllianceMessage::Read(one->tag, one->message).state ==
                                  eAllianceActivityCustomMessageState::FIGHT_END;
                       }) == 1;
    };
    SetOnlineForTests(false);
    Map().FinishNode();
    engine::RunFrames(60);
    SetOnlineForTests({});
    EXPECT_FALSE(isNews());
    EXPECT_TRUE(
        RunUntil([] { return KeptCalls::Own().Update(), KeptCalls::Own().Waiting<PostClanActivity>().empty(); }, 20));
    EXPECT_TRUE(isNews());
}

TEST_F(AllianceSets, EachMemberMayUseALimitedNumberOfRepairKitsInASet) {
    auto arrive = [this](const char* name) {
        Arrive(name);
        MapPosition::Current().m_gameMode = eGameMode::ALLIANCE_EVENT;
        MapPosition::Current().m_AllianceEvent = event;
    };
    const ItemInfo kit{eItemCategory::HEAL_REVIVE_KIT, int(eHealKitType::HEAL_KIT), 0}, other{eItemCategory::XP, 0};
    arrive("ana");
    Found();
    ASSERT_EQ(OpenSet({0}), eEventSetRefusal::None);
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    const int most = SetItems::Left(kit);
    ASSERT_GT(most, 5);
    SetItems::Note(kit, most - 1);
    Settle();
    arrive("ben");
    arrive("ana");  // as after a restart of ana's game
    EXPECT_EQ(SetItems::Left(kit), 1);
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Lose(100);
    SetItems::Note(kit, 1);
    Settle();
    EXPECT_EQ(SetItems::Left(kit), 0);
    EXPECT_TRUE(SetItems::AreSpent());
    EXPECT_GT(SetItems::Left(other), 1000) << "this item isn't limited";
    EXPECT_GT(Map().OwnStats()->Points, 0) << "the points stay";
}

TEST_F(AllianceSets, MembersWhoHaveFoughtAreRewardedAfterTheSet) {
    BeginBesideBen();
    int finishedMaps = 0;
    struct : engine::Tracked {
    } listener;
    QuestCallbackManager::Instance().m_onEpisodeComplete.Add(&listener, [&](eGameMode) { ++finishedMaps; });
    while (Map().CurrentBattleGroup()->PercentageCompletion < 100) {
        EXPECT_EQ(finishedMaps, 0);
        ASSERT_EQ(Take(Map().m_currentNodeIndex), eNodeRefusal::None);
        Win();
    }
    EXPECT_EQ(finishedMaps, 1);
    EXPECT_TRUE(Map().CurrentBattleGroup()->IsConquered);
    EXPECT_TRUE(InboxMessage::All().empty()) << "the set is still running";

    now += 5 * Hour;
    Arrive("ana");
    EXPECT_FALSE(Map().ActiveEventSet());
    std::size_t parts = InboxMessage::All().size();
    EXPECT_EQ(parts, 3u);
    EXPECT_EQ(PanelNotificationEvents::GetNotificationsWithTag("Settled").size(), 1u);
    ReadAgain();
    EXPECT_EQ(InboxMessage::All().size(), parts);
    ASSERT_EQ(OpenSet({0}), eEventSetRefusal::None);
    ASSERT_EQ(Map().Sets().size(), 2u);
    EXPECT_EQ(Map().Sets()[0].m_BattleGroupList[0].PercentageCompletion, 100) << "the result of the first set is kept";
    EXPECT_EQ(Map().Sets()[1].m_BattleGroupList[0].PercentageCompletion, 0);
    EXPECT_EQ(Map().Sets()[1].Scoring.PrestigeDifferential, 500) << "the first set was completed";

    Arrive("ben");
    EXPECT_TRUE(InboxMessage::All().empty()) << "a member who hasn't fought gets no reward";
    EXPECT_EQ(Map().GetJoinRefusal(0), eJoinRefusal::None);
}

TEST_F(AllianceSets, RewardsOfASetWaitForAPlayerWhoReturnsLate) {
    WinAsBen();
    NewLetters();
    now += 7 * 24 * Hour;
    Arrive("ben");
    ReadAgain();
    EXPECT_EQ(NewLetters().size(), 1u);
}

TEST_F(AllianceSets, DamageFromAnInterruptedFightIsKeptButNeverAddedTwice) {
    BeginBesideBen();
    const int whole = Map().GetOpponentHealth(0, 0, 0);
    auto leftForBen = [&] {
        event.Reset(), LoadEvent();  // the game was closed, and has started again
        Arrive("ben");
        JoinGroup(0);
        return Map().GetOpponentHealth(0, 0, 0);
    };
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    ASSERT_EQ(Fight(), eNodeRefusal::None);
    for (int taken : {100, 200}) Map().SaveDamageDuringFight(whole - taken);
    EXPECT_EQ(leftForBen(), whole - 200);
    now += 600;
    Arrive("ana");
    Map().EnterDifficulty(0);
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Map().SaveDamageDuringFight(whole - 300);
    Lose(whole - 350);
    EXPECT_EQ(leftForBen(), whole - 350) << "only the final damage counts";
}

TEST_F(AllianceSets, AWinOverAnAlmostBeatenOpponentIsPaidForAQuarterOfIt) {
    BeginBesideBen();
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    ASSERT_EQ(Fight(), eNodeRefusal::None);
    Lose(10);
    Arrive("ben");
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    ASSERT_EQ(Map().GetOpponentHealth(0, 0, 0), 10);
    int whole = 0;
    for (const RewardItem& item : Map().GetCurrentNode()->m_nodeFightList.front()->m_reward.CertainItems())
        if (item.IsMoney(eCurrency::Cash)) whole += item.m_quantity;
    ASSERT_GT(whole, 0);
    const std::int64_t before = PlayerData::Instance->m_wallet->Cash();
    Win();
    EXPECT_NEAR(double(PlayerData::Instance->m_wallet->Cash() - before), whole / 4.0, 1);
}

TEST_F(AllianceSets, AMemberWhoLeavesTheAllianceIsRewardedForNodesCapturedByThen) {
    WinAsBen();
    NewLetters();
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    Settle();
    EXPECT_EQ(NewLetters().size(), 1u);
    now += 9 * Hour;
    Join();
    ReadAgain();
    EXPECT_TRUE(NewLetters().empty()) << "the reward comes only once";
}

TEST_F(AllianceSets, AMemberRemovedWhileTheGameIsClosedIsStillRewardedForTheSet) {
    WinAsBen();
    Arrive("ana");
    ASSERT_TRUE(Asked(RemoveClanMember{{ClanCall::Own(), {{"username", "ben"}}}}));
    ComeBackAsBenForOnePrize();
}

TEST_F(AllianceSets, AMemberOfADissolvedAllianceIsStillRewardedForTheSet) {
    WinAsBen();
    Arrive("ana");
    ASSERT_TRUE(Asked(DeleteClan{ClanCall::Own()}));
    ComeBackAsBenForOnePrize();
}

TEST_F(AllianceSets, AMemberIsRewardedEvenIfTheServiceHasDeletedTheSet) {
    WinAsBen();
    now += 9 * 24 * Hour;
    Arrive("ana");
    ASSERT_TRUE(EventSets::Expired(S::Instance->Clan()->savedData, now).empty())
        << "the service deletes it, and not the game";
    ASSERT_FALSE(S::Instance->Clan()->savedData.contains(EventSets::Key(event->LeagueID())));
    ComeBackAsBenForOnePrize();
}

TEST_F(AllianceSets, SigningOutDoesNotCountAsLeavingTheAlliance) {
    WinAsBen();
    NewLetters();
    Map().AcquireLockForFight(1, {});
    S::Instance->Logout();
    engine::RunFrames(60);
    EXPECT_TRUE(NewLetters().empty());
}

TEST_F(AllianceSets, AMemberRemovedDuringAFightIsRewardedForNodesCapturedBefore) {
    WinAsBen();
    const std::string captured = Localize("k_AE_SET_EXPLORED", int(Map().ActiveEventSet()->Explored()));
    ASSERT_EQ(Take(1), eNodeRefusal::None);
    NewLetters();
    const ClanCall byAna{S::ClanId(), {"username", "ana"}};
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{{byAna, {{"username", "ben"}}}}}));
    Win();
    QV_AsyncNotices::Instance->StartPollingNotifications();
    engine::RunFrames(120);
    Settle();
    const List<InboxSystem::Reward> letters = NewLetters();
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters[0]->Description(), captured);
}

TEST_F(AllianceSets, ACapturedMapCountsAsCompletedForEachMemberWhoHasFoughtThere) {
    struct : engine::Tracked {
    } listener;
    int finished = 0;
    QuestCallbackManager::Instance().m_onEpisodeComplete.Add(&listener, [&](eGameMode) { ++finished; });
    BeginBesideBen();
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Win();
    Arrive("ben");
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    while (!Map().IsMapTaken()) {
        EXPECT_EQ(finished, 0);
        ASSERT_EQ(Take(Map().m_currentNodeIndex), eNodeRefusal::None);
        Win();
    }
    EXPECT_EQ(finished, 1) << "for ben";
    for (const char* name : {"ana", "ben", "ana"}) {
        Arrive(name);
        ReadAgain();
        EXPECT_EQ(finished, 2) << "and for ana";
        EXPECT_EQ(profile.allianceNormalEventsComplete, finished) << "both players share one profile in this test";
    }
}

TEST_F(AllianceSets, AFightThatEndsAfterTheSetStillAddsToItsResult) {
    NewLetters();
    BeginBesideBen();
    ASSERT_EQ(Take(0), eNodeRefusal::None);
    Win();
    Arrive("ben");
    ASSERT_EQ(JoinGroup(0), eJoinRefusal::None);
    now += 4 * Hour - 100;
    ReadAgain();
    ASSERT_EQ(Take(1), eNodeRefusal::None);
    EXPECT_EQ(Fight(), eNodeRefusal::None);
    now += 130;

    Arrive("ana");
    EXPECT_FALSE(Map().ActiveEventSet());
    EXPECT_EQ(OpenSet({0}), eEventSetRefusal::Fought);
    EXPECT_TRUE(NewLetters().empty()) << "ben's fight may still change the result";

    Arrive("ben");
    // Deletes ana's win from ben's copy of the shared data, as if she had won during his fight.
    S::Clan()->savedData.erase(EventSets::NodeKey("990001", 0, 0, 0));
    Map().m_currentNodeIndex = 1;
    const AllianceSeasonRecord& season = *PlayerProgressionData::Instance->m_AllianceSeasonData;
    EXPECT_FALSE(season.HasHelped(*event->league));
    Lose(100);
    EXPECT_TRUE(season.HasHelped(*event->league)) << "a lost fight helps, too";
    auto his = NewLetters();
    ASSERT_EQ(his.size(), 1u);
    EXPECT_NE(his[0]->Description().find(" 14% of the maps"), std::string::npos) << his[0]->Description();
    Arrive("ana");
    EXPECT_EQ(NewLetters().size(), 1u);
    EXPECT_EQ(OpenSet({0}), eEventSetRefusal::None);
}

TEST_F(AllianceSets, AllMembersMayGoPastASharedOpponentThatOneOfThemHasBeaten) {
    hasSets = false;
    Arrive("ana");
    Found();
    Arrive("ben");
    Join();
    auto goToTitan = [&] {
        Map().EnterDifficulty(0);
        Map().GetDifficultyData()->m_status = eStatus::ACTIVE;  // as if the player had paid for the entry
        for (int i = 0; i < 3; ++i) Win();
    };
    goToTitan();
    ASSERT_TRUE(Map().GetNodeData(3));
    int whole = Map().GetOpponentHealth(3, 0, 0);
    Lose(whole - 100);

    Arrive("ana");
    goToTitan();
    EXPECT_EQ(Map().GetOpponentHealth(3, 0, 0), whole - 100);
    Win();
    EXPECT_EQ(Map().GetCompletions(0), 1);
    EXPECT_EQ(Map().GetNodeData(3)->userContribution.size(), 0u) << "the next round has a new opponent";

    Arrive("ben");
    Map().FollowOthers();
    EXPECT_EQ(Map().GetCompletions(0), 1) << "ben was waiting there, and may pass";
    goToTitan();
    EXPECT_EQ(Map().GetOpponentHealth(3, 0, 0), whole);
    Win();

    Arrive("ana");
    Map().EnterDifficulty(0);
    Map().GetDifficultyData()->m_status = eStatus::ACTIVE;
    Win(), Win();
    EXPECT_FALSE(Map().FinishNode()) << "the next opponent is beaten as well, so the run ends";
}

// The shared data may come from another version of the game.
TEST(EventSets, InvalidBattleGroupsInTheSharedDataAreCorrected) {
    TextMap shared;
    shared[EventSets::Key("7")] =
        R"({"sets": [{"m_BattleGroupList": [{"id": 7, "m_mapIndex": 99}, {"id": -1, "m_mapIndex": -5}]}]})";
    EventSets read = EventSets::Read(shared, "7", std::vector<BattleMap>(3));
    ASSERT_EQ(read.sets.size(), 1u);
    const auto& groups = read.sets[0].m_BattleGroupList;
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(std::pair(groups[0].id, groups[0].m_mapIndex), std::pair(0, 2));
    EXPECT_EQ(std::pair(groups[1].id, groups[1].m_mapIndex), std::pair(1, 0));
}

TEST(EventSets, ACompletedMapRaisesThePrestigeMoreThanAnIncompleteOneLowersIt) {
    BattleMap map;
    map.places.resize(2), map.completionPoints = 100;
    EventSets all{{{.m_BattleGroupList = {{.id = 0}, {.id = 1}}}}};
    EventSetData& set = all.sets[0];
    for (BattleGroupData& group : set.m_BattleGroupList) group.nodes.resize(2), group.nodes[0].capturedBy = "ana";
    // Now the first group of members has captured its whole map, and the second group half of its own.
    set.m_BattleGroupList[0].nodes[1].capturedBy = "ben";
    set.Count({map});
    EXPECT_DOUBLE_EQ(set.Scoring.Performance, 33.3);
    const EventSetScoring next = all.NextScoring(200);
    EXPECT_DOUBLE_EQ(next.EffectivePrestige(), 233.3);
    EXPECT_DOUBLE_EQ(next.GetDifficultyMultiplier(100), 2.33);
    EXPECT_DOUBLE_EQ(next.GetDifficultyMultiplier(1000), 1) << "damage never counts less than 1 to 1";
    set.Scoring.Prestige = 150;
    EXPECT_DOUBLE_EQ(all.NextScoring(200).Prestige, 150) << "the prestige stays that of the first set";
}

TEST(EventSets, TheRewardForCapturingTheLastNodeGrowsWithTheCapturedShareOfTheMap) {
    EpisodeData episode;
    episode.m_difficulty.assign(1, {});
    EpisodeDifficulty& map = episode.GetDifficulty(0);
    map.Nodes = {Make<EpisodeNode>()};
    map.m_conquerorReward.m_ItemList = {RewardItem(eCurrency::Gold, 5)};
    EventSetData set;
    BattleGroupData& group = set.m_BattleGroupList.emplace_back();
    group.NumberUsers = 1, group.IsConquered = true;
    for (auto [captured, gold] : {std::pair(100.0f, 5), {50.0f, 2}, {10.0f, 0}}) {
        group.PercentageCompletion = captured;
        std::vector<RewardItem> given = SetRewards::Of(set, episode).conquered;
        EXPECT_EQ(given.empty() ? 0 : given[0].m_quantity, gold) << captured;
    }
}

TEST(EventSets, EachCapturedNodeAddsAnEqualPartOfTheReward) {
    EpisodeData episode;
    episode.m_difficulty.assign(1, {});
    episode.GetDifficulty(0).Nodes.assign(7, Make<EpisodeNode>());
    episode.GetDifficulty(0).m_percentageCompletionReward.m_ItemList = {RewardItem(eCurrency::Cash, 6300)};
    const BattleMap map(episode, 0);
    EventSetData set;
    BattleGroupData& group = set.m_BattleGroupList.emplace_back();
    group.userStatsData["ana"], group.nodes.resize(map.places.size());
    for (int captured = 1; captured <= 7; ++captured) {
        group.nodes[std::size_t(captured) - 1].capturedBy = "ana";
        group.Count(map);
        EXPECT_EQ(SetRewards::Of(set, episode).explored.at(0).m_quantity, 900 * captured);
    }
}
