#pragma once
#include "engine/base/Ptr.h"

class AIBalanceManager;
struct CommonFightDataSO;
class RobotSpeedInfo;
class ZELTMoveDataCollection;

// The content that every fight reads. Loaded when its scene starts; empty before.
struct FightTables {
    Ptr<CommonFightDataSO> m_CommonFightDataSO;        // which button leads from which state to which
    Ptr<ZELTMoveDataCollection> m_MoveDataCollection;  // the moves of all robots
    Ptr<RobotSpeedInfo> m_RobotSpeedData;
    Ptr<const AIBalanceManager> m_AIBalancemanager;

    void Load();
};
