#include "screens/home/SessionStart.h"

#include <algorithm>

#include "app/GameManager.h"
#include "characters/PlayerTeamSystem.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "economy/InboxMessage.h"
#include "economy/XpLevels.h"
#include "engine/desktop/Alarm.h"
#include "engine/resources/Settings.h"
#include "integrations/Permission.h"
#include "integrations/daily/QV_DailyReward.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/PromotionEvent.h"
#include "save/PlayerData.h"
#include "screens/events/PanelMenuSocialEvents.h"
#include "screens/home/PanelPopupDailyRewards.h"
#include "screens/home/PanelPopupNews.h"
#include "screens/liveevents/PanelPopupNewsEvent.h"
#include "screens/store/StoreCounter.h"
#include "ui/PopUpBase.h"
#include "ui/UIManager.h"

int SessionStart::shown = 0, SessionStart::next = 0;
bool SessionStart::toldOfGifts = false;

namespace {

bool ChoiceOfAShow() {
    PlayerTeamSystem& shows = *PlayerData::Instance->m_PlayerTeamSystem;
    shows.SetValidActiveTeamConfig();
    if (!shows.MustChoose()) return false;
    shows.CheckForTeamSelectPopupAfterNetworkError();
    return true;
}

// The popup comes once for each day's reward.
std::int64_t toldOfReward = 0;  // not again before that time
bool DailyReward() {
    QV_DailyReward& daily = QV_DailyReward::Instance();
    if (!daily.CurrentRewardUnlocked() || GameClock::Seconds() < toldOfReward) return false;
    std::int64_t next = 86400;
    for (auto* calendar : daily.Running())
        if (std::int64_t resets = calendar->ResetsInSeconds(); resets > 0) next = std::min(next, resets);
    toldOfReward = GameClock::Seconds() + next;
    PanelPopupDailyRewardsClaim::Open();
    return true;
}

// Asked when free cases have begun to wait: then a call is worth something to the player.
bool MayRemind() {
    if (Permission::WasAsked(Permission::Kind::Reminders) || !engine::Alarm::IsPossible()) return false;
    Permission::Ask(Permission::Kind::Reminders);
    return true;
}

bool GiftsInTheInbox() {
    if (std::ranges::none_of(InboxMessage::All(), &InboxMessage::CanClaim)) return false;
    PopupManager::Ask("PanelPopupYesNo", "InboxRewards",
                      {.title = Localize("k_POP_INBOX_REWARDS_TITLE"),
                       .body = Localize("k_POP_INBOX_REWARDS"),
                       .left = Localize("k_BUTTON_MAYBE"),
                       .right = Localize("k_BUTTON_YES"),
                       .closeButton = true,
                       .enterSaysYes = true},
                      OnYes([] { UIManager::Instance->ShowSocial(eSocialState::INBOX); }));
    return true;
}

bool NewEvent() {
    int level = PlayerData::Instance->m_XpLevels->GetCurrentXpLevel();
    if (level < GameVariables::Instance().PvEEventUnlockLevel) return false;
    for (const auto& event : EventManager::Instance->GetNonPlayedEvents(eGameMode::PVE_EVENT, 3600)) {
        if (event->bIsSelected || !event->IsPlayerLevelEligible() || PanelPopupNewsEvent::WasTold(*event)) continue;
        return PanelPopupNewsEvent::Open(*event, UILabel::Plain(event->league->description));
    }
    return false;
}

bool NewVersion() {
    PromotionEvent* promotions = PromotionEvent::Instance.Get();
    auto news = promotions ? promotions->TakeNews() : std::nullopt;
    bool isNewer = std::exchange(GameManager::Instance->m_updateVersionLaunch, false);
    if (!news && !isNewer) return false;
    PanelPopupNewsUpdate::Open(news ? news->DescriptionStr : "k_WHATS_NEW", news ? news->ImageURL : "");
    return true;
}

}  // namespace

void SessionStart::Begin() {
    shown = next = 0;
    toldOfReward = 0;
    toldOfGifts = false;
}

bool SessionStart::MayOffer() {
    constexpr const char* Told = "OfferedOnDay";
    int today = int(GameClock::Seconds() / 86400);
    if (!HasRoom() || Settings::GetInt(Told) == today) return false;
    Settings::SetInt(Told, today);
    return true;
}

bool SessionStart::ShowNext() {
    static constexpr bool (*steps[])() = {NewVersion,
                                          ChoiceOfAShow,
                                          DailyReward,
                                          MayRemind,
                                          &StoreCounter::CollectShares,
                                          &ShowGifts,
                                          &PanelPopupNewsEvent::ShowAvailablePriorityPromotion,
                                          NewEvent};
    while (HasRoom() && next < int(std::size(steps)))
        if (steps[next++]()) return ++shown, true;
    return false;
}

// The player is told of them once in a session.
bool SessionStart::ShowGifts() { return !toldOfGifts && (toldOfGifts = GiftsInTheInbox()); }

bool SessionStart::ShowLater() { return DailyReward() || ShowGifts(); }
