#include "characters/GameParts.h"
#include "config/GameVariables.h"

int CoolDownCost::GetCoolDownTime() const {
    float factor = GameParts::SeasonPassOwned() ? GameVariables::Instance().m_PvPConfig.SeasonPassCoolDownFactor : 1;
    return int(float(CooldownTime) * factor);
}
