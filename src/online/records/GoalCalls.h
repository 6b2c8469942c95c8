#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

struct QV_Goal {  // one level of an achievement
    std::string description;
    TextMap reward, requirements;  // `reward` has "gold"; `requirements` has "operator", "field" and "value"
    FIELDS(description, reward, requirements)
};
struct QV_Achievement {
    std::string id, name, descr;
    bool incremental = true, repeatable = false;
    int total_goals = 0;
    std::vector<QV_Goal> goals;
    FIELDS(id, name, descr, incremental, repeatable, total_goals, goals)
};
struct QV_UserAchievement {
    std::string id, name, descr;
    bool incremental = true, repeatable = false;
    int total_goals = 0;
    double completion = 0;  // of all levels, in percent
    std::vector<QV_Goal> completed_goals;
    std::optional<QV_Goal> next_goal;
    FIELDS(id, name, descr, incremental, repeatable, total_goals, completion, completed_goals, next_goal)
};
struct GetAchievements {
    static constexpr ServiceCall Way{
        .type = GET, .path = "achievements", .answer = "achievements", .inBackground = true};
    using Reply = std::vector<QV_Achievement>;
    FIELDS_SOME()
};
struct GetUserAchievements {
    static constexpr ServiceCall Way{
        .type = GET, .path = "achievements/user/{mode}/{id}", .answer = "achievements", .inBackground = true};
    static constexpr bool IsPublic = true;
    using Reply = std::vector<QV_UserAchievement>;
    UserId user;
    FIELDS(user)
};
// Sends the names of the levels that the player has reached; the service keeps earlier ones.
struct ReportAchievements {
    static constexpr ServiceCall Way{.type = POST, .path = "achievements/user/{mode}/{id}", .inBackground = true};
    using Reply = Done;
    UserId user;
    Repeated goal;
    FIELDS(user, goal)
};

struct QV_Quest {
    std::string id, name, description, image_url, quest_type, start_time, end_time;
    std::string eligibility, rewards;  // in the form in which the live event has them
    std::vector<TextMap> criteria;     // each with the text of one "task"
    bool repeatable = false, deleted = false;
    FIELDS(id, name, description, image_url, quest_type, start_time, end_time, eligibility, rewards, criteria,
           repeatable, deleted)
};
struct QV_UserQuest {
    QV_Quest quest;
    std::string status;  // "active", "in_progress", "complete" or "inactive"
    Amounts progress;    // "tasks": the number of finished tasks
    std::int64_t completion_count = 0;
    FIELDS(quest, status, progress, completion_count)
};
struct GetQuests {
    static constexpr ServiceCall Way{.type = GET, .path = "quests", .answer = "quests", .inBackground = true};
    using Reply = std::vector<QV_Quest>;
    FIELDS_SOME()
};
struct GetUserQuests {
    static constexpr ServiceCall Way{
        .type = GET, .path = "quests/{mode}/{id}", .answer = "user_quests", .inBackground = true};
    static constexpr bool IsPublic = true;
    using Reply = std::vector<QV_UserQuest>;
    UserId user;
    std::string status;  // only quests with this status; empty: all
    FIELDS(user, status)
};
struct UpdateQuestStatus {
    static constexpr ServiceCall Way{
        .type = POST, .path = "quests/{quest}/{mode}/{id}", .answer = "user_quest", .inBackground = true};
    using Reply = QV_UserQuest;
    std::string quest;
    UserId user;
    std::string status;
    FIELDS(quest, user, status)
};
struct ReportQuestProgress {
    static constexpr ServiceCall Way{
        .type = POST, .path = "quests/{quest}/{mode}/{id}/progress", .answer = "user_quest", .inBackground = true};
    using Reply = QV_UserQuest;
    std::string quest;
    UserId user;
    double tasks = 0;
    FIELDS(quest, user, tasks)
};
