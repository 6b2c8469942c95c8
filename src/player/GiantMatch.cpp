#include "player/GiantMatch.h"

#include <cmath>

#include "core/CharacterTypes.h"
#include "robots/CharacterDetails.h"

// A robot with three times the health is as hard to beat as one with √3 times the health and √3 times the damage.
GiantMatch::GiantMatch(const CharacterDetails& robot, float givenRating, float givenHealth)
    : rating(givenRating), health(givenHealth) {
    if (!robot.StatOverrideValid()) return;
    CharacterDetails usual = robot;
    usual.m_StatOverride = eOpponentOverride::NONE;
    usual.CalculateCharStatsForCurrentRankLevel();
    if (usual.m_Health <= 0 || usual.m_Damage <= 0) return;
    const float times = std::sqrt(givenHealth / usual.m_Health * robot.m_Damage / usual.m_Damage);
    const float exponent = std::log2(CharacterDetails::StatFactor(2));
    rating = givenRating * std::pow(times, 1 / exponent);
    health = usual.m_Health * times;
}
