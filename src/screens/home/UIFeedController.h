#pragma once
#include <vector>

#include "config/news/NewsFeedManager.h"
#include "engine/scene/Component.h"
#include "screens/home/UIFeed.h"

// Keeps what the home screen tells of: the service's news, beside or instead of them those that come with the game. It
// shows what suits the player's level and the time, and goes from one to the next.
class UIFeedController : public Component {
public:
    void Init();  // asks the service
    void Enable();
    void Disable() { StopAllRoutines(); }
    void ResetScroll();  // the player has turned the page: the next turn comes later
    void OnFeedClick(const Ptr<UIFeed>& feed);
    static bool RewardAccount();  // false when there is nothing more to give for one

private:
    using Feeds = std::vector<Ptr<UIFeed>>;
    void AddEvents();
    void AddOffers();
    void OnNewsFeedDownload(const NewsFeedManager::List& list);
    Feeds Select(UIFeedCategory category) const;
    static bool IsShown(UIFeed& feed);
    void FilterOut(bool anew = false);  // tells what has changed, or all of it
    void ShowFeature();
    void CheckAndRemoveOneTime(const Ptr<UIFeed>& feed);
    void OnAccountLinked(bool isLinked);
    void OnFollowOpened(bool opened);
    static void Reward(bool forFollowing);
    Routine DelayedCheckFollow();
    Routine TimeUpdate();

    Feeds feeds, inAppFeeds;         // the service's, and those that come with the game
    Feeds eventFeeds, productFeeds;  // a live event's own, and those of what is on offer
    Feeds offerfeeds, featurefeeds;  // of both, what is shown now
    float elapseSec = 0, featureElapseSec = 0;
    bool toldOfCases = false;  // that they have begun
    std::size_t featureIndex = 0;
};
