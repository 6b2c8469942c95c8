#include "screens/squad/PanelMenuSquadInfoSelect.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/GameTypes.h"
#include "engine/base/Sort.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "progression/NightlyRepair.h"
#include "robots/CharacterDetails.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/squad/PanelMenuSquadInfoSelectObject.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/squad/RobotOrder.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/ScreenOrder.h"

LAYOUT_CLASS(PanelMenuSquadInfoSelect);
LAYOUT_CLASS(PanelMenuSquadInfoSelectObject);

void PanelMenuSquadInfoSelectObject::InitInfo(PanelMenuSquadObject* squad) {
    _squad = squad;
    HighlightSelect(false);
    DisableSelect();
}

void PanelMenuSquadInfoSelectObject::EnableSelect(eCharacterNames id, eRarity rarity, bool owned) {
    _info.ID = id, _info.Rarity = rarity, _owned = owned;
    Object().SetActive(true);
    spriteHighlight->SetSprite(SquadLook::GetSelectFrame(rarity, true));
    _squad->InitSquad(id, rarity, owned);
    _squad->EnableSquadAll();
    _squad->EnableSquadInactive(!owned);
}

void PanelMenuSquadInfoSelectObject::DisableSelect() {
    _info = {};
    _squad->DisableSquad();
    Object().SetActive(false);
}

void PanelMenuSquadInfoSelectObject::OnButton_Select() {
    PanelMenuSquadInfoEvents::OnSquadInfoSelectEvent(_info.ID, _info.Rarity, _owned);
}

void PanelMenuSquadInfoSelect::InitializePanel() {
    Measure();
    gridSquadOwned->scrollbar = objScrollbar;
    AddTiles(selectOwnedObjects, *gridSquadOwned, Rows * selectGridMax);
    AddTiles(selectUnownedObjects, *gridSquadUnowned, Rows * selectGridMax);
    float height = scrollView->Panel().Height();
    gridSquadOwned->Init(Rows, height, {this, &PanelMenuSquadInfoSelect::WrapSelectObjects});
    gridSquadUnowned->Init(Rows, height, {this, &PanelMenuSquadInfoSelect::WrapSelectUnownedObjects});
    filterSort = {{eFilterSort::RATING, {true, 1}}};
    filterObj = &Layout::Make<PanelMenuFilterObject>(*objFilterPanel);
    if (filterObj) filterObj->widthBeside = RobotPlate::Room();
    if (filterObj)
        filterObj->InitFilters(eFilterMode::SQUAD, filterSort, filterTypes, gridSquadOwned.Get(),
                               gridSquadUnowned.Get(), {this, &PanelMenuSquadInfoSelect::OnSquadFilterToggle},
                               {this, [this] { LoadSelectObjects(true), ShowFirst(); }});
    UIRoot::OnResize.Add(this, &PanelMenuSquadInfoSelect::OnResize);
    auto refresh = [this] {
        if (Active()) LoadSelectObjects(false), ShowFirst();
    };
    NightlyRepair::OnRepaired.Add(this, refresh);
    PlayerInventory::OnInventoryChangedEvent.Add(this, refresh);
}

void PanelMenuSquadInfoSelect::Measure() {
    float beside = RobotPlate::Room();
    if (filterObj) filterObj->widthBeside = beside;
    selectGridMax = std::max(1, int((UIRoot::Screen().x - beside) / gridSquadOwned->cellWidth));
    float x = beside / 2 - gridSquadOwned->cellWidth * float(selectGridMax - 1) / 2;
    for (auto& grid : {gridSquadOwned, gridSquadUnowned}) {
        grid->maxPerLine = selectGridMax;
        grid->transform().SetLocalPosition({x, grid->transform().LocalPosition().y, 0});
    }
    labelUnowned->transform().SetLocalPosition({beside / 2, labelUnowned->transform().LocalPosition().y, 0});
    labelUnowned->SetWidth(float(selectGridMax) * (gridSquadUnowned->cellWidth - 50));
}

void PanelMenuSquadInfoSelect::OnResize() {
    Measure();
    AddTiles(selectOwnedObjects, *gridSquadOwned, Rows * selectGridMax);
    AddTiles(selectUnownedObjects, *gridSquadUnowned, Rows * selectGridMax);
    KeepWholeRows();
    if (Active()) LoadSelectObjects(true), ShowFirst();
}

void PanelMenuSquadInfoSelect::AddTiles(Tiles& tiles, UIGridWrap& grid, int count) {
    while (int(tiles.size()) < count) {
        auto& tile = Layout::Make<PanelMenuSquadInfoSelectObject>(grid);
        tile.Object().name = fmt::format("{:02}_Select", tiles.size());
        tile.InitInfo(&Layout::Make<PanelMenuSquadListObject>(*tile.Holder()));
        tiles.push_back(&tile);
    }
}

void PanelMenuSquadInfoSelect::PrepareEnablePanel(bool) {
    PanelMenuSubNavigationEvents::HideTabs();
    LoadSelectObjects(false);
    ShowFirst();
}

// The robot that stands beside the list: the first one that isn't defeated. If its rank is complete, it is the first
// robot that can rise a rank now, if there is one.
const CharacterDetails* PanelMenuSquadInfoSelect::Beside() const {
    std::vector<Ptr<CharacterDetails>> robots;
    for (auto& owned : selectOwnedCharacters) robots.push_back(owned->m_character);
    const CharacterDetails* first = RobotPlate::FirstStanding(robots, eGameMode::NONE);
    if (!first || !first->IsRankUpAvailable()) return first;
    auto ready = std::ranges::find_if(robots, [](auto& robot) {
        return robot->HealthFactor(eGameMode::NONE) > 0 && PanelMenuSquadListObject::CanRankUp(*robot);
    });
    return ready == robots.end() ? first : ready->Get();
}

void PanelMenuSquadInfoSelect::ShowFirst() {
    const CharacterDetails* first = Beside();
    plate->ShowBeside(first, eGameMode::NONE);
    buttonUpgrade->SetActive(first);
}

void PanelMenuSquadInfoSelect::OnButton_Upgrade() {
    const CharacterDetails& first = *Beside();
    PanelMenuSquadInfoEvents::OnSquadInfoSelectEvent(first.m_eNames, first.m_characterRarity, true);
}

void PanelMenuSquadInfoSelect::Choose() {
    auto passes = [this](const CharacterDetails& robot) { return RobotOrder::Passes(filterTypes, robot); };
    auto before = [this](const CharacterDetails& a, const CharacterDetails& b) {
        return RobotOrder::IsBefore(filterSort, a, b);
    };
    selectOwnedCharacters = PlayerData::Instance->GetOwnedCharacters();
    std::erase_if(selectOwnedCharacters,
                  [&](auto& owned) { return !owned->m_character || !passes(*owned->m_character); });
    StableSort(selectOwnedCharacters, [&](auto& a, auto& b) { return before(*a->m_character, *b->m_character); });
    selectUnownedCharacters.clear();
    if (GameVariables::Instance().m_HideUnOwnedCharaters) return;
    selectUnownedCharacters = PlayerData::Instance->GetUnownedCharacters();
    std::erase_if(selectUnownedCharacters, [&](auto& robot) { return !passes(*robot); });
    StableSort(selectUnownedCharacters, [&](auto& a, auto& b) { return before(*a, *b); });
}

void PanelMenuSquadInfoSelect::LoadSelectObjects(bool reset) {
    Choose();
    for (int i = 0; i < int(selectOwnedObjects.size()); ++i) ShowOwned(i, i);
    for (int i = 0; i < int(selectUnownedObjects.size()); ++i) ShowUnowned(i, i);
    int owned = int(selectOwnedCharacters.size()), unowned = int(selectUnownedCharacters.size());
    if (filterObj) filterObj->FilterTotal(owned, unowned, 0);
    gridSquadOwned->Reposition(owned, 0);
    gridSquadUnowned->Reposition(unowned, 0);
    if (unowned)
        gridSquadOwned->AppendScrollbar(gridSquadUnowned->ScrollTotal(), gridSquadUnowned->MaxRow(),
                                        OFFSET_UNOWNED_SCROLL);
    PlaceUnowned();
    Scroll(reset);
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::SQUAD);
}

void PanelMenuSquadInfoSelect::PlaceUnowned() {
    int rows = (int(selectOwnedCharacters.size()) - 1) / selectGridMax;
    objUnowned->transform.SetLocalPosition({0, -OFFSET_UNOWNED - gridSquadOwned->cellHeight * float(rows), 0});
    objUnowned->SetActive(!selectUnownedCharacters.empty());
}

void PanelMenuSquadInfoSelect::Scroll(bool reset) {
    UIPanel& panel = scrollView->Panel();
    float place = panel.Place().y;
    reset = reset || !std::exchange(scrolled, true);  // at the first visit the list begins at the top
    scrollView->ResetPosition();
    float start = panel.Place().y;
    int owned = int(selectOwnedCharacters.size()), unowned = int(selectUnownedCharacters.size());
    int rows = std::max(0, (owned + unowned + selectGridMax - 1) / selectGridMax - 1);
    float room = gridSquadOwned->cellHeight * float(rows) - gridSquadOwned->ScrollSize() / 2 + (unowned ? 128 : 0);
    place = std::clamp(place, start, start + std::max(room, 0.0f));
    if (!reset && place > start) UISpring::Begin(*scrollView, {panel.Place().x, place}, 8);
}

void PanelMenuSquadInfoSelect::ShowOwned(int tile, int robot) {
    auto& place = *selectOwnedObjects[std::size_t(tile)];
    if (tile >= selectMaxOwned || robot >= int(selectOwnedCharacters.size())) return place.DisableSelect();
    const CharacterDetails& shown = *selectOwnedCharacters[std::size_t(robot)]->m_character;
    place.EnableSelect(shown.m_eNames, shown.m_characterRarity, true);
}
void PanelMenuSquadInfoSelect::ShowUnowned(int tile, int robot) {
    auto& place = *selectUnownedObjects[std::size_t(tile)];
    if (tile >= selectMaxUnowned || robot >= int(selectUnownedCharacters.size())) return place.DisableSelect();
    const CharacterDetails& shown = *selectUnownedCharacters[std::size_t(robot)];
    place.EnableSelect(shown.m_eNames, shown.m_characterRarity, false);
}

void PanelMenuSquadInfoSelect::WrapSelectObjects(int index, int row) {
    for (int i = index; i < std::min(index + selectGridMax, int(selectOwnedObjects.size())); ++i)
        ShowOwned(i, row * selectGridMax + i - index);
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::SQUAD);
}
void PanelMenuSquadInfoSelect::WrapSelectUnownedObjects(int index, int row) {
    for (int i = index; i < std::min(index + selectGridMax, int(selectUnownedObjects.size())); ++i)
        ShowUnowned(i, row * selectGridMax + i - index);
}

PanelMenuSquadInfoSelectObject* PanelMenuSquadInfoSelect::GetSelectObject() const {
    return selectOwnedCharacters.empty() ? nullptr : selectOwnedObjects.front().Get();
}

void PanelMenuSquadInfoSelect::HighlightSelectObjects(bool highlight) {
    scrollView->Panel().SetDepth(highlight ? std::optional(DepthOf(eLayer::LESSON) + 2) : std::nullopt);
    for (auto& tile : selectOwnedObjects) tile->HighlightSelect(highlight);
    if (highlight) buttonUpgrade->SetActive(false);  // the tutorial asks the player to choose a card
    else if (Active()) ShowFirst();
    objUnowned->SetActive(!highlight && !selectUnownedCharacters.empty());
}

void PanelMenuSquadInfoSelect::KeepWholeRows() {
    selectMaxOwned = int(selectOwnedObjects.size()) / selectGridMax * selectGridMax;
    selectMaxUnowned = int(selectUnownedObjects.size()) / selectGridMax * selectGridMax;
}

void PanelMenuSquadInfoSelect::OnSquadFilterToggle(bool open, int gridMax, float) {
    objBeside->SetActive(!open);
    selectGridMax = gridMax;
    KeepWholeRows();
}
