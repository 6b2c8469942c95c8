#include "screens/items/PanelMenuItemTeamObject.h"

#include "characters/CharacterDetails.h"
#include "engine/widgets/Layout.h"
#include "screens/squad/PanelMenuSquadCardObject.h"

LAYOUT_CLASS(PanelMenuItemTeamObject);

void PanelMenuItemTeamObject::EnableTeam(const Ptr<CharacterDetails>& robot, Callback<> chosen) {
    _chosen = std::move(chosen);
    if (!squadObject) squadObject = &Layout::Make<PanelMenuSquadCardObject>(*objSquad);
    if (squadObject) squadObject->EnableSquadInfo(robot);
    Object().SetActive(true);
}

void PanelMenuItemTeamObject::RefreshTeam(float share) {
    if (squadObject) squadObject->UpdateHeal(share);
}

void PanelMenuItemTeamObject::OnButton_Select() { _chosen(); }
