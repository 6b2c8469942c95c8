#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/CharacterTypes.h"
#include "engine/base/Fields.h"

// Which member put a robot into a slot of the alliance's squad, and when.
struct MemberContribution {
    eCharacterNames CharId = eCharacterNames::None;
    std::string Name;
    std::int64_t TimeStamp = 0;
    FIELDS(CharId, Name, TimeStamp)

    std::string Pack() const;
    void Load(std::string_view text);
    void Reset() { *this = {}; }
};
