/*
 * Turns the service's JSON about a user into fields. ReadFrom gathers the answer into one flat map
 * of texts, which ReadAttributes spreads over the fields while keeping the raw texts in
 * `attributes`. Scores, wallet and alliance are read after that, because they build on the user
 * name and the location found there. The shown name and the alliance given to callers are worked
 * out from what was read.
 */
#include "online/records/QV_User.h"

#include <algorithm>
#include <cmath>

#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Wallet.h"
#include "online/records/ScoreFields.h"
#include "online/records/ScoreValues.h"

QV_User::~QV_User() = default;

Ptr<QV_User> QV_User::Create(const std::string& userName, QV_Login_Type loginType) {
    // The login type only decides whether a user is made; it isn't stored.
    if (loginType == QV_Login_Type::None || userName.empty()) return nullptr;
    auto made = Make<QV_User>();
    made->userName = userName;
    made->name = QV_SignedIn::GetName(userName, "", "", "");
    return made;
}

void QV_User::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    TextMap texts, own;
    for (auto& [member, value] : told.Members()) {
        std::string known = ToLower(member);
        // Nested objects are read separately below, and "mode" and "id" matter only for the
        // missing user name.
        if (!value || value.IsObject() || known == "mode" || known == "id") continue;
        static constexpr std::string_view its[] = {"is_bot", "deleted", "locked", "ombrix_id", "joined"};
        (std::ranges::count(its, known) ? own[known] : texts[member]) = value.Text();
    }
    // Runs after the loop above, so an attribute replaces a plain member of the same name.
    for (auto& [attribute, value] : told["attribs"].Members()) texts[attribute] = value.Text();
    // An answer with a mode may have no user name. Then the id is the user name.
    if (told["mode"] && texts["username"].empty()) texts["username"] = told["id"].Text();
    // Fields outside of the profile's attributes, such as "is_bot", win over attributes of the same name. But a lock
    // counts in either place.
    for (auto& [name, value] : own)
        if (name != "locked" || !ParseBool(texts[name])) texts[name] = value;
    // Checked only after the id had its chance to stand in for the user name.
    if (texts["username"].empty()) return reader.Misfit(node, "a user");
    // Has to come before the scores are created, since those copy the names, country and location
    // from this user.
    ReadAttributes(texts);
    // An attribute of the same name may have replaced the answer's own picture in `texts`, so it
    // is applied once more.
    if (std::string url = told["picture_url"].Text(); !url.empty()) picUrl = url;
    // These are set anew by each answer: a missing id gives an empty text and clears ob_id, unlike
    // the fields of ReadAttributes.
    ob_id = texts["ombrix_id"], bIsBot = ParseBool(texts["is_bot"]), bDeleted = ParseBool(texts["deleted"]);
    if (auto joined = DateTime::Parse(texts["joined"])) joinedTimestamp = joined->UnixSeconds();
    std::pair<const char*, TextMap*> maps[] = {{"existingLeagues", &existingLeagues},
                                               {"pastLeagues", &pastLeagues},
                                               {"existingEventsData", &existingEventsData},
                                               {"clanMiscData", &clanMiscData}};
    for (auto& [attribute, map] : maps) profile::ReadMap(texts[attribute], *map);
    profileScores = QV_ProfileScores::Create(*this);
    toldScores = engine::FromJson<ScoreValues>(told["profile_scores"]).Or({});
    CopyScoreFields(toldScores, *profileScores);
    // Fills in the days only if the service told none. An account created 200000 seconds ago gives
    // 200000 / 86400 = 2.3, so 2 full days. The maximum keeps a clock that is behind the creation
    // time from giving a negative number.
    if (profileScores->days == 0 && joinedTimestamp > 0)
        profileScores->days = std::max(0.0, std::floor(double(GameClock::Seconds() - joinedTimestamp) / 86400));
    wallet = engine::FromJson<Ptr<QV_Wallet>>(told["wallet"]).Or(nullptr);
    // Needs the user name, by which the alliance's owner is compared with this user.
    ReadClan(told);
    // Refuses a user whose alliance can't be read. Otherwise the user would seem to have none.
    if (!clan && told["groups"]["clan"].Size()) reader.Misfit(node, "a user with his alliance");
}

void QV_User::ReadAttributes(const TextMap& told) {
    const std::pair<std::string_view, std::string*> texts[] = {
        {"username", &userName},  {"group", &group},           {"roles", &roles},     {"first_name", &firstName},
        {"last_name", &lastName}, {"email", &email},           {"country", &country}, {"language", &language},
        {"picture_url", &picUrl}, {"customData", &customData}, {"extras", &extras}};
    for (auto& [attribute, value] : told) {
        // Keeps unknown attributes as well. The fallbacks after the loop read from this map, so
        // they also find values from earlier calls.
        attributes[attribute] = value;
        for (auto& [known, field] : texts)
            if (attribute == known) *field = value;
        if (attribute == "locked") bLocked = ParseBool(value);
        if (attribute == "latitude") latitude = ParseDouble(value);
        if (attribute == "longitude") longitude = ParseDouble(value);
        // The rest of the name becomes the key: "_custom_hat" is stored as "hat". The same goes
        // for the game data below.
        if (std::string own = profile::After(attribute, "_custom_"); !own.empty()) customAttributes[own] = value;
        if (std::string own = profile::After(attribute, "gameData_"); !own.empty()) {
            if (!gameData) gameData = Make<QV_GameData>();
            gameData->SetAttribute(own, value);
        }
    }
    // The second name of an attribute counts only while the field is still empty.
    if (picUrl.empty()) picUrl = profile::Text(attributes, "image_url");
    bIsGuest = profile::IsGuest(roles);
    FB_ID = profile::Text(attributes, "fbid");
    if (FB_ID.empty()) FB_ID = profile::Text(attributes, "FB_ID");
    if (firstName.empty()) firstName = profile::Text(attributes, "fname");
    if (lastName.empty()) lastName = profile::Text(attributes, "lname");
    // Comes last and reads the collected attributes, so that an update with only a new first name
    // still finds the user name and the display rule told before.
    name = profile::ShownName([this](std::string_view attribute) { return profile::Text(attributes, attribute); });
}

std::string profile::ShownName(const std::function<std::string(std::string_view)>& text) {
    using DisplayName = QV_ServerLayer::DisplayName;
    // The second attribute is used only if the first is empty.
    auto either = [&](std::string_view one, std::string_view other) {
        const std::string value = text(one);
        return value.empty() ? text(other) : value;
    };
    const std::string first = either("first_name", "fname"), last = either("last_name", "lname");
    // Applies if "display_name" gives no readable rule: with a first name that is shown, otherwise
    // the default rule decides.
    const DisplayName usual = first.empty() ? DisplayName::Default : DisplayName::FirstName;
    return QV_SignedIn::GetName(Named(text("display_name"), usual), text("username"), first, last, text("email"));
}

// A whole profile contains the user's alliance. An entry in the list of an alliance's members only has the role there.
void QV_User::ReadClan(const Json& told) {
    // An answer without an alliance sets `clan` to null but leaves clanId and clanName alone, so
    // these can name an alliance whose data isn't here.
    clan = engine::FromJson<Ptr<QV_Clan>>(told["groups"]["clan"]).Or(nullptr);
    if (clan) {
        clanId = clan->id, clanName = clan->name, clanRole = clan->tellersRole;
        bIsClanOwner = clan->owner && IsMatched(clan->owner->userName);
    } else if (told.Has("is_owner") || told.Has("role")) {
        // A role that can't be read counts as member, while a missing one leaves the role as it
        // was.
        if (std::string role = told["role"].Text(); !role.empty())
            clanRole = engine::ParseEnum<::ClanRole>(role, ::ClanRole::member);
        bIsClanOwner = ParseBool(told["is_owner"].Text());
    }
    // Ownership outweighs the role that was told, in both cases above.
    if (bIsClanOwner) clanRole = ::ClanRole::owner;
}

bool QV_Person::IsMatched(const std::string& other) const { return QV_SignedIn::IsMatched(userName, other); }

Ptr<QV_Clan> QV_User::GetClan() const {
    // The full alliance is given only if it is the one that clanId names. Otherwise each call
    // makes a new object with just id and name, so changes to that object don't reach the user.
    if (clan && clan->id == clanId) return clan;
    if (clanId.empty() || clanName.empty()) return nullptr;
    auto named = Make<QV_Clan>();
    named->id = clanId, named->name = clanName;
    return named;
}
