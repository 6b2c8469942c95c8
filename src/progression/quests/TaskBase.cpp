#include "progression/quests/TaskBase.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "ui/events/PanelNotificationEvents.h"

TaskBase::TaskBase(std::string questID, eQuestType quest, TaskDefinition definition, int index, std::int64_t unlockTime)
    : m_TaskDefn(std::move(definition)),
      TaskIndex(index),
      questID_(std::move(questID)),
      quest_(quest),
      unlockTime_(unlockTime) {}

// The number of completions is shown as "done 3x", because two bare numbers side by side would look like one.
std::string TaskBase::TaskProgress() const {
    if (!m_TaskDefn.IsCounted()) return "";
    float target = m_TaskDefn.Target();
    std::string progress = FormatText("{0:n0}/{1:n0}", std::floor(IsTaskCompleted() ? target : count_), target);
    return completions_ > 0 && !IsSingle() ? progress + "  [00FF00]" + Localize("k_QUEST_TIMES", completions_)
                                           : progress;
}

// For a task that can be repeated, this is the progress towards the next completion.
float TaskBase::TaskProgressVal() const {
    if (IsTaskCompleted()) return 1;
    return m_TaskDefn.Target() > 0 ? std::min(count_ / m_TaskDefn.Target(), 1.0f) : 0;
}

std::int64_t TaskBase::TimeToUnlock() const {
    if (quest_ != eQuestType::SEASON_PASS_QUEST) return 0;
    return std::max<std::int64_t>(unlockTime_ - GameClock::Seconds(), 0);
}
bool TaskBase::IsTaskUnlocked() const { return TimeToUnlock() == 0; }

bool TaskBase::IsTaskCompleted() const { return IsSingle() && completions_ > 0; }

bool TaskBase::CanClaim(bool passOwned) const { return Pays() && (!basicClaimed_ || (passOwned && !bonusClaimed_)); }

int TaskBase::Count(float amount) {
    count_ += amount;
    int completions = m_TaskDefn.Completions(count_);
    if (completions == 0) return 0;
    count_ = std::max(count_ - float(completions) * m_TaskDefn.Target(), 0.0f);
    // Damage beyond the target is lost. Progress in single steps completes a task only once, even if a change of the
    // event has lowered the target.
    const bool isStep = amount <= 1;
    if (isStep || m_TaskDefn.m_eTaskType == eQuestTaskTypes::INFLICT_DAMAGE) count_ = 0;
    return isStep ? 1 : completions;
}

// Overdrives count even for a locked task, but can't complete it. If they reach the target, `count_` begins anew.
std::optional<int> TaskBase::OnEvent(const TaskEvent& event, bool isOpen) {
    if (!m_TaskDefn.Counts(event) || (!isOpen && event.kind != eQuestTaskTypes::OVERDRIVE_CHAR)) return {};
    const int completions = Count(event.amount);
    if (!isOpen) return 0;
    completions_ += completions;
    return completions;
}

std::string TaskBase::Tag() const {
    return fmt::format("{}_{}_{}", NameOf(m_TaskDefn.m_eTaskType), questID_, TaskIndex);
}

// While a notice about this task is waiting to be shown, it adds up all points that the task has given.
void TaskBase::Tell(int completions) {
    if (completions < 1) {
        if (IsTaskUnlocked())
            PanelNotificationEvents::AddQuestProgress(TaskDescription(), TaskProgress(),
                                                      int(100 * (1 - TaskProgressVal())));
        return;
    }
    const std::string tag = Tag();
    if (PanelNotificationEvents::GetNotificationsWithTag(tag).empty()) untold_ = 0;
    untold_ += completions * m_TaskDefn.m_RwdPoints;
    std::string progress = IsSingle() ? TaskProgress() : Localize("k_QUEST_POINTS_WON", untold_);
    PanelNotificationEvents::AddQuestTask(tag, TaskDescription(), "[00FF00]" + progress, TaskIndex);
}

// The task is replaced for good: it doesn't change back when the player gets a new robot.
bool TaskBase::ReplaceIfImpossible() {
    const bool isLong = quest_ == eQuestType::SEASON_PASS_QUEST;
    if (isReplaced_ || completions_ > 0 || !IsTaskUnlocked() || m_TaskDefn.IsWithinReach(isLong)) return false;
    m_TaskDefn.MakeEasier();
    return isReplaced_ = true;
}

// The text has no separator at its end, because LoadData() may count the separators to tell which fields there are.
std::string TaskBase::Pack() const {
    bool hasCount = m_TaskDefn.m_eTaskType != eQuestTaskTypes::COMPLETE_SP_STORY_EPISODE;
    std::string text = TextRecord::Pack(*this, ",", hasCount);
    text.pop_back();
    return text;
}
void TaskBase::LoadData(std::string_view text) {
    bool hasCount = m_TaskDefn.m_eTaskType != eQuestTaskTypes::COMPLETE_SP_STORY_EPISODE ||
                    std::ranges::count(text, ',') > 2;  // more than three fields: the text has `count_`
    TextRecord::Load(Trim(text), *this, ",", hasCount);
    if (isReplaced_) m_TaskDefn.MakeEasier();
}
void TaskBase::Saved(TextRecord::Fields& text, const bool& hasCount) {
    if (hasCount) text(count_);
    text(completions_, basicClaimed_, bonusClaimed_);
    if (hasCount && (text.reads || isReplaced_)) text(isReplaced_);
}
