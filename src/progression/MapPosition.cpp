#include "progression/MapPosition.h"

#include "app/GameTypes.h"
#include "core/PerRun.h"

MapPosition& MapPosition::Current() {
    static PerRun<MapPosition> position;
    return position;
}

eGameMode MapPosition::Here() { return Current().isAway ? eGameMode::NONE : Mode(); }
