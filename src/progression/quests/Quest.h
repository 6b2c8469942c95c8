#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Tracked.h"
#include "player/QuestCallbackManager.h"
#include "progression/quests/TaskBase.h"

class EventData;

// The tasks of a live event, and the player's progress in them. The event's plan has them as text:
//
//   id<Q>task<T>task<Q>1: all tasks count the same thing, up to rising targets<Q>seconds between the tasks' openings
//
// Quests of type NONE collect points, and the event's milestones give the rewards. In other quests, each task has a
// reward of its own.
class Quest : public engine::Tracked {
public:
    explicit Quest(EventData& event);
    ~Quest() { ExpireMark(); }

    // Whether the player's level has opened the quests; what the player does counts for them even before.
    static bool AreShown();

    // Builds the event's quest, or builds it again if the tasks in the event's settings have changed. The player's
    // progress stays.
    static void Refresh(EventData& event);

    const std::string& Id() const { return m_strQuestID; }
    eQuestType TypeOfQuest() const { return m_eQuestType; }
    bool IsSingleTask() const { return m_eQuestType != eQuestType::NONE; }
    EventData& Event() const { return event_; }

    std::vector<TaskBase> m_QuestTasks;
    double m_QuestScore = 0;
    bool m_QuestVisited = false;
    bool IsDone() const;
    std::int64_t SecondsLeft() const;  // until the end of the event
    bool HadSeasonPass() const { return m_IsSeasonPassApplied; }

    void OnEvent(const TaskEvent& event);
    bool GetSumProgressValid(int count) const;
    bool CanProcessTask(const TaskBase& task) const;

    int GetClaimCount(bool passOwned) const;
    const std::vector<RewardItem>* GetClaimReward(int index, bool isBonus) const;  // null if there is nothing to claim
    bool AttemptClaimReward(int index, bool isBonus);  // marks the reward as taken; the caller gives it

    // Gives the rewards that are due, sends the score to the service, and saves.
    void Settle();
    void MarkVisited();

    std::string Pack() const;  // "points#seen;task|task;pass"
    void LoadData(std::string_view text);

private:
    bool IsRunning() const;
    void Progressed(TaskBase& task, int completions);
    void ReplaceImpossibleTasks();
    void AutoClaimSingleObjRwds();
    void GiveUnclaimedSeasonRwds();
    void TellUnlocked();
    void UpdateScore();
    void ForgetNotices() const;
    void SendScore();

    EventData& event_;
    std::string m_strQuestID, plan_;
    eQuestType m_eQuestType;
    bool m_IsProgressive = false;
    bool m_IsSeasonPassApplied = false;  // the player had the pass while the season ran
    bool isDirty_ = false, isSending_ = false;
    // A score from the leaderboard was taken over, or points were sent to it; later scores are ignored.
    bool isBoardKnown_ = false;
    int unlocked_ = -1;     // number of a season's unlocked tasks; -1 before the first check
    double sentScore_ = 0;  // the score that the leaderboard has
    double asked_ = 0;      // points that are on their way to the leaderboard
    std::string askedAs_;   // id of the request that sends the points `asked_`
};
