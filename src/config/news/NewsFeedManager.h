#pragma once
#include <string>
#include <vector>

#include "config/news/NewsFeed.h"
#include "engine/base/Event.h"

class NewsFeedManager {
public:
    using NewsFeed = NewsFeedPlugin::NewsFeed;
    using List = std::vector<NewsFeed>;
    using OnNewsFeedUpdateProcessComplete = engine::Callback<const List&>;

    static void Initialize();
    static void GetUpdatedNewsFeedList(OnNewsFeedUpdateProcessComplete callback);  // always calls `callback` once
    // The visible news, sorted by position. Empty before the service's first answer since the game's start.
    static List GetNewsFeedList();
    static void Change(int feedId, void (*change)(NewsFeed&, bool), bool value);
    static void Reset();

private:
    static void Hear(const std::string& told);
};
