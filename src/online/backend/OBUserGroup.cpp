#include "online/backend/OBUserGroup.h"

#include "engine/base/Json.h"
#include "online/backend/WireText.h"

std::vector<Ptr<OBUserGroup>> OBUserGroup::ReadAll(const Json& groups) {
    std::vector<Ptr<OBUserGroup>> all;
    for (auto& [kind, data] : groups.Members()) {
        auto group = Make<OBUserGroup>();
        group->kind = kind;
        group->id = GuidDigits(data["id"].Text());
        group->name = data["name"].Text();
        group->owner = data["owner"]["attribs"]["username"].Text();
        group->member_role = data["role"]["name"].Text();
        group->record = std::make_shared<Json>(data);
        if (!group->id.empty()) all.push_back(group);
    }
    return all;
}
