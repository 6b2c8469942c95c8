#include "online/frontend/AsyncMatchMaking.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/UILabel.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMatches.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncProfiles.h"
#include "ui/events/PanelNotificationEvents.h"

using S = QV_AsyncMultiplayer;
using Hub = AsyncMessageManager;
constexpr const char* Named = "GET_MATCHMAKING_HACK";

AsyncMatchMaking::AsyncMatchMaking() {
    QV_AsyncMatches::OnGetUsersSuccessEvent.Add(this, [this](const List<QV_User>& found, S::Tag tag) {
        if (found.empty()) return Hub::MatchMakingSuccessEvent(nullptr, tag);
        opponents_ = found;
        Offer(tag);
    });
    QV_AsyncMatches::OnGetUsersFailureEvent.Add(
        this, [](int, S::Text error, S::Tag tag) { Hub::MatchMakingFailureEvent(error, tag); });
    QV_AsyncProfiles::OnGetProfileSuccessEvent.Add(this, [this](Ptr<QV_User> user, S::Tag tag) {
        if (tag != Named) return;
        current_ = user;
        Hub::MatchMakingSuccessEvent(user, tag);
    });
    QV_AsyncMatches::OnOpponentSelectedSuccessEvent.Add(this,
                                                        [this](Ptr<QV_Session> session, Ptr<QV_User> opponent, S::Tag) {
                                                            currentSession = session, current_ = opponent;
                                                            Hub::SelectOpponentEvent(session);
                                                        });
    QV_AsyncMatches::OnGetSessionsSuccessEvent.Add(
        this, [this](Ptr<QV_Sessions> sessions, const List<QV_Session>&, S::Tag tag) {
            sessionList = sessions->sessionList;
            TellOfRaid();
            Hub::GetMatchLogsSuccessEvent(sessionList, tag);
        });
    QV_AsyncMatches::OnGetSessionsFailureEvent.Add(
        this, [](int, S::Text error, S::Tag tag) { Hub::GetMatchLogsFailureEvent(error, tag); });
    QV_AsyncMatches::OnSendSessionSuccessEvent.Add(this, [this](Ptr<QV_Session>, int, S::Tag tag) {
        if (tag != TagPvPRivals) return;  // live events send theirs too
        Hub::SendsessionSuccessEvent(true, tag);
        RemoveCurrentOpponentUserInList();
    });
    QV_AsyncMatches::OnSendSessionFailureEvent.Add(this, [](int, S::Text error, S::Tag tag) {
        if (tag == TagPvPRivals) Hub::SendsessionFailureEvent(error, tag);
    });
}

// While the player is here: of the last attack on his line of defence, once.
void AsyncMatchMaking::TellOfRaid() {
    std::int64_t since = std::max(raidsTold_, GameClock::Seconds() - 300);
    Ptr<QV_Session> last;
    for (auto& fight : sessionList) {
        bool isRaid = fight->gameType == "RIVALS" && fight->from.userName != fight->userName;
        if (isRaid && fight->updatedOn > since && (!last || fight->updatedOn > last->updatedOn)) last = fight;
    }
    if (!last) return;
    raidsTold_ = last->updatedOn;
    const char* text = last->CanTakeRevenge() ? "k_VS_RAID_LOST" : "k_VS_RAID_HELD";
    PanelNotificationEvents::AddMessage("Raid", Localize(text, UILabel::Plain(last->OppnInfo().DisplayName())), 3, 0);
}

void AsyncMatchMaking::Offer(const std::string& mode) {
    current_ = opponents_.front();
    Hub::MatchMakingSuccessEvent(current_, mode);
}
void AsyncMatchMaking::FindMatch(int limit, const TextMap& query, const std::string& mode) {
    if (!S::Instance) return;
    if (mode != "rivals") std::erase(opponents_, current_);
    if (mode == "rivals" || opponents_.empty()) return QV_AsyncMatches::Instance->GetUsers(limit, query, mode);
    Offer(mode);
}
void AsyncMatchMaking::FindMatch(const std::string& userName) {
    if (QV_AsyncProfiles::Instance) QV_AsyncProfiles::Instance->GetProfile(userName, Named);
}
void AsyncMatchMaking::RemoveCurrentOpponentUserInList() { std::erase(opponents_, std::exchange(current_, nullptr)); }

void AsyncMatchMaking::TakeRevenge(Ptr<QV_Session> lost, bool looping, const std::string& tag) {
    if (QV_AsyncMatches::Instance) QV_AsyncMatches::Instance->TakeRevenge(lost, looping, tag);
}
void AsyncMatchMaking::SendCurrentSession(const std::string& tag) {
    if (S::Instance && tag == TagPvPRivals) QV_AsyncMatches::Instance->SendSession(currentSession, tag);
}
