#include "alliance/war/AllianceSquadData.h"

#include <algorithm>
#include <cmath>

#include "core/GameClock.h"

// The robot of the first member becomes the captain. Each further member adds a fifth of the captain's own rating,
// once.
void AllianceSquadData::AddCharacter(SlotData& slot, const std::string& username, const CharacterDataSummary& robot) {
    constexpr float MostRating = 1e6f;  // far above any robot's; another member's game may claim more than an int holds
    AllianceCharData& base = slot.baseCharacter;
    if (slot.ownedby.empty()) {
        slot.ownedby = username;
        base = {robot.m_eName, int(std::min(MostRating, std::max(0.0f, robot.m_rating)))};
        slot.basefactor = std::max(1, int(std::nearbyint(float(base.CombatRating * 20) * 0.01f)));
    }
    if (!std::ranges::count(slot.memberList, username, &MemberContribution::Name))
        slot.memberList.push_back({robot.m_eName, username, GameClock::Seconds()});
    slot.resultantCharacter = base;
    slot.resultantCharacter.CombatRating += slot.basefactor * (int(slot.memberList.size()) - 1);
}

SlotData AllianceSquadData::Captain(const std::vector<ActiveMemberInfo>& members, int place) {
    SlotData slot;
    auto add = [&](int node) {
        for (const ActiveMemberInfo& member : members)
            for (const DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
                if (robot.m_NodeID == node) AddCharacter(slot, member.UserName, robot);
    };
    add(place);
    if (!slot.ownedby.empty()) add(-1);
    return slot;
}

float AllianceSquadData::Strength(const SlotData& slot) {
    return float(slot.resultantCharacter.CombatRating) / float(std::max(1, slot.baseCharacter.CombatRating));
}
