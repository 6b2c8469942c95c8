#pragma once
#include "engine/base/Event.h"
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/service/QV_SignedIn.h"

class QV_User;
struct OBException;

// What can be asked about accounts and their public profiles. The record of who is signed in follows.
// QV_AsyncMultiplayer makes an account and signs in with several of these.

struct ProfileAttributes : TextMap {
    static constexpr std::string_view Prefix = "attrib:";
    using OrderedMap::OrderedMap;
    ProfileAttributes(const TextMap& all = {}) : TextMap(all) {}
};
struct GetProfile {
    static constexpr ServiceCall Way{GET, "profile/{mode}/{id}"};
    static constexpr bool IsPublic = true;
    using Reply = Ptr<QV_User>;
    GetProfile() = default;  // who answers knows nothing of the player, and runs beside the game
    GetProfile(UserId whose) : user(std::move(whose)), clanThen(QV_SignedIn::ClanId()) {}
    UserId user;
    FIELDS_SOME(user)
    std::string clanThen;  // the player's own when he asked
    static GetProfile Of(const std::string& userName) { return UserId{"username", userName}; }
    static GetProfile Own();
    static inline Event<const QV_User&> OnProfileEvent;  // somebody's as it is now, no matter who asked
    bool IsAnsweredBy(const Reply& now) const;           // else somebody would be taken for this one
    void Keep(const Reply& now) const;
};
struct FollowProfile : GetProfile {  // again and again, while somebody looks at it
    static constexpr ServiceCall Way{.type = GET, .path = GetProfile::Way.path, .isAside = true};
};
struct UpdateProfile {
    static constexpr ServiceCall Way{POST, "profile/{mode}/{id}"};
    using Reply = Done;
    UserId user;
    ProfileAttributes attributes;  // those that are not named stay
    FIELDS(user, attributes)
    // Takes names as the game's records have them: firstName, FB_ID. A change that got lost goes again with the next
    // one, but not one that was refused. All else is there already: no update brings the whole profile anew.
    static UpdateProfile Own(const TextMap& changes);
    void Keep(const Reply&) const;
    void KeepRefusal(const OBException& error) const;

private:
    void Settle() const;
};
struct UpdateUserName : UpdateProfile {  // refused when the name is taken
    explicit UpdateUserName(const std::string& newName);
};
struct CreateProfile {
    static constexpr ServiceCall Way{POST, "profile/{mode}/{id}/new"};
    static constexpr bool IsPublic = true;  // it is nobody's yet; a name that is taken is refused as such
    using Reply = Done;
    UserId user;
    ProfileAttributes attributes;
    FIELDS(user, attributes)
};
struct LoginProfile {
    static constexpr ServiceCall Way{POST, "profile/{mode}/{id}/login"};
    using Reply = Done;
    UserId user;
    std::string password;  // none: the machine's key speaks for the player
    FIELDS(user, password)
};

// The public profile has names of its own for some of the game's: {"firstName", ...} becomes {"first_name", ...}.
TextMap ProfileNames(const TextMap& details);
void FillIdentity(TextMap& attributes);  // with what is played, and on which device
