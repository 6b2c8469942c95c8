#pragma once
#include "engine/widgets/Widgets.h"

// What the keys do in a fight, and the punches that they lead to.
class FightKeys : public engine::UIView {
protected:
    WIDGETS(UILabel, labelsLight);  // by direction: none, forward, back, up, down
    WIDGETS(UILabel, labelsHeavy);
    void Bound() override;
};
