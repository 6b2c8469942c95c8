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

// The sets of maps in an alliance event. A leader plans a set: how many battle groups, on which maps, and at which
// price for the alliance. During a set, each member can join one of its groups.
class PanelMenuBattleGroupSelect : public engine::UIView {
public:
    MEMBER_ENUM(eBattleGroupSelect, SELECT_BATTLEGROUP_COUNT, SELECT_BATTLEGROUP_MAP, SELECT_BATTLEGROUP_SUMMARY,
                SELECT_BATTLEGROUP_JOIN, BATTLEGROUP_HISTORY)

    void ShowBattleGroupSelect(Ptr<EventData> event);
    void ForgetPlan();
    void Refresh();
    bool GoBack();          // returns false on the first page
    Event<int> OnEnterMap;  // the player goes to this map
    Event<int> OnSpectate;  // the player wants to look at the battle group with this index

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
    WIDGETS(UILabel, labelCosts);  // the lowest price for each number of battle groups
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
    std::size_t ShowMaps();  // returns the number of maps
    void ShowSummary();
    // Says who or what keeps a leader from opening a set of maps: the name of the member who has opened one or is just
    // opening one, or of the money that is missing.
    std::string WhatHinders(eEventSetRefusal refusal) const;
    // How long another leader, who is just opening a set of maps, can still keep the player from it.
    std::int64_t SecondsLocked() const;
    const BattleGroupData* GroupFor(int strength) const;
    void ShowBattleGroups();
    void ShowHistory();
    void Join(int group);
    Routine DelayedUpdateEventTimer();

    Ptr<EventData> eventData;
    eBattleGroupSelect state{};
    int selectedBattleGroupCount = 1;
    std::vector<int> selectedMaps;
    std::vector<Ref<PanelMenuMapSelectObject>> mapObjects;
    std::vector<Ref<PanelMenuBattleGroupSelectObject>> battleGroupObjects;
    std::vector<Ref<PanelMenuBattleGroupHistoryObject>> setObjects;
};
