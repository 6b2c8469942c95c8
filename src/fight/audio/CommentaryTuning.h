#pragma once
#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "fight/FightTypes.h"

// How often something is said: by chance, in percent. Include it in sources only.
namespace Commentary {

inline const GameVOData& Tuning() { return GameVariables::Instance().m_GameVOData; }
inline float Roll() { return Random::Show.Range(0.1f, 100.0f); }
inline bool Chance(float percent) { return Roll() <= percent; }

}  // namespace Commentary
