#include "config/VariableNewsFeed.h"

#include <algorithm>
#include <map>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/QVImageUtil.h"

namespace QVPlugins {
namespace {

bool Yes(const Json& value) { return ToLower(Trim(value.Text())) == "yes"; }
std::string SavedListPath() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/updated_news_feed_data.txt"; }
std::vector<NewsFeed> SavedList() {
    std::vector<NewsFeed> feeds;
    Json saved = Json::Parse(Files::Read(SavedListPath()).Or({})).Or({});
    for (const Json& item : saved.Items()) feeds.emplace_back(item);
    return feeds;
}

std::string NumberIn(const Json& value) {
    std::string text = value.Text();
    return text.empty() ? "-1" : text;
}

}  // namespace

NewsFeed::NewsFeed(const Json& item)
    : id(ParseInt(NumberIn(item["feedId"]))),
      position(ParseInt(NumberIn(item["position"]))),
      version(ParseFloat(NumberIn(item["feedVersion"]))),
      name(item["feedName"].Text()),
      urlThumbnail(item["urlThumbnail"].Text()),
      urlBanner(item["urlBanner"].Text()),
      urlPreview(item["urlPreview"].Text()),
      callOfAction(item["callOfAction"].Text()),
      isExternalUrl(Yes(item["isExternalURL"])),
      canShow(!QVPlayerPref::HasKey(name + "_canShow")) {
    if (std::string given = item["language"].Text(); !given.empty()) language = given;
}

void NewsFeed::DownloadImages() const { QVImageUtil::DownloadImagesFromUrl({urlBanner, urlThumbnail, urlPreview}, {}); }
void NewsFeed::DeleteImages() const {
    for (const std::string& url : {urlBanner, urlThumbnail, urlPreview}) QVImageUtil::DeleteImage(url);
}
void NewsFeed::DeleteSavedImages() {
    for (const NewsFeed& feed : SavedList()) feed.DeleteImages();
}

void NewsFeed::SetCanShowFlag(bool value) {
    canShow = value;
    if (value) QVPlayerPref::DeleteKey(name + "_canShow");  // the item is hidden if this key exists
    else QVPlayerPref::SetString(name + "_canShow", "no");
}

std::vector<NewsFeed> NewsFeed::FromReply(const Json& reply) {
    std::vector<NewsFeed> feeds;
    for (const Json& item : reply["newsFeeds"].Items()) feeds.emplace_back(item);
    std::sort(feeds.begin(), feeds.end(), [](const NewsFeed& a, const NewsFeed& b) { return a.position < b.position; });
    auto samePlace = [](const NewsFeed& a, const NewsFeed& b) { return a.position == b.position; };
    if (std::adjacent_find(feeds.begin(), feeds.end(), samePlace) == feeds.end()) return feeds;
    Log::Debug("News", "two items at one position: none is taken");
    return {};
}

void NewsFeed::UpdateLocalNewsFeedData(const Json& reply, std::vector<NewsFeed>& feeds) {
    // Keeps the previous list, so that hidden news are shown again if they return with changes.
    if (feeds.empty()) return;
    std::map<int, NewsFeed> saved;
    for (NewsFeed& feed : SavedList()) saved.emplace(feed.id, std::move(feed));
    for (NewsFeed& feed : feeds) {
        auto before = saved.find(feed.id);
        if (before == saved.end() ||
            (before->second.version == feed.version && before->second.language == feed.language))
            continue;
        Log::Debug("News", "{} has changed: version {}, {}", feed.id, feed.version, feed.language);
        before->second.DeleteImages();
        feed.Reset_CanShowFlag();
    }
    Files::Keep(SavedListPath(), reply["newsFeeds"].Print());
}

}  // namespace QVPlugins
