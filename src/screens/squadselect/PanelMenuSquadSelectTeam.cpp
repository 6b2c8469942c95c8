#include "screens/squadselect/PanelMenuSquadSelectTeam.h"

#include "app/GameManager.h"
#include "characters/TeamSystem.h"
#include "config/GameVariables.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "progression/EpisodeData.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupSynergy.h"
#include "screens/squad/PanelPopupTeamInfo.h"
#include "screens/squadselect/PanelMenuSquadSelectListObject.h"
#include "screens/squadselect/PanelMenuSquadSelectOpponentObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"
#include "screens/squadselect/PanelPopupRatingMismatch.h"
#include "ui/TileList.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuSquadSelectTeam);
LAYOUT_CLASS(PanelMenuSquadSelectOpponentObject);

using Events = PanelMenuSquadSelectTeamEvents;
Event<int> Events::OnTeamSelectEvent, Events::OnTeamSynergyEvent, Events::OnTeamSelectIndexEvent,
    Events::OnListSelectEvent;

Team& PanelMenuSquadSelectTeam::CurrentTeam() const { return *PlayerData::Instance->m_teamSystem->GetTeam(gameMode); }

void PanelMenuSquadSelectTeam::InitializePanel() {
    for (int i = 0; i < INIT_TEAM; ++i) {
        AddTile(teamObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuSquadSelectTeamObject", *gridTeam)->InitTeam(i);
        AddTile(listSelectedObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuSquadSelectTeamListObject", *gridSelected)
            ->InitTeam(i);
    }
    for (int i = 0; i < 6; ++i)
        AddTile(opponentObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuSquadSelectOpponentObject", *gridOpponents);
    if (filterSort.empty()) filterSort = {{eFilterSort::RATING, {true, 1}}};
    Measure();
    gridList->scrollbar = objScrollbar;
    AddCells();
    gridList->Init(Rows, scrollList->Panel().Height(), {this, &PanelMenuSquadSelectTeam::WrapSquadSelect});
    filterObj =
        Layout::Create<PanelMenuFilterObject>("03_UI_Assets/Prefabs/Menu/PanelMenuFilterObject", objFilterPanel.Get());
    filterObj->InitFilters(eFilterMode::SQUAD_SELECT, filterSort, filterTypes, gridList.Get(), nullptr,
                           {this,
                            [this](bool, int columns, float) {
                                listColumns = columns;
                                listMax = int(listObjects.size()) / columns * columns;
                            }},
                           {this, &PanelMenuSquadSelectTeam::LoadSquadSelect});
    OnTeamSelectEvent.Add(this, &PanelMenuSquadSelectTeam::OnTeamSelect);
    OnTeamSynergyEvent.Add(this, &PanelMenuSquadSelectTeam::OnTeamSynergy);
    OnTeamSelectIndexEvent.Add(this, &PanelMenuSquadSelectTeam::OnTeamSelectIndex);
    OnListSelectEvent.Add(this, &PanelMenuSquadSelectTeam::OnListSelect);
    UIRoot::OnResize.Add(this, &PanelMenuSquadSelectTeam::OnResize);
}

void PanelMenuSquadSelectTeam::DestroyPanel() {
    UIRoot::OnResize.RemoveAll(this);
    if (filterObj) filterObj->DestroyFilters();
}

void PanelMenuSquadSelectTeam::EnableTeamSelect(eGameMode mode, const Ptr<EpisodeData>& data, eDifficulty diff,
                                                int slot) {
    gameMode = mode, episodeData = data, episodeDifficulty = diff, startSlot = slot;
}

void PanelMenuSquadSelectTeam::PrepareEnablePanel(bool) {
    UIManager::Instance->ToggleNavigation(false, false);
    UIManager::OnMenuSubstateChangeEvent(1);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::SQUAD);
    LoadTeam();
    LoadOpponents();
    RefreshTeam();
    if (startSlot >= 0) OpenList(startSlot);
    else EnableList(false);
}

void PanelMenuSquadSelectTeam::PrepareDisablePanel(bool) { _listActive = false; }

// ---- the team ----

void PanelMenuSquadSelectTeam::LoadTeam() {
    Team& team = CurrentTeam();
    teamMax = std::min(INIT_TEAM, team.GetUnlockedSlotCount());
    Robots robots = team.GetCharacters();
    for (int i = 0; i < INIT_TEAM; ++i) {
        auto& slot = *teamObjects[std::size_t(i)];
        if (team.IsSlotUnlocked(i)) slot.EnableTeam(robots[std::size_t(i)]);
        else slot.DisableTeam(team.GetSlotUnlock(i));
    }
    gridTeam->Reposition();
}

// All who wait in the episode, by their classes.
void PanelMenuSquadSelectTeam::LoadOpponents() {
    labelEpisode->SetText(episodeData->GetTitle());
    auto& nodes = episodeData->GetDifficulty(Number(episodeDifficulty)).Nodes;
    for (std::size_t i = 0; i < nodes.size(); ++i) nodes[i]->SetFights(int(i));
    Robots opponents = episodeData->GetAllOpponents(episodeDifficulty);
    for (int i = 0; i < int(opponentObjects.size()); ++i) {
        auto type = eCharacterColors(i + 1);
        auto isOfType = [type](auto& robot) { return robot && robot->m_characterColors == type; };
        opponentObjects[std::size_t(i)]->SetOpponent(type, int(std::ranges::count_if(opponents, isOfType)));
    }
    recommendedRating = std::max(0, episodeData->GetTargetRating(episodeDifficulty));
    labelRatingTarget->SetNumber(recommendedRating);
}

void PanelMenuSquadSelectTeam::RefreshTeam() {
    Robots team = CurrentTeam().GetCharacterListForTeam();
    totalRating = std::max(0, int(CharacterDetails::GetTeamRating(team)));
    labelRatingTotal->SetNumber(totalRating);
    labelRatingTotal->SetColor(totalRating < recommendedRating ? Color{1, 0.42f, 0.36f, 1} : Color::White);
    for (auto& slot : teamObjects) slot->CheckSynergy(team, teamMax);
    widgetButton->SetAlpha(team.empty() ? 0.25f : 1);
}

void PanelMenuSquadSelectTeam::OnTeamSelect(int index) {
    if (InTransition()) return;
    const auto& robot = teamObjects[std::size_t(index)]->Robot();
    if (!robot) return OpenList(index);
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupTeamInfo>(
        "PanelPopupTeamInfo", std::to_string(index), {this, &PanelMenuSquadSelectTeam::OnPopupTeamInfo});
    if (popup) popup->ShowPopup(gameMode, robot, true);
}

void PanelMenuSquadSelectTeam::OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup) {
    if (button == PopupButtonClick::CloseButtonClick) return;
    PopupManager::Instance->DeactivatePopup(popup);
    int index = std::stoi(tag);
    if (button == PopupButtonClick::LeftButtonClick) OpenList(index);
    else PanelMenuSquadInfo::ShowSquad(teamObjects[std::size_t(index)]->Robot());
}

void PanelMenuSquadSelectTeam::OnTeamSynergy(int index) {
    if (InTransition()) return;
    Robots team = CurrentTeam().GetCharacterListForTeam();
    if (auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupSynergy>("PanelPopupSynergy", "", {}))
        popup->ShowPopup(gameMode, teamObjects[std::size_t(index)]->Robot(), &team);
}

void PanelMenuSquadSelectTeam::OnButton_SelectTeam() {
    if (InTransition() || CurrentTeam().GetNonEmptySlotCount() == 0) return;
    if (GameVariables::Instance().PvEModeConfig.RatingWarningPopupMulti * float(totalRating) >=
        float(recommendedRating))
        return SelectTeam();
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRatingMismatch>(
        "PanelPopupRatingWarning", "", {this, [this](const std::string&, PopupButtonClick button, PopUpBase* shown) {
                                            PopupManager::Instance->DeactivatePopup(shown);
                                            if (button == PopupButtonClick::RightButtonClick) SelectTeam();
                                        }});
    if (popup) popup->ShowPopup(totalRating, recommendedRating);
}

void PanelMenuSquadSelectTeam::SelectTeam() { UIManager::Instance->HideSquadSelectTeam(); }
