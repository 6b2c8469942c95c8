#pragma once
#include "engine/widgets/Widgets.h"

// Fades the buttons beside an amount when there is no further step down or up.
inline void ShowSteps(UIWidget& less, UIWidget& more, int amount, int least, int most) {
    less.SetAlpha(amount > least ? 1 : 0.25f);
    more.SetAlpha(amount < most ? 1 : 0.25f);
}
