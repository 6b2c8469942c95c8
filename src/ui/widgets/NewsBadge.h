#pragma once
#include "engine/widgets/Widgets.h"

// The red sign at the corner of whatever leads somewhere: how much there can be taken right now, or a dot for what is
// merely new. So a number is always a call.
class NewsBadge : public engine::UIView {
public:
    static constexpr int Dot = -1;
    static int Of(int toTake, int fresh) { return toTake > 0 ? toTake : fresh > 0 ? Dot : 0; }
    void Show(int count);  // 0: nothing
    int Count() const { return _count; }

private:
    WIDGET(SceneObject, objDot);
    WIDGET(UISprite, spriteBadge);
    WIDGET(UILabel, labelBadge);
    int _count = 0;
};
