#include "progression/MapPosition.h"

#include "engine/scene/Loop.h"

MapPosition& MapPosition::Current() {
    static MapPosition position;
    [[maybe_unused]] static const bool once = (engine::OnReset([] { position = {}; }), true);
    return position;
}
