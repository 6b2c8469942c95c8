#include "screens/story/PanelPopupTitleShot.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "fight/match/FightForm.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/BeltBonus.h"
#include "progression/EpisodeNode.h"
#include "progression/NodeFight.h"
#include "robots/CharacterDetails.h"
#include "screens/story/NextStoryFight.h"
#include "ui/PopupManager.h"

LAYOUT_CLASS(PanelPopupTitleShot);

void PanelPopupTitleShot::Open(const NextStoryFight& fight) {
    auto isTitle = [](auto& offered) { return FightForm::GetFightTitle(offered->m_fightType); };
    if (!PopupManager::Instance || !fight.Node() || std::ranges::none_of(fight.Node()->m_nodeFightList, isTitle))
        return;
    MapFight::Robots champions = fight.Opponents();
    if (champions.empty()) return;
    auto& popup = PopupManager::Open<PanelPopupTitleShot>();
    popup.champion = champions.front()->GetNameDisplay();
    popup.ShowBelt();
    PlayerInventory::OnBoostsChangedEvent.Add(&popup, &PanelPopupTitleShot::ShowBelt);
}

void PanelPopupTitleShot::ShowBelt() {
    const bool isHeld = PlayerData::Instance->m_activeBeltBonusList->HasValidBelt(eGameMode::STORY_MODE);
    labelTitle->SetKey(isHeld ? "k_STORY_TITLE_DEFENCE" : "k_STORY_TITLE_SHOT");
    labelInfo->SetText(Localize(isHeld ? "k_STORY_TITLE_DEFENCE_INFO" : "k_STORY_TITLE_SHOT_INFO", champion));
}
