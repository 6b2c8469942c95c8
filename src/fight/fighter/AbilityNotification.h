#pragma once
#include <string>

enum class eAbilityCategoryType : int;
enum class eCharacterAbility : int;

// A notice that an ability has started or gone.
struct AbilityNotification {
    eCharacterAbility Ability{};  // NONE: it has gone
    eAbilityCategoryType Category{};
    std::string Text;
    float Timer = 0;  // seconds to show it
    int Buff = 0;     // 1 good for that side, -1 bad for it, 0 gone
};
