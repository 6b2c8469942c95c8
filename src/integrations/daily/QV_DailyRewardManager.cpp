#include "integrations/daily/QV_DailyRewardManager.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace {

std::int64_t SecondsOf(const std::string& date) { return DateTime::Parse(date).value_or(DateTime()).UnixSeconds(); }

}  // namespace

QV_DailyRewardManager::QV_DailyRewardManager(std::string name, QV_RewardData definition, std::string_view saved)
    : key(std::move(name)), data(std::move(definition)) {
    std::erase_if(data.DailyRewardSetDataCollection, [](auto& set) {
        return set.SetDataCollection.empty() || set.SetDataCollection[0].RewardsList.empty();
    });
    auto& day = data.Configuration.DailyRewardUserReturnDuration;
    day = std::max<std::int64_t>(day, 1);
    firstDay = SecondsOf(data.Configuration.StartTime);
    if (!saved.empty())
        if (auto read = ReadJson(saved, save); !read) Log::Warn("DailyReward", "{}: {}", key, read.Error());
    Update();
}

QV_DailyRewardManager::Period QV_DailyRewardManager::Find(std::int64_t now) const {
    Period always;
    for (const auto& set : data.DailyRewardSetDataCollection) {
        Period period{&set, SecondsOf(set.StartDate), SecondsOf(set.EndDate)};
        if (set.StartDate.empty()) always = {&set, firstDay};
        else if (period.start <= now && now < period.end) return period;
    }
    return always;
}

std::int64_t QV_DailyRewardManager::Day(std::int64_t time) const {
    return (time - firstDay) / data.Configuration.DailyRewardUserReturnDuration;
}

void QV_DailyRewardManager::Update() {
    std::int64_t now = GameClock::Seconds();
    today = Find(now);
    if (!today.set) return;
    bool newDay = Day(now) > Day(save.NextRewardUnlockTimestamp);
    Saved().resize(RewardsList().size());
    bool another =
        save.RewardSet.SetKey != today.set->SetKey || save.RewardSet.StartDateAndTimeInSeconds != today.start;
    if (another || (HasAllClaimed() && today.end == 0 && newDay)) {
        save.RewardSet = {today.set->SetKey, {}, today.start};
        save.m_HasUnlocked = false;
        Saved().resize(RewardsList().size());
    }
    if (HasAllClaimed()) save.m_HasUnlocked = false;
    else if (newDay) save.m_HasUnlocked = true;
    if (save.m_HasUnlocked) Saved()[std::size_t(CurrentReward())].status = RewardStatus::UNLOCKED;
}

std::vector<QV_RawRewardSaveData>& QV_DailyRewardManager::Saved() {
    if (save.RewardSet.SetDataCollection.empty()) save.RewardSet.SetDataCollection.emplace_back();
    return save.RewardSet.SetDataCollection[0].RewardsList;
}

const std::vector<QV_RawRewardData>& QV_DailyRewardManager::RewardsList() const {
    static const std::vector<QV_RawRewardData> none;
    return today.set ? today.set->SetDataCollection[0].RewardsList : none;
}

RewardStatus QV_DailyRewardManager::Status(int day) const {
    return HasStarted() ? save.RewardSet.SetDataCollection[0].RewardsList[std::size_t(day)].status
                        : RewardStatus::LOCKED;
}

int QV_DailyRewardManager::CurrentReward() const {
    int day = 0;
    while (day < int(RewardsList().size()) && Status(day) == RewardStatus::CLAIMED) ++day;
    return day;
}

int QV_DailyRewardManager::DaysRemaining() const {
    if (today.end == 0) return int(RewardsList().size()) - CurrentReward();
    std::int64_t day = data.Configuration.DailyRewardUserReturnDuration;
    return int((today.end - GameClock::Seconds() + day - 1) / day);
}

std::int64_t QV_DailyRewardManager::ResetsInSeconds() const {
    std::int64_t now = GameClock::Seconds();
    return firstDay + (Day(now) + 1) * data.Configuration.DailyRewardUserReturnDuration - now;
}

std::int64_t QV_DailyRewardManager::SecondsUntil(int day) const {
    int days = day - CurrentReward() - int(CurrentRewardUnlocked());  // from tomorrow on
    return days < 0 ? 0 : ResetsInSeconds() + days * data.Configuration.DailyRewardUserReturnDuration;
}

std::optional<RewardItem> QV_DailyRewardManager::ClaimReward() {
    Update();
    if (!save.m_HasUnlocked) return {};
    auto day = std::size_t(CurrentReward());
    Saved()[day].status = RewardStatus::CLAIMED;
    save.m_HasUnlocked = false;
    save.NextRewardUnlockTimestamp = GameClock::Seconds();
    return RewardsList()[day].RewardItem;
}

std::string QV_DailyRewardManager::SaveString() const { return PrintJson(save); }
