#include "screens/alliance/events/PanelPopupFeaturedHeadliner.h"

#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "progression/events/FeaturedCharacters.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupFeaturedHeadliner);

void PanelPopupFeaturedHeadliner::Open(const FeaturedCharacters& stars) {
    auto* popup = stars.IsValid() ? PopupManager::Instance->ActivatePopUp<PanelPopupFeaturedHeadliner>(
                                        "PanelPopupFeaturedHeadliner", "", {})
                                  : nullptr;
    if (!popup) return;
    UISounds::Play("Popup");
    popup->labelDesc->SetText(Localize("k_SEASON_STARS_INFO", stars.featureBonusLst[0].BonusPoint));
    std::vector<ItemInfo> robots;
    for (const CharacterBonus& bonus : stars.featureBonusLst)
        for (SquadInfo robot : bonus.robots)
            robots.emplace_back(eItemCategory::CHARACTERS, Number(robot.ID),
                                Number(robot.Rarity == eRarity::NONE ? eRarity::STAR_1 : robot.Rarity));
    PanelMenuItemObject::ShowSmallItems(*popup->gridCharacters, robots);
}
