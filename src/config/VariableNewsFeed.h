#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Json;
class Texture;
}  // namespace engine

namespace QVPlugins {

// A piece of news that came with the remote variables. For the player it keeps whether it may be shown.
// Which of them are new is not kept: no page shows these items.
class NewsFeed {
public:
    int id = -1, position = -1;
    float version = -1;
    std::string name, urlThumbnail, urlBanner, urlPreview, callOfAction, language = "en";
    bool isExternalUrl = false, canShow = true;

    explicit NewsFeed(const engine::Json& item);

    void DownloadImages() const;
    void DeleteImages() const;
    static void DeleteSavedImages();  // of the last list

    void SetCanShowFlag(bool value);
    void Reset_CanShowFlag() { SetCanShowFlag(true); }

    // By position; none when two stand in one place. What changed since the last list forgets its marks and pictures.
    static std::vector<NewsFeed> FromReply(const engine::Json& reply);
    static void UpdateLocalNewsFeedData(const engine::Json& reply, std::vector<NewsFeed>& feeds);
};

}  // namespace QVPlugins
