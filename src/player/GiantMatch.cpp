#include "player/GiantMatch.h"

#include <cmath>

#include "core/CharacterTypes.h"
#include "robots/CharacterDetails.h"

// Who lasts three times as long fights as well as one who is both healthier and stronger by the root of three.
GiantMatch::GiantMatch(const CharacterDetails& robot, float given, float left) : rating(given), health(left) {
    if (!robot.StatOverrideValid()) return;
    CharacterDetails usual = robot;
    usual.m_StatOverride = eOpponentOverride::NONE;
    usual.CalculateCharStatsForCurrentRankLevel();
    if (usual.m_Health <= 0 || usual.m_Damage <= 0) return;
    const float times = std::sqrt(left / usual.m_Health * robot.m_Damage / usual.m_Damage);
    const float exponent = std::log2(CharacterDetails::StatFactor(2));
    rating = given * std::pow(times, 1 / exponent);
    health = usual.m_Health * times;
}
