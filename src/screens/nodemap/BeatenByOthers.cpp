#include "screens/nodemap/BeatenByOthers.h"

#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"

bool IsBeatenByOthers() {
    const MapPosition& here = MapPosition::Current();
    int node = PlayedMap::NodeIndex();
    if (here.m_gameMode == eGameMode::ALLIANCE_WAR) return AllianceWarManager::Instance->MapData.IsTaken(node);
    if (here.m_gameMode == eGameMode::ALLIANCE_EVENT) {
        const auto* record = AllianceEventProgressionData::Of(here.m_AllianceEvent);
        const BattleGroupNodeData* place = record ? record->GetNodeData(node) : nullptr;
        return place && place->IsCaptured();
    }
    bool isOfGroup = here.m_gameMode == eGameMode::PVE_EVENT && here.m_PvEEvent && here.m_PvEEvent->coopTargets;
    auto* target = isOfGroup ? here.m_PvEEvent->coopTargets->GetTargetByFightIndex(node) : nullptr;
    return target && target->IsAchieved();
}
