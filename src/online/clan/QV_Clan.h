#pragma once
#include <string>

#include "online/records/QV_Types.h"

class OBUserGroup;

// The alliance that the player, or another user, belongs to.
class QV_Clan {
public:
    std::string id, name, owner;               // the owner's user name
    ::ClanRole memberRole = ::ClanRole::none;  // of the user whose profile named it
    TextMap existingEventsData;                // how far the alliance is in each live event

    bool IsValid() const { return !id.empty() && !name.empty(); }
    void CopyFrom(const OBUserGroup& group);
    static Ptr<QV_Clan> Create(const OBUserGroup& group);
};
