#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

// What the player sees while a scene loads: a picture, a word, and something worth knowing.
class PanelLoading : public PanelBase {
public:
    void SetThemeTexture(const std::string& name);  // of the season's look

protected:
    WIDGET(UILabel, labelLoading);
    WIDGET(UILabel, labelTip);
    WIDGET(UITexture, textureGame, Optional);
    WIDGET(UITexture, textureMenu, Optional);
    VALUE(int, generalTips, 6);  // how many there are: of the game, and of each mode's fights
    VALUE(int, modeTips, 3);

    void PrepareEnablePanel(bool instant) override;

private:
    void SetTips();
    std::string textureMenuLoaded;
};
