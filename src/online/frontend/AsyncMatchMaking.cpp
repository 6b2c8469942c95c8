#include "online/frontend/AsyncMatchMaking.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/UILabel.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMatches.h"
#include "ui/events/PanelNotificationEvents.h"

using Matches = QV_AsyncMatches;

AsyncMatchMaking::AsyncMatchMaking() {
    Matches::OnGetUsersSuccessEvent.Add(this, [this](const List<QV_User>& found, const std::string& mode) {
        if (found.empty()) return MatchMakingSuccessEvent(nullptr, mode);
        opponents_ = found;
        Offer(mode);
    });
    Matches::OnGetSessionsSuccessEvent.Add(
        this, [this](Ptr<QV_Sessions> sessions, auto&, auto&) { TellOfRaid(sessions->sessionList); });
    Matches::OnSendSessionSuccessEvent.Add(this, [this](Ptr<QV_Session>, int, const std::string& tag) {
        if (tag == TagPvPRivals)
            std::erase(opponents_, std::exchange(current_, nullptr));  // live events send theirs too
    });
}

// While the player is here: of the last attack on his line of defence, once.
void AsyncMatchMaking::TellOfRaid(const List<QV_Session>& history) {
    std::int64_t since = std::max(raidsTold_, GameClock::Seconds() - 300);
    Ptr<QV_Session> last;
    for (auto& fight : history) {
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
    MatchMakingSuccessEvent(current_, mode);
}
void AsyncMatchMaking::FindMatch(int limit, const TextMap& query, const std::string& mode) {
    if (!Matches::Instance) return;
    if (mode != "rivals") std::erase(opponents_, current_);
    if (mode == "rivals" || opponents_.empty()) return Matches::Instance->GetUsers(limit, query, mode);
    Offer(mode);
}
