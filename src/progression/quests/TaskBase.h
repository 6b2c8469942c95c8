#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/Saved.h"
#include "progression/quests/TaskDefinition.h"

// One task of a running quest, with the player's progress. The tasks of a season are unlocked one after another.
class TaskBase {
public:
    TaskBase(std::string questID, eQuestType quest, TaskDefinition definition, int index, std::int64_t unlockTime);

    TaskDefinition m_TaskDefn;
    const int TaskIndex;

    std::string TaskDescription() const { return m_TaskDefn.Description(); }
    std::string TaskProgress() const;  // "2/5"
    float TaskProgressVal() const;     // 0 to 1
    int TaskCount() const { return int(count_); }
    int TaskMax() const { return int(m_TaskDefn.Target()); }

    bool IsTaskUnlocked() const;
    std::int64_t TimeToUnlock() const;  // seconds until the task is unlocked; 0 if it is
    bool IsTaskCompleted() const;       // completed for good: the task can't be done again
    // A task that was completed early has no reward before it is unlocked.
    bool Pays() const { return IsTaskCompleted() && IsTaskUnlocked(); }
    bool CanClaim(bool passOwned) const;
    bool IsClaimed(bool isBonus) const { return isBonus ? bonusClaimed_ : basicClaimed_; }
    int Completions() const { return completions_; }  // some tasks can be completed again and again
    void SetClaimed(bool isBonus) { (isBonus ? bonusClaimed_ : basicClaimed_) = true; }

    // Counts what the player has done, and returns how often that completes the task. None: it doesn't count.
    std::optional<int> OnEvent(const TaskEvent& event, bool isOpen);
    void Tell(int completions);

    // Asks for something else if the player can't complete the task; returns whether it did.
    bool ReplaceIfImpossible();

    // Such as "3,0,0,0": count, completions, claimed, bonus claimed. A task that was replaced ends in ",1".
    std::string Pack() const;
    void LoadData(std::string_view text);
    void Saved(TextRecord::Fields& text, const bool& hasCount);

    std::string Tag() const;

private:
    int Count(float amount);
    bool IsSingle() const { return quest_ != eQuestType::NONE; }

    std::string questID_;
    eQuestType quest_;
    std::int64_t unlockTime_;
    float count_ = 0;
    int completions_ = 0, untold_ = 0;  // `untold_`: points in a notice that may not have been shown yet
    bool basicClaimed_ = false, bonusClaimed_ = false;
    bool isReplaced_ = false;
};
