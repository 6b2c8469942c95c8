#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/news/NewsFeed.h"
#include "config/news/UIFeedNavigation.h"
#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"

// Where an entry is shown: as the robot of the home screen, or as one of its banners.
ENUM(UIFeedCategory, NONE, FEATURE, OFFER, MORE_GAMES)

// What the home screen tells of: a piece of news from the service, or one that comes with the game.
class UIFeed {
public:
    UIFeedCategory category = UIFeedCategory::NONE;
    UIFeedNavigation navigate = UIFeedNavigation::NONE;
    std::string text, subtext;
    std::string picture;    // a robot of an entry that comes with the game, below "03_UI_Assets/TexturesUI/"
    std::string sprite;     // in its place, for a product
    std::string eventname;  // a featured robot: "Hopsy|STAR_2"
    std::string leagueID;   // of the live event that it tells of
    std::string packname;   // a product of the store
    std::string url;        // opened in the browser
    std::string tag;        // what the makers call it; "account": until the player has signed in with one
    bool showtimer = false, onetime = false;
    bool showUpcoming = false;  // also while its event is still to come
    bool changeState = false;   // and once that runs, with these texts
    std::string csText, csSubText;
    bool alwayspresents = false;              // of the game's own: also shown beside the service's
    int position = 0;                         // the highest comes first
    float stayDuration = 0;                   // seconds until the next featured robot
    std::int64_t startTime = 0, endTime = 0;  // seconds since 1970; 0: always
    int xp_min = -1, xp_max = -1;             // the player's level, both -1 for any
    FIELDS_SOME(category, navigate, text, subtext, picture, eventname, leagueID, packname, url, tag, showtimer, onetime,
                showUpcoming, changeState, csText, csSubText, alwayspresents, position, stayDuration, startTime,
                endTime, xp_min, xp_max)

    std::optional<NewsFeedPlugin::NewsFeed> newFeed;  // of the service's
    bool isFetched = false;                           // its pictures were asked for here
    bool hasChanged = false;                          // what it tells of has begun: its banner is shown anew

    void SetEnd(std::int64_t time);
    bool InitFromLeague();  // takes the event's times; false when there is nothing to tell of it
    std::int64_t SecondsLeft() const;
    bool IsExpired() const;  // or has not begun: it comes at its hour, also while he is at home
    bool ForLevel(int level) const { return (xp_min == -1 && xp_max == -1) || (xp_min <= level && level <= xp_max); }
    bool HasTime() const { return showtimer && SecondsLeft() > 0; }
};

// Those that come with the game.
struct UIFeedList {
    std::vector<UIFeed> feeds;
    FIELDS(feeds)
};
