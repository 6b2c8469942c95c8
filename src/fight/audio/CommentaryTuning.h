#pragma once
#include "engine/base/Random.h"
#include "fight/FightTypes.h"
#include "fight/fighter/FightContext.h"

// How often something is said: by chance, in percent. Include it in sources only.
namespace Commentary {

inline const GameVOData& Tuning() { return FightContext::Rules().m_GameVOData; }
inline float Roll() { return Random::Show.Range(0.1f, 100.0f); }
inline bool Chance(float percent) { return Roll() <= percent; }

}  // namespace Commentary
