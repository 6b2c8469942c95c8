#include "screens/alliance/events/EndOfEvent.h"

#include <algorithm>

#include "alliance/AllianceSeason.h"
#include "alliance/AllianceTexts.h"
#include "alliance/war/SharedWar.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/UILabel.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanDataCalls.h"
#include "online/records/QV_League.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventData.h"
#include "screens/alliance/PanelPopupAllianceLeaderboard.h"
#include "screens/frame/UIManager.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuSocialEvents.h"

void TellEnd(PopupTexts told, const std::string& prize) {
    if (prize.empty()) return void(PopupManager::Ask("PanelPopupOk", "", told));
    told.left = Localize("k_BUTTON_OK"), told.right = Localize("k_INBOX_TEXT"), told.enterSaysYes = true;
    PopupManager::Ask("PanelPopupYesNo", "Over", told, OnYes([prize] {
                          PopupManager::Instance->CloseSeen();
                          UIManager::Instance->ShowSocial(eSocialState::INBOX, prize);
                      }));
}

// Tells the player the result of a duel between alliances. Returns false if the result may still arrive, because the
// service can end the duel a little later than this machine's clock.
static bool TellResult(const EventData& duel) {
    const Ptr<QV_Clan> clan = SharedWar::OwnClan();
    const auto past = clan ? SharedWar::ReadShared<std::vector<PastWar>>(*clan, PastDuelsKey) : std::vector<PastWar>();
    auto result = std::ranges::find(past, duel.LeagueID(), &PastWar::LeagueID);
    constexpr std::int64_t LongestWait = 10;
    // If there is no result `LongestWait` seconds after the end, the alliance probably had no rival, and there is
    // nothing to tell.
    if (result == past.end()) return GameClock::Seconds() > duel.league->endTimeStamp + LongestWait;
    duel.allianceRivalData->isEndTold = true;
    PastWar told = *result;
    told.RivalName = engine::UILabel::Plain(told.RivalName);
    bool isInStanding = dynamic_cast<PanelPopupAllianceLeaderboard*>(PopupManager::Instance->ActivePopup());
    TellEnd({.title = Localize("k_RIVAL_OVER", duel.league->name),
             .body = AllianceTexts::Result(told),
             .inFront = isInStanding},
            PlayerProgressionData::Instance->m_AllianceSeasonData->HasHelped(*duel.league) ? duel.LeagueID() : "");
    return true;
}

void EndOfDuel::Follow() {
    const Ptr<EventData> running = AllianceSeason::Duel();
    if (!duel_) duel_ = running;
    if (duel_ == running || isAsking_ || UIManager::Instance->BlockActive()) return;
    isAsking_ = true;
    AskService(GetClanSavedData::Own(), {this, [this](auto& answer) {
                                             isAsking_ = false;
                                             if (answer && duel_ && TellResult(*duel_)) duel_ = nullptr;
                                         }});
}
