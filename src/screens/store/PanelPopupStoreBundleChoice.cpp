#include "screens/store/PanelPopupStoreBundleChoice.h"

#include "config/Localization.h"
#include "screens/store/StoreCounter.h"

LAYOUT_CLASS(PanelPopupStoreBundleChoice);

void PanelPopupStoreBundleChoice::Open(const Item& item1, const Item& item2, const std::string& title) {
    if (!item1 || !item2 || !PopupManager::Instance) return;
    PopupManager::Open<PanelPopupStoreBundleChoice>().ShowPopup(item1, item2, title);
}

void PanelPopupStoreBundleChoice::ShowPopup(const Item& item1, const Item& item2, const std::string& title) {
    labelTitle->SetText(title.empty() ? Localize("k_OFFER_1_OF_2") : title);
    const Item* offered[] = {&item1, &item2};
    for (std::size_t i = 0; i < items.size() && i < 2; ++i) {
        items[i]->onPurchase = [this, item = *offered[i]] {
            ClosePopup(true);
            StoreCounter::Buy({item, 1});
        };
        items[i]->EnableItem(*offered[i], int(i));
    }
}
