#include "screens/squadselect/PanelMenuSquadSelectListObject.h"

#include "app/GameTypes.h"
#include "engine/widgets/Layout.h"
#include "save/PlayerData.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"

LAYOUT_CLASS(PanelMenuSquadSelectListObject);

void PanelMenuSquadSelectListObject::InitList(int index) {
    _index = index;
    squadObj = &Layout::Make<PanelMenuSquadListObject>(*objSquad);
    DisableList();
}

void PanelMenuSquadSelectListObject::Show(const SquadInfo& robot) {
    _info = robot;
    SelectList(false, true);
    EnableSquadInactive(false);
    objSquad->SetActive(robot.Valid());
    objGetMore->SetActive(!robot.Valid());
    Object().SetActive(true);
}

void PanelMenuSquadSelectListObject::EnableList(const SquadInfo& robot, eGameMode mode) {
    Show(robot);
    SquadLook::SetCharacterFrameSelect(*spriteSelected, robot.Rarity, eSquadState::ALL, true);
    squadObj->InitSquad(robot.ID, robot.Rarity, true);
    squadObj->EnableSquadAll();
    squadObj->ToggleCooldown(mode);
    squadObj->ToggleBadges(mode, robot.ID, robot.Rarity);
    bool rests = mode == eGameMode::PVP_DEFENSE || mode == eGameMode::PVP_EVENT || mode == eGameMode::PVP_RIVAL;
    auto details = PlayerData::Instance->GetOwnedCharacterDetails(robot.ID, robot.Rarity);
    squadObj->ShowHealth(rests ? nullptr : details.Get());
}

void PanelMenuSquadSelectListObject::EnableMore() { Show({}); }

void PanelMenuSquadSelectListObject::DisableList() {
    Show({});
    Object().SetActive(false);
}

void PanelMenuSquadSelectListObject::SelectList(bool select, bool instant) {
    TweenAlpha::Begin(&spriteSelected->Object(), instant ? 0 : 0.25f, select ? 1 : 0);
}

void PanelMenuSquadSelectListObject::EnableSquadInactive(bool inactive) {
    _inactive = inactive;
    squadObj->EnableSquadInactive(inactive);
}

void PanelMenuSquadSelectListObject::OnButton_Select() {
    if (!_inactive) PanelMenuSquadSelectTeamEvents::OnListSelectEvent(_index);
}
