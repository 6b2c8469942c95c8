#include "fight/fighter/RobotConfig.h"

#include "characters/CharacterDetails.h"
#include "characters/CharacterTypes.h"

RobotConfig::RobotConfig(const Ptr<CharacterDetails>& RobInfo)
    : Robot_Name(NameOf(RobInfo->m_eNames)), m_objRobotInfo(RobInfo) {}
