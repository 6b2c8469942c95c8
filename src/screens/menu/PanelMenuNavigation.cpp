#include "screens/menu/PanelMenuNavigation.h"

#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "online/clan/AsyncAlliance.h"
#include "online/records/QV_Sessions.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncLeagues.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/EconomyEvents.h"
#include "player/store/StoreDataManager.h"
#include "progression/events/EventManager.h"
#include "screens/menu/PanelMenuNavigationObject.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelMenuNavigation);

using Menu = UIManager::MenuState;

namespace {

struct Tab {
    const char *key, *sprite;
    Menu screen;
};
constexpr std::array<Tab, 8> Tabs{{{"k_NAV_HOME", "NavHome", Menu::HOME},
                                   {"k_NAV_SQUAD", "NavSquad", Menu::SQUAD},
                                   {"k_NAV_STORY", "NavStory", Menu::STORY},
                                   {"k_NAV_VERSUS", "NavVersus", Menu::VERSUS},
                                   {"k_NAV_EVENTS", "NavEvents", Menu::EVENTS},
                                   {"k_NAV_ALLIANCE", "NavAlliance", Menu::ALLIANCE},
                                   {"k_NAV_LOOT", "NavLoot", Menu::LOOT},
                                   {"k_NAV_STORE", "NavStore", Menu::STORE}}};

const Tab* TabOf(PanelMenuNavigationEvents::NavigationState state) {
    auto index = std::size_t(Number(state));
    return index < Tabs.size() ? &Tabs[index] : nullptr;
}

}  // namespace

Menu PanelMenuNavigation::GetNavigationState(NavigationState state) {
    auto* tab = TabOf(state);
    return tab ? tab->screen : Menu::HOME;
}

PanelMenuNavigation::NavigationState PanelMenuNavigation::GetNavigationState(Menu state) {
    if (state == Menu::SETTINGS || state == Menu::SOCIAL) state = UIManager::StateMenuPrev();
    for (std::size_t i = 0; i < Tabs.size(); ++i)
        if (Tabs[i].screen == state) return NavigationState(int(i));
    return NavigationState::HOME;
}

void PanelMenuNavigation::InitializePanel() {
    Measure();
    for (int i = 0; i < int(Tabs.size()); ++i) {
        auto& tab = Layout::Make<PanelMenuNavigationObject>(*objNav);
        tab.Object().name = "Nav_" + std::to_string(i);
        tab.InitializeNav(NavigationState(i), Localize(Tabs[i].key), Tabs[i].sprite, widthNav);
        navObjects.push_back(&tab);
    }
    OnAttemptNavigationEvent.Add(this, &PanelMenuNavigation::OnAttemptNavigation);
    OnRefreshNavigationEvent.Add(this, &PanelMenuNavigation::OnRefreshNavigation);
    PlayerInventory::OnStashChangedEvent.Add(this, [this] { OnRefreshNavigation(NavigationState::LOOT); });
    OnScreenShownEvent.Add(this, &PanelMenuNavigation::FollowScreen);
    UIManager::OnMenuSubstateChangeEvent.Add(this, [this](int depth) { depth_ = depth; });
    UIRoot::OnResize.Add(this, &PanelMenuNavigation::OnResize);
    auto refreshEvents = [this](auto&&...) {
        OnRefreshNavigation(NavigationState::ALLIANCE);
        OnRefreshNavigation(NavigationState::EVENTS);
        OnRefreshNavigation(NavigationState::VERSUS);
    };
    QV_AsyncLeagues::OnExistingLeaguesEvent.Add(this, refreshEvents);
    QV_Sessions::OnChangedEvent.Add(this, refreshEvents);
    EventManager::OnEventsAdded.Add(this, refreshEvents);
    EventManager::OnEventSelected.Add(this, refreshEvents);
    EconomyEvents::OnRobotGiven.Add(this, [this](auto&&...) {
        if (!navObjects.back()->Object().IsActive()) ShiftNavigationObjects(_state, true);
        OnRefreshNavigation(NavigationState::SQUAD);
    });
    auto refreshAlliance = [this](auto&&...) { OnRefreshNavigation(NavigationState::ALLIANCE); };
    AsyncAlliance::OnAllianceChangedEvent.Add(this, refreshAlliance);
    // Raises the event instead of updating only this bar, because other screens count private messages, too.
    QV_AsyncChat::OnChatMessageReceivedEvent.Add(this,
                                                 [](auto&&) { OnRefreshNavigationEvent(NavigationState::ALLIANCE); });
    AllianceWarManager::OnWarStatusChanged.Add(this, refreshAlliance);
    AllianceWarManager::OnRefreshMemsInfoEvent.Add(this, refreshAlliance);
    PanelMenuPlayerEvents::OnStoreBadgeEvent.Add(this, [this] { OnRefreshNavigation(NavigationState::STORE); });
    WatchRewards();
}

void PanelMenuNavigation::Measure() {
    widthTotal = int(UIRoot::Screen().x);
    widthNav = (widthTotal + 8) / 9;
    spriteBkg->SetWidth(float(widthTotal + 30));
}

void PanelMenuNavigation::OnResize() {
    Measure();
    for (auto& tab : navObjects) tab->SetWidthMin(widthNav);
    ShiftNavigationObjects(_state, true);
}

void PanelMenuNavigation::ShiftNavigationObjects(NavigationState newState, bool instant) {
    float first = float(widthNav / 2 - widthTotal / 2), y = -UIRoot::Screen().y / 2 + 56;
    bool hasRobots = PlayerData::Instance && !PlayerData::Instance->m_ownedCharacters.empty();
    for (std::size_t i = 0; i < navObjects.size(); ++i)  // a player without a robot sees only the current tab
        navObjects[i]->Object().SetActive(hasRobots || int(i) == Number(newState));
    int unit = 0;
    for (std::size_t i = 0; i < navObjects.size(); ++i) {
        auto& tab = *navObjects[i];
        if (!tab.Object().IsActive()) continue;
        bool selected = int(i) == Number(newState);
        float x = first + float(unit * widthNav) + (selected ? float(widthNav) / 2 : 0);
        tab.ShiftNav({x, y, 0}, instant ? 0 : TIME_SHIFT, selected);
        unit += selected ? 2 : 1;
    }
    _state = newState;
    navInit = true;
}

void PanelMenuNavigation::PrepareEnablePanel(bool instant) {
    if (instant || !navInit) ShiftNavigationObjects(GetNavigationState(UIManager::StateMenu()), true);
    else RestartRoutine("DelayedEnable", DelayedEnable());
    RefreshNavigationObjects();
}

// Waits for the end of the frame, because the new screen is only set after the bar was shown.
Routine PanelMenuNavigation::DelayedEnable() {
    co_await EndOfFrame();
    ShiftNavigationObjects(GetNavigationState(UIManager::StateMenu()), false);
}

void PanelMenuNavigation::RegisterListeners() {
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [this](bool, bool owned) {
        if (owned) OnRefreshNavigation(NavigationState::EVENTS);
    });
}
void PanelMenuNavigation::UnRegisterListeners() { PlayerInventory::OnSeasonPassChangedEvent.RemoveAll(this); }

SceneObject* PanelMenuNavigation::GetNavigationObject(NavigationState state) const {
    auto index = std::size_t(Number(state));
    return index < navObjects.size() ? &navObjects[index]->Object() : nullptr;
}

void PanelMenuNavigation::OnAttemptNavigation(NavigationState newState) {
    if (InTransition()) return;
    if (newState == _state) return GoUp();
    if (!UIManager::MayOpen(GetNavigationState(newState))) return;
    UISounds::Play("Toggle");
    ShiftNavigationObjects(newState, false);
    if (newState == NavigationState::STORE) {
        constexpr eStoreDisplay all = eStoreDisplay::ALL;
        PanelMenuStoreEvents::OnStoreSubNavigationEvent(StoreDataManager::Instance->GetStoreSectionDefault(all), all,
                                                        true);
    }
    UIManager::OnMenuUITransitionEvent(GetNavigationState(newState));
    CallLater("FollowScreen", 0.5f, [this] { FollowScreen(); });
}

// A press on the current tab works like the back button: it leads from a page inside the tab to the one before. In the
// store and in tutorials it does nothing.
void PanelMenuNavigation::GoUp() {
    if (depth_ > 0 && _state != NavigationState::STORE && !TutorialEvents::Active())
        UIManager::Instance->OnInput_Back();
}

void PanelMenuNavigation::FollowScreen() {
    NavigationState shown = GetNavigationState(UIManager::StateMenu());
    if (_state != shown) ShiftNavigationObjects(shown, false);
}
