#include <algorithm>
#include <tuple>

#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "fight/menu/MenuManagerEvents.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ModeData.h"
#include "robots/CharacterDetails.h"
#include "screens/liveevents/PanelMenuEvents.h"
#include "screens/liveevents/PanelMenuEventsObject.h"
#include "ui/TileList.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/widgets/NewsBadge.h"

static bool IsListed(const EventData& event) {
    // An event that is over is listed if the player chose a show in it: its card says which show has won.
    if (event.Status() == QV_LeagueStatus::Completed) return !event.selectedGroup.empty();
    return event.league->timeRemaining > 0 && !event.IsHiddenWithoutPass();
}

void PanelMenuEvents::LoadEvents() {
    EventManager& manager = *EventManager::Instance;
    List<EventData> events = manager.GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::None);
    std::erase_if(events, [](auto& event) { return !IsListed(*event); });
    List<EventData> winnable = events;
    std::erase_if(winnable, [&](auto& event) { return !manager.IsInReach(*event); });
    // The event that the player asked for comes first, then the running ones.
    StableSort(events, std::greater(), [&](auto& event) {
        bool runs = event->Status() == QV_LeagueStatus::Started;
        return std::tuple(event->LeagueID() == _asked, runs, runs && std::ranges::count(winnable, event),
                          runs ? event->priority : -event->league->startTimeStamp);
    });
    std::vector<std::string> pages = LoadNav(events);
    auto tabs = _navButtonList.m_subnavigationItems;
    std::erase_if(tabs, [](auto& tab) { return !tab.m_enabled; });
    auto selected = std::ranges::find(tabs, _selectedCategory, &EventSubNavigationInfoItem::m_tag);
    if (selected == tabs.end()) selected = std::ranges::find(tabs, false, &EventSubNavigationInfoItem::IsLocked);
    if (selected == tabs.end()) selected = tabs.begin();
    _selectedCategory = selected == tabs.end() ? "" : selected->m_tag;
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(pages.size() > 1 ? int(selected - tabs.begin()) : -1, pages,
                                                          [this, tabs](int page) {
                                                              _selectedCategory = tabs[std::size_t(page)].m_tag;
                                                              // Closes a tooltip about an event of the former tab.
                                                              PanelTooltipEvents::Leave(true);
                                                              LoadEvents();
                                                              return true;
                                                          });
    const List<EventData> news = manager.GetNewEvents(eGameMode::PVE_EVENT);
    for (std::size_t i = 0; pages.size() > 1 && i < tabs.size(); ++i) {
        auto count = std::ranges::count(news, tabs[i].m_tag, [](auto& event) { return event->category; });
        PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(int(i), NewsBadge::Of(0, int(count)));
        PanelMenuSubNavigationEvents::OnEnableLockEvent(int(i), tabs[i].IsLocked());
    }
    std::erase_if(events, [this](auto& event) { return event->category != _selectedCategory; });
    DisplayEvents(events);
}

std::vector<std::string> PanelMenuEvents::LoadNav(const List<EventData>& events) {
    _navButtonList.Reset();
    for (auto& event : events)
        if (auto* tab = _navButtonList.GetCategory(event->category)) {
            tab->isTooHigh = !event->IsPlayerLevelEligible() && (tab->isTooHigh || !tab->m_enabled);
            tab->m_enabled = true;
            if (event->IsPlayerLevelEligible() && event->Status() == QV_LeagueStatus::Started) tab->m_locked = false;
            event->category = tab->m_tag;
        }
    std::vector<std::string> pages;
    for (auto& tab : _navButtonList.m_subnavigationItems)
        if (tab.m_enabled) pages.push_back(Localize(tab.m_title));
    return pages;
}

void PanelMenuEvents::ShowBoss(const List<EventData>& events) {
    auto first = std::ranges::find_if(events, [](auto& event) { return bool(event->m_episodeData); });
    auto boss = first == events.end() ? nullptr : PanelMenuEventsObject::RobotOf(**first);
    MenuManagerEvents::OnStageBackgroundEvent(Mode());
    MenuManagerEvents::ShowBesidePage({boss ? boss->Info() : SquadInfo()});
}

void PanelMenuEvents::DisplayEvents(List<EventData> events) {
    // If an event is played by alliances in sets of maps, and the player can't fight in it now, it comes last, unless
    // the player asked for it.
    std::ranges::stable_partition(events, [this](auto& event) {
        const bool isSet = event->IsAllianceEventSet() && event->Status() == QV_LeagueStatus::Started;
        return event->LeagueID() == _asked || !isSet || !PanelMenuEventsObject::OnlyLooks(event);
    });
    ShowBoss(events);
    objEmpty->SetActive(events.empty());
    while (eventObjects.size() < events.size())
        if (!AddTile(eventObjects, TileResource(), *gridEvents)) return;
    for (std::size_t i = 0; i < eventObjects.size(); ++i) {
        if (i < events.size()) eventObjects[i]->EnableEvent(events[i]);
        else eventObjects[i]->DisableEvent();
    }
    gridEvents->Reposition();
    std::vector<std::string> cards;
    for (auto& event : events) cards.push_back(event->LeagueID());
    ShowRow(std::move(cards), *scrollEvents, *gridEvents);
}
