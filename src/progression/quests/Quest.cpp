#include "progression/quests/Quest.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/LaunchEvents.h"
#include "core/SaveChanges.h"
#include "engine/base/Guid.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/items/InboxMessage.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/SeasonPass.h"
#include "player/items/XpLevels.h"
#include "progression/GoalEvents.h"
#include "progression/events/EventData.h"
#include "progression/events/EventScores.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelNotificationEvents.h"

using Service = QV_AsyncMultiplayer;

static constexpr std::int64_t OneDay = 86400;

Quest::Quest(EventData& event) : event_(event), plan_(event.missionData), m_eQuestType(event.objQuestMode) {
    auto parts = engine::Split(Trim(plan_), "<Q>");
    parts.resize(4);
    m_strQuestID = Trim(parts[0]);
    m_IsProgressive = Trim(parts[2]) == "1";
    std::int64_t spacing = ParseLong(Trim(parts[3]), OneDay), start = event.league ? event.league->startTimeStamp : 0;
    for (const std::string& text : engine::Split(parts[1], "<T>")) {
        if (Trim(text).empty()) continue;
        int index = int(m_QuestTasks.size());
        m_QuestTasks.emplace_back(m_strQuestID, m_eQuestType, TaskDefinition(text, m_eQuestType), index,
                                  start + index * spacing);
    }
    // Another device may have sent a higher score to the leaderboard, which counts for the player.
    EventData::OnScoreUpdatedEvent.Add(this, [this](EventData& of, const QV_GameScores& board) {
        if (&of != &event_ || board.id != event_.GetSessionBased_lb_id()) return;
        if (std::exchange(isBoardKnown_, true)) return;
        sentScore_ = board.you ? std::max(board.you->score, 0.0) : 0;
        m_QuestScore = std::max(m_QuestScore, sentScore_);
    });
}

void Quest::Refresh(EventData& event) {
    if (event.mode != eGameMode::QUEST || event.missionData.empty()) return;
    if (event.m_ThisEventQuest && event.m_ThisEventQuest->plan_ == event.missionData) return;
    Ptr<Quest> before = std::exchange(event.m_ThisEventQuest, engine::Make<Quest>(event));
    if (before) event.m_ThisEventQuest->LoadData(before->Pack());
}

bool Quest::IsDone() const { return std::ranges::all_of(m_QuestTasks, &TaskBase::IsTaskCompleted); }
std::int64_t Quest::SecondsLeft() const {
    return std::max<std::int64_t>(event_.league->endTimeStamp - GameClock::Seconds(), 0);
}
bool Quest::IsRunning() const { return event_.Status() == QV_LeagueStatus::Started; }

void Quest::OnEvent(const TaskEvent& event) {
    for (TaskBase& task : m_QuestTasks) {
        const bool isOpen = CanProcessTask(task);
        const std::optional<int> completions = task.OnEvent(event, isOpen);
        if (!completions) continue;
        if (isOpen) Progressed(task, *completions);
        isDirty_ = true;
        // In a fight, everything is saved at its end, together with the fight.
        if (LaunchEvents::State() == eGameState::MENU) event_.SaveProgress();
    }
}

bool Quest::CanProcessTask(const TaskBase& task) const {
    return !task.IsTaskCompleted() && (task.IsTaskUnlocked() || GetSumProgressValid(task.TaskCount()));
}

bool Quest::GetSumProgressValid(int count) const {
    auto last =
        std::find_if(m_QuestTasks.rbegin(), m_QuestTasks.rend(), [](auto& task) { return task.IsTaskUnlocked(); });
    return m_IsProgressive && last != m_QuestTasks.rend() && count < last->TaskMax();
}

void Quest::Progressed(TaskBase& task, int completions) {
    if (completions > 0 && IsRunning())
        m_QuestScore += event_.ValidateDeltaScore(task.m_TaskDefn.m_RwdPoints) * completions;
    if (AreShown()) task.Tell(completions);
    GoalEvents::OnTaskProgress(*this, task, completions);
}

bool Quest::AreShown() { return XpLevels::IsModeOpen(eGameMode::PVE_EVENT); }

void Quest::ReplaceImpossibleTasks() {
    if (!IsRunning()) return;
    bool isAnyReplaced = false;
    for (TaskBase& task : m_QuestTasks) isAnyReplaced |= task.ReplaceIfImpossible();
    if (!isAnyReplaced) return;
    isDirty_ = true;
    PanelMenuObjectivesEvents::OnQuestRefreshEvent();
}

int Quest::GetClaimCount(bool passOwned) const {
    int count = 0;
    for (const TaskBase& task : m_QuestTasks)
        if (task.Pays()) count += !task.IsClaimed(false) + (passOwned && !task.IsClaimed(true));
    return count;
}

const std::vector<RewardItem>* Quest::GetClaimReward(int index, bool isBonus) const {
    if (index < 0 || index >= int(m_QuestTasks.size())) return nullptr;
    const TaskBase& task = m_QuestTasks[std::size_t(index)];
    if (!task.Pays() || task.IsClaimed(isBonus)) return nullptr;
    return &(isBonus ? task.m_TaskDefn.m_BonusRwds : task.m_TaskDefn.m_BasicRwds).m_ItemList;
}

bool Quest::AttemptClaimReward(int index, bool isBonus) {
    if (!GetClaimReward(index, isBonus)) return false;
    m_QuestTasks[std::size_t(index)].SetClaimed(isBonus);
    GoalEvents::OnTaskClaimed(*this, m_QuestTasks[std::size_t(index)], isBonus, true);
    event_.SaveProgress();
    return true;
}

void Quest::ForgetNotices() const {
    for (const TaskBase& task : m_QuestTasks) PanelNotificationEvents::Forget(task.Tag());
}

void Quest::AutoClaimSingleObjRwds() {
    if (m_eQuestType != eQuestType::SINGLE_OBJ_QUEST || !GetClaimReward(0, false)) return;
    std::vector<RewardItem> items = event_.WithOrigin(*GetClaimReward(0, false));
    m_QuestTasks[0].SetClaimed(false);
    isDirty_ = true;  // must be saved, because the last save may have the finished task without its reward
    GoalEvents::OnTaskClaimed(*this, m_QuestTasks[0], false, false);
    if (items.empty()) return;
    RewardAnalyser::ProcessRewardList(items);
    RewardAnalyser::CacheRewards(eGameMode::QUEST, Localize("k_QUEST_SINGLE_RWD_POPUP_TITLE", event_.league->name), "",
                                 items);
    ForgetNotices();
}

void Quest::GiveUnclaimedSeasonRwds() {
    if (m_eQuestType != eQuestType::SEASON_PASS_QUEST || event_.Status() != QV_LeagueStatus::Completed) return;
    std::vector<RewardItem> given;
    for (int i = 0; i < int(m_QuestTasks.size()); ++i)
        for (bool isBonus : {false, true}) {
            auto* items = isBonus && !m_IsSeasonPassApplied ? nullptr : GetClaimReward(i, isBonus);
            if (!items) continue;
            m_QuestTasks[std::size_t(i)].SetClaimed(isBonus);
            RewardAnalyser::ProcessRewardList(*items);
            GoalEvents::OnTaskClaimed(*this, m_QuestTasks[std::size_t(i)], isBonus, false);
            given.insert(given.end(), items->begin(), items->end());
            isDirty_ = true;
        }
    if (given.empty()) return;
    std::string title = Localize("k_SEASON_PASS_INBOX_TITLE", event_.LeagueID()),
                info = Localize("k_SEASON_PASS_INBOX_MSG", event_.LeagueID());
    // Goes into the inbox as a message that was read, because a popup tells everything.
    InboxMessage::Push(title, info, {}, InboxMessage::EndOfNews(), event_.LeagueID());
    RewardAnalyser::CacheRewards(eGameMode::QUEST, title, info, given);
    InboxMessage::HaveRead(event_.LeagueID());
}

void Quest::TellUnlocked() {
    if (m_eQuestType != eQuestType::SEASON_PASS_QUEST || !IsRunning()) return;
    int now = int(std::ranges::count_if(m_QuestTasks, &TaskBase::IsTaskUnlocked));
    if (int before = std::exchange(unlocked_, now); before != now) GoalEvents::OnTasksUnlocked(*this, before, now);
}

// Milestones are rewarded at once, even without the service.
void Quest::UpdateScore() {
    if (m_eQuestType != eQuestType::NONE) return;
    const int paid = event_.paidRewardIndex;
    if (m_QuestScore > event_.Score()) event_.UpdateProgress(event_.rank, m_QuestScore);
    if (event_.paidRewardIndex > paid) ForgetNotices();
    SendScore();
}

void Quest::SendScore() {
    auto board = event_.GetLeaderboard(event_.GetSessionBased_lb_id());
    if (!IsRunning() || !board || isSending_ || m_QuestScore <= sentScore_) return;
    if (!Service::Instance || !Service::Instance->isPlayerValid() || Service::Player()->bIsGuest) return;
    isSending_ = isBoardKnown_ = true;
    // Only points that the service has accepted count as sent. If its answer was lost, the same request is repeated
    // with the same id, so that nothing counts twice.
    if (askedAs_.empty()) askedAs_ = engine::NewGuid(), asked_ = m_QuestScore - sentScore_;
    auto answered = [this](bool isTaken) {
        isSending_ = false;
        if (isTaken) sentScore_ += asked_, askedAs_.clear();
    };
    PostBoardScore(event_.league, *board, asked_, {this, answered}, false, NameOf(event_.mode), askedAs_);
}

void Quest::Settle() {
    ReplaceImpossibleTasks();
    if (!m_IsSeasonPassApplied && m_eQuestType == eQuestType::SEASON_PASS_QUEST && IsRunning())
        isDirty_ |= m_IsSeasonPassApplied = SeasonPass::IsOwned();
    TellUnlocked();
    GiveUnclaimedSeasonRwds();
    AutoClaimSingleObjRwds();
    UpdateScore();
    if (!std::exchange(isDirty_, false)) return;
    event_.SaveProgress();
    SaveChanges::Write();
}

void Quest::MarkVisited() {
    if (std::exchange(m_QuestVisited, true)) return;
    event_.SaveProgress();
}

std::string Quest::Pack() const {
    std::vector<std::string> tasks;
    for (const TaskBase& task : m_QuestTasks) tasks.push_back(task.Pack());
    return fmt::format("{}#{};{};{}", engine::NumberText(m_QuestScore), m_QuestVisited ? "True" : "False",
                       engine::Join(tasks, "|"), int(m_IsSeasonPassApplied));
}

void Quest::LoadData(std::string_view text) {
    auto parts = engine::Split(Trim(text), "#");
    if (std::string score = Trim(parts[0]); !score.empty()) m_QuestScore = double(ParseLong(score));
    m_QuestScore = sentScore_ = std::max(m_QuestScore, event_.Score());
    if (parts.size() < 2) return;
    auto state = engine::Split(parts[1], ";");
    state.resize(3);
    m_QuestVisited = ParseBool(Trim(state[0]));
    auto tasks = engine::Split(state[1], "|");
    for (std::size_t i = 0; i < std::min(tasks.size(), m_QuestTasks.size()); ++i) m_QuestTasks[i].LoadData(tasks[i]);
    if (!Trim(state[2]).empty()) m_IsSeasonPassApplied = Trim(state[2]) == "1";
}
