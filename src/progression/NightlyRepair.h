#pragma once
#include <cstdint>

#include "engine/base/Event.h"

class CharacterDetails;

// On every new day all robots are whole again, but for those that a run against a rival needs.
struct NightlyRepair {
    static inline engine::Event<> OnRepaired;
    static bool IsDue();                                           // the next update makes them whole
    static void Update();                                          // while the menu is up, and at the start
    static std::int64_t TimeUntil(const CharacterDetails& robot);  // in seconds; 0: it is left as it is
};
