#pragma once
#include "engine/base/Ptr.h"
#include "screens/frame/UIManager.h"
#include "screens/menu/TabBar.h"
#include "screens/squad/PanelMenuSquadInfoDetails.h"
#include "screens/squad/PanelMenuSquadInfoLevelUp.h"
#include "screens/squad/PanelMenuSquadInfoSelect.h"
#include "screens/squad/PanelMenuSquadInfoUnlock.h"
#include "ui/LockerRoomController.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"

class CharacterDetails;

ENUM(eSquadInfoState, NONE = -1, SELECT, DETAILS, LEVELUP, UNLOCK)

class PanelMenuSquadInfo : public PanelBase, public PanelMenuSquadInfoEvents {
public:
    // Opens the page of one robot from any screen.
    static void ShowSquad(const Ptr<CharacterDetails>& character);
    // Opens the robot's page once the player is back in the menu.
    static void ShowAfterFight(const Ptr<CharacterDetails>& character);
    void SetSquad(UIManager::MenuState menu, const Ptr<CharacterDetails>& character);
    void TurnTo(const Ptr<CharacterDetails>& character);

    void ChangeState(eSquadInfoState newState, bool instant);
    eSquadInfoState State() const { return _state; }

    void AttemptLevelUp(const Ptr<CharacterDetails>& details, int levelDiff);
    void AttemptRankUp(const Ptr<CharacterDetails>& details);
    void AttemptOverdrive(const Ptr<CharacterDetails>& details);

    PanelMenuSquadInfoSelect& Select() { return *panelSelect; }
    PanelMenuSquadInfoDetails& Details() { return *panelDetails; }
    PanelMenuSquadInfoLevelUp& LevelUp() { return *panelLevelUp; }
    PanelMenuSquadInfoUnlock& Unlock() { return *panelUnlock; }

private:
    WIDGET(PanelMenuSquadInfoSelect, panelSelect);
    WIDGET(PanelMenuSquadInfoDetails, panelDetails);
    WIDGET(PanelMenuSquadInfoLevelUp, panelLevelUp);
    WIDGET(PanelMenuSquadInfoUnlock, panelUnlock);
    WIDGET(LockerRoomController, vfxStage);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    PanelBase* PageOf(eSquadInfoState state) const;
    void SetState(eSquadInfoState state) { ChangeState(state, !Active()); }
    void OnStateChange(eSquadInfoState state);
    void OnSquadInfoSelect(eCharacterNames id, eRarity rarity, bool owned);
    void OnSquadInfoBack();
    Routine DelayedLevelUp(Ptr<CharacterDetails> details, int levelDiff);
    Routine DelayedRankUp(Ptr<CharacterDetails> details);
    Routine DelayedOverdrive(Ptr<CharacterDetails> details);
    Routine Switch(eSquadInfoState state);
    Routine ShowResult();
    Routine WaitForTally();
    Routine Announce();
    bool FillUnlockedAbility(const CharacterDetails& details);

    // The screen to which the back button leads; NULL_: the list of robots.
    UIManager::MenuState _stateMenu = UIManager::MenuState::NULL_;
    eSquadInfoState _state = eSquadInfoState::NONE;
    TabBar tabs;
};
