#pragma once
#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "fight/FightTypes.h"

// Chances are in percent.
namespace Commentary {

inline const GameVOData& Tuning() { return GameVariables::Instance().m_GameVOData; }
inline float Roll() { return Random::Show.Range(0.1f, 100.0f); }
inline bool Chance(float percent) { return Roll() <= percent; }

}  // namespace Commentary
