#include "fight/fighter/RobotConfig.h"

#include "robots/CharacterDetails.h"
#include "types/CharacterTypes.h"

RobotConfig::RobotConfig(const Ptr<CharacterDetails>& RobInfo)
    : Robot_Name(NameOf(RobInfo->m_eNames)), m_objRobotInfo(RobInfo) {}
