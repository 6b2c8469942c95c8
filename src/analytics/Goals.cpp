#include "analytics/PlayerState.h"
#include "analytics/RewardTexts.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Dates.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncRewards.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/EconomyEvents.h"
#include "player/items/InboxMessage.h"
#include "player/items/SeasonPass.h"
#include "player/items/Warehouse.h"
#include "progression/GoalEvents.h"
#include "progression/events/EventData.h"
#include "progression/quests/AchivementBase.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "screens/frame/UIManager.h"
#include "ui/PopUpBase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

namespace QVA {
namespace {

bool HasSeasonPass() { return PlayerData::Instance->m_PlayerInventory->GetSeasonPassOwned(); }

std::string QuestId(const EventData& event) { return Bars("Solo", event.league ? event.league->id : ""); }

// A task that is finished several times at once gives its points several times.
void OnQuest_Sub_Task(const Quest& quest, const TaskBase& task, int completions) {
    bool isDone = completions > 0;
    Send("Quest_Sub_Task", {{0, QuestId(quest.Event())},
                            {1, Bars(task.m_TaskDefn.m_eTaskType, task.TaskDescription())},
                            {3, isDone ? 100.0f : task.TaskProgressVal() * 100},
                            {4, Bars(isDone ? task.m_TaskDefn.m_RwdPoints * completions : 0, quest.m_QuestScore)},
                            {6, isDone ? "Complete" : "InComplete"},
                            {9, GetXPStatus()}});
}

void OnQuest_Complete(const EventData& event) {
    const Quest& quest = *event.m_ThisEventQuest;
    // Also counts tasks that can be repeated forever.
    auto done = std::ranges::count_if(quest.m_QuestTasks, [](const TaskBase& task) { return task.Completions() > 0; });
    auto date = [](std::int64_t time) { return DateTime::FromUnixSeconds(time).Text("MM/dd/yyyy HH:mm"); };
    Send("Quest_Complete", {{0, QuestId(event)},
                            {1, date(event.league->startTimeStamp)},
                            {2, date(event.league->endTimeStamp)},
                            {3, quest.m_QuestTasks.size()},
                            {4, done},
                            {9, GetXPStatus()}});
}

void OnQuestRewards(const EventData& event, bool isMilestone, std::int64_t number, const Rewards& rewards) {
    auto tell = [&](const std::string& name, const std::string& list) {
        if (!list.empty()) SendText(name, fmt::format("{};{}{}", QuestId(event), list, number));
    };
    std::string base = isMilestone ? "Quest_Milestone" : "Quest_Rank";
    tell(base + "_Reward_Others", GetParamList_RewardOthers(rewards));
    // For a rank on the leaderboard, this report's name has a blank.
    tell(base + (isMilestone ? "" : " ") + "_Level_Up_Rewards", GetParamList_RewardLvlUp(rewards));
    tell(base + "_Rank_Up_Rewards", GetParamList_RewardRankUp(rewards));
    SendForMoney("Quest",
                 {{0, QuestId(event)}, {1, number}, {2, isMilestone ? "Milestone" : "Rank"}, {9, GetXPStatus()}},
                 rewards);
}

Places SeasonTask(const Quest& quest, const TaskBase& task) {
    const auto& tasks = quest.m_QuestTasks;
    auto index = std::size_t(task.TaskIndex);
    const TaskBase* next = index + 1 < tasks.size() ? &tasks[index + 1] : nullptr;
    bool isWaiting = next && !next->IsTaskUnlocked();
    return Places({{0, quest.Event().league ? quest.Event().league->id : ""},
                   {1, task.TaskIndex},
                   {2, task.TaskMax()},
                   {3, task.TaskMax()},
                   {5, index == 0 ? "NA" : BoolEvaluator(tasks[index - 1].IsTaskCompleted())},
                   {6, GetXPLevel()},
                   {17, tasks.size()},
                   {18, BoolEvaluator(HasSeasonPass())},
                   {19, isWaiting ? QVAsyncTimer::FormattedTime(next->TimeToUnlock()) : "-1"}},
                  Places::Record);
}

// Describes a reward in five places of the report, beginning with `place`.
void SetReward(Places& places, int place, const RewardItem& item, std::size_t count) {
    places.Set(place, item.m_ItemCategory)
        .Set(place + 1, InboxMessage::GetType1(item.m_ItemCategory, item.m_subType1))
        .Set(place + 2, InboxMessage::GetType2(item.m_ItemCategory, item.m_subType2))
        .Set(place + 3, item.m_quantity)
        .Set(place + 4, count);
}

Places SeasonTaskAndRewards(const Quest& quest, const TaskBase& task) {
    Places places = SeasonTask(quest, task);
    int place = 7;
    for (const Reward* reward : {&task.m_TaskDefn.m_BasicRwds, &task.m_TaskDefn.m_BonusRwds}) {
        if (const RewardItem* first = FirstOf(reward->m_ItemList))
            SetReward(places, place, *first, reward->m_ItemList.size());
        place += 5;
    }
    return places;
}

void OnSeasonTasksUnlocked(const Quest& quest, int before, int now) {
    if (before < 0)
        return Send("Season_Obj_Unlocked_Total", Places({{0, quest.Event().LeagueID()},
                                                         {6, GetXPLevel()},
                                                         {17, quest.m_QuestTasks.size()},
                                                         {18, BoolEvaluator(HasSeasonPass())},
                                                         {21, now}},
                                                        Places::Record));
    for (int i = before; i < now; ++i) {
        const TaskBase& task = quest.m_QuestTasks[std::size_t(i)];
        Send("Season_Obj_Unlocked",
             SeasonTaskAndRewards(quest, task).Set(3, task.TaskCount()).Set(4, BoolEvaluator(task.IsTaskCompleted())));
    }
}

// If the reward contains money, only the money is reported.
void OnSeasonPassRewardClaim(const Quest& quest, const TaskBase& task, bool isBonus, bool byHimself) {
    auto isMoney = [](const RewardItem& item) { return item.IsMoney(); };
    Rewards items = (isBonus ? task.m_TaskDefn.m_BonusRwds : task.m_TaskDefn.m_BasicRwds).m_ItemList;
    if (std::ranges::any_of(items, isMoney)) std::erase_if(items, [&](auto& item) { return !isMoney(item); });
    const char* name = isBonus ? "Season_Obj_Bonus_Reward_Claim" : "Season_Obj_Reg_Reward_Claim";
    for (const RewardItem& item : items) {
        Places places = SeasonTask(quest, task);
        SetReward(places, isBonus ? 12 : 7, item, items.size());
        places.Set(18, BoolEvaluator(quest.HadSeasonPass())).Set(20, byHimself ? "MANUAL" : "AUTO");
        auto currency = eCurrency(item.m_subType1);
        if (!isMoney(item)) Send(name, places);
        else if (currency <= eCurrency::Cash)
            SendText(name, places.Set(25, "Source").Text(), {currency, item.m_quantity});
    }
}

void SeasonPassIcon(bool buys) {
    auto pass = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPass();
    Send("Season_Pass_Icon", Places({{0, buys ? "Get_Pass" : "Info_Pass"},
                                     {2, pass ? pass->m_EndTime - GameClock::Seconds() : 0},
                                     {6, GetXPLevel()}},
                                    Places::Record));
}

void OnObjectives(std::string_view page) {
    const QuestSystemManager& quests = *QuestSystemManager::Instance;
    if (page == "SEASON")
        Send("Season_Quest_Icon", Places({{0, "Season"},
                                          {1, YesNo(quests.GetValidSeasonQuest())},
                                          {6, GetXPLevel()},
                                          {18, YesNo(HasSeasonPass())}},
                                         Places::Record));
    if (page != "QUEST") return;
    SendText("Social", "Quests");
    Send("Season_Quest_Icon",
         Places({{0, "Quest"}, {2, quests.GetAllValidQuests().size()}, {6, GetXPLevel()}}, Places::Record));
}

void OnAchievementCompleted(const AchivementBase& goal) {
    Send("Achievement_Completed",
         {{0, GetCurrentScreen(true)}, {1, goal.AchivementType}, {6, GetXPStatus()}, {7, "Gold"}, {8, goal.goldRwd}});
}

void ProcessLeagueRewards(const List<QV_LeagueRewardData>& places) {
    std::string text;
    for (const auto& place : places)
        if (!place->bIsRewarded)
            text += fmt::format("{}^{}~{}~{}!#", place->league->id, place->lbConfig->id.substr(0, 5), place->you->score,
                                place->you->rank);
    if (!text.empty()) SendText("PROCESS_LEAGUE_REWARDS", text);
}

const Topic goals([] {
    When(GoalEvents::OnTaskProgress, [](const Quest& quest, const TaskBase& task, int completions) {
        if (quest.TypeOfQuest() != eQuestType::SEASON_PASS_QUEST) OnQuest_Sub_Task(quest, task, completions);
        else if (completions > 0) Send("Season_Obj_Completed", SeasonTaskAndRewards(quest, task));
    });
    When(GoalEvents::OnTasksUnlocked, OnSeasonTasksUnlocked);
    When(GoalEvents::OnTaskClaimed, [](const Quest& quest, const TaskBase& task, bool isBonus, bool byHimself) {
        if (quest.TypeOfQuest() == eQuestType::SEASON_PASS_QUEST)
            OnSeasonPassRewardClaim(quest, task, isBonus, byHimself);
    });
    When(GoalEvents::OnMilestoneRewarded, [](EventData& event, int number, const Rewards& rewards) {
        if (event.mode == eGameMode::QUEST) OnQuestRewards(event, true, number, rewards);
    });
    When(EconomyEvents::OnRewardMailed,
         [](const std::string& title, const std::string& id) { SendText("REWARD_TO_INBOX_MR", title + "#" + id); });
    When(QV_AsyncRewards::OnCanProcessLeagueRewards, ProcessLeagueRewards);
    When(GoalEvents::OnPlaceRewarded,
         [](EventData& event, const GoalEvents::PlaceOnBoard& place, const Rewards& rewards) {
             SendText("REWARD_TO_INBOX_RR", fmt::format("{}#{}#{}", event.LeagueID(), place.score, place.rank));
             if (event.mode != eGameMode::QUEST || !event.m_ThisEventQuest) return;
             OnQuest_Complete(event);
             OnQuestRewards(event, false, std::int64_t(place.rank), rewards);
         });
    When(GoalEvents::OnAchieved, OnAchievementCompleted);
    When(PanelMenuObjectivesEvents::OnSeasonPassPressed, SeasonPassIcon);
    When(MenuEvents::OnPageShown, [](std::string_view screen, std::string_view page) {
        if (screen == "OBJECTIVES") OnObjectives(page);
    });
    When(MenuEvents::OnPopupOpened, [](const PopUpBase& popup) {
        if (UIManager::StateMenu() != UIManager::MenuState::OBJECTIVES) return;
        if (popup.Object().name == "PanelPopupEventRewards") SendText("Quest", "Solo;Rewards");
    });
    When(PanelMenuObjectivesEvents::OnQuestBoardPressed, [] { SendText("Quest", "Solo;Leaderboards"); });
});

}  // namespace
}  // namespace QVA
