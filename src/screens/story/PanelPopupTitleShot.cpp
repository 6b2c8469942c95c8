#include "screens/story/PanelPopupTitleShot.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/NodeFight.h"
#include "screens/story/NextStoryFight.h"
#include "ui/PopupManager.h"

LAYOUT_CLASS(PanelPopupTitleShot);

void PanelPopupTitleShot::Open(const NextStoryFight& fight) {
    auto isTitle = [](auto& offered) { return FightBase::GetFightTitle(offered->m_fightType); };
    if (!PopupManager::Instance || !fight.Node() || std::ranges::none_of(fight.Node()->m_nodeFightList, isTitle))
        return;
    MapFight::Robots champions = fight.Opponents();
    if (champions.empty()) return;
    PopupManager::Open<PanelPopupTitleShot>().labelInfo->SetText(
        Localize("k_STORY_TITLE_SHOT_INFO", champions.front()->GetNameDisplay()));
}
