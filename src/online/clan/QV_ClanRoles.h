#pragma once
#include <map>
#include <vector>

#include "online/records/QV_Types.h"

struct OBClanRole;

// What the members of each role may do, as the service says.
class QV_ClanRoles {
public:
    void AddRole(const OBClanRole& role);  // replaces what was known of it; one that the game doesn't know is left out
    const std::vector<::ClanPermissions>& GetPermissions(::ClanRole role) const;
    bool May(::ClanRole role, ::ClanPermissions what) const;
    int Count() const { return int(roles_.size()); }
    void Clear() { roles_.clear(); }

private:
    std::map<::ClanRole, std::vector<::ClanPermissions>> roles_;
};
