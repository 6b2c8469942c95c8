#include "fight/fighter/RobotConfig.h"

#include "core/CharacterTypes.h"
#include "robots/CharacterDetails.h"

RobotConfig::RobotConfig(const Ptr<CharacterDetails>& RobInfo)
    : Robot_Name(NameOf(RobInfo->m_eNames)), m_objRobotInfo(RobInfo) {}
