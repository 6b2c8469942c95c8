#include "progression/MapPosition.h"

#include "core/PerRun.h"

MapPosition& MapPosition::Current() {
    static PerRun<MapPosition> position;
    now_ = &position;
    return position;
}
