#pragma once
#include "engine/widgets/Widgets.h"

// A counter in a corner of the map. What the player wins flies into it.
class FlyingCounter : public engine::UIView {
protected:
    WIDGET(UIWidget, widgetTween);
    WIDGET(UILabel, labelTween);
    WIDGET(UISprite, spriteTween);

    struct Flight {  // in seconds
        float rise, appear, read, fly;
    };
    // Flies from one place in the scene to another. First it rises, so that the player can read it.
    Routine Fly(glm::vec3 from, glm::vec3 to, Flight times);
};
