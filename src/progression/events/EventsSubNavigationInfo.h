#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

// One tab of the events' screen: the events of a category.
struct EventSubNavigationInfoItem {
    std::string m_tag, m_title;
    int priority = 0;                          // higher ones come first
    bool m_locked = false, m_enabled = false;  // m_locked: until he may enter one of its events
    FIELDS(m_tag, m_title, priority, m_locked, m_enabled)
    bool isTooHigh = false;  // each of its events, for this player: one that he may enter stays in reach
    bool IsLocked() const { return m_locked || isTooHigh; }
};

// The tabs, from a content file. Those without an event aren't shown; an event of no known category stands under
// "SPECIAL".
class EventsSubNavigationInfo {
public:
    static constexpr const char *AssetPath = "31_EventsSubNavigationInfo/",
                                *FileName = "PvEEventsSubNavigationMenuList";
    std::vector<EventSubNavigationInfoItem> m_subnavigationItems;
    FIELDS(m_subnavigationItems)

    static EventsSubNavigationInfo Load();
    void Reset();                                                        // no tab has an event
    EventSubNavigationInfoItem* GetCategory(std::string_view category);  // null only without any tab
};
