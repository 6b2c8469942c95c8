#include "progression/daily/QV_DailyReward.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "engine/scene/Loop.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "progression/GoalEvents.h"

namespace {

std::unique_ptr<QV_DailyReward> instance;
OrderedMap<std::string, std::string> loaded;  // the saved progress, by calendar
[[maybe_unused]] const bool rewardResets = (engine::OnReset([] { loaded.clear(), QV_DailyReward::Reset(); }), true);

// The save has one field for the monthly calendar and one for the weekly one. All other calendars share a third field.
const std::string Others = "Others/";
std::string PlaceInSave(const std::string& calendar) {
    for (const char* usual : {"Month", "Week"})
        if (calendar.find(usual) != calendar.npos) return std::string("RewardData_") + usual;
    return Others + calendar;
}

}  // namespace

QV_DailyReward& QV_DailyReward::Instance() {
    if (!instance) instance.reset(new QV_DailyReward);
    return *instance;
}
void QV_DailyReward::Load(const std::string& key, const std::string& saved) {
    loaded[key] = saved;
    Reset();
}
void QV_DailyReward::Reset() { instance.reset(); }

QV_DailyReward::QV_DailyReward() {
    DailyRewardIndex index;
    iCDNZuvioJSON::ReadInto("DailyRewards/DailyRewardIndex.txt", index);
    for (const std::string& name : index.FileNames) {
        daily::QV_RewardData data;
        if (!iCDNZuvioJSON::ReadInto("DailyRewards/" + name + ".txt", data)) continue;
        for (auto& set : data.DailyRewardSetDataCollection)
            for (auto& list : set.SetDataCollection)
                for (auto& day : list.RewardsList)
                    day.RewardItem = PrizeFor(GrownPrize(day.RewardItem), PrizeMinutes::Small);
        DailyRewardManager.push_back(Make<QV_DailyRewardManager>(name, std::move(data), loaded[PlaceInSave(name)]));
    }
}

void QV_DailyReward::Update() {
    for (auto& calendar : DailyRewardManager) calendar->Update();
}

std::vector<Ptr<QV_DailyRewardManager>> QV_DailyReward::Running() const {
    std::vector<Ptr<QV_DailyRewardManager>> running;
    for (auto& calendar : DailyRewardManager)
        if (calendar->HasStarted()) running.push_back(calendar);
    return running;
}

bool QV_DailyReward::CurrentRewardUnlocked() const { return !Waiting().empty(); }

std::vector<const QV_DailyRewardManager*> QV_DailyReward::Waiting() const {
    std::vector<const QV_DailyRewardManager*> waiting;
    for (auto& calendar : DailyRewardManager)
        if (calendar->CurrentRewardUnlocked()) waiting.push_back(calendar.Get());
    return waiting;
}

std::vector<RewardItem> QV_DailyReward::ClaimRewards(float times) {
    std::vector<RewardItem> rewards;
    for (auto& calendar : DailyRewardManager) {
        auto reward = calendar->ClaimReward();
        if (!reward) continue;
        reward->m_quantity = int(float(reward->m_quantity) * times);
        reward->m_probability = 1;
        rewards.push_back(*reward);
        RewardAnalyser::ProcessRewardList({*reward});
        const int day = calendar->DayNumber(calendar->CurrentReward() - 1);
        if (times == 1) GoalEvents::OnDayRewarded(calendar->RewardTitle(), day, *reward);
        else GoalEvents::OnDayMultiplied(*reward);
    }
    if (rewards.empty()) return rewards;
    SaveChanges::Write(SaveTo::ServiceNow);  // so that no other device offers the rewards again
    return rewards;
}

// The saved text of the calendar with this field in the save. Empty for a calendar that doesn't exist, so that the save
// keeps its old text.
std::string QV_DailyReward::SaveString(const std::string& key) {
    if (!instance) return {};
    for (auto& calendar : instance->DailyRewardManager)
        if (PlaceInSave(calendar->key) == key) return calendar->SaveString();
    return {};
}

OrderedMap<std::string, std::string> QV_DailyReward::SaveOthers() {
    OrderedMap<std::string, std::string> others;
    for (auto& [name, text] : loaded)
        if (name.starts_with(Others)) others[name.substr(Others.size())] = text;
    if (instance)
        for (auto& calendar : instance->DailyRewardManager)
            if (PlaceInSave(calendar->key).starts_with(Others)) others[calendar->key] = calendar->SaveString();
    return others;
}
void QV_DailyReward::LoadOthers(const OrderedMap<std::string, std::string>& saved) {
    for (auto& [name, text] : saved) loaded[Others + name] = text;
    Reset();
}
