#pragma once
#include "screens/menu/PanelMenuSubNavigationObject.h"

// The tab of one of the store's sections.
class PanelMenuStoreNavObject : public PanelMenuSubNavigationObject {
public:
    void OnButton_Select() override;
};
