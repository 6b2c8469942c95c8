#pragma once
#include <string>

#include "engine/base/Fields.h"

namespace engine {
class Texture;
}

namespace NewsFeedPlugin {

// One banner of the home screen, as the news service sends it and as it is kept.
class NewsFeed {
public:
    int feedId = 0, position = 0;
    std::string feedVersion, feedName, urlThumbnail, urlBanner, urlPreview;
    std::string callOfAction;  // what it does when it is pressed, as JSON
    std::string language;
    bool isExternalURL = false, isNew = false;
    bool isConditional = false;  // shown only when the game decides so
    bool canShow = true;
    FIELDS(feedId, position, feedVersion, feedName, urlThumbnail, urlBanner, urlPreview, callOfAction, language,
           isExternalURL, isNew, isConditional, canShow)

    void DownloadImages() const;
    Ptr<engine::Texture> GetBannerImage() const;  // none before it is there
    Ptr<engine::Texture> GetThumbnailImage() const;
    bool IsBannerImageDownloaded() const;

    void SetCanShowFlag(bool value);  // also in the kept list
};

}  // namespace NewsFeedPlugin
