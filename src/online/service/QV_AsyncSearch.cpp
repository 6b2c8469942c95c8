#include "online/service/QV_AsyncSearch.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_User.h"
#include "online/service/QV_Route.h"
#include "online/service/QV_ServerLayer.h"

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

void QV_AsyncSearch::SearchProfiles(const TextMap& queries, const std::vector<std::string>& extraFields, Tag tag) {
    if (queries.empty() || !InitialCheck(tag)) return;
    TextMap all = queries;
    if (!all.contains("qv_game_name")) all["qv_game_name"] = QV_ServerLayer::QV_GameName;
    OBUser::Search(all, WithStandard(extraFields), QV_Route{QV_Route::Search, "profiles", tag}.Text());
}

void QV_AsyncSearch::SearchUsers(Text wanted, bool userNameOnly, Tag tag) {
    if (searching_ != By::None || wanted.empty() || !InitialCheck(tag)) return;
    usersFound_.clear();
    searchedName_ = wanted;
    searching_ = userNameOnly ? By::UserNameOnly : By::Name;
    TextMap queries{{userNameOnly ? "username" : "name", wanted}, {"qv_game_name", QV_ServerLayer::QV_GameName}};
    OBUser::Search(queries, WithStandard({}), QV_Route{QV_Route::Search, "users", tag}.Text());
}

void QV_AsyncSearch::SearchUsersOfLevel(int level, Tag tag) {
    if (searching_ != By::None || !InitialCheck(tag)) return;
    usersFound_.clear();
    searching_ = By::Level;
    OBUser::Search({{"level", std::to_string(level)}, {"qv_game_name", QV_ServerLayer::QV_GameName}}, WithStandard({}),
                   QV_Route{QV_Route::Search, "users", tag}.Text());
}

void QV_AsyncSearch::BrokenOff(const OBException&, const QV_Route& route) {
    if (route.kind == QV_Route::Search) searching_ = By::None;
}

void QV_AsyncSearch::Created() {
    using Events::UserProfile;
    UserProfile::OnProfileSearchCompleted.Add(this,
                                              [this](const List<OBUser>& users, Tag tag) { OnSearched(users, tag); });
    UserProfile::OnProfileSearchFailed.Add(this, [this](const OBException& error, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        bool ofUsers = route.detail == "users";
        if (ofUsers) searching_ = By::None;
        OnFaliure(error, route.tag);
        (ofUsers ? OnSearchUsersFailureEvent : OnSearchProfilesFailureEvent)(error.err_code, error.err_str, route.tag);
    });
}

void QV_AsyncSearch::OnSearched(const List<OBUser>& users, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    bool ofUsers = route.detail == "users";
    List<QV_Login> logins;
    for (auto& user : users) {
        if (IsForeign(*user)) continue;
        if (ofUsers) usersFound_.push_back(QV_User::Create(user));
        else if (auto login = user->IsDeleted() ? nullptr : QV_Login::Create(*user)) logins.push_back(login);
    }
    OnSuccess(route.tag);
    if (ofUsers) OnUsers(route.tag);
    else OnSearchProfilesSuccessEvent(logins, route.tag);
}

// A name that nobody shows may be somebody's user name, or first name.
void QV_AsyncSearch::OnUsers(Tag tag) {
    const char* next = nullptr;
    if (usersFound_.empty() && searching_ == By::Name) next = "username", searching_ = By::UserName;
    else if (searching_ == By::UserName) next = "first_name", searching_ = By::FirstName;
    if (next && InitialCheck(tag))
        return OBUser::Search({{next, searchedName_}}, WithStandard({}),
                              QV_Route{QV_Route::Search, "users", tag}.Text());
    searching_ = By::None;
    OnSearchUsersSuccessEvent(usersFound_, tag);
}
