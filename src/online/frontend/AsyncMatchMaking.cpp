#include "online/frontend/AsyncMatchMaking.h"

#include "online/frontend/AsyncMessageManager.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;
using Hub = AsyncMessageManager;
constexpr const char* Named = "GET_MATCHMAKING_HACK";

AsyncMatchMaking::AsyncMatchMaking() {
    S::OnGetUsersSuccessEvent.Add(this, [this](const List<QV_User>& found, S::Tag tag) {
        if (found.empty()) return Hub::MatchMakingSuccessEvent(nullptr, tag);
        opponents_ = found;
        Offer(tag);
    });
    S::OnGetUsersFailureEvent.Add(this,
                                  [](int, S::Text error, S::Tag tag) { Hub::MatchMakingFailureEvent(error, tag); });
    S::OnGetProfileSuccessEvent.Add(this, [this](Ptr<QV_User> user, S::Tag tag) {
        if (tag != Named) return;
        current_ = user;
        Hub::MatchMakingSuccessEvent(user, tag);
    });
    S::OnOpponentSelectedSuccessEvent.Add(this, [this](Ptr<QV_Session> session, Ptr<QV_User> opponent, S::Tag) {
        currentSession = session, current_ = opponent;
        Hub::SelectOpponentEvent(session);
    });
    S::OnGetSessionsSuccessEvent.Add(this, [this](Ptr<QV_Sessions> sessions, const List<QV_Session>&, S::Tag tag) {
        sessionList = sessions->sessionList;
        Hub::GetMatchLogsSuccessEvent(sessionList, tag);
    });
    S::OnGetSessionsFailureEvent.Add(this,
                                     [](int, S::Text error, S::Tag tag) { Hub::GetMatchLogsFailureEvent(error, tag); });
    S::OnSendSessionSuccessEvent.Add(this, [this](Ptr<QV_Session>, int, S::Tag tag) {
        if (tag != TagPvPRivals) return;  // live events send theirs too
        Hub::SendsessionSuccessEvent(true, tag);
        RemoveCurrentOpponentUserInList();
    });
    S::OnSendSessionFailureEvent.Add(this, [](int, S::Text error, S::Tag tag) {
        if (tag == TagPvPRivals) Hub::SendsessionFailureEvent(error, tag);
    });
}

void AsyncMatchMaking::Offer(const std::string& mode) {
    current_ = opponents_.front();
    Hub::MatchMakingSuccessEvent(current_, mode);
}
void AsyncMatchMaking::FindMatch(int limit, const TextMap& query, const std::string& mode) {
    if (!S::Instance) return;
    if (mode != "rivals") std::erase(opponents_, current_);
    if (mode == "rivals" || opponents_.empty()) return S::Instance->GetUsers(limit, query, mode);
    Offer(mode);
}
void AsyncMatchMaking::FindMatch(const std::string& userName) {
    if (S::Instance) S::Instance->GetProfile(userName, Named);
}
void AsyncMatchMaking::RemoveCurrentOpponentUserInList() { std::erase(opponents_, std::exchange(current_, nullptr)); }

void AsyncMatchMaking::TakeRevenge(Ptr<QV_Session> lost, bool looping, const std::string& tag) {
    if (S::Instance) S::Instance->TakeRevenge(lost, looping, tag);
}
void AsyncMatchMaking::SendCurrentSession(const std::string& tag) {
    if (S::Instance && tag == TagPvPRivals) S::Instance->SendSession(currentSession, tag);
}
