#include "screens/home/UIFeedController.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/render/Window.h"
#include "engine/resources/RecordAsset.h"
#include "engine/resources/Settings.h"
#include "hub/AsyncGameManager.h"
#include "hub/ServicePage.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/PageCalls.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardItem.h"
#include "player/items/XpLevels.h"
#include "player/offers/OfferManager.h"
#include "player/store/StoreDataManager.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "robots/CharMasterCollection.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupMoreGames.h"
#include "screens/home/ScreenTarget.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/store/StoreLook.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"

RECORD_ASSET(UIFeedList);

using Home = PanelMenuHomeEvents;
// Setting that says whether the player follows the developers' page.
static constexpr const char* FollowsUs = "FollowsUs";
static constexpr const char *Account = "account", *Follow = "follow", *Cases = "cases";

std::int64_t UIFeed::SecondsLeft() const {
    return startTime > 0 && endTime > 0 ? std::max<std::int64_t>(endTime - GameClock::Seconds(), 0) : 0;
}
bool UIFeed::IsExpired() const {
    std::int64_t now = GameClock::Seconds();
    return startTime > 0 && endTime > 0 && (now >= endTime || startTime >= now);
}

void UIFeed::SetEnd(std::int64_t time) { hasChanged |= std::exchange(endTime, time) != time; }

bool UIFeed::InitFromLeague() {
    auto event = EventManager::Instance->GetEventWRTLeagueID(leagueID);
    bool isRunning = event && event->Status() == QV_LeagueStatus::Started;
    bool isComing = event && event->Status() == QV_LeagueStatus::UpComing && showUpcoming;
    bool isDone =
        event && event->m_PvEMode && (event->m_PvEMode->IsCompleted() || PanelMenuEpisodeSelect::IsPlayedOut(*event));
    if (isDone || (!isRunning && !isComing) || event->IsHiddenWithoutPass()) return false;
    startTime = isRunning ? event->league->startTimeStamp : 1;
    SetEnd((isRunning ? event->league->endTimeStamp : event->league->startTimeStamp) + QV_League::timeOffsetSec);
    if (!isRunning || !std::exchange(changeState, false)) return true;
    if (!csText.empty()) text = csText;
    if (!csSubText.empty() || !newFeed) subtext = csSubText;
    return true;
}

void UIFeedController::Init() {
    if (auto own = Resources::Load<UIFeedList>("03_UI_Assets/Configs/HomeFeeds")) {
        const GameSwitches& rules = GameSwitches::Now();
        for (UIFeed feed : own->feeds) {
            if (feed.tag == Account && rules.m_AccountLoginReward < 1) feed.text = "k_SOCIAL_TITLE";
            if (feed.tag == Follow && rules.m_FollowReward < 1) feed.subtext = "k_FOLLOW_NEWS_ONLY";
            feed.text = Localize(feed.text, rules.m_AccountLoginReward);
            feed.subtext = Localize(feed.subtext);
            inAppFeeds.push_back(Make<UIFeed>(std::move(feed)));
        }
    }
    AsyncMessageManager::LinkingSocialAccount.Add(this, &UIFeedController::OnAccountLinked);
    NewsFeedManager::GetUpdatedNewsFeedList({this, &UIFeedController::OnNewsFeedDownload});
}

void UIFeedController::OnNewsFeedDownload(const NewsFeedManager::List& list) {
    feeds.clear();
    for (const auto& item : list) {
        auto feed = FromJson<UIFeed>(item.callOfAction);
        if (!feed) {
            Log::Warn("UIFeedController", "the news {} can't be read: {}", item.feedId, feed.Error());
            continue;
        }
        feed->newFeed = item;
        feed->picture.clear();
        feeds.push_back(Make<UIFeed>(std::move(*feed)));
    }
    ButtonMoreGames::feeds.clear();
    std::ranges::copy_if(feeds, std::back_inserter(ButtonMoreGames::feeds),
                         [](auto& feed) { return feed->category == UIFeedCategory::MORE_GAMES; });
    // Tells the home screen in any case, since the button for other games may have changed.
    if (IsRoutineRunning("TimeUpdate")) FilterOut(true);
}

// Adds a banner for each event with an end that the player may join, from the day before it begins.
void UIFeedController::AddEvents() {
    constexpr int Day = 86400, First = 100;
    for (eGameMode mode : {eGameMode::PVE_EVENT, eGameMode::PVP_EVENT}) {
        for (const auto& event : EventManager::Instance->GetEvents(mode, QV_LeagueStatus::None)) {
            bool isLater = event->league->startTimeStamp > GameClock::Seconds() + Day;
            bool isKnown = std::ranges::count(eventFeeds, event->LeagueID(), &UIFeed::leagueID);
            if (isLater || isKnown || event->league->IsEndless() || !event->IsPlayerLevelEligible()) continue;
            bool hasMap = mode == eGameMode::PVE_EVENT;
            bool isHard = hasMap && !EventManager::Instance->IsInReach(*event);
            auto feed = Make<UIFeed>();
            feed->category = UIFeedCategory::OFFER;
            feed->navigate = hasMap ? UIFeedNavigation::EVENTS : UIFeedNavigation::PVP_MODE;
            feed->leagueID = event->LeagueID();
            feed->tag = "event";
            feed->text = event->league->name;
            feed->subtext = Localize("k_NEWS_EVENT_SOON");
            feed->csSubText = event->league->description;
            feed->showtimer = feed->showUpcoming = feed->changeState = true;
            feed->position = (isHard ? First : 2 * First) + event->priority;
            eventFeeds.push_back(feed);
        }
    }
}

// Adds banners for the offer of the day and for the one after the first lessons.
void UIFeedController::AddOffers() {
    auto offers = OfferManager::Instance().GetOffersForNews();
    const Ptr<StoreDataItem> daily = OfferManager::Instance().GetDailyOffer();
    std::erase_if(productFeeds, [&](const Ptr<UIFeed>& feed) {
        return !std::ranges::count(offers, feed->packname, [](auto& offer) { return offer->m_ItemID; });
    });
    for (const Ptr<StoreDataItem>& offer : offers) {
        auto known = std::ranges::find(productFeeds, offer->m_ItemID, &UIFeed::packname);
        const Ptr<UIFeed> feed = known == productFeeds.end() ? productFeeds.emplace_back(Make<UIFeed>()) : *known;
        feed->category = UIFeedCategory::OFFER;
        feed->navigate = UIFeedNavigation::STORE_OFFERS;
        feed->packname = offer->m_ItemID;
        feed->tag = daily && daily->m_ItemID == offer->m_ItemID ? "daily" : "ingameOffer";
        feed->sprite = offer->m_Icon;
        feed->text = StoreLook::GetTitle(*offer);
        const std::string info = offer->PackName + "_Description";
        feed->subtext = Localization::Has(info) ? Localize(info) : "";
        feed->startTime = 1, feed->SetEnd(offer->m_EndTime);
        feed->showtimer = true;
        feed->position = 1000;
    }
}

static bool HaveCasesBegun() { return TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1); }

static bool AsksForAccount() {
    constexpr int FromLevel = 3;
    return GameSwitches::Now().m_AccountNews && !AsyncSocialLogin::IsLinked() &&
           PlayerData::Instance->m_XpLevels->GetCurrentXpLevel() >= FromLevel;
}

// Whether the news suits the player now.
bool UIFeedController::IsShown(UIFeed& feed) {
    if (feed.leagueID.empty() ? feed.IsExpired() : !feed.InitFromLeague()) return false;
    if (feed.navigate == UIFeedNavigation::ALLIANCE_MODE && !GameSwitches::Now().AllianceModeValid()) return false;
    if (!feed.ForLevel(PlayerData::Instance->m_XpLevels->GetCurrentXpLevel())) return false;
    if (feed.tag == Account && (!AsksForAccount() || PlayerData::Instance->m_isFBLoginRewarded)) return false;
    if (feed.tag == Cases) feed.subtext = Localize(HaveCasesBegun() ? "k_NEWS_CASES_INFO" : "k_NEWS_CASES_LATER");
    if (feed.tag == Follow && (!GameSwitches::Now().m_FollowNews ||
                               ParseInt(Settings::GetText(QV_SignedIn::OwnSetting(FollowsUs))) || AsksForAccount()))
        return false;
    if (!feed.newFeed) return true;
    const bool isThere = feed.newFeed->IsBannerImageDownloaded();
    if (feed.newFeed->isConditional) {
        if (!StoreDataManager::Instance->IsValidStoreNewsFeed(feed.newFeed->feedId)) return false;
        // Only the pictures of news that depend on a condition are loaded here. `NewsFeedManager` loads all others.
        if (!isThere && !std::exchange(feed.isFetched, true)) feed.newFeed->DownloadImages();
    }
    return isThere || feed.category != UIFeedCategory::OFFER;
}

UIFeedController::Feeds UIFeedController::Select(UIFeedCategory category) const {
    Feeds found;
    for (const auto& feed : feeds)
        if (feed->category == category && IsShown(*feed)) found.push_back(feed);
    // Whether the service has no news of this category. Events and offers don't count here, because there are nearly
    // always some.
    bool none = found.empty();
    for (const auto& feed : inAppFeeds)
        if (feed->category == category && (none || feed->alwayspresents) && IsShown(*feed)) found.push_back(feed);
    auto byPosition = [](auto& a, auto& b) { return a->position > b->position; };
    Feeds events;
    for (const auto& feed : eventFeeds)  // leaves out events that the service's news announces already
        if (feed->category == category && !std::ranges::count(found, feed->leagueID, &UIFeed::leagueID) &&
            IsShown(*feed))
            events.push_back(feed);
    StableSort(events, byPosition);
    events.resize(std::min<std::size_t>(events.size(), 3));
    found.insert(found.end(), events.begin(), events.end());
    if (category == UIFeedCategory::OFFER) found.insert(found.end(), productFeeds.begin(), productFeeds.end());
    StableSort(found, byPosition);
    return found;
}

void UIFeedController::FilterOut(bool anew) {
    AddEvents();
    AddOffers();
    auto offers = Select(UIFeedCategory::OFFER);
    bool isOther = anew || offers != offerfeeds;
    for (const auto& feed : offers) isOther |= std::exchange(feed->hasChanged, false);
    if (isOther) {
        offerfeeds = std::move(offers);
        Home::OnFeedRefreshEvent(offerfeeds);
    }
    if (auto features = Select(UIFeedCategory::FEATURE); anew || features != featurefeeds) {
        featurefeeds = std::move(features);
        featureIndex = 0;
        ShowFeature();
    }
}

// Shows the robot that the news names as "ROBOT|RARITY". If there is no such robot, the home screen shows one of the
// player's.
void UIFeedController::ShowFeature() {
    auto showNone = [] { Home::OnCharacterFeatureEvent(eCharacterNames::None, eRarity::NONE, {}); };
    if (featurefeeds.empty()) return showNone();
    const auto& feed = featurefeeds[featureIndex];
    auto parts = Split(feed->eventname, "|");
    parts.resize(2);
    auto name = ParseEnum(parts[0], eCharacterNames::None);
    auto rarity = ParseEnum(parts[1], eRarity::NONE);
    if (CharMasterCollection::Instance().GetCharacterValid(name, rarity))
        return Home::OnCharacterFeatureEvent(name, rarity, feed);
    Log::Warn("UIFeedController", "no robot for the news about \"{}\"", feed->eventname);
    showNone();
}

void UIFeedController::Enable() {
    elapseSec = featureElapseSec = 0;
    toldOfCases = HaveCasesBegun();
    FilterOut(true);
    RestartRoutine("TimeUpdate", TimeUpdate());
}
void UIFeedController::ResetScroll() { elapseSec = -3; }

Routine UIFeedController::TimeUpdate() {
    for (;;) {
        co_await Seconds(1);
        const bool before = std::exchange(toldOfCases, HaveCasesBegun());
        FilterOut(before != toldOfCases);
        if (++elapseSec > 5) {
            elapseSec = 0;
            Home::OnFeedNextEvent(1, true);
        }
        if (featurefeeds.size() > 1 && ++featureElapseSec > featurefeeds[featureIndex]->stayDuration) {
            featureElapseSec = 0;
            featureIndex = (featureIndex + 1) % featurefeeds.size();
            ShowFeature();
        }
    }
}

void UIFeedController::OnFeedClick(const Ptr<UIFeed>& feed) {
    if (!feed) return;
    Home::OnFeedOpened(feed);
    if (!feed->url.empty()) engine::Window::OpenAddress(feed->url);
    else if (feed->tag == Account) AsyncGameManager::Instance->SocialLogin().Begin();
    else if (feed->tag == Follow) ServicePage::Open("follow", {this, &UIFeedController::OnFollowOpened});
    else if (feed->navigate == UIFeedNavigation::NONE) {
        if (!feed->packname.empty())
            PanelMenuStoreEvents::OnStoreAttemptInfoEvent(
                StoreDataManager::Instance->SearchStoreDataItem(feed->packname), false, "");
    } else {
        if (feed->navigate == UIFeedNavigation::EVENTS) PanelMenuEventsEvents::eventToShow = feed->leagueID;
        ScreenTarget{feed->navigate, feed->packname}.Open();
    }
    CheckAndRemoveOneTime(feed);
}

bool UIFeedController::RewardAccount() {
    const bool isFirst = !std::exchange(PlayerData::Instance->m_isFBLoginRewarded, true);
    if (isFirst) Reward(false);
    return isFirst && GameSwitches::Now().m_AccountLoginReward > 0;
}
// If the player gives up before the account is linked, the banner stays.
void UIFeedController::OnAccountLinked(bool isLinked) {
    if (isLinked) RewardAccount();
    if (IsRoutineRunning("TimeUpdate")) FilterOut();
}

void UIFeedController::Reward(bool forFollowing) {
    int gold = forFollowing ? GameSwitches::Now().m_FollowReward : GameSwitches::Now().m_AccountLoginReward;
    std::vector<RewardItem> rewards;
    if (gold > 0) {
        rewards.push_back(RewardItem(eCurrency::Gold, gold));
        PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    }
    RewardAnalyser::ProcessRewardList(rewards);
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER, true);
    Home::OnFriendshipRewarded(forFollowing, gold);
    if (rewards.empty()) return;
    PopupManager::Open<PanelPopupItemReward>().ShowPopup(Localize(forFollowing ? "k_FOLLOW_REWARD" : "k_SOCIAL_REWARD"),
                                                         "", rewards);
}

void UIFeedController::OnFollowOpened(bool opened) {
    if (opened) RestartRoutine("DelayedCheckFollow", DelayedCheckFollow());
}

// Checks for a minute whether the player follows the developers' page now.
Routine UIFeedController::DelayedCheckFollow() {
    for (int times = 0; times < 12; ++times) {
        co_await RealSeconds(5);
        Asking follows(IsFollowing{});
        co_await follows;
        if (!*follows || !**follows) continue;
        Settings::SetText(QV_SignedIn::OwnSetting(FollowsUs), "1");
        if (GameSwitches::Now().m_FollowReward > 0) Reward(true);
        FilterOut();
        co_return;
    }
}

void UIFeedController::CheckAndRemoveOneTime(const Ptr<UIFeed>& feed) {
    if (!feed->onetime) return;
    if (feed->newFeed) feed->newFeed->SetCanShowFlag(false);
    std::erase(feeds, feed);
    std::erase(inAppFeeds, feed);
    FilterOut();
}
