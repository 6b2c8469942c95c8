#pragma once
#include "engine/base/Ptr.h"

class AIBalanceManager;
struct CommonFightDataSO;
class RobotSpeedInfo;
class ZELTMoveDataCollection;

// The content that every fight reads. All pointers are null until `Load`.
struct FightTables {
    static FightTables& Current();

    Ptr<CommonFightDataSO> m_CommonFightDataSO;
    Ptr<ZELTMoveDataCollection> m_MoveDataCollection;
    Ptr<RobotSpeedInfo> m_RobotSpeedData;
    Ptr<const AIBalanceManager> m_AIBalancemanager;

    void Load();
};
