#include "online/clan/QV_ClanRoles.h"

#include <algorithm>

#include "online/backend/OBClan.h"

void QV_ClanRoles::AddRole(const OBClanRole& given) {
    auto role = engine::ParseEnum<::ClanRole>(given.name, ::ClanRole::none);
    if (role == ::ClanRole::none || given.perms.empty()) return;
    std::vector<::ClanPermissions>& permissions = roles_[role];
    permissions.clear();
    for (const std::string& name : given.perms)
        if (auto may = engine::ParseEnum<::ClanPermissions>(name, ::ClanPermissions::none);
            may != ::ClanPermissions::none)
            permissions.push_back(may);
}
const std::vector<::ClanPermissions>& QV_ClanRoles::GetPermissions(::ClanRole role) const {
    static const std::vector<::ClanPermissions> none;
    auto found = roles_.find(role);
    return found == roles_.end() ? none : found->second;
}
bool QV_ClanRoles::May(::ClanRole role, ::ClanPermissions what) const {
    auto& permissions = GetPermissions(role);
    return std::find(permissions.begin(), permissions.end(), what) != permissions.end();
}
