#include "online/frontend/AsyncMatchMaking.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UILabel.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"
#include "ui/events/PanelNotificationEvents.h"

AsyncMatchMaking::AsyncMatchMaking() { QV_Sessions::OnChangedEvent.Add(this, &AsyncMatchMaking::TellOfRaid); }

// Of the last attack on his line of defence, once: also of one in the night before he came.
void AsyncMatchMaking::TellOfRaid() {
    constexpr const char* ToldUntil = "RaidsToldUntil";
    std::int64_t since = std::max(ParseLong(Settings::GetText(ToldUntil)), GameClock::Seconds() - 86400);
    Ptr<QV_Session> last;
    for (auto& fight : QV_SignedIn::Player()->sessions->sessionList) {
        bool isRaid = fight->gameType == "RIVALS" && fight->from.userName != fight->userName;
        if (isRaid && fight->updatedOn > since && (!last || fight->updatedOn > last->updatedOn)) last = fight;
    }
    if (!last) return;
    Settings::SetText(ToldUntil, NumberText(last->updatedOn));
    const bool isLost = last->CanTakeRevenge();  // then it stands in the list of revenges
    const std::string name = UILabel::Plain(last->OppnInfo().DisplayName());
    PanelNotificationEvents::AddMessage(isLost ? "Raid" : "HeldRaid",
                                        Localize(isLost ? "k_VS_RAID_LOST" : "k_VS_RAID_HELD", name), 3, 0);
}

// People of another game have teams that this one can't read.
static bool IsOpponent(const QV_User& user) {
    const std::string* game = user.attributes.Find("qv_game_name");
    bool isOfThisGame = game && (game->empty() || engine::EqualsIgnoreCase(*game, QV_ServerLayer::QV_GameName));
    return (user.bIsBot || isOfThisGame) && !QV_SignedIn::Player()->IsMatched(user.userName);
}

void AsyncMatchMaking::FindMatch(int limit, const TextMap& query, Found found) {
    if (!opponents_.empty()) opponents_.erase(opponents_.begin());
    if (!opponents_.empty()) return found(opponents_.front());
    auto answered = [this, found](auto& answer) {
        opponents_ = answer ? answer->data : List<QV_User>();
        std::erase_if(opponents_, [](auto& user) { return !IsOpponent(*user); });
        found(opponents_.empty() ? nullptr : opponents_.front());
    };
    AskService(GetOpponents{.user = QV_SignedIn::Me(), .limit = limit, .query = query}, {this, answered});
}
