#include "screens/objectives/PanelMenuObjectivesSeason.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerInventory.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/SeasonPass.h"
#include "player/items/Warehouse.h"
#include "player/store/StoreDataManager.h"
#include "progression/events/EventData.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/items/FullPurses.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/objectives/GoalsLock.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/panels/PanelPopupInfoList.h"

LAYOUT_CLASS(PanelMenuObjectivesSeason);
LAYOUT_CLASS(PanelMenuObjectivesSeasonObject);

using Day = PanelMenuObjectivesSeasonObject;

Event<int, bool> Day::OnAttemptClaimRewardEvent;
Event<> Day::OnAttemptGetPassEvent;

void Day::EnableDay(const TaskBase& task, bool passOwned) {
    Object().SetActive(true);
    taskData = &task;
    _unlocked = task.IsTaskUnlocked();
    bool isDone = _unlocked && task.IsTaskCompleted();
    labelTitle->SetText(Localize("k_OBJ_SEASON_PASS_DAY", task.TaskIndex + 1));
    labelTitle->SetAlpha(_unlocked ? 1 : 0.5f);
    labelObjective->SetText(task.TaskDescription());
    labelProgress->SetText(task.TaskProgress());
    barProgress->SetValue(task.TaskProgressVal());
    objObjectives->SetActive(_unlocked);
    objTimer->SetActive(!_unlocked);
    PanelMenuItemObject::ShowSmallRewards(*gridReward, task.m_TaskDefn.m_BasicRwds.m_ItemList);
    PanelMenuItemObject::ShowSmallRewards(*gridRewardSeason, task.m_TaskDefn.m_BonusRwds.m_ItemList);
    PanelMenuItemObject::GrayOut(*gridReward, !_unlocked || task.IsClaimed(false));
    PanelMenuItemObject::GrayOut(*gridRewardSeason, !_unlocked || task.IsClaimed(true) || (!isDone && !passOwned));
    objClaimed->SetActive(task.IsClaimed(false));
    objClaimedSeason->SetActive(task.IsClaimed(true));
    objClaim->SetActive(isDone && !task.IsClaimed(false));
    objClaimSeasonValid->SetActive(isDone && passOwned && !task.IsClaimed(true));
    objClaimSeasonInvalid->SetActive(isDone && !passOwned && !task.IsClaimed(true));
    SetActive(labelRewardSeasonTitle, !isDone && !passOwned);
    UpdateDay();
}

void Day::DisableDay() {
    Object().SetActive(false);
    taskData = nullptr;
}

bool Day::UpdateDay() {
    if (!taskData || _unlocked) return false;
    labelTimer->SetText(Localize("k_OBJ_SEASON_OPENS", QVAsyncTimer::FormattedTime(taskData->TimeToUnlock())));
    return taskData->IsTaskUnlocked();
}

void Day::OnButton_Claim() {
    if (taskData) OnAttemptClaimRewardEvent(taskData->TaskIndex, false);
}
void Day::OnButton_ClaimSeason() {
    if (taskData) OnAttemptClaimRewardEvent(taskData->TaskIndex, true);
}
void Day::OnButton_GetPass() { OnAttemptGetPassEvent(); }

std::vector<std::string> PanelMenuObjectivesSeason::GetSeasonInfoKeys() {
    return {"k_POP_OBJ_SEASON_INFO_1", "k_POP_OBJ_SEASON_INFO_2", "k_POP_OBJ_SEASON_INFO_4",
            "k_POP_OBJ_SEASON_INFO_7", "k_POP_OBJ_SEASON_INFO_5", "k_POP_OBJ_SEASON_INFO_6"};
}

std::vector<std::string> PanelMenuObjectivesSeason::GetSeasonInfoTextures() {
    return {"ObjSeasonInfoBase",      "ObjSeasonInfoQuest", "ObjSeasonInfoEnergy",
            "ObjSeasonInfoInventory", "ObjSeasonInfoEvent", "ObjSeasonInfoBadge"};
}

void PanelMenuObjectivesSeason::InitializePanel() {
    while (int(dayObjects.size()) < Rows) {
        auto& row = Layout::Make<Day>(*gridDays);
        row.Object().name = fmt::format("{:02}_Day", dayObjects.size());
        dayObjects.push_back(&row);
    }
    gridDays->scrollbar = objScrollbar;
    gridDays->Init(Rows, scrollDays->Panel().Height(), {this, &PanelMenuObjectivesSeason::WrapDays});
}

void PanelMenuObjectivesSeason::PrepareEnablePanel(bool) {
    LoadInfo();
    RestartRoutine("DelayedUpdateInfo", DelayedUpdateInfo());
}

void PanelMenuObjectivesSeason::CompleteEnablePanel() {
    if (_questData) GoalsLock::See(*_questData);
}

void PanelMenuObjectivesSeason::RegisterListeners() {
    Day::OnAttemptClaimRewardEvent.Add(this, [this](int day, bool isBonus) { AttemptClaim({{day, isBonus}}); });
    Day::OnAttemptGetPassEvent.Add(this, &PanelMenuObjectivesSeason::GetPass);
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [this](bool, bool) { LoadInfo(); });
    PanelMenuObjectivesEvents::OnQuestRefreshEvent.Add(this, [this] {
        if (_questData) LoadDays(false);
        else LoadInfo();
    });
}
void PanelMenuObjectivesSeason::UnRegisterListeners() {
    Day::OnAttemptClaimRewardEvent.RemoveAll(this);
    Day::OnAttemptGetPassEvent.RemoveAll(this);
    PlayerInventory::OnSeasonPassChangedEvent.RemoveAll(this);
    PanelMenuObjectivesEvents::OnQuestRefreshEvent.RemoveAll(this);
}

void PanelMenuObjectivesSeason::ShowEmpty(const std::string& text, bool needsName) {
    _questData = {};
    objInfo->SetActive(false);
    objEmpty->SetActive(true);
    labelEmpty->SetText(text);
    objLogin->SetActive(needsName);
    LoadDays(true);
}

void PanelMenuObjectivesSeason::LoadInfo() {
    if (GoalsLock door = GoalsLock::Find("k_CREATE_LOGIN_SEASON_PASS"); !door.text.empty())
        return ShowEmpty(door.text, door.needsName);
    Ptr<SeasonPass> pass = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPass();
    // The season's tasks give rewards even if no season pass is sold.
    Quest* quest = QuestSystemManager::Instance->GetValidSeasonQuest();
    if (!quest) return ShowEmpty(Localize("k_OBJ_SEASON_INACTIVE"), false);
    _questData = quest->Event().m_ThisEventQuest;
    _passOwned = SeasonPass::IsOwned();
    objInfo->SetActive(true);
    objEmpty->SetActive(false);
    labelTitle->SetText(pass ? Localize(pass->m_NameKey) : quest->Event().league->name);
    objPurchaseActive->SetActive(pass && !_passOwned);
    objPurchaseInactive->SetActive(pass && _passOwned);
    LoadDays(true);
    _progress = Progress();
    if (Active()) GoalsLock::See(*quest);
}

float PanelMenuObjectivesSeason::Progress() const {
    float sum = 0;
    for (const TaskBase& task : _questData->m_QuestTasks) sum += task.TaskProgressVal();
    return sum;
}

void PanelMenuObjectivesSeason::LoadDays(bool reset) {
    int days = _questData ? int(_questData->m_QuestTasks.size()) : 0;
    buttonClaimAll->SetActive(_questData && _questData->GetClaimCount(_passOwned) > 1);
    if (!reset) {
        for (int row = 0; row < Rows; ++row) WrapDays(row, shownDays[std::size_t(row)]);
        return;
    }
    scrollDays->ResetPosition();
    for (int row = 0; row < Rows; ++row) WrapDays(row, row);
    gridDays->Reposition(days, 0);
    scrollDays->ResetPosition();
    _top = scrollDays->Panel().Place().y;
    GoToDueDay();
}

// Scrolls to the first day with a reward to collect, or else to the first one that isn't completed.
void PanelMenuObjectivesSeason::GoToDueDay() {
    if (!_questData) return;
    const auto& tasks = _questData->m_QuestTasks;
    auto wanted = std::ranges::find_if(tasks, [this](auto& task) { return task.CanClaim(_passOwned); });
    if (wanted == tasks.end())
        wanted =
            std::ranges::find_if(tasks, [](auto& task) { return !task.IsTaskUnlocked() || !task.IsTaskCompleted(); });
    if (wanted == tasks.end()) return;
    const float height = gridDays->cellHeight,
                room = std::max(0.0f, height * float(tasks.size()) - gridDays->ScrollSize()),
                place = std::clamp(height * float(wanted - tasks.begin()) - height, 0.0f, room);
    UISpring::Begin(*scrollDays, {scrollDays->Panel().Place().x, _top + place}, 8);
}

void PanelMenuObjectivesSeason::WrapDays(int index, int row) {
    shownDays[std::size_t(index)] = row;
    auto& object = *dayObjects[std::size_t(index)];
    if (_questData && row < int(_questData->m_QuestTasks.size()))
        object.EnableDay(_questData->m_QuestTasks[std::size_t(row)], _passOwned);
    else object.DisableDay();
}

Routine PanelMenuObjectivesSeason::DelayedUpdateInfo() {
    for (;; co_await RealSeconds(0.25f)) {
        if (!_questData) continue;
        const EventData& event = _questData->Event();
        if (event.Status() != QV_LeagueStatus::Started || event.m_ThisEventQuest != _questData) {
            LoadInfo();
            continue;
        }
        labelTimer->SetText(Localize("k_UI_EVENT_ENDS", QVAsyncTimer::FormattedTime(_questData->SecondsLeft())));
        if (std::ranges::count_if(dayObjects, [](auto& row) { return row->UpdateDay(); })) LoadDays(false);
        if (float progress = Progress(); std::exchange(_progress, progress) != progress) {
            LoadDays(true);
            PanelMenuObjectivesEvents::OnObjectivesRefreshEvent();
        }
    }
}

void PanelMenuObjectivesSeason::OnButton_ClaimAll() {
    if (!_questData) return;
    std::vector<Due> all;
    for (int day = 0; day < int(_questData->m_QuestTasks.size()); ++day)
        for (bool isBonus : {false, true})
            if (_passOwned || !isBonus) all.push_back({day, isBonus});
    AttemptClaim(all);
}

void PanelMenuObjectivesSeason::AttemptClaim(const std::vector<Due>& rewards) {
    if (!_questData) return;
    std::vector<RewardItem> items;
    for (auto [day, isBonus] : rewards)
        if (auto* due = _questData->GetClaimReward(day, isBonus)) items.insert(items.end(), due->begin(), due->end());
    FullPurses::Ask(items, {this, [this, shown = _questData, rewards] { Claim(*shown, rewards); }});
}

// Gives the rewards that the player has seen, even if the season has got other tasks and rewards meanwhile.
void PanelMenuObjectivesSeason::Claim(const Quest& shown, const std::vector<Due>& rewards) {
    std::vector<RewardItem> items;
    for (auto [day, isBonus] : rewards) {
        auto* due = shown.GetClaimReward(day, isBonus);
        if (due && shown.Event().m_ThisEventQuest->AttemptClaimReward(day, isBonus))
            items.insert(items.end(), due->begin(), due->end());
    }
    if (!items.empty()) {
        PanelMenuPlayerEvents::OnToggleTallyEvent(false);
        RewardAnalyser::ProcessRewardList(items);
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        PopupManager::Open<PanelPopupItemReward>().ShowPopup(
            Localize(rewards.size() > 1 ? "k_OBJ_SEASON_REWARDS_TITLE" : "k_OBJ_SEASON_REWARD_TITLE"), "", items);
    }
    LoadDays(false);
    if (shown.GetClaimCount(_passOwned) > 0) GoToDueDay();
    PanelMenuObjectivesEvents::OnObjectivesRefreshEvent();
    PanelMenuPlayerEvents::OnObjectivesRefreshEvent();
}

void PanelMenuObjectivesSeason::ShowSeasonInfo() {
    PopupManager::Open<PanelPopupInfoList>().ShowPopup(Localize("k_POP_OBJ_SEASON_TITLE"), GetSeasonInfoKeys(),
                                                       GetSeasonInfoTextures(), false);
}
void PanelMenuObjectivesSeason::OnButton_Purchase() {
    PanelMenuObjectivesEvents::OnSeasonPassPressed(true);
    GetPass();
}
void PanelMenuObjectivesSeason::GetPass() {
    const StoreDataManager& store = *StoreDataManager::Instance;
    auto pass = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPass();
    const Ptr<StoreDataItem> offer = pass ? store.SearchStoreDataItem(pass->m_OfferId) : nullptr;
    if (offer && offer->GetItemValid()) return PanelMenuStoreEvents::OnStoreAttemptInfoEvent(offer, false, "");
    UIManager::Instance->ShowStoreTab(store.GetStoreSectionOffer(), eStoreDisplay::ALL);
}
void PanelMenuObjectivesSeason::OnButton_AttemptLogin() { GoalsLock::AskForName(); }
