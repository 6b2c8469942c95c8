#include <algorithm>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "fight/match/FightForm.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "progression/NodeFight.h"
#include "robots/CharacterDetails.h"
#include "robots/SquadInfo.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupTeamInfo.h"
#include "screens/squadselect/PanelMenuSquadSelect.h"
#include "screens/squadselect/PanelMenuSquadSelectObject.h"

// Fills the slots of a team fight: with the robots that were there before if all of them are still in the team and fill
// the slots, or else with a proposal.
void PanelMenuSquadSelect::LoadTag() {
    selectIndex = -1;
    std::vector<int> places = match->DefaultSelection(selectDetails);
    Robots before = chosen.empty() && stageLeader ? PlacedRobots() : chosen;
    bool areThere = std::ranges::all_of(before, [this](auto& robot) { return PlaceOf(robot) >= 0; });
    auto isTaken = [](int robot) { return robot >= 0; };  // a small team leaves slots empty, which are -1
    if (areThere && std::ranges::count_if(places, isTaken) == std::ssize(before))
        for (auto next = before.begin(); int& place : places)
            if (isTaken(place)) place = PlaceOf(*next++);
    // Number of opponents that have no slot for a robot of the player beside them.
    const auto alone = std::ssize(opponentDetails) - std::ssize(places);
    for (std::size_t i = 0; i < versusTagObjs.size(); ++i) {
        auto& slot = *versusTagObjs[i];
        if (i >= opponentDetails.size()) {
            slot.DisableTag();
            continue;
        }
        slot.EnableTag(opponentDetails[i]);
        if (i >= places.size()) slot.DisablePlayer();
        else slot.indexTeam = places[i];
        slot.LowerPlayer(gridVSTag->cellHeight * float(alone) / 2);  // centres the player's robots beside the opponents
    }
    gridVSTag->Reposition();
    if (!stageLeader) ShowOpponent(), ShowFriends(opponentDetails, false);
    RefreshTag();
}

bool PanelMenuSquadSelect::IsMixedPair(const Robots& placed) const {
    const auto males = std::ranges::count_if(placed, &CharacterDetails::m_IsMale);
    return int(placed.size()) == match->PlayerCount() &&
           (ThisFight().isForAll || (males > 0 && males < std::ssize(placed)));
}

void PanelMenuSquadSelect::RefreshTag() {
    for (auto& slot : versusTagObjs)
        if (slot->indexTeam >= 0) slot->EnablePlayer(selectDetails[std::size_t(slot->indexTeam)]);
    Robots placed = PlacedRobots();
    float value = MatchUp::GetMeterValue_Tag(placed, opponentDetails);
    TweenRotation::Begin(spriteMeterTag.Get(), 0.25f, {0, 0, value * 70});
    if (!placed.empty() && placed[0] != stageLeader) {
        bool isFirst = !stageLeader;
        stageLeader = placed[0];
        LoadPreview(isFirst);
    }
    ShowFriends(placed, true);
    SetFightButtonVisibility(FightForm::GetFightTagMix(selectFight) ? IsMixedPair(placed) : !placed.empty());
}

void PanelMenuSquadSelect::ShowFriends(const Robots& team, bool player) {
    std::vector<SquadInfo> friends;
    for (std::size_t i = 1; i < team.size(); ++i) friends.push_back(team[i]->Info());
    MenuManagerEvents::OnUnitFriendsEvent(friends, player);
}

PanelMenuSquadSelect::Robots PanelMenuSquadSelect::PlacedRobots() const {
    Robots placed;
    for (auto& slot : versusTagObjs)
        if (slot->Object().IsActive() && slot->indexTeam >= 0)
            placed.push_back(selectDetails[std::size_t(slot->indexTeam)]);
    return placed;
}

void PanelMenuSquadSelect::ClearTagSelection() {
    if (selectIndex >= 0) selectObjects[std::size_t(selectIndex)]->HighlightSelect(false, false);
    selectIndex = -1;
    for (auto& slot : versusTagObjs) slot->HighlightPlayer(false);
}

void PanelMenuSquadSelect::OnSquadSelectCard(int index) {
    if (match->PlayerCount() == 1) return SelectSquadTag(0, index);
    bool again = index == selectIndex;
    ClearTagSelection();
    if (again) return;
    selectIndex = index;
    selectObjects[std::size_t(index)]->HighlightSelect(true, false);
    bool isMixed = FightForm::GetFightTagMix(selectFight);
    for (std::size_t i = 0; i < opponentDetails.size(); ++i)
        versusTagObjs[i]->HighlightPlayer(!isMixed || opponentDetails[i]->m_IsMale == PickedRobot()->m_IsMale);
}

void PanelMenuSquadSelect::OnSquadSelectTag(int slot) {
    if (InTransition() || !_callback) return;
    if (int index = selectIndex; index >= 0) {
        ClearTagSelection();
        return SelectSquadTag(slot, index);
    }
    int index = versusTagObjs[std::size_t(slot)]->indexTeam;
    if (index < 0) return;
    PopupManager::Open<PanelPopupTeamInfo>({this, &PanelMenuSquadSelect::OnPopupTeamInfo}, std::to_string(index))
        .ShowPopup(selectMode, selectDetails[std::size_t(index)], false);
}

// Puts a robot of the team into a slot. If it was in another slot, the robots of both slots change places. A
// knocked-out robot can't fight; where repairs are allowed, the player can repair it.
void PanelMenuSquadSelect::SelectSquadTag(int slot, int index) {
    const Ptr<CharacterDetails>& robot = selectDetails[std::size_t(index)];
    if (robot->CurrentHealth() <= 0 && !MayHeal())
        return void(PopupManager::Ask(
            "PanelPopupOk", "ok",
            {.title = Localize("k_POP_SQUAD_INJURED_TITLE_2"), .body = Localize("k_POP_SQUAD_INJURED_INVALID")}));
    if (robot->CurrentHealth() <= 0) {
        PopupManager::Ask("PanelPopupYesNo", std::to_string(index),
                          {.title = Localize("k_POP_SQUAD_INJURED_TITLE_2"),
                           .body = Localize("k_POP_SQUAD_INJURED_DESC", robot->GetNameDisplay()),
                           .enterSaysYes = true},
                          OnYes({this, [this, index] { OpenRepair(RobotAt(index)); }}));
        return;
    }
    auto& place = *versusTagObjs[std::size_t(slot)];
    for (auto& other : versusTagObjs)
        if (other.Get() != &place && other->indexTeam == index) {
            other->indexTeam = place.indexTeam;
            other->EnablePlayer(nullptr);
        }
    place.indexTeam = index;
    RefreshTag();
    chosen = PlacedRobots();
}

void PanelMenuSquadSelect::OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup) {
    if (button == PopupButtonClick::CloseButtonClick) return;
    PopupManager::Instance->DeactivatePopup(popup);
    int index = ParseInt(tag, 0);
    if (button == PopupButtonClick::LeftButtonClick) OpenRepair(RobotAt(index));
    else if (button == PopupButtonClick::RightButtonClick)
        PanelMenuSquadInfo::ShowSquad(selectDetails[std::size_t(index)]);
}
