#include "progression/MapPosition.h"

#include "core/PerRun.h"
#include "types/GameTypes.h"

MapPosition& MapPosition::Current() {
    static PerRun<MapPosition> position;
    return position;
}

eGameMode MapPosition::Here() { return Current().isAway ? eGameMode::NONE : Mode(); }
