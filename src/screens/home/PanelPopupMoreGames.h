#pragma once
#include <vector>

#include "screens/home/UIFeed.h"
#include "ui/PopUpBase.h"

// A button that shows the developers' other games in turn, each for five seconds.
class ButtonMoreGames : public engine::UIView {
public:
    static std::vector<Ptr<UIFeed>> feeds;

    void UpdateTextures() { Object().SetActive(!feeds.empty()); }
    void Enabled() override { RestartRoutine("Cycle", Cycle()); }
    HANDLER(OnButton_MoreGames);

private:
    WIDGET(UITexture, buttonTex);

    Routine Cycle();
    int index = 0;
};

// The developers' other games, a page for each.
class PanelPopupMoreGames : public PopUpBase {
public:
    static void Open(int page);  // does nothing if there are no other games
    HANDLER(OnButton_Prev);
    HANDLER(OnButton_Next);
    HANDLER(OnButton_GameClick);

private:
    void Bound() override;
    WIDGET(UILabel, labelTitle);
    WIDGET(UITexture, textureGame);
    WIDGET(UIGrid, gridContentMarkers);
    WIDGETS(UISprite, spriteMarkers);
    WIDGET(SceneObject, widgetContentPrev);
    WIDGET(SceneObject, widgetContentNext);

    void ShowPage(int page);
    std::vector<Ptr<UIFeed>> m_feeds;
    int index = 0;
};
