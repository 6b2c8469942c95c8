#pragma once
#include "engine/scene/Component.h"
#include "engine/widgets/UIScrollView.h"

// Scrolls a list slowly, like the credits of a film, and then starts again from below.
class RollTableCredit : public Component {
public:
    void Roll(UIScrollView& list);

private:
    Routine Rolls();
    Routine LetGo();
    Ref<UIScrollView> _list;
};
