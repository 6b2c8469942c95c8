#pragma once
#include "engine/base/Ptr.h"

class AIBalanceManager;
struct CommonFightDataSO;
class RobotSpeedInfo;
class ZELTMoveDataCollection;

// The content that every fight reads. All pointers are null until `Load`, when the fight's scene starts.
struct FightTables {
    static FightTables& Current();

    Ptr<CommonFightDataSO> m_CommonFightDataSO;        // turns buttons and hits into states
    Ptr<ZELTMoveDataCollection> m_MoveDataCollection;  // the moves of all robots
    Ptr<RobotSpeedInfo> m_RobotSpeedData;
    Ptr<const AIBalanceManager> m_AIBalancemanager;

    void Load();
};
