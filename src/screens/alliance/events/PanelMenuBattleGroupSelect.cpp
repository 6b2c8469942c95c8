#include "screens/alliance/events/PanelMenuBattleGroupSelect.h"

#include <algorithm>

#include "alliance/economy/AllianceWallet.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/records/QV_League.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "screens/alliance/events/PanelMenuBattleGroupHistoryObject.h"
#include "screens/alliance/events/PanelMenuMapSelectObject.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelConnectingEvents.h"

LAYOUT_CLASS(PanelMenuBattleGroupSelect);

using View = PanelMenuBattleGroupSelect::eBattleGroupSelect;

static void Refuse(const char* key, std::string_view reason) {
    PopupManager::Ask("PanelPopupOk", "ok",
                      {.title = Localize(key), .body = Localize("k_BG_REFUSED_" + ToUpper(reason) + "_INFO")});
}

AllianceEventProgressionData& PanelMenuBattleGroupSelect::Sets() const {
    return *AllianceEventProgressionData::Of(eventData);
}

void PanelMenuBattleGroupSelect::ShowBattleGroupSelect(Ptr<EventData> event) {
    bool isNew = std::exchange(eventData, event) != event;
    Object().SetActive(true);
    labelEvent->SetText(eventData->league->name);
    RestartRoutine("DelayedUpdateEventTimer", DelayedUpdateEventTimer());
    // A plan goes on while others change something; it ends when a set has been opened.
    bool isPlanning = state == View::SELECT_BATTLEGROUP_MAP || state == View::SELECT_BATTLEGROUP_SUMMARY;
    if (isNew || !isPlanning || Sets().ActiveEventSet()) Show(FirstView());
}

// A player who looks back at earlier sets isn't disturbed, and the groups stay where he has scrolled them.
void PanelMenuBattleGroupSelect::Refresh() {
    if (state == View::BATTLEGROUP_HISTORY) return;
    if (state == View::SELECT_BATTLEGROUP_JOIN && Sets().ActiveEventSet()) ShowBattleGroups();
    else ShowBattleGroupSelect(eventData);
}

View PanelMenuBattleGroupSelect::FirstView() const {
    return Sets().ActiveEventSet() ? View::SELECT_BATTLEGROUP_JOIN : View::SELECT_BATTLEGROUP_COUNT;
}

void PanelMenuBattleGroupSelect::Show(View view) {
    state = view;
    panelBattleGroupCountSelect->SetActive(view == View::SELECT_BATTLEGROUP_COUNT);
    SetActive(panelMapsSelect, view == View::SELECT_BATTLEGROUP_MAP);
    panelBattleGroupSummary->SetActive(view == View::SELECT_BATTLEGROUP_SUMMARY);
    SetActive(panelBattleGroupsSelect, view == View::SELECT_BATTLEGROUP_JOIN);
    SetActive(panelEventSetHistory, view == View::BATTLEGROUP_HISTORY);
    objNoHistory->SetActive(view == View::BATTLEGROUP_HISTORY && Sets().Sets().empty());
    objHistoryInfo->SetActive(view == View::BATTLEGROUP_HISTORY);
    buttonHistory->SetActive(view == FirstView());
    int number = Sets().ActiveEventSet() ? Sets().ActiveEventSet()->id : Sets().NextSetId();
    labelStateTitle->SetText(view == View::BATTLEGROUP_HISTORY ? Localize("k_BG_HISTORY")
                             : view == View::SELECT_BATTLEGROUP_MAP
                                 ? Localize("k_BG_MAP_FOR", selectedMaps.size() + 1, selectedBattleGroupCount)
                                 : Localize("k_BG_SET", number + 1));
    objLeader->SetActive(AllianceWallet::MaySpend());
    labelEventSetNotStarted->SetActive(!AllianceWallet::MaySpend());
    if (view == View::SELECT_BATTLEGROUP_COUNT) ShowCosts();
    if (view == View::SELECT_BATTLEGROUP_MAP) ShowMaps();
    if (view == View::SELECT_BATTLEGROUP_SUMMARY) ShowSummary();
    if (view == View::SELECT_BATTLEGROUP_JOIN) {
        ShowBattleGroups();
        ShowFromBeginning(*panelBattleGroupsSelect, Sets().ActiveEventSet()->m_BattleGroupList.size(),
                          *gridBattleGroups);
    }
    if (view == View::BATTLEGROUP_HISTORY) ShowHistory();
}

bool PanelMenuBattleGroupSelect::GoBack() {
    if (state == FirstView()) return false;
    bool isLast = state == View::SELECT_BATTLEGROUP_SUMMARY;
    if (isLast) selectedMaps.clear();
    Show(isLast ? View::SELECT_BATTLEGROUP_MAP : FirstView());
    return true;
}

// The time is that of the set, or of the whole event between two sets.
Routine PanelMenuBattleGroupSelect::DelayedUpdateEventTimer() {
    for (;; co_await Seconds(1)) {
        const EventSetData* set = Sets().ActiveEventSet();
        if (!set && state == View::SELECT_BATTLEGROUP_JOIN) Show(FirstView());
        double left = set ? double(set->TimeRemaining()) : eventData->league->timeRemaining;
        labelEventTimer->SetText(
            Localize(set ? "k_BG_SET_ENDS" : "k_UI_EVENT_ENDS", QVAsyncTimer::FormattedTime(left)));
    }
}

// ---- Planning a set ----

static std::string PriceText(const std::vector<Currency>& costs) {
    std::vector<std::string> parts;
    for (const Currency& cost : costs)
        parts.push_back(FormatText("{0:n0} {1}", cost.Amount, Localize("k_CURRENCY_" + ToUpper(NameOf(cost.Type)))));
    return parts.empty() ? Localize("k_BG_NO_PRICE") : engine::Join(parts, ", ");
}

void PanelMenuBattleGroupSelect::ShowCosts() {
    for (std::size_t i = 0; i < labelCosts.size(); ++i) {
        bool isOffered = int(i) < Sets().MaxBattleGroups();
        buttonCounts[i]->SetActive(isOffered), SetActive(labelCosts[i], isOffered);
        std::vector<Currency> least = AllianceEventProgressionData::GetCosting(std::vector<int>(i + 1, 0));
        labelCosts[i]->SetText(least.empty() ? PriceText(least) : Localize("k_BG_PRICE_FROM", PriceText(least)));
    }
    gridCounts->Reposition(), gridCosts->Reposition();
}

void PanelMenuBattleGroupSelect::ChooseCount(int count) {
    selectedBattleGroupCount = count;
    selectedMaps.clear();
    Show(View::SELECT_BATTLEGROUP_MAP);
}
void PanelMenuBattleGroupSelect::OnButton_1() { ChooseCount(1); }
void PanelMenuBattleGroupSelect::OnButton_2() { ChooseCount(2); }
void PanelMenuBattleGroupSelect::OnButton_3() { ChooseCount(3); }
void PanelMenuBattleGroupSelect::OnButton_4() { ChooseCount(4); }
void PanelMenuBattleGroupSelect::OnButton_5() { ChooseCount(5); }

void PanelMenuBattleGroupSelect::ShowMaps() {
    auto count = std::size_t(eventData->m_episodeData->GetValidDifficultyCount());
    int group = int(selectedMaps.size());
    ShowTiles(mapObjects, *gridMaps, count, [&](auto& card, std::size_t i) {
        card.EnableMap(*eventData, int(i), PriceText(AllianceEventProgressionData::GetGroupCost(group, int(i))),
                       {this, &PanelMenuBattleGroupSelect::ChooseMap});
    });
    ShowFromBeginning(*panelMapsSelect, count, *gridMaps);
}

void PanelMenuBattleGroupSelect::ChooseMap(int map) {
    UISounds::Play("Popup");
    selectedMaps.push_back(map);
    bool isComplete = int(selectedMaps.size()) == selectedBattleGroupCount;
    Show(isComplete ? View::SELECT_BATTLEGROUP_SUMMARY : View::SELECT_BATTLEGROUP_MAP);
}

void PanelMenuBattleGroupSelect::ShowSummary() {
    for (std::size_t i = 0; i < summaryDataList.size(); ++i) {
        bool isShown = i < selectedMaps.size();
        SetActive(summaryDataList[i], isShown);
        if (isShown)
            summaryDataList[i]->SetText(
                Localize("k_BG_GROUP_COST", i + 1, EpisodeDifficulty::GetDifficultyText(eDifficulty(selectedMaps[i])),
                         PriceText(AllianceEventProgressionData::GetGroupCost(int(i), selectedMaps[i]))));
    }
    std::vector<Currency> total = AllianceEventProgressionData::GetCosting(selectedMaps);
    labelTotalCost->SetText(total.empty() ? Localize("k_BG_FREE") : Localize("k_BG_COST", PriceText(total)));
}

void PanelMenuBattleGroupSelect::OnButton_Next() {
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_MISC"));
    Sets().ActivateNewEventSet(selectedMaps, {this, [this](eEventSetRefusal refusal) {
                                                  PanelConnectingEvents::OnHideConnectEvent();
                                                  if (refusal != eEventSetRefusal::None)
                                                      Refuse("k_BG_NOT_OPENED", NameOf(refusal));
                                                  if (refusal == eEventSetRefusal::TooPoor) return;  // he may change it
                                                  selectedMaps.clear();
                                                  Show(FirstView());
                                                  if (refusal == eEventSetRefusal::None) UISounds::Play("Fireworks");
                                              }});
}

// ---- A set that is played ----

void PanelMenuBattleGroupSelect::ShowBattleGroups() {
    const EventSetData* set = Sets().ActiveEventSet();
    const BattleGroupData* own = Sets().CurrentBattleGroup();
    ShowTiles(battleGroupObjects, *gridBattleGroups, set->m_BattleGroupList.size(), [&](auto& card, std::size_t i) {
        const BattleGroupData& group = set->m_BattleGroupList[i];
        card.EnableGroup(*eventData, group, Sets().GetJoinRefusal(int(i)), own && own->id == group.id,
                         {this, &PanelMenuBattleGroupSelect::Join}, {this, [this](int shown) { OnSpectate(shown); }});
    });
}

void PanelMenuBattleGroupSelect::Join(int group) {
    auto enter = [this] {
        if (const BattleGroupData* own = Sets().CurrentBattleGroup()) OnEnterMap(own->m_mapIndex);
    };
    if (Sets().CurrentBattleGroup()) return enter();
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_MISC"));
    Sets().JoinBattleGroup(group, {this, [this, enter](eJoinRefusal refusal) {
                                       PanelConnectingEvents::OnHideConnectEvent();
                                       if (refusal == eJoinRefusal::None) return enter();
                                       Show(FirstView());
                                       Refuse("k_BG_NOT_JOINED", NameOf(refusal));
                                   }});
}

// ---- What was, and what it brings ----

void PanelMenuBattleGroupSelect::ShowHistory() {
    std::vector<const EventSetData*> over;
    for (const EventSetData& set : Sets().Sets())
        if (!set.IsRunning()) over.insert(over.begin(), &set);  // the latest first
    ShowTiles(setObjects, *gridEventSets, over.size(), [&](auto& row, std::size_t i) { row.EnableSet(*over[i]); });
    objNoHistory->SetActive(over.empty());
    ShowFromBeginning(*panelEventSetHistory, over.size(), *gridEventSets);
}

void PanelMenuBattleGroupSelect::OnButton_History() { Show(View::BATTLEGROUP_HISTORY); }
void PanelMenuBattleGroupSelect::OnButton_AllianceRewards() { PanelPopupEventRewards::Open(eventData); }
