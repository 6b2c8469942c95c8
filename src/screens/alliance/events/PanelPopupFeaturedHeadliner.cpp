#include "screens/alliance/events/PanelPopupFeaturedHeadliner.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "progression/events/FeaturedCharacters.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/events/PanelMenuStoreEvents.h"

LAYOUT_CLASS(PanelPopupFeaturedHeadliner);

// The rarity with which a featured robot is shown. If all of its rarities count, that is the lowest.
static eRarity ShownRarity(const SquadInfo& robot) {
    return robot.Rarity == eRarity::NONE ? CharMasterCollection::Instance().GetLowestRarityForID(robot.ID)
                                         : robot.Rarity;
}

static std::string NamesOf(const CharacterBonus& bonus) {
    std::vector<std::string> names;
    for (const SquadInfo& info : bonus.robots)
        if (auto robot = CharMasterCollection::Instance().GetCharacter(info.ID, ShownRarity(info), false))
            names.push_back(robot->GetNameDisplay());
    return engine::Join(names, ", ");
}

void PanelPopupFeaturedHeadliner::Open(const FeaturedCharacters& stars, const std::string& offer) {
    if (!stars.IsValid()) return;
    auto& popup = PopupManager::Open<PanelPopupFeaturedHeadliner>();
    std::string text = stars.FeatureName;
    for (const CharacterBonus& bonus : stars.featureBonusLst) {
        std::string who = stars.featureBonusLst.size() > 1 ? NamesOf(bonus) + ": " : "";
        const bool isAny = std::ranges::all_of(bonus.robots, [](auto& robot) { return robot.Rarity == eRarity::NONE; });
        text += (text.empty() ? "" : "\n") + who +
                Localize(isAny ? "k_SEASON_STARS_INFO" : "k_SEASON_STARS_INFO_RARITY", bonus.BonusPoint);
    }
    popup.labelDesc->SetText(text);
    std::vector<ItemInfo> robots;
    for (const CharacterBonus& bonus : stars.featureBonusLst)
        for (const SquadInfo& robot : bonus.robots) robots.emplace_back(robot.ID, ShownRarity(robot));
    PanelMenuItemObject::ShowSmallItems(*popup.gridCharacters, robots);
    const float size = 1.5f * 6 / std::max(float(robots.size()), 6.0f);
    popup.gridCharacters->transform().SetLocalScale(glm::vec3(size));
    popup._offer = offer;
    popup.LoadOffer();
}

static Ptr<StoreDataItem> Sold(const std::string& product) {
    auto item = StoreDataManager::Instance->GetStoreDataItem(product);
    return item && item->GetItemValid() ? item : nullptr;
}

void PanelPopupFeaturedHeadliner::LoadOffer() {
    buttonOffer->SetActive(!_offer.empty() && Sold(_offer));
    gridButtons->Reposition();
}

void PanelPopupFeaturedHeadliner::PrepareEnablePanel(bool instant) {
    PopUpBase::PrepareEnablePanel(instant);
    LoadOffer();
}

void PanelPopupFeaturedHeadliner::OnButton_Offer() {
    auto item = Sold(_offer);
    if (item) PanelMenuStoreEvents::OnStoreAttemptInfoEvent(item, false, "");
    else LoadOffer();  // the offer has just ended, so this hides its button
}
