#pragma once
#include "engine/widgets/Widgets.h"

// A number counts what the player can collect now. A dot means that there is something new.
class NewsBadge : public engine::UIView {
public:
    static constexpr int Dot = -1;
    static int Of(int toTake, int fresh) { return toTake > 0 ? toTake : fresh > 0 ? Dot : 0; }
    void Show(int count);  // 0 hides the badge
    int Count() const { return _count; }

private:
    WIDGET(SceneObject, objDot);
    WIDGET(UISprite, spriteBadge);
    WIDGET(UILabel, labelBadge);
    int _count = 0;
};
