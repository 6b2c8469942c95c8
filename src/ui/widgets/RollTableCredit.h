#pragma once
#include "engine/scene/Component.h"
#include "engine/widgets/UIScrollView.h"

// A list that rolls up by itself, like the names after a film, and begins again from below. A finger on it stops it; a
// second after it has let go, the list rolls on.
class RollTableCredit : public Component {
public:
    void Roll(UIScrollView& list);

private:
    Routine Rolls();
    Routine LetGo();
    Ref<UIScrollView> _list;
};
