#include "online/frontend/AsyncMatchMaking.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "ui/events/PanelNotificationEvents.h"

AsyncMatchMaking::AsyncMatchMaking() { QV_Sessions::OnChangedEvent.Add(this, &AsyncMatchMaking::TellOfRaids); }

static void TellOfRaid(bool isLost, const std::string& text) {
    PanelNotificationEvents::AddMessage(isLost ? "Raid" : "HeldRaid", text, 3, 0);
}
static void TellOfMany(const List<QV_Session>& raids) {
    const auto lost = std::ranges::count_if(raids, [](auto& raid) { return raid->CanTakeRevenge(); });
    TellOfRaid(lost > 0, Localize(lost > 0 ? "k_VS_RAIDS_LOST" : "k_VS_RAIDS_HELD", raids.size(), lost));
}

// Tells the player once about each attack on the player's defence team in the last 24 hours.
void AsyncMatchMaking::TellOfRaids() {
    const std::string ToldUntil = "RaidsToldUntil " + QV_SignedIn::Player()->ob_id;
    const std::int64_t since =
        std::max(GameClock::Past(ParseLong(Settings::GetText(ToldUntil))), GameClock::Seconds() - 86400);
    List<QV_Session> raids = QV_SignedIn::Player()->sessions->sessionList;
    std::erase_if(raids, [=](auto& fight) {
        return fight->gameType != "RIVALS" || fight->from.userName == fight->userName ||
               GameClock::Past(fight->updatedOn) <= since;
    });
    if (raids.empty()) return;
    StableSort(raids, {}, &QV_Session::updatedOn);
    Settings::SetText(ToldUntil, NumberText(raids.back()->updatedOn));
    if (raids.size() > 2) return TellOfMany(raids);
    for (auto& raid : raids) {
        const QV_SessionUserInfo& rival = raid->OppnInfo();
        const std::string name = MachineSign::Name(rival.DisplayName(), rival.bIsBot);
        TellOfRaid(raid->CanTakeRevenge(),
                   Localize(raid->CanTakeRevenge() ? "k_VS_RAID_LOST" : "k_VS_RAID_HELD", name));
    }
}

// Players of another game have teams that this one can't read.
static bool IsOpponent(const QV_User& user) {
    const std::string* game = user.attributes.Find("qv_game_name");
    bool isOfThisGame = game && (game->empty() || engine::EqualsIgnoreCase(*game, QV_ServerLayer::QV_GameName));
    return (user.bIsBot || isOfThisGame) && !QV_SignedIn::Player()->IsMatched(user.userName);
}

void AsyncMatchMaking::FindMatch(int limit, const TextMap& query, Found found) {
    if (!opponents_.empty()) opponents_.erase(opponents_.begin());
    if (!opponents_.empty()) return found(opponents_.front());
    auto answered = [this, found, search = ++searches_](auto& answer) {
        if (search != searches_) return;
        opponents_ = answer ? List<QV_User>(answer->data) : List<QV_User>();
        std::erase_if(opponents_, [](auto& user) { return !IsOpponent(*user); });
        found(opponents_.empty() ? nullptr : opponents_.front());
    };
    AskService(GetOpponents{.user = QV_SignedIn::Me(), .limit = limit, .query = query}, {this, answered});
}
