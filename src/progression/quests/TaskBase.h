#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "progression/quests/TaskDefinition.h"

class Quest;

// One task of a running quest, and how far the player is with it. Those of a season open one after another.
class TaskBase {
public:
    TaskBase(Quest& quest, TaskDefinition definition, int index, std::int64_t unlockTime);

    TaskDefinition m_TaskDefn;
    const int TaskIndex;

    std::string TaskDescription() const { return m_TaskDefn.Description(); }
    std::string TaskProgress() const;  // "2/5"
    float TaskProgressVal() const;     // 0 to 1
    int TaskCount() const { return int(count_); }
    int TaskMax() const { return int(m_TaskDefn.Target()); }

    bool IsTaskUnlocked() const;
    std::int64_t TimeToUnlock() const;  // in seconds; 0 once it is open
    bool IsTaskCompleted() const;       // and can't be done again
    bool CanProcessTask() const;
    bool Pays() const { return IsTaskCompleted() && IsTaskUnlocked(); }  // one reached before its day waits for that
    bool CanClaim(bool passOwned) const;
    bool IsClaimed(bool isBonus) const { return isBonus ? bonusClaimed_ : basicClaimed_; }
    int Completions() const { return completions_; }  // a task without an end is done again and again
    void SetClaimed(bool isBonus) { (isBonus ? bonusClaimed_ : basicClaimed_) = true; }

    void OnEvent(const TaskEvent& event);

    bool ReplaceIfImpossible();  // true when it asks for something else from now on

    // "count,completions,claimed,bonus claimed", and ",1" for one that was replaced. One that asks for a single place
    // in the story has no count.
    std::string Pack() const;
    void LoadData(std::string_view text);

    std::string Tag() const;  // of the notice that he has come further

private:
    int Count(float amount);  // how often that completes it
    void Progressed(int completions);
    void Tell(int points);

    Quest* quest_;
    std::int64_t unlockTime_;
    float count_ = 0;
    int completions_ = 0, untold_ = 0;  // points
    bool basicClaimed_ = false, bonusClaimed_ = false;
    bool isReplaced_ = false;
};
