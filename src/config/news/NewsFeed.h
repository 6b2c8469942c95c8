#pragma once
#include <string>

#include "engine/base/Fields.h"

namespace engine {
class Texture;
}

namespace NewsFeedPlugin {

class NewsFeed {
public:
    int feedId = 0, position = 0;
    std::string feedVersion, feedName, urlThumbnail, urlBanner, urlPreview;
    std::string callOfAction;  // what happens when the news item is pressed, as JSON
    std::string language;
    bool isExternalURL = false, isNew = false;
    bool isConditional = false;
    bool canShow = true;
    FIELDS(feedId, position, feedVersion, feedName, urlThumbnail, urlBanner, urlPreview, callOfAction, language,
           isExternalURL, isNew, isConditional, canShow)

    void DownloadImages() const;
    Ptr<engine::Texture> GetBannerImage() const;  // null until it has been downloaded
    Ptr<engine::Texture> GetThumbnailImage() const;
    bool IsBannerImageDownloaded() const;

    void SetCanShowFlag(bool value);  // also changes the saved list
};

}  // namespace NewsFeedPlugin
