#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Tracked.h"
#include "player/QuestCallbackManager.h"
#include "progression/quests/TaskBase.h"

class EventData;

// The tasks of a live event, and what the player has done of them. The event's plan holds them as text:
//
//   id<Q>task<T>task<Q>1: all tasks count the same, with rising targets<Q>seconds from one task's opening to the next
//
// Quests of no kind gather points; the event's milestones pay for them. Of the others each task pays by itself.
class Quest : public engine::Tracked {
public:
    explicit Quest(EventData& event);
    ~Quest() { ExpireMark(); }

    // The event's own quest, made anew when its plan has changed; what the player has done stays.
    static void Refresh(EventData& event);

    const std::string& Id() const { return m_strQuestID; }
    eQuestType TypeOfQuest() const { return m_eQuestType; }
    bool IsSingleTask() const { return m_eQuestType != eQuestType::NONE; }
    EventData& Event() const { return event_; }

    std::vector<TaskBase> m_QuestTasks;
    double m_QuestScore = 0;
    bool m_QuestVisited = false;       // the player has seen it
    bool IsDone() const;               // nothing is left to do in it
    std::int64_t SecondsLeft() const;  // by the clock that opens its tasks
    bool HadSeasonPass() const { return m_IsSeasonPassApplied; }

    void OnEvent(const TaskEvent& event);
    bool GetSumProgressValid(int count) const;  // a task that is still closed counts along

    int GetClaimCount(bool passOwned) const;
    const std::vector<RewardItem>* GetClaimReward(int index, bool isBonus) const;  // null when there is none to take
    bool AttemptClaimReward(int index, bool isBonus);  // marks it as taken; the caller gives it

    // Gives what is due, tells the service, and saves: in the menu soon after a change, else when the fight is over.
    void Settle();
    void MarkVisited();

    std::string Pack() const;  // "points#seen;task|task;pass"
    void LoadData(std::string_view text);

    // --- for its tasks
    void AddPoints(int points, int completions);
    void OnTaskChanged(const TaskBase& task);

private:
    bool IsRunning() const;
    void ReplaceImpossibleTasks();
    void AutoClaimSingleObjRwds();
    void GiveUnclaimedSeasonRwds();
    void TellUnlocked();
    void UpdateScore();
    void ForgetNotices() const;
    void SendScore();

    EventData& event_;  // it owns the quest
    std::string m_strQuestID, plan_;
    eQuestType m_eQuestType;
    bool m_IsProgressive = false;
    bool m_IsSeasonPassApplied = false;  // the player had the pass while the season ran
    bool isDirty_ = false, isSending_ = false;
    bool isBoardKnown_ = false;  // in this run
    int unlocked_ = -1;          // of a season's tasks; -1 before anybody has looked
    double sentScore_ = 0;       // that the board holds
    double asked_ = 0;           // points on their way there,
    std::string askedAs_;        // under this id
};
