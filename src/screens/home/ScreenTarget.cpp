#include "screens/home/ScreenTarget.h"

#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "hub/ShortcutManager.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupMoreGames.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"

namespace {

StoreDataManager& Store() { return *StoreDataManager::Instance; }

// `place` is "DISPLAY,SECTION", both as numbers.
void OpenStoreTab(const std::string& place) {
    auto parts = Split(place, ",");
    if (parts.size() != 2) return;
    auto display = eStoreDisplay(ParseInt(parts[0], -1));
    int section = ParseInt(parts[1], -1);
    if (display != eStoreDisplay::NONE && section >= 0 && Store().GetStoreSectionValid(section, display))
        UIManager::Instance->ShowStoreTab(section, display);
}

[[maybe_unused]] const bool follows =
    (ShortcutManager::OnNavigate.Add([](UIFeedNavigation target) { ScreenTarget{target}.Open(); }), true);

}  // namespace

bool ScreenTarget::IsForSale() const {
    if (screen == UIFeedNavigation::GET_MORE_GAMES) return !ButtonMoreGames::feeds.empty();
    if (product.empty() || screen == UIFeedNavigation::STORE_TAB) return true;
    auto item = Store().SearchStoreDataItem(product);
    return item && item->GetItemValid() && item->GetState().m_bIsPurschaseEnabled;
}

void ScreenTarget::Open() const {
    using Menu = UIManager::MenuState;
    UIManager& ui = *UIManager::Instance;
    auto item = product.empty() ? nullptr : Store().SearchStoreDataItem(product);
    int kind = item ? item->m_subType1 : -1;
    bool isExplained =
        item && item->m_ItemCategory != eItemCategory::CONTAINER && explains.value_or(!item->IsContainer());
    auto open = [](Menu menu) { UIManager::OnMenuUITransitionEvent(menu); };
    auto sells = [&](eItemCategory goods, int subType) { ui.ShowStoreCategory(goods, subType, isExplained); };
    auto kits = [&](int first) { sells(eItemCategory::HEAL_REVIVE_KIT, kind < 0 ? first : kind); };
    using enum UIFeedNavigation;
    bool leadsToProduct =
        item && (screen == NONE || screen == STORE_GOLD || screen == STORE_OFFERS || screen == STORE_LOOTCASES);
    if (leadsToProduct) return ui.ShowStoreProduct(product, isExplained);
    switch (screen) {
        case NONE:
        case LOOT_GACHA:
            return;
        case GET_MORE_GAMES:
            return PanelPopupMoreGames::Open(0);
        case HEADLINERS:
            return open(Menu::SQUAD);
        case STORY:
            return open(Menu::STORY);
        case EVENTS:
            return open(Menu::EVENTS);
        case LOOT_CASES:
            return ui.ShowLoot(eLootState::GACHA);
        case LOOT_STASH:
            return ui.ShowLoot(eLootState::STASH);
        case LOOT_ITEMS:
            return ui.ShowLoot(eLootState::INVENTORY);
        case SETTINGS:
            return open(Menu::SETTINGS);
        case SOCIAL:
            return ui.ShowSocial(eSocialState::INBOX);
        case PVP_MODE:
            return open(Menu::VERSUS);
        case ALLIANCE_MODE:
            return open(Menu::ALLIANCE);
        case SEASON_PASS_OBJECTIVES:
            return ui.ShowObjectives(eObjectivesState::SEASON);
        case STORE:
            return sells(eItemCategory::ITEM_BUNDLE, kind);
        case STORE_GOLD:
            return sells(eItemCategory::CURRENCY, 0);
        case STORE_OFFERS:
            return ui.ShowStoreTab(Store().GetStoreSectionOffer(), eStoreDisplay::ALL);
        case STORE_LOOTCASES:
            return ui.ShowStoreCategory(eItemCategory::GACHA, -1, false);
        case STORE_HEAL:
            return sells(eItemCategory::HEAL_REVIVE_KIT, 1);
        case STORE_REVIVE:
            return kits(4);
        case STORE_HEAL_TEAM:
            return kits(8);
        case STORE_REVIVE_TEAM:
            return kits(12);
        case STORE_BOOST:
            return sells(eItemCategory::BOOSTS, kind);
        case STORE_ENERGY:
            return sells(eItemCategory::ENERGY_REFILLS, kind);
        case STORE_FEATURED:
            return ui.ShowStoreTab(Store().GetStoreSectionValid(0) ? 0 : Store().GetStoreSectionDefault(),
                                   eStoreDisplay::ALL);
        case STORE_TAB:
            return OpenStoreTab(product);
    }
}
