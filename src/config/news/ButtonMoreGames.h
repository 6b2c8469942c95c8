#pragma once
#include <vector>

#include "config/news/NewsFeed.h"
#include "engine/scene/Component.h"

namespace engine {
class UITexture;
}

// The button that shows the makers' other games in turn, each for five seconds.
class ButtonMoreGames : public Component {
public:
    static std::vector<NewsFeedPlugin::NewsFeed> feeds;
    Ref<engine::UITexture> buttonTex;
    int index = 0;  // the one that is shown

    void Enabled() override { UpdateTextures(); }
    void UpdateTextures();  // from the next one on
    void OnButton_MoreGames();

private:
    Routine Cycle();
};
