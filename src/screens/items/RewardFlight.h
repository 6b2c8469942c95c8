#pragma once
#include <vector>

#include "engine/widgets/UIView.h"
#include "engine/widgets/Widgets.h"
#include "ui/ParticleSpawnner.h"

class PanelMenuItemObject;

// Things on their way to where the player finds them again: money and experience fly into the bar, the rest to their
// tabs, and what has no place on this page fades. It goes on beside whatever he does meanwhile.
class RewardFlight : public engine::UIView {
public:
    using Tiles = std::vector<Ref<PanelMenuItemObject>>;
    // Takes the tiles. The last flight of a reward also lets the bar count on, when all have arrived.
    static void Begin(const Tiles& tiles, bool isLast);
    static bool IsUnderWay();

private:
    WIDGET(UIWidget, spriteCover);      // of the window that has just closed
    WIDGET(UIWidget, areaSecondClick);  // that of a double click is not for what lies behind
    WIDGET(ParticleSpawnner, vfxClaim);

    Routine CloseWindow();
    Routine Fly(Tiles tiles);
    Routine FlyOne(Ref<PanelMenuItemObject> tile);

    bool holdsBar_ = false;  // nobody else has told it to stand still since
};
