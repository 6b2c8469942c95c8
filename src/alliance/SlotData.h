#pragma once
#include <vector>

#include "alliance/AllianceCharData.h"
#include "alliance/MemberContribution.h"
#include "core/ProgressionTypes.h"

// One slot of an alliance's squad: who chose its robot, and what the members made of it.
struct SlotData {
    std::string ownedby;
    eStatus status = eStatus::MAX;  // MAX: free
    AllianceCharData baseCharacter, resultantCharacter;
    std::vector<MemberContribution> memberList;
    int basefactor = 1;
    FIELDS(ownedby, status, baseCharacter, resultantCharacter, memberList, basefactor)

    std::string Pack() const;
    void Load(std::string_view text);  // fields that the text lacks keep their value
    void Clear() { *this = {}; }
    void Reset() { *this = {}; }
};
