#include "config/news/ButtonMoreGames.h"

#include "engine/render/Texture.h"
#include "engine/widgets/UITexture.h"
#include "plugins/manager/QVPluginsManager.h"
#include "ui/PopupManager.h"

std::vector<NewsFeedPlugin::NewsFeed> ButtonMoreGames::feeds;

void ButtonMoreGames::UpdateTextures() { RestartRoutine("Cycle", Cycle()); }

Routine ButtonMoreGames::Cycle() {
    while (!feeds.empty() && buttonTex) {
        index = (index + 1) % int(feeds.size());
        buttonTex->SetPicture(feeds[std::size_t(index)].GetThumbnailImage());
        co_await RealSeconds(5);
    }
}

void ButtonMoreGames::OnButton_MoreGames() {
    if (feeds.empty()) return;
    PopupManager::Ask("PanelPopupMoreGames", {}, {.title = feeds[std::size_t(index) % feeds.size()].feedName});
    QVPluginsManager::SendAnalyticsEvent("More_Games", {});
}
