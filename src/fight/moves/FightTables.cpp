#include "fight/moves/FightTables.h"

#include "config/KeptFile.h"
#include "engine/resources/RecordAsset.h"
#include "engine/scene/Loop.h"
#include "fight/ai/AIBalanceInfo.h"
#include "fight/fighter/RobotSpeedInfo.h"
#include "fight/moves/CommonFightData.h"
#include "fight/moves/ZELTMoveData.h"

RECORD_ASSET(AIBalanceManager)

static Ptr<ZELTMoveDataCollection> ShippedMoves() {
    static Ptr<ZELTMoveDataCollection> moves;
    static KeptFile kept;
    if (kept.IsOld()) {
        moves = Make<ZELTMoveDataCollection>();
        moves->Load();
    }
    return moves;
}

FightTables& FightTables::Current() {
    static FightTables tables;
    [[maybe_unused]] static const bool resets = (engine::OnReset([] { tables = {}; }), true);
    return tables;
}

void FightTables::Load() {
    m_CommonFightDataSO = CommonFightDataSO::Load();
    m_MoveDataCollection = ShippedMoves();
    m_AIBalancemanager = Resources::Load<AIBalanceManager>("04_AI_Configs/Behaviour_Info/AIBalanceInfo");
    m_RobotSpeedData = RobotSpeedInfo::Load();
}
