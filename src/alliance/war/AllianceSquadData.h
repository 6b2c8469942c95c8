#pragma once
#include <string>
#include <vector>

#include "alliance/SlotData.h"
#include "alliance/war/WarRecords.h"

// The last place of an alliance's map is held by its captain: the robot of one member, which gets stronger with every
// member who has a robot in reserve. The captain is calculated from what the members have sent, so nothing has to be
// stored.
struct AllianceSquadData {
    static void AddCharacter(SlotData& slot, const std::string& username, const CharacterDataSummary& robot);
    // The captain at this place; a free slot if there is none.
    static SlotData Captain(const std::vector<ActiveMemberInfo>& members, int place);
    static float Strength(const SlotData& slot);
};
