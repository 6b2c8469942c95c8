#include "progression/events/EventsSubNavigationInfo.h"

#include <algorithm>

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
    auto find = [this](std::string_view tag) {
        auto tab = std::ranges::find(m_subnavigationItems, tag, &EventSubNavigationInfoItem::m_tag);
        return tab == m_subnavigationItems.end() ? nullptr : &*tab;
    };
    if (auto* tab = find(category)) return tab;
    if (auto* tab = find("SPECIAL")) return tab;
    return m_subnavigationItems.empty() ? nullptr : &m_subnavigationItems.front();
}
