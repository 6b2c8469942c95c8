#pragma once
#include "core/RandomSelector.h"
#include "engine/base/OrderedMap.h"
#include "ui/panels/PanelSplash.h"

class PanelLoading : public PanelBase {
public:
    // Shows this picture of the current theme. If `name` is empty, fetches the picture that the developers have chosen.
    void SetThemeTexture(const std::string& name);

protected:
    WIDGET(UILabel, labelLoading);
    WIDGET(UILabel, labelTip);
    WIDGET(UITexture, textureGame);
    WIDGET(UITexture, textureMenu);
    WIDGET(PanelSplash, panelSplash);

    void InitializePanel() override { panelSplash->Initialize(false); }
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    void FetchRemotePicture();
    void SetRemotePicture();
    void SetTips();
    std::string textureMenuLoaded, textureMenuURL;
    OrderedMap<std::string, RandomSelector> tips;
};
