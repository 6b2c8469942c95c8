#include "progression/quests/TaskBase.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "progression/GoalEvents.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "ui/events/PanelNotificationEvents.h"

TaskBase::TaskBase(Quest& quest, TaskDefinition definition, int index, std::int64_t unlockTime)
    : m_TaskDefn(std::move(definition)), TaskIndex(index), quest_(&quest), unlockTime_(unlockTime) {}

// The number of completions is written in words, because two bare numbers would look like one. A task about a single
// place in the story shows "0/1", because a bare 0 would say nothing. Numbers are grouped as in the task's description.
std::string TaskBase::TaskProgress() const {
    if (!m_TaskDefn.IsCounted()) return "";
    float target = m_TaskDefn.Target();
    std::string progress = FormatText("{0:n0}/{1:n0}", std::floor(IsTaskCompleted() ? target : count_), target);
    return completions_ > 0 && !quest_->IsSingleTask()
               ? progress + "  [00FF00]" + Localize("k_QUEST_TIMES", completions_)
               : progress;
}

// For a task that can be repeated, this is the progress towards the next completion.
float TaskBase::TaskProgressVal() const {
    if (IsTaskCompleted()) return 1;
    return m_TaskDefn.Target() > 0 ? std::min(count_ / m_TaskDefn.Target(), 1.0f) : 0;
}

std::int64_t TaskBase::TimeToUnlock() const {
    if (quest_->TypeOfQuest() != eQuestType::SEASON_PASS_QUEST) return 0;
    return std::max<std::int64_t>(unlockTime_ - GameClock::Seconds(), 0);
}
bool TaskBase::IsTaskUnlocked() const { return TimeToUnlock() == 0; }

bool TaskBase::IsTaskCompleted() const { return quest_->IsSingleTask() && completions_ > 0; }

bool TaskBase::CanProcessTask() const {
    if (IsTaskCompleted()) return false;
    return IsTaskUnlocked() || quest_->GetSumProgressValid(TaskCount());
}

bool TaskBase::CanClaim(bool passOwned) const { return Pays() && (!basicClaimed_ || (passOwned && !bonusClaimed_)); }

int TaskBase::Count(float amount) {
    count_ += amount;
    int completions = m_TaskDefn.Completions(count_);
    if (completions == 0) return 0;
    count_ = std::max(count_ - float(completions) * m_TaskDefn.Target(), 0.0f);
    // Damage beyond the target is lost. Progress in single steps completes a task only once, even if a changed plan has
    // lowered the target.
    const bool isStep = amount <= 1;
    if (isStep || m_TaskDefn.m_eTaskType == eQuestTaskTypes::INFLICT_DAMAGE) count_ = 0;
    return isStep ? 1 : completions;
}

// Overdrives are rare, so a locked task counts them, too. They can't complete it before it is unlocked.
void TaskBase::OnEvent(const TaskEvent& event) {
    const bool isOpen = CanProcessTask();
    if (!m_TaskDefn.Counts(event) || (!isOpen && event.kind != eQuestTaskTypes::OVERDRIVE_CHAR)) return;
    int completions = Count(event.amount);
    if (isOpen) Progressed(completions);
    quest_->OnTaskChanged(*this);
}

void TaskBase::Progressed(int completions) {
    if (completions > 0) {
        completions_ += completions;
        quest_->AddPoints(m_TaskDefn.m_RwdPoints, completions);
        if (QuestSystemManager::AreShown()) Tell(completions * m_TaskDefn.m_RwdPoints);
    } else if (QuestSystemManager::AreShown() && IsTaskUnlocked()) {
        PanelNotificationEvents::AddQuestProgress(TaskDescription(), TaskProgress(),
                                                  int(100 * (1 - TaskProgressVal())));
    }
    GoalEvents::OnTaskProgress(*quest_, *this, completions);
}

std::string TaskBase::Tag() const {
    return fmt::format("{}_{}_{}", NameOf(m_TaskDefn.m_eTaskType), quest_->Id(), TaskIndex);
}

// While the notice is waiting, it adds up all points that the task has given.
void TaskBase::Tell(int points) {
    const std::string tag = Tag();
    if (PanelNotificationEvents::GetNotificationsWithTag(tag).empty()) untold_ = 0;
    untold_ += points;
    std::string progress = quest_->IsSingleTask() ? TaskProgress() : Localize("k_QUEST_POINTS_WON", untold_);
    PanelNotificationEvents::AddQuestTask(tag, TaskDescription(), "[00FF00]" + progress, TaskIndex);
}

// The task is replaced for good: it doesn't change back when the player gets a new robot. A task that was completed
// before stays.
bool TaskBase::ReplaceIfImpossible() {
    const bool isLong = quest_->TypeOfQuest() == eQuestType::SEASON_PASS_QUEST;
    if (isReplaced_ || completions_ > 0 || !IsTaskUnlocked() || m_TaskDefn.IsWithinReach(isLong)) return false;
    m_TaskDefn.MakeEasier();
    return isReplaced_ = true;
}

// Without a separator at its end, because the number of fields tells the form.
std::string TaskBase::Pack() const {
    bool hasCount = m_TaskDefn.m_eTaskType != eQuestTaskTypes::COMPLETE_SP_STORY_EPISODE;
    std::string text = TextRecord::Pack(*this, ",", hasCount);
    text.pop_back();
    return text;
}
void TaskBase::LoadData(std::string_view text) {
    bool hasCount = m_TaskDefn.m_eTaskType != eQuestTaskTypes::COMPLETE_SP_STORY_EPISODE ||
                    std::ranges::count(text, ',') > 2;  // earlier versions always wrote the count
    TextRecord::Load(Trim(text), *this, ",", hasCount);
    if (isReplaced_) m_TaskDefn.MakeEasier();
}
void TaskBase::Saved(TextRecord::Fields& text, const bool& hasCount) {
    if (hasCount) text(count_);
    text(completions_, basicClaimed_, bonusClaimed_);
    if (hasCount && (text.reads || isReplaced_)) text(isReplaced_);
}
