#include "online/service/QV_AsyncSearch.h"

#include <algorithm>

#include "online/backend/Ask.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/WireText.h"
#include "online/records/QV_User.h"
#include "online/records/SearchCalls.h"

SearchProfiles SearchProfiles::Where(const TextMap& conditions) {
    SearchProfiles call;
    call.extra_fields =
        "locked,device_id,qv_device_id,device,qv_version,qv_game_name,name,display_name,country,extras,clanMiscData";
    for (auto& [name, value] : conditions) call.query.push_back(QueryText(name, value));
    call.query.push_back(QueryText("qv_game_name", QV_ServerLayer::QV_GameName));
    return call;
}

void QV_AsyncSearch::SearchUsers(Text name, Found found) {
    RestartRoutine("search", Search({{{"name", name}}, {{"username", name}}, {{"first_name", name}}}, found));
}

// Searches by first name only if the other searches find nobody. Most players match twice, so they are listed once.
Routine QV_AsyncSearch::Search(std::vector<TextMap> ways, Found found) {
    List<QV_User> users;
    for (const TextMap& way : ways) {
        Asking answer(SearchProfiles::Where(way));
        co_await answer;
        if (!*answer) co_return found(std::nullopt);
        for (const Ptr<QV_User>& user : (*answer)->profiles)
            if (!std::ranges::count(users, user->userName, [](auto& known) { return known->userName; }))
                users.push_back(user);
        if (!users.empty() && &way != &ways.front()) break;
    }
    found(users);
}
