#pragma once
#include "engine/widgets/Widgets.h"

// Pictures that follow one another by themselves, or by their dots.
class PanelAboutHandler : public engine::UIView {
public:
    HANDLER(OnButtonClick);  // on a marker: its name is the picture's number
    HANDLER(OnImageButtonClick);
    int Shown() const { return currIndex; }

    void Enabled() override;
    void Disabled() override;

protected:
    WIDGET(UISprite, sprite);
    WIDGET(UIGrid, markerGrid);
    VALUE(std::vector<std::string>, textures);  // sprites: set textures=A;B;C
    VALUE(float, autoImageScrollTime, 2);
    VALUE(float, imageFadeTime, 0.2f);
    VALUE(Color, activeMarker, 1, 0.77f, 0.2f, 1);
    VALUE(Color, inActiveMarker, 1, 1, 1, 0.3f);

private:
    void ChangeSquential();
    void ChangeMarkerStausColor(int activeIndex);
    Routine ChangeSprite();
    int currIndex = 0;
};
