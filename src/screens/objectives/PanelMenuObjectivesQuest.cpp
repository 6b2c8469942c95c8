#include "screens/objectives/PanelMenuObjectivesQuest.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "hub/GameManager.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/RwdData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "screens/objectives/GoalsLock.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

LAYOUT_CLASS(PanelMenuObjectivesQuest);
LAYOUT_CLASS(PanelMenuObjectivesQuestTaskObject);
LAYOUT_CLASS(PanelMenuObjectivesQuestMilestoneObject);

void PanelMenuObjectivesQuestTaskObject::EnableTask(const TaskBase& task) {
    Object().SetActive(true);
    labelDesc->SetText(task.TaskDescription());
    labelProgress->SetText(task.TaskProgress());
    barProgress->SetValue(task.TaskProgressVal());
    labelPoints->SetText(FormatText("+{0}", task.m_TaskDefn.m_RwdPoints));
}

void PanelMenuObjectivesQuestMilestoneObject::EnableMilestone(const RwdData& reward, bool isReached, bool isNext) {
    Object().SetActive(true);
    spriteBackground->SetSprite(isNext ? "ButtonBlue" : "ButtonMetalBlack");
    labelLimit->SetText(FormatText("{0:n0}", reward.Limit()));
    std::vector<RewardItem> shown = reward.rewards;
    labelMore->SetText(shown.size() > 1 ? FormatText("+{0}", shown.size() - 1) : "");
    shown.resize(std::min<std::size_t>(shown.size(), 1));
    PanelMenuItemObject::ShowSmallRewards(*gridItems, shown);
    objClaimed->SetActive(isReached);
}

void PanelMenuObjectivesQuest::PrepareEnablePanel(bool) {
    plate->ShowBest(eGameMode::NONE);
    LoadQuest(_questIndex);
    if (!_quest) GameManager::Instance->CheckForNewEvents(true);
    RestartRoutine("DelayedUpdateQuest", DelayedUpdateQuest());
}

void PanelMenuObjectivesQuest::RegisterListeners() {
    PanelMenuObjectivesEvents::OnQuestRefreshEvent.Add(this, &PanelMenuObjectivesQuest::RefreshQuest);
    EventData::OnScoreUpdatedEvent.Add(this, [this](EventData& event, const QV_GameScores& board) {
        if (&event != _quest.Get() || !std::exchange(boardWanted, false)) return;
        PanelPopupLeaderboard::Open(_quest, board, true);
    });
}
void PanelMenuObjectivesQuest::UnRegisterListeners() {
    PanelMenuObjectivesEvents::OnQuestRefreshEvent.RemoveAll(this);
    EventData::OnScoreUpdatedEvent.RemoveAll(this);
}

void PanelMenuObjectivesQuest::ShowEmpty(const std::string& text, bool needsName) {
    _quest = {}, boardWanted = false;
    objBase->SetActive(false);
    objEmpty->SetActive(true);
    labelEmpty->SetText(text);
    objLogin->SetActive(needsName);
}

void PanelMenuObjectivesQuest::LoadQuest(int index) {
    if (GoalsLock door = GoalsLock::Find("k_CREATE_LOGIN_QUEST"); !door.text.empty())
        return ShowEmpty(door.text, door.needsName);
    List<EventData> quests = QuestSystemManager::Instance->GetAllValidQuests();
    if (quests.empty()) return ShowEmpty(Localize("k_NO_QUEST_ACTIVE"), false);
    _questIndexMax = int(quests.size()) - 1;
    _questIndex = std::clamp(index, 0, _questIndexMax);
    if (_quest != quests[std::size_t(_questIndex)]) boardWanted = false;
    _quest = quests[std::size_t(_questIndex)];
    objBase->SetActive(true);
    objEmpty->SetActive(false);
    labelTitle->SetText(_quest->league->name);
    ShowTime();
    objNav->SetActive(_questIndexMax > 0);
    buttonPrev->SetActive(_questIndex > 0);
    buttonNext->SetActive(_questIndex < _questIndexMax);
    labelIndex->SetText(FormatText("{0} / {1}", _questIndex + 1, _questIndexMax + 1));
    bool isSingle = _quest->m_ThisEventQuest->IsSingleTask();
    objDefault->SetActive(!isSingle);
    objSingle->SetActive(isSingle);
    if (isSingle) ShowSingle();
    else ShowTasks(), ShowMilestones();
    if (Active()) GoalsLock::See(*_quest->m_ThisEventQuest);
}

void PanelMenuObjectivesQuest::CompleteEnablePanel() {
    if (_quest) GoalsLock::See(*_quest->m_ThisEventQuest);
}

void PanelMenuObjectivesQuest::ShowTasks() {
    const auto& tasks = _quest->m_ThisEventQuest->m_QuestTasks;
    ShowTiles(taskObjects, *tableTask, tasks.size(), [&](auto& row, std::size_t i) { row.EnableTask(tasks[i]); });
    panelTask->ResetPosition();
}

// The bar shows the progress to the next milestone. On a bar up to the last one, a task or two would hardly be visible.
void PanelMenuObjectivesQuest::ShowMilestones() {
    const List<RwdData>& rewards = _quest->progressRewards();
    double score = std::max({0.0, _quest->Score(), _quest->m_ThisEventQuest->m_QuestScore});
    auto next = std::ranges::find_if(rewards, [&](auto& reward) { return reward->Limit() > score; });
    ShowTiles(milestoneObjects, *gridRewards, rewards.size(), [&](auto& tile, std::size_t i) {
        tile.EnableMilestone(*rewards[i], score >= rewards[i]->Limit(), next != rewards.end() && rewards[i] == *next);
    });
    double limit = next != rewards.end() ? (*next)->Limit() : std::max(_quest->ScoreMax(), 1.0);
    barProgress->SetValue(float(std::min(1.0, score / limit)));
    labelProgress->SetText(FormatText("{0:n0} / {1:n0}", std::floor(score), limit));
}

void PanelMenuObjectivesQuest::ShowSingle() {
    const auto& tasks = _quest->m_ThisEventQuest->m_QuestTasks;
    const TaskBase* task = tasks.empty() ? nullptr : &tasks.front();
    labelTaskDesc->SetText(task ? task->TaskDescription() : "N/A");
    labelTaskProgress->SetText(task ? task->TaskProgress() : "N/A");
    barTaskProgress->SetValue(task ? task->TaskProgressVal() : 0);
    PanelMenuItemObject::ShowRewards(*gridTaskReward,
                                     task ? task->m_TaskDefn.m_BasicRwds.m_ItemList : std::vector<RewardItem>());
    const bool isDone = task && task->IsTaskCompleted();  // the reward comes by itself within a second
    objTaskClaimed->SetActive(isDone);
    buttonGo->SetActive(task && !isDone);
}

void PanelMenuObjectivesQuest::OnButton_Go() {
    if (!_quest || _quest->m_ThisEventQuest->m_QuestTasks.empty()) return;
    using Screen = UIManager::MenuState;
    const TaskDefinition& task = _quest->m_ThisEventQuest->m_QuestTasks.front().m_TaskDefn;
    const bool opensCases = task.m_eTaskType == eQuestTaskTypes::OPEN_LOOTCASE;
    UIManager::OnMenuUITransitionEvent(task.IsUpgrade() ? Screen::SQUAD : opensCases ? Screen::LOOT : Screen::STORY);
}

Routine PanelMenuObjectivesQuest::DelayedUpdateQuest() {
    for (;; co_await RealSeconds(0.5f)) {
        if (!_quest) continue;
        if (_quest->league->timeRemaining >= 1 && _quest->Status() == QV_LeagueStatus::Started) ShowTime();
        else RefreshQuest();
    }
}

void PanelMenuObjectivesQuest::ShowTime() {
    const std::int64_t left = _quest->m_ThisEventQuest->SecondsLeft();
    const bool isEndless = _quest->league->IsEndless();
    labelTimer->SetText(isEndless ? "" : Localize("k_UI_EVENT_ENDS", QVAsyncTimer::FormattedTime(left)));
}

void PanelMenuObjectivesQuest::OnButton_AttemptLogin() { GoalsLock::AskForName(); }

void PanelMenuObjectivesQuest::OnButton_Rewards() {
    if (_quest) PanelPopupEventRewards::Open(_quest);
}

void PanelMenuObjectivesQuest::OnButton_Leaderboard() {
    PanelMenuObjectivesEvents::OnQuestBoardPressed();
    if (_quest && !std::exchange(boardWanted, true)) RestartRoutine("DelayedLoadLeaderboard", DelayedLoadLeaderboard());
}

Routine PanelMenuObjectivesQuest::DelayedLoadLeaderboard() {
    isBoardMissing = false;
    const bool isAsked = EventManager::Instance->GetLeaderboards(
        *_quest, {}, {this, [this](const std::string&, bool isThere) { isBoardMissing = !isThere; }});
    {
        WaitingSign sign;
        while (isAsked && boardWanted && !isBoardMissing) co_await RealSeconds(0.1f);
    }
    if (std::exchange(boardWanted, false))
        PopupManager::Tell(Localize("k_POP_ERROR_HEADER"), Localize("k_POP_ERROR_MISC"));
}
