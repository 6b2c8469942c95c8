#pragma once
#include <vector>

#include "config/news/NewsFeedManager.h"
#include "engine/scene/Component.h"
#include "screens/home/UIFeed.h"

// Collects the news for the home screen: from the service, from events and offers, and the news that comes with the
// game.
class UIFeedController : public Component {
public:
    void Init();
    void Enable();
    void Disable() { StopAllRoutines(); }
    void ResetScroll();
    void OnFeedClick(const Ptr<UIFeed>& feed);
    // Rewards a linked account; returns false if it was rewarded before, or there is no reward.
    static bool RewardAccount();

private:
    using Feeds = std::vector<Ptr<UIFeed>>;
    void AddEvents();
    void AddOffers();
    void OnNewsFeedDownload(const NewsFeedManager::List& list);
    Feeds Select(UIFeedCategory category) const;
    static bool IsShown(UIFeed& feed);
    // Chooses the news to show, and tells the home screen if they have changed, or always if `anew`.
    void FilterOut(bool anew = false);
    void ShowFeature();
    void CheckAndRemoveOneTime(const Ptr<UIFeed>& feed);
    void OnAccountLinked(bool isLinked);
    void OnFollowOpened(bool opened);
    static void Reward(bool forFollowing);
    Routine DelayedCheckFollow();
    Routine TimeUpdate();

    Feeds feeds, inAppFeeds;         // news from the service, and from the game's own files
    Feeds eventFeeds, productFeeds;  // news about events, and about products on offer
    Feeds offerfeeds, featurefeeds;  // shown now, from all four lists above
    float elapseSec = 0, featureElapseSec = 0;
    bool toldOfCases = false;
    std::size_t featureIndex = 0;
};
