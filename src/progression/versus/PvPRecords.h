#pragma once
#include "engine/base/Ptr.h"

class PvPProgressionData;
class PvPRivalProgressionData;

// The player's progress in versus. `PlayerProgressionData` holds and saves it.
struct PvPRecords {
    static inline PvPRecords* Instance = nullptr;  // of the current player

    Ptr<PvPProgressionData> m_PvPProgressionData;
    Ptr<PvPRivalProgressionData> m_pvpRivalMode;
};
