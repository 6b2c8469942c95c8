#include "progression/tutorial/DueLessons.h"
#include "progression/tutorial/LessonEvents.h"
#include "screens/frame/UIManager.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "screens/squadselect/TeamRequest.h"
#include "ui/PanelBase.h"
#include "ui/events/TutorialEvents.h"

// Two screens can open in front of the one that offers a fight: the choice of robots for the fight, and in front of
// that the team builder.

void UIManager::ShowSquadSelect(const SquadRequest& request) {
    LoadMissing({{&UIManager::_pnlMenuSquadSelect, "Menu/PanelMenuSquadSelect"}});
    if (!_pnlMenuSquadSelect) return;
    PanelMenuSquadSelectEvents::OnFightWantedEvent(request);
    _stateSquadSelect = _stateMenu;
    Hide(this->*ScreenOf(_stateMenu).panel);
    Show(_pnlMenuSquadSelect);
}

void UIManager::HideSquadSelect() {
    _stateSquadSelect = _stateSquadTeam = MenuState::NULL_;
    Hide(IsActive(_pnlMenuSquadSelectTeam) ? _pnlMenuSquadSelectTeam : _pnlMenuSquadSelect);
    Show(this->*ScreenOf(_stateMenu).panel);
}

void UIManager::ShowSquadSelectTeam(const TeamRequest& request) {
    LoadMissing({{&UIManager::_pnlMenuSquadSelectTeam, "Menu/PanelMenuSquadSelectTeam"}});
    if (!_pnlMenuSquadSelectTeam) return;
    PanelMenuSquadSelectTeamEvents::OnTeamWantedEvent(request);
    _stateSquadTeam = _stateMenu;
    Hide(FrontScreen());
    Show(_pnlMenuSquadSelectTeam);
    bool isAlone = request.places == 1;
    if (!isAlone && DueLessons::IsTeamDue()) LessonEvents::OnStartLesson(eTutorial::TEAM_1);
}

void UIManager::HideSquadSelectTeam() {
    _stateSquadTeam = MenuState::NULL_;
    Hide(_pnlMenuSquadSelectTeam);
    Show(FrontScreen());
}

void UIManager::LeaveSquads(MenuState screen) {
    if (_stateMenu == screen && IsActive(_pnlMenuSquadSelectTeam)) HideSquadSelectTeam();
    if (_stateMenu == screen && IsActive(_pnlMenuSquadSelect)) HideSquadSelect();
    for (MenuState* behind : {&_stateSquadSelect, &_stateSquadTeam})
        if (*behind == screen) *behind = MenuState::NULL_;
}

Ref<PanelBase> UIManager::FrontScreen() const {
    return _stateSquadSelect == _stateMenu ? _pnlMenuSquadSelect : this->*ScreenOf(_stateMenu).panel;
}

Ref<PanelBase> UIManager::FrontPage() const {
    for (const Ref<PanelBase>& front : {_pnlMenuSquadSelectTeam, _pnlMenuSquadSelect})
        if (front && front->IsShown()) return front;
    const MenuScreen& screen = ScreenOf(_stateMenu);
    return screen.panel ? this->*screen.panel : Ref<PanelBase>();
}

bool UIManager::BackInSquadSelect() {
    const bool isTeam = IsActive(_pnlMenuSquadSelectTeam), isFight = !isTeam && IsActive(_pnlMenuSquadSelect);
    if (isTeam) PanelMenuSquadSelectTeamEvents::OnBackEvent();
    if (isFight) PanelMenuSquadSelectEvents::OnBackEvent();
    return isTeam || isFight;
}
