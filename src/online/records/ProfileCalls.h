#pragma once
#include "engine/base/Event.h"
#include "online/backend/QV_SignedIn.h"
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

class QV_User;
struct OBException;

struct ProfileAttributes : TextMap {
    static constexpr std::string_view Prefix = "attrib:";
    using OrderedMap::OrderedMap;
    ProfileAttributes(const TextMap& all = {}) : TextMap(all) {}
};
struct GetProfile {
    static constexpr ServiceCall Way{GET, "profile/{mode}/{id}"};
    static constexpr bool IsPublic = true;
    using Reply = Ptr<QV_User>;
    GetProfile() = default;  // for the local service, which reads the call and knows no player
    GetProfile(UserId whose) : user(std::move(whose)), clanThen(QV_SignedIn::ClanId()) {}
    UserId user;
    FIELDS_SOME(user)
    std::string clanThen;  // the player's alliance at the time of the request
    static GetProfile Of(const std::string& userName) { return UserId{"username", userName}; }
    static GetProfile Own();
    static inline Event<const QV_User&> OnProfileEvent;
    static inline Event<> OnOwnProfileEvent;
    // Another player has a new name.
    static inline Event<const std::string& /*before*/, const std::string& /*now*/> OnNewNameEvent;
    bool IsAnsweredBy(const Reply& now) const;
    void Keep(const Reply& now) const;
};
struct FollowProfile : GetProfile {  // the same call, but in the background
    static constexpr ServiceCall Way{.type = GET, .path = GetProfile::Way.path, .inBackground = true};
};
struct UpdateProfile {
    static constexpr ServiceCall Way{POST, "profile/{mode}/{id}"};
    using Reply = Done;
    UserId user;
    ProfileAttributes attributes;  // attributes that aren't named stay as they are
    FIELDS(user, attributes)
    // `changes` has the names that the game's records use: firstName, FB_ID.
    static UpdateProfile Own(const TextMap& changes);
    void Keep(const Reply&) const;
    void KeepRefusal(const OBException& error) const;

private:
    void Settle() const;
};
struct UpdateUserName : UpdateProfile {
    explicit UpdateUserName(const std::string& newName);
};
struct CreateProfile {
    static constexpr ServiceCall Way{POST, "profile/{mode}/{id}/new"};
    static constexpr bool IsPublic = true;  // the name belongs to nobody yet
    using Reply = Done;
    UserId user;
    ProfileAttributes attributes;
    FIELDS(user, attributes)
};
struct LoginProfile {
    static constexpr ServiceCall Way{POST, "profile/{mode}/{id}/login"};
    // The service checks the caller itself, because a new sign-in to the social account also gives the right.
    static constexpr bool IsPublic = true;
    using Reply = Done;
    UserId user;
    std::string password;  // empty: the machine's key identifies the player
    FIELDS(user, password)
};

// Translates the game's names of attributes into those of the public profile: {"firstName", ...} becomes {"first_name",
// ...}.
TextMap ProfileNames(const TextMap& details);
void FillIdentity(TextMap& attributes);  // adds the game's version and the device
