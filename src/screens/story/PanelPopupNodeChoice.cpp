#include "screens/story/PanelPopupNodeChoice.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "engine/widgets/Layout.h"
#include "progression/NodeFight.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupNodeChoice);

void PanelPopupNodeChoice::Ask(const NodeFight& n1, const NodeFight& n2, Callback<int> chosen) {
    auto onChoice = [chosen](const std::string&, PopupButtonClick button, PopUpBase* shown) {
        if (button == PopupButtonClick::CloseButtonClick) return;
        shown->ClosePopup(true);
        chosen(button == PopupButtonClick::RightButtonClick ? 1 : 0);
    };
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupNodeChoice>("PanelPopupNodeChoice", "", onChoice);
    if (popup) popup->ShowPopup(n1, n2);
}

void PanelPopupNodeChoice::ShowPopup(const NodeFight& n1, const NodeFight& n2) {
    UISounds::Play("Popup");
    ShowFight(n1, *gridLeft, *gridRewardsLeft);
    ShowFight(n2, *gridRight, *gridRewardsRight);
}

void PanelPopupNodeChoice::ShowFight(const NodeFight& fight, UIGrid& cards, UIGrid& rewards) {
    for (std::size_t i = 0; i < std::min<std::size_t>(2, fight.m_opponentList.size()); ++i) {
        const OpponentData& opponent = *fight.m_opponentList[i];
        auto robot = opponent.m_characterDetails ? opponent.m_characterDetails : opponent.MakeDetails();
        auto* card = Layout::Create<PanelMenuSquadListObject>("03_UI_Assets/Prefabs/Menu/PanelMenuSquadListObject",
                                                              &cards.Object());
        if (!card) continue;
        card->InitSquad(robot, false);
        card->EnableSquadInfo(robot);
    }
    cards.Reposition();
    PanelMenuItemObject::ShowRewards(rewards, fight.m_reward.m_ItemList);
}
