#include "screens/story/PanelPopupNodeChoice.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/Arenas.h"
#include "engine/widgets/Layout.h"
#include "fight/match/FightNames.h"
#include "fight/match/MatchKinds.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemLists.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "progression/MatchUp.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "robots/CharacterDetails.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/nodemap/PanelMenuNodeSelectBadgeObject.h"
#include "screens/squad/PanelMenuSquadListObject.h"

LAYOUT_CLASS(PanelPopupNodeChoiceMatch);
LAYOUT_CLASS(PanelPopupNodeChoice);

void PanelPopupNodeChoiceMatch::ShowMatch(eMatchType match, eArenaType arena) {
    bool isPlain = match == eMatchType::STANDARD;
    labelName->SetText(isPlain ? Localize("k_MATCH_PLAIN_TITLE") : FightNames::GetMatchTypeName(match));
    labelInfo->SetText(isPlain ? Localize("k_MATCH_PLAIN_INFO") : FightNames::GetMatchTypeInfo(match, arena));
    for (UILabel* label : {&*labelName, &*labelInfo}) label->SetPlace({isPlain ? 0 : 30, label->Place().y});
    Layout::Make<PanelMenuNodeSelectBadgeObject>(*objBadge).EnableBadge(match, arena);
}

void PanelPopupNodeChoice::Ask(const EpisodeNode& node, Callback<int> chosen) {
    auto onChoice = [chosen](const std::string&, PopupButtonClick button, PopUpBase* shown) {
        if (button == PopupButtonClick::CloseButtonClick) return;
        shown->ClosePopup(true);
        chosen(button == PopupButtonClick::RightButtonClick ? 1 : 0);
    };
    PopupManager::Open<PanelPopupNodeChoice>(onChoice).ShowPopup(node);
}

void PanelPopupNodeChoice::ShowPopup(const EpisodeNode& node) {
    const NodeFight &n1 = *node.m_nodeFightList[0], &n2 = *node.m_nodeFightList[1];
    ShowOpponents(n1, *gridLeft);
    ShowOpponents(n2, *gridRight);
    // The prizes may change while the popup is open, for example when a boost ends.
    auto showPrizes = [=, this] {
        PanelMenuItemObject::ShowSmallItems(*gridRewardsLeft, ItemLists::Certain(PlayedMap::PrizeWithBelt(n1)));
        PanelMenuItemObject::ShowSmallItems(*gridRewardsRight, ItemLists::Certain(PlayedMap::PrizeWithBelt(n2)));
    };
    showPrizes();
    PlayerInventory::OnBoostsChangedEvent.Add(this, showPrizes);
    Ptr<EpisodeData> episode = PlayedMap::Episode();
    eArenaType arena = episode ? episode->m_arenaType : eArenaType::NONE;
    matches[0]->ShowMatch(n1.m_matchType, arena), matches[1]->ShowMatch(n2.m_matchType, arena);
    for (int i = 0; i < 2; ++i) labelRules[std::size_t(i)]->SetText(MatchUp(node, i).GenderRule());
}

void PanelPopupNodeChoice::ShowOpponents(const NodeFight& fight, UIGrid& cards) {
    for (std::size_t i = 0; i < std::min<std::size_t>(2, fight.m_opponentList.size()); ++i) {
        const OpponentData& opponent = *fight.m_opponentList[i];
        auto robot = opponent.m_characterDetails ? opponent.m_characterDetails : opponent.MakeDetails();
        PlayedMap::TellApart({robot}, MapPosition::Mode());
        auto& card = Layout::Make<PanelMenuSquadListObject>(cards);
        card.InitSquad(robot, false);
        card.EnableSquadInfo(robot, PlayedMap::StatsOfOther(*robot));
    }
    cards.Reposition();
}
