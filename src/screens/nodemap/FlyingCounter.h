#pragma once
#include "engine/widgets/Widgets.h"

// A corner of the map that counts what the player wins there, and to which it flies.
class FlyingCounter : public engine::UIView {
protected:
    WIDGET(UIWidget, widgetTween);
    WIDGET(UILabel, labelTween);
    WIDGET(UISprite, spriteTween);

    struct Flight {  // in seconds
        float rise, appear, read, fly;
    };
    // Between places in the world. It rises first, so that it can be read.
    Routine Fly(glm::vec3 from, glm::vec3 to, Flight times);
};
