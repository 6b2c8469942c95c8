// Finding accounts: those of this device or of a linked account, and other players by name.
#include <algorithm>

#include "engine/base/Text.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

using S = QV_AsyncMultiplayer;

namespace {

std::vector<std::string> WithStandard(std::vector<std::string> fields) {
    for (const char* name : {"locked", "device_id", "qv_device_id", "device", "qv_version", "qv_game_name", "name",
                             "display_name", "country", "extras", "clanMiscData"})
        if (std::find(fields.begin(), fields.end(), name) == fields.end()) fields.push_back(name);
    return fields;
}

// Another game's player, or one whose game is unknown.
bool IsForeign(const OBUser& user) {
    if (user.attribs().empty()) return false;
    const std::string* game = user.Attribute("qv_game_name");
    return !game || (!game->empty() && !engine::EqualsIgnoreCase(*game, QV_ServerLayer::QV_GameName));
}

}  // namespace

void S::SearchProfiles(const TextMap& queries, const std::vector<std::string>& extraFields, Tag tag) {
    if (queries.empty() || !InitialCheck(tag)) return;
    TextMap all = queries;
    if (!all.contains("qv_game_name")) all["qv_game_name"] = QV_ServerLayer::QV_GameName;
    OBUser::Search(all, WithStandard(extraFields), QV_Route{'s', "profiles", tag}.Text());
}

void S::SearchUsers(Text wanted, bool userNameOnly, Tag tag) {
    if (userSearch_ != UserSearch::None || wanted.empty() || !InitialCheck(tag)) return;
    usersFound_.clear();
    searchedName_ = wanted;
    userSearch_ = userNameOnly ? UserSearch::UserNameOnly : UserSearch::Name;
    TextMap queries{{userNameOnly ? "username" : "name", wanted}, {"qv_game_name", QV_ServerLayer::QV_GameName}};
    OBUser::Search(queries, WithStandard({}), QV_Route{'s', "users", tag}.Text());
}

void S::WireSearch() {
    using Events::UserProfile;
    UserProfile::OnProfileSearchCompleted.Add(this,
                                              [this](const List<OBUser>& users, Tag tag) { OnSearched(users, tag); });
    UserProfile::OnProfileSearchFailed.Add(this, [this](const OBException& error, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        bool ofUsers = route.detail == "users";
        if (ofUsers) userSearch_ = UserSearch::None;
        OnFaliure(error, route.tag);
        (ofUsers ? OnSearchUsersFailureEvent : OnSearchProfilesFailureEvent)(error.err_code, error.err_str, route.tag);
    });
}

void S::OnSearched(const List<OBUser>& users, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    bool ofUsers = route.detail == "users";
    if (!ofUsers) loginsFound_.clear();
    for (auto& user : users) {
        if (IsForeign(*user)) continue;
        if (ofUsers) usersFound_.push_back(QV_User::Create(user));
        else if (auto login = user->IsDeleted() ? nullptr : QV_Login::Create(*user)) loginsFound_.push_back(login);
    }
    OnSuccess(route.tag);
    if (ofUsers) ContinueUserSearch(route.tag);
    else OnSearchProfilesSuccessEvent(loginsFound_, route.tag);
}

// A name that nobody shows may be somebody's user name, or first name.
void S::ContinueUserSearch(Tag tag) {
    const char* next = nullptr;
    if (usersFound_.empty() && userSearch_ == UserSearch::Name) next = "username", userSearch_ = UserSearch::UserName;
    else if (userSearch_ == UserSearch::UserName) next = "first_name", userSearch_ = UserSearch::FirstName;
    if (next && InitialCheck(tag))
        return OBUser::Search({{next, searchedName_}}, WithStandard({}), QV_Route{'s', "users", tag}.Text());
    userSearch_ = UserSearch::None;
    OnSearchUsersSuccessEvent(usersFound_, tag);
}
