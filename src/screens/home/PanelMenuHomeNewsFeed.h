#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"
#include "screens/home/UIFeed.h"

class EventData;

class PanelMenuHomeNewsObject : public engine::UIView {
public:
    void EnableNews(const Ptr<UIFeed>& feed);
    void ToggleNews(bool toggle, bool instant);
    int GetFeedId() const;  // id of the service's news, or -99999 for other banners
    HANDLER(OnButton_Select);
    void Bound() override;

private:
    WIDGET(UITexture, texture);
    WIDGET(UITexture, textureRobot);
    WIDGET(UISprite, spriteProduct);
    WIDGET(UIWidget, widgetInfo);
    WIDGET(UIWidget, widgetShade);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelSubtitle);
    WIDGET(UIWidget, widgetTimer);
    WIDGET(UILabel, labelTimer);

    void ShowEvent(const EventData& event);
    Routine DelayedUpdateNews();
    Ptr<UIFeed> _feed;
};

// The news banners of the home screen, one at a time.
class PanelMenuHomeNewsFeed : public engine::UIView {
public:
    void LoadFeed(const std::vector<Ptr<UIFeed>>& feeds);
    void NextNews(int dir);
    // How often the banner that the developers track was shown since the last call.
    int TakeTrackingCount() { return std::exchange(m_TrackingCount, 0); }

private:
    WIDGETS(PanelMenuHomeNewsObject, newsObjects);  // two, because one fades in while the other fades out
    WIDGET(UIGrid, gridMarkers);
    WIDGETS(UISprite, spriteMarker);

    void SetNews(int index, bool instant);
    std::vector<Ptr<UIFeed>> news;
    int newsIndex = 0, m_TrackingCount = 0;
    std::size_t front = 0;
};
