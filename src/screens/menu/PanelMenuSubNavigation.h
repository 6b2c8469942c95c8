#pragma once
#include <string>
#include <vector>

#include "ui/PanelBase.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"

class PanelMenuSubNavigationObject;

// The row of text tabs below the player's bar. All screens share it: each screen sets its own tabs when it is shown.
class PanelMenuSubNavigation : public PanelBase, public PanelMenuSubNavigationEvents {
public:
    static constexpr std::size_t INIT_NAV = 6;  // tabs that are made at the start; more follow when a screen needs them
    int Index() const { return navIndex; }
    HANDLER(OnButton_NetworkWarning);

private:
    WIDGET(UIGrid, gridNav);
    WIDGET(SceneObject, widgetWarning);
    WIDGET(SceneObject, panelWarningHelp);

    void InitializePanel() override;

    void MakeTabs(std::size_t count);
    void OnSubNavigationNav(int index, const std::vector<std::string>& nav, const SubNavigationCallback& callback);
    void OnAttemptSubNavigation(int index);
    void SetNavigationObject(int index);
    void Fit();
    void CloseWarningHelp();

    SubNavigationCallback _callback;
    int navIndex = -1, _requests = 0;
    std::vector<Ref<PanelMenuSubNavigationObject>> navObjects;
};
