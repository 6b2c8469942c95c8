#include "progression/MapPosition.h"

#include "app/GameTypes.h"
#include "engine/scene/Loop.h"

MapPosition& MapPosition::Current() {
    static MapPosition position;
    [[maybe_unused]] static const bool once = (engine::OnReset([] { position = {}; }), true);
    return position;
}

eGameMode MapPosition::Here() { return Current().isAway ? eGameMode::NONE : Mode(); }
