#include "progression/daily/QV_DailyRewardManager.h"

#include <algorithm>
#include <set>

#include "config/GameSwitches.h"
#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

// The developers can set another time to try the calendars.
std::int64_t QV_DailyRewardManager::Now() {
    static std::int64_t shift = 0;
    std::string told = GameSwitches::Now().m_DebugDailyRewardTime;
    auto time = DateTime::Parse(told);
    if (!time || !GameSwitches::Now().m_DebugsDailyReward) return GameClock::Seconds();
    static std::string since;
    if (std::exchange(since, told) != told) shift = time->UnixSeconds() - GameClock::Seconds();
    return GameClock::Seconds() + shift;
}

static std::int64_t SecondsOf(const std::string& date) {
    return DateTime::Parse(date).value_or(DateTime()).UnixSeconds();
}

// Removes lists of rewards that the player hasn't reached.
static void KeepReached(std::vector<QV_RewardSaveSetData>& lists) {
    auto isClaimed = [](auto& day) { return day.status == RewardStatus::CLAIMED; };
    auto reached =
        std::ranges::find_if(lists, [&](auto& list) { return !std::ranges::all_of(list.RewardsList, isClaimed); });
    if (reached != lists.end()) lists.erase(reached + 1, lists.end());
}

QV_DailyRewardManager::QV_DailyRewardManager(std::string name, daily::QV_RewardData definition, std::string_view saved)
    : key(std::move(name)), data(std::move(definition)) {
    std::erase_if(data.DailyRewardSetDataCollection, [](auto& set) {
        std::erase_if(set.SetDataCollection, [](auto& list) { return list.RewardsList.empty(); });
        return set.SetDataCollection.empty();
    });
    std::set<std::string> keys;
    for (auto& set : data.DailyRewardSetDataCollection)
        while (!keys.insert(set.SetKey).second) set.SetKey += "#";
    auto &day = data.Configuration.DailyRewardUserReturnDuration, &next = data.Configuration.DailyRewardUnlockInterval;
    const QV_DailyRewardConfig usual;  // used for numbers that aren't valid
    if (day < 1) day = usual.DailyRewardUserReturnDuration;
    if (next < 1) next = usual.DailyRewardUnlockInterval;
    firstDay = SecondsOf(data.Configuration.StartTime);
    if (!saved.empty())
        if (auto read = ReadJson(saved, save); !read) Log::Warn("DailyReward", "{}: {}", key, read.Error());
    if (saved.find(save.ID) == saved.npos) {
        auto& lists = save.RewardSet.SetDataCollection;
        KeepReached(lists);
        if (!saved.empty() && !lists.empty())
            save.m_HasUnlocked =
                std::ranges::count(lists.back().RewardsList, RewardStatus::UNLOCKED, &QV_RawRewardSaveData::status) > 0;
    }
    Update();
}

QV_DailyRewardManager::Period QV_DailyRewardManager::Find(std::int64_t now) const {
    Period always;
    if (now < firstDay) return always;
    for (const auto& set : data.DailyRewardSetDataCollection) {
        Period period{&set, set.StartDate.empty() ? firstDay : SecondsOf(set.StartDate), SecondsOf(set.EndDate)};
        if (set.StartDate.empty() && set.EndDate.empty()) always = {&set, period.start};
        else if (period.start <= now && now < period.end) return period;
    }
    return always;
}

// Seconds since the beginning of a period of this length. `time` counts from the calendar's start, and may be below 0.
static std::int64_t SecondsIntoDay(std::int64_t time, std::int64_t length) { return (time % length + length) % length; }

std::int64_t QV_DailyRewardManager::Day(std::int64_t time) const {
    const std::int64_t since = time - firstDay, length = data.Configuration.DailyRewardUserReturnDuration;
    return (since - SecondsIntoDay(since, length)) / length;
}

// A time in the future comes from a wrong clock, and counts as now.
void QV_DailyRewardManager::UpdateTo(std::int64_t now) {
    for (std::int64_t* time : {&save.NextRewardUnlockTimestamp, &save.UserReturnTimestamp})
        *time = std::min(*time, now);
    IsRow() ? UpdateRow(now) : UpdateByDate(now);
}

void QV_DailyRewardManager::UpdateByDate(std::int64_t now) {
    today = Find(now);
    if (!today.set) return;
    bool newDay = Day(now) > Day(save.NextRewardUnlockTimestamp);
    ExtendSaved();
    if (save.RewardSet.StartDateAndTimeInSeconds == 0) save.RewardSet.StartDateAndTimeInSeconds = today.start;
    bool another =
        save.RewardSet.SetKey != today.set->SetKey || save.RewardSet.StartDateAndTimeInSeconds != today.start;
    if (another || (HasAllClaimed() && today.end == 0 && newDay)) {
        auto& reached = save.RewardSet.SetDataCollection;
        const std::size_t lists = today.set->SetDataCollection.size();
        if (another) save.RewardSet = {today.set->SetKey, {}, today.start};
        // After the last list, the second half of the lists comes again.
        else if (reached.size() >= lists) reached.resize(lists / 2);
        reached.emplace_back();
        save.m_HasUnlocked = false;
        ExtendSaved();
    }
    if (HasAllClaimed()) save.m_HasUnlocked = false;
    else if (newDay) save.m_HasUnlocked = true;
    if (save.m_HasUnlocked) Saved()[std::size_t(CurrentReward())].status = RewardStatus::UNLOCKED;
}

// A new player gets the first reward at once, and so does a player whose streak begins anew.
void QV_DailyRewardManager::UpdateRow(std::int64_t now) {
    if (data.DailyRewardSetDataCollection.empty()) return;
    if (!today.set) Begin(save.RewardSet.SetKey);
    if (!save.m_HasUnlocked) {
        if (save.NextRewardUnlockTimestamp > 0 && now < NextInRow()) return;
        save.UserReturnTimestamp = save.NextRewardUnlockTimestamp > 0 ? NextInRow() : now;
        save.m_HasUnlocked = true;
    }
    // The next list begins only when its first reward is due. Until then, the player sees all rewards that were
    // claimed.
    if (HasAllClaimed()) GoOn();
    if (save.UserReturnTimestamp == 0) save.UserReturnTimestamp = now;
    const bool isAtStart = CurrentReward() + List() == 0 && today.set->SetKey == today.set->ResetKey;
    if (BreaksInSeconds() <= 0) {
        if (!isAtStart) save.RewardSet = {}, Begin(today.set->ResetKey);
        save.UserReturnTimestamp = now;
    }
    Saved()[std::size_t(CurrentReward())].status = RewardStatus::UNLOCKED;
}

// Begins the set of rewards with this key. If it no longer exists, the first set begins.
void QV_DailyRewardManager::Begin(const std::string& key) {
    auto& sets = data.DailyRewardSetDataCollection;
    auto found = std::ranges::find(sets, key, &QV_RewardSetDataCollection::SetKey);
    today = {found == sets.end() ? &sets.front() : &*found};
    if (save.RewardSet.SetKey != today.set->SetKey) save.RewardSet = {today.set->SetKey, {}, 0};
    ExtendSaved();
}

void QV_DailyRewardManager::GoOn() {
    const auto& sets = data.DailyRewardSetDataCollection;
    if (List() + 1 < int(today.set->SetDataCollection.size())) save.RewardSet.SetDataCollection.emplace_back();
    else {
        const std::string& again = data.Configuration.CycleRestartSetKey;
        save.RewardSet = {};
        Begin(today.set != &sets.back() ? (today.set + 1)->SetKey : again.empty() ? today.set->ResetKey : again);
    }
    ExtendSaved();
}

int QV_DailyRewardManager::List() const { return std::max(int(save.RewardSet.SetDataCollection.size()) - 1, 0); }

// The time from which the wait for the next reward counts if the player claims a reward now.
std::int64_t QV_DailyRewardManager::ClaimTime() const {
    bool countsOn = IsRow() && data.Configuration.DeliveryType == DispatchType::CONTINOUS;
    return countsOn ? save.UserReturnTimestamp : Now();
}

// In a calendar with a start time, rewards come at fixed times, however late the last one was claimed.
std::int64_t QV_DailyRewardManager::NextInRow() const {
    std::int64_t since = save.m_HasUnlocked ? ClaimTime() : save.NextRewardUnlockTimestamp;
    std::int64_t interval = data.Configuration.DailyRewardUnlockInterval;
    if (!data.Configuration.StartTime.empty()) since -= SecondsIntoDay(since - firstDay, interval);
    return since + interval;
}

std::int64_t QV_DailyRewardManager::BreaksInSeconds() const {
    if (!IsRow() || !save.m_HasUnlocked) return 0;
    return save.UserReturnTimestamp + data.Configuration.DailyRewardUserReturnDuration - Now();
}

std::vector<QV_RawRewardSaveData>& QV_DailyRewardManager::Saved() {
    if (save.RewardSet.SetDataCollection.empty()) save.RewardSet.SetDataCollection.emplace_back();
    return save.RewardSet.SetDataCollection.back().RewardsList;
}

void QV_DailyRewardManager::ExtendSaved() { Saved().resize(std::max(Saved().size(), RewardsList().size())); }

const std::vector<QV_RawRewardData>& QV_DailyRewardManager::RewardsList() const {
    static const std::vector<QV_RawRewardData> none;
    if (!today.set) return none;
    const auto& lists = today.set->SetDataCollection;
    return lists[std::min(std::size_t(List()), lists.size() - 1)].RewardsList;
}

RewardStatus QV_DailyRewardManager::Status(int day) const {
    return HasStarted() ? save.RewardSet.SetDataCollection.back().RewardsList[std::size_t(day)].status
                        : RewardStatus::LOCKED;
}

int QV_DailyRewardManager::DayNumber(int day) const {
    int number = ParseInt(engine::Replace(RewardsList()[std::size_t(day)].key, "Day ", ""));
    return number > 0 ? number : day + 1;  // a day without a number gets its position in the list
}

int QV_DailyRewardManager::CurrentReward() const {
    int day = 0;
    while (day < int(RewardsList().size()) && Status(day) == RewardStatus::CLAIMED) ++day;
    return day;
}

std::optional<RewardItem> QV_DailyRewardManager::NextReward() const {
    QV_DailyRewardManager then = *this;
    if (!CurrentRewardUnlocked()) {  // the next reward may come from another list
        then.today = {};             // the copied pointer would lead to the original's sets
        then.UpdateTo(Now() + ResetsInSeconds());
    }
    if (then.HasAllClaimed()) return {};
    return then.RewardsList()[std::size_t(then.CurrentReward())].RewardItem;
}

int QV_DailyRewardManager::DaysRemaining() const {
    if (today.end == 0) return int(RewardsList().size()) - CurrentReward();
    std::int64_t day = data.Configuration.DailyRewardUserReturnDuration;
    return int((today.end - Now() + day - 1) / day) - int(!save.m_HasUnlocked);
}

int QV_DailyRewardManager::Month() const { return today.end ? DateTime::FromUnixSeconds(Now()).Month() : 0; }

std::int64_t QV_DailyRewardManager::ResetsInSeconds() const {
    std::int64_t now = Now();
    if (IsRow()) return std::max<std::int64_t>(save.m_HasUnlocked ? 0 : NextInRow() - now, 0);
    return firstDay + (Day(now) + 1) * data.Configuration.DailyRewardUserReturnDuration - now;
}

std::int64_t QV_DailyRewardManager::NextInSeconds() const {
    return !CurrentRewardUnlocked() && NextReward() ? ResetsInSeconds() : 0;
}

std::int64_t QV_DailyRewardManager::SecondsUntil(int day) const {
    // Number of rewards that must come before this one, without a reward that can be claimed already.
    int days = day - CurrentReward() - int(CurrentRewardUnlocked());
    if (days < 0) return 0;
    if (!IsRow()) return ResetsInSeconds() + days * data.Configuration.DailyRewardUserReturnDuration;
    return std::max<std::int64_t>(NextInRow() - Now(), 0) + days * data.Configuration.DailyRewardUnlockInterval;
}

std::optional<RewardItem> QV_DailyRewardManager::ClaimReward() {
    Update();
    if (!CurrentRewardUnlocked()) return {};
    auto day = std::size_t(CurrentReward());
    Saved()[day].status = RewardStatus::CLAIMED;
    save.m_HasUnlocked = false;
    save.NextRewardUnlockTimestamp = ClaimTime();
    return RewardsList()[day].RewardItem;
}

// Saved even before the first claim, because it says since when the first reward of a streak has been waiting.
std::string QV_DailyRewardManager::SaveString() const { return PrintJson(save); }
