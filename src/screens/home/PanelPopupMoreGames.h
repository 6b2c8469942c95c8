#pragma once
#include <vector>

#include "screens/home/UIFeed.h"
#include "ui/PopUpBase.h"

// The button that shows the makers' other games in turn, each for five seconds. Without any it hides.
class ButtonMoreGames : public engine::UIView {
public:
    static std::vector<Ptr<UIFeed>> feeds;  // as the service tells them

    void UpdateTextures() { Object().SetActive(!feeds.empty()); }  // whenever there may be others
    void Enabled() override { RestartRoutine("Cycle", Cycle()); }
    HANDLER(OnButton_MoreGames);

private:
    WIDGET(UITexture, buttonTex);

    Routine Cycle();
    int index = 0;  // the one that is shown
};

// Those games, a page for each. A press opens its address.
class PanelPopupMoreGames : public PopUpBase {
public:
    static void Open(int page);  // nothing when there are none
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
