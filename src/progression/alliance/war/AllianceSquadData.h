#pragma once
#include <string>
#include <vector>

#include "progression/alliance/SlotData.h"
#include "progression/alliance/war/WarRecords.h"

// The last place of an alliance's map is held by its captain: the robot of one member, and behind it stands everybody
// who has a robot in reserve. Each of them makes it stronger. The squad has this one slot, whose rating is its own. It
// is worked out anew from what the members have sent: nobody has to lock, store or tidy it, and who takes his robot
// away is out of it at once.
struct AllianceSquadData {
    static void AddCharacter(SlotData& slot, const std::string& username, const CharacterDataSummary& robot);
    static SlotData Captain(const std::vector<ActiveMemberInfo>& members, int place);  // free when nobody is there
    static float Strength(const SlotData& slot);  // how many times that of the robot alone
};
