#include "online/clan/QV_Clan.h"

#include "engine/base/Json.h"
#include "online/backend/OBUserGroup.h"

void QV_Clan::CopyFrom(const OBUserGroup& group) {
    id = group.id, name = group.name;
    if (!group.owner.empty()) owner = group.owner;
    memberRole = engine::ParseEnum<::ClanRole>(group.member_role, memberRole);
    if (!group.record) return;
    const Json& events = (*group.record)["attributes"]["existingEventsData"];
    if (Result<TextMap> read = engine::FromJson<TextMap>(events.Text()); events && read) existingEventsData = *read;
}
Ptr<QV_Clan> QV_Clan::Create(const OBUserGroup& group) {
    auto clan = Make<QV_Clan>();
    clan->CopyFrom(group);
    return clan;
}
