#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

// What the player sees while a scene loads: a picture, a word, and something worth knowing.
class PanelLoading : public PanelBase {
public:
    void SetThemeTexture(const std::string& name);  // of the season's look; none: the makers' choice, or the layout's

protected:
    WIDGET(UILabel, labelLoading);
    WIDGET(UILabel, labelTip);
    WIDGET(UITexture, textureGame);  // before a fight
    WIDGET(UITexture, textureMenu);

    void PrepareEnablePanel(bool instant) override;

private:
    void FetchRemotePicture();
    void SetRemotePicture();
    void SetTips();
    std::string textureMenuLoaded, textureMenuURL;
};
