#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"
#include "online/backend/OBProfileScores.h"
#include "online/records/QV_Wallet.h"

namespace engine {
class Json;
}

// One user of the service: the player, an opponent, a search result.
class OBUser : public std::enable_shared_from_this<OBUser> {
public:
    using Attributes = OrderedMap<std::string, std::string>;

    OBUser() : OBUser("", "") {}
    OBUser(std::string mode, std::string id);  // mode: "username", "guest", "fb", "google", ...
    Ptr<OBUser> Self() { return Ptr<OBUser>(shared_from_this()); }

    std::string mode, id;                         // they address the user
    std::optional<bool> is_bot, deleted, locked;  // unknown until the service tells
    OBProfileScores profile_scores;

    const Attributes& attribs() const { return attribs_; }
    const std::string* Attribute(std::string_view name) const { return attribs_.Find(name); }
    void SetAttribute(const std::string& name, const std::string& value);
    std::string UserName() const;
    bool IsBot() const { return is_bot.value_or(false); }
    bool IsDeleted() const { return deleted.value_or(false); }
    bool IsLocked() const { return locked.value_or(false); }
    std::string picture_url() const;
    void SetPictureUrl(const std::string& url);

    static Ptr<OBUser> Read(const engine::Json& row);  // of a list, which tells less
    // Attributes beside what else the service tells, as opponents and senders come.
    static Ptr<OBUser> ReadFlat(const engine::Json& row);
    void UpdateAttribs(const engine::Json& record);
    void UpdateFlags(const engine::Json& record);

    static const std::vector<std::string>& ID_ATTRS();
    static std::string getServiceForMode(std::string_view attribute);  // "fbid" -> "fb"

private:
    Attributes attribs_;
    std::string pictureUrl_;
};
