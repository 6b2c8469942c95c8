#pragma once
#include "core/RandomSelector.h"
#include "engine/base/OrderedMap.h"
#include "ui/panels/PanelSplash.h"

// What the player sees while a scene loads: a picture, a word, and something worth knowing.
class PanelLoading : public PanelBase {
public:
    void SetThemeTexture(const std::string& name);  // of the season's look; none: the makers' choice, or the layout's

protected:
    WIDGET(UILabel, labelLoading);
    WIDGET(UILabel, labelTip);
    WIDGET(UITexture, textureGame);  // before a fight
    WIDGET(UITexture, textureMenu);
    WIDGET(PanelSplash, panelSplash);  // while the game starts

    void InitializePanel() override { panelSplash->Initialize(false); }
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    void FetchRemotePicture();
    void SetRemotePicture();
    void SetTips();
    std::string textureMenuLoaded, textureMenuURL;
    OrderedMap<std::string, RandomSelector> tips;  // by what the next scene is about
};
