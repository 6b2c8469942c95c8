#pragma once
#include <string>
#include <vector>

#include "config/news/NewsFeed.h"
#include "engine/base/Event.h"

// Keeps the list of news: tells the service which it has, and merges what the service sends with them.
class NewsFeedManager {
public:
    using NewsFeed = NewsFeedPlugin::NewsFeed;
    using List = std::vector<NewsFeed>;
    using OnNewsFeedUpdateProcessComplete = engine::Callback<const List&>;

    static void Initialize();
    static void GetUpdatedNewsFeedList(OnNewsFeedUpdateProcessComplete callback);  // comes once, whatever the outcome
    static List GetNewsFeedList();  // those that may be shown, by position; empty before the first update of the run
    static void Change(int feedId, void (*change)(NewsFeed&, bool), bool value);
    static void Reset();

private:
    static void Hear(const std::string& told);
};
