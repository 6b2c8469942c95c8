#pragma once
#include <cstdint>

#include "engine/base/Event.h"

class CharacterDetails;

// Repairs all robots at the start of each day, except those that are needed in a run against a rival.
struct NightlyRepair {
    static inline engine::Event<> OnRepaired;
    static bool IsDue();
    static void Update();
    static std::int64_t TimeUntil(const CharacterDetails& robot);  // seconds until its repair; 0: it won't be repaired
};
