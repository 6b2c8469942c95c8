#pragma once
#include "engine/widgets/Widgets.h"

// A counter in a corner of the map. What the player wins flies into it.
class FlyingCounter : public engine::UIView {
protected:
    WIDGET(UIWidget, widgetTween);
    WIDGET(UILabel, labelTween);
    WIDGET(UISprite, spriteTween);

    struct Flight {  // seconds for each part of a flight
        float rise, appear, read, fly;
    };
    // Lets what the player has won fly from one place in the scene to another. First it rises, so that the player can
    // read it.
    Routine Fly(glm::vec3 from, glm::vec3 to, Flight times);
};
