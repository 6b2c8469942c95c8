#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/CharacterTypes.h"

struct AllianceCharData {
    eCharacterNames CharId = eCharacterNames::None;
    int CombatRating = 0;
};

struct MemberContribution {
    eCharacterNames CharId = eCharacterNames::None;
    std::string Name;
    std::int64_t TimeStamp = 0;
};

// One slot of an alliance's squad. Free if nobody owns it.
struct SlotData {
    std::string ownedby;
    AllianceCharData baseCharacter, resultantCharacter;
    std::vector<MemberContribution> memberList;
    int basefactor = 1;
};
