#include "screens/menu/PanelMenuSubNavigation.h"

#include <algorithm>

#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "screens/menu/PanelMenuSubNavigationObject.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelMenuSubNavigation);
LAYOUT_CLASS(PanelMenuSubNavigationObject);

using SubEvents = PanelMenuSubNavigationEvents;
Event<int, const std::vector<std::string>&, const SubEvents::SubNavigationCallback&> SubEvents::OnSubNavigationNavEvent;
Event<int> SubEvents::OnAttemptSubNavigationEvent;
Event<int, int> SubEvents::OnRefreshSubNavigationBadgeCount, SubEvents::OnEnableLockEvent;
Event<bool> SubEvents::OnShowLowNetworkWarning;

void PanelMenuSubNavigationObject::InitializeNav(int i) {
    _index = i;
    HighlightNav(false);
    SetBadge(0);
}
void PanelMenuSubNavigationObject::HighlightNav(bool active) {
    objSelected->SetActive(active);
    objDeselected->SetActive(!active);
}
void PanelMenuSubNavigationObject::SetBadge(int count) {
    widgetBadge->Show(count);
    EnableLock(false);
}
void PanelMenuSubNavigationObject::EnableLock(bool locked) {
    SetActive(spriteLock, locked);
    for (auto* label : {&labelSelected, &labelDeselected}) {
        (*label)->SetWidth(locked ? 180 : 220);
        (*label)->SetPlace({locked ? 20 : 0, 0});
    }
}
void PanelMenuSubNavigationObject::EnableNav(const std::string& text) {
    for (auto* label : {&labelSelected, &labelDeselected}) (*label)->SetText(text);
    _valid = true;
    Object().SetActive(true);
}
void PanelMenuSubNavigationObject::DisableNav() {
    _valid = false;
    Object().SetActive(false);
}
void PanelMenuSubNavigationObject::OnButton_Select() { SubEvents::OnAttemptSubNavigationEvent(_index); }

void PanelMenuSubNavigation::MakeTabs(std::size_t count) {
    for (std::size_t i = navObjects.size(); i < count; ++i) {
        auto& tab = Layout::Make<PanelMenuSubNavigationObject>(*gridNav);
        tab.Object().name = "Tab_" + std::to_string(i);
        tab.InitializeNav(int(i));
        navObjects.push_back(&tab);
    }
}

void PanelMenuSubNavigation::InitializePanel() {
    MakeTabs(INIT_NAV);
    widgetWarning->SetActive(false);
    auto with = [this](int tab, auto call) {
        if (tab >= 0 && std::size_t(tab) < navObjects.size()) call(*navObjects[std::size_t(tab)]);
    };
    OnSubNavigationNavEvent.Add(this, &PanelMenuSubNavigation::OnSubNavigationNav);
    OnAttemptSubNavigationEvent.Add(this, &PanelMenuSubNavigation::OnAttemptSubNavigation);
    OnRefreshSubNavigationBadgeCount.Add(
        this, [with](int tab, int count) { with(tab, [&](auto& object) { object.SetBadge(count); }); });
    OnEnableLockEvent.Add(
        this, [with](int tab, int count) { with(tab, [&](auto& object) { object.EnableLock(count == 1); }); });
    OnShowLowNetworkWarning.Add(this, [this](bool show) { widgetWarning->SetActive(show); });
    UIRoot::OnResize.Add(this, &PanelMenuSubNavigation::Fit);
}

void PanelMenuSubNavigation::OnSubNavigationNav(int index, const std::vector<std::string>& nav,
                                                const SubNavigationCallback& callback) {
    bool hide = index < 0 || nav.empty();
    ++_requests;
    MakeTabs(nav.size());
    for (std::size_t i = 0; i < navObjects.size(); ++i) {
        auto& tab = *navObjects[i];
        if (hide || i >= nav.size()) {
            tab.DisableNav();
            continue;
        }
        tab.EnableNav(nav[i]);
        tab.SetBadge(0);
    }
    SetNavigationObject(hide ? -1 : std::min(index, int(navObjects.size()) - 1));
    _callback = hide ? SubNavigationCallback() : callback;
    if (hide) {
        CloseWarningHelp();
        widgetWarning->SetActive(false);
        if (Object().IsActive()) Disable(false);
    } else {
        Fit();
        if (!Active() || InTransition()) Enable(false);
    }
}

void PanelMenuSubNavigation::Fit() {
    auto tabs = std::ranges::count_if(navObjects, [](auto& tab) { return tab->Object().IsActive(); });
    float scale = std::min(1.0f, (UIRoot::Screen().x - 24) / (float(tabs) * gridNav->cellWidth));
    gridNav->transform().SetLocalScale({scale, scale, 1});
    gridNav->Reposition();
}

void PanelMenuSubNavigation::OnAttemptSubNavigation(int index) {
    if (InTransition() || index == navIndex || !_callback) return;
    auto callback = _callback;
    const int requests = _requests;
    if (!callback(index)) return;
    // Marks the pressed tab, unless the callback has set new tabs and chosen one of them.
    if (_requests == requests) SetNavigationObject(index);
    UISounds::Play("Toggle");
}

void PanelMenuSubNavigation::SetNavigationObject(int index) {
    for (std::size_t i = 0; i < navObjects.size(); ++i) navObjects[i]->HighlightNav(int(i) == index);
    navIndex = index;
}

void PanelMenuSubNavigation::OnButton_NetworkWarning() {
    panelWarningHelp->SetActive(true);
    if (!IsCallPending("CloseWarningHelp")) CallLater("CloseWarningHelp", 5, [this] { CloseWarningHelp(); });
}
void PanelMenuSubNavigation::CloseWarningHelp() {
    CancelCall("CloseWarningHelp");
    panelWarningHelp->SetActive(false);
}
