#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Json;
}
class OBUser;

// A group that a user belongs to, as the service describes it.
class OBUserGroup {
public:
    std::string kind;  // "clan" or "faction"
    std::string id;    // 32 digits
    std::string name;
    std::string owner;                           // user name; empty when the service does not tell
    std::string member_role;                     // of the user whose record it came with
    std::shared_ptr<const engine::Json> record;  // all that the service said

    bool IsClan() const { return kind == "clan"; }
    const std::string& IdToString() const { return id; }
    static std::vector<Ptr<OBUserGroup>> ReadAll(const engine::Json& groups);  // by kind
};
