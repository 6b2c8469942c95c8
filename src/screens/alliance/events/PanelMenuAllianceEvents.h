#pragma once
#include "screens/alliance/events/PanelMenuAllianceProgress.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonComplete.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonObject.h"
#include "screens/alliance/events/PanelMenuBattleGroupSelect.h"
#include "screens/liveevents/PanelMenuEvents.h"

// The events that an alliance plays, and its season, to which all of them count.
class PanelMenuAllianceEvents : public PanelMenuEvents {
public:
    void GoBack() override;
    void ForgetFight() override;
    HANDLER(OnButton_Multipliers);
    Event<bool> OnToggleTabs;  // its map needs the whole screen, or no longer does

private:
    WIDGET(PanelMenuAllianceSeasonObject, objSeason);
    WIDGET(PanelMenuAllianceSeasonComplete, objSeasonComplete);
    WIDGET(SceneObject, objAbout);  // what the events are for
    WIDGET(PanelMenuAllianceProgress, panelAllianceProgress);
    WIDGET(PanelMenuBattleGroupSelect, panelBattleGroups);
    WIDGET(UILabel, labelMultiplier);  // of the alliance's points
    WIDGET(SceneObject, objMultiplierBadge);
    WIDGET(UILabel, labelMultiplierBadge);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    eGameMode Mode() const override { return eGameMode::ALLIANCE_EVENT; }
    Ptr<EventData>& Played() const override;
    std::string& LastLeague() const override;
    void LoadEvents() override;
    void ComeTo(Ptr<EventData> event) override;
    bool EnterEvent() override;
    bool BeginsOnMap() const override { return false; }  // others have begun something new meanwhile: the list first
    void ShowPlayers() override;
    bool IsMapOver() const override;
    void LeaveMap() override;
    Count Completions() const override;  // in a set, the fighters of his group
    void ShowCompletions() const override;
    Routine DelayedTellPoints() override;

    void CheckAlliance();
    void LoadSeason();
    void SelectDuel(Ptr<EventData> duel);
    void OnEventSetsChanged(EventData& event);

    // the map, on which others fight, too: PanelMenuAllianceEvents_Map.cpp
    void InitializeMap();
    void AskForPlace(int node, Callback<bool> answer);
    void TellSetIsOver();
    void ShowPlaces();
    void ShowCorners();
    Routine DelayedUpdatePlaces(bool wasThere);
    Routine DelayedUpdateSeasonLB();

    bool _hasNoBoard = false;  // of the last season, and none will come
};
