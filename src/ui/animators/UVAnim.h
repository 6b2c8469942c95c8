#pragma once
#include "engine/widgets/UIView.h"

// Lets the picture of the texture on its object run past.
class UVAnim : public engine::UIView {
public:
    VALUE(glm::vec2, animRate, 1, 0);  // of its size a second
    void Update() override;
};
