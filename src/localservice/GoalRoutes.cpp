#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Calendar.h"
#include "online/records/GoalCalls.h"

namespace localservice {
namespace {

// Removes the number of the level from the end of an achievement's name.
std::string KindOf(const std::string& level) { return level.substr(0, level.find_last_not_of("0123456789") + 1); }

const std::vector<QV_Achievement>& Achievements() {
    static const std::vector<QV_Achievement> all = [] {
        std::vector<QV_Achievement> kinds;
        const Json content = OwnContent("../25_Achievements/AchievementConfigData");  // the game's own file
        for (const Json& level : content["m_lstAchievements"].Items()) {
            std::string name = level["type"].Text(), kind = KindOf(name);
            auto known = std::ranges::find(kinds, kind, &QV_Achievement::id);
            if (known == kinds.end()) known = kinds.insert(kinds.end(), QV_Achievement{.id = kind, .name = kind});
            known->goals.push_back({name,
                                    {{"gold", level["goldRwd"].Text()}},
                                    {{"operator", ">="}, {"field", kind}, {"value", level["threshold"].Text()}}});
            known->total_goals = int(known->goals.size());
        }
        return kinds;
    }();
    return all;
}

std::vector<QV_Achievement> AllAchievements(State&, const GetAchievements&) { return Achievements(); }

std::vector<QV_UserAchievement> AchievementsOf(State& state, const GetUserAchievements& call) {
    const Json reached = state.store.Get("achieved/" + state.Account(call.user));
    std::vector<QV_UserAchievement> all;
    for (const QV_Achievement& kind : Achievements()) {
        QV_UserAchievement& his = all.emplace_back(
            QV_UserAchievement{.id = kind.id, .name = kind.name, .descr = kind.descr, .total_goals = kind.total_goals});
        for (const QV_Goal& goal : kind.goals)
            if (reached.Has(goal.description)) his.completed_goals.push_back(goal);
            else if (!his.next_goal) his.next_goal = goal;
        his.completion = 100.0 * double(his.completed_goals.size()) / double(kind.goals.size());
    }
    return all;
}

Done KeepAchievements(State& state, const ReportAchievements& call) {
    std::string key = "achieved/" + state.Account(call.user);
    Json reached = state.store.Get(key);
    if (!reached) reached = Json::Object();
    for (const QV_Achievement& kind : Achievements())
        for (const QV_Goal& goal : kind.goals)
            if (std::ranges::count(call.goal, goal.description) && !reached.Has(goal.description))
                reached.Set(goal.description, state.now());
    if (reached != state.store.Get(key)) state.store.Put(key, reached);
    return {};
}

std::string Printed(const Json& told) { return told ? PrintJson(told) : ""; }

// `quest_type` stays empty if the event isn't a quest.
QV_Quest QuestOf(const State& state, const Turn& turn) {
    QV_Quest quest{.id = turn.Id(),
                   .name = turn.plan["name"].Text(),
                   .description = turn.plan["description"].Text(),
                   .image_url = turn.plan["image_url"].Text(),
                   .start_time = state.Date(turn.start),
                   .end_time = state.Date(turn.end)};
    for (const Json& block : turn.plan["config"].Items()) {
        const Json& told = block["config_data"][0];
        if (block["config_type"].Text() == "rewards") quest.rewards = Printed(told);
        if (block["config_type"].Text() != "custom" || told["mode"].Text() != "QUEST") continue;
        quest.quest_type = told["subMode"].Text("QUEST");
        quest.eligibility = Printed(told["modeData"]["eligibility"]);
        std::vector<std::string> parts = Split(told["missionData"].Text(), "<Q>");
        if (parts.size() < 2) continue;
        for (const std::string& task : Split(parts[1], "<T>")) quest.criteria.push_back({{"task", task}});
    }
    return quest;
}

std::vector<QV_Quest> RunningQuests(State& state, const GetQuests&) {
    std::vector<QV_Quest> quests;
    for (const Turn& turn : TurnsBetween(state, state.now() + 1, state.now()))
        if (QV_Quest quest = QuestOf(state, turn); !quest.quest_type.empty()) quests.push_back(quest);
    return quests;
}

std::string QuestKey(const std::string& number, const std::string& quest) { return "quest/" + number + "/" + quest; }

void Follow(QV_UserQuest& his, const Json& kept) {
    his.status = kept["status"].Text(his.status);
    his.completion_count = kept["times"].Long();
    his.progress["tasks"] = kept["tasks"].Double();
}
// Refuses an unknown quest.
QV_UserQuest UserQuest(State& state, const std::string& number, const std::string& id) {
    QV_UserQuest his{.quest = QuestOf(state, FindTurn(state, id)), .status = "active"};
    if (his.quest.quest_type.empty()) throw Refusal{-210001, "E_NO_QUEST", "there is no such quest"};
    Follow(his, state.store.Get(QuestKey(number, id)));
    return his;
}
// If the calendar doesn't have the quest any more, only its id and the player's progress are returned.
QV_UserQuest KeptQuest(State& state, const std::string& number, const std::string& id) try {
    return UserQuest(state, number, id);
} catch (const Refusal&) {
    QV_UserQuest his{.quest = {.id = id}, .status = "active"};
    Follow(his, state.store.Get(QuestKey(number, id)));
    return his;
}
void Keep(State& state, const std::string& number, const QV_UserQuest& his) {
    state.store.Put(QuestKey(number, his.quest.id), Json::Object({{"status", his.status},
                                                                  {"times", his.completion_count},
                                                                  {"tasks", *his.progress.Find("tasks")}}));
}

// No game reports the progress of bots, so it is calculated from their level.
std::vector<QV_UserQuest> QuestsOfOwn(State& state, const std::string& number) {
    std::vector<QV_Quest> running = RunningQuests(state, {});
    int level = state.LevelOf(number);
    QV_UserQuest his{.status = "in_progress"};
    if (!running.empty()) his.quest = running.front();
    his.progress["tasks"] = level * ChanceOf("tasks " + number).Range(5, 15);
    return {his};
}

std::vector<QV_UserQuest> QuestsOf(State& state, const GetUserQuests& call) {
    std::string number = state.Account(call.user), his = QuestKey(number, "");
    std::vector<QV_UserQuest> all;
    if (state.IsBot(number)) all = QuestsOfOwn(state, number);
    for (auto& [key, kept] : state.store.Below(his)) all.push_back(KeptQuest(state, number, key.substr(his.size())));
    if (!call.status.empty()) std::erase_if(all, [&](auto& quest) { return quest.status != call.status; });
    return all;
}

QV_UserQuest SetStatus(State& state, const UpdateQuestStatus& call) {
    constexpr std::string_view known[] = {"complete", "active", "in_progress", "inactive"};
    if (!std::ranges::count(known, call.status)) throw Refusal{-210002, "E_BAD_STATUS", "no status of a quest"};
    std::string number = state.Account(call.user);
    QV_UserQuest his = UserQuest(state, number, call.quest);
    bool isDone = call.status == "complete" && his.status != call.status;
    his.completion_count += isDone, his.status = call.status;
    Keep(state, number, his);
    return his;
}

// A game reports the total, so it doesn't matter if a call comes twice.
QV_UserQuest SetProgress(State& state, const ReportQuestProgress& call) {
    std::string number = state.Account(call.user);
    QV_UserQuest his = UserQuest(state, number, call.quest);
    double& tasks = his.progress["tasks"];
    tasks = std::max(tasks, call.tasks);
    if (his.status == "active") his.status = "in_progress";
    Keep(state, number, his);
    return his;
}

}  // namespace

const std::vector<Route>& GoalRoutes() {
    static const std::vector<Route> routes{
        On<AllAchievements>(), On<AchievementsOf>(), On<KeepAchievements>(), On<RunningQuests>(),
        On<QuestsOf>(),        On<SetStatus>(),      On<SetProgress>(),
    };
    return routes;
}

}  // namespace localservice
