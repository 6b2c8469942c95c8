#include "screens/squadselect/PanelMenuSquadSelectObject.h"

#include "core/GameTypes.h"
#include "engine/widgets/Layout.h"
#include "player/PlayerData.h"
#include "progression/MatchUp.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"

LAYOUT_CLASS(PanelMenuSquadSelectObject);

void PanelMenuSquadSelectObject::InitSelect(int index) {
    _index = index;
    _squad = &Layout::Make<PanelMenuSquadCardObject>(*objSquad);
}

void PanelMenuSquadSelectObject::EnableSelect(const Ptr<CharacterDetails>& details, const RobotStats& stats,
                                              const MatchUp& match) {
    Object().SetActive(true);
    objAdd->SetActive(false);
    _squad->InitSquad(details->m_eNames, details->m_characterRarity, true);
    _squad->EnableSquadSelect(details, stats);
    _squad->EnableSquadInactive(!match.GetEligible(details));
    SetActive(spriteGender, match.Gender() != eFightGender::MIX);
    spriteGender->SetSprite(SquadLook::GetGenderSprite(*details));
    spriteSelected->SetSprite(SquadLook::GetSelectFrame(details->m_characterRarity, false));
}

void PanelMenuSquadSelectObject::EnableFree() {
    Object().SetActive(true);
    objAdd->SetActive(true);
    SetActive(spriteGender, false);
    _squad->DisableSquad();
}

void PanelMenuSquadSelectObject::HighlightSelect(bool highlight, bool instant) {
    float seconds = instant ? 0 : TIME_TWEEN;
    TweenScale::Begin(objSquad.Get(), seconds, highlight ? 1.1f : 1);
    TweenAlpha::Begin(&spriteSelected->Object(), seconds, highlight ? 1 : 0);
}

void PanelMenuSquadSelectObject::ShowRepair(float from) { _squad->ShowRepair(from); }

void PanelMenuSquadSelectObject::OnButton_Select() { PanelMenuSquadSelectEvents::OnSquadSelectEvent(_index); }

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
    SetActive(spriteGender, false);
    objSquad->SetActive(robot.Valid());
    objGetMore->SetActive(!robot.Valid());
    Object().SetActive(true);
}

void PanelMenuSquadSelectListObject::EnableList(const SquadInfo& robot, eGameMode mode) {
    Show(robot);
    spriteSelected->SetSprite(SquadLook::GetSelectFrame(robot.Rarity, true));
    squadObj->InitSquad(robot.ID, robot.Rarity, true);
    squadObj->EnableSquadAll();
    squadObj->ToggleCooldown(mode);
    squadObj->ToggleBadges(mode, robot.ID, robot.Rarity);
}

void PanelMenuSquadSelectListObject::ShowGender(const CharacterDetails& robot) {
    SetActive(spriteGender, true);
    spriteGender->SetSprite(SquadLook::GetGenderSprite(robot));
}

void PanelMenuSquadSelectListObject::DisableList() {
    Show({});
    Object().SetActive(false);
}

void PanelMenuSquadSelectListObject::SelectList(bool select, bool instant) {
    TweenAlpha::Begin(&spriteSelected->Object(), instant ? 0 : 0.25f, select ? 1 : 0);
}

void PanelMenuSquadSelectListObject::EnableSquadInactive(bool inactive) { squadObj->EnableSquadInactive(inactive); }

void PanelMenuSquadSelectListObject::OnButton_Select() { PanelMenuSquadSelectTeamEvents::OnListSelectEvent(_index); }
