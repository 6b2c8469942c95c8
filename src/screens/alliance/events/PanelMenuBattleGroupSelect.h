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

// The sets of maps in an alliance event. Before a set begins, a leader plans it: how many battle groups, on which maps,
// and at which price for the alliance. During a set, each member joins one of its groups, and returns to its map from
// here.
// Groups and sets have numbers from 1, and maps have names, because the members talk about them.
class PanelMenuBattleGroupSelect : public engine::UIView {
public:
    MEMBER_ENUM(eBattleGroupSelect, SELECT_BATTLEGROUP_COUNT, SELECT_BATTLEGROUP_MAP, SELECT_BATTLEGROUP_SUMMARY,
                SELECT_BATTLEGROUP_JOIN, BATTLEGROUP_HISTORY)

    void ShowBattleGroupSelect(Ptr<EventData> event);
    void ForgetPlan();      // drops a half-made plan when the player comes back from the event's card
    void Refresh();         // called when other members have changed something
    bool GoBack();          // goes back one page; returns false on the first page
    Event<int> OnEnterMap;  // the player belongs to a group, and goes to this map
    Event<int> OnSpectate;  // the player wants to look at the group with this index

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
    WIDGETS(UILabel, labelCosts);  // the lowest price for each number of groups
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
    // Lowest price of the whole plan if the next battle group gets this map.
    std::vector<Currency> LeastCost(int map) const;
    void ChooseCount(int count);
    void ChooseMap(int map);
    std::size_t ShowMaps();  // shows the maps to choose from, and returns how many there are
    void ShowSummary();
    // What prevents the next set: the name of the member who has opened a set or is just opening one, or of the money
    // that is missing.
    std::string WhatHinders(eEventSetRefusal refusal) const;
    std::int64_t SecondsLocked() const;  // how long another leader, who is opening the set, can still block it
    const BattleGroupData* GroupFor(int strength) const;
    void ShowBattleGroups();
    void ShowHistory();
    void Join(int group);
    Routine DelayedUpdateEventTimer();

    Ptr<EventData> eventData;
    eBattleGroupSelect state{};
    int selectedBattleGroupCount = 1;
    std::vector<int> selectedMaps;  // the map chosen for each battle group
    std::vector<Ref<PanelMenuMapSelectObject>> mapObjects;
    std::vector<Ref<PanelMenuBattleGroupSelectObject>> battleGroupObjects;
    std::vector<Ref<PanelMenuBattleGroupHistoryObject>> setObjects;
};
