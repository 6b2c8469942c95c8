#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"

// Buttons that lead on equally well: one of them is golden, so that Return presses it, and the arrows say which.
class GoldenChoice {
public:
    void Add(engine::UISprite& button, engine::UILabel& text);
    void ReadKeys();  // once a frame

private:
    struct Choice {
        Ref<engine::UISprite> button;
        Ref<engine::UILabel> text;
    };
    void Paint();

    std::vector<Choice> choices_;
    int golden_ = 0;
};
