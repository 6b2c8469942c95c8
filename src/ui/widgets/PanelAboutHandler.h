#pragma once
#include <string>

#include "engine/widgets/Widgets.h"

// Pictures that follow one another by themselves, or when the player presses them or their dots.
class PanelAboutHandler : public engine::UIView {
public:
    HANDLER(OnImageButtonClick);
    void Enabled() override;

protected:
    WIDGET(UITexture, sprite);
    WIDGET(UIGrid, markerGrid);
    VALUE(std::string, textures, "");  // below TexturesUI, with commas between them
    VALUE(float, autoImageScrollTime, 2);
    VALUE(float, imageFadeTime, 0.2f);

private:
    void Mark();
    Routine ChangeSprite(bool atOnce);
    std::size_t currIndex = 0;
};
