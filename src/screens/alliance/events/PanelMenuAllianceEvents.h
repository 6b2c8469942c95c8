#pragma once
#include "screens/alliance/events/PanelMenuAllianceProgress.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonComplete.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonObject.h"
#include "screens/alliance/events/PanelMenuBattleGroupSelect.h"
#include "screens/liveevents/PanelMenuEvents.h"

// The alliance's events, and the season in which the points of all events are counted.
class PanelMenuAllianceEvents : public PanelMenuEvents {
public:
    void GoBack() override;
    void ForgetFight() override;
    HANDLER(OnButton_Multipliers);
    Event<bool> OnToggleTabs;  // false: hides the tabs, because the page needs the whole screen

private:
    WIDGET(PanelMenuAllianceSeasonObject, objSeason);
    WIDGET(PanelMenuAllianceSeasonComplete, objSeasonComplete);
    WIDGET(SceneObject, objAbout);
    WIDGET(PanelMenuAllianceProgress, panelAllianceProgress);
    WIDGET(PanelMenuBattleGroupSelect, panelBattleGroups);
    WIDGET(UILabel, labelMultiplier);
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
    // The first visit since the program's start begins at the list of events, because other members may have opened a
    // new set of maps meanwhile.
    bool BeginsOnMap() const override { return false; }
    void ShowPlayers() override;
    bool IsMapOver() const override;
    void LeaveMap() override;
    // The number of fighters in the player's battle group, or else how often the player has completed a map.
    Count Completions() const override;
    void ShowCompletions() const override;
    Routine DelayedTellPoints() override;

    void CheckAlliance();
    void LoadSeason();
    void SelectDuel(Ptr<EventData> duel);
    void OnEventSetsChanged(EventData& event);

    void InitializeMap();
    void AskForPlace(int node, Callback<bool> answer);
    void TellSetIsOver();
    void ShowPlaces();
    void ShowCorners();
    Routine DelayedUpdatePlaces(bool wasThere);
    Routine DelayedUpdateSeasonLB();

    bool _hasNoBoard = false;
};
