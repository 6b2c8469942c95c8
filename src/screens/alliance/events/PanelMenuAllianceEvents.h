#pragma once
#include "screens/alliance/chat/PanelMenuAllianceChat.h"
#include "screens/alliance/events/PanelMenuAllianceProgress.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonComplete.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonObject.h"
#include "screens/alliance/events/PanelMenuBattleGroupSelect.h"
#include "screens/liveevents/PanelMenuEvents.h"

// The events that an alliance plays, and its season, to which all of them count.
class PanelMenuAllianceEvents : public PanelMenuEvents {
public:
    void GoBack() override;
    void OnButton_Difficulties() override;
    HANDLER(OnButton_Chat);
    HANDLER(OnButton_CloseChat);

protected:
    WIDGET(PanelMenuAllianceSeasonObject, objSeason);
    WIDGET(PanelMenuAllianceSeasonComplete, objSeasonComplete);
    WIDGET(PanelMenuAllianceProgress, panelAllianceProgress);
    WIDGET(PanelMenuBattleGroupSelect, panelBattleGroups);
    WIDGET(SceneObject, objChatBadge);
    WIDGET(SceneObject, objChat);
    WIDGET(PanelMenuAllianceChat, panelChat);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    eGameMode Mode() const override { return eGameMode::ALLIANCE_EVENT; }
    Ptr<EventData>& Played() const override;
    std::string& LastLeague() const override;
    void LoadEvents() override;
    bool EnterEvent() override;
    void LeaveMap() override;
    void ShowCompletions() const override;
    Routine DelayedTellPoints() override;

private:
    void LoadSeason();
    void OnEventSetsChanged(EventData& event);

    // the map, on which others fight, too: PanelMenuAllianceEvents_Map.cpp
    void InitializeMap();
    void AskForPlace(int node, Callback<bool> answer);
    void ToggleChat(bool shown);
    Routine DelayedUpdatePlaces();
    Routine DelayedUpdateSeasonLB();
};
