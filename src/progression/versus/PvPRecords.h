#pragma once
#include "engine/base/Ptr.h"

class PvPProgressionData;
class PvPRivalProgressionData;

struct PvPRecords {
    static inline PvPRecords* Instance = nullptr;

    Ptr<PvPProgressionData> m_PvPProgressionData;
    Ptr<PvPRivalProgressionData> m_pvpRivalMode;
};
