#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "progression/MapPosition.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/SynergyCollection.h"
#include "robots/SynergyConfig.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"

LAYOUT_CLASS(PanelMenuSquadSelectTeamObject);
LAYOUT_CLASS(PanelMenuSquadSelectTeamListObject);

using Events = PanelMenuSquadSelectTeamEvents;

static PanelMenuSquadCardObject* MakeCard(SceneObject* holder) {
    return &Layout::Make<PanelMenuSquadCardObject>(*holder);
}

void PanelMenuSquadSelectTeamObject::InitTeam(int index) {
    _index = index;
    _squad = MakeCard(objSquad.Get());
}

void PanelMenuSquadSelectTeamObject::EnableTeam(const Ptr<CharacterDetails>& robot, const Robots& team,
                                                eGameMode mode) {
    _robot = robot;
    touchArea->SetActive(true);
    objBase->SetActive(!robot);
    objLocked->SetActive(false);
    SetActive(objSynergy, false);
    if (!robot) return _squad->DisableSquad();
    _squad->InitSquad(robot, true);
    _squad->EnableSquadInfo(robot, StatsOf(*robot, team, mode));
}

void PanelMenuSquadSelectTeamObject::DisableTeam(int level) {
    EnableTeam(nullptr, {}, eGameMode::NONE);
    touchArea->SetActive(false);
    objBase->SetActive(false);
    objLocked->SetActive(true);
    labelLocked->SetText(Localize("k_LEVEL_LABEL", level));
}

void PanelMenuSquadSelectTeamObject::CheckSynergy(const Robots& team, int teamMax, eGameMode mode) {
    int total = 0, max = 0;
    // Synergies don't count in sponsored versus events.
    const bool isOff = mode == eGameMode::PVP_EVENT && MapPosition::Current().isSponsored;
    const bool shown = _robot && teamMax > 1 && !isOff;
    if (shown) LoadSynergy(*_robot, team, mode, total, max);
    SetActive(objSynergy, shown);
    labelSynergy->SetText(max < 1 ? "0" : FormatText("{0}/{1}", total, max));
    // Whether the team's synergies make this robot stronger.
    bool isHelped = shown && StatsOf(*_robot, team, mode).rating > StatsOf(*_robot).rating;
    objSynergy->SetAlpha(total < 1 && !isHelped ? 0.25f : 1);
}

void PanelMenuSquadSelectTeamObject::LoadSynergy(const CharacterDetails& details, const Robots& team, eGameMode mode,
                                                 int& total, int& max) {
    for (const SynergyConfig& synergy : details.m_SynergyList) {
        if (!synergy.Valid(mode)) continue;
        ++max;
        bool ofClass = SynergyCollection::IsThisCharacterClassSpecificSynergy(synergy.m_eSynergyID);
        total += std::ranges::any_of(team, [&](auto& robot) {
            auto name = ofClass ? robot->m_eNames
                                : CharMasterCollection::Instance().GetActualCharacterNameEnum(robot->m_eNames);
            return std::ranges::count(synergy.m_Requirements.m_eEnablingCharName, name) > 0;
        });
    }
}

void PanelMenuSquadSelectTeamObject::OnButton_Select() { Events::OnTeamSelectEvent(_index); }
void PanelMenuSquadSelectTeamObject::OnButton_Synergy() { Events::OnTeamSynergyEvent(_index); }

void PanelMenuSquadSelectTeamListObject::InitTeam(int index) {
    _index = index;
    _squad = MakeCard(objSquad.Get());
}

void PanelMenuSquadSelectTeamListObject::EnableTeam(const Ptr<CharacterDetails>& robot, bool active) {
    _robot = robot;
    Object().SetActive(true);
    objEmpty->SetActive(!robot);
    if (robot) {
        _squad->InitSquad(robot, true);
        _squad->EnableSquadAll();  // shows the same rating as the list of robots, without the effects of the team
    } else _squad->DisableSquad();
    eRarity rarity = robot ? robot->m_characterRarity : eRarity::STAR_1;
    spriteHighlight->SetSprite(SquadLook::GetSelectFrame(rarity, false));
    HighlightTeam(active);
}

void PanelMenuSquadSelectTeamListObject::HighlightTeam(bool highlight) {
    spriteHighlight->SetAlpha(highlight ? 1 : 0);
    TweenScale::Begin(&Object(), 0.125f, highlight ? 1.1f : 1);
}

void PanelMenuSquadSelectTeamListObject::ShowName(bool shown) { _squad->ShowName(shown); }

void PanelMenuSquadSelectTeamListObject::ShowClass(eCharacterColors color) {
    const bool hasClass = color != eCharacterColors::TRANSPERENT;
    SetActive(spriteClass, hasClass);
    if (hasClass) spriteClass->SetSprite(SquadLook::GetTypeSprite(color));
}

SquadInfo PanelMenuSquadSelectTeamListObject::Info() const { return _robot ? _robot->Info() : SquadInfo(); }

void PanelMenuSquadSelectTeamListObject::OnButton_Select() { Events::OnTeamSelectIndexEvent(_index); }
