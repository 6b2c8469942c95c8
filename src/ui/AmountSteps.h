#pragma once
#include "engine/widgets/Widgets.h"

// The buttons beside an amount, for one less and one more: pale where there is no further step. What is used
// begins with one, so that no button has to point at them first.
inline void ShowSteps(UIWidget& less, UIWidget& more, int amount, int least, int most) {
    less.SetAlpha(amount > least ? 1 : 0.25f);
    more.SetAlpha(amount < most ? 1 : 0.25f);
}
