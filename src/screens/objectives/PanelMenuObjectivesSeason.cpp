#include "screens/objectives/PanelMenuObjectivesSeason.h"

#include <algorithm>

#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "config/Localization.h"
#include "economy/Currency.h"
#include "economy/EconomyEvents.h"
#include "economy/PlayerWallet.h"
#include "economy/RewardAnalyser.h"
#include "economy/TimedItems.h"
#include "economy/Warehouse.h"
#include "engine/widgets/Layout.h"
#include "online/records/QV_League.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "progression/events/EventData.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"
#include "screens/events/PanelMenuObjectivesEvents.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/objectives/GoalsDoor.h"
#include "ui/PopupManager.h"
#include "ui/UIManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/panels/PanelPopupInfoList.h"

LAYOUT_CLASS(PanelMenuObjectivesSeason);
LAYOUT_CLASS(PanelMenuObjectivesSeasonObject);

using Day = PanelMenuObjectivesSeasonObject;

// ---- a day ----

Event<int, bool> Day::OnAttemptClaimRewardEvent;
Event<> Day::OnAttemptGetPassEvent;

void Day::EnableDay(const TaskBase& task, bool passOwned) {
    Object().SetActive(true);
    taskData = &task;
    _unlocked = task.IsTaskUnlocked();
    bool isDone = _unlocked && task.IsTaskCompleted();
    labelTitle->SetText(Localize("k_OBJ_SEASON_PASS_DAY", task.TaskIndex + 1));
    labelObjective->SetText(task.TaskDescription());
    labelProgress->SetText(task.TaskProgress());
    barProgress->SetValue(task.TaskProgressVal());
    objObjectives->SetActive(_unlocked);
    objTimer->SetActive(!_unlocked);
    PanelMenuItemObject::ShowSmallRewards(*gridReward, task.m_TaskDefn.m_BasicRwds.m_ItemList);
    PanelMenuItemObject::ShowSmallRewards(*gridRewardSeason, task.m_TaskDefn.m_BonusRwds.m_ItemList);
    objClaimed->SetActive(task.IsClaimed(false));
    objClaimedSeason->SetActive(task.IsClaimed(true));
    objClaim->SetActive(isDone && !task.IsClaimed(false));
    objClaimSeasonValid->SetActive(isDone && passOwned && !task.IsClaimed(true));
    objClaimSeasonInvalid->SetActive(isDone && !passOwned);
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

// ---- the season ----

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
    if (_questData) GoalsDoor::See(*_questData);
}

void PanelMenuObjectivesSeason::RegisterListeners() {
    Day::OnAttemptClaimRewardEvent.Add(this, &PanelMenuObjectivesSeason::AttemptClaimReward);
    Day::OnAttemptGetPassEvent.Add(this, &PanelMenuObjectivesSeason::OnButton_Purchase);
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [this](bool, bool) { LoadInfo(); });
    PanelMenuObjectivesEvents::OnQuestRefreshEvent.Add(this, &PanelMenuObjectivesSeason::LoadInfo);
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
    if (GoalsDoor door = GoalsDoor::Find("k_CREATE_LOGIN_SEASON_PASS"); !door.text.empty())
        return ShowEmpty(door.text, door.needsName);
    Ptr<SeasonPass> pass = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPass();
    Quest* quest = QuestSystemManager::Instance->GetValidSeasonQuest();
    if (!quest) return ShowEmpty(Localize("k_OBJ_SEASON_INACTIVE"), false);
    _questData = quest->Event().m_ThisEventQuest;
    _passOwned = GameParts::SeasonPassOwned();
    objInfo->SetActive(true);
    objEmpty->SetActive(false);
    labelTitle->SetText(pass ? Localize(pass->m_NameKey) : quest->Event().league->name);
    objPurchaseActive->SetActive(pass && !_passOwned);
    objPurchaseInactive->SetActive(pass && _passOwned);
    LoadDays(true);
    _done = Done();
    if (Active()) GoalsDoor::See(*quest);
}

float PanelMenuObjectivesSeason::Done() const {
    float sum = 0;
    for (const TaskBase& task : _questData->m_QuestTasks) sum += task.TaskProgressVal();
    return sum;
}

void PanelMenuObjectivesSeason::LoadDays(bool reset) {
    int days = _questData ? int(_questData->m_QuestTasks.size()) : 0;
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

// The first day that gives something comes into the middle, else the first one that is not done.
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
        if (float done = Done(); std::exchange(_done, done) != done) {  // as when he has just got his name
            LoadDays(true);
            PanelMenuObjectivesEvents::OnObjectivesRefreshEvent();
        }
    }
}

// ---- its rewards ----

void PanelMenuObjectivesSeason::AttemptClaimReward(int day, bool bonus) {
    if (_questData) RestartRoutine("DelayedClaimReward", DelayedClaimReward(day, bonus));
}

// What does not fit into the purse would be lost: he is asked first.
Routine PanelMenuObjectivesSeason::DelayedClaimReward(int day, bool bonus) {
    Ptr<Quest> shown = _questData;
    const std::vector<RewardItem>* due = shown->GetClaimReward(day, bonus);
    std::vector<RewardItem> items = due ? *due : std::vector<RewardItem>();
    for (const RewardItem& item : items) {
        eCurrency currency{item.m_subType1};
        if (!item.IsMoney() || PlayerData::Instance->m_wallet->GetCanCredit(currency, item.m_quantity)) continue;
        _goesOn = false;
        std::string name = Localize("k_CURRENCY_" + ToUpper(NameOf(currency)));
        PopupManager::Ask(
            "PanelPopupYesNo", "CurrencyFull",
            {.title = Localize("k_POP_CURRENCY_MAX_TITLE", ToUpper(name)), .body = Localize("k_INBOX_OVERFLOW", name)},
            {this, [this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                 _goesOn = button == PopupButtonClick::RightButtonClick;
                 PopupManager::Instance->DeactivatePopup(popup);
             }});
        while (PopupManager::Instance->PopupActive()) co_await NextFrame();
        EconomyEvents::OnOverflowAnswered(currency, item.m_quantity, _goesOn);
        if (!_goesOn) co_return;
    }
    // The event may have a newer plan by now.
    if (shown->Event().m_ThisEventQuest->AttemptClaimReward(day, bonus)) {
        PanelMenuPlayerEvents::OnToggleTallyEvent(false);
        RewardAnalyser::ProcessRewardList(items);
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        PopupManager::Open<PanelPopupItemReward>().ShowPopup(Localize("k_OBJ_SEASON_REWARD_TITLE"), "", items);
    }
    LoadDays(false);
    if (std::ranges::any_of(shown->m_QuestTasks, [this](auto& task) { return task.CanClaim(_passOwned); }))
        GoToDueDay();  // the next one lies where he has just pressed
    PanelMenuObjectivesEvents::OnObjectivesRefreshEvent();
    PanelMenuPlayerEvents::OnObjectivesRefreshEvent();
}

// ---- the pass ----

void PanelMenuObjectivesSeason::ShowSeasonInfo() {
    PanelMenuObjectivesEvents::OnSeasonPassPressed(false);
    PopupManager::Open<PanelPopupInfoList>().ShowPopup(Localize("k_POP_OBJ_SEASON_TITLE"), GetSeasonInfoKeys(),
                                                       GetSeasonInfoTextures(), false);
}
void PanelMenuObjectivesSeason::OnButton_Purchase() {
    auto pass = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPass();
    if (!pass) return;
    PanelMenuObjectivesEvents::OnSeasonPassPressed(true);
    UIManager::Instance->ShowStoreProduct(pass->m_OfferId, true);
}
void PanelMenuObjectivesSeason::OnButton_AttemptLogin() { GoalsDoor::AskForName(); }
