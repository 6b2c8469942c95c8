#include "screens/home/SessionStart.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/desktop/Alarm.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/RemotePictures.h"
#include "hub/GameManager.h"
#include "hub/Permission.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/InboxMessage.h"
#include "player/items/XpLevels.h"
#include "player/store/StoreDataManager.h"
#include "progression/EpisodeData.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/PromotionEvent.h"
#include "robots/ItemBase.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupDailyRewards.h"
#include "screens/home/UIFeedController.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/PanelMenuEventsObject.h"
#include "screens/store/StoreCounter.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

class PanelPopupNewsEvent : public PopUpBase {
public:
    // Announces an event, or shows an offer. Returns false if there is nothing to announce.
    static bool ShowAvailablePriorityPromotion();
    static bool Open(const EventData& event, const std::string& info);
    static bool WasTold(const EventData& event);  // whether the player has seen this announcement, in any session
    HANDLER(OnButton_Go);

private:
    WIDGET(UILabel, labelEvent);
    WIDGET(UILabel, labelInfo);
    WIDGET(UITexture, textureEvent);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridRewards);

    void ShowPopup(const EventData& event, const std::string& info);
    void Appear() override { RestartRoutine("CloseWithEvent", CloseWithEvent()); }
    Routine CloseWithEvent();
    bool IsOver() const;
    bool isVersus = false;
    std::string league;
};

LAYOUT_CLASS(PanelPopupNewsEvent);

bool PanelPopupNewsEvent::IsOver() const {
    Ptr<EventData> event = EventManager::Instance->GetEventWRTLeagueID(league);
    return !event || event->Status() == QV_LeagueStatus::Completed;
}

Routine PanelPopupNewsEvent::CloseWithEvent() {
    do co_await Seconds(1);
    while (!IsOver());
    ClosePopup(true);
}

bool PanelPopupNewsEvent::ShowAvailablePriorityPromotion() {
    PromotionEvent* promotions = PromotionEvent::Instance.Get();
    auto promotion = promotions && PopupManager::Instance ? promotions->TakePriority() : std::nullopt;
    if (!promotion) return false;
    if (!promotion->m_EventData) {
        auto offer = StoreDataManager::Instance->SearchStoreDataItem(promotion->subject);
        PanelMenuStoreEvents::OnStoreAttemptInfoEvent(offer, true, "");
        return true;
    }
    const EventData& event = *promotion->m_EventData;
    const std::string& text = promotion->DescriptionStr;
    return Open(event, text.empty() ? UILabel::Plain(event.league->description) : Localize(text));
}

// Name of the setting that says whether this player has seen this announcement.
static std::string ToldKey(const EventData& event) {
    return "NewsOfEvent_" + event.LeagueID() + (QV_SignedIn::isPlayerValid() ? " " + QV_SignedIn::Player()->ob_id : "");
}
bool PanelPopupNewsEvent::WasTold(const EventData& event) { return Settings::GetInt(ToldKey(event)) != 0; }

bool PanelPopupNewsEvent::Open(const EventData& event, const std::string& info) {
    auto& popup = PopupManager::Open<PanelPopupNewsEvent>();
    Settings::SetInt(ToldKey(event), 1);
    popup.ShowPopup(event, info);
    return true;
}

void PanelPopupNewsEvent::ShowPopup(const EventData& event, const std::string& info) {
    isVersus = event.mode == eGameMode::PVP_EVENT;
    league = event.LeagueID();
    labelEvent->SetText(event.league->name);
    labelInfo->SetText(info);
    PanelMenuEventsObject::ShowPicture(event, *textureEvent, *textureCharacter);
    auto rewards = EventPrizeList::Best(event, std::string::npos);
    StableSort(rewards, {}, [](auto& item) { return ItemBase::GetItemOrder(item.m_ItemCategory); });
    rewards.resize(std::min<std::size_t>(rewards.size(), 3));
    PanelMenuItemObject::ShowRewards(*gridRewards, rewards);
    Filled();
}

void PanelPopupNewsEvent::OnButton_Go() {
    const std::string name = labelEvent->Text();
    ClosePopup(true);
    if (IsOver()) return PopupManager::Tell(Localize("k_EVENT_ENDED"), Localize("k_EVENT_ENDED_NOTHING", name));
    SessionStart::End();
    if (!isVersus) PanelMenuEventsEvents::eventToShow = league, PanelMenuEventsEvents::entersShown = true;
    UIManager::OnMenuUITransitionEvent(isVersus ? UIManager::MenuState::VERSUS : UIManager::MenuState::EVENTS);
}

class PanelPopupNewsUpdateObject : public engine::UIView {
public:
    void EnableInfo(int index, const std::string& text);

protected:
    WIDGET(UILabel, labelInfo);
    WIDGET(SceneObject, dotSprite);
};

// Lists what is new in this version, after an update or when the service announces it.
class PanelPopupNewsUpdate : public PopUpBase {
public:
    // `descKey` gives lines separated by "^", the first of which is the heading. `textureURL` is the address of a
    // picture.
    static void Open(const std::string& descKey, const std::string& textureURL);

private:
    WIDGET(UITexture, textureUpdate);  // shows the layout's own picture until the one from `textureURL` is loaded
    WIDGET(UIGrid, tableInfo);

    void ShowPopup(const std::string& text, const std::string& textureURL);
};

LAYOUT_CLASS(PanelPopupNewsUpdateObject);
LAYOUT_CLASS(PanelPopupNewsUpdate);

static void CloseNews(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    if (button != PopupButtonClick::CloseButtonClick && popup) popup->ClosePopup(true);
}

void PanelPopupNewsUpdateObject::EnableInfo(int index, const std::string& text) {
    labelInfo->SetText(text);
    dotSprite->SetActive(index > 0);
    if (index == 0) labelInfo->transform().SetLocalPosition({});
}

void PanelPopupNewsUpdate::Open(const std::string& descKey, const std::string& textureURL) {
    PopupManager::Open<PanelPopupNewsUpdate>(CloseNews).ShowPopup(Localize(descKey), textureURL);
}

void PanelPopupNewsUpdate::ShowPopup(const std::string& text, const std::string& textureURL) {
    if (RemotePictures::IsAddress(textureURL)) textureUpdate->SetPicture(textureURL);
    int index = 0;
    for (const std::string& line : Split(text, "^")) {
        Layout::Make<PanelPopupNewsUpdateObject>(*tableInfo).EnableInfo(index++, line);
    }
    tableInfo->transform().SetLocalScale(glm::vec3(std::min(1.0f, 5 / float(index))));
    tableInfo->Reposition();
}

int SessionStart::shown = 0, SessionStart::next = 0;
bool SessionStart::toldOfGifts = false, SessionStart::hasNewRules = false;

namespace {

bool ChoiceOfAShow() {
    PlayerTeamSystem& shows = *PlayerData::Instance->m_PlayerTeamSystem;
    shows.SetValidActiveTeamConfig();
    if (!shows.MustChoose()) return false;
    shows.CheckForTeamSelectPopupAfterNetworkError();
    return true;
}

std::int64_t toldOfReward = 0;  // the popup with daily rewards doesn't open again before this time
bool DailyReward() {
    QV_DailyReward& daily = QV_DailyReward::Instance();
    if (!daily.CurrentRewardUnlocked() || GameClock::Seconds() < toldOfReward) return false;
    std::int64_t next = 86400;
    for (const auto& calendar : daily.Running())
        if (std::int64_t resets = calendar->ResetsInSeconds(); resets > 0) next = std::min(next, resets);
    toldOfReward = GameClock::Seconds() + next;
    PanelPopupDailyRewardsClaim::Open();
    return true;
}

// Rewards an account that the player linked before the home screen was loaded.
bool LinkedAccount() { return AsyncSocialLogin::IsLinked() && UIFeedController::RewardAccount(); }

// Asks once for permission to send reminders, if this machine can show them. True if it has asked now.
bool MayRemind() {
    if (Permission::WasAsked(Permission::Kind::Reminders) || !engine::Alarm::IsPossible()) return false;
    Permission::Ask(Permission::Kind::Reminders);
    return true;
}

bool GiftsInTheInbox() {
    if (std::ranges::none_of(InboxMessage::All(), &InboxMessage::CanClaim)) return false;
    PanelNotificationEvents::ForgetGifts();
    PopupManager::Ask("PanelPopupYesNo", "InboxRewards",
                      {.title = Localize("k_POP_INBOX_REWARDS_TITLE"),
                       .body = Localize("k_POP_INBOX_REWARDS"),
                       .left = Localize("k_BUTTON_MAYBE"),
                       .right = Localize("k_BUTTON_YES"),
                       .closeButton = true,
                       .enterSaysYes = true},
                      OnYes([] {
                          SessionStart::wasLedOn = true;
                          UIManager::Instance->ShowSocial(eSocialState::INBOX);
                      }));
    return true;
}

bool NewEvent() {
    if (!XpLevels::IsModeOpen(eGameMode::PVE_EVENT)) return false;
    for (const auto& event : EventManager::Instance->GetNonPlayedEvents(eGameMode::PVE_EVENT, 3600)) {
        if (event->IsHiddenWithoutPass() || !event->IsPlayerLevelEligible() || PanelPopupNewsEvent::WasTold(*event) ||
            !EventManager::Instance->IsInReach(*event))
            continue;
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
    toldOfGifts = hasNewRules = wasLedOn = false;
}

bool SessionStart::MayOffer() {
    constexpr const char* Told = "OfferedOnDay";
    int today = int(GameClock::Seconds() / 86400);
    const bool isLearning = !TutorialProgressionData::HasLearnt(eTutorial::STORY_3);
    if (!HasRoom() || isLearning || Settings::GetInt(Told) == today) return false;
    Settings::SetInt(Told, today);
    return true;
}

// Shows the next announcement, at most two in a session.
bool SessionStart::ShowNext() {
    static constexpr bool (*steps[])() = {NewVersion,  ChoiceOfAShow,
                                          DailyReward, LinkedAccount,
                                          MayRemind,   &StoreCounter::CollectShares,
                                          &ShowGifts,  &PanelPopupNewsEvent::ShowAvailablePriorityPromotion,
                                          NewEvent};
    while (HasRoom() && next < int(std::size(steps)))
        if (steps[next++]()) return ++shown, true;
    return false;
}

bool SessionStart::ShowGifts() { return !toldOfGifts && (toldOfGifts = GiftsInTheInbox()); }

bool SessionStart::ShowLater() {
    return (std::exchange(hasNewRules, false) && ChoiceOfAShow()) || DailyReward() || ShowGifts();
}
