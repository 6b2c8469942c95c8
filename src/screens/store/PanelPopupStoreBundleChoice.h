#pragma once
#include "screens/events/PanelMenuStoreEvents.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "ui/PopUpBase.h"

// Two bundles side by side, of which the player may have one.
class PanelPopupStoreBundleChoice : public PopUpBase {
public:
    using Item = PanelMenuStoreEvents::Item;
    static void Open(const Item& item1, const Item& item2, const std::string& title);
    void ShowPopup(const Item& item1, const Item& item2, const std::string& title);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGETS(PanelMenuStoreItem, items);
};
