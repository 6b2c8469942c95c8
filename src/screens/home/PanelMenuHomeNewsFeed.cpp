#include "screens/home/PanelMenuHomeNewsFeed.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "core/NextSecond.h"
#include "engine/widgets/Theme.h"
#include "platform/internet/QVAsyncTimer.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "screens/liveevents/PanelMenuEventsObject.h"
#include "screens/story/StoryTitles.h"
#include "ui/events/PanelMenuHomeEvents.h"

LAYOUT_CLASS(PanelMenuHomeNewsObject);
LAYOUT_CLASS(PanelMenuHomeNewsFeed);

namespace {

constexpr float TIME_FADE = 0.25f;

}  // namespace

void PanelMenuHomeNewsObject::Bound() {
    Object().GetOrAdd<UICollider>()->OnSwipe.Add(this,
                                                 [](int way) { PanelMenuHomeEvents::OnFeedNextEvent(-way, false); });
}

int PanelMenuHomeNewsObject::GetFeedId() const { return _feed && _feed->newFeed ? _feed->newFeed->feedId : -99999; }

void PanelMenuHomeNewsObject::EnableNews(const Ptr<UIFeed>& feed) {
    _feed = feed;
    texture->SetPicture(Ptr<const engine::Texture>(feed->newFeed ? feed->newFeed->GetBannerImage() : nullptr));
    textureRobot->Clear();
    SetActive(textureRobot, true);
    auto event = EventManager::Instance->GetEventWRTLeagueID(feed->leagueID);
    if (event && !feed->newFeed) ShowEvent(*event);
    else if (!feed->newFeed && feed->sprite.empty())
        textureRobot->SetPicture("03_UI_Assets/TexturesUI/" + feed->picture);
    // Shows a common picture if the one from the service hasn't arrived yet.
    const bool isHere = feed->sprite.empty() || Theme::FindSprite(feed->sprite);
    const char* common = feed->tag == "ingameOffer" ? "BundleStarter" : "BundleCommon";
    spriteProduct->SetSprite(isHere ? feed->sprite : common);
    SetActive(spriteProduct, !feed->sprite.empty());
    labelTitle->SetText(UILabel::Plain(feed->text));
    labelSubtitle->SetText(UILabel::Plain(feed->subtext));
    const float info = feed->text.empty() && feed->subtext.empty() ? 0 : 1;
    widgetInfo->SetAlpha(info), widgetShade->SetAlpha(info);
    Object().SetActive(true);
    SetActive(widgetTimer, feed->HasTime());
    if (feed->HasTime()) RestartRoutine("DelayedUpdateNews", DelayedUpdateNews());
}

// Shows the event's robot in front of the event's arena, or of the stands.
void PanelMenuHomeNewsObject::ShowEvent(const EventData& event) {
    PanelMenuEventsObject::ShowPicture(event, *texture, *textureRobot);
    bool hasArena = event.mode == eGameMode::PVE_EVENT && event.m_episodeData;
    texture->SetPicture(hasArena ? StoryTitles::Picture(*event.m_episodeData) : "03_UI_Assets/TexturesUI/Menu/Stands");
}

void PanelMenuHomeNewsObject::ToggleNews(bool toggle, bool instant) {
    float wait = toggle && !instant ? TIME_FADE : 0;
    TweenAlpha::Begin(&Object(), instant ? 0 : TIME_FADE, toggle ? 1 : 0)
        ->With(Ease::Linear, wait)
        ->Then(this, [this, toggle] { Object().SetActive(toggle); });
}

Routine PanelMenuHomeNewsObject::DelayedUpdateNews() {
    while (_feed->HasTime()) {
        labelTimer->SetText(QVAsyncTimer::FormattedTime(_feed->SecondsLeft()));
        co_await NextSecond();
    }
    SetActive(widgetTimer, false);
}

void PanelMenuHomeNewsObject::OnButton_Select() {
    if (_feed) PanelMenuHomeEvents::OnFeedSelectEvent(_feed);
}

void PanelMenuHomeNewsFeed::LoadFeed(const std::vector<Ptr<UIFeed>>& feeds) {
    news = feeds;
    Object().SetActive(!news.empty());
    for (std::size_t i = 0; i < spriteMarker.size(); ++i)
        SetActive(spriteMarker[i], news.size() > 1 && i < news.size());
    gridMarkers->Reposition();
    if (!news.empty()) SetNews(newsIndex < int(news.size()) ? newsIndex : 0, true);
}

void PanelMenuHomeNewsFeed::SetNews(int index, bool instant) {
    newsObjects[front]->ToggleNews(false, instant);
    front = (front + 1) % newsObjects.size();
    newsIndex = index;
    const int count = int(spriteMarker.size());
    for (int i = 0; i < count; ++i) {
        // If there are more banners than dots, the last dot stands for the rest.
        bool on = i == std::min(index, count - 1);
        TweenAlpha::Begin(&spriteMarker[std::size_t(i)]->Object(), instant ? 0 : TIME_FADE, on ? 1 : 0.5f);
        TweenScale::Begin(&spriteMarker[std::size_t(i)]->Object(), instant ? 0 : TIME_FADE, on ? 1 : 0.6f);
    }
    PanelMenuHomeNewsObject& banner = *newsObjects[front];
    banner.EnableNews(news[std::size_t(index)]);
    banner.ToggleNews(true, instant);
    if (banner.GetFeedId() == GameSwitches::Now().m_trackNewsFeedID) ++m_TrackingCount;
}

void PanelMenuHomeNewsFeed::NextNews(int dir) {
    int count = int(news.size());
    if (count > 1) SetNews((newsIndex + dir + count) % count, false);
}
