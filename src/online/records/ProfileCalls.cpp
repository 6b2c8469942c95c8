#include "online/records/ProfileCalls.h"

#include "online/backend/Ask.h"
#include "online/backend/WireText.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

TextMap ProfileNames(const TextMap& details) {
    static const OrderedMap<std::string, std::vector<std::string>> wireNames{
        {"firstName", {"first_name"}},
        {"lastName", {"last_name"}},
        {"FB_ID", {"FB_ID", "fbid"}},
        {"GP_ID", {"GP_ID", "googleid"}},
        {"FB_PicUrl", {"FB_PicUrl", "picture_url"}},
        {"GP_PicUrl", {"GP_PicUrl", "picture_url"}}};
    TextMap named;
    for (auto& [name, value] : details) {
        if (auto* names = wireNames.Find(name))
            for (const std::string& wireName : *names) named[wireName] = value;
        else named[engine::Replace(name, "gameData:", "gameData_")] = value;
        if (name == "language") named["lang"] = S::GetMappedLanguageCode(value);
    }
    if (auto* picture = details.Find("FB_PicUrl")) named["picture_url"] = *picture;
    return named;
}

// The desktop says that it is an "Android" device, because live events can be meant for one kind of device.
void FillIdentity(TextMap& attributes) {
    const std::pair<const char*, std::string> identity[] = {{"device_id", S::DeviceID()},
                                                            {"device", "Android"},
                                                            {"qv_game_id", QV_ServerLayer::QV_GameID},
                                                            {"qv_device_id", QV_ServerLayer::QV_DeviceID},
                                                            {"qv_version", QV_ServerLayer::QV_Version},
                                                            {"qv_game_name", QV_ServerLayer::QV_GameName}};
    for (auto& [key, value] : identity) attributes[key] = value;
}

GetProfile GetProfile::Own() { return S::Me(); }
bool GetProfile::IsAnsweredBy(const Reply& now) const {
    auto isHe = [&](const std::string& attribute) {
        return engine::EqualsIgnoreCase(profile::Text(now->attributes, attribute), user.id);
    };
    return isHe(IdAttribute(user.mode)) || (user.mode == "username" && isHe("prev_username"));
}
void GetProfile::Keep(const Reply& now) const {
    bool isOwn = S::isPlayerValid() && (SameFields(user, S::Me()) || S::Player()->IsMatched(now->userName));
    if (!isOwn && user.mode == "username" && !now->IsMatched(user.id)) OnNewNameEvent(user.id, now->userName);
    OnProfileEvent(*now);
    if (!isOwn) return;
    // The player has joined or left an alliance since the request, so the answer is out of date.
    if (clanThen != S::ClanId()) return AskService(Own());
    if (!now->clan) S::Player()->ClearClan();
    const std::string before = S::Player()->userName;
    const bool wasGuest = S::Player()->bIsGuest;
    S::Instance->InitializePlayer(user, *now);
    OnOwnProfileEvent();
    if (!S::IsMatched(before, now->userName)) S::OnUpdateUserNameSuccessEvent(now->userName, before, wasGuest);
}

UpdateProfile UpdateProfile::Own(const TextMap& changes) {
    if (!S::isPlayerValid()) return {};
    QV_Player& player = *S::Player();
    TextMap now;
    FillIdentity(now);
    now["name"] = player.ShownName();
    if (!player.prevUserName.empty()) now["prev_username"] = player.prevUserName;
    if (!player.display_name.empty()) now["display_name"] = player.display_name;
    for (auto& [name, value] : ProfileNames(changes)) now[name] = value;
    for (auto& [name, value] : now) player.unsentAttributes[name] = value;
    return {S::Me(), player.unsentAttributes};
}
// A player who chooses a name is shown under it, even if others saw the name of the social account before.
UpdateUserName::UpdateUserName(const std::string& newName)
    : UpdateProfile{S::Me(), {{"username", newName}, {"prev_username", S::userName}, {"display_name", "Default"}}} {
    const std::string roles = S::isPlayerValid() ? S::Player()->roles : "";
    if (profile::IsGuest(roles)) attributes["roles"] = profile::WithoutGuest(roles);
}
void UpdateProfile::Settle() const {
    TextMap& unsent = S::Player()->unsentAttributes;
    for (auto& [name, value] : attributes)
        if (profile::Text(unsent, name) == value) unsent.erase(name);
}
// The service may refuse a name or an account that belongs to somebody else. It would refuse all later changes as well,
// so the name or account is dropped. Without one, the cause is unknown, and all changes are dropped.
void UpdateProfile::KeepRefusal(const OBException&) const {
    if (!SameFields(user, S::Me())) return;
    QV_Player& player = *S::Player();
    bool isNamed = false;
    for (const char* name : {"username", "first_name", "last_name", "display_name", "FB_ID", "fbid"}) {
        const std::string* refused = attributes.Find(name);
        if (!refused || *refused == profile::Text(player.attributes, name)) continue;
        isNamed = true;
        if (profile::Text(player.unsentAttributes, name) == *refused) player.unsentAttributes.erase(name);
    }
    if (!isNamed) Settle();
}
void UpdateProfile::Keep(const Reply&) const {
    if (!SameFields(user, S::Me())) return;
    QV_Player& player = *S::Player();
    Settle();
    const std::string before = player.userName, shown = player.name;
    bool wasGuest = player.bIsGuest;
    S::Instance->FollowProfile(attributes);
    if (player.name != shown && profile::Text(player.attributes, "name") != player.name) AskService(Own({}));
    if (player.userName != before) S::OnUpdateUserNameSuccessEvent(player.userName, before, wasGuest);
}
