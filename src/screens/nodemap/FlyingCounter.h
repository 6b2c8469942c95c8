#pragma once
#include "engine/widgets/Widgets.h"

// A counter in a corner of the map. What the player wins flies into it.
class FlyingCounter : public engine::UIView {
protected:
    WIDGET(UIWidget, widgetTween);
    WIDGET(UILabel, labelTween);
    WIDGET(UISprite, spriteTween);

    struct Flight {  // how long each part of a flight takes, in seconds
        float rise, appear, read, fly;
    };
    Routine Fly(glm::vec3 from, glm::vec3 to, Flight times);
};
