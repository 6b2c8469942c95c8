#pragma once
#include <glm/vec2.hpp>
#include <string>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"

// A big screen: it shows the fight as it was drawn last, and words over it for a while.
class ArenaScreen : public engine::Drawable {
public:
    explicit ArenaScreen(glm::vec2 size);

    void ShowText(const std::string& text, float seconds);
    void AddTo(engine::DrawList& list) override;

private:
    Ptr<engine::Mesh> face_, frame_;
    Ptr<engine::Material> live_, words_, edge_;
    double wordsEnd_ = 0;
};
