#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"
#include "screens/home/UIFeed.h"

class EventData;

// One banner.
class PanelMenuHomeNewsObject : public engine::UIView {
public:
    void EnableNews(const Ptr<UIFeed>& feed);
    void ToggleNews(bool toggle, bool instant);
    int GetFeedId() const;  // of the service's news; -99999 for others
    HANDLER(OnButton_Select);
    void Bound() override;

private:
    WIDGET(UITexture, texture);
    WIDGET(UITexture, textureRobot);
    WIDGET(UISprite, spriteProduct);
    WIDGET(UIWidget, widgetInfo);
    WIDGET(UIWidget, widgetShade);  // behind it
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelSubtitle);
    WIDGET(UIWidget, widgetTimer);
    WIDGET(UILabel, labelTimer);

    void ShowEvent(const EventData& event);
    Routine DelayedUpdateNews();
    Ptr<UIFeed> _feed;
};

// The banners of the home screen, one at a time, with a mark for each below. A swipe turns the page.
class PanelMenuHomeNewsFeed : public engine::UIView {
public:
    void LoadFeed(const std::vector<Ptr<UIFeed>>& feeds);
    void NextNews(int dir);                                                // from the last to the first, and back
    int TakeTrackingCount() { return std::exchange(m_TrackingCount, 0); }  // how often the tracked one was shown

private:
    WIDGETS(PanelMenuHomeNewsObject, newsObjects);  // two: one comes while the other goes
    WIDGET(UIGrid, gridMarkers);
    WIDGETS(UISprite, spriteMarker);

    void SetNews(int index, bool instant);
    std::vector<Ptr<UIFeed>> news;
    int newsIndex = 0, m_TrackingCount = 0;
    std::size_t front = 0;
};
