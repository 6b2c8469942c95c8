#include "config/news/NewsFeedManager.h"

#include <algorithm>
#include <optional>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/scene/Loop.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/QVImageUtil.h"

namespace {

std::optional<NewsFeedManager::List> finalList;
[[maybe_unused]] const bool feedsReset = (engine::OnReset(&NewsFeedManager::Reset), true);

std::string SavedPath() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/NewsFeedData/LocalNewsFeedData.txt"; }
NewsFeedManager::List SavedList() {
    std::string text = Files::Read(SavedPath()).Or({});
    return text.empty() ? NewsFeedManager::List() : FromJson<NewsFeedManager::List>(text).Or({});
}
void Save() { Files::Keep(SavedPath(), PrintJson(*finalList)); }

struct ServerResponse {
    std::vector<NewsFeedPlugin::NewsFeed> newsFeeds;
    std::vector<int> deletedNewsFeed;
    FIELDS(newsFeeds, deletedNewsFeed)
};

std::string Request() {
    Json known = Json::Object();
    for (auto& feed : SavedList()) known.Set(std::to_string(feed.feedId), feed.feedVersion);
    return Json::Object({{"gameId", ProjectManager::GetInstance().GameId()},
                         {"deviceId", DeviceInfoManager::GetDeviceUniqueIdentifier()},
                         {"language", DeviceInfoManager::GetLanguage()},
                         {"newsFeedsOnDevice", known},
                         {"newsfeedIds", nullptr}})
        .Print();
}

}  // namespace

void NewsFeedManager::Initialize() { GetUpdatedNewsFeedList({}); }
void NewsFeedManager::Reset() { finalList.reset(); }

void NewsFeedManager::GetUpdatedNewsFeedList(OnNewsFeedUpdateProcessComplete callback) {
    const std::string& address = ProjectManager::GetInstance().newsFeedPluginUrl;
    AskWebService(HttpRequest::PostJson(address, Request()), [callback](const std::string& told) {
        Hear(told);
        callback(GetNewsFeedList());
    });
}

void NewsFeedManager::Hear(const std::string& told) {
    if (told.empty()) return;
    ServerResponse response;
    if (auto read = ReadJson(told, response); !read) Log::Debug("News", "{}", read.Error());
    List merged;
    auto add = [&merged](const NewsFeed& feed) {
        if (std::none_of(merged.begin(), merged.end(), [&](const NewsFeed& m) { return m.feedId == feed.feedId; }))
            merged.push_back(feed);
    };
    for (const NewsFeed& feed : response.newsFeeds) add(feed);
    for (const NewsFeed& feed : SavedList())
        if (std::count(response.deletedNewsFeed.begin(), response.deletedNewsFeed.end(), feed.feedId) == 0) add(feed);
    StableSort(merged, [](auto& a, auto& b) { return a.position < b.position; });
    finalList = std::move(merged);
    Save();
    for (const NewsFeed& feed : *finalList)
        if (!feed.isConditional) feed.DownloadImages();
}

NewsFeedManager::List NewsFeedManager::GetNewsFeedList() {
    List list = finalList.value_or(List());
    std::erase_if(list, [](const NewsFeed& feed) { return !feed.canShow; });
    return list;
}

void NewsFeedManager::Change(int feedId, void (*change)(NewsFeed&, bool), bool value) {
    if (!finalList) return;
    for (NewsFeed& feed : *finalList)
        if (feed.feedId == feedId) change(feed, value);
    Save();
}

namespace NewsFeedPlugin {

void NewsFeed::DownloadImages() const { QVImageUtil::DownloadImagesFromUrl({urlBanner, urlPreview, urlThumbnail}, {}); }
Ptr<engine::Texture> NewsFeed::GetBannerImage() const { return QVImageUtil::GetImageFromUrl(urlBanner); }
Ptr<engine::Texture> NewsFeed::GetThumbnailImage() const { return QVImageUtil::GetImageFromUrl(urlThumbnail); }
bool NewsFeed::IsBannerImageDownloaded() const { return QVImageUtil::IsImageDownloaded(urlBanner); }

void NewsFeed::SetCanShowFlag(bool value) {
    canShow = value;
    NewsFeedManager::Change(
        feedId, [](NewsFeed& feed, bool v) { feed.canShow = v; }, value);
}

}  // namespace NewsFeedPlugin
