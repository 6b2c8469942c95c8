#pragma once
#include <string>
#include <vector>

#include "app/GameTypes.h"
#include "engine/base/Enum.h"
#include "screens/alliance/PanelMenuAllianceClanSearch.h"
#include "screens/alliance/PanelMenuAllianceCreate.h"
#include "screens/alliance/PanelMenuAllianceHome.h"
#include "screens/alliance/PanelMenuAllianceMembers.h"
#include "screens/alliance/chat/PanelMenuAllianceChat.h"
#include "screens/alliance/chat/PanelMenuAllianceUserChat.h"
#include "screens/alliance/events/PanelMenuAllianceEvents.h"
#include "screens/alliance/treasury/PanelMenuAllianceTreasury.h"
#include "screens/alliance/war/PanelMenuAllianceWars.h"
#include "screens/events/PanelMenuAllianceTabEvents.h"
#include "ui/PanelBase.h"
#include "ui/widgets/PanelMenuEdgeObject.h"

// Who the player is to alliances: not there yet, looking for one, a member.
ENUM(eAllianceState, NONE = -2, LOCKED, JOIN, HOME)

// Alliances. Who has none finds one or founds it; a member sees his own, who is in it, and what they say.
class PanelMenuAlliance : public PanelBase, public PanelMenuAllianceTabEvents {
public:
    eAllianceState State() const { return _state; }

private:
    WIDGET(PanelMenuEdgeObject, edges);
    WIDGET(PanelMenuAllianceClanSearch, panelPopupSearch);
    WIDGET(PanelMenuAllianceCreate, panelPopupCreate);
    WIDGET(PanelMenuAllianceHome, panelHome);
    WIDGET(PanelMenuAllianceMembers, panelMembers);
    WIDGET(PanelMenuAllianceEvents, panelEvents);
    WIDGET(PanelMenuAllianceWars, panelWars);
    WIDGET(PanelMenuAllianceChat, panelChat);
    WIDGET(PanelMenuAllianceUserChat, panelPopupChat);
    WIDGET(PanelMenuAllianceTreasury, panelTreasury);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    struct Tab {
        std::string title;
        PanelBase* page;
        eGameMode mode = eGameMode::NONE;  // whose fights are entered there
        int (*news)() = nullptr;           // what its badge counts
    };
    std::vector<Tab> Tabs() const;  // of the state
    int FirstTab() const;
    void ToggleTabs(bool shown);
    void ShowBadges();
    eAllianceState StateNow() const;
    void ChangeState(eAllianceState state, bool instant);
    void ShowTab(int tab, bool instant);
    void ShowOthers();
    void HidePage(bool instant);
    void ShowLocked(bool instant);
    void OnAllianceChanged();
    Routine DelayedGetClanMembers();
    Routine DelayedCorrectName();

    eAllianceState _state = eAllianceState::NONE;
    int _tab = 0;
    PanelBase* _page = nullptr;  // that is shown
    bool _hasTabs = false;
};
