
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Sort.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/versus/VersusBout.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/squad/RobotOrder.h"
#include "screens/squad/RobotPlate.h"
#include "screens/squadselect/PanelMenuSquadSelectObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeam.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"
#include "screens/squadselect/PanelPopupCooldown.h"
#include "ui/events/PanelNotificationEvents.h"

FilterSorts PanelMenuSquadSelectTeam::filterSort;
FilterChoices PanelMenuSquadSelectTeam::filterTypes;

void PanelMenuSquadSelectTeam::Measure() {
    const float beside = RobotPlate::Room();
    if (filterObj) filterObj->widthBeside = beside;
    listColumns = gridList->maxPerLine = std::max(1, int((UIRoot::Screen().x - beside) / gridList->cellWidth));
    float x = beside / 2 - gridList->cellWidth * float(listColumns - 1) / 2;
    gridList->transform().SetLocalPosition({x, gridList->transform().LocalPosition().y, 0});
}

void PanelMenuSquadSelectTeam::PlaceSelected() {
    // At a scale below `Readable` the cards show no name, since the portraits are enough.
    constexpr float Margin = 12, Readable = 0.98f;
    const Transform& grid = gridSelected->transform();
    const float half = UIRoot::Screen().x / 2, tile = gridSelected->cellWidth * grid.LocalScale().x;
    const float left = grid.LocalPosition().x - tile / 2;
    const float scale = std::min((half - Margin - left) / (tile * float(std::max(teamMax, 1))), 1.0f);
    objSelected->transform.SetLocalPosition({left * (1 - scale), grid.LocalPosition().y * (1 - scale), 0});
    objSelected->transform.SetLocalScale({scale, scale, 1});
    for (auto& place : listSelectedObjects) place->ShowName(scale >= Readable);
}

void PanelMenuSquadSelectTeam::OnResize() {
    Measure();
    PlaceSelected();
    AddCells();
    listMax = int(listObjects.size()) / listColumns * listColumns;
    if (Active() && _listActive) LoadSquadSelect();
}

void PanelMenuSquadSelectTeam::AddCells() {
    while (int(listObjects.size()) < Rows * listColumns) {
        auto& cell = Layout::Make<PanelMenuSquadSelectListObject>(*gridList);
        cell.Object().name = fmt::format("{:02}_List", listObjects.size());
        cell.InitList(int(listObjects.size()));
        listObjects.push_back(&cell);
    }
}

void PanelMenuSquadSelectTeam::EnableList(bool enable) {
    _listActive = enable;
    panelTeam->SetActive(!enable);
    panelList->SetActive(enable);
    if (enable) return;
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::SQUAD);
    MenuManagerEvents::OnUnitPlayerPreviewEvent({}, eMenuView::SQUAD, {});
}

PanelMenuSquadSelectTeam::Robots PanelMenuSquadSelectTeam::PickedInList() const {
    Robots robots;
    for (int i = 0; i < teamMax; ++i) robots.push_back(listSelectedObjects[std::size_t(i)]->Robot());
    return robots;
}

PanelMenuSquadSelectTeam::Robots PanelMenuSquadSelectTeam::TeamByPlace() const {
    Robots robots;
    for (int i = 0; i < teamMax; ++i) robots.push_back(teamObjects[std::size_t(i)]->Robot());
    return robots;
}

const SceneObject* PanelMenuSquadSelectTeam::NextStep() const {
    if (!_listActive) return &teamObjects.front()->Object();
    if (PickedInList() != TeamByPlace()) return &buttonList->Object();
    auto isNew = [this](auto& cell) { return cell->Info().Valid() && FindSelected(cell->Info()) < 0; };
    const auto robot = std::ranges::find_if(listObjects, isNew);
    return robot == listObjects.end() ? nullptr : &(*robot)->Object();
}

void PanelMenuSquadSelectTeam::OpenList(int slot, Robots robots) {
    robots.resize(std::size_t(teamMax));  // more slots may have been unlocked since these robots were chosen
    teamIndex = slot, isPlacePressed = false;
    EnableList(true);
    for (int i = 0; i < INIT_TEAM; ++i) {
        auto& place = *listSelectedObjects[std::size_t(i)];
        if (i >= teamMax) {
            place.DisableTeam();
            continue;
        }
        place.EnableTeam(robots[std::size_t(i)], i == teamIndex);
        place.ShowClass(CurrentTeam().GetSlotColor(i));
    }
    gridSelected->Reposition();
    PlaceSelected();
    LoadSquadSelect();
    ShowChosen();
    ShowOpponent();
    RestartRoutine("DelayedUpdateRest", DelayedUpdateRest());
}

void PanelMenuSquadSelectTeam::ShowChosen() {
    const Robots chosen = PickedInList();
    const auto first = std::ranges::find_if(chosen, [](auto& robot) { return bool(robot); });
    plate->ShowBeside(first != chosen.end() ? first->Get() : nullptr, eGameMode::NONE);
}

void PanelMenuSquadSelectTeam::ShowOpponent() {
    const Ptr<CharacterDetails>& other = request.opponent;
    objOpponent->SetActive(bool(other));
    if (!other) return;
    cardOpponent->InitSquad(other, false);
    cardOpponent->Show(eSquadState::ALL, other);
    cardOpponent->HideHealth();
    const Ptr<CharacterDetails>& own = listSelectedObjects[0]->Robot();
    const bool isFarStronger = own && VersusBout::IsFarStronger(*other, *own);
    labelStronger->SetText(isFarStronger ? Localize("k_CHALLENGE_STRONGER", other->GetNameDisplay()) : "");
}

void PanelMenuSquadSelectTeam::OnListBack() {
    if (InTransition()) return;
    if (IsFiltering()) return filterObj->FilterToggle(false);
    if (_listActive && request.slot < 0) return EnableList(false), ShowRepair();
    if (auto back = std::exchange(request.back, {})) return back();
    UIManager::Instance->HideSquadSelectTeam();
}

bool PanelMenuSquadSelectTeam::IsFiltering() const { return _listActive && filterObj->FilterActive(); }

// Fills the list of robots. It also has those of other versus teams. Otherwise the player might think them lost.
void PanelMenuSquadSelectTeam::LoadSquadSelect() {
    listCharacters.clear();
    for (auto& owned : PlayerData::Instance->GetOwnedCharacters())
        if (owned->m_character && MayCome(owned->m_character) && RobotOrder::Passes(filterTypes, *owned->m_character))
            listCharacters.push_back(owned->m_character);
    StableSort(listCharacters, [](auto& a, auto& b) { return RobotOrder::IsBefore(filterSort, *a, *b); });
    buttonList->SetAlpha(listCharacters.empty() ? 0.25f : 1);
    listCharacters.push_back(nullptr);  // the empty tile, which leads to the loot cases in the store
    for (int i = 0; i < int(listObjects.size()); ++i) ShowCell(i, i);
    filterObj->FilterTotal(int(listCharacters.size()), 0, 1);
    gridList->Reposition(int(listCharacters.size()), 0);
    scrollList->ResetPosition();
}

void PanelMenuSquadSelectTeam::ShowCell(int cell, int item) {
    auto& place = *listObjects[std::size_t(cell)];
    if (cell >= listMax || item >= int(listCharacters.size())) return place.DisableList();
    const auto& robot = listCharacters[std::size_t(item)];
    if (!robot) return place.EnableMore();
    place.EnableList(robot->Info(), NeedsFree() ? request.mode : eGameMode::NONE);
    if (IsChosenByGender()) place.ShowGender(*robot);
    bool selected = FindSelected(robot->Info()) >= 0;
    place.SelectList(selected, true);
    place.EnableSquadInactive(!selected && !MayJoin(*robot));
}

void PanelMenuSquadSelectTeam::WrapSquadSelect(int index, int row) {
    for (int i = index; i < std::min(index + listColumns, int(listObjects.size())); ++i)
        ShowCell(i, row * listColumns + i - index);
}

void PanelMenuSquadSelectTeam::RefreshCells() {
    for (auto& cell : listObjects) {
        if (!cell->Info().Valid()) continue;
        bool selected = FindSelected(cell->Info()) >= 0;
        cell->SelectList(selected, false);
        auto robot = PlayerData::Instance->GetOwnedCharacterDetails(cell->Info().ID, cell->Info().Rarity);
        cell->EnableSquadInactive(!selected && !(robot && MayJoin(*robot)));
    }
}

// Whether the robot may fill the next slot. In a versus event, all robots of a team must have the same gender.
bool PanelMenuSquadSelectTeam::MayJoin(const CharacterDetails& robot) const {
    if (teamIndex < 0 || request.mode != eGameMode::PVP_EVENT) return teamIndex >= 0;
    for (int i = 0; i < teamMax; ++i) {
        const SquadInfo& info = listSelectedObjects[std::size_t(i)]->Info();
        auto other = PlayerData::Instance->GetOwnedCharacterDetails(info.ID, info.Rarity);
        if (i != teamIndex && other && other->m_IsMale != robot.m_IsMale) return false;
    }
    return true;
}

int PanelMenuSquadSelectTeam::FindSelected(const SquadInfo& robot) const {
    for (int i = 0; i < teamMax; ++i)
        if (listSelectedObjects[std::size_t(i)]->Info() == robot) return i;
    return -1;
}

// If the robot belongs to another versus team, tells the player so and returns true.
bool PanelMenuSquadSelectTeam::IsBusy(const CharacterDetails& robot) const {
    eGameMode busy = PlayerData::Instance->m_teamSystem->BusyIn(robot.Info(), request.mode);
    if (busy == eGameMode::NONE) return false;
    bool guards = busy == eGameMode::PVP_DEFENSE;
    PopupManager::Tell(
        Localize(guards ? "k_POP_SQUAD_DEFEND_TITLE" : "k_POP_SQUAD_RIVALS_TITLE"),
        Localize(guards ? "k_POP_SQUAD_DEFEND_DESC" : "k_POP_SQUAD_RIVALS_DESC", robot.GetNameDisplay()));
    return true;
}

bool PanelMenuSquadSelectTeam::NeedsFree() const {
    return request.mode == eGameMode::PVP_DEFENSE || (IsForBout() && !VersusBout::Current().TakesBusy());
}

std::string PanelMenuSquadSelectTeam::WhyNobody() const {
    PlayerData& player = *PlayerData::Instance;
    std::vector<std::int64_t> rests;
    bool isBusy = false;
    for (auto& owned : player.GetOwnedCharacters()) {
        if (!NeedsFree() || !owned->m_character || !MayCome(owned->m_character)) continue;
        if (player.m_teamSystem->BusyIn(owned->m_character->Info(), request.mode) != eGameMode::NONE) isBusy = true;
        else rests.push_back(owned->OnCoolDown() ? owned->m_PVPCoolDownTimer.UpdateTime() : 0);
    }
    if (rests.empty()) return isBusy ? Localize("k_VS_ALL_BUSY") : "";
    std::int64_t first = std::ranges::min(rests);
    return first > 0 ? Localize("k_VS_ALL_REST", QVAsyncTimer::FormattedTime(first)) : "";
}

// A text for duels, or an empty one. A robot that rests may fight in a duel, but gets no prizes. If the chosen robot
// rests, the text says so. If only the strongest robot rests, it says why that one wasn't proposed.
std::string PanelMenuSquadSelectTeam::RestInDuel() const {
    const SquadInfo& info = listSelectedObjects[0]->Info();
    if (!IsForBout() || !VersusBout::Current().isChallenge || !info.Valid()) return "";
    auto owned = PlayerData::Instance->GetOwnedCharacter(info.ID, info.Rarity);
    if (owned && owned->OnCoolDown()) return Localize("k_CHALLENGE_RESTS");
    return VersusBout::Current().WhoRests() ? Localize("k_CHALLENGE_BEST_RESTS") : "";
}

Routine PanelMenuSquadSelectTeam::DelayedUpdateRest() {
    const std::string who = WhoMayCome(), choose = who.empty() ? WhatToDo() : who;
    for (; _listActive; co_await Seconds(0.5f)) {
        const std::string nobody = WhyNobody(), rest = RestInDuel();
        labelChoose->SetText(!nobody.empty() ? nobody : !rest.empty() ? rest : choose);
    }
}

void PanelMenuSquadSelectTeam::OnListSelect(int index) {
    if (InTransition()) return;
    SquadInfo robot = listObjects[std::size_t(index)]->Info();
    if (!robot.Valid()) return UIManager::Instance->ShowStoreCategory(eItemCategory::GACHA, -1, false);
    auto owned = PlayerData::Instance->GetOwnedCharacter(robot.ID, robot.Rarity);
    if (FindSelected(robot) < 0 && !MayJoin(*owned->m_character))
        return PanelNotificationTextEvents::AttemptShowText(
            Localize(teamIndex < 0 ? "k_UI_TEAM_FULL" : "k_VS_OTHER_GENDER"), 3,
            [page = Ref<PanelMenuSquadSelectTeam>(this), at = teamIndex] { return page && page->teamIndex == at; });
    if (NeedsFree()) {
        // Checked before the robot's rest, so that the player doesn't pay to end the rest of a robot that can't join
        // anyway.
        if (IsBusy(*owned->m_character)) return;
        // The popup lets the player wait or pay; when the robot has rested, it is chosen at once.
        if (owned->OnCoolDown())
            return PanelPopupCooldown::Open(owned, {this, [this, robot] {
                                                        LoadSquadSelect();
                                                        if (FindSelected(robot) < 0) Choose(robot);
                                                    }});
    }
    Choose(robot);
}

// Puts the robot into the next slot, or removes it if it is already chosen.
void PanelMenuSquadSelectTeam::Choose(const SquadInfo& robot) {
    int place = FindSelected(robot);
    if (place >= 0) {
        if (teamIndex >= 0) listSelectedObjects[std::size_t(teamIndex)]->HighlightTeam(false);
        listSelectedObjects[std::size_t(place)]->EnableTeam(nullptr, true);
        teamIndex = place;
        ShowChosen();
    } else if (teamIndex >= 0) {
        auto details = PlayerData::Instance->GetOwnedCharacterDetails(robot.ID, robot.Rarity);
        if (details) MoveToClass(details->m_characterColors);
        listSelectedObjects[std::size_t(teamIndex)]->EnableTeam(details, false);
        plate->ShowBeside(details.Get(), eGameMode::NONE);
        teamIndex = teamMax == 1 ? 0 : FindSelected({});  // in a team of one, the next robot replaces this one
        if (teamIndex >= 0) listSelectedObjects[std::size_t(teamIndex)]->HighlightTeam(true);
    }
    isPlacePressed = false;
    RefreshCells();
    ShowOpponent();
    ShowRepair();
    TellOfWounds();
}

// Prefers an empty slot of the robot's class, unless the player has pressed a slot or replaces a robot.
void PanelMenuSquadSelectTeam::MoveToClass(eCharacterColors robotsClass) {
    auto isFree = [this](int place) { return !listSelectedObjects[std::size_t(place)]->Robot(); };
    if (isPlacePressed || !isFree(teamIndex) || CurrentTeam().GetSlotColor(teamIndex) == robotsClass) return;
    for (int place = 0; place < teamMax; ++place) {
        if (!isFree(place) || CurrentTeam().GetSlotColor(place) != robotsClass) continue;
        listSelectedObjects[std::size_t(teamIndex)]->HighlightTeam(false);
        return void(teamIndex = place);
    }
}

void PanelMenuSquadSelectTeam::OnTeamSelectIndex(int index) {
    if (InTransition() || index >= teamMax) return;
    isPlacePressed = true;
    if (index == teamIndex) return;
    if (teamIndex >= 0) listSelectedObjects[std::size_t(teamIndex)]->HighlightTeam(false);
    teamIndex = index;
    listSelectedObjects[std::size_t(index)]->HighlightTeam(true);
    RefreshCells();
}

// Makes the chosen robots the team. If none is chosen, the team stays as it is, and the player is told why.
void PanelMenuSquadSelectTeam::OnButton_SelectList() {
    bool isEmpty = std::ranges::none_of(listSelectedObjects, [](auto& place) { return bool(place->Robot()); });
    if (!isEmpty) return SelectList();
    if (request.mode == eGameMode::PVP_DEFENSE) {
        bool wasEmpty = CurrentTeam().GetNonEmptySlotCount() == 0;
        return wasEmpty ? Say("k_POP_EMPTY_DEFENSE_TITLE", "k_POP_EMPTY_DEFENSE_DESC")
                        : Say("k_POP_VS_TEAM_EMPTY", "k_POP_VS_TEAM_EMPTY_DESC");
    }
    std::string nobody = WhyNobody();
    if (nobody.empty() && LeastRobots() > 1) SayTooFew();
    else if (nobody.empty()) Say("k_POP_TEAM_EMPTY_TITLE", "k_POP_TEAM_EMPTY_DESC");
    else PanelNotificationTextEvents::AttemptShowText(nobody, 3);
}

void PanelMenuSquadSelectTeam::SelectList() {
    Team& team = CurrentTeam();
    const auto proposed = team.GetCharacterListForTeam();
    for (int i = 0; i < teamMax; ++i) team.SetCharacterForSlot(listSelectedObjects[std::size_t(i)]->Robot(), i);
    // The team only becomes the player's own choice if it differs from the proposal.
    if (team.GetCharacterListForTeam() != proposed) team.m_id = Team::PlayersChoice;
    PlayerSaveData::Instance->Save(SaveTo::Service);
    LoadTeam();
    RefreshTeam();
    // The player wanted to fill only this slot, so the team needs no further confirmation.
    if (request.slot >= 0) return SelectTeam();
    EnableList(false);
    ShowRepair();
}
