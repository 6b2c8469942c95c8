// The public profile: read into the player's record, asked for, and changed.
#include <algorithm>
#include <cmath>

#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUserGroup.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/QV_Wallet.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

using S = QV_AsyncMultiplayer;

namespace {

// Carries the public profile between the backend's user handle and the player's record. A request
// leaves with its tag packed into a QV_Route: 'p' for a profile asked for, 'u' for a change, plus
// a detail that the answer needs. The wired handlers unpack that route, pass a profile that is the
// player's own to InitializePlayer and raise the public events. Changes are set as attributes on a
// handle and sent by SendProfileUpdate, whose number for the kind of change later selects the
// event. All paths share player, currentPlayerUser, userName and name.
template <class Record, class Source>
void CopyOrCreate(Ptr<Record>& record, const Source& source) {
    if (record) record->CopyFrom(source);
    else record = Record::Create(source);
}

}  // namespace

// ---- Reading ----

void S::InitializePlayer(Ptr<OBUser> user) {
    if (!player) player = Make<QV_Player>();
    // Must be taken before currentPlayerUser is set. It lets ReadProfile take the league and event
    // maps and the display rule on the first call, and leave them alone on later ones.
    bool first = !currentPlayerUser;
    currentPlayerUser = user;
    player->ob_id = user->ob_id.empty() ? player->ob_id : user->ob_id;
    // A handle without attributes holds no profile to read; going on would clear customAttributes
    // for nothing.
    if (!user->attribs().empty()) {
        auto joined = DateTime::Parse(user->joined);
        // Set once and then kept. A join date that cannot be parsed counts as now, so the days
        // start at 0.
        if (player->joinedTimestamp == 0) player->joinedTimestamp = joined ? joined->UnixSeconds() : TimeInSeconds();
        // Whole days, rounded down: 200000 seconds are 2.31 days and give 2.
        player->joinedDays = std::floor(double(TimeInSeconds() - player->joinedTimestamp) / 86400);
        ReadProfile(*user, first);
        CopyOrCreate(player->login, *user);
        // Has to follow ReadProfile, which fills the four parts the name is made from.
        player->name = GetName(player->userName, player->firstName, player->lastName, player->email);
    }
    CopyOrCreate(player->profileScores, *user);
    // Login time and days are written after the copy, so the player's own values stand whatever
    // the copy brought.
    player->profileScores->loggedInOn = NumberText(player->loggedInOn);
    player->profileScores->days = player->joinedDays;
    CopyOrCreate(player->wallet, user->wallet);
    if (std::string url = user->picture_url(); !url.empty()) player->picUrl = url;
    if (!player->roles.empty()) player->bIsGuest = profile::IsGuest(player->roles);
    // These three flags are optional in the answer. An absent one keeps the old value, which for
    // locked may just have come from the attribute of that name.
    player->bIsBot = user->is_bot.value_or(player->bIsBot);
    player->bIsDeleted = user->deleted.value_or(player->bIsDeleted);
    player->bIsLocked = user->locked.value_or(player->bIsLocked);
    // The comma keeps both calls under the if. Finding no clan group clears nothing here;
    // OnProfile sees to that beforehand.
    for (auto& group : user->groups)
        if (group->IsClan()) CopyOrCreate(player->clan, *group), player->UpdateClanRole();
    player->Initialize();
    // With a login in place and both names unchanged there is nothing to store. An empty name does
    // not count as unchanged, so the login is kept again each time.
    if (IsLoginCreated() && player->IsMatched(userName) && name == player->name && !name.empty()) return;
    userName = player->userName, name = player->name;
    if (loginType == QV_Login_Type::None) loginType = QV_Login_Type::UserName;
    KeepLogin();
}

// Rebuilds customAttributes from nothing, so an attribute deleted on the service disappears here
// too. userName must be set before the loop, because ReadAttribute compares prev_username with it.
void S::ReadProfile(const OBUser& user, bool withMaps) {
    if (!player->gameData) player->gameData = Make<QV_GameData>();
    player->customAttributes.clear();
    player->userName = user.UserName();
    for (auto& [key, value] : user.attribs()) ReadAttribute(key, value, withMaps);
}

// Tests one attribute against the rules in turn; a key that fits none is ignored. The rest of the
// key behind a prefix becomes the name: gameData_level sets level in gameData, and _custom_color
// sets color in customAttributes.
void S::ReadAttribute(const std::string& key, const std::string& value, bool withMaps) {
    QV_Player& p = *player;
    // These are copied as they stand, empty values included, so a text emptied on the service is
    // emptied here as well.
    std::pair<std::string_view, std::string*> texts[] = {
        {"first_name", &p.firstName},      {"last_name", &p.lastName}, {"email", &p.email},
        {"customData", &p.customData},     {"extras", &p.extras},      {"roles", &p.roles},
        {"country", &p.country},           {"language", &p.language},  {"event_group_id", &p.event_group_id},
        {"display_name", &p.display_name}, {"picture_url", &p.picUrl}};
    for (auto& [name, field] : texts)
        if (key == name) *field = value;
    if (key == "locked") p.bIsLocked = ParseBool(value);
    if (key == "latitude") p.latitude = ParseFloat(value);
    if (key == "longitude") p.longitude = ParseFloat(value);
    // A former name equal to the present one says nothing, and an empty one must not wipe the name
    // already remembered.
    if (key == "prev_username" && !value.empty() && value != p.userName) p.prevUserName = value;
    if (std::string name = profile::After(key, "gameData_"); !name.empty()) p.gameData->SetAttribute(name, value);
    if (std::string name = profile::After(key, "_custom_"); !name.empty()) p.customAttributes[name] = value;
    if (!withMaps) return;  // what is here may be newer than what the service has
    std::pair<std::string_view, TextMap*> maps[] = {{"existingLeagues", &p.existingLeagues},
                                                    {"pastLeagues", &p.pastLeagues},
                                                    {"existingEventsData", &p.existingEventsData},
                                                    {"clanMiscData", &p.clanMiscData}};
    for (auto& [name, map] : maps)
        if (key == name) profile::ReadMap(value, *map);
    // The rule is held in two places that have to agree, hence the double assignment. The present
    // rule is passed along as the fallback.
    if (key == "display_name" && !value.empty())
        QV_ServerLayer::DisplayNameSetting = PlayerDisplaySetting =
            engine::ParseEnum<QV_ServerLayer::DisplayName>(value, PlayerDisplaySetting);
}

// ---- Asking for profiles ----

void S::GetProfile(Text user, Tag tag, bool forced) {
    // An empty user stands for the player. A forced request may go out without a valid player, and
    // the word travels in the route because OnProfile must make the same exception for the answer.
    if (!forced && !isPlayerValid()) return;
    std::string wanted = user.empty() && player ? player->userName : user;
    std::string marked = QV_Route{'p', forced ? "forced" : "", tag}.Text();
    if (wanted.empty()) return;
    // When the request cannot go out, the flag is withdrawn. Left standing, it would make the next
    // failed profile request announce a failed opponent selection too.
    if (InitialCheck(tag)) GetUser(QV_Login_Type::UserName, wanted)->RefreshProfile(marked);
    else takesRevenge_ = false;
}

void S::DeleteProfileAttributes(const std::vector<std::string>& names, Tag tag) {
    if (isPlayerValid() && !names.empty() && currentPlayerUser && InitialCheck(tag))
        currentPlayerUser->DeleteAttrs(names, tag);
}

void S::WireProfiles() {
    using Events::UserProfile;
    UserProfile::OnProfileRetrieved.Add(this, [this](Ptr<OBUser> user, Tag tag) { OnProfile(user, tag); });
    UserProfile::OnProfileRetrievalFailed.Add(this, [this](const OBException& error, Tag tag) {
        // Listeners know the tag without the mark, so the events below carry route.tag.
        QV_Route route = QV_Route::Read(tag);
        OnFaliure(error, route.tag);
        // Without the mark it is the second half of a login.
        (route.kind ? OnGetProfileFailureEvent : OnLoginFailureEvent)(error.err_code, error.err_str, route.tag);
        // Reads and clears the flag in one step, so a later failure is not taken for the same
        // revenge.
        if (route.kind && std::exchange(takesRevenge_, false))
            OnOpponentSelectedFailureEvent(error.err_code, error.err_str, route.tag);
    });
    // If the handle is the player's, what is left of its attributes is read back into the record,
    // which the lambda then returns.
    Forward(UserProfile::OnProfileAttrsDeleted, OnDeleteProfileAttributesSuccessEvent, [this](Ptr<OBUser> user, Tag) {
        if (IsPlayers(*user)) InitializePlayer(user);
        return player;
    });
    Forward(UserProfile::OnProfileAttrsDeletionFailed, OnDeleteProfileAttributesFailureEvent);
}

void S::OnProfile(Ptr<OBUser> user, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    bool forced = route.detail == "forced";
    if (!forced && !isPlayerValid()) return OnSuccess(route.tag);  // signed out meanwhile
    // Id and name are noted now, because the calls below can clear or replace the clan and the
    // event for leaving needs the old ones.
    std::string clanBefore = isPlayerValid() && player->HasJoinedClan() ? player->clan->id : "";
    std::string clanName = clanBefore.empty() ? "" : player->clan->name;
    bool own = IsPlayers(*user);
    Ptr<QV_User> result;
    if (own) {
        // InitializePlayer fills in a clan but takes none away, so a profile without a clan group
        // has to clear it first.
        if (std::none_of(user->groups.begin(), user->groups.end(), [](auto& group) { return group->IsClan(); }))
            player->ClearClan();
        InitializePlayer(user);
        result = player->CreateUser();
    } else {
        result = QV_User::Create(user);
        // A forced look at someone else's profile leaves the current opponent as it was.
        if (!forced) currentOpponentUser = user;
    }
    OnSuccess(route.tag);
    // Leaving means a clan before the reading and none after it. A direct move from one clan to
    // another does not raise this event.
    if (own && IsUserLoggedIn && !clanBefore.empty() && !player->HasJoinedClan())
        OnPlayerLeftClanEvent(clanName, clanBefore, route.tag);
    OnGetProfileSuccessEvent(result, route.tag);
    if (!own) OnOpponentProfile(result, route.tag);
}

// ---- Changing it ----

void S::FillIdentity(TextMap& attributes) const {
    // Fills gaps: a value that the caller put in wins. UpdateDeviceID depends on this to get its
    // own device_id through.
    const std::pair<const char*, std::string> identity[] = {{"device_id", DeviceID()},
                                                            {"device", "Android"},
                                                            {"qv_game_id", QV_ServerLayer::QV_GameID},
                                                            {"qv_device_id", QV_ServerLayer::QV_DeviceID},
                                                            {"qv_version", QV_ServerLayer::QV_Version},
                                                            {"qv_game_name", QV_ServerLayer::QV_GameName}};
    for (auto& [key, value] : identity)
        if (!attributes.contains(key)) attributes[key] = value;
}

// Stands in when UpdateProfile gets no attributes. Empty texts and coordinates of 0 are left out,
// so they cannot blank what the service holds.
TextMap S::WholeProfile() const {
    const QV_Player& p = *player;
    TextMap all;
    auto put = [&](const char* key, const std::string& value) {
        if (!value.empty()) all[key] = value;
    };
    if (p.latitude != 0) put("latitude", NumberText(p.latitude));
    if (p.longitude != 0) put("longitude", NumberText(p.longitude));
    // The language goes out twice: mapped to a code under "lang", and unchanged under "language",
    // the key that ReadAttribute reads back.
    if (!p.language.empty()) all["lang"] = GetMappedLanguageCode(p.language);
    put("language", p.language), put("event_group_id", p.event_group_id), put("customData", p.customData);
    put("roles", p.roles), put("extras", p.extras);
    for (auto& [key, value] : p.gameData->attribs) all["gameData_" + key] = value;
    put("existingLeagues", PrintJson(p.existingLeagues)), put("pastLeagues", PrintJson(p.pastLeagues));
    put("existingEventsData", PrintJson(p.existingEventsData)), put("clanMiscData", PrintJson(p.clanMiscData));
    return all;
}

// The attributes must be on the handle before this call. Kind and tag return with the answer: a
// kind of value 3 travels as the detail "3", and on failure picks the entry at index 3 of the
// table in OnProfileUpdateFailed.
void S::SendProfileUpdate(Ptr<OBUser> user, ProfileUpdate kind, Tag tag) {
    user->UpdateProfile(QV_Route{'u', std::to_string(int(kind)), tag}.Text());
}

void S::UpdateProfile(const TextMap& attributes, Tag tag) {
    // InitialCheck stands last, so it runs just for a request that meets the other conditions.
    if (!isPlayerValid() || !IsUserLoggedIn || !IsLoginCreated() || !currentPlayerUser || !InitialCheck(tag)) return;
    // One value can go out under several names: FB_PicUrl is sent as itself and as picture_url. If
    // both picture keys are given, the one that comes later in the map decides picture_url.
    static const OrderedMap<std::string, std::vector<std::string>> wireNames{
        {"firstName", {"first_name"}},
        {"lastName", {"last_name"}},
        {"FB_ID", {"FB_ID", "fbid"}},
        {"GP_ID", {"GP_ID", "googleid"}},
        {"FB_PicUrl", {"FB_PicUrl", "picture_url"}},
        {"GP_PicUrl", {"GP_PicUrl", "picture_url"}}};
    TextMap sent;
    for (auto& [key, value] : attributes.empty() ? WholeProfile() : attributes) {
        if (auto* names = wireNames.Find(key))
            for (const std::string& name : *names) sent[name] = value;
        else sent[engine::Replace(key, "gameData:", "gameData_")] = value;
    }
    FillIdentity(sent);
    // Worked out from the record, not from the attributes being sent. Like the two texts after it,
    // it is added when the caller gave none.
    player->name = GetName(player->userName, player->firstName, player->lastName, player->email);
    if (!sent.contains("name")) sent["name"] = player->name;
    if (!player->prevUserName.empty() && !sent.contains("prev_username")) sent["prev_username"] = player->prevUserName;
    if (!player->display_name.empty() && !sent.contains("display_name")) sent["display_name"] = player->display_name;
    for (auto& [key, value] : sent) currentPlayerUser->SetAttribute(key, value);
    SendProfileUpdate(currentPlayerUser, ProfileUpdate::General, tag);
}

void S::updateDeviceData() {
    if (!player) return;
    constexpr std::size_t Most = 10;
    std::string& seen = player->devicesData[DeviceID()];
    // A stored time ahead of this device's clock is kept: 500 stays 500 when the clock says 480.
    // The reference points into the map, so it is written before the sort and the erasing.
    seen = NumberText(std::max(ParseLong(seen), TimeInSeconds()));
    // Latest first, so the loop drops the devices longest unused: of 12, the last two go.
    player->devicesData.Sort([](auto& a, auto& b) { return ParseLong(a.second) > ParseLong(b.second); });
    while (player->devicesData.size() > Most) player->devicesData.erase(std::prev(player->devicesData.end()));
}

// The handle is looked up by type and name, as it may belong to an account other than the one
// signed in. The remaining identity values are added when the name is the player's.
void S::UpdateDeviceID(Text deviceId, Text user, QV_Login_Type type, Tag tag) {
    Ptr<OBUser> who = isPlayerValid() ? GetUser(type, user) : nullptr;
    if (!who || !InitialCheck(tag)) return;
    TextMap changed{{"device_id", deviceId}};
    if (user == userName) FillIdentity(changed);
    for (auto& [key, value] : changed) who->SetAttribute(key, value);
    SendProfileUpdate(who, ProfileUpdate::DeviceID, tag.empty() ? deviceId : tag);
}

// The rule is stored under its enum name. PlayerDisplaySetting itself changes in OnProfileUpdated,
// once the service has accepted the new rule.
void S::UpdateDisplayName(QV_ServerLayer::DisplayName rule, Tag tag) {
    if (!IsLoginCreated() || !currentPlayerUser || !isPlayerValid() || !InitialCheck(tag)) return;
    currentPlayerUser->SetAttribute("display_name", std::string(engine::NameOf(rule)));
    SendProfileUpdate(currentPlayerUser, ProfileUpdate::DisplayName, tag);
}

void S::UpdateUserName(Text newName, Tag tag) {
    if (!IsLoginCreated() || !currentPlayerUser || !isPlayerValid() || newName.empty() || newName == userName) return;
    if (!InitialCheck(tag)) return;
    // On a handle of its own: when the name is taken, the player's stays as it is.
    auto renamed = Make<OBUser>(currentPlayerUser->mode, currentPlayerUser->id);
    renamed->SetAttribute("username", newName);
    renamed->SetAttribute("prev_username", userName);
    // Taking a name of one's own ends the guest state, so the guest role is taken out of the roles
    // sent.
    if (profile::IsGuest(player->roles)) renamed->SetAttribute("roles", profile::WithoutGuest(player->roles));
    SendProfileUpdate(renamed, ProfileUpdate::UserName, tag);
}

// Sends all of gameData, changed or not, under the prefix that ReadAttribute strips again.
void S::UpdateGameData(Tag tag) {
    if (!IsLoginCreated() || !currentPlayerUser || !player || !player->gameData) return;
    if (player->gameData->attribs.empty() || !InitialCheck(tag)) return;
    for (auto& [key, value] : player->gameData->attribs) currentPlayerUser->SetAttribute("gameData_" + key, value);
    SendProfileUpdate(currentPlayerUser, ProfileUpdate::GameData, tag);
}

// `changes` names the leagues that were added ("3_L7+3_L9+") or removed ("3_L7-").
void S::UpdateExistingLeagues(bool withEventsData, Tag changes) {
    // The list of changes doubles as the tag, so OnLeaguesSaved gets it back and knows which
    // leagues to settle.
    if (!IsLoginCreated() || !currentPlayerUser || !player || !InitialCheck(changes)) return;
    // A league being added is stamped while the save is under way: "3_L7+" stamps the league with
    // the key 3_L7, unless it already counts as existing. OnLeaguesSaved sets the stamp back to 0.
    for (auto& league : player->leagues->leagueList)
        if (changes.find(QV_Player::GetLeagueKey(*league) + "+") != std::string::npos && !league->IsInExisting)
            league->ProcessingTimestamp = TimeInSeconds();
    currentPlayerUser->SetAttribute("existingLeagues", PrintJson(player->existingLeagues));
    currentPlayerUser->SetAttribute("pastLeagues", PrintJson(player->pastLeagues));
    if (withEventsData) currentPlayerUser->SetAttribute("existingEventsData", PrintJson(player->existingEventsData));
    SendProfileUpdate(currentPlayerUser, ProfileUpdate::Leagues, changes);
}
void S::UpdateExistingEventsData(Tag tag) {
    if (!IsLoginCreated() || !currentPlayerUser || !player || !InitialCheck(tag)) return;
    currentPlayerUser->SetAttribute("existingEventsData", PrintJson(player->existingEventsData));
    SendProfileUpdate(currentPlayerUser, ProfileUpdate::Events, tag);
}

// ---- Its outcome ----

void S::WireUpdates() {
    using Events::UserProfile;
    UserProfile::OnProfileUpdated.Add(this,
                                      [this](Ptr<OBUser> user, Tag tag) { OnProfileUpdated(user, tag); });
    UserProfile::OnProfileUpdateFailed.Add(
        this, [this](const OBException& error, Tag tag) { OnProfileUpdateFailed(error, tag); });
}

void S::OnProfileUpdated(Ptr<OBUser> user, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    auto kind = ProfileUpdate(ParseInt(route.detail));
    // Noted before InitializePlayer overwrites the names and the guest flag; the UserName case
    // reports and compares them.
    std::string oldName = userName, shown = player ? player->name : "";
    bool wasGuest = player && player->bIsGuest;
    // The rename was sent on a handle of its own. Now that it is accepted, its attributes and id
    // move to the player's handle, and user is pointed there so that InitializePlayer keeps that
    // handle.
    if (kind == ProfileUpdate::UserName && currentPlayerUser) {
        for (auto& [key, value] : user->attribs()) currentPlayerUser->SetAttribute(key, value);
        currentPlayerUser->id = user->id;
        user = currentPlayerUser;
        if (player) player->userName = user->UserName();
    }
    if (IsPlayers(*user)) InitializePlayer(user);
    OnSuccess(route.tag);
    // Raised for each kind of change; the switch then adds the event of the one kind, and General
    // has none.
    if (isPlayerValid()) OnUpdateProfileSuccessEvent(player, route.tag);
    switch (kind) {
        case ProfileUpdate::General:
            break;
        case ProfileUpdate::GameData:
            if (isPlayerValid()) OnUpdateGameDataSuccessEvent(player->gameData, route.tag);
            break;
        case ProfileUpdate::LinkFB:
        case ProfileUpdate::LinkGP:
            OnLinkAccountSuccessEvent(kind == ProfileUpdate::LinkFB ? QV_Login_Type::Facebook : QV_Login_Type::Google,
                                      route.tag);
            break;
        case ProfileUpdate::DeLink:
            OnDeLinkSocialAccountSuccessEvent(route.tag);
            break;
        case ProfileUpdate::DeviceID:
            OnUpdateDeviceIDSuccessEvent(route.tag);
            break;
        case ProfileUpdate::DisplayName:
            if (!player) break;
            // ReadAttribute takes over the rule on the first read alone, so a later change is
            // applied here, before the name is worked out again.
            QV_ServerLayer::DisplayNameSetting = PlayerDisplaySetting =
                engine::ParseEnum<QV_ServerLayer::DisplayName>(player->display_name, PlayerDisplaySetting);
            player->name = GetName(player->userName, player->firstName, player->lastName, player->email);
            OnUpdateDisplayNameSuccessEvent(route.tag);
            break;
        case ProfileUpdate::Leagues:
            OnLeaguesSaved(route.tag);
            break;
        case ProfileUpdate::Events:
            if (isPlayerValid()) OnUpdateExistingEventsDataSuccessEvent(player->existingEventsData, route.tag);
            break;
        case ProfileUpdate::UserName:
            if (!player) break;
            OnUpdateUserNameSuccessEvent(player->userName, oldName, wasGuest, route.tag);
            // If the shown name moved with the user name, it is saved by a second request. That
            // one is of kind General, whose case does nothing more, so no loop arises.
            if (shown != player->name) UpdateProfile({{"name", player->name}}, "");
            break;
    }
}

void S::OnLeaguesSaved(std::string changes) {
    if (!isPlayerValid()) return;
    OnUpdateExistingLeaguesSuccessEvent(player->existingLeagues, changes);
    for (auto& league : player->leagues->leagueList) {
        std::string key = QV_Player::GetLeagueKey(*league);
        // With "3_L7+3_L9-" the league 3_L7 is marked as existing and 3_L9 as not; a league that
        // is not named keeps its stamp and its mark.
        bool added = changes.find(key + "+") != std::string::npos;
        if (!added && changes.find(key + "-") == std::string::npos) continue;
        league->ProcessingTimestamp = 0;
        league->IsInExisting = added;
    }
    RemoveRewardedLeagues();
    // With no league in the profile, or none running in the list, the running ones are asked for
    // again.
    if (player->existingLeagues.empty() || player->leagues->RunningLeagues().empty()) GetRunningLeagues_QV("");
}

void S::OnProfileUpdateFailed(const OBException& error, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    OnFaliure(error, route.tag);
    OnUpdateProfileFailureEvent(error.err_code, error.err_str, route.tag);
    // Indexed by the number in the route's detail, so the order has to follow the values of
    // ProfileUpdate, and a new kind needs its entry at the same place. Entry 0 is null: for it the
    // general event above is enough.
    FailureEvent* announced[] = {nullptr,
                                 &OnUpdateGameDataFailureEvent,
                                 &OnLinkAccountFailureEvent,
                                 &OnLinkAccountFailureEvent,
                                 &OnDeLinkSocialAccountFailureEvent,
                                 &OnUpdateDeviceIDFailureEvent,
                                 &OnUpdateDisplayNameFailureEvent,
                                 &OnUpdateExistingLeaguesFailureEvent,
                                 &OnUpdateExistingEventsDataFailureEvent,
                                 &OnUpdateUserNameFailureEvent};
    if (FailureEvent* event = announced[ParseInt(route.detail)]) (*event)(error.err_code, error.err_str, route.tag);
}
