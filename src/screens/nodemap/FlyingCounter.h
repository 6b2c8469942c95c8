#pragma once
#include "engine/widgets/Widgets.h"

// A corner of the map that counts what the player wins there, and to which it flies.
class FlyingCounter : public engine::UIView {
protected:
    WIDGET(UIWidget, widgetTween);
    WIDGET(UILabel, labelTween);
    WIDGET(UISprite, spriteTween);

    Routine Fly(glm::vec3 from, glm::vec3 to);  // it rises first, so that it can be read; places in the world
};
