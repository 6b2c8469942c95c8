#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonForward.h"
#include "engine/base/Ptr.h"

namespace QVPlugins {

// A news item that came with the game variables.
class NewsFeed {
public:
    int id = -1, position = -1;
    float version = -1;
    std::string name, urlThumbnail, urlBanner, urlPreview, callOfAction, language = "en";
    bool isExternalUrl = false, canShow = true;

    explicit NewsFeed(const engine::Json& item);

    void DownloadImages() const;
    void DeleteImages() const;
    static void DeleteSavedImages();

    void SetCanShowFlag(bool value);
    void Reset_CanShowFlag() { SetCanShowFlag(true); }

    // `FromReply` sorts the news by position, and returns none if two have the same one.
    static std::vector<NewsFeed> FromReply(const engine::Json& reply);
    static void UpdateLocalNewsFeedData(const engine::Json& reply, std::vector<NewsFeed>& feeds);
};

}  // namespace QVPlugins
