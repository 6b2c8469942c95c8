#pragma once
#include <vector>

#include "engine/base/Enum.h"
#include "engine/widgets/Widgets.h"

struct BattleGroupData;
class AllianceEventProgressionData;
class EventData;
class PanelMenuBattleGroupHistoryObject;
class PanelMenuBattleGroupSelectObject;
class PanelMenuMapSelectObject;
struct Currency;
enum class eEventSetRefusal : int;

// The sets of an alliance event. Between two of them a leader plans the next one: how many battle groups, on which
// maps, and what the alliance pays for it. While one is played, every member goes into one of its groups, and comes
// back to it from here.
//
// Groups and sets are counted from 1 and maps called by their names, here, in the chat and in the feed: members talk
// about them. The title says which set it is, and the price is told in a sentence. Whoever is refused reads what he can
// do instead.
class PanelMenuBattleGroupSelect : public engine::UIView {
public:
    MEMBER_ENUM(eBattleGroupSelect, SELECT_BATTLEGROUP_COUNT, SELECT_BATTLEGROUP_MAP, SELECT_BATTLEGROUP_SUMMARY,
                SELECT_BATTLEGROUP_JOIN, BATTLEGROUP_HISTORY)

    void ShowBattleGroupSelect(Ptr<EventData> event);
    void ForgetPlan();      // he comes from the event's card: it begins anew
    void Refresh();         // others have changed something
    bool GoBack();          // to the step before; false: there is none
    Event<int> OnEnterMap;  // the player is in that group now, and goes to its map
    Event<int> OnSpectate;  // he wants to look at that group

    HANDLER(OnButton_1) { ChooseCount(1); }
    HANDLER(OnButton_2) { ChooseCount(2); }
    HANDLER(OnButton_3) { ChooseCount(3); }
    HANDLER(OnButton_4) { ChooseCount(4); }
    HANDLER(OnButton_5) { ChooseCount(5); }
    HANDLER(OnButton_Next);
    HANDLER(OnButton_History);
    HANDLER(OnButton_AllianceRewards);

private:
    WIDGET(UILabel, labelEvent);
    WIDGET(UILabel, labelEventTimer);
    WIDGET(UILabel, labelStateTitle);
    WIDGET(SceneObject, panelBattleGroupCountSelect);
    WIDGET(SceneObject, objLeader);
    WIDGET(UIGrid, gridCounts);
    WIDGET(UIGrid, gridCosts);
    WIDGETS(UIButton, buttonCounts);
    WIDGETS(UILabel, labelCosts);  // of so many groups, at least
    WIDGET(UILabel, labelTreasury);
    WIDGET(UILabel, labelEventSetNotStarted);
    WIDGET(UIScrollView, panelMapsSelect);
    WIDGET(UIGrid, gridMaps);
    WIDGET(SceneObject, panelBattleGroupSummary);
    WIDGET(UIGrid, gridSummary);
    WIDGETS(UILabel, summaryDataList);
    WIDGET(UILabel, labelTotalCost);
    WIDGET(UIScrollView, panelBattleGroupsSelect);
    WIDGET(UIGrid, gridBattleGroups);
    WIDGET(UIScrollView, panelEventSetHistory);
    WIDGET(UIGrid, gridEventSets);
    WIDGET(SceneObject, objNoHistory);
    WIDGET(SceneObject, objHistoryInfo);
    WIDGET(SceneObject, buttonHistory);

    AllianceEventProgressionData& Sets() const;
    eBattleGroupSelect FirstView() const;
    void Show(eBattleGroupSelect view);
    void ShowStateTitle();
    std::string TimeText() const;
    void ShowRole();
    void ShowCosts();
    void ShowTreasury();
    std::vector<Currency> LeastCost(int map) const;  // of the plan, once this one is the next group's
    void ChooseCount(int count);
    void ChooseMap(int map);
    std::size_t ShowMaps();  // how many there are
    void ShowSummary();
    std::string WhatHinders(eEventSetRefusal refusal) const;  // the next set: a member's, or money that is missing
    std::int64_t SecondsLocked() const;                       // by another leader, who opens the set
    const BattleGroupData* GroupFor(int strength) const;
    void ShowBattleGroups();
    void ShowHistory();
    void Join(int group);
    Routine DelayedUpdateEventTimer();

    Ptr<EventData> eventData;
    eBattleGroupSelect state{};
    int selectedBattleGroupCount = 1;
    std::vector<int> selectedMaps;  // by group
    std::vector<Ref<PanelMenuMapSelectObject>> mapObjects;
    std::vector<Ref<PanelMenuBattleGroupSelectObject>> battleGroupObjects;
    std::vector<Ref<PanelMenuBattleGroupHistoryObject>> setObjects;
};
