#pragma once
#include "core/RandomSelector.h"
#include "engine/base/OrderedMap.h"
#include "ui/panels/PanelSplash.h"

// The screen that is visible while a scene loads: a picture, a word, and a tip.
class PanelLoading : public PanelBase {
public:
    // Shows this picture of the current theme. If `name` is empty, the developers' choice or the layout's own picture
    // is shown.
    void SetThemeTexture(const std::string& name);

protected:
    WIDGET(UILabel, labelLoading);
    WIDGET(UILabel, labelTip);
    WIDGET(UITexture, textureGame);  // shown before a fight
    WIDGET(UITexture, textureMenu);
    WIDGET(PanelSplash, panelSplash);  // shown while the game starts

    void InitializePanel() override { panelSplash->Initialize(false); }
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    void FetchRemotePicture();
    void SetRemotePicture();
    void SetTips();
    std::string textureMenuLoaded, textureMenuURL;
    OrderedMap<std::string, RandomSelector> tips;  // the tips for each kind of scene that can come next
};
