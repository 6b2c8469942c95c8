#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/news/NewsFeed.h"
#include "config/news/UIFeedNavigation.h"
#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"

// Where the home screen shows a piece of news: as a featured robot, as a banner, or on the button for other games.
ENUM(UIFeedCategory, NONE, FEATURE, OFFER, MORE_GAMES)

// One piece of news on the home screen.
class UIFeed {
public:
    UIFeedCategory category = UIFeedCategory::NONE;
    UIFeedNavigation navigate = UIFeedNavigation::NONE;
    std::string text, subtext;
    std::string picture;    // path of a picture, below "03_UI_Assets/TexturesUI/"
    std::string sprite;     // shown in place of `picture`
    std::string eventname;  // name and rarity of a featured robot, such as "Hopsy|STAR_2"
    std::string leagueID;
    std::string packname;
    std::string url;  // the page that a press opens in the browser
    // Name that the developers gave this piece of news. News with the tag "account" asks the player to link an account.
    std::string tag;
    bool showtimer = false, onetime = false;
    bool showUpcoming = false;  // also shown before its event begins
    bool changeState = false;   // shows `csText` and `csSubText` from the event's beginning on
    std::string csText, csSubText;
    bool alwayspresents = false;              // for news that comes with the game: also shown beside the service's news
    int position = 0;                         // news with the highest position comes first
    float stayDuration = 0;                   // seconds until the next featured robot is shown
    std::int64_t startTime = 0, endTime = 0;  // seconds since 1970; they only count if both are set
    int xp_min = -1, xp_max = -1;             // range of player levels; -1 for both means any level
    FIELDS_SOME(category, navigate, text, subtext, picture, eventname, leagueID, packname, url, tag, showtimer, onetime,
                showUpcoming, changeState, csText, csSubText, alwayspresents, position, stayDuration, startTime,
                endTime, xp_min, xp_max)

    std::optional<NewsFeedPlugin::NewsFeed> newFeed;  // set if the news comes from the service
    bool isFetched = false;                           // the download of the pictures has begun
    bool hasChanged = false;                          // the news has a new end, so the banner must be drawn again

    void SetEnd(std::int64_t time);
    bool InitFromLeague();  // takes over the event's times; returns false if there is nothing to announce
    std::int64_t SecondsLeft() const;
    // Whether the news is over or hasn't begun yet.
    bool IsExpired() const;
    bool ForLevel(int level) const { return (xp_min == -1 && xp_max == -1) || (xp_min <= level && level <= xp_max); }
    bool HasTime() const { return showtimer && SecondsLeft() > 0; }
};

// The news that comes with the game.
struct UIFeedList {
    std::vector<UIFeed> feeds;
    FIELDS(feeds)
};
