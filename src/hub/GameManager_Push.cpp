#include <algorithm>

#include "config/Localization.h"
#include "core/GachaTypes.h"
#include "core/GameClock.h"
#include "hub/ClosedReminders.h"
#include "hub/GameManager.h"
#include "hub/LocalPushNotificationManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/InboxMessage.h"
#include "player/items/OwnedItem.h"
#include "player/items/StashInventory.h"
#include "player/items/TimedGachaManager.h"
#include "player/offers/OfferManager.h"
#include "player/offers/OfferSaveData.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/versus/PvPRivalProgressionData.h"

namespace {

using PushType = LocalPushNotificationManager::LP_TYPE;
constexpr std::int64_t Hour = 3600, Day = 24 * Hour;

struct PushReminder {
    PushType type;
    std::int64_t delay;
    const char* key;  // the texts are "k_LOCAL_PUSH_" + key, and the same with "_TITLE"
};
constexpr PushReminder idle[] = {
    {PushType::PLAYER_IDLE_1_DAY, Day, "IDLE_DAY1"},     {PushType::PLAYER_IDLE_2_DAY, 2 * Day, "IDLE_DAY2"},
    {PushType::PLAYER_IDLE_3_DAY, 3 * Day, "IDLE_DAY3"}, {PushType::EVERY_THREE_DAY, 3 * Day, "IDLE_3DAYS_OFFER"},
    {PushType::PLAYER_IDLE_4_DAY, 4 * Day, "IDLE_DAY4"}, {PushType::PLAYER_IDLE_5_DAY, 5 * Day, "IDLE_DAY5"},
    {PushType::PLAYER_IDLE_6_DAY, 6 * Day, "IDLE_DAY6"}, {PushType::PLAYER_IDLE_7_DAY, 7 * Day, "IDLE_DAY7"}};

void Schedule(LocalPushNotificationManager& manager, const PushReminder& reminder) {
    std::string key = std::string("k_LOCAL_PUSH_") + reminder.key;
    manager.SetNotification(reminder.type, reminder.delay, Localize(key + "_TITLE"), Localize(key));
}

std::int64_t EnergyDelay(PlayerData& player) {
    const ModeSpecificEnergy* energy = player.m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    if (!energy) return 0;
    int next = std::clamp(energy->m_EnergyLevel + 1, 0, energy->m_MaxEnergyLevel);
    return energy->m_waitSec + std::int64_t(energy->EnergyFillingSecs()) * (energy->m_MaxEnergyLevel - next);
}

std::int64_t RestDelay(const PlayerData& player) {
    std::int64_t rested = 0;
    for (const auto& [key, owned] : player.m_ownedCharacters)
        if (owned->OnCoolDown()) rested = std::max(rested, owned->m_PVPCoolDownTimer.TimeInSeconds());
    return rested - GameClock::Seconds();
}

}  // namespace

void GameManager::SetPushNotifications() {
    if (!m_playerData) return;
    m_lpnManager->LoadConfig();
    Schedule(*m_lpnManager, {PushType::ENERGY_REFILL, EnergyDelay(*m_playerData), "ENERGY"});
    for (const auto& reminder : idle) Schedule(*m_lpnManager, reminder);
    // `read`: when the player will probably read the reminder.
    const std::int64_t now = GameClock::Seconds(), read = ClosedReminders::Awake(now + 4 * Hour);
    // Checks all items: the last one isn't always the last to expire.
    bool expires =
        std::ranges::any_of(m_playerData->m_PlayerInventory->m_StashInventory->GetStashList(), [&](auto& item) {
            const std::int64_t end = item->MyTimer().TimeInSeconds();
            return read < end && end < now + Day;
        });
    // Only counts messages with rewards, because the reminder speaks of rewards.
    bool hasGifts = std::ranges::any_of(InboxMessage::All(), [read](auto& gift) { return gift.CanClaimAt(read); });
    Schedule(*m_lpnManager, {PushType::STASH_ITEMS_EXPIRED, expires ? 4 * Hour : 0, "STASH_EXPIRE"});
    Schedule(*m_lpnManager, {PushType::UNCOLLECTED_REWARDS, hasGifts ? 4 * Hour : 0, "INBOX_REWARD"});
    TimedGachaManager::Announce();
    AttemptSetStarterPackPushNotification();
    Schedule(*m_lpnManager, {PushType::PVP_STARS_READY, RestDelay(*m_playerData), "PVP_COOLDOWN"});
    std::int64_t earned = PvPRivalProgressionData::Current().Income.TimeRemaining();
    Schedule(*m_lpnManager, {PushType::RIVAL_REWARD_READY, earned, "RIVAL_REWARD"});
    std::int64_t month = 0, week = 0;  // seconds until the next reward of each kind
    QV_DailyReward::Instance().Update();
    for (const auto& calendar : QV_DailyReward::Instance().Running()) {
        auto isCalled = [&](const char* word) { return calendar->RewardTitle().find(word) != std::string::npos; };
        const bool isMonth = !isCalled("WEEK");
        if (isMonth && !isCalled("MONTH")) continue;  // the reminder has no text for other calendars
        const std::int64_t delay = calendar->NextInSeconds();
        std::int64_t& first = isMonth ? month : week;
        if (delay > 0 && (first == 0 || delay < first)) first = delay;
    }
    Schedule(*m_lpnManager, {PushType::DAILY_REWARD_MONTHLY, month, "DAILY_REWARDS"});
    // If both are due at the same time, the monthly reminder is enough, unless the developers have switched it off.
    const bool isTold = week == month && m_lpnManager->scheduled.contains(PushType::DAILY_REWARD_MONTHLY);
    Schedule(*m_lpnManager, {PushType::DAILY_REWARD_WEEKLY, isTold ? 0 : week, "7DAY_DAILY_REWARDS"});
}

void GameManager::RemindOfFreeCase(GachaType type, std::int64_t seconds) {
    if (type == GachaType::DAILY) Schedule(*m_lpnManager, {PushType::GACHA_24HR, seconds, "LOOT_DAILY"});
    if (type == GachaType::HOURLY) Schedule(*m_lpnManager, {PushType::GACHA_4HR, seconds, "LOOT_HOURLY"});
}

// Sets reminders for the moment when half of the pack's time is over, and for a day before its end if it lasts three
// days or more.
void GameManager::AttemptSetStarterPackPushNotification() {
    const ActiveIngameOfferItem* pack = OfferManager::Instance().RunningOffer(eIngameOfferPlacement::FTUE_END);
    std::int64_t lasts = pack ? std::int64_t(pack->offeritem->m_DurationHrs * float(Hour)) : 0;
    std::int64_t passed = pack ? GameClock::Seconds() - pack->triggeredTimeInSecs : 0;
    auto remind = [&](PushType type, std::int64_t moment, int text) {
        // False if there is no starter pack, or the clock was ahead when the player got it.
        const bool isKnown = pack && passed >= 0;
        m_lpnManager->SetNotification(type, isKnown ? moment - passed : 0,
                                      Localize("k_LOCAL_PUSH_STARTER_PACK_TITLE" + std::to_string(text)),
                                      Localize("k_LOCAL_PUSH_STARTER_PACK" + std::to_string(text)));
    };
    remind(PushType::STARTER_PACK_HALF_TIME, lasts / 2, 1);
    remind(PushType::STARTER_PACK_LAST_DAY, lasts >= 3 * Day ? lasts - Day : 0, 2);
}
