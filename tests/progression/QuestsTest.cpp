#include "Test.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/items/Reward.h"
#include "player/items/XpLevels.h"
#include "progression/events/EventData.h"
#include "progression/quests/Quest.h"
#include "robots/CharacterDetails.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

constexpr std::int64_t Start = 1767225600, Day = 86400;

// A quest that runs for four weeks, with milestones at 20 and 50 points.
class Quests : public testing::Test {
protected:
    ~Quests() override { GameClock::SetTest(0); }

    static Ptr<QV_League> League(std::string_view kind, std::string_view mission) {
        Ptr<QV_League> league = *engine::FromJson<Ptr<QV_League>>(std::string_view(fmt::format(
            R"({{"league_id": "130001", "name": "Week", "start_time": "2026-01-01 00:00:00",
                 "end_time": "2026-01-29 00:00:00", "start_time_timestamp": {}, "end_time_timestamp": {},
                 "remaining_time": 1000, "config": [
                 {{"config_type": "custom", "config_data": [{{"mode": "QUEST", "subMode": "{}",
                    "missionData": "{}", "progress_lb_tag": "main"}}]}},
                 {{"config_type": "rewards", "config_data": [{{"progressRewards": [
                    {{"cond": "score;>=;20", "rwd": {{"rwItem": "Currency", "subType1": "Cash", "qty": 50}}}},
                    {{"cond": "score;>=;50", "rwd": {{"rwItem": "Currency", "subType1": "Cash", "qty": 70}}}}]}}]}},
                 {{"config_type": "leaderboards", "config_data": [
                    {{"lb_id": "130001001", "lb_description": "main", "lb_field": "session.data['a']"}}]}}]}})",
            Start, Start + 28 * Day, kind, mission)));
        league->SetStatus(QV_LeagueStatus::Started);
        return league;
    }
    static std::unique_ptr<EventData> Make(std::string_view kind, std::string_view mission) {
        return std::make_unique<EventData>(League(kind, mission));
    }
};

using Kind = eQuestTaskTypes;

}  // namespace

TEST_F(Quests, TasksDescribeWhatTheyAskForAndCountOnlyThat) {
    struct {
        std::string task, text;
        TaskEvent fits, doesNot;
    } cases[] = {
        {"1|-1~0~-1~0~-1~-1~-1|0|3~0~0|10|False",
         "Win 3 fights",
         {Kind::FIGHT_WIN_FIGHT_TYPE, {1, 2, 3, 4}},
         {Kind::FIGHT_WIN_AGAINST_OPP}},
        {"1|-1~0~1~1|0|3|10|False",
         "Win 3 fights in Story with 2-Star robots",
         {Kind::FIGHT_WIN_FIGHT_TYPE, {0, 2, 1, 1}},
         {Kind::FIGHT_WIN_FIGHT_TYPE, {0, 2, 2, 1}}},
        {"2|0~-1~-1~-1|0|5", "Level up robots 5 times", {Kind::CHAR_LVL_UP, {1, 2, 3, 4}}, {Kind::CHAR_RANK_UP}},
        {"3|0~-1~-1~-1|0|1", "Rank up a robot", {Kind::CHAR_RANK_UP, {1, 2, 3, 4}}, {Kind::CHAR_LVL_UP}},
        {"5|5|0|2", "Use 2 items: Repair or revive kit", {Kind::USE_ITEM, {5}}, {Kind::USE_ITEM, {6}}},
        {"5|0|0|1", "Use any item", {Kind::USE_ITEM, {6}}, {Kind::USE_ITEM, {4}, 500}},
        {"5|7|0|3", "Use 3 items: Loot case", {Kind::USE_ITEM, {7}}, {Kind::USE_ITEM, {6}}},
        {"5|20|0|2", "Use 2 items: Alliance boost", {Kind::USE_ITEM, {20}}, {Kind::USE_ITEM, {6}}},
        {"9|4~0~-1~-1|0|1",
         "Perform one move: Signature",
         {Kind::PERFORM_SPECIALS, {4, 1, 2, 3}},
         {Kind::PERFORM_SPECIALS, {3, 1, 2, 3}}},
        {"4|10033|0|2", "Open 2 loot cases", {Kind::OPEN_LOOTCASE, {3}}, {Kind::USE_ITEM, {3}}},
        {"10|0~-1~-1|20000~1|0",
         "Deal 20,000 damage",
         {Kind::INFLICT_DAMAGE, {1, 1, 1}, 30},
         {Kind::INFLICT_DAMAGE, {}, 0}},
        {"11||0|-1~0~2",
         "Finish season 1, episode 3 of the Endless League",
         {Kind::COMPLETE_SP_STORY_EPISODE, {-1, 0, 2}},
         {Kind::COMPLETE_SP_STORY_EPISODE, {-1, 0, 1}}}};
    for (auto& c : cases) {
        TaskDefinition task(c.task, eQuestType::NONE);
        EXPECT_EQ(task.Description(), c.text);
        EXPECT_TRUE(task.Counts(c.fits)) << c.task;
        EXPECT_FALSE(task.Counts(c.doesNot)) << c.task;
    }
}

TEST_F(Quests, EachKindOfTaskIsCountedAndHasASentence) {
    for (Kind kind : EnumValues<Kind>()) {
        if (kind == Kind::NONE || kind == Kind::GIFT_ITEM || kind == Kind::MAX) continue;  // no quest asks for gifts
        TaskDefinition task(fmt::format("{}|0~0~0~0|0|1", Number(kind)), eQuestType::NONE);
        EXPECT_TRUE(task.IsCounted()) << "KindOf in TaskDefinition.cpp has no row for " << NameOf(kind);
        EXPECT_FALSE(task.Description().starts_with("INVALID!"))
            << "HeadOf in TaskDefinition.cpp has no sentence for " << NameOf(kind);
    }
}

TEST_F(Quests, ATaskOfAnUnknownKindShowsNoProgress) {
    auto event = Make("NONE", "gifts<Q>7||0|5|10<T>2|0~-1~-1~-1|0|5<Q>0");
    EXPECT_EQ(event->m_ThisEventQuest->m_QuestTasks[0].TaskProgress(), "");
    EXPECT_EQ(event->m_ThisEventQuest->m_QuestTasks[1].TaskProgress(), "0/5");
}

TEST_F(Quests, MilestonesAreRewardedOnceDespiteRestartsAndNewPlans) {
    GameClock::SetTest(Start + Day);
    PlayerData player;
    player.m_XpLevels->m_CurrentXpLevel = 20;
    const char* mission = "weekly<Q>1|-1~0~-1~0|0|3|10~7<T>2|0~-1~-1~-1|0|5|15<Q>0<Q>0<Q>";
    auto event = Make("NONE", mission);
    int paid = 0;
    struct Listener : engine::Tracked {
        ~Listener() { ExpireMark(); }
    } listener;
    EventData::OnProgressLimitCrossed.Add(&listener, [&](EventData& of, const List<RwdData>& reached, int, int now) {
        paid += int(reached.size()), of.paidRewardIndex = now;
    });

    event->m_ThisEventQuest->OnEvent({Kind::FIGHT_WIN_FIGHT_TYPE});
    auto onTheWay = PanelNotificationEvents::GetNotificationsWithTag("OnTheWay");
    ASSERT_EQ(onTheWay.size(), 1u);
    EXPECT_EQ(onTheWay[0].Message, "1/3");
    for (int i = 0; i < 3; ++i) event->m_ThisEventQuest->OnEvent({Kind::FIGHT_WIN_FIGHT_TYPE});
    event->m_ThisEventQuest->OnEvent({Kind::CHAR_LVL_UP, {}, 12});  // completes the task twice, and two levels are left
    EXPECT_EQ(event->m_ThisEventQuest->m_QuestScore, 40);
    auto told = PanelNotificationEvents::GetNotificationsWithTag("CHAR_LVL_UP_weekly_1");
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].Message, "[00FF00]+30 points");
    EXPECT_EQ(event->m_ThisEventQuest->m_QuestTasks[1].TaskCount(), 2);
    event->m_ThisEventQuest->Settle();
    EXPECT_EQ(paid, 1);
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("CHAR_LVL_UP_weekly_1").empty())
        << "the reward's popup replaces the notice";

    // The game was killed. The plan is read again, and then once more with a new task.
    Json saved = event->GetSaveProgressData();
    event = Make("NONE", mission);
    event->LoadSaved(saved);
    event->CopyFrom(event->league);
    EXPECT_EQ(event->m_ThisEventQuest->m_QuestTasks.size(), 2u);
    event->CopyFrom(League("NONE", "weekly<Q>1|-1~0~-1~0|0|3|10<T>2|0~-1~-1~-1|0|5|15<T>4|10033|0|1|5<Q>0<Q>0<Q>"));
    Quest& quest = *event->m_ThisEventQuest;
    ASSERT_EQ(quest.m_QuestTasks.size(), 3u);
    EXPECT_EQ(quest.m_QuestTasks[0].TaskCount(), 1);
    quest.OnEvent({Kind::OPEN_LOOTCASE, {1}});
    quest.OnEvent({Kind::CHAR_LVL_UP, {}, 3});
    EXPECT_EQ(quest.m_QuestScore, 60);

    // The quest ends during a fight. What was done before counts, and nothing after it.
    GameClock::SetTest(Start + 29 * Day);
    event->league->Update(2000);
    quest.OnEvent({Kind::OPEN_LOOTCASE, {1}});
    EXPECT_EQ(quest.m_QuestScore, 60);
    quest.Settle();
    quest.Settle();
    EXPECT_EQ(paid, 2);
}

// A player may have played for weeks without an account. Then all points arrive at once.
TEST_F(Quests, TheFirstPointsCanReachSeveralMilestones) {
    GameClock::SetTest(Start + Day);
    PlayerData player;
    auto event = Make("NONE", "weekly<Q>1|-1~0~-1~0|0|3|10<Q>0<Q>0<Q>");
    for (int i = 0; i < 18; ++i) event->m_ThisEventQuest->OnEvent({Kind::FIGHT_WIN_FIGHT_TYPE});
    std::size_t paid = 0;
    struct Listener : engine::Tracked {
        ~Listener() { ExpireMark(); }
    } listener;
    EventData::OnProgressLimitCrossed.Add(
        &listener, [&](EventData&, const List<RwdData>& reached, int, int) { paid += reached.size(); });
    event->m_ThisEventQuest->Settle();
    EXPECT_EQ(paid, 2u) << "with " << event->Score() << " points";
}

TEST_F(Quests, TasksOfASeasonAreUnlockedDayByDayAndRewardedOnce) {
    GameClock::SetTest(Start + Day + 10);
    std::string goal = "4|10033|0|1|0|False|4#0#-1#5|4#0#-1#10";
    auto event = Make("SEASON_PASS_QUEST", fmt::format("season<Q>{0}<T>{0}<T>{0}<Q>0<Q>86400<Q>", goal));
    Quest& quest = *event->m_ThisEventQuest;
    quest.OnEvent({Kind::OPEN_LOOTCASE, {1}});
    EXPECT_TRUE(quest.m_QuestTasks[1].IsTaskCompleted());
    EXPECT_FALSE(quest.m_QuestTasks[2].IsTaskUnlocked() || quest.m_QuestTasks[2].IsTaskCompleted());
    EXPECT_EQ(quest.m_QuestTasks[2].TimeToUnlock(), Day - 10);
    EXPECT_EQ(quest.GetClaimCount(false), 2);
    EXPECT_EQ(quest.GetClaimCount(true), 4);
    ASSERT_TRUE(quest.GetClaimReward(1, true));
    EXPECT_EQ(quest.GetClaimReward(1, true)->at(0).m_quantity, 10);
    EXPECT_TRUE(quest.AttemptClaimReward(1, false));
    EXPECT_FALSE(quest.AttemptClaimReward(1, false)) << "claimed before";
    EXPECT_FALSE(quest.AttemptClaimReward(2, false)) << "not completed";
}

TEST_F(Quests, ATaskCompletedEarlyIsRewardedWhenItIsUnlocked) {
    GameClock::SetTest(Start + 10);
    const char* goals = "season<Q>5|4|0|100|0|False|4#0#-1#5<T>5|4|0|200|0|False|4#0#-1#5<Q>1<Q>86400<Q>";
    auto event = Make("SEASON_PASS_QUEST", goals);
    Quest& quest = *event->m_ThisEventQuest;
    quest.OnEvent({Kind::USE_ITEM, {4}, 1000});
    EXPECT_TRUE(quest.m_QuestTasks[1].IsTaskCompleted());
    EXPECT_EQ(quest.GetClaimCount(false), 1);
    EXPECT_FALSE(quest.GetClaimReward(1, false)) << "it is still locked";
    GameClock::SetTest(Start + Day + 10);
    EXPECT_EQ(quest.GetClaimCount(false), 2);
}

TEST_F(Quests, ATaskToFinishOneEpisodeIsSavedWithoutACounter) {
    GameClock::SetTest(Start + 10);
    auto event = Make("SINGLE_OBJ_QUEST", "day<Q>11||0|-1~0~2|0|False|4#0#-1#10<Q>0<Q>0<Q>");
    TaskBase& task = event->m_ThisEventQuest->m_QuestTasks[0];
    event->m_ThisEventQuest->OnEvent({Kind::COMPLETE_SP_STORY_EPISODE, {-1, 0, 2}});
    EXPECT_EQ(task.Pack(), "1,0,0");
    task.LoadData("3,1");
    EXPECT_TRUE(task.Completions() == 3 && task.IsClaimed(false));
    task.LoadData("0,1,0,0");  // a text with the counter that other tasks have
    EXPECT_TRUE(task.Completions() == 1 && !task.IsClaimed(false));
}

TEST_F(Quests, ALockedTaskAlreadyCountsOverdrivesButNotLevels) {
    GameClock::SetTest(Start + 10);
    auto event =
        Make("SEASON_PASS_QUEST", "season<Q>2|0~-1~-1~-1|0|2<T>2|0~-1~-1~-1|0|2<T>6|0~-1~-1~-1|0|2<Q>0<Q>86400<Q>");
    Quest& quest = *event->m_ThisEventQuest;
    quest.OnEvent({Kind::OVERDRIVE_CHAR, {1, 2, 3, 4}});
    quest.OnEvent({Kind::CHAR_LVL_UP, {1, 2, 3, 4}});
    EXPECT_EQ(quest.m_QuestTasks[2].TaskCount(), 1);
    EXPECT_EQ(quest.m_QuestTasks[1].TaskCount(), 0) << "a locked task doesn't count levels";
    GameClock::SetTest(Start + 2 * Day + 10);
    quest.OnEvent({Kind::OVERDRIVE_CHAR, {1, 2, 3, 4}});
    EXPECT_TRUE(quest.m_QuestTasks[2].IsTaskCompleted());
}

TEST_F(Quests, ATaskAsksForFightsIfNoRobotCanBeUpgraded) {
    GameClock::SetTest(Start + 10);
    PlayerData player;
    const char* goals = "season<Q>2|0~-1~-1~-1|0|11<T>3|0~-1~-1~-1|0|2<T>6|0~-1~-1~-1|0|2<Q>0<Q>0<Q>";
    auto event = Make("SEASON_PASS_QUEST", goals);
    auto asked = [&event] {
        event->m_ThisEventQuest->Settle();
        std::vector<std::string> texts;
        for (const TaskBase& task : event->m_ThisEventQuest->m_QuestTasks) texts.push_back(task.TaskDescription());
        return texts;
    };
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
    const auto upgrades = asked();
    EXPECT_EQ(upgrades[0], "Level up robots 11 times");
    event->m_ThisEventQuest->OnEvent({Kind::CHAR_LVL_UP, {}, 4});

    player.GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_2)->InitCharacterDetailsForMaxRankAndLevel();
    const std::vector<std::string> fights{"Win 11 fights", "Win 2 fights", upgrades[2]};
    EXPECT_EQ(asked(), fights) << "overdrive is still possible";
    Json saved = event->GetSaveProgressData();
    event = Make("SEASON_PASS_QUEST", goals);
    event->LoadSaved(saved);
    player.AddedCharactersToOwnedList(eCharacterNames::Krillo, eRarity::STAR_2, 1);
    EXPECT_EQ(asked(), fights) << "a new robot doesn't change the tasks again";
    for (int i = 0; i < 7; ++i) event->m_ThisEventQuest->OnEvent({Kind::FIGHT_WIN_FIGHT_TYPE, {1, 2, 3, 4}});
    EXPECT_TRUE(event->m_ThisEventQuest->m_QuestTasks[0].IsTaskCompleted()) << "earlier levels count";

    player.m_XpLevels->m_CurrentXpLevel = 20;
    event = Make("NONE", "weekly<Q>2|0~-1~-1~-1|0|5|15<Q>0<Q>0<Q>");
    event->m_ThisEventQuest->OnEvent({Kind::CHAR_LVL_UP, {}, 5});
    EXPECT_EQ(event->m_ThisEventQuest->m_QuestTasks[0].Completions(), 1);
    player.GetOwnedCharacterDetails(eCharacterNames::Krillo, eRarity::STAR_2)->InitCharacterDetailsForMaxRankAndLevel();
    EXPECT_EQ(asked()[0], "Level up robots 5 times") << "a task that has given points isn't replaced";
    EXPECT_EQ(event->m_ThisEventQuest->m_QuestTasks[0].Completions(), 1);
}

TEST_F(Quests, TasksFitTheRobotsThatThePlayerOwns) {
    GameClock::SetTest(Start + 10);
    PlayerData player;
    const char* goals =
        "day<Q>1|-1~4~-1~1|0|2|5<T>1|-1~2~-1~0|0|2|5<T>0|4~-1~0|0|2|5<T>9|0~0~1~-1|0|3|5<T>2|4~-1~-1~-1|0|2|5<Q>0<Q>0<"
        "Q>";
    auto event = Make("NONE", goals);
    auto asked = [&event] {
        event->m_ThisEventQuest->Settle();
        std::vector<std::string> texts;
        for (const TaskBase& task : event->m_ThisEventQuest->m_QuestTasks) texts.push_back(task.TaskDescription());
        return texts;
    };
    const auto planned = asked();
    EXPECT_EQ(planned[0], "Win 2 fights in Story with Combat robots") << "without any robot, the task stays";
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_1, 1);
    const CharacterDetails& own = *player.AllCharacters().at(0);
    ASSERT_NE(own.m_characterColors, eCharacterColors::COMBAT);
    const auto fitting = asked();
    EXPECT_EQ(fitting[0], "Win 2 fights in Story");
    EXPECT_EQ(fitting[1] == planned[1], own.m_characterColors == eCharacterColors::SCRAPYARD);
    EXPECT_EQ(fitting[2], planned[2]) << "this condition is about the opponent";
    EXPECT_EQ(fitting[3], "Perform 3 special moves");
    EXPECT_EQ(fitting[4], "Win 2 fights");
    Json saved = event->GetSaveProgressData();
    event = Make("NONE", goals);
    event->LoadSaved(saved);
    EXPECT_EQ(asked(), fitting);
}
