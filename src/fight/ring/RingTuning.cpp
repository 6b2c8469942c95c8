#include "fight/ring/RingTuning.h"

#include "config/GameVariables.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(RingTuning)

const GAMEPLAY_VARIABLES& RingNumbers() { return GameVariables::Instance().GameplayVariables; }

RingTuning& RingTuning::Now() {
    static RingTuning now = [] {
        auto read = Resources::Load<RingTuning>("16_MoveAssets/RingTuning");
        return read ? *read : RingTuning();
    }();
    return now;
}
