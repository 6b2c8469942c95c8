#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

// One tab of the events' screen: the events of a category.
struct EventSubNavigationInfoItem {
    std::string m_tag, m_title;
    int priority = 0;                          // tabs with higher numbers come first
    bool m_locked = false, m_enabled = false;  // `m_locked`: set in the file; an event at the player's level clears it
    FIELDS(m_tag, m_title, priority, m_locked, m_enabled)
    bool isTooHigh = false;  // all events of the tab need a higher account level
    bool IsLocked() const { return m_locked || isTooHigh; }
};

// The tabs, from a content file. Tabs without events aren't shown. Events of unknown categories are on the tab
// "SPECIAL".
class EventsSubNavigationInfo {
public:
    static constexpr const char *AssetPath = "31_EventsSubNavigationInfo/",
                                *FileName = "PvEEventsSubNavigationMenuList";
    std::vector<EventSubNavigationInfoItem> m_subnavigationItems;
    FIELDS(m_subnavigationItems)

    static EventsSubNavigationInfo Load();
    void Reset();
    EventSubNavigationInfoItem* GetCategory(std::string_view category);  // null only if there are no tabs
};
