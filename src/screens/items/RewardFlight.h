#pragma once
#include <vector>

#include "engine/widgets/UIView.h"
#include "engine/widgets/Widgets.h"
#include "ui/ParticleSpawnner.h"

class PanelMenuItemObject;

// Lets items that the player has just been given fly to the place where they can be found later: money, experience and
// season passes to the bar at the top, other items to one of the main tabs.
class RewardFlight : public engine::UIView {
public:
    using Tiles = std::vector<Ref<PanelMenuItemObject>>;
    static void Begin(const Tiles& tiles, bool isLast);
    static bool IsUnderWay();

private:
    WIDGET(UIWidget, spriteCover);
    // Catches the second press of a double click, so that the page behind doesn't get it.
    WIDGET(UIWidget, areaSecondClick);
    WIDGET(ParticleSpawnner, vfxClaim);

    Routine CloseWindow();
    Routine Fly(Tiles tiles);
    Routine FlyOne(Ref<PanelMenuItemObject> tile);

    bool holdsBar_ = false;
};
