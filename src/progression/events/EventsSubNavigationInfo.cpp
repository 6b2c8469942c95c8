#include "progression/events/EventsSubNavigationInfo.h"

#include "config/iCDNZuvioJSON.h"
#include "engine/base/Sort.h"

EventsSubNavigationInfo EventsSubNavigationInfo::Load() {
    EventsSubNavigationInfo tabs;
    iCDNZuvioJSON::ReadInto(std::string(AssetPath) + FileName + ".txt", tabs);
    StableSort(tabs.m_subnavigationItems, std::greater(), &EventSubNavigationInfoItem::priority);
    tabs.Reset();
    return tabs;
}

void EventsSubNavigationInfo::Reset() {
    for (auto& tab : m_subnavigationItems) tab.m_enabled = false;
}

EventSubNavigationInfoItem* EventsSubNavigationInfo::GetCategory(std::string_view category) {
    EventSubNavigationInfoItem* other = m_subnavigationItems.empty() ? nullptr : &m_subnavigationItems.front();
    for (EventSubNavigationInfoItem& tab : m_subnavigationItems) {
        if (tab.m_tag == category) return &tab;
        if (tab.m_tag == "SPECIAL") other = &tab;
    }
    return other;
}
