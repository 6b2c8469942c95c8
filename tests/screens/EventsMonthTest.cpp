// Players who come back every day, every third day, and once after four weeks. Each of them can play the live events
// and gets their prizes.
#include <map>

#include "OnService.h"
#include "config/inbox/Inbox.h"
#include "config/inbox/Reward.h"
#include "engine/base/Worker.h"
#include "online/Asked.h"
#include "online/records/GoalCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Session.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/items/InboxMessage.h"
#include "player/items/PlayerWallet.h"
#include "player/items/SeasonPass.h"
#include "player/items/Warehouse.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "progression/versus/PvPSeasons.h"
#include "save/PlayerSaveData.h"

namespace {

constexpr std::int64_t Day = 86400;
using S = QV_AsyncMultiplayer;

class EventVisits : public OnService {
protected:
    static EventManager& Events() { return *EventManager::Instance; }
    bool Sync() {
        return Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); });
    }
    bool ComeBack(std::int64_t seconds) {
        now += seconds;
        return StartAgain() &&
               RunUntil([] { return !Events().GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started).empty(); }, 30);
    }
    // The game looks for prizes some seconds after it has loaded the events, and gives them a little later.
    void WaitForPrizes() {
        for (int i = 0; i < 3; ++i) {
            now += 25;
            ASSERT_TRUE(Sync());
            ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 20));
            engine::RunFrames(100);
        }
    }
    void TakePrizes() {
        WaitForPrizes();
        for (auto& message : Inbox::GetAllRewardList()) {
            if (!message->uniqueIdForDev.ends_with("RR")) continue;
            ++prizes[message->uniqueIdForDev.substr(0, message->uniqueIdForDev.size() - 2)];
            message->SetIsRewardCollected(true);
        }
    }
    // Restarts the game as if it had been killed after it gave the prizes, but before it saved them.
    void WaitForPrizesAndKill() {
        std::string save = Files::DataFolder() + "/player.save", before = Files::Read(save).Or({});
        WaitForPrizes();
        engine::Reset();
        engine::FileWriter::Flush();
        ASSERT_TRUE(Files::WriteWhole(save, before));
        ASSERT_TRUE(ComeBack(0));
    }
    void PlayMap(Ptr<EventData> event) {
        SCOPED_TRACE(event->league->name);
        ASSERT_TRUE(Events().SelectEvent(event));
        ASSERT_TRUE(event->IsPlayerLevelEligible());
        ASSERT_TRUE(event->m_PvEMode);
        PvEProgressionData& place = *event->m_PvEMode;
        int difficulty = 0;
        while (event->m_episodeData->IsDifficultyValid(difficulty) &&
               place.GetDifficultyStatus(difficulty) == eStatus::COMPLETED)
            ++difficulty;
        if (!event->m_episodeData->IsDifficultyValid(difficulty)) return;
        int before = place.GetCompletions(difficulty);
        place.EnterDifficulty(difficulty);
        for (bool goesOn = true; goesOn;) {
            ASSERT_TRUE(place.GetNodePlayable(place.m_currentNodeIndex));
            goesOn = place.FinishNode();
        }
        EXPECT_EQ(place.GetCompletions(difficulty), before + 1);
    }
    void Compete(Ptr<EventData> event) {
        SCOPED_TRACE(event->league->name);
        ASSERT_TRUE(Events().SelectEvent(event));
        auto board = event->GetLeaderboard(event->Role(EventBoard::Ranked).lb_id);
        ASSERT_TRUE(board);
        PostBoardScore(event->league, *board, 100000, Events().Follow(event, 0));
        won[event->LeagueID()] = 1;
    }
    void PlayAll() {
        EXPECT_TRUE(Warehouse::Instance().MySeasonPassCollection->GetSeasonPassActive());
        for (auto& event : Events().GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started)) PlayMap(event);
        for (eGameMode mode : {eGameMode::PVP_EVENT, eGameMode::PVP_SEASONS})
            for (auto& event : Events().GetEvents(mode, QV_LeagueStatus::Started)) Compete(event);
        List<EventData> quests = Events().GetEvents(eGameMode::QUEST, QV_LeagueStatus::Started);
        EXPECT_EQ(quests.size(), 3u) << "for the day, the week and the season";
        for (auto& event : quests) EXPECT_TRUE(event->m_ThisEventQuest) << event->league->name;
        ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 20));
        PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
        ASSERT_TRUE(RunUntil([] { return !PlayerSaveData::Instance->IsSending(); }, 20));
    }

    std::map<std::string, int> won, prizes;  // by event: 1 if the player has competed in it; how many prizes have come
};
struct KilledRun : EventVisits {};
struct EventsMonth : EventVisits, testing::WithParamInterface<int> {};  // parameter: days between two visits

}  // namespace

TEST_P(EventsMonth, EveryEventCanBePlayedAndEveryPrizeComesOnce) {
    ASSERT_TRUE(OpenEvents(60));
    PlayAll();
    for (int day = 0; day < 28; day += GetParam()) {
        SCOPED_TRACE(day);
        ASSERT_TRUE(ComeBack(GetParam() * Day));
        if (GetParam() == 28) WaitForPrizesAndKill();
        TakePrizes();
        PlayAll();
        if (HasFatalFailure()) return;
    }
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(ComeBack(30 * Day));
        TakePrizes();
    }
    EXPECT_GE(won.size(), 2u);
    EXPECT_EQ(prizes, won);
}
INSTANTIATE_TEST_SUITE_P(Daily, EventsMonth, testing::Values(1));
INSTANTIATE_TEST_SUITE_P(EveryThirdDay, EventsMonth, testing::Values(3));
INSTANTIATE_TEST_SUITE_P(AfterFourWeeks, EventsMonth, testing::Values(28));

TEST_F(EventVisits, TheFinalRankIsReportedEvenIfItBringsNoPrize) {
    ASSERT_TRUE(OpenEvents());
    Ptr<EventData> season = PvPSeasons::Active();
    ASSERT_TRUE(season);
    PvPSeasons::Add(3);
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 20));
    ASSERT_TRUE(ComeBack(season->league->endTimeStamp - now + 60));
    for (int visit = 0; visit < 2; ++visit) {
        WaitForPrizes();
        std::vector<InboxMessage> letters = InboxMessage::All();
        std::erase_if(letters, [&](auto& one) { return one.m_RefRewardMsg->rewardName != season->league->name; });
        ASSERT_EQ(letters.size(), 1u);
        EXPECT_TRUE(letters[0].m_RefRewardMsg->description.starts_with("3 points: place "));
        EXPECT_FALSE(letters[0].RewardValid()) << letters[0].m_RefRewardMsg->description;
        ASSERT_TRUE(ComeBack(0));
    }
}

// The player hasn't claimed the rewards of the season's goals, and the season ended long ago.
TEST_F(EventVisits, RewardsOfGoalsAreGivenHoweverLateThePlayerReturns) {
    ASSERT_TRUE(OpenEvents());
    QuestSystemManager& quests = *QuestSystemManager::Instance;
    ASSERT_TRUE(RunUntil([&] { return quests.GetValidSeasonQuest(); }, 10));
    Quest& season = *quests.GetValidSeasonQuest();
    ASSERT_TRUE(RunUntil([&] { return season.Event().bIsSelected; }, 3)) << "every player takes part";
    for (int i = 0; i < season.m_QuestTasks[0].TaskMax(); ++i) season.OnEvent({eQuestTaskTypes::FIGHT_WIN_FIGHT_TYPE});
    PlayAll();
    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    ASSERT_GE(season.GetClaimCount(false), 1);
    for (int day = 0; day < int(season.m_QuestTasks.size()); ++day)
        if (auto* reward = season.GetClaimReward(day, false))
            for (const RewardItem& item : *reward) gold += item.IsMoney(eCurrency::Gold) ? item.m_quantity : 0;
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(ComeBack(40 * Day));
        WaitForPrizes();
        EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold);
    }
}

// The program is killed right after the player has reached two goals: their rewards weren't given yet, and the service
// hasn't heard of the goals.
TEST_F(KilledRun, GoalsReachedBeforeTheProgramIsKilledCountOnce) {
    // With this switch off, results for goals also enter the player's history at the service, where this test reads
    // them.
    *Files::WriteWhole(offered + "/variables.json", R"({"OB_TEMP_SESSION_ENABLED": "0"})");
    ASSERT_TRUE(OpenEvents());
    auto find = [](eQuestType kind) {
        for (auto& event : Events().GetEvents(eGameMode::QUEST, QV_LeagueStatus::Started))
            if (event->objQuestMode == kind && event->bIsSelected) return event;
        return Ptr<EventData>();
    };
    ASSERT_TRUE(RunUntil([&] { return find(eQuestType::SINGLE_OBJ_QUEST) && find(eQuestType::NONE); }, 10));
    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    SetOnlineForTests(false);  // the service doesn't hear of the goals
    for (eQuestType kind : {eQuestType::SINGLE_OBJ_QUEST, eQuestType::NONE}) {
        Quest& quest = *find(kind)->m_ThisEventQuest;
        const TaskDefinition& goal = quest.m_QuestTasks[0].m_TaskDefn;
        quest.OnEvent({goal.m_eTaskType, goal.m_EnumParam, goal.Target()});
    }
    SetOnlineForTests({});
    for (int run = 0; run < 3; ++run) {
        PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
        engine::Worker::Wait();
        ASSERT_TRUE(StartAgain());
        EXPECT_TRUE(RunUntil([&] { return PlayerData::Instance->m_wallet->Gold() >= gold + 10; }, 10));
    }
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 10) << "the reward of the daily goal, once";
    std::size_t told = 0;
    for (int i = 0; i < 20 && told < 2; ++i, engine::RunFrames(30)) told = Asked(GetUserQuests{S::Me()})->size();
    EXPECT_EQ(told, 2u) << "both goals are announced to others";
    Ptr<EventData> week = find(eQuestType::NONE);
    ASSERT_TRUE(week);
    auto isOnBoard = [&] {
        auto board = week->GetLeaderboard(week->GetSessionBased_lb_id());
        return board && board->you && board->you->score == 10;
    };
    for (int i = 0; i < 10 && !isOnBoard(); ++i) {
        Events().GetLeaderboards(*week);
        engine::RunFrames(60);
    }
    EXPECT_TRUE(isOnBoard());
    auto sent = Asked(GetSessions{.user = S::Me()});
    ASSERT_TRUE(sent && !sent->data.empty());
    EXPECT_EQ(sent->data[0]->gameType, "QUEST") << "from every machine";
}

TEST_F(EventVisits, AnotherMachineGoesOnWhereThePlayerWas) {
    ASSERT_TRUE(OpenEvents());
    PlayAll();
    auto played = [] {
        std::map<std::string, std::pair<int, int>> maps;
        for (auto& event : Events().GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started)) {
            Events().LoadPVE_EventEpisodeData(*event);
            const PvEProgressionData& place = *event->m_PvEMode;
            maps[event->league->name] = {place.GetTotalCompletions(), place.m_currentNodeIndex};
        }
        return maps;
    };
    auto before = played();
    engine::Reset();
    ForgetEverything();
    S::SaveLogin("Rusty", "", QV_Login_Type::UserName);
    ASSERT_TRUE(Start());
    ASSERT_TRUE(RunUntil([&] { return played().size() == before.size(); }, 30));
    EXPECT_EQ(played(), before);
    EXPECT_EQ(before.begin()->second.first, 1);
}
